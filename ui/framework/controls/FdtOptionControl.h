#pragma once

#include <limits>

#include "ui/framework/controls/CaptionedButton.h"
#include "ui/framework/controls/FdtControlBase.h"

/// An enumerated value as radio buttons, whose choices never change.
class CFdtOptionControl final : public CFdtControlBase {
 public:
  explicit CFdtOptionControl(const ControlSite& site)
      : CFdtControlBase(site, {.controlWidth = 100, .controlHeight = 16}) {}

  // Before Create.
  /// With 0 items each line, all stand in one.
  void SetLayout(bool horizontal, std::uint32_t itemsEachLine);
  /// The first is selected when no other is.
  void SetChoices(const CChoiceCollection& choices);

  void Create() override;
  /// In place of Create: works on radio buttons of the view, whose item ids are the values of the choices. A choice
  /// without a button is left out; that of a checked button is selected.
  void AttachToDialogItems(const Gui::Label& label, const Gui::Picture& statusIcon, const CChoiceCollection& choices);
  Text GetTypeName() const override { return u"FdtOptionControl"; }
  void UpdateData(const XmlNode& data) override;
  void EnableInput(bool enable) override;

 private:
  static constexpr std::uint32_t kOneLine = std::numeric_limits<std::uint32_t>::max();

  Gui::Rect ButtonRect(std::uint32_t index) const;
  void Connect(const COptionButton& option, const Text& tag);
  void SyncChecks() const;
  void OnOptionSelected(const Text& tag);

  CChoiceCollection choices_;
  std::vector<COptionButton> buttons_;  ///< in the same order
  bool horizontal_ = false;
  std::uint32_t itemsEachLine_ = kOneLine;
};
