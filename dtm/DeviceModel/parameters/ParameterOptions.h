#pragma once

#include <cfloat>
#include <optional>
#include <vector>

#include "dtm/DeviceModel/parameters/NumberFormat.h"
#include "dtm/DeviceModel/parameters/ValueTypes.h"

/// A range of allowed raw values. The largest doubles stand for no limit.
struct CNumericRange {
  double minimum = -DBL_MAX;
  double maximum = DBL_MAX;

  bool operator==(const CNumericRange&) const = default;
};

/// One value of an enumeration, or one bit mask of a bit enumeration.
struct CPossibleEnumValue {
  std::uint32_t value;
  Text descriptionKey;
  Text helpKey;
  int category = 0;  ///< the status that a set bit means
};

/// How a parameter of the type ETime is shown.
enum class ETimeKind { DateAndTime, Clock, DaysAndClock };

/// All that describes a parameter whatever its value. Parameters share one record with their twins in other stores.
struct CParameterOptions {
  Text label = {};  ///< text keys, these three
  Text help = {};
  Text unit = {};
  ParameterHandling handling = ParameterHandlingBoth;
  bool dynamic = false;  ///< the device changes the value on its own
  bool readable = true;
  bool visible = true;

  /// In engineering units. Enumerations without one start with their first value.
  std::optional<double> defaultValue = {};
  Text defaultText = {};  ///< what a text starts with; it must be one that the user could type

  // Numbers: the engineering value is scalingFactor * (raw value + offset).
  double offset = 0;
  double scalingFactor = 1;
  std::vector<CNumericRange> ranges = {};  ///< none allows every value of the type
  CNumberFormat displayFormat = {};        ///< that of the value type when empty
  Text editFormat = {};                    ///< for the user interface

  ETimeKind timeKind = ETimeKind::DateAndTime;

  // Enumerations and bit enumerations
  std::vector<CPossibleEnumValue> possibleValues = {};
  std::uint32_t enumOption = 0;     ///< how controls show an enumeration: 2 as option buttons, 3 never as a list
  std::uint32_t bitEnumOption = 0;  ///< and a bit enumeration: 1 and 2 as lights
  bool horizontal = false;
  std::uint32_t itemsEachLine = 0xFFFFFFFF;
};
