/*
 * Pairs CDTMCore with its class id in one static object.
 */
#include "dtm/core/DTMCore.h"
#include "interfaces/ClassIds.h"
#include "platform/com/Module.h"

namespace {

const ModuleClass<CDTMCore> dtmCore(kDTMCoreClassId);

}  // namespace
