#pragma once

#include <exception>
#include <vector>

#include "platform/com/Classes.h"

// What makes a shared library a module. One of its source files includes this header and names the classes:
//
//   const ModuleClass<CDTMCore> dtmCore(kDTMCoreClassId);

struct ModuleClassEntry {
  GUID classId;
  HRESULT (*create)(IUnknown* outer, IUnknown** object);
};
[[gnu::visibility("hidden")]] inline std::vector<ModuleClassEntry> moduleClasses;

/// Offers a class, while the module is loaded. When the class has a FinalConstruct, it is called once the new object is
/// counted, so that it may hand itself out; an object that fails there is released, and must not hold itself.
/// Only an AggregatableObject can be created as a part of an outer one.
template <typename T>
class ModuleClass {
 public:
  explicit ModuleClass(const GUID& classId) { moduleClasses.push_back({classId, &Create}); }

 private:
  static HRESULT Create(IUnknown* outer, IUnknown** result) {
    constexpr bool isAggregatable = requires(T & object) { object.Aggregate(*outer); };
    if (outer && !isAggregatable) return CLASS_E_NOAGGREGATION;
    ComPtr<T> object(new T);
    if constexpr (requires { object->FinalConstruct(); }) {
      const HRESULT constructed = object->FinalConstruct();
      if (Failed(constructed)) return constructed;
    }
    if constexpr (isAggregatable) {
      if (outer) {
        *result = object.Detach()->Aggregate(*outer);
        return S_OK;
      }
    }
    return object->QueryInterface(IUnknown::IID, reinterpret_cast<void**>(result));
  }
};

#define MODULE_EXPORT extern "C" [[gnu::visibility("default"), gnu::used]] inline HRESULT

MODULE_EXPORT DllCreateInstance(const GUID& classId, IUnknown* outer, IUnknown** object) {
  try {
    for (const ModuleClassEntry& entry : moduleClasses) {
      if (entry.classId == classId) return entry.create(outer, object);
    }
    return CLASS_E_CLASSNOTAVAILABLE;
  } catch (const ComError& e) {
    SetErrorInfo({{}, e.Source(), e.Description()});
    return e.Error();
  } catch (const std::exception& e) {
    SetErrorInfo({{}, {}, Text::FromUtf8(e.what())});
    return E_FAIL;
  } catch (...) {
    return E_FAIL;
  }
}

MODULE_EXPORT DllCanUnloadNow() { return moduleUses == 0 ? S_OK : S_FALSE; }

#undef MODULE_EXPORT
