#pragma once

#include "platform/text/Paths.h"

bool FileExists(std::u16string_view path);
/// Makes the folder and those above it. False when nothing was made: it is there already, or cannot be made.
bool CreateDirectoryPath(std::u16string_view path);
/// Where applications keep data of the user; empty when that is not known.
Text GetAppDataFolder();
/// Puts a separator between the two unless the folder ends with one; an empty folder counts as ".\".
Text CombineFilePath(const Text& folder, std::u16string_view file);
Text CombineSlashPath(const Text& first, std::u16string_view second);
/// The folder of the module that this code is linked into, with a separator at its end. Data files lie there.
Text GetModuleFolder();
/// Takes a relative path as one inside that folder.
Text MakeAbsolutePath(const Text& path);
