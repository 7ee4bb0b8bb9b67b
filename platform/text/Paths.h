#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "platform/text/Text.h"

/// The file that a path of the system names. Paths carry either separator; every file is opened through this.
std::filesystem::path NativePath(std::u16string_view path);

/// All bytes of a file. Nothing when it cannot be read; errno tells why.
std::optional<std::string> ReadWholeFile(std::u16string_view path);

/// Whether a path stands on its own: "C:\..." or "/...".
bool IsAbsolutePath(std::u16string_view path);
