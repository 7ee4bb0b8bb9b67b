#pragma once

#include <gtest/gtest.h>

#include <ctime>

#include "dtm/DeviceModel/parameters/ParameterFactory.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/DeviceModel/ui/UIService.h"
#include "dtm/documents/UserInfo.h"
#include "dtm/foundation/LanguageSupport.h"
#include "tests/dtm/DeviceModel/Recorders.h"

/// A device without parameters and menus, as its user interfaces see it. The text of a key "X" is "the X".
class UIDevice : public testing::Test {
 protected:
  static constexpr char16_t kProgId[] = u"Test.UICtrl";

  UIDevice() {
    for (const auto key : {u"label", u"help", u"unit", u"zero", u"one", u"two", u"hint", u"view", u"tab"}) {
      GetLanguageSupport().SetText(key, Text(u"the ") + key);
    }
    parameters.AddVirtualMemory(online, kOnlineParameters);
    parameters.AddVirtualMemory(offline, kOfflineParameters);
    parameters.SelectVirtualMemory(kOnlineParameters);
  }
  ~UIDevice() override { GetLanguageSupport().Clear(); }

  /// Adds a parameter to both stores and returns the one of the device's values, as if it had just been read.
  CPrimitiveParameter& Add(ParameterId id, EValueType type, const CParameterOptions& options = {},
                           std::uint32_t length = 0) {
    const auto record = std::make_shared<CParameterOptions>(options);
    if (record->label.empty()) record->label = u"label";
    CParameterFactory(offline, nullptr).Create(id, u"NAME", type, length, record);
    CPrimitiveParameter& parameter = *CParameterFactory(online, nullptr).Create(id, u"NAME", type, length, record);
    parameter.SetTimeStamp(std::time(nullptr));
    return parameter;
  }

  /// Adds a top-level entry with a view.
  void AddView(std::uint32_t id, const std::vector<CMenuElement>& elements, std::uint32_t userBits = 0) {
    CMenuBuilder& menus = ui.GetMenuBuilder();
    menus.BeginMenuItem(EMenuItemKind::View, id, u"NAME", u"{view}");
    menus.AddFlagsToCurrentItem(userBits);
    for (const CMenuElement& element : elements) menus.AddElement(element);
    menus.EndMenuItem();
  }

  RecordingServices services;
  CParameters parameters;
  CVirtualMemory online{&services, u"OnlineParameters", true};
  CVirtualMemory offline{&services, u"OfflineParameters", false};
  CUserInfo user;
  CUIService ui{parameters, services, nullptr};
};

/// The possible values or bits 0, 1 and 2; the last one has a help text.
inline const std::vector<CPossibleEnumValue> kThreeValues = {
    {0, u"zero", {}}, {1, u"one", {}}, {2, u"two", u"hint", 7}};

/// What stands between two tags, for a look at a part of a document.
inline Text Inside(const Text& xml, std::u16string_view from, std::u16string_view to) {
  const std::size_t start = xml.find(from);
  const std::size_t end = start == Text::npos ? Text::npos : xml.find(to, start + from.size());
  return end == Text::npos ? u"no " + Text(from) + u" in " + xml
                           : xml.substr(start + from.size(), end - start - from.size());
}
