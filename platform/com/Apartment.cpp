/*
 * Carries calls between threads: an object gets one RemoteObject, listed in its home thread's
 * export table, and other threads reach it through proxies that this one creates on demand. Call
 * posts the work to the home thread and waits, serving calls meanwhile, while the caller's logical
 * thread id travels along. The export table and the wrapped object are touched at home only; the
 * interface map is shared under its lock, and the proxy classes under ModuleLock.
 */
#include "platform/com/Apartment.h"

#include <algorithm>
#include <map>
#include <utility>

#include "platform/com/Classes.h"
#include "platform/com/Proxy.h"
#include "platform/threads/ThreadState.h"

namespace {

thread_local int apartments = 0;
/// The calling thread's objects that other threads may hold, by their IUnknown.
thread_local std::map<IUnknown*, RemoteObject*> exported;
thread_local GUID logicalThread = NewGuid();
thread_local std::vector<GUID> interruptedThreads;  // by the calls that are being served

/// Guarded by ModuleLock. Never destroyed: modules may go later than this library's own statics.
std::vector<const ProxyRegistration*>& ProxyClasses() {
  // Created on first use, because proxy classes in other sources may register before this file's
  // statics are set up.
  static auto& classes = *new std::vector<const ProxyRegistration*>;
  return classes;
}

struct DispatchProxy : Proxy<IDispatch> {};
const ProxyClass<DispatchProxy> dispatchProxy;

// No exception may leave the posted work: it would skip the steps in Call that restore the
// thread's state and set the event, and the caller would wait forever.
HRESULT ResultOf(const std::function<HRESULT()>& work) {
  try {
    return work();
  } catch (const ComError& e) {
    SetErrorInfo({{}, e.Source(), e.Description()});
    return e.Error();
  } catch (...) {
    return RPC_E_SERVERFAULT;
  }
}

}  // namespace

Apartment::Apartment() {
  if (++apartments == 1) ThreadState::Current().AcceptCalls(true);
}

Apartment::~Apartment() {
  // Objects are disconnected while calls are still accepted, so that a failed Post in Release
  // means a disconnected object. The count drops last, as releasing objects may run code that
  // needs the apartment.
  if (apartments == 1) {
    while (!exported.empty()) exported.begin()->second->Disconnect();
    ThreadState::Current().AcceptCalls(false);
  }
  --apartments;
}

GUID CoGetCurrentLogicalThreadId() { return logicalThread; }

bool IsHeldUpByThisThread(const GUID& logicalThreadId) {
  // If thread A serves a call from B and within it one from C, the current id is C and the
  // interrupted ones are A and B, so all three are held up.
  return logicalThreadId == logicalThread || std::ranges::count(interruptedThreads, logicalThreadId) > 0;
}

RemoteObject::RemoteObject(ComPtr<IUnknown> object)
    : home_(ThreadState::Current().shared_from_this()), object_(std::move(object)) {
  exported[object_.Get()] = this;
}

RemoteObject::~RemoteObject() {
  // After Disconnect the table may already hold a successor for the same object, which must stay.
  if (connected_) exported.erase(object_.Get());
}

ComPtr<RemoteObject> RemoteObject::Of(IUnknown* object, const GUID& iid) {
  if (!object) throw ComError(E_POINTER);
  ComPtr<RemoteObject> remote;
  if (Succeeded(object->QueryInterface(IID, remote.Receive()))) return remote;
  if (apartments == 0) throw ComError(CO_E_NOTINITIALIZED);

  // COM gives the same IUnknown pointer for an object whichever interface is asked, so it can
  // serve as the key.
  ComPtr<IUnknown> identity;
  CheckResult(object->QueryInterface(IUnknown::IID, identity.Receive()));
  const auto known = exported.find(identity.Get());
  if (known != exported.end() && known->second->AddRefUnlessReleased()) {
    remote = ComPtr<RemoteObject>::Attach(known->second);
  } else {
    if (known != exported.end()) known->second->Disconnect();  // its last reference went; its end is on the way
    remote = ComPtr<RemoteObject>::Attach(new RemoteObject(identity));
  }
  // Fetching the interface now, at home, spares the first user on another thread a call.
  CheckResult(remote->AddInterface(iid));
  return remote;
}

HRESULT RemoteObject::GetInterface(const GUID& iid, void** object) {
  if (!object) return E_POINTER;
  *object = nullptr;
  if (!connected_) return RPC_E_DISCONNECTED;
  return IsAtHome() ? object_->QueryInterface(iid, object) : QueryInterface(iid, object);
}

HRESULT RemoteObject::Call(const std::function<HRESULT()>& work) {
  struct {
    HRESULT result = RPC_E_DISCONNECTED;
    ErrorInfo error;
    Event given{true};
  } answer;
  // Copied here because inside the posted work the name would mean the home thread's own variable.
  const GUID caller = logicalThread;
  const bool queued = home_->Post([&] {
    interruptedThreads.push_back(std::exchange(logicalThread, caller));
    // The home thread's own error information is set aside, so that the call neither reports nor
    // destroys it.
    ErrorInfo ownError = TakeErrorInfo();
    if (connected_) answer.result = ResultOf(work);
    answer.error = TakeErrorInfo();
    SetErrorInfo(std::move(ownError));
    logicalThread = interruptedThreads.back();
    interruptedThreads.pop_back();
    // This must come last: the answer lives on the caller's stack and may be gone once the event
    // is set.
    answer.given.Set();
  });
  if (queued) WaitForAny({&answer.given}, INFINITE, Serve::Calls);
  if (Failed(answer.result)) SetErrorInfo(std::move(answer.error));
  return answer.result;
}

HRESULT RemoteObject::QueryInterface(const GUID& iid, void** object) {
  if (!object) return E_POINTER;
  *object = nullptr;
  if (iid == IUnknown::IID || iid == IID) {
    *object = static_cast<IUnknown*>(this);
  } else {
    const HRESULT offered = HasInterface(iid) ? S_OK : Call([&] { return AddInterface(iid); });
    if (Failed(offered)) return offered;
    // ModuleLock keeps the registration from being removed between finding it and creating the
    // proxy.
    const std::scoped_lock lock(ModuleLock(), lock_);
    Interface& known = interfaces_.at(iid);
    if (!known.proxy) {
      const auto found = std::ranges::find(ProxyClasses(), iid, &ProxyRegistration::iid_);
      // The entry stays without a proxy, so a later request succeeds once a class has been
      // registered.
      if (found == ProxyClasses().end()) return REGDB_E_IIDNOTREG;
      known.proxy = (*found)->create_();
      known.proxy->object_ = this;
      known.proxy->target_ = known.target;
    }
    *object = known.proxy->GetInterface();
  }
  AddRef();
  return S_OK;
}

std::uint32_t RemoteObject::Release() {
  const std::uint32_t left = --references_;
  if (left > 0) return left;
  // The object has to go at home. An apartment that takes no calls any more has disconnected it, unless the process is
  // ending in the middle of things.
  const auto home = home_;
  // The posted delete may run before Post returns, hence the local copy of the home pointer;
  // connected_ is read only when nothing was posted.
  if (IsAtHome() || (!home->Post([this] { delete this; }) && !connected_)) delete this;
  return 0;
}

bool RemoteObject::AddRefUnlessReleased() {
  std::uint32_t count = references_;
  // A plain increment could revive an object whose deletion is already posted, so zero is never
  // left again.
  while (count > 0 && !references_.compare_exchange_weak(count, count + 1)) {
  }
  return count > 0;
}

void RemoteObject::Disconnect() {
  // The object is let go last, at the end of the scope, since its release may run code that must
  // find this one already disconnected.
  exported.erase(object_.Get());
  connected_ = false;
  const ComPtr<IUnknown> released = std::move(object_);
}

bool RemoteObject::IsAtHome() const { return home_.get() == &ThreadState::Current(); }

HRESULT RemoteObject::AddInterface(const GUID& iid) {
  if (HasInterface(iid)) return S_OK;
  ComPtr<IUnknown> target;
  const HRESULT result = object_->QueryInterface(iid, target.Receive());
  if (Failed(result)) return result;
  const std::lock_guard lock(lock_);
  // Keeps an entry, with its proxy, that was added while the object was being queried without the
  // lock.
  interfaces_.try_emplace(iid, target.Get(), nullptr);
  return S_OK;
}

bool RemoteObject::HasInterface(const GUID& iid) {
  const std::lock_guard lock(lock_);
  return interfaces_.contains(iid);
}

ProxyRegistration::ProxyRegistration(const GUID& iid, Create create) : iid_(iid), create_(create) {
  const std::lock_guard lock(ModuleLock());
  ProxyClasses().push_back(this);
}

ProxyRegistration::~ProxyRegistration() {
  const std::lock_guard lock(ModuleLock());
  std::erase(ProxyClasses(), this);
}
