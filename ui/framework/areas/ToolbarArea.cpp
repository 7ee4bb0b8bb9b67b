/*
 * Keeps a row of buttons and separators and reports clicks to the controller as action events. The
 * three AddButton overloads end in the one that takes an image, which creates the window, stores
 * the item and lays the row out again. Until Create has run, adding does nothing. Buttons are
 * found by their id, and the tooltip always follows the enabled state.
 */
#include "ui/framework/areas/ToolbarArea.h"

#include "ui/framework/model/IUIController.h"
#include "ui/framework/model/UIEvents.h"
#include "ui/framework/util/SharedIcons.h"

namespace {

constexpr int kButtonSize = 24, kGap = 2;
// 24 + 2 * 2 + 1 = 29 pixels.
constexpr int kHeight = kButtonSize + 2 * kGap + 1;  // with the line below
constexpr Gui::Size kImageSize{16, 16};
constexpr Gui::Color kMaskColor = Gui::Rgb(0, 0, 0);
constexpr std::size_t kLongestText = 255;

}  // namespace

CToolbarArea::CToolbarArea(IUIController& controller) : CFrameArea(controller, kHeight) {}

void CToolbarArea::Create(const Gui::Window& parent) {
  window_ = Gui::Panel::Create(parent, {0, 0, 0, kHeight});
  window_.SetBackground(Gui::Colors::kFace);
  window_.OnSize([this, edge = Gui::Line::Create(window_, {})] {
    edge.SetRect({0, kHeight - 1, window_.ClientSize().width, 1});
  });
}

void CToolbarArea::AddButton(int id, const Gui::Image& icon, Kind kind, const Text& text) {
  // A missing icon adds no button, so an id may be absent from the row later; RemoveButton and
  // EnableButton then do nothing.
  if (!window_ || !icon) return;
  const bool isToggle = kind == Kind::Checked || kind == Kind::Unchecked;
  // The x of 0 is provisional; RecalcLayout moves the button to its place.
  const auto button = Gui::Button::Create(window_, {0, kGap, kButtonSize, kButtonSize}, {},
                                          isToggle ? Gui::Button::Kind::ToolToggle : Gui::Button::Kind::Tool);
  button.SetImage(icon.GetSize() == kImageSize ? icon : icon.Scaled(kImageSize));
  button.SetChecked(kind == Kind::Checked);
  button.OnClicked([this, id, button, isToggle] {
    CActionEvent event(id);
    if (isToggle) event.SetActionState(button.IsChecked() ? ActionState::Checked : ActionState::Unchecked);
    controller_.FireEvent(event);
  });
  // The limit doesn't count the dots: a text of 300 characters is stored as 255 plus three.
  items_.push_back({id, button, text.size() > kLongestText ? text.substr(0, kLongestText) + u"..." : text});
  // Only after the item is stored, since the tooltip comes from its text. Every kind but
  // DisabledPush starts enabled.
  Enable(items_.back(), kind != Kind::DisabledPush);
  RecalcLayout();
}

void CToolbarArea::AddButton(int id, int resourceId, Kind kind, const Text& text) {
  AddButton(id, CSharedIcons::GetIcon(resourceId), kind, text);
}

void CToolbarArea::AddButton(int id, const Text& path, Kind kind, const Text& text) {
  // Black counts as the background of a loaded picture. One that can't be loaded adds nothing.
  if (const auto picture = Gui::Image::Load(path)) AddButton(id, picture.WithoutBackground(kMaskColor), kind, text);
}

void CToolbarArea::AddSeparator() {
  if (!window_) return;
  items_.push_back({std::nullopt, Gui::Line::Create(window_, {0, 2 * kGap, 5, kButtonSize - 2 * kGap}), {}});
  RecalcLayout();
}

void CToolbarArea::RemoveButton(int id) {
  // Separators have no id and never match. With a duplicate id only the first button is found.
  const auto found = std::ranges::find(items_, id, &Item::id);
  if (found == items_.end()) return;
  items_.erase(found);
  RecalcLayout();
}

void CToolbarArea::EnableButton(int id, bool enable) {
  const auto found = std::ranges::find(items_, id, &Item::id);
  if (found != items_.end()) Enable(*found, enable);
}

void CToolbarArea::Enable(const Item& item, bool enable) const {
  item.window.Enable(enable);
  item.window.SetToolTip(GetButtonToolTip(item, enable));
}

Text CToolbarArea::GetButtonToolTip(const Item& item, bool isEnabled) const {
  return isEnabled ? item.text : controller_.GetTextResource().GetText(UiText::ButtonDisabled);
}

void CToolbarArea::RecalcLayout() {
  // Only x changes; each window keeps its own y. A button at 4 is followed by a separator at 4 +
  // 24 + 2 = 30, and the next button stands at 30 + 5 + 2 = 37.
  int left = 2 * kGap;
  for (const Item& item : items_) {
    const Gui::Rect rect = item.window.GetRect();
    item.window.MoveTo({left, rect.y});
    left += rect.width + kGap;
  }
}
