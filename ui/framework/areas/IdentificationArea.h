/*
 * Declares the header that tells which device is shown: text lines, two pictures that can carry
 * links, and room for one embedded view. The setters for device and logo share the same private
 * helpers, which take the picture to work on as a parameter.
 */
#pragma once

#include "platform/windows/Widgets.h"
#include "ui/framework/areas/FrameArea.h"
#include "ui/framework/model/Areas.h"

// Click handlers keep pointers to device_ and logo_, so these must stay members at a fixed
// address.
class CIdentificationArea final : public CFrameArea, public IIdentificationArea {
 public:
  explicit CIdentificationArea(IUIController& controller);
  ~CIdentificationArea() override;
  void Create(const Gui::Window& parent) override;
  /// Hands it to the embedded view.
  void UpdateUI(std::int32_t kind, const Text& text) override;

  void SetDeviceName(const Text& text) override { SetLine(kName, text); }
  void SetDeviceDescription(const Text& text) override { SetLine(kDescription, text); }
  void SetManufacturer(const Text& text) override { SetLine(kManufacturer, text); }
  void SetDevicePicture(const Gui::Image& picture) override;
  void SetDevicePictureFromResource(int id) override;
  void SetDevicePictureFromFile(const Text& path) override { LoadPicture(device_, path); }
  void SetCompanyLogo(const Gui::Image& logo) override;
  void SetCompanyLogoFromResource(int id) override;
  void SetCompanyLogoFromFile(const Text& path) override { LoadPicture(logo_, path); }
  void SetHomePageLink(const Text& link) override { SetLink(logo_, link); }
  void SetDevicePictureLink(const Text& link) override { SetLink(device_, link); }
  /// An earlier view is destroyed.
  void SetEmbeddedView(std::unique_ptr<IApplicationView> view) override;
  void ShowEmbeddedView(bool show) override;
  Gui::Window GetHwnd() const override { return window_; }

 private:
  // The values index lines_ and run from top to bottom on screen; kLineCount must stay last, as it
  // sizes the array.
  enum Line { kName, kDescription, kManufacturer, kLineCount };
  struct TextLine {
    Gui::Label label;
    // Of the whole text, even where the label cuts it short; the layout compares it with the room
    // left.
    int textWidth = 0;
  };
  struct LinkedPicture {
    Gui::Picture window;
    Text link;
    Text file;  ///< of the picture that is shown, if it came from one
  };

  void LoadPicture(LinkedPicture& picture, const Text& path);
  void SetLine(Line line, const Text& text);
  void SetPicture(LinkedPicture& picture, const Gui::Image& image);
  static void SetLink(LinkedPicture& picture, const Text& link);
  void RecalcLayout();

  std::array<TextLine, kLineCount> lines_;
  LinkedPicture device_, logo_;
  std::unique_ptr<IApplicationView> view_;
  // What the caller asked for. The view can still be hidden for lack of room, and comes back when
  // there is enough.
  bool isViewWanted_ = false;
};
