#include "dtm/foundation/FilePaths.h"

#include <dlfcn.h>

#include <cstdlib>

bool FileExists(std::u16string_view path) {
  std::error_code ignored;
  return std::filesystem::exists(NativePath(path), ignored);
}

bool CreateDirectoryPath(std::u16string_view path) {
  std::error_code ignored;
  return std::filesystem::create_directories(NativePath(path), ignored);
}

Text GetAppDataFolder() {
  if (const char* folder = std::getenv("XDG_DATA_HOME"); folder && *folder) return Text::FromUtf8(folder);
  const char* home = std::getenv("HOME");
  return home ? Text::FromUtf8(home) + u"/.local/share" : Text();
}

Text CombineFilePath(const Text& folder, std::u16string_view file) {
  if (folder.empty()) return Text(u".\\") + file;
  const char16_t last = folder[folder.size() - 1];
  return (last == u'\\' || last == u'/' ? folder : folder + u"\\") + file;
}

Text CombineSlashPath(const Text& first, std::u16string_view second) {
  return (first.ends_with(u"/") ? first : first + u"/") + second;
}

Text GetModuleFolder() {
  static constexpr char kInModule = 0;
  Dl_info module{};
  std::error_code ignored;
  if (dladdr(&kInModule, &module) == 0 || !module.dli_fname) return {};
  const auto file = std::filesystem::absolute(module.dli_fname, ignored);
  return Text::FromUtf8(file.parent_path().string()) + u"/";
}

Text MakeAbsolutePath(const Text& path) {
  return IsAbsolutePath(path) ? path : CombineFilePath(GetModuleFolder(), path);
}
