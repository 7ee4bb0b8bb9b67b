#pragma once

#include <optional>
#include <source_location>

#include "dtm/documents/FdtElements.h"
#include "dtm/foundation/IPersistence.h"

enum EDeviceGraphicState : std::int32_t { kGraphicDevice, kGraphicDiagnosis, kGraphicOem, kGraphicNoState };
enum EDocumentClassification : std::int32_t {
  kDocumentHelp,
  kDocumentTechnical,
  kDocumentOrdering,
  kDocumentMiscellaneous
};
enum EDocumentKind : std::int32_t { kDocumentFile, kDocumentUrl, kDocumentExecutable };
enum ECommunicationType : std::int32_t { kCommunicationSupported, kCommunicationRequired, kCommunicationBoth };
enum ELevelOfSupport : std::int32_t { kSupportFull, kSupportPartial };

/// A document about a device, or a program that shows one.
struct DtmDocument {
  EDocumentKind kind;
  Text label;
  Text target;      ///< a path or an address
  Text parameters;  ///< of a program
};

/// A kind of device that a DTM supports: the element "fdt:DtmDeviceType" of the FDT documents. The object works on an
/// element that stands in a document; its copies work on the same one. Only one thread at a time may use them.
/// What is missing reads as the empty text. Before an element is attached, operations raise code 528.
class CDeviceType : public IPersistence {
 public:
  CDeviceType() = default;
  explicit CDeviceType(const Text& xml);
  void Attach(const XmlNode& element);
  /// Empty before one is attached.
  const XmlNode& GetElement() const { return element_; }
  /// A copy of the element, for other documents.
  XmlNode GetNode() const { return Element().CloneNode(); }
  bool IsEqual(const CDeviceType& other) const;

  /// Takes the first device type in any document; without one it raises code 526.
  void ReadFromXML(const Text& xml) override;
  Text WriteToXML() override { return Element().Xml(); }
  bool IsDirty() const override { return dirty_; }
  void ResetDirty() override { dirty_ = false; }

  /// Raises code 558 when there is none.
  Text GetVerInfo_Name() const;
  Text GetVerInfo_Vendor() const { return GetValue(u"fdt:VersionInformation/@vendor"); }
  Text GetVerInfo_Version() const { return GetValue(u"fdt:VersionInformation/@version"); }
  /// "2024-12-31", or in the short form of the user's locale; what is no date then raises DISP_E_TYPEMISMATCH.
  Text GetVerInfo_Date(bool localized = false) const;
  void SetVersionInfo(const VersionInformation& information);

  // Numbers raise the errors of CConversions when they are missing.
  std::uint32_t GetManufacturerId() const;
  std::uint32_t GetDeviceTypeId() const;
  void SetDeviceTypeId(std::uint32_t id);
  Text GetSubDeviceType() const { return GetValue(u"@subDeviceType"); }
  void SetSubDeviceType(const Text& subDeviceType) { SetAttribute(u"subDeviceType", subDeviceType); }
  Text GetDtmDevTypeID() const { return GetValue(u"@dtmDevTypeID"); }
  void SetDtmDevTypeID(const Text& id) { SetAttribute(u"dtmDevTypeID", id); }
  std::uint32_t GetDtmDevTypeIDVersion() const;
  void SetDtmDevTypeIDVersion(std::uint32_t version);

  /// A description of the device for other systems, mostly the content of a file.
  Text GetDeviceTypeInformation() const { return GetValue(u"@deviceTypeInformation"); }
  Text GetDeviceTypeInformationPath() const { return GetValue(u"@deviceTypeInformationPath"); }
  void SetDeviceTypeInformationFromString(const Text& text) { SetAttribute(u"deviceTypeInformation", text); }
  /// A file that cannot be read changes nothing but is logged. Frames of FDT 1.2.1 also get the path.
  void SetDeviceTypeInformationFromFile(const Text& path, bool isFdt121);

  /// A protocol is named by its id, a GUID without braces. The newest one stands first.
  void AddBusCategory(const Text& protocolId, const Text& name, ECommunicationType communication);
  bool HasProtocol(const Text& protocolId) const;
  /// FDT protocols documents. Without any protocol in them they raise code 536. A protocol that does not tell counts as
  /// required.
  Text ExtractSupportedProtocols() const;
  Text ExtractRequiredProtocols() const;

  /// Replaces the icon without state; one with a state is added to those that exist.
  void AddDeviceIcon(EDeviceGraphicState state, const Text& path);
  /// A path. An only icon without state serves every state.
  Text GetDeviceIcon(EDeviceGraphicState state) const;
  void AddDeviceBitmap(EDeviceGraphicState state, const Text& path);
  Text GetDeviceBitmap(EDeviceGraphicState state) const;

  /// Languages are named by their Windows id; 0 is for every language. The newest document stands first.
  void AddDtmDocument(EDocumentClassification classification, std::uint32_t languageId, const DtmDocument& document);
  /// The language counts only when the documents tell theirs.
  std::optional<DtmDocument> GetDtmDocument(EDocumentClassification classification, std::uint32_t languageId) const;

  /// The form of the data sets that the DTM writes; there is one.
  void AddCurrentDataSetFormat(const Text& dataSetId, const Text& description);
  Text GetCurrentDataSetFormat() const { return GetValue(u".//fdt:DataSetFormats/fdt:Current/@dataSetID"); }
  /// Another form that it reads. Ignored before the current one is known.
  void AddSupportedDataSetFormat(const Text& dataSetId, ELevelOfSupport level, const Text& description);

 private:
  const XmlNode& Element(std::source_location place = std::source_location::current()) const;
  Text GetValue(const Text& query) const;
  void SetAttribute(std::u16string_view name, const Text& value);
  /// Puts a new child where the schema wants it.
  XmlNode InsertChild(std::u16string_view name, XmlAttributes attributes = {});
  XmlNode GetOrInsertChild(std::u16string_view name);
  Text ExtractProtocols(std::u16string_view query) const;

  XmlNode element_;
  bool dirty_ = true;
};
