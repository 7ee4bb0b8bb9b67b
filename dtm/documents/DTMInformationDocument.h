#pragma once

#include "dtm/documents/DeviceType.h"
#include "dtm/documents/SchemaVersion.h"

/// The FDT document by which a DTM tells its frame what it is and which devices it supports. Its content comes from a
/// template; an operation for which that has no place does nothing, unless said otherwise.
class CDTMInformationDocument {
 public:
  /// "{KEY}" in an attribute becomes the text of the key.
  void LoadTemplate(const Text& xml);
  void LoadTemplateFromFile(const Text& path);
  /// Empty before one is loaded.
  const XmlDocument& GetDocument() const { return document_; }
  /// Code 528 before one is loaded.
  Text GetXML() const;

  /// Frames of FDT 1.2 know only the first two parts.
  void SetFdtVersion(const SchemaVersion& version, bool isFdt121);
  SchemaVersion GetFdtVersion() const;
  void SetVersionInformation(const VersionInformation& information);
  /// The schema for the addresses of a protocol. The newest one stands first. Code 526 without a place for it.
  void AddSchemaPath(const Text& protocolId, const Text& path);

  /// Adds a copy.
  void AddDeviceType(const CDeviceType& deviceType);
  std::size_t GetDeviceTypeCount() const { return GetDeviceTypes().size(); }
  /// Attaches the object to a device type of this document, counted from 0. False when there is none.
  bool GetDeviceType(std::size_t index, CDeviceType& deviceType) const;
  /// Whether one has the same id and name.
  bool ContainsDeviceType(const CDeviceType& deviceType) const;

 private:
  void TakeTemplate(const XmlDocument& document);
  std::vector<XmlNode> GetDeviceTypes() const;

  XmlDocument document_;
};
