#include "ui/framework/controls/FdtControlBase.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "ui/framework/model/IUIController.h"
#include "ui/framework/util/SharedIcons.h"

namespace {

constexpr auto Find = CGlobalUtilities::FindXmlValue;
/// More than any screen holds; keeps the height of a label within its type.
constexpr std::uint32_t kMostLabelLines = 1000;

bool IsTrueOrAbsent(const XmlNode& data, std::u16string_view path) {
  const std::optional<Text> text = Find(data, path);
  return !text || CConversions::ToBool(*text);
}

}  // namespace

CFdtControlBase::CFdtControlBase(const ControlSite& site, const RowMetrics& metrics)
    : parentView_(site.view),
      controller_(site.controller),
      metrics_(metrics),
      enableIconTooltip_(site.enableIconTooltip),
      controlId_(site.controlId),
      showInstanceDatasetIcon_(site.showInstanceDatasetIcon) {}

void CFdtControlBase::Destroy() {
  for (const Gui::Window& window : std::exchange(windows_, {})) {
    attached_ ? window.DropCallbacks() : window.Destroy();
  }
}

void CFdtControlBase::SetTag(const Text& tag) {
  tag_ = tag;
  for (const Gui::Window& window : windows_) window.SetName(tag);
}

void CFdtControlBase::SetPosition(Gui::Point place) {
  const Gui::Point from = GetPosition();
  for (const Gui::Window& window : windows_) {
    const Gui::Rect rect = window.GetRect();
    window.MoveTo({rect.x + place.x - from.x, rect.y + place.y - from.y});
  }
}

void CFdtControlBase::Show(bool visible) {
  for (const Gui::Window& window : windows_) window.Show(visible);
}

bool CFdtControlBase::IsEditable() const { return enabled_ && controller_.IsWriteAllowed(); }

void CFdtControlBase::UpdateEditState() {
  if (!readOnly_) EnableInput(IsEditable());
}

void CFdtControlBase::SetLabelLines(std::uint32_t lines) {
  if (lines <= 1) return;
  metrics_.labelHeight = static_cast<int>(std::min(lines, kMostLabelLines)) * CGlobalUtilities::GetTextHeight(u"(");
}

Gui::Window CFdtControlBase::ViewWindow() const { return parentView_.GetHwnd(); }

void CFdtControlBase::RemoveWindow(const Gui::Window& window) {
  const Gui::Window gone = window;
  std::erase(windows_, gone);
  gone.Destroy();
}

void CFdtControlBase::CreateLabel() {
  label_ = AddWindow(Gui::Label::Create(ViewWindow(), metrics_.Label()));
  label_.LevelWith(metrics_.controlHeight);
}

void CFdtControlBase::CreateStatusIcon() {
  statusIcon_ = AddWindow(Gui::Picture::Create(ViewWindow(), metrics_.Icon(), CSharedIcons::GetIcon(Icons::kBlank)));
}

void CFdtControlBase::AttachLabelAndStatusIcon(const Gui::Label& label, const Gui::Picture& statusIcon) {
  attached_ = true;
  if (label) label_ = AddWindow(label);
  if (statusIcon) statusIcon_ = AddWindow(statusIcon);
}

void CFdtControlBase::CreateUnit() {
  unit_ = AddWindow(Gui::Label::Create(ViewWindow(), metrics_.Unit()));
  unit_.LevelWith(metrics_.controlHeight);
}

Gui::Rect CFdtControlBase::GetBoundingRect() const {
  Gui::Rect bounds;
  for (const Gui::Window& window : windows_) bounds = Gui::Union(bounds, window.GetRect());
  return bounds;
}

void CFdtControlBase::UpdateQuietly(const Gui::Callback& update) {
  try {
    update();
  } catch (...) {
    LogCaughtException(tag_);
    if (!available_) UpdateStatus();
  }
}

void CFdtControlBase::ApplyModified(const XmlNode& data) { modified_ = data.GetAttribute(u"modified") == u"1"; }
void CFdtControlBase::ApplyAvailable(const XmlNode& data) { available_ = data.GetAttribute(u"available") != u"0"; }
void CFdtControlBase::ApplyRefreshing(const XmlNode& data) { refreshing_ = data.GetAttribute(u"refreshing") == u"1"; }

void CFdtControlBase::ApplySemanticError(const XmlNode& data) {
  semanticError_ = Find(data, u"./@semanticError");
  isRefused_ = false;
}

void CFdtControlBase::ApplyLabel(const XmlNode& data, const Gui::Window& window) {
  if (const auto label = Find(data, u"./@label")) window.SetText(*label);
}

void CFdtControlBase::ApplyUnit(const XmlNode& data, const Gui::Window& window) {
  if (const auto unit = Find(data, u"./@unit")) window.SetText(*unit);
}

void CFdtControlBase::ApplyTooltip(const XmlNode& data, const Gui::Window& window) {
  if (const auto tooltip = Find(data, u"./@tooltip")) parentView_.SetToolTip(window, *tooltip);
}

void CFdtControlBase::ApplyHelpContextId(const XmlNode& data) {
  const Text id = CGlobalUtilities::GetXmlValue(data, u"./@helpContextID", u"-1");
  if (id != u"-1") helpContextId_ = CConversions::ToUnsignedLong(id);
}

void CFdtControlBase::ApplyEnabled(const XmlNode& data) {
  enabled_ = IsTrueOrAbsent(data, u"./@enabled");
  UpdateEditState();
}

void CFdtControlBase::ApplyVisible(const XmlNode& data) { Show(IsTrueOrAbsent(data, u"./@visible")); }

void CFdtControlBase::ApplyValidator(const XmlNode& element) {
  SetValidator(CValidatorFactory::CreateValidator(element, &controller_.GetTextResource(),
                                                  controller_.GetCustomValidatorFactory()));
}

std::optional<Text> CFdtControlBase::Validate(const Text& value) {
  if (!validator_ || validator_->Validate(value)) return std::nullopt;
  return validator_->GetErrorText();
}

void CFdtControlBase::UpdateStatus() {
  // An event may have destroyed the view: its empty windows say nothing about the value.
  if (!ViewWindow()) return;
  ValueState state{.available = available_,
                   .error = available_ ? GetValidationError() : std::nullopt,
                   .modified = IsModified(),
                   .ofDataSet = showInstanceDatasetIcon_,
                   .refreshing = refreshing_};
  if (!state.error) state.error = semanticError_;
  SetStatusLevel(ShowValueState(statusIcon_, state, enableIconTooltip_ ? &controller_.GetTextResource() : nullptr));
}

void CFdtControlBase::SetStatusLevel(StatusLevel level) {
  const StatusLevel inputLevel = InputLevelOf(level, isRefused_ || IsModified());
  if (level == statusLevel_ && inputLevel == inputLevel_) return;
  statusLevel_ = level;
  inputLevel_ = inputLevel;
  parentView_.UpdateStatus(controlId_);
}

void CFdtControlBase::FireSetEvent(CSetEvent& event) {
  controller_.FireEvent(event);
  if (!event.HasReply()) return;
  SetSemanticError(event.GetReplyText());
  isRefused_ = true;
  UpdateStatus();
}
