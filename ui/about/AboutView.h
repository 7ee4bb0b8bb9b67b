#pragma once

#include "interfaces/DtmInterfaces.h"
#include "ui/framework/views/ApplicationViewBase.h"

namespace About {

/// The DTM's about page, above a band with logo, link and Close button. The browser stays on that page, and needs no
/// CDocHostUIHandlerImpl to be without menu and shortcuts.
class CAboutView final : public CApplicationViewBase {
 public:
  /// Without services there is no page, and no closing.
  CAboutView(IUIController& controller, ViewId viewId, ComPtr<IDTMBaseServices> services, const Text& invokeId);

  void OnActivate() override;
  void UpdateUI(std::int32_t kind, const Text& text) override;

 private:
  void LoadLogo();
  void UpdateTexts();
  void OnSize();
  Text GetPageAddress() const;
  /// In the desktop's browser: addresses of the web only, and only while the frame allows private dialogs.
  void OpenLink(const Text& address) const;

  const ComPtr<IDTMBaseServices> services_;
};

}  // namespace About
