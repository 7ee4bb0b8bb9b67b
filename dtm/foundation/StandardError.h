#pragma once

#include <exception>
#include <string>

#include "platform/text/Text.h"

/// A standard exception with a text of the system, for failures that have no error code of their own.
class CStandardError : public std::exception {
 public:
  CStandardError() = default;  ///< a failure without text
  explicit CStandardError(const Text& text) : text_(text.ToUtf8()) {}
  const char* what() const noexcept override { return text_.c_str(); }

 private:
  std::string text_;
};
