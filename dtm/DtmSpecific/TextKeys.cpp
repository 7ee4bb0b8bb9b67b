#include "dtm/DtmSpecific/TextKeys.h"

#include <unordered_set>

#include "dtm/DtmSpecific/DeviceDictionary.h"
#include "platform/text/Format.h"

std::vector<TextKey> GetTextKeys() {
  std::vector<TextKey> keys;
  std::unordered_set<Text> known;
  const auto add = [&](const Text& key, const Text& use) {
    if (!key.empty() && known.insert(key).second) keys.push_back({key, use});
  };
  for (const DeviceBlock& block : GetDeviceBlocks()) {
    for (const DeviceObject& object : block.objects) {
      for (const DeviceParameter& parameter : object.parameters) {
        const CParameterOptions& options = *parameter.options;
        add(options.label, u"label of " + parameter.name);
        add(options.help, u"help of " + parameter.name);
        add(options.unit, u"unit of " + parameter.name);
        for (const CPossibleEnumValue& value : options.possibleValues) {
          add(value.descriptionKey, Format(u"value %u of %s", value.value, parameter.name));
          add(value.helpKey, Format(u"help for value %u of %s", value.value, parameter.name));
        }
      }
    }
  }
  return keys;
}
