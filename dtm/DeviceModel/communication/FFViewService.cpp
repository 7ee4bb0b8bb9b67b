/*
 * Finds a view by its name and runs its reads in order, remembering whether one was refused.
 */
#include "dtm/DeviceModel/communication/FFViewService.h"

#include <algorithm>

#include "dtm/DeviceModel/communication/CommunicationService.h"

// The span points into views_, which is const, so it stays valid while this service lives.
std::span<const CFFCommand> CFFViewService::GetReads(const Text& name) const {
  const auto view = std::ranges::find(views_, name, &DeviceView::name);
  return view != views_.end() ? view->reads : std::span<const CFFCommand>();
}

bool CFFViewService::ReadView(const Text& name) {
  bool succeeded = true;
  for (const CFFCommand& read : GetReads(name)) {
    if (!communication_.ExecuteCommand(read)) succeeded = false;
  }
  return succeeded;
}
