/*
 * Parses a device list once and keeps its Device elements, found with or without the schema's
 * namespace, as nodes of that document.
 */
#include "dtm/documents/DtmDeviceList.h"

#include "dtm/foundation/XMLLoader.h"

CDtmDeviceList::CDtmDeviceList(const Text& xml) {
  CNamespaceManager namespaces;
  namespaces.AddNamespace(u"devList", u"x-schema:DTMDeviceListSchema.xml");
  document_ = GetXMLLoader().LoadFromString(xml, true, namespaces);
  devices_ = document_.SelectNodes(u"/FDT/DeviceList/Device|/devList:FDT/devList:DeviceList/devList:Device");
}
