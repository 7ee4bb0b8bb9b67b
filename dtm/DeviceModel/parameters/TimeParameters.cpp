/*
 * Turns the stored bytes of four kinds of time values into text and back. Each ToText decodes the
 * bytes and formats them, and each FromText scans the text, checks the numbers and touches the
 * bytes only when everything fits; otherwise it sets the message and returns false. Two classes
 * share the form of milliseconds and days, two share the calendar text, and the last one packs its
 * fields bit by bit without a count from a base date.
 */
#include "dtm/DeviceModel/parameters/TimeParameters.h"

#include <algorithm>
#include <chrono>
#include <optional>

#include "dtm/DeviceModel/stores/BinaryBuffer.h"
#include "dtm/foundation/LanguageSupport.h"
#include "platform/text/Format.h"

using std::chrono::days;
using std::chrono::milliseconds;

namespace {

using CalendarTime = std::chrono::local_time<milliseconds>;
using TimeValueUnits = std::chrono::duration<std::int64_t, std::ratio<1, 32000>>;

// Day 0 of an ETime shown as date and time. Two bytes of days reach from here to 2163-06-06.
constexpr std::chrono::local_days kTimeBase(std::chrono::year(1984) / 1 / 1);
constexpr std::chrono::local_days kTimeValueBase(std::chrono::year(1972) / 1 / 1);

/// Hours may be more than a day has.
Text FormatClock(milliseconds time) {
  // Hours are not carried into days, so the largest count of four bytes, 4294967295 ms, becomes
  // "1193:02:47.295".
  const std::chrono::hh_mm_ss clock(time);
  return Format(u"%02d:%02d:%02d.%03d", clock.hours().count(), clock.minutes().count(), clock.seconds().count(),
                clock.subseconds().count());
}

// Empty unless each number lies in its range. This also refuses the -1 that callers preset for a
// missing number, as well as 24:00:00.000 and a second of 60.
std::optional<milliseconds> MakeClock(int hour, int minute, int second, int millisecond) {
  const auto isBelow = [](int value, int limit) { return value >= 0 && value < limit; };
  if (!isBelow(hour, 24) || !isBelow(minute, 60) || !isBelow(second, 60) || !isBelow(millisecond, 1000)) return {};
  return std::chrono::hours(hour) + std::chrono::minutes(minute) + std::chrono::seconds(second) +
         milliseconds(millisecond);
}

// Knows the lengths of months and the leap years: 2024-02-29 passes, 2023-02-29 does not.
bool IsDate(int year, int month, int day) {
  return std::chrono::year_month_day(std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)).ok();
}

Text FormatCalendarTime(CalendarTime time) {
  // Rounding down, not towards zero, keeps the time of day positive for moments before 1970 too.
  const auto day = std::chrono::floor<days>(time);
  // A device's clock may be anything, but the library's years end at 32767. The calendar repeats after 400 years.
  constexpr days kCycle(146097);
  // Remainder and quotient both round towards zero, so they also fit together before 1970. Day
  // 146098 leaves 1, which is 1970-01-02, and the quotient 1 adds 400 years: 2370-01-02.
  const std::chrono::year_month_day date(std::chrono::local_days(day.time_since_epoch() % kCycle));
  const std::int64_t year = int{date.year()} + 400 * (day.time_since_epoch() / kCycle);
  return Format(u"%04d-%02d-%02d %s", year, unsigned{date.month()}, unsigned{date.day()}, FormatClock(time - day));
}

std::optional<CalendarTime> ScanCalendarTime(const Text& text) {
  int year, month, day, hour, minute, second, millisecond;
  // The numbers have no initial values, so they may be used only after all seven were read.
  if (Scan(text, u"%4d-%2d-%2d %2d:%2d:%2d.%3d", {&year, &month, &day, &hour, &minute, &second, &millisecond}) != 7) {
    return {};
  }
  const auto clock = MakeClock(hour, minute, second, millisecond);
  if (!clock || !IsDate(year, month, day)) return {};
  return std::chrono::local_days(std::chrono::year(year) / month / day) + *clock;
}

// The form of ETime and EFFDuration

struct MillisecondsAndDays {
  // Both counts are read as unsigned. A time of more than 24 hours stays in the time and is not
  // added to the days.
  explicit MillisecondsAndDays(std::span<const std::uint8_t> bytes)
      : time(ReadNumber(bytes.first(4))), day(ReadNumber(bytes.subspan(4))) {}

  milliseconds time;
  days day;
};

/// False when there are more days than the bytes hold.
bool WriteMillisecondsAndDays(std::int64_t time, std::int64_t day, std::span<std::uint8_t> bytes) {
  // Checked before the first write, so a refusal leaves the bytes as they were. The time is not
  // checked here; its lowest four bytes are written.
  if (day < 0 || day > 0xFFFF) return false;
  WriteNumber(time, bytes.first(4));
  WriteNumber(day, bytes.subspan(4));
  return true;
}

}  // namespace

// Zero bytes are 00:00:00.000 as a clock and midnight of 1984-01-01 as a date and time.
void CTimeParameter::ApplyDefaultValue() { GetValueWrapper().Write(std::vector<std::uint8_t>(GetRawSize())); }

Text CTimeParameter::ToText(std::span<const std::uint8_t> bytes) const {
  const MillisecondsAndDays value(bytes);
  // The kind changes the text, not the bytes. Day 1 with 3600000 ms gives "01:00:00.000",
  // "1Days-01:00:00.000" or "1984-01-02 01:00:00.000".
  switch (GetOptions().timeKind) {
    case ETimeKind::Clock:
      return FormatClock(value.time);
    case ETimeKind::DaysAndClock:
      return Format(u"%dDays-%s", value.day.count(), FormatClock(value.time));
    default:
      // Here a time of more than 24 hours does move the date on.
      return FormatCalendarTime(kTimeBase + value.day + value.time);
  }
}

bool CTimeParameter::FromText(const Text& text, std::span<std::uint8_t> bytes, Text& message) const {
  // A plain clock has no days in its text, so entering one sets the stored days to 0.
  int day = 0;
  std::optional<milliseconds> time;
  if (GetOptions().timeKind == ETimeKind::DateAndTime) {
    if (const auto instant = ScanCalendarTime(text)) {
      // Splits the moment into midnight and the rest of the day. A date before 1984 gives a
      // negative day, which WriteMillisecondsAndDays refuses below.
      const auto date = std::chrono::floor<days>(*instant);
      day = (date - kTimeBase).count();
      time = *instant - date;
    }
  } else {
    int hour = -1, minute = -1, second = -1, millisecond = -1;  // no clock while one of them is missing
    if (GetOptions().timeKind == ETimeKind::Clock) {
      Scan(text, u"%2d:%2d:%2d.%3d", {&hour, &minute, &second, &millisecond});
    } else {
      // The days need no preset of their own: if they cannot be read, the clock numbers after them
      // stay -1 and the text is refused.
      Scan(text, u"%dDays-%2d:%2d:%2d.%3d", {&day, &hour, &minute, &second, &millisecond});
    }
    time = MakeClock(hour, minute, second, millisecond);
  }
  if (time && WriteMillisecondsAndDays(time->count(), day, bytes)) return true;
  message = GetText(u"TIMEPARAMETER_INVALID_TIME_FORMAT");
  return false;
}

Text CFFDurationParameter::ToText(std::span<const std::uint8_t> bytes) const {
  const MillisecondsAndDays value(bytes);
  // The milliseconds are shown as signed: the bytes of 4294967295 appear as -1, which matches the
  // negative numbers that FromText accepts.
  return Format(u"%d-%d", static_cast<std::int32_t>(value.time.count()), value.day.count());
}

bool CFFDurationParameter::FromText(const Text& text, std::span<std::uint8_t> bytes, Text& message) const {
  int time, day;
  // The order matters: time and day have values only when both were read.
  if (Scan(text, u"%d-%d", {&time, &day}) == 2 && WriteMillisecondsAndDays(time, day, bytes)) return true;
  message = GetText(u"PARAMETER_INVALID_VALUE");
  return false;
}

Text CFFTimeValueParameter::ToText(std::span<const std::uint8_t> bytes) const {
  // Read as signed, so a negative count shows a moment before 1972.
  const TimeValueUnits time(static_cast<std::int64_t>(ReadNumber(bytes)));
  // 32 units make a millisecond and the remainder is dropped: 33 units show as 1 ms.
  return FormatCalendarTime(kTimeValueBase + std::chrono::floor<milliseconds>(time));
}

bool CFFTimeValueParameter::FromText(const Text& text, std::span<std::uint8_t> bytes, Text& message) const {
  const auto instant = ScanCalendarTime(text);
  // Unlike ToText, input does not go below the base, so the count written is never negative.
  if (!instant || *instant < kTimeValueBase) {
    message = GetTextWithArgument(u"PARAMETER_INVALID_INPUT_FORMAT", u"yyyy-mm-dd hh:mm:ss.mmm");
    return false;
  }
  // Exact, since each millisecond becomes 32 units. A finer part that the value had before is lost
  // once its text is entered again.
  WriteNumber(TimeValueUnits(*instant - kTimeValueBase).count(), bytes);
  return true;
}

Text CFFDateAndTimeParameter::ToText(std::span<const std::uint8_t> bytes) const {
  // The first two bytes hold the milliseconds within the minute, high byte first: 0xB2 0x6E is
  // 45678, shown as 45.678.
  const int inMinute = bytes[0] << 8 | bytes[1];
  const int year = bytes[6] & 0x7F;
  // Two numbers share a byte twice: byte 4 has the day in its low five bits and the day of the
  // week in the top three, byte 3 the hour and, in the top bit, summer time. Years 0 to 50 belong
  // to 2000, higher ones to 1900.
  return Format(u"%04d-%02d-%02d %02d:%02d:%02d.%03d %d %d", year <= 50 ? 2000 + year : 1900 + year, bytes[5] & 0x3F,
                bytes[4] & 0x1F, bytes[3] & 0x1F, bytes[2] & 0x3F, inMinute / 1000, inMinute % 1000, bytes[4] >> 5,
                bytes[3] >> 7);
}

bool CFFDateAndTimeParameter::FromText(const Text& text, std::span<std::uint8_t> bytes, Text& message) const {
  int year, month, day, hour, minute, second, millisecond, dayOfWeek, summerTime;
  if (Scan(text, u"%4d-%2d-%2d %2d:%2d:%2d.%3d %1d %1d",
           {&year, &month, &day, &hour, &minute, &second, &millisecond, &dayOfWeek, &summerTime}) != 9) {
    message = GetText(u"DATETIME_PARAMETER_INVALID_FORMAT");
    return false;
  }
  // The rows are tested in order and the first failure chooses the message. The years are the
  // hundred that two digits can tell apart in ToText. The last row catches days that their month
  // lacks, such as April 31. The day of the week is not compared with the date.
  const struct {
    int value, lowest, highest;
    const char16_t* refusal;
  } checks[] = {
      {year, 1951, 2050, u"FF_DATETIME_PARAMETER_INVALID_FORMAT_YEAR"},
      {month, 1, 12, u"DATETIME_PARAMETER_INVALID_FORMAT_MONTH"},
      {day, 1, 31, u"DATETIME_PARAMETER_INVALID_FORMAT_DAYOFMONTH"},
      {hour, 0, 23, u"DATETIME_PARAMETER_INVALID_FORMAT_HOUR"},
      {minute, 0, 59, u"DATETIME_PARAMETER_INVALID_FORMAT_MINUTE"},
      {second, 0, 59, u"FF_DATETIME_PARAMETER_INVALID_FORMAT_SECOND"},
      {millisecond, 0, 999, u"DATETIME_PARAMETER_INVALID_FORMAT_MILLISECOND"},
      {dayOfWeek, 1, 7, u"DATETIME_PARAMETER_INVALID_FORMAT_DAYOFWEEK"},
      {summerTime, 0, 1, u"DATETIME_PARAMETER_INVALID_FORMAT_SU"},
      {IsDate(year, month, day), true, true, u"DATETIME_PARAMETER_INVALID_FORMAT_DAYOFMONTH"},
  };
  for (const auto& check : checks) {
    if (check.value < check.lowest || check.value > check.highest) {
      message = GetText(check.refusal);
      return false;
    }
  }
  // At most 59999, so it fits two bytes.
  const int inMinute = second * 1000 + millisecond;
  // In the order that ToText reads. Hour 14 in summer time becomes 0x8E, day 15 with day of the
  // week 3 becomes 0x6F, and 2050 becomes 50. The checks above keep each number within a byte.
  const int values[] = {inMinute >> 8,        inMinute & 0xFF, minute,    hour | summerTime << 7,
                        day | dayOfWeek << 5, month,           year % 100};
  std::ranges::copy(values, bytes.begin());
  return true;
}
