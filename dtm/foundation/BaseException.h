#pragma once

#include <source_location>

#include "platform/com/Types.h"

/// Lets code outside the system throw exception types of its own into it. Exported by BREMO_VXM.
class __attribute__((visibility("default"))) IBaseExceptionAdapter {
 public:
  virtual ~IBaseExceptionAdapter();
  virtual std::uint16_t GetErrorCode() const = 0;
  virtual Text GetErrorSource() const = 0;
  virtual Text GetErrorMessage() const = 0;
};

/// "CRingLogger::Log (dtm/foundation/RingLogger.cpp:42)"
Text FormatSourceLocation(std::u16string_view function, std::u16string_view file, std::uint32_t line);
/// The place where it is called, in that form.
Text Here(std::source_location place = std::source_location::current());

/// Every failure inside the system: where it passed, newest place first, a code from 512 to 585, and up to two texts.
/// Thrown by value. ErrorTexts.h lists the codes.
class CBaseException {
 public:
  /// Not set: a place to keep a failure that may come.
  CBaseException() = default;
  CBaseException(Text location, std::uint16_t code, Text message = {})
      : location_(std::move(location)), message_(std::move(message)), code_(code), set_(true) {}
  /// Code 512, which shows the description as it is.
  static CBaseException WithDescription(Text location, Text description, Text message = {});

  void AddLocation(const Text& location);
  /// Adds the location and throws a copy.
  [[noreturn]] void Rethrow(const Text& location) const;

  /// What a user reads: the description of code 512, else the language's text of the code, else its English one.
  Text GetErrorText() const;
  const Text& GetLocation() const { return location_; }
  const Text& GetMessage() const { return message_; }
  std::uint16_t GetErrorCode() const { return code_; }
  bool IsSet() const { return set_; }

  /// Fills the first "%m" with the error text, then the first "%d" with the message, then the first "%s" with the
  /// location.
  Text Format(const Text& pattern) const;

  /// 0x80040000 with the code; leaves the thread's error information for the caller.
  HRESULT ToHResult(const GUID& classId, const GUID& interfaceId) const;

 private:
  Text location_;
  Text message_;
  Text description_;
  std::uint16_t code_ = 512;
  bool set_ = false;
};

/// The three ways to end a function that can fail. Each is called inside "catch (...)" and adds the caller's place.
/// A COM error becomes code 549, a thrown Text 512, a standard exception 550, an adapter its own, anything else 516.
CBaseException CaughtException(std::source_location place = std::source_location::current());
[[noreturn]] void RethrowCaughtException(std::source_location place = std::source_location::current());
/// For thread bodies, event handlers and the COM boundary: writes one log entry of level 1.
void LogCaughtException(const Text& context = {},
                        std::source_location place = std::source_location::current()) noexcept;

/// What a log says of a COM error.
Text BuildComErrorReport(const ComError& error);
