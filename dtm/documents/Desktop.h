#pragma once

#include "platform/text/Text.h"

enum class OpenResult { Opened, FileNotFound, AccessDenied, NoProgram, Failed };

/// Opens a file with the program that the user's desktop has for it.
OpenResult OpenWithDesktop(const Text& path);

/// Shows the page of a help topic: the file "2030.html" in the folder. False when there is no such page or no way to
/// show it.
bool ShowHtmlHelp(const Text& helpFolder, std::uint32_t contextId);
