#include "ui/deviceviews/DialogTexts.h"

#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/StringUtilities.h"
#include "interfaces/UpdateKinds.h"
#include "ui/framework/util/DialogTemplate.h"
#include "ui/framework/util/GlobalUtilities.h"

void UpdateLabel(const DialogSite& site, const Gui::Window& dialog, const LabelKeys& label) {
  const Gui::Window window = dialog.Child(label.id);
  SetLabelText(window, site.GetText(label.text));
  window.SetToolTip(site.GetText(label.tooltip));
}

Text GetNumberedText(const DialogSite& site, const Text& prefix, int number) {
  return site.GetText(prefix + CConversions::ToString(number));
}

DtmNews DtmNews::Read(std::int32_t kind, const Text& text) {
  if (kind != UpdateKind::kDtmInfo) return {};
  // Every access to the device sends two documents that say neither, and each comes to all dialogs.
  if (!CStringUtilities::Contains(text, u"state") && !CStringUtilities::Contains(text, u"languageChanged")) return {};
  const XmlDocument document = CGlobalUtilities::LoadXmlDocument(text);
  if (!document) return {};
  return {CGlobalUtilities::GetXmlValue(document, u"//@state"),
          CGlobalUtilities::GetXmlValue(document, u"/DTMInfo/@languageChanged") == u"1"};
}
