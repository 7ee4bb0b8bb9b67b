#include "platform/text/Paths.h"

#include <algorithm>

std::filesystem::path NativePath(std::u16string_view path) {
  std::string native = Text(path).ToUtf8();
  std::replace(native.begin(), native.end(), '\\', '/');
  return native;
}

bool IsAbsolutePath(std::u16string_view path) {
  return path.starts_with(u'/') || path.find(u":\\") != path.npos || path.find(u":/") != path.npos;
}
