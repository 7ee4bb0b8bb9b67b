#pragma once

#include <map>

#include "dtm/foundation/Threading.h"
#include "platform/com/Apartment.h"

/// Keeps interface pointers for use on other threads. Callable from any thread.
class CGIT {
 public:
  static CGIT& Instance();

  /// Keeps the object until Revoke and gives its cookie, never 0. The calling thread must be the object's own, or have
  /// got the pointer from here. Refused with code 548.
  template <typename I>
  std::uint32_t RegisterInterface(I* object) {
    return RegisterInterface(object, I::IID);
  }
  /// The interface as the calling thread may use it; null when the cookie is 0 or revoked, the object does not offer
  /// the interface, or its thread is gone.
  template <typename I>
  ComPtr<I> GetInterface(std::uint32_t cookie) const {
    ComPtr<I> object;
    GetInterface(cookie, I::IID, object.Receive());
    return object;
  }
  /// Runs the work on the object's own thread and waits, so that many calls cost one change of threads. Does nothing
  /// when the cookie is 0 or revoked, or that thread is gone.
  void CallAtHome(std::uint32_t cookie, const std::function<void()>& work) const;
  void Revoke(std::uint32_t cookie);

 private:
  std::uint32_t RegisterInterface(IUnknown* object, const GUID& iid);
  void GetInterface(std::uint32_t cookie, const GUID& iid, void** object) const;
  ComPtr<RemoteObject> Find(std::uint32_t cookie) const;

  mutable Threading::CCriticalSection lock_;
  std::map<std::uint32_t, ComPtr<RemoteObject>> objects_;
  std::uint32_t lastCookie_ = 0;
};
