#pragma once

#include "ui/framework/controls/FdtTextControl.h"
#include "ui/framework/controls/StatusLink.h"
#include "ui/framework/controls/descriptors/EnumParameterDescriptor.h"

/// A status of the device in words, never editable, with its icon in the place of a unit.
class CFdtStatusTextControl final : public CFdtTextControl {
 public:
  explicit CFdtStatusTextControl(const ControlSite& site) : CFdtTextControl(site), link_(site.controller) {}

  /// Before Create.
  void SetNoLabel(bool noLabel) { noLabel_ = noLabel; }
  void Create() override;
  /// Works on the windows of a dialog, in place of Create.
  void AttachToDialogItems(const Gui::Label& label, const Gui::Picture& levelIcon, const Gui::Edit& edit,
                           const Gui::Picture& valueIcon);
  Text GetTypeName() const override { return u"FdtStatusTextControl"; }
  void ReadLinkedViewId(const XmlNode& node) { link_.ReadLinkedViewId(node); }
  void UpdateData(const XmlNode& data) override;
  void EnableInput(bool /*enable*/) override { edit_.SetReadOnly(true); }

 private:
  std::optional<Text> ValueOf(const XmlNode& data) const override;
  std::optional<Text> GetValidationError() override { return std::nullopt; }
  bool IsModified() const override { return false; }
  void UpdateStatus() override;

  CStatusLink link_;
  CEnumParameterDescriptor descriptor_;
  bool noLabel_ = false;
};
