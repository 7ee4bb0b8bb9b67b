#include "ui/framework/controls/StatusLink.h"

#include "dtm/foundation/Conversions.h"
#include "ui/framework/areas/Areas.h"
#include "ui/framework/controls/StatusValueIcon.h"
#include "ui/framework/model/IUIController.h"

void CStatusLink::Connect(const Gui::Picture& icon) {
  icon_ = icon;
  icon_.OnClicked([this] {
    if (active_ && linkedViewId_ != 0) controller_.GetNavigationArea().SelectView(linkedViewId_);
  });
  ShowStatus(0);
}

void CStatusLink::ReadLinkedViewId(const XmlNode& node) {
  const Text id = node.GetAttribute(u"linkedViewID");
  if (!id.empty()) linkedViewId_ = CConversions::ToUnsignedLong(id);
}

void CStatusLink::ShowStatus(std::uint32_t status) {
  active_ = status != 0;
  icon_.SetImage(CSharedIcons::GetIcon(StatusValueIcon(status)));
  icon_.SetHandCursor(active_);
}

std::optional<std::uint32_t> ToStatusValue(const Text& text) {
  try {
    return CConversions::ToUnsignedLong(text);
  } catch (const std::exception&) {
    return std::nullopt;
  }
}
