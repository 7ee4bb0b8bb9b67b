#pragma once

#include "dtm/DeviceModel/parameters/FormattedParameter.h"

// Times are those of the calendar: no time zone and no daylight saving enters anywhere. The last number of a time of
// day counts milliseconds: "12:30:00.5" is 5 ms past half past twelve.

/// ETime: milliseconds in 4 bytes, days in 2. As a date and time they count from 1984.
class CTimeParameter final : public CFormattedParameter {
 public:
  CTimeParameter(ParameterId id, Text name, CVirtualMemory& store)
      : CFormattedParameter(id, std::move(name), store, ETime, 6) {}
  void ApplyDefaultValue() override;

 private:
  Text ToText(std::span<const std::uint8_t> bytes) const override;
  bool FromText(const Text& text, std::span<std::uint8_t> bytes, Text& message) const override;
};

/// EFFDuration: the same bytes, shown as "milliseconds-days".
class CFFDurationParameter final : public CFormattedParameter {
 public:
  CFFDurationParameter(ParameterId id, Text name, CVirtualMemory& store)
      : CFormattedParameter(id, std::move(name), store, EFFDuration, 6) {}

 private:
  Text ToText(std::span<const std::uint8_t> bytes) const override;
  bool FromText(const Text& text, std::span<std::uint8_t> bytes, Text& message) const override;
};

/// EFFTimeValue: 1/32 milliseconds since 1972 in 8 bytes, shown as "yyyy-mm-dd hh:mm:ss.mmm".
class CFFTimeValueParameter final : public CFormattedParameter {
 public:
  CFFTimeValueParameter(ParameterId id, Text name, CVirtualMemory& store)
      : CFormattedParameter(id, std::move(name), store, EFFTimeValue, 8) {}

 private:
  Text ToText(std::span<const std::uint8_t> bytes) const override;
  bool FromText(const Text& text, std::span<std::uint8_t> bytes, Text& message) const override;
};

/// EFFDateAndTime: the numbers of a date in 7 bytes, in the device's order, shown as "yyyy-mm-dd hh:mm:ss.mmm w s" with
/// the day of the week (1 to 7) and the flag of summer time.
class CFFDateAndTimeParameter final : public CFormattedParameter {
 public:
  CFFDateAndTimeParameter(ParameterId id, Text name, CVirtualMemory& store)
      : CFormattedParameter(id, std::move(name), store, EFFDateAndTime, 7) {}

 private:
  Text ToText(std::span<const std::uint8_t> bytes) const override;
  bool FromText(const Text& text, std::span<std::uint8_t> bytes, Text& message) const override;
};
