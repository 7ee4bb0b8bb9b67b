/*
 * Shows an image from a file, found either by a path or by a number under Images, and fires an
 * action when clicked. The setters only record the source; ReloadImage reads it together with the
 * size, so both must be set before it runs.
 */
#include "ui/framework/controls/FdtImageControl.h"

#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FilePaths.h"
#include "platform/text/Format.h"
#include "ui/framework/model/IUIController.h"

void CFdtImageControl::SetImagePath(const Text& path) {
  // One leading backslash is removed first, so "\logo.png" is resolved as "logo.png".
  imagePath_ = path.empty() ? path : MakeAbsolutePath(path.starts_with(u"\\") ? path.substr(1) : path);
}

void CFdtImageControl::SetResourceId(std::uint32_t id) {
  // Keeps the low 16 bits: 65537 becomes 1.
  resourceId_ = static_cast<std::uint16_t>(id);
  // A path left in place would win over the id in ReloadImage.
  SetImagePath({});
}

void CFdtImageControl::Create() {
  if (IsAttached()) return;
  Connect(Gui::Picture::Create(ViewWindow(), {}));
  ReloadImage();
}

void CFdtImageControl::AttachToWindows(const Gui::Picture& picture) {
  SetAttached(true);
  Connect(picture);
}

void CFdtImageControl::Connect(const Gui::Picture& picture) {
  picture_ = AddWindow(picture);
  // The action is tested only here, so it must be set before the picture is connected.
  if (actionId_ != kNoAction) picture_.OnClicked([this] { controller_.FireEvent(CActionEvent(actionId_)); });
}

void CFdtImageControl::UpdateData(const XmlNode& data) {
  UpdateQuietly([&] {
    ApplyEnabled(data);
    const auto number = [&](std::u16string_view path) {
      return CConversions::ToLong(CGlobalUtilities::GetXmlValue(data, path, u"0"));
    };
    SetImageSize({number(u"./@width"), number(u"./@height")});
    if (const auto path = CGlobalUtilities::FindXmlValue(data, u"./@imagePath")) {
      const Text before = imagePath_;
      SetImagePath(*path);
      // Compared after SetImagePath has made the path absolute, so a repeated path does not load
      // the file again.
      if (imagePath_ != before) ReloadImage();
    } else if (const auto id = CGlobalUtilities::FindXmlValue(data, u"./@resourceId")) {
      SetResourceId(CConversions::ToLong(*id));
      ReloadImage();
    }
  });
}

void CFdtImageControl::ReloadImage() {
  const Text path = imagePath_.empty() ? MakeAbsolutePath(Format(u"Images/%u.png", resourceId_)) : imagePath_;
  const Gui::Image loaded = Gui::Image::Load(path);
  // A failed load leaves the previous picture on show.
  if (!loaded) return;
  const Gui::Image image = loaded.WithoutBackground();
  // Scales only if both sides are positive; a missing width or height arrives as 0 and keeps the
  // image's own size.
  picture_.SetImage(size_.width > 0 && size_.height > 0 ? image.Scaled(size_) : image);
}
