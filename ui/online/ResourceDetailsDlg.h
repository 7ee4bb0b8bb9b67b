#pragma once

#include "ui/deviceviews/ResourceDetailsDlgBase.h"

namespace Online {

/// Has the modules' records read once a minute while it is active, and shows each value as it comes.
class CResourceDetailsDlg final : public CResourceDetailsDlgBase {
 public:
  explicit CResourceDetailsDlg(const DialogSite& site) : CResourceDetailsDlgBase(site) {}

  void Activate() override;
  void Deactivate() override;
  void UpdateUI(std::int32_t kind, const Text& text) override;

 private:
  void RequestData() const;
  void RefreshParameter(const Text& parameterId);
};

}  // namespace Online
