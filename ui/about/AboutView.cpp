/*
 * Shows a page of the DTM in a browser and, below it, a band with logo, message, link and Close
 * button. The constructor creates all child windows, and the other methods find them again by
 * their ids. OnSize lays them out, while OnActivate and UpdateUI renew the texts and the state of
 * the link. The link and the page's new windows both go through OpenLink, which decides whether an
 * address may leave the control.
 */
#include "ui/about/AboutView.h"

#include "dtm/foundation/StringUtilities.h"
#include "interfaces/UpdateKinds.h"
#include "platform/desktop/Desktop.h"
#include "platform/windows/Browser.h"
#include "platform/windows/Widgets.h"
#include "ui/framework/model/IUIController.h"
#include "ui/framework/util/DialogTemplate.h"
#include "ui/framework/util/GlobalUtilities.h"

namespace About {

namespace {

// Ids of the child windows. The browser and the logo are not in kItems, since the constructor and
// LoadLogo create them.
enum Item { kBrowser = 201, kLink, kClose, kLogo, kMessage, kOpeningParenthesis, kClosingParenthesis };

constexpr char16_t kHomePage[] = u"https://www.bremo.example";
constexpr char16_t kLogoFile[] = u"Images/AboutLogo.svg";

using enum DialogItem::Kind;
// The positions are only provisional: OnSize moves the items, and gives the Close button its size
// too.
constexpr DialogItem kItems[] = {
    {Label, kMessage, {53, 255, 223, 8}},        {Label, kOpeningParenthesis, {53, 268, 4, 8}, u"("},
    {Label, kLink, {59, 268, 83, 8}, kHomePage}, {Label, kClosingParenthesis, {143, 268, 8, 8}, u")"},
    {Button, kClose, {263, 253, 65, 16}},
};

constexpr int kBandHeight = 50;
constexpr int kMaxLogoHeight = 40;
constexpr int kTextLeft = 49, kLinkLeft = 56;
constexpr Gui::Size kCloseSize{100, 28};
// 110 in all: the button and 10 to its right.
constexpr int kCloseRoom = kCloseSize.width + 10;

}  // namespace

CAboutView::CAboutView(IUIController& controller, ViewId viewId, ComPtr<IDTMBaseServices> services,
                       const Text& invokeId)
    : CApplicationViewBase(controller, controller.GetFrameWindow(), viewId), services_(std::move(services)) {
  const Gui::Browser browser = Gui::Browser::Create(window_, {});
  browser.SetId(kBrowser);
  // Compared without regard to case, since a browser may change the case of scheme and host.
  browser.OnBeforeNavigate([this](const Text& address) {
    return CStringUtilities::ToLower(address) == CStringUtilities::ToLower(GetPageAddress());
  });
  browser.OnNewWindow([this](const Text& address) { OpenLink(address); });
  LoadLogo();
  CreateDialogItems(window_, kItems);

  constexpr Gui::Font kLinkFont{.underlined = true};
  const Gui::Label link(window_.Child(kLink));
  link.SetFont(kLinkFont);
  // Fits the label to the text as drawn in this font. OnSize reads this width to put the closing
  // parenthesis right behind the link.
  link.Resize({CGlobalUtilities::GetTextWidth(kHomePage, kLinkFont) + 2, link.GetRect().height});
  link.OnClicked([this] { OpenLink(kHomePage); });
  // The invoke id is captured by value, because the reference ends with the constructor while the
  // button lives on.
  Gui::Button(window_.Child(kClose)).OnClicked([this, invokeId] {
    if (services_) services_->CloseRequest(invokeId);
  });

  // Set only now that all the children which OnSize looks up exist.
  window_.OnSize([this] { OnSize(); });
  browser.Navigate(GetPageAddress());
}

void CAboutView::LoadLogo() {
  Gui::Image logo = Gui::Image::Load(CGlobalUtilities::GetModuleDirectory() + kLogoFile).WithoutBackground();
  if (const Gui::Size size = logo.GetSize(); size.height > kMaxLogoHeight) {
    // Keeps the proportions: 300 by 120 becomes 100 by 40. Multiplying before dividing keeps the
    // integer division from losing more than a fraction. Smaller logos stay as they are.
    logo = logo.Scaled({size.width * kMaxLogoHeight / size.height, kMaxLogoHeight});
  }
  Gui::Picture::Create(window_, {0, 0, logo.GetSize().width, logo.GetSize().height}, logo).SetId(kLogo);
}

void CAboutView::OnActivate() {
  CApplicationViewBase::OnActivate();
  UpdateTexts();
  window_.Child(kLink).Enable(controller_.IsPrivateDialogEnabled());
}

void CAboutView::UpdateTexts() {
  const ITextResource& texts = controller_.GetTextResource();
  window_.Child(kClose).SetText(texts.GetText(u"BUTTON_LABEL_CLOSE"));
  window_.Child(kMessage).SetText(texts.GetText(u"ABOUTUI_MESSAGE"));
}

void CAboutView::UpdateUI(std::int32_t kind, const Text& text) {
  // A notification of another kind yields an empty document and leaves at the same check as a text
  // that cannot be read.
  const XmlDocument info = kind == UpdateKind::kDtmInfo ? CGlobalUtilities::LoadXmlDocument(text) : XmlDocument();
  if (!info) return;
  if (CGlobalUtilities::GetXmlValue(info, u"/DTMInfo/@languageChanged") == u"1") UpdateTexts();
  window_.Child(kLink).Enable(controller_.IsPrivateDialogEnabled());  // the controller has read it from the same text
}

// The bottom is the height of the client area, and the band is measured up from it. At 800 by 600
// the browser gets 800 by 550; in a window lower than the band its height is 0, not negative.
void CAboutView::OnSize() {
  const auto [width, bottom] = window_.ClientSize();
  window_.Child(kBrowser).SetRect({0, 0, width, std::max(bottom - kBandHeight, 0)});
  window_.Child(kLogo).MoveTo({5, bottom - 45});

  // With a message 300 wide, the window must be wider than 430. Otherwise message, link and
  // parentheses are hidden together.
  const bool hasRoom = width - kBandHeight - window_.Child(kMessage).GetRect().width > 80;
  const auto place = [&](Item item, Gui::Point place) {
    window_.Child(item).MoveTo(place);
    window_.Child(item).Show(hasRoom);
  };
  place(kMessage, {kTextLeft, bottom - 35});
  place(kOpeningParenthesis, {kTextLeft, bottom - 22});
  place(kLink, {kLinkLeft, bottom - 22});
  place(kClosingParenthesis, {kLinkLeft + window_.Child(kLink).GetRect().width, bottom - 22});

  // True from a width of 160 on. Below that the button stays where it was.
  if (width - kBandHeight >= kCloseRoom) {
    window_.Child(kClose).SetRect({width - kCloseRoom, bottom - 40, kCloseSize.width, kCloseSize.height});
  }
}

Text CAboutView::GetPageAddress() const {
  Variant address;
  if (services_) services_->GetItem(u"ABOUT_VIEW_URL", &address);
  return address.ToText();
}

void CAboutView::OpenLink(const Text& address) const {
  // Checked here and not only at the link, because the page itself supplies the addresses of new
  // windows, and these do not depend on whether the link is enabled.
  const bool isOfTheWeb = address.starts_with(u"http://") || address.starts_with(u"https://");
  if (isOfTheWeb && controller_.IsPrivateDialogEnabled()) OpenWithDesktop(address);
}

}  // namespace About
