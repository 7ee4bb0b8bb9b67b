#pragma once

#include "ui/framework/controls/FdtTextControl.h"

/// A text control that shows the caption of an enumerated value, in place of whatever the user has typed.
class CFdtEnumTextControl final : public CFdtTextControl {
 public:
  using CFdtTextControl::CFdtTextControl;
  /// A value that is no unsigned number is shown as it comes, and raises when all else is applied.
  void UpdateData(const XmlNode& data) override;

 private:
  std::optional<Text> ValueOf(const XmlNode& data) const override;

  std::optional<Text> caption_;
};
