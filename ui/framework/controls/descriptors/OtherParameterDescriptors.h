#pragma once

#include <memory>
#include <vector>

#include "ui/framework/controls/BitEnumerator.h"
#include "ui/framework/controls/descriptors/ParameterDescriptor.h"

// The descriptors that their users need only as an IParameterDescription.

class CStringParameterDescriptor final : public CParameterDescriptor {
 public:
  CStringParameterDescriptor(std::int32_t application, std::uint32_t parameterId, IParameterAccess* access,
                             const Text& controlData);
};

/// A set of bits. A mask that is no unsigned number raises; the bits before it are kept.
class CBitEnumParameterDescriptor final : public CParameterDescriptor {
 public:
  CBitEnumParameterDescriptor(std::int32_t application, std::uint32_t parameterId, IParameterAccess* access,
                              const Text& controlData);

  /// In the order of the document.
  const CBitEnumeratorList& GetBits() const { return bits_; }
  /// The last one with that mask; null when there is none.
  const CBitEnumerator* FindBit(std::uint32_t mask) const;

 private:
  void Read(const XmlNode& data) override;

  CBitEnumeratorList bits_;
};

/// Each value type sets its own of these. They are not checked against any range.
struct DateAndTimeParts {
  std::uint16_t year = 0;
  std::uint8_t month = 1, day = 1;
  std::int32_t hour = 0, minute = 0, second = 0;
  std::int32_t milliseconds = 0;  ///< of the second in a date and time, else of the day
  std::int32_t days = 0;
  std::int32_t dayOfWeek = 0, summerTime = 0;
  std::int64_t timeValue = 0;

  bool operator==(const DateAndTimeParts&) const = default;
};

/// Splits the value by the type that the control data name. A text that does not fit leaves the parts as they were.
class CDateOrTimeParameterDescriptor : public CParameterDescriptor {
 public:
  CDateOrTimeParameterDescriptor(std::int32_t application, std::uint32_t parameterId, IParameterAccess* access,
                                 const Text& controlData);

  const DateAndTimeParts& GetParts() const { return parts_; }

 private:
  void Read(const XmlNode& data) final;
  void ParseDate();
  void ParseMillisecondsAndDays();
  void ParseTimeValue();
  void ParseFFDateTime();

  DateAndTimeParts parts_;
};

/// Records in its class the value type that the parameter had when it was first described.
template <std::int32_t kValueType>
class CDateOrTimeDescriptorOf final : public CDateOrTimeParameterDescriptor {
 public:
  using CDateOrTimeParameterDescriptor::CDateOrTimeParameterDescriptor;
};
using CDateParameterDescriptor = CDateOrTimeDescriptorOf<ValueTypeCode::kDate>;
using CTimeParameterDescriptor = CDateOrTimeDescriptorOf<ValueTypeCode::kTime>;
using CFFTimeValueParameterDescriptor = CDateOrTimeDescriptorOf<ValueTypeCode::kFFTimeValue>;
using CFFDateTimeParameterDescriptor = CDateOrTimeDescriptorOf<ValueTypeCode::kFFDateAndTime>;
using CFFDurationParameterDescriptor = CDateOrTimeDescriptorOf<ValueTypeCode::kFFDuration>;

/// Null when the control data name none of the five types.
std::unique_ptr<CDateOrTimeParameterDescriptor> CreateDateOrTimeDescriptor(std::int32_t application,
                                                                           std::uint32_t parameterId,
                                                                           IParameterAccess* access,
                                                                           const Text& controlData);

/// All texts as the DTM wrote them.
struct FFValueArrayElement {
  Text index, value, description;

  bool operator==(const FFValueArrayElement&) const = default;
};

class CFFValueArrayParameterDescriptor final : public CParameterDescriptor {
 public:
  CFFValueArrayParameterDescriptor(std::int32_t application, std::uint32_t parameterId, IParameterAccess* access,
                                   const Text& controlData);

  /// Names such as "EPrimitive" and "EUInt8". Control data without an array leave them as they were.
  const Text& GetElementType() const { return elementType_; }
  const Text& GetElementValueType() const { return elementValueType_; }
  /// In the order of the document.
  const std::vector<FFValueArrayElement>& GetElements() const { return elements_; }

 private:
  void Read(const XmlNode& data) override;

  Text elementType_, elementValueType_;
  std::vector<FFValueArrayElement> elements_;
};
