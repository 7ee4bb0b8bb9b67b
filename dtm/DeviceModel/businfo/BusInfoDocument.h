#pragma once

#include <functional>
#include <vector>

#include "dtm/foundation/Threading.h"
#include "platform/xml/Xml.h"

/// The one attribute of an element of its own, or of the list entry that holds the value.
struct BusInfoValue {
  Text element;  ///< empty for the list entry itself
  Text text;
  Text attribute = {};  ///< when empty, the element's name without prefix and with a small first letter
};
using BusInfoValues = std::vector<BusInfoValue>;

/// The bus information as an XML document. Callable from any thread.
///
/// Paths lead from the element of the device's management VFD, "H1NmaVfd", to a section: "NMIB/DlmeBasic". Elements
/// that the document lacks are added where values are set.
class BusInfoDocument {
 public:
  /// Takes the element "BusInformation" out of another document. One without a management VFD is refused by code 558.
  void Load(const XmlDocument& source);
  /// Until then there are no values, and setting them does nothing.
  bool IsLoaded() const;
  Text Xml() const;

  Text GetValue(const Text& path, const Text& attribute) const;
  void SetValues(const Text& path, const BusInfoValues& values);

  bool HasEntries(const Text& path) const;
  /// Replaces the entries of a list one by one, so that those which "getEntry" does not come to stay. It is called
  /// without the lock: it may take long, and come back here.
  void SetEntries(const Text& path, const Text& name, std::uint16_t count,
                  const std::function<BusInfoValues(std::uint16_t position)>& getEntry);

 private:
  XmlNode GetVfd() const;
  XmlNode GetSection(const Text& path);
  void SetValuesOf(const XmlNode& section, const BusInfoValues& values);

  mutable Threading::CCriticalSection lock_;
  XmlDocument document_;  ///< under the lock, with all its nodes
};
