#include "platform/com/Module.h"

#include "ui/framework/control/UICtrl.h"
#include "ui/online/EditModel.h"

namespace {

const ModuleClass<CUICtrl<Online::CEditModel>> control(kOnlineControlClassId);

}  // namespace
