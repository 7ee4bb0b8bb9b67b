/*
 * Tests the service through which a user interface reaches the parameters: typed values, layouts
 * loaded from a file, and requests of two threads at once. The fixture supplies an online and an
 * offline store with the same parameters, and each request names one of them by its id. Refusals
 * come back as text keys and missing layouts as empty elements, so the tests compare answers, the
 * recorded log and the errors that were signalled.
 */
#include <filesystem>
#include <fstream>
#include <thread>

#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/ui/UIService.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/IDTMNotification.h"
#include "tests/dtm/DeviceModel/ui/UIDevice.h"

namespace {

using UIServiceTest = UIDevice;

TEST_F(UIServiceTest, AValueIsTakenOrRefusedWithAReason) {
  CPrimitiveParameter& parameter = Add(1, EUInt8, {.ranges = {{0, 100}}});
  EXPECT_EQ(ui.SetEngineeringValue(kOnlineParameters, 1, u"42"), u"");
  EXPECT_EQ(parameter.GetEngineeringValue(), u"42");
  // An edit goes to the store that was named; the offline twin keeps its 0.
  EXPECT_EQ(offline.FindPrimitiveParameter(1)->GetEngineeringValue(), u"0");
  EXPECT_EQ(ui.SetEngineeringValue(kOnlineParameters, 1, u"x"), u"##EDMERROR_INVALID_NUMBER_FORMAT");
  // A typing mistake is told to the user only, while an unknown parameter or store is logged as
  // well.
  EXPECT_TRUE(services.log.empty());

  EXPECT_EQ(ui.SetEngineeringValue(kOnlineParameters, 99, u"1"), u"##UISERVICE_NONEXISTENT_PARAM");
  EXPECT_EQ(ui.SetEngineeringValue(3, 1, u"1"), u"##UISERVICE_NONEXISTENT_VIEW");
  EXPECT_EQ(services.log, (std::vector<Text>{u"0 ##UISERVICE_NONEXISTENT_PARAM | ParameterID: 99",
                                             u"0 Error in SetEngineeringValue() | ##UISERVICE_NONEXISTENT_VIEW"}));
}

struct Notification : IDTMNotification {
  void SignalError(const Text& message) override { errors.push_back(message); }
  void SignalProgress(const Text&, std::uint16_t, bool) override {}
  void SignalPrint(std::int32_t, bool) override {}
  void SignalFunctionFinished(const Text&, bool) override {}
  std::vector<Text> errors;
};

TEST_F(UIServiceTest, LayoutsMayComeFromAFile) {
  const std::filesystem::path file = testing::TempDir() + "/layouts.xml";
  // The stream is a temporary, so the file is closed and complete before it is loaded.
  std::ofstream(file)
      << "<all><UILayoutDescription progId='Test.UICtrl' a='{one}'/><UILayoutDescription a='two'/></all>";
  Notification notification;
  ui.LoadLayoutFile(Text::FromUtf8(file.string()), notification);
  // Texts in braces are looked up on the way out: '{one}' arrives as "the one", while 'two' stays
  // as it is.
  EXPECT_EQ(ui.GetLayoutDescription(user, kProgId, kOnlineParameters),
            u"<UILayoutDescription progId=\"Test.UICtrl\" a=\"the one\"/>");
  // A control that no description names gets the one without a progId.
  EXPECT_EQ(ui.GetLayoutDescription(user, u"O'ther", kOnlineParameters), u"<UILayoutDescription a=\"two\"/>");
  EXPECT_EQ(ui.GetLayoutDescriptionEx(user, kProgId, kOnlineParameters, 1), u"<UILayoutDescription />");
  EXPECT_EQ(ui.GetViewDataForView(user, kProgId, kOnlineParameters, 1), u"<ViewData></ViewData>");
  EXPECT_TRUE(notification.errors.empty());

  std::filesystem::remove(file);
  // A failed load signals one error and also drops the layouts of the earlier load.
  ui.LoadLayoutFile(Text::FromUtf8(file.string()), notification);
  EXPECT_EQ(notification.errors.size(), 1u);
  EXPECT_EQ(ui.GetLayoutDescription(user, kProgId, kOnlineParameters), u"<UILayoutDescription />");
}

TEST_F(UIServiceTest, RequestsOfSeveralThreadsDoNotMix) {
  CMenuBuilder& menus = ui.GetMenuBuilder();
  menus.BeginMenu(kProgId);
  std::vector<CMenuElement> elements;
  // In both stores the value of all twenty parameters is the id of the store, so a value from the
  // wrong one spoils the count.
  for (ParameterId id = 1; id <= 20; ++id) {
    Add(id, EUInt8).GetValueWrapper().SetInt64(2);
    offline.FindPrimitiveParameter(id)->GetValueWrapper().SetInt64(1);
    elements.push_back({.id = id});
  }
  AddView(5, elements);

  const auto ask = [&](int storeId) {
    const Text value = Format(u" value=\"%d\"", storeId);
    for (int i = 0; i < 20; ++i) {
      // Both threads relabel the same view while the other may be reading the menus.
      menus.SetMenuItemLabel(5, Format(u"View %d", i));
      EXPECT_NE(ui.GetLayoutDescription(user, kProgId, storeId).find(u"<Entry"), Text::npos);
      const Text data = ui.GetViewDataForView(user, kProgId, storeId, 5);
      std::size_t count = 0;
      for (std::size_t at = 0; (at = data.find(value, at)) != Text::npos; ++at) ++count;
      EXPECT_EQ(count, elements.size());
      // Writes the value that the parameter already has, so the counts of later rounds still hold.
      ui.SetEngineeringValue(storeId, 1, CConversions::ToString(storeId));
      ui.BuildNavigationStatus(storeId, kProgId);
    }
  };
  // The thread uses locals of this test by reference, so it must be joined before they go.
  std::thread printing(ask, kOfflineParameters);
  ask(kOnlineParameters);
  printing.join();
}

}  // namespace
