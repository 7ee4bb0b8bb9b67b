/*
 * Creates the panel of a dialog, passes its help requests to the controller, and has the texts
 * renewed when a notification reports another language.
 */
#include "ui/deviceviews/CustomDialogBase.h"

#include "ui/deviceviews/DtmInfo.h"

CCustomDialogBase::CCustomDialogBase(const DialogSite& site)
    : site_(site), window_(Gui::Panel::Create(site.controller.GetFrameWindow())) {
  window_.Show(false);
  window_.OnHelp([this](std::uint32_t helpId) { site_.controller.RequestHelp(0, helpId); });
}

void CCustomDialogBase::UpdateUI(std::int32_t kind, const Text& text) {
  if (DtmInfo::OfNotification(kind, text).languageChanged) UpdateTexts();
}
