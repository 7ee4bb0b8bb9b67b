#pragma once

#include <vector>

#include "platform/text/Text.h"

struct TextKey {
  Text key;
  Text use;  ///< the first one, such as "value 3 of TB_SEG_1__VUR_MODE"
};

/// Every key that the device's tables look up in the language file, once and in the order of the tables.
std::vector<TextKey> GetTextKeys();
