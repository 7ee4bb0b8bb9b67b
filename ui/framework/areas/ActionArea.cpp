/*
 * Places buttons, an info picture or text, and a help icon in a bar, and turns clicks into action
 * events for the controller. Buttons live in entries_ in the order they were added, and that order
 * decides their places. Calls that change what is in the bar end in RecalcLayout, as does a
 * resize, except that clearing all buttons lays out nothing. Clicks and help requests go through
 * Fire. Create has to run first, since buttons are refused without a window.
 */
#include "ui/framework/areas/ActionArea.h"

#include "ui/framework/model/IUIController.h"
#include "ui/framework/model/UIEvents.h"
#include "ui/framework/util/SharedIcons.h"

namespace {

constexpr int kHeight = Gui::FromDialogUnits(Gui::Size{0, 28}).height;
constexpr int kGap = 10;
// Leaves one gap above and one below the picture or text.
constexpr int kInfoHeight = kHeight - 2 * kGap;
/// A line of the font is 13 pixels high for 11 of its size.
constexpr int kInfoFontPixels = kInfoHeight * 11 / 13;
constexpr Gui::Size kButtonSize{100, 28};

}  // namespace

CActionArea::CActionArea(IUIController& controller) : CFrameArea(controller, kHeight) {}

void CActionArea::Create(const Gui::Window& parent) {
  window_ = Gui::Panel::Create(parent, {0, 0, 0, kHeight});
  window_.SetBackground(Gui::Colors::kFace);
  window_.OnHelp([this](std::uint32_t) { Fire(Actions::kHelp); });

  infoPicture_ = Gui::Picture::Create(window_, {});
  infoPicture_.Show(false);
  infoText_ = Gui::Label::Create(window_, {});
  infoText_.Show(false);

  help_ = Gui::Picture::Create(window_, {});
  help_.SetImage(CSharedIcons::GetIcon(Icons::kLargeHelp));
  help_.SetName(u"help");
  help_.SetTabStop(true);
  help_.SetHandCursor(true);
  help_.OnClicked([this] { Fire(Actions::kHelp); });
  help_.Show(false);

  // Set last, when the children that RecalcLayout moves exist. The handler holds the line along
  // the top edge, which nothing else needs.
  window_.OnSize([this, edge = Gui::Line::Create(window_, {})] {
    edge.SetRect({0, 0, window_.ClientSize().width, 1});
    RecalcLayout();
  });
}

bool CActionArea::AddButton(int id, const Text& label, Side side, bool fitToText) {
  // A text 120 wide gives a button of 130, one of 60 still gives 100.
  const int width = std::max(kButtonSize.width, fitToText ? Gui::TextExtent(label).width + kGap : 0);
  return AddButton(id, label, side, Gui::Rect{0, 0, width, kButtonSize.height});
}

// Refuses an id that is taken, since every lookup goes by id. Of the rectangle only the size
// lasts: the layout moves left and right buttons to places of its own.
bool CActionArea::AddButton(int id, const Text& label, Side side, const Gui::Rect& rect) {
  if (!window_ || FindButton(id)) return false;
  const auto button = CAtlButtonBase::Create(window_, rect, label);
  // Captures the id and not the entry, which moves when the vector grows or shrinks.
  button.OnClicked([this, id] { Fire(id); });
  entries_.push_back({id, side, button});
  RecalcLayout();
  return true;
}

bool CActionArea::RemoveButton(int id) {
  if (std::erase_if(entries_, [id](const ActionEntry& entry) { return entry.id == id; }) == 0) return false;
  RecalcLayout();
  return true;
}

bool CActionArea::SetButtonText(int id, const Text& label) {
  const Gui::Window button = FindButton(id);
  button.SetText(label);
  return static_cast<bool>(button);
}

void CActionArea::EnableAllButtons(bool enable) {
  for (const ActionEntry& entry : entries_) entry.button.Enable(enable);
}

void CActionArea::ShowHelpButton(bool show) {
  help_.Show(show);
  RecalcLayout();
}

// A file that does not load leaves picture and text as they were.
bool CActionArea::SetImage(const Text& path) {
  const auto picture = Gui::Image::Load(path);
  if (!picture) return false;
  infoPicture_.SetImage(FitToHeight(picture.WithoutBackground(), kInfoHeight));
  infoPicture_.Show();
  infoText_.Show(false);
  RecalcLayout();
  return true;
}

void CActionArea::SetInfoText(const Text& text, const Gui::Font& font, Gui::Color color) {
  Gui::Font fitted = font;
  fitted.pixels = kInfoFontPixels;
  infoText_.SetFont(fitted);
  infoText_.SetTextColor(color);
  infoText_.SetText(text);
  // Zero for an empty text, so that the left buttons move up to the edge.
  infoTextWidth_ = text.empty() ? 0 : Gui::TextExtent(text, fitted).width + 3;
  infoText_.Show(!text.empty());
  infoPicture_.Show(false);
  RecalcLayout();
}

Gui::Window CActionArea::FindButton(int id) const {
  const auto found = std::ranges::find(entries_, id, &ActionEntry::id);
  if (found == entries_.end()) return {};
  return found->button;
}

void CActionArea::Fire(int actionId) { controller_.FireEvent(CActionEvent(actionId)); }

void CActionArea::RecalcLayout() {
  if (entries_.empty()) return;
  infoPicture_.MoveTo({kGap, kGap});
  infoText_.SetRect({kGap, kGap, infoTextWidth_, kInfoHeight});

  const Gui::Size client = window_.ClientSize();
  const int top = client.height / 2 - kButtonSize.height / 2;
  int right = client.width;
  // A hidden icon takes no room, so the buttons move into its place.
  if (help_.IsShown()) {
    const Gui::Rect icon = help_.GetRect();
    right -= icon.width + kGap;
    help_.MoveTo({right, client.height / 2 - icon.height / 2});
  }
  // Goes backwards from the right edge, so the button added last is the outermost. At a width of
  // 500 without help, a last button of 100 lands at 390.
  for (auto entry = entries_.rbegin(); entry != entries_.rend(); ++entry) {
    if (entry->side != Side::Right) continue;
    right -= entry->button.GetRect().width + kGap;
    entry->button.MoveTo({right, top});
  }

  const int infoWidth = infoPicture_.IsShown() ? infoPicture_.GetRect().width : infoTextWidth_;
  // The info starts at 10, so one 50 wide ends at 60, left becomes 63 and the first button stands
  // at 73.
  int left = infoWidth > 0 ? infoWidth + 13 : 0;
  for (const ActionEntry& entry : entries_) {
    if (entry.side != Side::Left) continue;
    entry.button.MoveTo({left + kGap, top});
    left += kGap + entry.button.GetRect().width;
    // By now left is the button's right edge. It shows only with more than two gaps before the
    // right group: an edge at 110 needs right above 130. Those after it lie further right and hide
    // too, and all are judged anew at each layout.
    entry.button.Show(left < right - 2 * kGap);
  }
}
