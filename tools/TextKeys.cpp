// Prints the text keys that the language file must hold for the device's tables, one a line: the key, a tab, its use.

#include "dtm/DtmSpecific/TextKeys.h"

#include <iostream>

int main() {
  for (const TextKey& key : GetTextKeys()) std::cout << key.key << '\t' << key.use << '\n';
}
