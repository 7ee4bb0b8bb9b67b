#pragma once

#include <optional>
#include <source_location>

#include "platform/xml/Xml.h"

/// Tells what the installation says of the DTM and its devices: names, pictures and data files, from a file beside the
/// module. Nothing throws: what fails or is missing is logged and reads as empty, and before a file is loaded all is.
/// For the frame's thread only.
///
/// Device types are named by their version information. Paths come back absolute.
class CBrandingManager {
 public:
  /// Whether there is a file now: one that cannot be used leaves the last one in place.
  bool Initialize(const Text& path);

  /// The DTM's FDT information document with all supported device types: a copy.
  XmlNode GetDTMInformation() const;
  /// The FDT document that tells how a device of the type is identified with a protocol; often there is none.
  XmlNode GetDeviceIdentInformation(const Text& deviceType, const Text& protocolId) const;

  Text GetCompanyLogoPath() const { return GetPath(u"/DTMBrandingData/CompanyLogo"); }
  Text GetCompanyHomePageURL() const;
  Text GetAboutFilePath() const { return GetPath(u"/DTMBrandingData/AboutFile"); }
  Text GetDevicePicturePath(const Text& deviceType) const { return GetPath(u"./DevicePicture", deviceType); }
  /// Without a device type, the first such picture.
  Text GetLargeDevicePicturePath(const Text& deviceType = {}) const;
  Text GetDeviceIconPath(const Text& deviceType) const { return GetPath(u"./DeviceIcon", deviceType); }
  /// The capabilities file.
  Text GetCFFFilePath(const Text& deviceType) const { return GetPath(u"./CFFFile", deviceType); }

 private:
  /// What the action finds in the document.
  template <typename Find>
  auto Answer(Find find, std::source_location place = std::source_location::current()) const -> decltype(find());
  XmlNode GetDeviceType(const Text& name) const;
  Text GetPath(const Text& elementQuery, const std::optional<Text>& deviceType = {}) const;

  XmlDocument document_;
};
