/*
 * Formats and generates ids, keeps error details for each thread and finds the wording for an
 * HRESULT. Details left by SetErrorInfo wait in a thread-local slot until TakeErrorInfo, which
 * CheckResult calls for a failed result, moves them out. Taking them empties the slot, so they do
 * not turn up again with a later failure.
 */
#include "platform/com/Types.h"

#include <random>
#include <utility>

#include "platform/text/Format.h"

namespace {
thread_local ErrorInfo errorInfo;
}

Text GUID::ToText() const {
  Text text = Format(u"{%08X-%04X-%04X-%02X%02X-", data1, data2, data3, data4[0], data4[1]);
  // The first two bytes of data4 stand before the last hyphen, the other six after it.
  for (int i = 2; i < 8; ++i) text += Format(u"%02X", data4[i]);
  return text + u"}";
}

GUID NewGuid() {
  // Each thread has its own generator, so no lock is needed; two 32-bit draws make up the 64-bit
  // seed.
  thread_local std::mt19937_64 random{std::random_device()() ^ std::uint64_t{std::random_device()()} << 32};
  const std::uint64_t high = random();
  const std::uint64_t low = random();
  GUID id;
  id.data1 = static_cast<std::uint32_t>(high >> 32);
  id.data2 = static_cast<std::uint16_t>(high >> 16);
  // Marks the id as version 4: the low 12 bits stay random and the top digit becomes 4, so 0xFABC
  // gives 0x4ABC.
  id.data3 = static_cast<std::uint16_t>((high & 0x0FFF) | 0x4000);
  for (int i = 0; i < 8; ++i) id.data4[i] = static_cast<std::uint8_t>(low >> 8 * i);
  // Sets the top two bits to the standard variant, binary 10: 0xFF becomes 0xBF.
  id.data4[0] = static_cast<std::uint8_t>((id.data4[0] & 0x3F) | 0x80);
  return id;
}

void SetErrorInfo(ErrorInfo info) { errorInfo = std::move(info); }

ErrorInfo TakeErrorInfo() { return std::exchange(errorInfo, {}); }

Text ComError::ErrorMessage() const {
  struct Row {
    HRESULT result;
    const char16_t* text;
  };
  static constexpr Row kTexts[] = {
      {E_NOTIMPL, u"Not implemented"},
      {E_NOINTERFACE, u"No such interface supported"},
      {E_POINTER, u"Invalid pointer"},
      {E_ABORT, u"Operation aborted"},
      {E_FAIL, u"Unspecified error"},
      {E_UNEXPECTED, u"Catastrophic failure"},
      {E_ACCESSDENIED, u"Access is denied."},
      {E_OUTOFMEMORY, u"Not enough memory resources are available to complete this operation."},
      {E_INVALIDARG, u"The parameter is incorrect."},
      {CLASS_E_CLASSNOTAVAILABLE, u"ClassFactory cannot supply requested class"},
      {REGDB_E_CLASSNOTREG, u"Class not registered"},
      {REGDB_E_IIDNOTREG, u"Interface not registered"},
      {CO_E_NOTINITIALIZED, u"CoInitialize has not been called."},
      {CO_E_CLASSSTRING, u"Invalid class string"},
      {CO_E_DLLNOTFOUND, u"DLL for class could not be found"},
      {DISP_E_TYPEMISMATCH, u"Type mismatch."},
      {RPC_E_SERVERFAULT, u"The server threw an exception."},
      {RPC_E_DISCONNECTED, u"The object invoked has disconnected from its clients."},
  };
  for (const Row& row : kTexts) {
    if (row.result == result_) return row.text;
  }
  return Format(u"Unknown error 0x%08X", result_);
}
