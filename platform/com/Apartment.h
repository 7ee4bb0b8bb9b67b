#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>

#include "platform/com/Object.h"
#include "platform/threads/Thread.h"

/// Makes the calling thread an apartment while it lives: objects that other threads get from this one are called on it
/// alone, whenever it waits for the answer of a call of its own, waits with Serve::Calls or Serve::Messages, or runs
/// its message loop. Apartments nest; when the last goes, what other threads still hold of this one is disconnected.
class Apartment {
 public:
  Apartment();
  ~Apartment();
  Apartment(const Apartment&) = delete;
  Apartment& operator=(const Apartment&) = delete;
};

/// Names the chain of calls that the thread is working for: a call from another apartment brings its caller's id.
GUID CoGetCurrentLogicalThreadId();
/// Whether that chain cannot go on before the present call has returned: it is the thread's own, or one whose call
/// the thread is serving, however many others it has begun to serve since.
bool IsHeldUpByThisThread(const GUID& logicalThreadId);

class ProxyBase;

/// Stands for an object on its way between apartments. Any thread may keep, use and release it, and every thread sees
/// the same one for the same object.
class RemoteObject final : public IUnknown {
 public:
  /// Answered by remote objects and proxies alone.
  static constexpr GUID IID = u"{6D0F4C1B-8E57-4B0A-9C43-52E7B1A4F3D8}"_guid;

  /// The object may itself be a proxy; else it must belong to the calling thread, which must be an apartment. The
  /// interface is the one that it will mostly be asked for.
  static ComPtr<RemoteObject> Of(IUnknown* object, const GUID& iid);

  /// The interface as the calling thread may use it: the object's own at home, a proxy elsewhere.
  HRESULT GetInterface(const GUID& iid, void** object);

  /// Runs the work, which uses the object, in the object's apartment and waits, serving calls meanwhile. The work's
  /// error information comes back with its result; an exception comes back as RPC_E_SERVERFAULT.
  HRESULT Call(const std::function<HRESULT()>& work);

  /// What a proxy answers: always another proxy.
  HRESULT QueryInterface(const GUID& iid, void** object) override;
  std::uint32_t AddRef() override { return ++references_; }
  std::uint32_t Release() override;

 private:
  friend class Apartment;
  struct Interface {
    void* target;  ///< the object's own; lives as long as the object
    std::unique_ptr<ProxyBase> proxy;
  };

  explicit RemoteObject(ComPtr<IUnknown> object);
  ~RemoteObject();
  bool AddRefUnlessReleased();
  void Disconnect();
  bool IsAtHome() const;
  HRESULT AddInterface(const GUID& iid);
  bool HasInterface(const GUID& iid);

  const std::shared_ptr<ThreadState> home_;
  ComPtr<IUnknown> object_;  ///< used at home only
  std::atomic<bool> connected_ = true;
  std::atomic<std::uint32_t> references_ = 1;
  std::mutex lock_;  ///< guards the interfaces
  std::map<GUID, Interface> interfaces_;
};
