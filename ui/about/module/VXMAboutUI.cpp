/*
 * Ties the about control to its class id through a static object.
 */
#include "platform/com/Module.h"
#include "ui/about/EditModel.h"
#include "ui/framework/control/UICtrl.h"

namespace {

const ModuleClass<CUICtrl<About::CEditModel>> control(kAboutControlClassId);

}  // namespace
