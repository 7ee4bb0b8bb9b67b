#pragma once

#include <atomic>
#include <type_traits>
#include <utility>

#include "platform/com/Types.h"

/// The root of all interfaces. Every interface names its own id as a static member IID.
struct IUnknown {
  static constexpr GUID IID = u"{00000000-0000-0000-C000-000000000046}"_guid;

  /// Gives a new reference to the interface, or null and E_NOINTERFACE.
  virtual HRESULT QueryInterface(const GUID& iid, void** object) = 0;
  virtual std::uint32_t AddRef() = 0;
  virtual std::uint32_t Release() = 0;

 protected:
  ~IUnknown() = default;
};

/// Base of the interfaces that scripts could call by name. Nobody here does, so a dual interface is its own methods.
struct IDispatch : IUnknown {
  static constexpr GUID IID = u"{00020400-0000-0000-C000-000000000046}"_guid;
};

/// Owns one reference to an interface. Using an empty pointer raises E_POINTER.
template <typename I>
class ComPtr {
 public:
  ComPtr() noexcept = default;
  ComPtr(std::nullptr_t) noexcept {}
  /// Takes a reference of its own.
  ComPtr(I* object) noexcept : object_(object) {
    if (object_) object_->AddRef();
  }
  ComPtr(const ComPtr& other) noexcept : ComPtr(other.object_) {}
  ComPtr(ComPtr&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
  template <typename Derived, typename = std::enable_if_t<std::is_convertible_v<Derived*, I*>>>
  ComPtr(const ComPtr<Derived>& other) noexcept : ComPtr(other.Get()) {}
  ComPtr& operator=(ComPtr other) noexcept {
    std::swap(object_, other.object_);
    return *this;
  }
  ~ComPtr() {
    if (object_) object_->Release();
  }

  /// Takes over a reference that somebody else counted.
  static ComPtr Attach(I* object) noexcept {
    ComPtr pointer;
    pointer.object_ = object;
    return pointer;
  }
  I* Detach() noexcept { return std::exchange(object_, nullptr); }

  I* Get() const noexcept { return object_; }
  explicit operator bool() const noexcept { return object_ != nullptr; }
  I* operator->() const { return &**this; }
  I& operator*() const {
    if (!object_) throw ComError(E_POINTER);
    return *object_;
  }
  friend bool operator==(const ComPtr& a, const ComPtr& b) noexcept { return a.object_ == b.object_; }

  /// The object's other interface; empty when it is not offered. Any other failure is thrown.
  template <typename Other>
  ComPtr<Other> Query() const {
    if (!object_) return {};
    void* other = nullptr;
    const HRESULT result = object_->QueryInterface(Other::IID, &other);
    if (result == E_NOINTERFACE) return {};
    CheckResult(result);
    return ComPtr<Other>::Attach(static_cast<Other*>(other));
  }

  /// For functions that return an interface through void**.
  void** Receive() noexcept {
    *this = nullptr;
    return reinterpret_cast<void**>(&object_);
  }

 private:
  I* object_ = nullptr;
};

/// How many COM objects of this module exist: they keep it loaded. Every module has a counter of its own.
[[gnu::visibility("hidden")]] inline std::atomic<std::uint32_t> moduleUses = 0;

/// Implements IUnknown for a class that offers the given interfaces. A new object has no references; the first ComPtr
/// to it takes one, and the last to go deletes it. The first interface also answers for IUnknown and IDispatch.
template <typename First, typename... Others>
class ComObject : public First, public Others... {
 public:
  HRESULT QueryInterface(const GUID& iid, void** object) override {
    if (!object) return E_POINTER;
    *object = nullptr;
    if (iid == IUnknown::IID || iid == First::IID || (std::is_base_of_v<IDispatch, First> && iid == IDispatch::IID)) {
      *object = static_cast<First*>(this);
    } else {
      ((iid == Others::IID ? void(*object = static_cast<Others*>(this)) : void()), ...);
    }
    if (!*object) return E_NOINTERFACE;
    AddRef();
    return S_OK;
  }
  std::uint32_t AddRef() override { return ++references_; }
  std::uint32_t Release() override {
    const std::uint32_t left = --references_;
    if (left == 0) {
      references_ = 0x40000000;  // what the destructor hands out and takes back must not delete the object again
      delete this;
    }
    return left;
  }

 protected:
  ComObject() { ++moduleUses; }
  ComObject(const ComObject&) = delete;
  ComObject& operator=(const ComObject&) = delete;
  virtual ~ComObject() { --moduleUses; }

 private:
  std::atomic<std::uint32_t> references_ = 0;
};
