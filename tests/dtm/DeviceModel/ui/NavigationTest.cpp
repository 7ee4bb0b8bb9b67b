/*
 * Checks the navigation menu that the user interface service builds and the states it reports for
 * the entries. The fixture supplies four parameters and an open edit. Tests add entries to the
 * menu builder, change, spoil or invalidate values, and read the states from the menu itself or
 * from the separate status documents. What an entry shows depends on the user, on the values in
 * its view and on the entries below it.
 */
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "tests/dtm/DeviceModel/ui/UIDevice.h"

namespace {

class NavigationTest : public UIDevice {
 protected:
  NavigationTest() {
    for (ParameterId id = 1; id <= 4; ++id) {
      Add(id, EUInt8, {.handling = ParameterHandlingBoth, .ranges = {{0, 100}}}).GetValueWrapper().SetInt64(id);
    }
    // The values 1 to 4 are stored before the edit begins, so they count as unmodified, and later
    // writes stay pending until they are applied.
    online.BeginEdit();
    ui.GetMenuBuilder().BeginMenu(kProgId, true);
  }

  Text GetMenu() {
    const Text layout = ui.GetLayoutDescription(user, kProgId, kOnlineParameters);
    return Inside(layout, u"<NavigationArea hide=\"1\">", u"</NavigationArea>");
  }
  // 200 lies outside the range 0 to 100. Applying it at once leaves the value wrong but not
  // modified, which keeps the two states apart.
  void SetWrong(ParameterId id) {
    online.FindPrimitiveParameter(id)->GetValueWrapper().SetInt64(200);
    online.FindPrimitiveParameter(id)->GetValueWrapper().ApplyEditValue();
  }
};

TEST_F(NavigationTest, TheMenuHoldsWhatTheUserSees) {
  CMenuBuilder& menus = ui.GetMenuBuilder();
  menus.BeginMenuItem(EMenuItemKind::TabContainer, 1, u"NAME", u"{view}");
  menus.BeginMenuItem(EMenuItemKind::Tab, 2, u"NAME", u"tab");
  menus.EndMenuItem();
  menus.BeginMenuItem(EMenuItemKind::View, 3, u"NAME", u"{one}");
  menus.AddFlagsToCurrentItem(kObserverBit | kOperatorBit);
  menus.EndMenuItem();
  menus.BeginMenuItem(EMenuItemKind::View, 4, u"NAME", u"{two}", false);
  menus.EndMenuItem();
  menus.EndMenuItem();
  AddView(5, {}, kMaintenanceBit);
  AddView(0, {});  // leads to the empty view
  const auto entry = [](int id, const Text& label, const Text& tag) {
    return Format(u"<Entry label=\"the %s\" assignedApplicationViewId=\"%d\"%s dataStatus=\"0\" semanticError=\"\"",
                  label, id, tag);
  };
  const Text root = u" tag=\"RootItem\"";
  // The tab, the hidden view 4, view 5 for maintenance and the entry with id 0 are left out. After
  // the change of user, view 3 goes and view 5 comes.
  EXPECT_EQ(GetMenu(), entry(1, u"view", root) + u">" + entry(3, u"one", {}) + u"/></Entry>");

  user.LoadFromXML(u"<FDT xmlns='x-schema:FDTUserInformationSchema.xml' userLevel='maintenance'/>");
  EXPECT_EQ(GetMenu(), entry(1, u"view", root) + u"/>" + entry(5, u"view", root) + u"/>");
  EXPECT_EQ(
      ui.GetLayoutDescription(user, u"Other.UICtrl", kOnlineParameters),
      u"<UILayoutDescription><NavigationArea/><ApplicationArea enableIconTooltip=\"1\">"
      u"<GenericView viewId=\"0\" layoutManager=\"SingleColumnLayout\"/></ApplicationArea></UILayoutDescription>");
}

TEST_F(NavigationTest, AnEntryIsRenamedInEveryMenu) {
  AddView(1, {});
  ui.GetMenuBuilder().BeginMenu(u"Other.UICtrl");
  AddView(1, {});
  // The other program's menu is the current one here, yet the entry with id 1 changes in both.
  ui.GetMenuBuilder().SetMenuItemLabel(1, u"Segment 1 - TAG");
  ui.GetMenuBuilder().SetHelpContextId(1, 30);
  for (const auto progId : {kProgId, u"Other.UICtrl"}) {
    const Text menu = ui.GetLayoutDescription(user, progId, kOfflineParameters);
    EXPECT_EQ(Inside(menu, u"<Entry label=\"", u"\""), u"Segment 1 - TAG");
    const Text view = ui.GetLayoutDescriptionEx(user, progId, kOfflineParameters, 1);
    EXPECT_EQ(Inside(view, u"helpContextId=\"", u"\""), u"30");
    EXPECT_EQ(Inside(view, u"viewId=\"1\" label=\"", u"\""), u"Segment 1 - TAG");
  }
}

TEST_F(NavigationTest, ViewsTellTheStateOfTheirValues) {
  const auto view = [](ParameterId first, ParameterId second) {
    return std::vector<CMenuElement>{{.id = first}, {.id = second}, {.id = 99}};
  };
  AddView(1, view(1, 1));
  AddView(2, view(1, 2));
  AddView(3, view(1, 3));
  AddView(4, view(2, 3));
  AddView(5, view(4, 3));
  AddView(6, {{.id = 4, .visible = false}});
  online.FindPrimitiveParameter(2)->GetValueWrapper().SetInt64(9);
  SetWrong(3);
  online.FindPrimitiveParameter(4)->SetValueValid(false);
  Text states;
  for (const XmlNode& entry : XmlDocument::Parse(u"<all>" + GetMenu() + u"</all>").SelectNodes(u"//Entry")) {
    states += entry.GetAttribute(u"dataStatus") + (entry.GetAttribute(u"semanticError").empty() ? u" " : u"! ");
  }
  // View 1 holds unchanged values. The pending 9 in parameter 2 gives view 2 a 3, the applied 200
  // in parameter 3 gives view 3 a 4 with an error text, and both together make 7. The invalid
  // parameter 4 gives view 5 a 5 without an error text, although parameter 3 is wrong there too.
  // View 6 hides its element and stays 0, and the unknown id 99 has no influence.
  EXPECT_EQ(states, u"0 3 4! 7! 5 0 ");
}

TEST_F(NavigationTest, AStateRisesToTheEntriesAbove) {
  EXPECT_EQ(ui.BuildNavigationStatus(kOnlineParameters, u"Other.UICtrl"),
            u"<UILayoutDescription><NavigationArea/></UILayoutDescription>");
  CMenuBuilder& menus = ui.GetMenuBuilder();
  menus.BeginMenuItem(EMenuItemKind::TabContainer, 10, u"NAME", u"{view}");
  for (const ParameterId id : {1, 2}) {
    menus.BeginMenuItem(EMenuItemKind::Tab, 10 + id, u"NAME", u"tab");
    menus.AddElement({.id = id});
    menus.EndMenuItem();
  }
  menus.EndMenuItem();
  online.FindPrimitiveParameter(2)->GetValueWrapper().SetInt64(9);
  EXPECT_EQ(Inside(GetMenu(), u"dataStatus=\"", u"\""), u"3");
  // The tabs are listed before their container, which takes over the 3 of tab 12.
  const Text expected =
      u"<UILayoutDescription><NavigationArea><ApplicationView viewID=\"11\" state=\"0\" semanticError=\"\"/>"
      u"<ApplicationView viewID=\"12\" state=\"3\" semanticError=\"\"/>"
      u"<ApplicationView viewID=\"10\" state=\"3\" semanticError=\"\"/></NavigationArea></UILayoutDescription>";
  EXPECT_EQ(ui.BuildNavigationStatus(kOnlineParameters, kProgId), expected);
}

TEST_F(NavigationTest, BoundEntriesShowTheLargestValue) {
  CMenuBuilder& menus = ui.GetMenuBuilder();
  for (const std::uint32_t id : {1, 2, 3, 4}) AddView(id, {});
  // Entry 2 shows 4, the largest of the values 1, 4 and 3. Entry 3 is left out because parameter
  // 99 does not exist, and entry 4 because nothing is bound to it.
  menus.BindUiIdToParameters(1, {1});
  menus.BindUiIdToParameters(2, {1, 4, 3});
  menus.BindUiIdToParameters(3, {1, 99});
  const Text none = u"<UILayoutDescription><NavigationArea/></UILayoutDescription>";
  EXPECT_EQ(ui.BuildBoundStatus(kOnlineParameters, kProgId), none);  // nobody has asked for the menu yet
  // Called for its effect alone: the bound states are reported only once the menu has been
  // requested.
  GetMenu();
  EXPECT_EQ(Inside(ui.BuildBoundStatus(kOnlineParameters, kProgId), u"<NavigationArea>", u"</NavigationArea>"),
            u"<ApplicationView viewID=\"1\" state=\"1\" semanticError=\"\"/>"
            u"<ApplicationView viewID=\"2\" state=\"4\" semanticError=\"\"/>");
}

}  // namespace
