#pragma once

#include "platform/text/Text.h"

namespace StandIn {

/// A documentation of the DTM as a page to read.
struct Printout {
  /// Raises XmlParseError for what is no document.
  explicit Printout(const Text& documentation);

  Text title;
  Text html;
};

}  // namespace StandIn
