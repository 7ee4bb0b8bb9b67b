#pragma once

#include <map>

#include "platform/text/Text.h"

/// Ready-made layout descriptions from a file, which may hold one for each control and one for all others.
class CLayoutBuilder {
 public:
  /// Throws code 526 for a file that is missing or no document.
  void LoadLayoutFile(const Text& path);
  /// In the current language.
  Text GetLayoutDescription(const Text& progId) const;

 private:
  std::map<Text, Text> layouts_;  ///< by ProgID; the empty one stands for all others
};
