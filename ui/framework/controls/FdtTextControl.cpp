/*
 * Keeps a value in an edit box and turns typed text into set events. Control data arrive in
 * UpdateData, which records them in lastValue_ and settledText_ and shows them unless the user is
 * typing. The box's own modified flag marks typed text: Enter or leaving the box sends it through
 * Commit and Send, while other losses of focus or of the right to edit put settledText_ back.
 * Create and AttachToWindows both end in ConnectEdit, which hooks up these paths.
 */
#include "ui/framework/controls/FdtTextControl.h"

#include "dtm/foundation/Conversions.h"

namespace {

constexpr int kBorders = 6;
/// More than any screen holds; keeps the width of the box within its type.
constexpr int kMostCharactersInSight = 10000;

}  // namespace

void CFdtTextControl::Create() {
  if (IsAttached()) return;
  if (autoSize_) {
    // With letters 10 wide, a length of 20 asks for 206. The length -1, for no limit, gives -4, so
    // the maximum keeps the width that was set.
    const int needed =
        std::min(stringLength_, kMostCharactersInSight) * CGlobalUtilities::GetTextWidth(u"W") + kBorders;
    metrics_.controlWidth = std::max(metrics_.controlWidth, needed);
  }
  CreateLabel();
  CreateStatusIcon();
  edit_ = AddWindow(Gui::Edit::Create(ViewWindow(), metrics_.Control()));
  edit_.SetHelpId(helpContextId_);
  CreateUnit();
  ConnectEdit();
}

void CFdtTextControl::AttachToWindows(const Gui::Label& label, const Gui::Picture& icon, const Gui::Edit& edit,
                                      const Gui::Label& unit) {
  SetAttached(true);
  label_ = AddWindow(label);
  statusIcon_ = AddWindow(icon);
  edit_ = AddWindow(edit);
  unit_ = AddWindow(unit);
  if (edit && (edit.IsReadOnly() || !edit.IsEnabled())) SetReadOnly(true);
  // Typing that is dropped before the first control data returns to the dialog's own text.
  settledText_ = edit.GetText();
  ConnectEdit();
}

void CFdtTextControl::ConnectEdit() {
  // The length may have been set before this box was there, so it is applied again.
  SetStringLength(stringLength_);
  edit_.OnChange([this] { UpdateStatus(); });
  edit_.OnEnter([this] {
    Commit();
    UpdateStatus();
  });
  edit_.OnKillFocus([this](Gui::FocusLoss why) { OnKillFocus(why); });
}

void CFdtTextControl::UpdateData(const XmlNode& data) {
  // Without a new value, IsModified must not compare the box with an old one.
  lastValue_.reset();
  ApplyValidator(data);
  ApplyAvailable(data);
  if (const std::optional<Text> value = ValueOf(data)) {
    lastValue_ = settledText_ = *value;  // also under typed text, which must not pass for the value
    // With "12" typed over "10", data that bring "11" leave "12" in the box; "11" comes back if
    // the typing is dropped.
    const bool isBeingEdited = edit_.IsModified() && edit_.HasFocus() && IsEditable();
    if (!isBeingEdited) ShowValue(*value);
  }
  ApplySemanticError(data);
  ApplyUnit(data, unit_);
  ApplyLabel(data, label_);
  ApplyTooltip(data, label_);
  ApplyRefreshing(data);
  ApplyEnabled(data);
  ApplyModified(data);
  if (const auto length = CGlobalUtilities::FindXmlValue(data, u"./@stringLength")) {
    SetStringLength(CConversions::ToLong(*length));
  }
  ApplyVisible(data);
  ApplyHelpContextId(data);
  edit_.SetHelpId(helpContextId_);
  UpdateStatus();
}

std::optional<Text> CFdtTextControl::ValueOf(const XmlNode& data) const {
  return CGlobalUtilities::FindXmlValue(data, u"./@value");
}

void CFdtTextControl::ShowValue(const Text& value) {
  lastValue_ = settledText_ = value;
  edit_.SetText(value);
  edit_.SetModified(false);
}

void CFdtTextControl::EnableInput(bool enable) {
  edit_.SetReadOnly(!enable);
  // With nothing typed, the text stays as it is and the status needs no update.
  if (enable || !edit_.IsModified()) return;
  DropTypedText();
  UpdateStatus();
}

void CFdtTextControl::SetStringLength(int length) {
  if (length < 0) return;
  stringLength_ = length;
  edit_.SetLimit(length);
  TruncateToLimit();
}

void CFdtTextControl::TruncateToLimit() {
  const Text text = edit_.GetText();
  if (stringLength_ < 0 || std::cmp_less_equal(text.size(), stringLength_)) return;
  // Cutting must not turn typed text into settled text or the reverse, so the flag is carried
  // across SetText.
  const bool typed = edit_.IsModified();
  edit_.SetText(text.substr(0, stringLength_));
  edit_.SetModified(typed);
  edit_.Select(stringLength_, stringLength_);
}

void CFdtTextControl::OnKillFocus(Gui::FocusLoss why) {
  why == Gui::FocusLoss::Left ? Commit() : DropTypedText();
  UpdateStatus();
}

void CFdtTextControl::Commit() {
  if (!edit_.IsModified()) return;
  // Cleared before the event goes out, so that a loss of focus during Send finds nothing to commit
  // a second time.
  edit_.SetModified(false);
  // lastValue_ stays, so the control counts as modified until data confirm the new text.
  settledText_ = edit_.GetText();
  Send(edit_.GetText());
}

void CFdtTextControl::Send(const Text& text) {
  CTextDataSetEvent event(Source(), text, !GetValidationError());
  FireSetEvent(event);
}

void CFdtTextControl::DropTypedText() {
  if (!edit_.IsModified()) return;
  edit_.SetText(settledText_);
  edit_.SetModified(false);
  // settledText_ is kept uncut and may be longer than the limit.
  TruncateToLimit();
}

std::optional<Text> CFdtTextControl::GetValidationError() { return Validate(edit_.GetText()); }

bool CFdtTextControl::IsModified() const { return modified_ || (lastValue_ && *lastValue_ != edit_.GetText()); }
