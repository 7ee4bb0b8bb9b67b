#pragma once

#include "dtm/DeviceModel/ui/MenuBuilder.h"
#include "platform/xml/Xml.h"

class CParameterDescriptionBuilder;

/// Writes the entries of a menu, and the states that they show, for one user and one store. Items that the user does
/// not see are left out with all that is below them.
class CNavigationStatus {
 public:
  CNavigationStatus(const CVirtualMemory& store, const CParameterDescriptionBuilder& descriptions,
                    std::uint32_t userBits)
      : store_(store), descriptions_(descriptions), userBits_(userBits) {}

  // Each appends one element for every item below the given one.

  /// The entries as they are nested, with the states of their own views.
  void AddEntries(const XmlNode& parent, const CMenuItem& item) const;
  /// The states of the views, the worst of the views below included. Returns the worst of all.
  std::uint32_t AddViewStates(const XmlNode& area, const CMenuItem& item) const;
  /// The states that the device itself reports for an item.
  void AddBoundStates(const XmlNode& area, const CMenuItem& item, const CMenuBuilder& menus) const;

  /// Appends one element for every entry below the item whose view has a field for the parameter.
  void AddEntriesThatShow(const XmlNode& parent, const CMenuItem& item, ParameterId id) const;

 private:
  struct Status {
    std::uint32_t code = 0;
    Text error = {};
  };
  Status EvaluateView(const CMenuItem& item) const;
  Status EvaluateEntry(const CMenuItem& item) const;

  const CVirtualMemory& store_;
  const CParameterDescriptionBuilder& descriptions_;
  std::uint32_t userBits_;
};
