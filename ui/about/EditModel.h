#pragma once

#include "interfaces/ClassIds.h"
#include "ui/framework/control/ControlIdentity.h"
#include "ui/framework/model/EditModelBase.h"

namespace About {

/// Gives the whole control to the about view, which does all the talking to the DTM.
class CEditModel final : public CEditModelBase {
 public:
  static constexpr ControlIdentity kIdentity{.progId = kAboutControlProgId,
                                             .interfaceId = u"{4339DE86-0D28-4B7D-98CC-73D59FE53D22}"_guid,
                                             .extent = {680, 420},
                                             .queuesUpdates = false};

  void Start() override;
  bool IsAboutModel() const { return true; }
};

}  // namespace About
