/*
 * Answers the questions that edit models share from what Init and SetFunctionCall have stored.
 * Init must run first, since the write check and the status update use the controller without
 * testing it.
 */
#include "ui/framework/model/EditModelBase.h"

#include "dtm/foundation/Conversions.h"
#include "ui/framework/model/Areas.h"
#include "ui/framework/util/GlobalUtilities.h"

void CEditModelBase::Init(IUIController& controller, const ComPtr<IUnknown>& dtm, const Text& invokeId,
                          const Text& progId) {
  controller_ = &controller;
  invokeId_ = invokeId;
  progId_ = progId;
  services_ = dtm.Query<IDTMBaseServices>();
}

bool CEditModelBase::IsWriteAllowed() const {
  return controller_->IsWriteEnabled() && controller_->GetUserLevel() != u"observer";
}

void CEditModelBase::UpdateDataStatus(ViewId) {
  StatusLevel worst = kLevelNormal;
  // All views are looked at, not just the one that changed, as another may still be worse. With
  // views at kLevelDataSet (2) and kLevelModified (3), Modified is shown; levels below that show
  // None.
  for (const auto& [id, view] : controller_->GetViews()) worst = std::max(worst, view->GetStatusLevel());
  using enum IStatusArea::DataStatus;
  controller_->GetStatusArea().SetDataStatus(worst == kLevelNotAvailable ? Insecure
                                             : worst == kLevelInvalid    ? InvalidModified
                                             : worst == kLevelModified   ? Modified
                                                                         : None);
}

std::uint32_t CEditModelBase::GetFunctionId() const {
  const XmlDocument call = CGlobalUtilities::LoadXmlDocument(functionCall_);
  if (!call) return 0;
  call.SetSelectionNamespaces({{u"func", u"x-schema:DTMFunctionsSchema.xml"}});
  try {
    return CConversions::ToUnsignedLong(CGlobalUtilities::GetXmlValue(call, u"//@func:functionId"));
  } catch (const std::exception&) {
    // An id that cannot be read as a number ends like an unreadable document.
    return 0;
  }
}
