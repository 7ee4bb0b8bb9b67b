#pragma once

#include "ui/framework/controls/FdtControlBase.h"

/// An IPv4 address in four fields. Enter always commits it, leaving the fields only when the user has changed it.
class CFdtIPAddressControl final : public CFdtControlBase {
 public:
  explicit CFdtIPAddressControl(const ControlSite& site) : CFdtControlBase(site) {}

  void Create() override;
  /// Works on the windows of a dialog, in place of Create. Fields that are disabled stay so.
  void AttachToWindows(const Gui::Label& label, const Gui::Picture& icon, const Gui::AddressEdit& address);
  Text GetTypeName() const override { return u"FdtIPAddressControl"; }
  void UpdateData(const XmlNode& data) override;
  void EnableInput(bool enable) override { fields_.Enable(enable); }

 private:
  using Address = std::array<std::uint8_t, 4>;

  void Connect(const Gui::AddressEdit& fields);
  bool IsValueChanged() const { return fields_.Address() != value_; }
  void OnKillFocus(Gui::FocusLoss why);
  void Commit();

  Gui::AddressEdit fields_;
  Address value_ = {};  ///< as last reported or committed
};
