#pragma once

#include <cstdint>

#include "platform/text/Text.h"

/// What a DTMInfo document says of the two things that concern models and dialogs. One that cannot be read says
/// nothing.
struct DtmInfo {
  explicit DtmInfo(const Text& document);
  /// A notification of another kind says nothing.
  static DtmInfo OfNotification(std::int32_t kind, const Text& text);

  Text state;  ///< empty unless it is reported
  bool languageChanged = false;
};
