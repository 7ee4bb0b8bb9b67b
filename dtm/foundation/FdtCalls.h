#pragma once

#include <optional>
#include <source_location>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/IDTMStatus.h"
#include "dtm/foundation/RingLogger.h"

/// How the DTM's objects answer calls from outside: each call is logged, and so is its failure, which never leaves the
/// object as an exception.
class CFdtCalls {
 protected:
  explicit CFdtCalls(const IDTMStatus& status) : status_(status) {}
  ~CFdtCalls() = default;

  /// Names the call that the DTM's state has to allow, or in its place the HRESULT of a failure: then the call is
  /// allowed in every state.
  struct Terms {
    Terms(DtmCallCondition call, HRESULT failure = S_OK) : call(call), failure(failure) {}
    Terms(HRESULT failure) : failure(failure) {}
    std::optional<DtmCallCondition> call;
    HRESULT failure;
  };
  static constexpr HRESULT kAnyState = S_OK;
  /// Stands for the HRESULT with the code of the failure, and error information for the caller.
  static constexpr HRESULT kErrorCode = static_cast<HRESULT>(0x80040000);

  using Place = std::source_location;

  template <typename Work>
  HRESULT Serve(const Terms& terms, Work work, Place place = Place::current()) const {
    const Text tag = status_.GetDtmTag();
    GetLogger().Log(5, tag, Here(place));
    try {
      if (terms.call) status_.VerifyCondition(*terms.call);
      work();
      return S_OK;
    } catch (...) {
      LogCaughtException(tag, place);
      return terms.failure == kErrorCode ? CaughtException(place).ToHResult({}, {}) : terms.failure;
    }
  }
  /// The work gives the answer. A call that is refused or fails answers "no", or with an empty value.
  template <typename Result, typename Work>
  HRESULT Answer(const Terms& terms, Result* answer, Work work, Place place = Place::current()) const {
    if (!answer) {
      GetLogger().Log(5, status_.GetDtmTag(), Here(place));
      return E_POINTER;
    }
    *answer = {};
    return Serve(
        terms, [&] { Assign(*answer, work()); }, place);
  }

 private:
  static void Assign(VARIANT_BOOL& answer, bool value) { answer = CConversions::ToVariantBool(value); }
  template <typename I>
  static void Assign(I*& answer, ComPtr<I> value) {
    answer = value.Detach();
  }
  template <typename Result, typename Value>
  static void Assign(Result& answer, Value&& value) {
    answer = std::forward<Value>(value);
  }

  const IDTMStatus& status_;
};
