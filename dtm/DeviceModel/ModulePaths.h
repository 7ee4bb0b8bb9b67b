#pragma once

#include "platform/text/Text.h"

/// The folder of the device manager's module, with a separator at its end.
Text GetModuleFolder();
/// Takes a relative path as one inside the module's folder.
Text MakeAbsolutePath(const Text& path);
