#pragma once

#include <array>
#include <span>

#include "dtm/DeviceModel/parameters/ParameterOptions.h"

// The columns of the parameter tables. Rows are read by column, so each takes one line, however long. The order of the
// rows is that of the objects in the device and of the values in saved data sets.

/// What a set bit says of the device.
enum BitStatus { kOk = 0, kError = 2, kFunctionCheck = 6 };

/// A value of an enumeration, or a bit mask of a bit enumeration, and its text keys.
struct EntryRow {
  /// A help key that is left out is the description key with "_help". Without any key, both follow from the name of the
  /// parameter or member, such as "VUR_MODE_3_EnumDescr" or "OTHER_DIAG_128_BitEnumHelp".
  constexpr EntryRow(std::uint32_t number = 0, const char16_t* descriptionKey = nullptr,
                     const char16_t* helpKey = nullptr)
      : value(number), description(descriptionKey), help(helpKey) {}
  constexpr EntryRow(std::uint32_t mask, BitStatus bitStatus) : value(mask), status(bitStatus) {}

  std::uint32_t value;
  const char16_t* description = nullptr;
  const char16_t* help = nullptr;
  BitStatus status = kOk;
};

/// What a value can be and what it starts with. Enumerations start with their first entry, bit enumerations with no bit
/// set, unless told otherwise.
struct Domain {
  std::span<const EntryRow> entries = {};
  std::optional<double> start = {};
  std::optional<CNumericRange> range = {};
  std::uint16_t length = 0;
  const char16_t* format = nullptr;
};

/// Of a text: in characters, bytes or bits, as its type counts.
constexpr Domain Length(std::uint16_t length) { return {.length = length}; }

/// Without bounds, every number of the type.
constexpr Domain Number(double start) { return {.start = start, .range = CNumericRange()}; }
constexpr Domain Number(double minimum, double maximum, double start) {
  return {.start = start, .range = CNumericRange{minimum, maximum}};
}

/// The same, shown with one decimal.
constexpr Domain Tenths(double start) { return {.start = start, .range = CNumericRange(), .format = u"%5.1f"}; }
constexpr Domain Tenths(double minimum, double maximum, double start) {
  return {.start = start, .range = CNumericRange{minimum, maximum}, .format = u"%5.1f"};
}

struct Access {
  ParameterHandling handling;
  bool dynamic;  ///< the device changes the value on its own
};

constexpr Access kRead = {ParameterHandlingRead, false};
constexpr Access kLive = {ParameterHandlingRead, true};
constexpr Access kEdit = {ParameterHandlingBoth, false};
constexpr Access kLiveEdit = {ParameterHandlingBoth, true};

// The keys of units. A value with a "blank" unit shows none; one without a key takes that of a linked parameter, if
// any.
constexpr const char16_t* kBlank = u"blank";
constexpr const char16_t* kMicrosecond = u"unit_code_1057";
constexpr const char16_t* kMilliampere = u"unit_code_1211";
constexpr const char16_t* kVolt = u"unit_code_1240";
constexpr const char16_t* kMillivolt = u"unit_code_1243";
constexpr const char16_t* kPercent = u"unit_code_1342";

/// A parameter with a value of its own, or a member of a record.
struct ValueRow {
  std::uint16_t code;  ///< the parameter code, or in a record the member code: each name has one in the whole device
  const char16_t* name;
  EValueType type = {};
  Domain domain = {};
  Access access = kEdit;
  const char16_t* label = nullptr;
  const char16_t* help = nullptr;
  const char16_t* unit = nullptr;
};

/// One object of a block: a parameter with its value, or a record, which has just a code and a name besides its
/// members. Several equal records are one row, named without their numbers. The member of a value array describes its
/// elements.
struct ObjectRow {
  ValueRow value;
  std::span<const ValueRow> members = {};
  std::uint16_t count = 1;
};
