#include "dtm/DtmSpecific/TextKeys.h"

#include <unordered_set>

#include "dtm/DeviceModel/CommonServices.h"
#include "dtm/DeviceModel/ui/MenuBuilder.h"
#include "dtm/DtmSpecific/DeviceDictionary.h"
#include "dtm/DtmSpecific/DeviceTables.h"
#include "interfaces/ClassIds.h"
#include "platform/text/Format.h"

namespace {

/// The keys of an item and of those below.
template <class Add>
void AddMenuKeys(const CMenuItem& item, const Add& add) {
  const auto addBraced = [&add](const Text& text, const Text& use) {
    if (text.starts_with(u"{")) add(text.substr(1, text.size() - 2), use);
  };
  const Text label = item.GetLabel();
  if (item.kind == EMenuItemKind::Tab) add(label, u"label of a tab");
  addBraced(label, u"label of a menu entry");
  for (const CMenuElement& element : item.elements) addBraced(element.text, u"text in the view " + label);
  for (const auto& child : item.children) AddMenuKeys(*child, add);
}

}  // namespace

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
  CLookupService names;
  CMenuBuilder menus(names);
  CDeviceTables().AddMenus(menus);
  AddMenuKeys(menus.FindNavigationTree(kOnlineControlProgId)->root, add);
  return keys;
}
