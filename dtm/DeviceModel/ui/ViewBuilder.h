#pragma once

#include "dtm/DeviceModel/parameters/ValueTypes.h"
#include "platform/xml/Xml.h"

class CParameterDescriptionBuilder;
class CVirtualMemory;
class IOperations;

/// Writes one "ViewData" document: the values and states that the controls of a view show at a moment. A control is
/// known by its tag, which is a parameter's id or a method's name.
class CViewBuilder {
 public:
  /// Controls that show the data set beside the device's values take theirs from the second store. The methods may be
  /// null.
  CViewBuilder(const CVirtualMemory& store, const CVirtualMemory& offline,
               const CParameterDescriptionBuilder& descriptions, IOperations* methods)
      : store_(store), offline_(offline), descriptions_(descriptions), methods_(methods) {}

  // Both log what fails, and answer "<ViewData />" then.

  /// For a "ListOfControls" document. The answer also tells whether a method must run before one of them is edited.
  Text GetViewData(const Text& controls) const;
  /// For a view of a layout description, which may lack it or be empty.
  Text GetViewDataForView(const XmlDocument& layout, std::uint32_t viewId) const;

 private:
  Text DescribeControl(const CVirtualMemory& store, const Text& tag, bool enabled) const;
  Text DescribeMethod(const Text& name) const;
  bool HasPreEditAction(const Text& tag) const;

  const CVirtualMemory& store_;
  const CVirtualMemory& offline_;
  const CParameterDescriptionBuilder& descriptions_;
  IOperations* methods_;
};
