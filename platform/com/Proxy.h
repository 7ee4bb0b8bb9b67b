#pragma once

#include <concepts>
#include <tuple>
#include <type_traits>

#include "platform/com/Apartment.h"

// How an interface gets its proxy: a class that forwards every method, and one static object that registers it. A
// module that is loaded and unloaded may register proxies, too; it stays loaded while one of them is in use.
//
//   struct ContainerProxy : Proxy<IContainer> {
//     HRESULT Save(const Text& name, VARIANT_BOOL* saved) override { return Call(&IContainer::Save, name, saved); }
//   };
//   const ProxyClass<ContainerProxy> containerProxy;

class ProxyBase {
 public:
  virtual ~ProxyBase() = default;

 protected:
  RemoteObject* object_ = nullptr;
  void* target_ = nullptr;

 private:
  friend class RemoteObject;
  virtual void* GetInterface() = 0;
};

/// An argument on its way into the object's apartment and back. The caller waits, so values and the places of results
/// are used where they are.
template <typename T>
class CallArgument {
 public:
  explicit CallArgument(T value) : value_(value) {}
  T Enter() { return value_; }
  void Leave() {}
  void Return() {}

 private:
  T value_;
};

/// An interface pointer arrives as one that the object's apartment may use.
template <std::derived_from<IUnknown> I>
class CallArgument<I*> {
 public:
  explicit CallArgument(I* object) {
    if (object) passed_ = RemoteObject::Of(object, I::IID);
  }
  I* Enter() {
    ComPtr<I> object;
    if (passed_) CheckResult(passed_->GetInterface(I::IID, object.Receive()));
    return object.Get();  // lives as long as what was passed
  }
  void Leave() {}
  void Return() {}

 private:
  ComPtr<RemoteObject> passed_;
};

/// An interface pointer that comes back as one that the caller may use.
template <std::derived_from<IUnknown> I>
class CallArgument<I**> {
 public:
  explicit CallArgument(I** result) : result_(result) {}
  I** Enter() { return result_ ? &object_ : nullptr; }
  void Leave() {
    const auto object = ComPtr<I>::Attach(object_);
    if (object) passed_ = RemoteObject::Of(object.Get(), I::IID);
  }
  void Return() {
    if (result_) *result_ = nullptr;
    if (passed_) CheckResult(passed_->GetInterface(I::IID, reinterpret_cast<void**>(result_)));
  }

 private:
  I** result_;
  I* object_ = nullptr;
  ComPtr<RemoteObject> passed_;
};

/// Base of an interface's proxy.
template <std::derived_from<IUnknown> I>
class Proxy : public I, public ProxyBase {
 public:
  using Interface = I;

  HRESULT QueryInterface(const GUID& iid, void** object) override { return object_->QueryInterface(iid, object); }
  std::uint32_t AddRef() override { return object_->AddRef(); }
  std::uint32_t Release() override { return object_->Release(); }

 protected:
  Proxy() { ++moduleUses; }
  ~Proxy() override { --moduleUses; }

  /// Calls the method on the object in its apartment.
  template <typename Base, typename... Parameters>
  HRESULT Call(HRESULT (Base::*method)(Parameters...), std::type_identity_t<Parameters>... arguments) {
    try {
      std::tuple<CallArgument<Parameters>...> passed(arguments...);
      const HRESULT result = object_->Call([&] {
        return std::apply(
            [&](auto&... argument) {
              const HRESULT answer = (static_cast<I*>(target_)->*method)(argument.Enter()...);
              (argument.Leave(), ...);
              return answer;
            },
            passed);
      });
      std::apply([](auto&... argument) { (argument.Return(), ...); }, passed);
      return result;
    } catch (const ComError& e) {
      return e.Error();
    }
  }

 private:
  void* GetInterface() override { return static_cast<I*>(this); }
};

/// Registers a proxy class while it lives.
class ProxyRegistration {
 public:
  using Create = std::unique_ptr<ProxyBase> (*)();
  ProxyRegistration(const GUID& iid, Create create);
  ~ProxyRegistration();
  ProxyRegistration(const ProxyRegistration&) = delete;
  ProxyRegistration& operator=(const ProxyRegistration&) = delete;

 private:
  friend class RemoteObject;
  const GUID iid_;
  const Create create_;
};

template <typename P>
struct ProxyClass : ProxyRegistration {
  ProxyClass()
      : ProxyRegistration(P::Interface::IID, []() -> std::unique_ptr<ProxyBase> { return std::make_unique<P>(); }) {}
};
