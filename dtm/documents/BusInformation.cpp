/*
 * Reads bus information from XML text and builds it back into a node.
 */
#include "dtm/documents/BusInformation.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/XMLLoader.h"

void CBusInformation::ReadFromXML(const Text& text) {
  try {
    Parse(text);
    // Skipped when Parse throws.
    dirty_ = false;
  } catch (...) {
    RethrowCaughtException();
  }
}

XmlNode CBusInformation::GetClonedNode() const {
  // The node comes from a newly parsed document, so changing it does not touch this object.
  const XmlNode element = GetXMLLoader().LoadFromString(BuildXml()).SelectSingleNode(u"//BusInformation");
  if (!element) throw CBaseException(Here(), 558, u"//BusInformation");
  return element;
}
