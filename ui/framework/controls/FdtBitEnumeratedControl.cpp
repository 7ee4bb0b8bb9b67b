#include "ui/framework/controls/FdtBitEnumeratedControl.h"

#include "dtm/foundation/Conversions.h"
#include "ui/framework/model/IApplicationView.h"

namespace {

constexpr int kRowGap = 10;
constexpr int kRoomForBox = 25;

}  // namespace

void CFdtBitEnumeratedControl::Create() {
  if (IsAttached()) return;
  CreateLabel();
  CreateStatusIcon();
  int widestLabel = 0;
  for (const CBitEnumerator& bit : bits_)
    widestLabel = std::max(widestLabel, CGlobalUtilities::GetTextWidth(bit.label));
  metrics_.controlWidth = widestLabel + kRoomForBox;

  boxes_.clear();
  Gui::Rect rect = metrics_.Control();
  for (const CBitEnumerator& bit : bits_) {
    Connect(boxes_.emplace_back(ViewWindow(), rect, bit.label, Gui::Button::Kind::CheckBox), bit);
    rect.y += rect.height + kRowGap;
  }
}

void CFdtBitEnumeratedControl::AttachToDialogItems(const Gui::Label& label, const Gui::Picture& statusIcon,
                                                   const CBitEnumeratorList& bits) {
  AttachLabelAndStatusIcon(label, statusIcon);
  bits_ = bits;
  boxes_.clear();
  for (const CBitEnumerator& bit : bits_) Connect(boxes_.emplace_back(Gui::Button(bit.checkBox), bit.label), bit);
}

void CFdtBitEnumeratedControl::Connect(const CBitEnumeratedCheckBox& box, const CBitEnumerator& bit) {
  parentView_.SetToolTip(AddWindow(box.Button()), bit.tooltip);
  parentView_.SetToolTip(AddWindow(box.ReadOnlyText()), bit.tooltip);
  box.Button().OnClicked([this, mask = bit.mask, button = box.Button()] { OnBitChanged(mask, button.IsChecked()); });
}

void CFdtBitEnumeratedControl::UpdateData(const XmlNode& data) {
  ApplyValidator(data);
  ApplyTooltip(data, label_);
  ApplyLabel(data, label_);
  ApplyRefreshing(data);
  ApplyAvailable(data);
  ApplyValue(data);
  ApplySemanticError(data);
  if (const auto error = CGlobalUtilities::FindXmlValue(data, u"./@inconsistentFlag")) SetSemanticError(*error);
  ApplyEnabled(data);
  ApplyModified(data);
  UpdateStatus();
}

void CFdtBitEnumeratedControl::ApplyValue(const XmlNode& data) {
  if (!available_) return ShowValue(0);
  const std::optional<Text> value = CGlobalUtilities::FindXmlValue(data, u"./@value");
  try {
    if (value) ShowValue(CConversions::ToUnsignedLong(*value));
  } catch (const std::exception&) {
    // The boxes stay as they are, and the rest of the data still counts.
  }
}

void CFdtBitEnumeratedControl::ShowValue(std::uint32_t value) {
  value_ = value;
  for (std::size_t i = 0; i < boxes_.size(); ++i)
    boxes_[i].Button().SetChecked((value & bits_[i].mask) == bits_[i].mask);
}

void CFdtBitEnumeratedControl::EnableInput(bool enable) {
  for (const CBitEnumeratedCheckBox& box : boxes_) box.SetEditable(enable);
}

void CFdtBitEnumeratedControl::OnBitChanged(std::uint32_t mask, bool checked) {
  const std::uint32_t value = checked ? value_ | mask : value_ & ~mask;
  if (std::exchange(value_, value) != value) {
    CBitEnumSetEvent event(Source(), static_cast<std::int32_t>(value), !GetValidationError());
    FireSetEvent(event);
  }
  UpdateStatus();
}

std::optional<Text> CFdtBitEnumeratedControl::GetValidationError() {
  return Validate(CConversions::ToString(static_cast<std::int32_t>(value_)));
}
