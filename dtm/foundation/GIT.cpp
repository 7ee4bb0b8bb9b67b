#include "dtm/foundation/GIT.h"

#include "dtm/foundation/BaseException.h"

CGIT& CGIT::Instance() {
  static CGIT instance;
  return instance;
}

std::uint32_t CGIT::RegisterInterface(IUnknown* object, const GUID& iid) {
  ComPtr<RemoteObject> kept;
  try {
    kept = RemoteObject::Of(object, iid);
  } catch (const ComError&) {
    throw CBaseException(Here(), 548);
  }
  const CAutoLock lock(lock_);
  objects_.emplace(++lastCookie_, std::move(kept));
  return lastCookie_;
}

ComPtr<RemoteObject> CGIT::Find(std::uint32_t cookie) const {
  const CAutoLock lock(lock_);
  const auto found = objects_.find(cookie);
  return found == objects_.end() ? nullptr : found->second;
}

void CGIT::CallAtHome(std::uint32_t cookie, const std::function<void()>& work) const {
  const ComPtr<RemoteObject> kept = Find(cookie);
  if (kept) kept->Call([&] { return work(), S_OK; });
}

void CGIT::GetInterface(std::uint32_t cookie, const GUID& iid, void** object) const {
  const ComPtr<RemoteObject> kept = Find(cookie);
  if (!kept) return;
  // A proxy that nobody wrote is no state of the object's, and must not look like one.
  if (kept->GetInterface(iid, object) == REGDB_E_IIDNOTREG) throw ComError(REGDB_E_IIDNOTREG);
}

void CGIT::Revoke(std::uint32_t cookie) {
  CAutoLock lock(lock_);
  const auto revoked = objects_.extract(cookie);
  lock.Unlock();  // the object may go now, and its destructor may come here
}
