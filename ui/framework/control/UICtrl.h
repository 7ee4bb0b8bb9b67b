#pragma once

#include "ui/framework/control/FdtActiveXImpl.h"

/// The COM class of a module: the frame that all controls have, around the module's edit model, which names the
/// control in a static member kIdentity. A module offers it as
///
///   const ModuleClass<CUICtrl<Online::CEditModel>> control(kOnlineControlClassId);
template <typename EditModel>
class CUICtrl final : public CFdtActiveXImpl {
 public:
  CUICtrl() : CFdtActiveXImpl(EditModel::kIdentity, std::make_unique<EditModel>()) {}
};
