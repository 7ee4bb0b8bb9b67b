/*
 * Loads layout descriptions from XML and keeps them untranslated by ProgID, so that each request
 * is translated afresh.
 */
#include "dtm/DeviceModel/ui/LayoutBuilder.h"

#include "dtm/foundation/Translator.h"
#include "dtm/foundation/XMLLoader.h"

void CLayoutBuilder::LoadLayoutFile(const Text& path) {
  const XmlDocument document = GetXMLLoader().LoadFromFile(path, true);
  for (const XmlNode& layout : document.SelectNodes(u"//UILayoutDescription")) {
    // For a repeated ProgID the first description stays.
    layouts_.emplace(layout.GetAttribute(u"progId"), layout.Xml());
  }
}

Text CLayoutBuilder::GetLayoutDescription(const Text& progId) const {
  auto found = layouts_.find(progId);
  // A control without its own description gets the one under the empty key, and failing that an
  // empty element.
  if (found == layouts_.end()) found = layouts_.find({});
  if (found == layouts_.end()) return u"<UILayoutDescription />";
  const XmlDocument layout = GetXMLLoader().LoadFromString(found->second);
  CTranslator::TranslateAttributeValues(layout);
  return layout.Xml();
}
