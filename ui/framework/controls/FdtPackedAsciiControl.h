#pragma once

#include "ui/framework/controls/FdtTextControl.h"

/// A text control that takes only what packed ASCII can hold, in upper case.
class CFdtPackedAsciiControl final : public CFdtTextControl {
 public:
  using CFdtTextControl::CFdtTextControl;
  Text GetTypeName() const override { return u"FdtPackedAsciiControl"; }

 private:
  void ConnectEdit() override;
};
