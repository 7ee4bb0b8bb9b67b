#pragma once

#include <filesystem>
#include <mutex>
#include <vector>

#include "platform/com/Object.h"

/// A class as the registration file of its module names it.
struct RegisteredClass {
  Text progId;
  GUID classId;
  std::filesystem::path module;
  Text version;  ///< of the module
  Text product;
  std::vector<GUID> categories = {};  ///< the component categories that it implements
};

/// All classes that can be created. They are read once from the "*.classes" files that lie beside this library, one
/// class a line: ProgID, class id, the module's file name, its version, and the product's name up to the line's end.
/// A class may have several ProgIDs; the first is the one that it is known by. A hosting program that is listed as the
/// module of a class can be told by its product and version. A line of the word "implements", a class id and a category
/// id puts the class of the lines above into that category.
const std::vector<RegisteredClass>& RegisteredClasses();

/// The ProgID that a class is registered with; empty when there is none.
Text ProgIdFromClassId(const GUID& classId);

constexpr HRESULT CLASS_E_NOAGGREGATION = static_cast<HRESULT>(0x80040110);

/// Creates an object, which belongs to the calling thread, loading its module at need. As a part of an outer object,
/// the result is for that one alone.
/// Raises REGDB_E_CLASSNOTREG, CO_E_CLASSSTRING for an unknown ProgID, CO_E_DLLNOTFOUND, CLASS_E_NOAGGREGATION, or what
/// the class fails with.
ComPtr<IUnknown> CreateInstance(const GUID& classId, IUnknown* outer = nullptr);
ComPtr<IUnknown> CreateInstance(const Text& progId);

/// Unloads the modules of which no object is left. For the hosting program, when no thread is busy with their code.
void FreeUnusedModules();

/// Held while modules come and go.
std::recursive_mutex& ModuleLock();
