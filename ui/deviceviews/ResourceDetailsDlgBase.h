#pragma once

#include "ui/deviceviews/CustomDialogBase.h"
#include "ui/deviceviews/ValueEdits.h"

/// Product, serial number and revisions of the device's hardware modules, on two pages.
class CResourceDetailsDlgBase : public CCustomDialogBase {
 public:
  /// 1 or 2, before the first activation.
  void SetPage(int page) { page_ = page; }
  /// Binds the edits, which are empty then.
  void Activate() override;
  void UpdateTexts() override;

 protected:
  /// The window has its help id.
  explicit CResourceDetailsDlgBase(const DialogSite& site);

  CValueEdits<> edits_;

 private:
  void BindParameters();

  int page_ = 0;
};
