#include "ui/framework/controls/FdtLEDControl.h"

#include "dtm/foundation/Conversions.h"

namespace {

constexpr int kRowGap = 5, kRowPitch = CLedEntry::kSize + kRowGap;
constexpr int kCaptionHeight = 20;

}  // namespace

void CFdtLEDControl::Create() {
  CreateLabel();
  CreateStatusIcon();
}

void CFdtLEDControl::Destroy() {
  DestroyEntries();
  CFdtControlBase::Destroy();
}

void CFdtLEDControl::UpdateData(const XmlNode& data) {
  UpdateQuietly([&] {
    ApplyAvailable(data);
    if (const auto label = CGlobalUtilities::FindXmlValue(data, u"./@label")) SetLabel(*label);
    ApplyTooltip(data, label_);
    ApplyRefreshing(data);
    ShowBits(data.SelectNodes(u".//BitEnumerator"), ValueOf(data));
    const auto error = CGlobalUtilities::FindXmlValue(data, u"./@inconsistentFlag");
    error ? SetSemanticError(*error) : ClearSemanticError();
    UpdateEditState();
    UpdateStatus();
  });
}

void CFdtLEDControl::UpdateStatus() {
  for (CLedEntry& entry : entries_) entry.SetFaded(!available_);
  CFdtControlBase::UpdateStatus();
}

std::uint32_t CFdtLEDControl::ValueOf(const XmlNode& node) {
  return CConversions::ToUnsignedLong(CGlobalUtilities::GetXmlValue(node, u"./@value", u"0"));
}

void CFdtLEDControl::ShowBits(const std::vector<XmlNode>& enumerators, std::uint32_t value) {
  if (HasEnumeratorSetChanged(enumerators)) DestroyEntries();
  for (const XmlNode& enumerator : enumerators) ShowBit(enumerator, value);
}

void CFdtLEDControl::ShowBit(const XmlNode& enumerator, std::uint32_t value) {
  const std::uint32_t mask = ValueOf(enumerator);
  const auto known = std::ranges::find(entries_, mask, &CLedEntry::GetValue);
  CLedEntry& entry = known != entries_.end() ? *known : AddEntry(mask);
  entry.SetLabel(enumerator.GetAttribute(u"label"));
  entry.SetColor(LedColorOf(enumerator.GetAttribute(u"status")));
  entry.GetLedWindow().SetLit(IsLedLit(mask, value));
  ApplyTooltip(enumerator, entry.GetLedWindow());
  ApplyTooltip(enumerator, entry.GetLabelWindow());
}

bool CFdtLEDControl::HasEnumeratorSetChanged(const std::vector<XmlNode>& enumerators) const {
  return enumerators.size() != entries_.size() ||
         !std::ranges::all_of(enumerators, [this](const XmlNode& bit) { return FindEntry(ValueOf(bit)); });
}

const CLedEntry* CFdtLEDControl::FindEntry(std::uint32_t value) const {
  const auto found = std::ranges::find(entries_, value, &CLedEntry::GetValue);
  return found != entries_.end() ? &*found : nullptr;
}

Gui::Rect CFdtLEDControl::IconCell() const {
  const Gui::Rect icon = statusIcon_.GetRect();
  return statusIcon_ ? Gui::Rect{icon.x, icon.y - metrics_.IconTop(), icon.width, icon.height} : icon;
}

Gui::Rect CFdtLEDControl::GetBoundingRect() const { return Gui::Union(CFdtControlBase::GetBoundingRect(), IconCell()); }

CLedEntry& CFdtLEDControl::AddEntry(std::uint32_t value) {
  const Gui::Rect icon = IconCell();
  const int row = static_cast<int>(entries_.size());
  CLedEntry& entry = entries_.emplace_back(ViewWindow(), value);
  AddWindow(entry.GetLedWindow());
  AddWindow(entry.GetLabelWindow());
  entry.MoveTo({icon.Right() + metrics_.iconToControlGap, icon.y + row * kRowPitch});
  return entry;
}

void CFdtLEDControl::DestroyEntries() {
  for (const CLedEntry& entry : entries_) {
    RemoveWindow(entry.GetLedWindow());
    RemoveWindow(entry.GetLabelWindow());
  }
  entries_.clear();
}

void CFdtLEDControl::EnableInput(bool enable) {
  for (const CLedEntry& entry : entries_) {
    entry.GetLedWindow().Enable(enable);
    entry.GetLabelWindow().Enable(enable);
  }
}

Gui::Size CFdtLEDControl::GetSize() const {
  if (!statusIcon_) return {};
  int widest = 0;
  for (const CLedEntry& entry : entries_) widest = std::max(widest, entry.GetWidth());
  const int top = IconCell().y - GetPosition().y;
  return {metrics_.Control().x + widest, top + static_cast<int>(entries_.size()) * kRowPitch - kRowGap};
}

void CFdtLEDControl2::Create() {
  caption_ = Caption::Create(ViewWindow(), metrics_.ControlAlone());
  label_ = AddWindow(caption_.heading);
  AddWindow(caption_.separator);
  CreateStatusIcon();
  statusIcon_.MoveTo({0, kCaptionHeight + metrics_.IconTop()});
}

void CFdtLEDControl2::SetLabel(const Text& text) {
  label_.SetText(text);
  caption_.Layout(layoutLabelWidth_);
}

void CFdtLEDControl2::SetLabelWidth(int width) {
  CFdtLEDControl::SetLabelWidth(width);
  caption_.Layout(width);
}

void CFdtBitControl::ShowBits(const std::vector<XmlNode>& enumerators, std::uint32_t value) {
  for (const XmlNode& enumerator : enumerators) {
    if (ValueOf(enumerator) == mask_) ShowBit(enumerator, value);
  }
}
