#pragma once

#include <cstdint>

#include "platform/text/Text.h"

/// The English text of an error code from 512 to 585, for which the language file may have a better one;
/// "_not_found_" for any other code.
Text GetDefaultErrorText(std::uint16_t code);
