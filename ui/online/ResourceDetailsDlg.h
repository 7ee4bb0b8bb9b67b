#pragma once

#include "ui/deviceviews/ResourceDetailsDlgBase.h"

namespace Online {

class CResourceDetailsDlg final : public CResourceDetailsDlgBase {
 public:
  explicit CResourceDetailsDlg(const DialogSite& site);
};

}  // namespace Online
