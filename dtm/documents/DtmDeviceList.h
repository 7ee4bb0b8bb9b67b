#pragma once

#include <vector>

#include "platform/xml/Xml.h"

/// The devices below a channel, as the frame lists them to have addresses set. Whoever sets an address changes the
/// device's element in place.
class CDtmDeviceList {
 public:
  /// Code 526 for a text that is no valid document.
  explicit CDtmDeviceList(const Text& xml);

  const std::vector<XmlNode>& GetDevices() const { return devices_; }
  /// The whole document with all changes.
  Text GetXML() const { return document_.Xml(); }

 private:
  XmlDocument document_;
  std::vector<XmlNode> devices_;
};
