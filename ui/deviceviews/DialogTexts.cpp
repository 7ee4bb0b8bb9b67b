/*
 * Looks up texts by key through the dialog's site. UpdateLabel finds its window by id each time,
 * so it can be called again after a change of language.
 */
#include "ui/deviceviews/DialogTexts.h"

#include "dtm/foundation/Conversions.h"
#include "ui/framework/util/DialogTemplate.h"

void UpdateLabel(const DialogSite& site, const Gui::Window& dialog, const LabelKeys& label) {
  const Gui::Window window = dialog.Child(label.id);
  SetLabelText(window, site.GetText(label.text));
  window.SetToolTip(site.GetText(label.tooltip));
}

// The prefix "STATE_" and the number 3 ask for the key "STATE_3".
Text GetNumberedText(const DialogSite& site, const Text& prefix, int number) {
  return site.GetText(prefix + CConversions::ToString(number));
}
