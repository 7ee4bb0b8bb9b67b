#pragma once

#include "ui/deviceviews/DialogSite.h"

/// A label whose text and tooltip come from the DTM's language file.
struct LabelKeys {
  int id;
  const char16_t* text;
  const char16_t* tooltip;
};

void UpdateLabel(const DialogSite& site, const Gui::Window& dialog, const LabelKeys& label);
/// The text whose key is the prefix and the number.
Text GetNumberedText(const DialogSite& site, const Text& prefix, int number);
