/*
 * Shows a status as an icon that opens a linked view when clicked. The setters store their value
 * and redraw through ShowIcon when it changes; the click handler reads the current status and view
 * id, so later changes need no new Connect.
 */
#include "ui/framework/controls/StatusLink.h"

#include "dtm/foundation/Conversions.h"
#include "ui/framework/controls/StatusValueIcon.h"
#include "ui/framework/model/Areas.h"
#include "ui/framework/model/IUIController.h"

void CStatusLink::Connect(const Gui::Picture& icon) {
  icon_ = icon;
  icon_.OnClicked([this] {
    if (status_ != 0 && linkedViewId_ != 0) controller_.GetNavigationArea().SelectView(linkedViewId_);
  });
  // The setters skip values that stay the same, so the starting state has to be drawn here.
  ShowIcon();
}

void CStatusLink::ReadLinkedViewId(const XmlNode& node) {
  const Text id = node.GetAttribute(u"linkedViewID");
  if (!id.empty()) linkedViewId_ = CConversions::ToUnsignedLong(id);
}

void CStatusLink::ShowStatus(std::uint32_t status) {
  if (std::exchange(status_, status) != status) ShowIcon();
}

void CStatusLink::SetAvailable(bool available) {
  if (std::exchange(available_, available) != available) ShowIcon();
}

void CStatusLink::ShowIcon() const {
  const Gui::Image image = CSharedIcons::GetIcon(StatusValueIcon(status_));
  icon_.SetImage(available_ ? image : image.Faded());
  icon_.SetHandCursor(status_ != 0);
}

std::optional<std::uint32_t> ToStatusValue(const Text& text) {
  try {
    return CConversions::ToUnsignedLong(text);
  } catch (const std::exception&) {
    return std::nullopt;
  }
}
