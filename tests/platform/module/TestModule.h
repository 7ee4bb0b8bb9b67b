#pragma once

#include "platform/com/Object.h"

// What the tests' module offers.

struct IListener : IUnknown {
  static constexpr GUID IID = u"{5B1E2A60-7C1F-4F0E-9B53-1D3B6E0C4A01}"_guid;
  virtual HRESULT OnSpeak(const Text& words, Text* answer) = 0;
};

struct ISpeaker : IDispatch {
  static constexpr GUID IID = u"{5B1E2A60-7C1F-4F0E-9B53-1D3B6E0C4A02}"_guid;
  /// Calls the listener and gives its answer.
  virtual HRESULT Speak(const Text& words, IListener* listener, Text* answer) = 0;
  virtual HRESULT GetLogicalThread(GUID* id) = 0;
  virtual HRESULT GetListener(IListener** listener) = 0;  ///< the last one
  virtual HRESULT Fail(std::int32_t withException) = 0;
};
