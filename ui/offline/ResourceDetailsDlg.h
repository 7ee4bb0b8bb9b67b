#pragma once

#include "ui/deviceviews/ResourceDetailsDlgBase.h"

namespace Offline {

class CResourceDetailsDlg final : public CResourceDetailsDlgBase {
 public:
  explicit CResourceDetailsDlg(const DialogSite& site);
};

}  // namespace Offline
