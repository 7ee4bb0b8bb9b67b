#include "dtm/DeviceModel/communication/FFViewService.h"

#include <algorithm>

#include "dtm/DeviceModel/communication/CommunicationService.h"

bool CFFViewService::ReadView(const Text& name) {
  const auto view = std::ranges::find(views_, name, &DeviceView::name);
  if (view == views_.end()) return true;
  bool succeeded = true;
  for (const CFFCommand& read : view->reads) {
    if (!communication_.ExecuteCommand(read)) succeeded = false;
  }
  return succeeded;
}
