#include "ui/deviceviews/SegmentLimitEditControl.h"

#include "dtm/foundation/StringUtilities.h"
#include "ui/framework/controls/descriptors/EnumParameterDescriptor.h"
#include "ui/framework/controls/descriptors/NumericParameterDescriptor.h"

CSegmentLimitEditControl::CSegmentLimitEditControl(const DialogSite& site, const Gui::Edit& edit,
                                                   const Gui::Picture& statusIcon)
    : site_(site), edit_(edit), statusIcon_(statusIcon) {
  edit_.SetReadOnly(true);
  edit_.OnChar([this](char16_t character) { return entry_.Accepts(GetText(), edit_.Selection(), character); });
  edit_.OnChange([this] { ShowStatus(); });
  edit_.OnEnter([this] { Apply(); });
  edit_.OnKillFocus([this](Gui::FocusLoss why) { OnKillFocus(why); });
}

void CSegmentLimitEditControl::Bind(IParameterDescription* description, std::uint32_t parameterId,
                                    const Text& valueType, const Text& editFormat) {
  description_ = description;
  parameterId_ = parameterId;
  valueKind_ = valueType == u"ReadOnlyText"       ? ValueKind::Text
               : valueType == u"ReadOnlyTextEnum" ? ValueKind::EnumText
                                                  : ValueKind::Number;
  entry_ = CNumberEntry(valueType, editFormat);
  InitRange();
  Clear();
}

void CSegmentLimitEditControl::Clear() {
  valueText_ = committedText_ = refusal_ = {};
  isAvailable_ = true;
  edit_.SetText({});
  edit_.SetReadOnly(true);
  if (statusIcon_) SetStatus(ShowValueState(statusIcon_, {}, nullptr));
}

void CSegmentLimitEditControl::InitRange() {
  min_ = entry_.GetTypeMinimum();
  max_ = entry_.GetTypeMaximum();
  const auto* numeric = dynamic_cast<const CNumericParameterDescriptor*>(description_);
  if (!numeric) return;
  const CNumberEntry decimal;
  const std::optional<double> min = decimal.ToNumber(numeric->GetMin());
  if (!min) return;
  min_ = *min;
  max_ = decimal.ToNumber(numeric->GetMax()).value_or(max_);
}

void CSegmentLimitEditControl::Refresh(bool editable) {
  if (!description_ || !edit_) return;
  description_->Refresh(site_.application);
  SetEditable(editable);
  isAvailable_ = description_->IsAvailable();
  valueText_ = committedText_ = isAvailable_ || statusIcon_ ? ReadValueText() : Text();
  refusal_ = {};
  if (!IsBeingTypedIn()) edit_.SetText(valueText_);
  ShowStatus();
}

Text CSegmentLimitEditControl::ReadValueText() const {
  const auto* enumeration = dynamic_cast<const CEnumParameterDescriptor*>(description_);
  const bool wantsCaption = valueKind_ == ValueKind::EnumText && enumeration;
  return CStringUtilities::Trim(wantsCaption ? enumeration->GetCurrentValueCaption() : description_->GetValue());
}

void CSegmentLimitEditControl::SetEditable(bool editable) {
  const bool readOnly = !editable || valueKind_ != ValueKind::Number || !site_.MayWrite();
  if (readOnly) DropTypedText();
  edit_.SetReadOnly(readOnly);
}

void CSegmentLimitEditControl::Apply() {
  if (!site_.access || !description_ || edit_.IsReadOnly() || !site_.MayWrite()) return;
  const Text text = GetText();
  if (text == committedText_) {
    edit_.SetModified(false);
    return;
  }
  // The DTM keeps even a number that it refuses as out of range, and others would take that for the limit.
  if (Validate(text) >= kLevelInvalid) return;

  Text refusal;
  CheckResult(
      site_.access->SetEngineeringValue(site_.application, static_cast<std::int32_t>(parameterId_), text, &refusal));
  committedText_ = text;
  refusal_ = refusal;
  edit_.SetModified(false);
  if (refusal.empty()) {
    OnAccepted();
    valueText_ = text;
    isAvailable_ = true;
    description_->Refresh(site_.application);
  }
  ShowStatus();
}

void CSegmentLimitEditControl::OnKillFocus(Gui::FocusLoss why) {
  if (why == Gui::FocusLoss::Left) {
    Apply();
  } else {
    DropTypedText();
  }
}

bool CSegmentLimitEditControl::IsBeingTypedIn() const {
  return edit_.HasFocus() && !edit_.IsReadOnly() && edit_.IsModified();
}

void CSegmentLimitEditControl::DropTypedText() {
  if (!edit_.IsModified()) return;
  edit_.SetText(committedText_);
  ShowStatus();
}

ValueState CSegmentLimitEditControl::Judge(const Text& text) const {
  if (valueKind_ != ValueKind::Number) return {};
  const std::optional<double> number = entry_.ToNumber(text);
  if (!number) return {.available = false};
  if (*number < min_ || *number > max_) return {.error = FormatRangeMessage()};
  return {.modified = text != valueText_};
}

Text CSegmentLimitEditControl::FormatRangeMessage() const {
  const ITextResource& texts = site_.controller.GetTextResource();
  const auto* numeric = dynamic_cast<const CNumericParameterDescriptor*>(description_);
  if (!numeric) return texts.GetText(UiText::InvalidModified);
  const Text withMin = CStringUtilities::Replace(texts.GetText(UiText::ValueOutOfRange), u"{min}",
                                                 CStringUtilities::Trim(numeric->GetMin()));
  return CStringUtilities::Replace(withMin, u"{max}", CStringUtilities::Trim(numeric->GetMax()));
}

StatusLevel CSegmentLimitEditControl::Validate(const Text& text) {
  if (!statusIcon_ || !description_) return kLevelNormal;
  const StatusLevel level = ShowValueState(statusIcon_, Judge(text), &site_.controller.GetTextResource());
  SetStatus(level);
  return level;
}

void CSegmentLimitEditControl::ResetStatus() {
  isAvailable_ = false;
  if (statusIcon_) ShowValueState(statusIcon_, {.available = false}, &site_.controller.GetTextResource());
}

void CSegmentLimitEditControl::ShowStatus() {
  const Text text = GetText();
  if (!isAvailable_ && text == valueText_) {
    ResetStatus();
  } else {
    Validate(text);
  }
}

void CSegmentLimitEditControl::SetStatus(StatusLevel level) {
  const StatusLevel inputLevel = InputLevelOf(level, GetText() != valueText_);
  if (level == status_ && inputLevel == inputLevel_) return;
  status_ = level;
  inputLevel_ = inputLevel;
  OnStatusChanged();
}
