#pragma once

#include <gtest/gtest.h>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/XMLLoader.h"

/// The text that a document has when it is written again: without the white space between elements, with double quotes.
/// Attributes keep their order.
inline Text Rewritten(const Text& xml) { return GetXMLLoader().LoadFromString(xml).Xml(); }

/// The code of the failure that the action ends with; 0 when it succeeds.
template <typename Action>
int ErrorCode(Action action) {
  try {
    action();
    return 0;
  } catch (...) {
    return CaughtException().GetErrorCode();
  }
}

/// Lets validating loads use the schemas in the tests' folder.
struct WithSchemas {
  WithSchemas() { GetXMLLoader().InitializeSchemaCacheFromDirectory(Text::FromUtf8(TEST_DATA), false); }
  ~WithSchemas() { GetXMLLoader().Reset(); }
};
