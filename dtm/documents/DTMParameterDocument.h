#pragma once

#include <functional>

#include "dtm/documents/BusInformation.h"
#include "dtm/documents/DeviceType.h"
#include "dtm/foundation/IChannelAdministration.h"
#include "dtm/foundation/IDTMStatus.h"
#include "dtm/foundation/IPersistenceManager.h"

class CDTMParameterDocument;

/// What a DTM fills its own parameter document from.
struct ParameterDocumentSource {
  const IDTMStatus& status;
  const IPersistenceManager& dataSet;
  const CDeviceType& deviceType;
  IChannelAdministration& channels;
  /// Comes last and adds what only the device's side knows: the bus information and the exported variables.
  std::function<void(CDTMParameterDocument&)> complete;
};

/// The FDT document by which a DTM and its frame, or two DTMs, exchange the tag, the bus information and the exported
/// variables of a device. Unless said otherwise an operation wants a document, and one that lacks the place for a value
/// stays without it.
class CDTMParameterDocument {
 public:
  /// The empty document that GetParameters fills.
  void LoadDefaultTemplate();
  /// Takes a document from outside as it is. One that does not load, code 526, leaves the last one in place.
  void LoadTemplate(const Text& xml);
  /// For a file of the DTM's own: "{KEY}" in an attribute becomes the text of the key.
  void LoadTemplateFromFile(const Text& path);
  /// Empty before one is loaded.
  const XmlDocument& GetDocument() const { return document_; }
  /// The empty text without a document.
  Text GetXML() const { return document_ ? document_.Xml() : Text(); }

  /// Fills the document with the DTM's present state, over what it held of an earlier one.
  Text GetParameters(const ParameterDocumentSource& dtm);

  Text GetTag() const;
  void SetTag(const Text& tag);
  EDataSetState GetDataSetState() const;
  void SetDataSetState(EDataSetState state);
  /// Only frames of FDT 1.2.1 know this flag.
  bool GetModifiedInDevice() const;
  void SetModifiedInDevice(bool modified);

  void InsertBusInformation(const CBusInformation& busInformation);
  void ParseBusInformation(CBusInformation& busInformation) const { busInformation.Parse(GetXML()); }
  bool HasExportedVariables() const;

 private:
  void FillDeviceType(const CDeviceType& deviceType);
  void FillChannels(IChannelAdministration& channels);

  XmlDocument document_;
};
