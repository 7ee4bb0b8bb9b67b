/*
 * Fills the tree's popup menu with its two texts and turns the chosen line into a call on the
 * navigation area.
 */
#include "ui/framework/areas/PopupHandler.h"

#include "ui/framework/model/Areas.h"
#include "ui/framework/model/TextProvider.h"

namespace {

constexpr int kCollapse = 100, kExpand = 101;

}  // namespace

CDefaultPopupHandler::CDefaultPopupHandler(INavigationArea& area, const ITextResource& texts)
    : CPopupHandler({{kCollapse, texts.GetText(UiText::Collapse)}, {kExpand, texts.GetText(UiText::Expand)}}),
      area_(area) {}

void CDefaultPopupHandler::OnCommand(int command) {
  // An unknown command collapses the tree too.
  if (command == kExpand)
    area_.ExpandAll();
  else
    area_.CollapseAll();
}
