/*
 * Sets up the about control: loads a layout with a single entry, registers and activates the view
 * for it, and hides the areas around it.
 */
#include "ui/about/EditModel.h"

#include "ui/about/AboutView.h"

namespace About {

namespace {

// The layout below repeats this number as text, so both must change together.
constexpr ViewId kAboutView = 1000;
constexpr char16_t kLayout[] =
    u"<UILayoutDescription>\t<NavigationArea hide='1'>\t\t<Entry label='About' assignedApplicationViewId='1000' />\t"
    u"</NavigationArea>\t<ApplicationArea/></UILayoutDescription>";

}  // namespace

void CEditModel::Start() {
  IUIController& controller = GetController();
  controller.LoadLayoutDescription(kLayout);
  controller.RegisterView(kAboutView, std::make_unique<CAboutView>(controller, kAboutView, services_, invokeId_));
  controller.ActivateView(kAboutView);
  controller.HideActionArea(true);
  controller.HideToolbarArea(true);
  controller.HideIdentificationArea(true);
  controller.HideStatusArea(true);
}

}  // namespace About
