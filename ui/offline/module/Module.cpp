/*
 * Registers the control that runs the offline edit model.
 */
#include "platform/com/Module.h"

#include "ui/framework/control/UICtrl.h"
#include "ui/offline/EditModel.h"

namespace {

const ModuleClass<CUICtrl<Offline::CEditModel>> control(kOfflineControlClassId);

}  // namespace
