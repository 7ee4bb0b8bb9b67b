/*
 * Creates the areas of the frame and stacks them in the window: identification, toolbar, splitter,
 * action area and status bar. Create also registers three panes for the Tab key and lays out anew
 * on every change of size.
 */
#include "ui/framework/control/FrameParts.h"

void FrameParts::Create(const Gui::Window& parent) {
  window = Gui::Panel::Create(parent);
  window.SetBackground(Gui::Colors::kFace);

  // From the top down, which is the order of a described screen.
  identification.Create(window);
  toolbar.Create(window);
  splitter = CFdtSplitterWindow::Create(window);
  // The navigation is a child of the splitter, which therefore has to exist first.
  navigation.Create(splitter);
  splitter.SetLeftPane(navigation.GetWindow());
  action.Create(window);
  status.Create(window);

  hook.Install(window);
  hook.Register(CDialogMessageHook::kNavigation, navigation.GetWindow());
  hook.Register(CDialogMessageHook::kAction, action.GetWindow());
  hook.Register(CDialogMessageHook::kIdentification, identification.GetWindow());
  window.OnSize([this] { LayOut(); });
}

void FrameParts::LayOut() const {
  const Gui::Size size = window.ClientSize();
  int rest = size.height;
  const auto take = [&rest](const CFrameArea& area) {
    const int height = area.IsVisible() ? std::min(area.GetHeight(), rest) : 0;
    rest -= height;
    return height;
  };
  // The order here is the priority when height is short. With 40 pixels, a status bar of 24 and a
  // toolbar of 29, the toolbar gets 16 and the others nothing.
  const int statusHeight = take(status), toolbarHeight = take(toolbar), actionHeight = take(action),
            identificationHeight = take(identification);

  int top = 0;
  const auto stack = [&](const Gui::Window& part, int height) {
    part.SetRect({0, top, size.width, height});
    top += height;
  };
  stack(identification.GetWindow(), identificationHeight);
  stack(toolbar.GetWindow(), toolbarHeight);
  stack(splitter, rest);
  stack(action.GetWindow(), actionHeight);
  stack(status.GetWindow(), statusHeight);
}
