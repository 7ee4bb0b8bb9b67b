/*
 * Edits a date by comparing the picker with settledDate_, the last date that was reported or
 * committed. Control data set settledDate_ through TakeValue, Commit moves the picker's date into
 * it and sends it, and DropChange puts it back into the picker. Create must come first, since the
 * other methods work on the picker.
 */
#include "ui/framework/controls/FdtDatePickerControl.h"

#include <chrono>

#include "platform/text/Format.h"

namespace {

constexpr char16_t kDateFormat[] = u"%04d-%02d-%02d";
constexpr Gui::Date kNoRealDate = {1900, 1, 1};

Text FormatDate(const Gui::Date& date) { return Format(kDateFormat, date.year, date.month, date.day); }

/// Three numbers, which need not make a day of the calendar.
std::optional<Gui::Date> ParseDate(const Text& text) {
  Gui::Date date;
  // All three numbers must be found: "2013-12" yields two and counts as no date.
  if (Scan(text, kDateFormat, {&date.year, &date.month, &date.day}) != 3) return std::nullopt;
  return date;
}

// Rejects days that the calendar lacks, such as 2013-02-29, while 2012-02-29 passes. Years below
// 100 fail too.
bool IsRealDate(const Gui::Date& date) {
  constexpr int kFirstYear = 100;
  return date.year >= kFirstYear && (std::chrono::year(date.year) / date.month / date.day).ok();
}

// Near midnight this can differ by a day from the user's local date.
Gui::Date TodayInUtc() {
  const std::chrono::year_month_day today{floor<std::chrono::days>(std::chrono::system_clock::now())};
  return {int{today.year()}, static_cast<int>(unsigned{today.month()}), static_cast<int>(unsigned{today.day()})};
}

}  // namespace

void CFdtDatePickerControl::Create() {
  CreateLabel();
  CreateStatusIcon();
  picker_ = AddWindow(Gui::DatePicker::Create(ViewWindow(), metrics_.Control()));
  // Makes the initial date count as unchanged, so leaving the field before any data arrive commits
  // nothing.
  settledDate_ = picker_.GetDate();
  picker_.OnEnter([this] { Commit(); });
  picker_.OnPicked([this] { Commit(); });
  picker_.OnKillFocus([this](Gui::FocusLoss why) { why == Gui::FocusLoss::Left ? Commit() : DropChange(); });
  UpdateEditState();
}

void CFdtDatePickerControl::UpdateData(const XmlNode& data) {
  ApplyValidator(data);
  if (const auto value = CGlobalUtilities::FindXmlValue(data, u"./@value")) TakeValue(*value);
  ApplyAvailable(data);
  // Must follow ApplyAvailable to override it. isDate_ outlives the call, so data without a value
  // keep the control unavailable after a bad one.
  if (!isDate_) SetAvailable(false);
  ApplySemanticError(data);
  ApplyEnabled(data);
  ApplyTooltip(data, picker_);
  ApplyLabel(data, label_);
  ApplyModified(data);
  UpdateStatus();
}

void CFdtDatePickerControl::TakeValue(const Text& value) {
  // Worked out before settledDate_ changes, because IsChanged compares against it.
  const bool isBeingEdited = IsChanged() && picker_.HasFocus() && IsEditable();
  const std::optional<Gui::Date> date = ParseDate(value);
  isDate_ = date && IsRealDate(*date);
  // "2013-12-04" is shown as it is, "0000-00-00" becomes 1900-01-01, and a text that does not
  // parse becomes today.
  settledDate_ = isDate_ ? *date : date ? kNoRealDate : TodayInUtc();
  if (!isBeingEdited) picker_.SetDate(settledDate_);
}

void CFdtDatePickerControl::UpdateEditState() {
  picker_.SetReadOnly(!IsEditable());
  if (!IsEditable()) DropChange();
}

std::optional<Text> CFdtDatePickerControl::GetValidationError() { return Validate(FormatDate(picker_.GetDate())); }

void CFdtDatePickerControl::Commit() {
  if (!IsChanged() || !IsEditable()) return;
  UpdateStatus();
  // An invalid date stays in the picker, uncommitted, with the status already updated.
  if (GetValidationError()) return;
  // Settled before the event goes out, so that losing the focus after Enter does not send the same
  // date again.
  settledDate_ = picker_.GetDate();
  CGenericSetEvent event(Source(), FormatDate(settledDate_), true);
  FireSetEvent(event);
}

void CFdtDatePickerControl::DropChange() {
  if (!IsChanged()) return;
  picker_.SetDate(settledDate_);
  UpdateStatus();
}
