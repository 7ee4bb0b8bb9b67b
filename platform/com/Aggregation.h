#pragma once

#include "platform/com/Object.h"

/// A ComObject that its creator may make a part of an outer object. Its interfaces are those of that object then: they
/// count its references and lead to its other interfaces.
template <typename... Interfaces>
class AggregatableObject : public ComObject<Interfaces...> {
  using Own = ComObject<Interfaces...>;

 public:
  HRESULT QueryInterface(const GUID& iid, void** object) final {
    return outer_ ? outer_->QueryInterface(iid, object) : QueryOwnInterface(iid, object);
  }
  std::uint32_t AddRef() final { return outer_ ? outer_->AddRef() : Own::AddRef(); }
  std::uint32_t Release() final { return outer_ ? outer_->Release() : Own::Release(); }

  /// For the creator, before another thread knows the object. Its reference becomes the result, through which the
  /// outer object owns this one and finds its interfaces. References that the object holds of itself keep the outer
  /// one from now on.
  IUnknown* Aggregate(IUnknown& outer) {
    Own::AddRef();
    for (std::uint32_t references = Own::Release(); references > 1; references = Own::Release()) outer.AddRef();
    outer_ = &outer;
    return &inner_;
  }

 protected:
  virtual HRESULT QueryOwnInterface(const GUID& iid, void** object) { return Own::QueryInterface(iid, object); }

 private:
  struct Inner final : IUnknown {
    explicit Inner(AggregatableObject& owner) : owner(owner) {}
    HRESULT QueryInterface(const GUID& iid, void** object) override {
      if (!object || iid != IUnknown::IID) return owner.QueryOwnInterface(iid, object);
      *object = this;
      AddRef();
      return S_OK;
    }
    std::uint32_t AddRef() override { return owner.Own::AddRef(); }
    std::uint32_t Release() override { return owner.Own::Release(); }

    AggregatableObject& owner;
  };

  IUnknown* outer_ = nullptr;  ///< owns this object, so it is not counted
  Inner inner_{*this};
};
