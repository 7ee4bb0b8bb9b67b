/*
 * Finds the module's folder through an address inside the module and completes relative paths with
 * it.
 */
#include "dtm/DeviceModel/ModulePaths.h"

#include "dtm/foundation/FilePaths.h"

Text GetModuleFolder() {
  static constexpr char kAddressInModule = 0;
  return GetModulePath(&kAddressInModule);
}

Text MakeAbsolutePath(const Text& path) {
  // "C:\a.xml" and "/a.xml" stay as they are; "a.xml" is put into the module's folder.
  const bool absolute = path.find(u":\\") != Text::npos || path.starts_with(u"/");
  return absolute ? path : CombineFilePath(GetModuleFolder(), path);
}
