#pragma once

#include "dtm/DeviceModel/ui/MenuItems.h"
#include "platform/xml/Xml.h"

class INameLookup;
class IOperations;

/// Writes views into one layout description: an element for every control, which tells the user interface what control
/// it is and how it looks. Its value comes separately.
class CLayoutWriter {
 public:
  /// The store tells what its parameters are, and the methods, if any, what their buttons show. The picture, a path,
  /// fills the views that have nothing but a caption.
  CLayoutWriter(const CVirtualMemory& store, IOperations* methods, const INameLookup& names, const Text& devicePicture)
      : store_(store), methods_(methods), names_(names), devicePicture_(devicePicture) {}

  /// Appends the item's view, or its tabs.
  void AddView(const XmlNode& parent, const CMenuItem& item);

 private:
  void AddElement(const XmlNode& view, const CMenuElement& element);
  XmlNode AddControl(const XmlNode& view, const CMenuElement& element) const;
  XmlNode AddParameterControl(const XmlNode& view, const CMenuElement& element) const;
  XmlNode AddMethodButton(const XmlNode& view, const Text& name) const;

  const CVirtualMemory& store_;
  IOperations* methods_;
  const INameLookup& names_;
  const Text& devicePicture_;

  // Where the next control of the view goes.
  bool doubleColumn_ = false;
  bool newRow_ = true;
  bool rightColumn_ = false;
};
