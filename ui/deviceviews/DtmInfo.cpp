#include "ui/deviceviews/DtmInfo.h"

#include "dtm/foundation/StringUtilities.h"
#include "interfaces/UpdateKinds.h"
#include "ui/framework/util/GlobalUtilities.h"

DtmInfo::DtmInfo(const Text& document) {
  // Every access to the device sends two documents that say neither, and each comes to all dialogs.
  if (!CStringUtilities::Contains(document, u"state") && !CStringUtilities::Contains(document, u"languageChanged"))
    return;
  const XmlDocument info = CGlobalUtilities::LoadXmlDocument(document);
  if (!info) return;
  state = CGlobalUtilities::GetXmlValue(info, u"//@state");
  languageChanged = CGlobalUtilities::GetXmlValue(info, u"/DTMInfo/@languageChanged") == u"1";
}

DtmInfo DtmInfo::OfNotification(std::int32_t kind, const Text& text) {
  return DtmInfo(kind == UpdateKind::kDtmInfo ? text : Text());
}
