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

/// What a notification says of the two things in a DTMInfo document that concern dialogs.
struct DtmNews {
  Text state;
  bool languageChanged = false;

  /// Nothing for another kind, or a text that is no XML.
  static DtmNews Read(std::int32_t kind, const Text& text);
};
