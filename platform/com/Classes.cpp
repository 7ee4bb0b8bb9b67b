/*
 * Looks classes up in a list read from the registration files, loads the shared library that
 * implements a class and has it create the object. A ProgID is first turned into a class id; that
 * leads to the module file, which is taken from the map of loaded modules or opened, and then to
 * the module's exported function. The map is shared by all threads under ModuleLock, while the
 * list does not change once it is built and is read without a lock. A module leaves the map only
 * through FreeUnusedModules.
 */
#include "platform/com/Classes.h"

#include <dlfcn.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <memory>
#include <sstream>

namespace {

std::vector<RegisteredClass> ReadRegistrations() {
  Dl_info self{};
  // Asks the loader which library contains this very function, so the folder does not depend on
  // the program's location or the working directory.
  dladdr(reinterpret_cast<const void*>(&ReadRegistrations), &self);
  const std::filesystem::path folder = std::filesystem::absolute(self.dli_fname).parent_path();
  std::vector<RegisteredClass> classes;
  std::error_code unreadable;
  // With the error code, a folder that cannot be opened gives an empty loop instead of an
  // exception, and lookups then find no class.
  for (const auto& file : std::filesystem::directory_iterator(folder, unreadable)) {
    if (file.path().extension() != ".classes") continue;
    std::ifstream lines(file.path());
    for (std::string line; std::getline(lines, line);) {
      std::istringstream words(line);
      std::string progId, classId, module, version, product;
      words >> progId >> classId >> module >> version >> std::ws;
      std::getline(words, product);
      const GUID id = GUID::Parse(Text::FromUtf8(classId));
      // Passes over blank lines and any whose second word is not an id. In an "implements" line
      // the third word, read into module, is the category id.
      if (id == GUID{}) continue;
      if (progId == "implements") {
        const GUID category = GUID::Parse(Text::FromUtf8(module));
        // A class with several ProgIDs has several entries, and each one read so far gets the
        // category.
        for (RegisteredClass& known : classes) {
          if (known.classId == id) known.categories.push_back(category);
        }
        continue;
      }
      classes.push_back(
          {Text::FromUtf8(progId), id, folder / module, Text::FromUtf8(version), Text::FromUtf8(product)});
    }
  }
  return classes;
}

class Module {
 public:
  // RTLD_NOW makes an unresolved function fail here instead of in a later call; RTLD_LOCAL keeps
  // the equally named exports of the modules apart.
  explicit Module(const std::filesystem::path& file) : library_(dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL)) {
    if (library_) {
      createInstance_ = reinterpret_cast<decltype(createInstance_)>(dlsym(library_, "DllCreateInstance"));
      canUnloadNow_ = reinterpret_cast<decltype(canUnloadNow_)>(dlsym(library_, "DllCanUnloadNow"));
    }
    if (createInstance_ && canUnloadNow_) return;
    // The message is fetched before dlclose, which may replace it. The library is closed by hand
    // because a constructor that throws gets no destructor call.
    const char* reason = dlerror();
    if (library_) dlclose(library_);
    throw ComError(CO_E_DLLNOTFOUND, {{}, {}, Text::FromUtf8(reason ? reason : file.string())});
  }
  Module(const Module&) = delete;
  Module& operator=(const Module&) = delete;
  ~Module() { dlclose(library_); }

  HRESULT CreateInstance(const GUID& classId, IUnknown* outer, IUnknown** object) const {
    return createInstance_(classId, outer, object);
  }
  bool CanUnload() const { return canUnloadNow_() == S_OK; }

 private:
  void* library_;
  HRESULT (*createInstance_)(const GUID& classId, IUnknown* outer, IUnknown** object) = nullptr;
  HRESULT (*canUnloadNow_)() = nullptr;
};

/// Guarded by ModuleLock. Modules stay loaded when the program ends.
std::map<std::filesystem::path, std::shared_ptr<const Module>>& Modules() {
  static auto& modules = *new std::map<std::filesystem::path, std::shared_ptr<const Module>>;
  return modules;
}

std::shared_ptr<const Module> LoadModule(const std::filesystem::path& file) {
  const std::lock_guard lock(ModuleLock());
  const auto loaded = Modules().find(file);
  if (loaded != Modules().end()) return loaded->second;
  // When loading throws, nothing is inserted, so the next request tries again.
  return Modules().emplace(file, std::make_shared<const Module>(file)).first->second;
}

}  // namespace

std::recursive_mutex& ModuleLock() {
  // Recursive, because dlopen runs a module's static constructors while LoadModule holds the lock,
  // and they may take it again on this thread. It is never destroyed, so static destructors can
  // still use it.
  static auto& lock = *new std::recursive_mutex;
  return lock;
}

const std::vector<RegisteredClass>& RegisteredClasses() {
  static const auto& classes = *new std::vector<RegisteredClass>(ReadRegistrations());
  return classes;
}

Text ProgIdFromClassId(const GUID& classId) {
  const auto found = std::ranges::find(RegisteredClasses(), classId, &RegisteredClass::classId);
  return found == RegisteredClasses().end() ? Text() : found->progId;
}

ComPtr<IUnknown> CreateInstance(const GUID& classId, IUnknown* outer) {
  const auto found = std::ranges::find(RegisteredClasses(), classId, &RegisteredClass::classId);
  if (found == RegisteredClasses().end()) throw ComError(REGDB_E_CLASSNOTREG);
  const auto module = LoadModule(found->module);  // kept, so that it is not unloaded meanwhile
  // Declared after module, so on a failure it is released while the module's code is still loaded.
  ComPtr<IUnknown> object;
  CheckResult(module->CreateInstance(classId, outer, reinterpret_cast<IUnknown**>(object.Receive())));
  return object;
}

ComPtr<IUnknown> CreateInstance(const Text& progId) {
  const auto found = std::ranges::find(RegisteredClasses(), progId, &RegisteredClass::progId);
  if (found == RegisteredClasses().end()) throw ComError(CO_E_CLASSSTRING);
  return CreateInstance(found->classId);
}

void FreeUnusedModules() {
  const std::lock_guard lock(ModuleLock());
  // A count of 1 means that only the map holds the module; a CreateInstance under way holds a
  // second reference. Erasing the entry then destroys the Module, which closes the library.
  std::erase_if(Modules(),
                [](const auto& entry) { return entry.second.use_count() == 1 && entry.second->CanUnload(); });
}
