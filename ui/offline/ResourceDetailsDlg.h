#pragma once

#include "ui/deviceviews/ResourceDetailsDlgBase.h"

namespace Offline {

/// Shows the modules' records as the data set has them at each activation.
class CResourceDetailsDlg final : public CResourceDetailsDlgBase {
 public:
  explicit CResourceDetailsDlg(const DialogSite& site) : CResourceDetailsDlgBase(site) {}

  void Activate() override {
    CResourceDetailsDlgBase::Activate();
    if (site_.access) RefreshAllValues();
  }

 private:
  void RefreshAllValues() {
    for (auto& edit : edits_) edit.Refresh(false);
  }
};

}  // namespace Offline
