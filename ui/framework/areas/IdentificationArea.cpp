/*
 * Shows lines of text between a device picture on the left and a logo on the right, with an
 * optional embedded view beside the logo. The setters lead to SetLine, SetPicture or SetLink,
 * which work on windows made in Create. RecalcLayout then shares out the width, measuring the
 * picture windows themselves, so their sizes have to be right before it runs.
 */
#include "ui/framework/areas/IdentificationArea.h"

#include "platform/desktop/Desktop.h"
#include "ui/framework/model/IApplicationView.h"
#include "ui/framework/model/IUIController.h"
#include "ui/framework/util/SharedIcons.h"

namespace {

constexpr int kHeight = Gui::FromDialogUnits(Gui::Size{0, 43}).height;
constexpr int kLineHeight = Gui::FromDialogUnits(Gui::Size{0, 8}).height;
constexpr int kFirstLineTop = 10, kLineGap = 4;
constexpr int kPictureMargin = 3, kTextMargin = 20;

}  // namespace

CIdentificationArea::CIdentificationArea(IUIController& controller) : CFrameArea(controller, kHeight) {}

CIdentificationArea::~CIdentificationArea() {
  // The window goes while the view object still exists, as members are destroyed only after this
  // body.
  if (view_) view_->GetHwnd().Destroy();
}

void CIdentificationArea::Create(const Gui::Window& parent) {
  window_ = Gui::Panel::Create(parent, {0, 0, 0, kHeight});
  window_.SetBackground(Gui::Colors::kWindow);
  for (TextLine& line : lines_) {
    line.label = Gui::Label::Create(window_, {});
    line.label.SetEllipsis();
  }
  for (LinkedPicture* picture : {&device_, &logo_}) {
    picture->window = Gui::Picture::Create(window_, {});
    // Reads the link at the click, so a link set later counts. The controller can forbid opening
    // it.
    picture->window.OnClicked([this, picture] {
      if (!picture->link.empty() && controller_.IsPrivateDialogEnabled()) OpenWithDesktop(picture->link);
    });
    picture->window.SetHandCursor(false);
    picture->window.Show(false);
  }
  window_.OnSize([this, edge = Gui::Line::Create(window_, {})] {
    edge.SetRect({0, kHeight - 1, window_.ClientSize().width, 1});
    RecalcLayout();
  });
}

void CIdentificationArea::UpdateUI(std::int32_t kind, const Text& text) {
  if (view_) view_->UpdateUI(kind, text);
}

void CIdentificationArea::SetDevicePicture(const Gui::Image& picture) {
  // An empty image leaves the current picture alone, whereas an empty one from a resource or a
  // file hides it.
  if (picture) SetPicture(device_, picture);
}

void CIdentificationArea::SetDevicePictureFromResource(int id) { SetPicture(device_, CSharedIcons::GetIcon(id)); }

void CIdentificationArea::SetCompanyLogo(const Gui::Image& logo) {
  if (logo) SetPicture(logo_, logo);
}

void CIdentificationArea::SetCompanyLogoFromResource(int id) { SetPicture(logo_, CSharedIcons::GetIcon(id)); }

void CIdentificationArea::SetEmbeddedView(std::unique_ptr<IApplicationView> view) {
  // The new view is in its place before the earlier one is destroyed, so a call that comes back
  // meanwhile meets the new one. Null just removes the view.
  if (auto earlier = std::exchange(view_, std::move(view))) controller_.DestroyView(std::move(earlier));
  if (view_) {
    view_->GetHwnd().SetParent(window_);
    view_->OnActivate();
  }
  ShowEmbeddedView(true);
}

void CIdentificationArea::ShowEmbeddedView(bool show) {
  isViewWanted_ = show;
  RecalcLayout();
}

void CIdentificationArea::SetLine(Line line, const Text& text) {
  // Spares a layout when a rebuild sets the same text again.
  if (lines_[line].label.GetText() == text) return;
  lines_[line].label.SetText(text);
  lines_[line].textWidth = Gui::TextExtent(text).width;
  RecalcLayout();
}

void CIdentificationArea::LoadPicture(LinkedPicture& picture, const Text& path) {
  if (!path.empty() && path == picture.file) return;  // every rebuild of the frame names it again
  const Gui::Image image = Gui::Image::Load(path);
  SetPicture(picture, image);
  // Only after SetPicture, which clears it. After a failed load it stays empty, so the same path
  // is tried again next time.
  if (image) picture.file = path;
}

void CIdentificationArea::SetPicture(LinkedPicture& picture, const Gui::Image& image) {
  picture.file = {};
  picture.window.SetImage(FitToHeight(image, kHeight - 2 * kPictureMargin));
  picture.window.Show(static_cast<bool>(image));
  // The layout counts the width of a hidden window too, so an absent picture must have none.
  if (!image) picture.window.Resize({});
  RecalcLayout();
}

void CIdentificationArea::SetLink(LinkedPicture& picture, const Text& link) {
  picture.link = link;
  picture.window.SetHandCursor(!link.empty());
}

void CIdentificationArea::RecalcLayout() {
  const Gui::Size client = window_.ClientSize();
  const int deviceWidth = device_.window.GetRect().width, logoWidth = logo_.window.GetRect().width;
  device_.window.MoveTo({kPictureMargin, kPictureMargin});
  logo_.window.MoveTo({client.width - logoWidth - kPictureMargin, kPictureMargin});

  // With a width of 800, a logo of 120 and a device picture of 100, the text gets 540. A view of
  // 200 leaves 340, so it shows while the widest line has at most 338.
  int columnWidth = client.width - 2 * kTextMargin - logoWidth - deviceWidth;
  if (view_) {
    // The view stays only while the widest line fits beside it.
    const Gui::Window view = view_->GetHwnd();
    // The view keeps its own width through every layout; only its place and height are set.
    const int viewWidth = view.GetRect().width;
    const int widest = std::ranges::max_element(lines_, {}, &TextLine::textWidth)->textWidth;
    const bool isShown = isViewWanted_ && columnWidth - viewWidth > widest + 1;
    if (isViewWanted_)
      view.SetRect({client.width - viewWidth - logoWidth - 2 * kPictureMargin, 0, viewWidth, client.height});
    view.Show(isShown);
    if (isShown) columnWidth -= viewWidth;
  }

  int top = kFirstLineTop;
  for (const TextLine& line : lines_) {
    // In a narrow frame the column width can fall below zero.
    line.label.SetRect({deviceWidth + kTextMargin, top, std::max(columnWidth, 0), kLineHeight});
    top += kLineHeight + kLineGap;
  }
}
