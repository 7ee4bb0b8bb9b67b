#pragma once

#include <map>

#include "ui/framework/controls/descriptors/ParameterDescriptor.h"

/// An enumeration or an index, with its choices. Faulty control data raise nothing: what stands before the fault
/// counts.
class CEnumParameterDescriptor final : public CParameterDescriptor {
 public:
  /// Empty until Parse fills it.
  explicit CEnumParameterDescriptor(std::uint32_t parameterId = 0, IParameterAccess* access = nullptr)
      : CParameterDescriptor(parameterId, access) {}
  CEnumParameterDescriptor(std::int32_t application, std::uint32_t parameterId, IParameterAccess* access,
                           const Text& controlData);

  /// Empty when no choice has the value as its tag. Raises when the value is no unsigned number.
  const Text& GetCurrentValueCaption() const;
  /// Of the choice whose tag is the selected index.
  const Text& GetSelectedTooltip() const { return ChoiceOf(selectedIndex_).tooltip; }

  /// The element may stand among those of other parameters.
  void Read(const XmlNode& data) override;

 private:
  struct ChoiceTexts {
    Text caption, tooltip;
  };

  void ParseChoices(const XmlNode& data);
  const ChoiceTexts& ChoiceOf(std::uint32_t tag) const;

  std::uint32_t selectedIndex_ = 0;
  std::map<std::uint32_t, ChoiceTexts> choices_;
};
