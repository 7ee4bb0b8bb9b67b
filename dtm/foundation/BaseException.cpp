/*
 * Turns whatever was thrown into one exception type that carries a code, texts and a growing trail
 * of places. A catch block calls one of the three functions near the end, and they all go through
 * Convert, which throws the current exception again to learn its type. The result is handed back,
 * thrown on with the caller's place added, or written to the log. For COM callers, ToHResult turns
 * it into an HRESULT and sets the error information.
 */
#include "dtm/foundation/BaseException.h"

#include <cstring>
#include <exception>

#include "dtm/foundation/ErrorTexts.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/StringUtilities.h"
#include "platform/com/Classes.h"
#include "platform/text/Format.h"

IBaseExceptionAdapter::~IBaseExceptionAdapter() = default;

namespace {

/// "CFoo::Bar" of "static Text CFoo::Bar(int) const".
std::string_view QualifiedName(std::string_view signature) {
  const std::size_t end = std::min(signature.find('('), signature.size());
  std::size_t begin = end;
  // Walks back from the parameter list to the blank, star or ampersand before the name. Counting
  // angle brackets keeps a blank inside template arguments, as in "Foo<int, 4>::Bar", from ending
  // the name early.
  for (int depth = 0; begin > 0; --begin) {
    const char c = signature[begin - 1];
    if (c == '>') ++depth;
    if (c == '<') --depth;
    if (depth == 0 && (c == ' ' || c == '*' || c == '&')) break;
  }
  return signature.substr(begin, end - begin);
}

/// A caught exception as the system's own, and the three texts of its log entry.
struct Caught {
  CBaseException exception;
  Text place;
  Text title;
  Text details;
};

// Must run while an exception is being handled, since a bare throw without one ends the program.
// The handlers are tried from the top and the first match wins.
Caught Convert(const Text& location) {
  try {
    throw;
  } catch (const CBaseException& e) {
    CBaseException copy = e;
    copy.AddLocation(location);
    // The log entry keeps the trail as it came, while the exception also gets the new place.
    return {copy, e.GetLocation(), e.GetErrorText(), e.GetMessage()};
  } catch (const ComError& e) {
    const Text report = BuildComErrorReport(e);
    return {CBaseException(location, 549, report), location, u"COM exception", report};
  } catch (const Text& text) {
    return {CBaseException::WithDescription(location, text), location, text, {}};
  } catch (const std::exception& e) {
    const Text what = Text::FromUtf8(e.what());
    return {CBaseException(location, 550, what), location, u"C++ Exception", what};
  } catch (const IBaseExceptionAdapter& e) {
    return {CBaseException(location + u"\n", e.GetErrorCode(), e.GetErrorMessage()), e.GetErrorSource(),
            Format(u"IBaseExceptionAdapter Exception, ErrorCode=%u", e.GetErrorCode()), e.GetErrorMessage()};
  } catch (...) {
    return {CBaseException(location, 516), location, u"Unhandled Exception", {}};
  }
}

}  // namespace

Text FormatSourceLocation(std::u16string_view function, std::u16string_view file, std::uint32_t line) {
  return Format(u"%s (%s:%u)", function, file, line);
}

Text Here(std::source_location place) {
  std::string_view file = place.file_name();
  while (file.starts_with("../")) file.remove_prefix(3);  // compiler caches write paths relative to the build folder
  return FormatSourceLocation(Text::FromUtf8(QualifiedName(place.function_name())), Text::FromUtf8(file), place.line());
}

CBaseException CBaseException::WithDescription(Text location, Text description, Text message) {
  CBaseException exception(std::move(location), 512, std::move(message));
  exception.description_ = std::move(description);
  return exception;
}

// Puts the new place in front: "A" and then "B" give "B", a line break and "A".
void CBaseException::AddLocation(const Text& location) { location_ = location + u"\n" + location_; }

void CBaseException::Rethrow(const Text& location) const {
  CBaseException copy = *this;
  copy.AddLocation(location);
  throw copy;
}

Text CBaseException::GetErrorText() const {
  if (code_ == 512) return description_;
  const Text key = CLanguageSupport::GetErrorTextKey(code_);
  return GetLanguageSupport().HasText(key) ? GetText(key) : GetDefaultErrorText(code_);
}

Text CBaseException::Format(const Text& pattern) const {
  // The error text goes in first, so a "%d" or "%s" inside it can be filled by the later steps.
  Text text = CStringUtilities::Replace(pattern, u"%m", GetErrorText());
  text = CStringUtilities::Replace(text, u"%d", message_);
  return CStringUtilities::Replace(text, u"%s", location_);
}

HRESULT CBaseException::ToHResult(const GUID& classId, const GUID& interfaceId) const {
  SetErrorInfo({interfaceId, ProgIdFromClassId(classId), GetErrorText()});
  // Code 528 is 0x210, so it gives 0x80040210.
  return static_cast<HRESULT>(0x80040000u | code_);
}

CBaseException CaughtException(std::source_location place) { return Convert(Here(place)).exception; }

void RethrowCaughtException(std::source_location place) { throw Convert(Here(place)).exception; }

void LogCaughtException(const Text& context, std::source_location place) noexcept {
  try {
    const Caught caught = Convert(Here(place));
    GetLogger().Log(1, context, caught.place, caught.title, caught.details);
  } catch (...) {
    // Out of memory while writing about a failure: nothing is left to report it with.
  }
}

Text BuildComErrorReport(const ComError& error) {
  return u"Report:\nDescription: " + error.Description() + u"\nError Message: " + error.ErrorMessage() + u"\nSource: " +
         error.Source() + u"\n";
}
