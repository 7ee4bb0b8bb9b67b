/*
 * Ties the observe control, built on its edit model, to its class id.
 */
#include "platform/com/Module.h"

#include "ui/framework/control/UICtrl.h"
#include "ui/observe/EditModel.h"

namespace {

const ModuleClass<CUICtrl<Observe::CEditModel>> control(kObserveControlClassId);

}  // namespace
