#pragma once

#include <array>
#include <compare>
#include <cstdint>

#include "platform/text/Text.h"

using HRESULT = std::int32_t;

constexpr HRESULT S_OK = 0;
constexpr HRESULT S_FALSE = 1;
constexpr HRESULT E_NOTIMPL = static_cast<HRESULT>(0x80004001);
constexpr HRESULT E_NOINTERFACE = static_cast<HRESULT>(0x80004002);
constexpr HRESULT E_POINTER = static_cast<HRESULT>(0x80004003);
constexpr HRESULT E_ABORT = static_cast<HRESULT>(0x80004004);
constexpr HRESULT E_FAIL = static_cast<HRESULT>(0x80004005);
constexpr HRESULT E_UNEXPECTED = static_cast<HRESULT>(0x8000FFFF);
constexpr HRESULT E_ACCESSDENIED = static_cast<HRESULT>(0x80070005);
constexpr HRESULT E_OUTOFMEMORY = static_cast<HRESULT>(0x8007000E);
constexpr HRESULT E_INVALIDARG = static_cast<HRESULT>(0x80070057);
constexpr HRESULT CLASS_E_CLASSNOTAVAILABLE = static_cast<HRESULT>(0x80040111);
constexpr HRESULT REGDB_E_CLASSNOTREG = static_cast<HRESULT>(0x80040154);
constexpr HRESULT REGDB_E_IIDNOTREG = static_cast<HRESULT>(0x80040155);
constexpr HRESULT CO_E_NOTINITIALIZED = static_cast<HRESULT>(0x800401F0);
constexpr HRESULT CO_E_CLASSSTRING = static_cast<HRESULT>(0x800401F3);
constexpr HRESULT CO_E_DLLNOTFOUND = static_cast<HRESULT>(0x800401F8);
constexpr HRESULT DISP_E_TYPEMISMATCH = static_cast<HRESULT>(0x80020005);
constexpr HRESULT RPC_E_SERVERFAULT = static_cast<HRESULT>(0x80010105);
constexpr HRESULT RPC_E_DISCONNECTED = static_cast<HRESULT>(0x80010108);

constexpr bool Succeeded(HRESULT result) { return result >= 0; }
constexpr bool Failed(HRESULT result) { return result < 0; }

/// Only VARIANT_TRUE means true, in most of the interfaces.
using VARIANT_BOOL = std::int16_t;
constexpr VARIANT_BOOL VARIANT_TRUE = -1;
constexpr VARIANT_BOOL VARIANT_FALSE = 0;

struct GUID {
  std::uint32_t data1 = 0;
  std::uint16_t data2 = 0;
  std::uint16_t data3 = 0;
  std::array<std::uint8_t, 8> data4{};

  constexpr auto operator<=>(const GUID&) const = default;

  /// Reads "{036D1485-387B-11D4-86E1-00E0987270B9}", braces and letter case as they come; anything else gives the
  /// null id, which a constant expression refuses to be made from.
  static constexpr GUID Parse(std::u16string_view text) {
    if (text.size() == 38 && text.front() == u'{' && text.back() == u'}') text = text.substr(1, 36);
    if (text.size() != 36) return {};
    std::uint8_t bytes[16] = {};
    std::size_t digits = 0;
    for (std::size_t i = 0; i < 36; ++i) {
      const char16_t c = text[i];
      if (i == 8 || i == 13 || i == 18 || i == 23) {
        if (c != u'-') return {};
        continue;
      }
      const int digit = c >= u'0' && c <= u'9'                 ? c - u'0'
                        : (c | 32) >= u'a' && (c | 32) <= u'f' ? (c | 32) - u'a' + 10
                                                               : -1;
      if (digit < 0) return {};
      bytes[digits / 2] = static_cast<std::uint8_t>(bytes[digits / 2] << 4 | digit);
      ++digits;
    }
    GUID id;
    id.data1 = std::uint32_t{bytes[0]} << 24 | bytes[1] << 16 | bytes[2] << 8 | bytes[3];
    id.data2 = static_cast<std::uint16_t>(bytes[4] << 8 | bytes[5]);
    id.data3 = static_cast<std::uint16_t>(bytes[6] << 8 | bytes[7]);
    for (int i = 0; i < 8; ++i) id.data4[i] = bytes[8 + i];
    return id;
  }

  /// Upper-case digits, with braces.
  Text ToText() const;
};

consteval GUID operator""_guid(const char16_t* text, std::size_t length) {
  const GUID id = GUID::Parse({text, length});
  if (id == GUID{}) throw "not a GUID";
  return id;
}

/// A new random id.
GUID NewGuid();

/// What went wrong in a call, beside its HRESULT. Kept for each thread.
struct ErrorInfo {
  GUID interfaceId;
  Text source;
  Text description;
};
void SetErrorInfo(ErrorInfo info);
/// Hands out the calling thread's error information and forgets it; empty when there is none.
ErrorInfo TakeErrorInfo();

/// A failed COM call as an exception.
class ComError {
 public:
  explicit ComError(HRESULT result, ErrorInfo info = {}) : result_(result), info_(std::move(info)) {}

  HRESULT Error() const { return result_; }
  const Text& Description() const { return info_.description; }
  const Text& Source() const { return info_.source; }
  /// The system's wording for the HRESULT.
  Text ErrorMessage() const;

 private:
  HRESULT result_;
  ErrorInfo info_;
};

/// Throws a ComError, with the thread's error information, for a failed result.
inline void CheckResult(HRESULT result) {
  if (Failed(result)) throw ComError(result, TakeErrorInfo());
}
