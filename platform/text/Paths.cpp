#include "platform/text/Paths.h"

#include <algorithm>
#include <array>
#include <fstream>

std::filesystem::path NativePath(std::u16string_view path) {
  std::string native = Text(path).ToUtf8();
  std::replace(native.begin(), native.end(), '\\', '/');
  return native;
}

std::optional<std::string> ReadWholeFile(std::u16string_view path) {
  std::ifstream file(NativePath(path), std::ios::binary);
  std::string bytes;
  std::array<char, 65536> part;
  while (file.read(part.data(), part.size()) || file.gcount() > 0) bytes.append(part.data(), file.gcount());
  if (!file.is_open() || file.bad()) return {};
  return bytes;
}

bool IsAbsolutePath(std::u16string_view path) { return path.starts_with(u'/') || path.find(u":\\") != path.npos; }
