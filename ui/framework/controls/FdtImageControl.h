#pragma once

#include "ui/framework/controls/FdtControlBase.h"

/// A picture without its background colour. With an action id, a click on it starts that action.
class CFdtImageControl final : public CFdtControlBase {
 public:
  explicit CFdtImageControl(const ControlSite& site) : CFdtControlBase(site.Plain()) {}

  // These say what the next loading takes.
  /// A relative path begins in the module's folder. An empty one leaves the picture to the resource id.
  void SetImagePath(const Text& path);
  /// The module's own pictures lie in its folder "Images", each as a PNG file with its number for a name.
  void SetResourceId(std::uint32_t id);
  /// The picture keeps its own size when either is 0.
  void SetImageSize(Gui::Size size) { size_ = size; }

  /// Before Create.
  void SetActionId(std::uint32_t id) { actionId_ = static_cast<std::int32_t>(id); }
  void Create() override;
  /// Works on the window of a dialog, in place of Create.
  void AttachToWindows(const Gui::Picture& picture);
  bool HasImage() const { return static_cast<bool>(picture_.GetImage()); }
  Text GetTypeName() const override { return u"FdtImageControl"; }
  void SetLabel(const Text& label) override { picture_.SetText(label); }
  void UpdateData(const XmlNode& data) override;
  void EnableInput(bool enable) override { picture_.Enable(enable); }

 private:
  static constexpr std::int32_t kNoAction = -1;

  void UpdateStatus() override {}
  void Connect(const Gui::Picture& picture);
  /// A picture that cannot be loaded leaves the old one standing.
  void ReloadImage();

  Gui::Picture picture_;
  Text imagePath_;
  std::uint16_t resourceId_ = 0;
  Gui::Size size_;
  std::int32_t actionId_ = kNoAction;
};
