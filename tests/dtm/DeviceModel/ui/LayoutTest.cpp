/*
 * Compares the XML that the user interface service writes for views, tabs and method buttons with
 * exact expected text, so even the order of attributes counts. Tests put items and elements into
 * the menu builder, ask for the layout by program, store and view id, and cut out the part of
 * interest. The menu of a program must be begun before items are added, and items nest between
 * BeginMenuItem and EndMenuItem. Which control a parameter gets follows from its value type, its
 * options and the element that shows it.
 */
#include "dtm/DeviceModel/methods/Operations.h"
#include "dtm/DeviceModel/parameters/ImageParameter.h"
#include "dtm/foundation/FilePaths.h"
#include "tests/dtm/DeviceModel/ui/UIDevice.h"

namespace {

using enum EMenuElementKind;

class LayoutTest : public UIDevice {
 protected:
  LayoutTest() { ui.GetMenuBuilder().BeginMenu(kProgId); }

  /// What the view of these elements holds.
  Text Write(const std::vector<CMenuElement>& elements) {
    // Each call makes a new view, the first with id 101, as earlier ones stay in the menu. If the
    // view has no single column, Inside returns a text that starts with "no" and holds the XML, so
    // the comparison fails and shows it.
    AddView(++viewId_, elements);
    return Inside(GetView(viewId_), u"layoutManager=\"SingleColumnLayout\">", u"</GenericView>");
  }
  /// The area with the views, behind the empty one that every layout has.
  Text GetView(std::uint32_t id) {
    const Text layout = ui.GetLayoutDescriptionEx(user, kProgId, kOnlineParameters, id);
    return Inside(layout, u"<GenericView viewId=\"0\" layoutManager=\"SingleColumnLayout\"/>", u"</ApplicationArea>");
  }

  std::uint32_t viewId_ = 100;
};

TEST_F(LayoutTest, ParametersGetTheirControls) {
  const CParameterOptions measured{.handling = ParameterHandlingRead, .dynamic = true, .editFormat = u"%.1f"};
  const CParameterOptions writable{.possibleValues = kThreeValues};
  const CParameterOptions readOnly{.handling = ParameterHandlingRead, .possibleValues = kThreeValues};
  // The copies differ from writable in one field, so a case shows what that field does: enumOption
  // 2 gives option buttons and 3 a plain text, while bitEnumOption 1 and 2 give two kinds of
  // lights.
  auto options = writable;
  options.enumOption = 2;
  auto unlisted = writable;
  unlisted.enumOption = 3;
  auto light = writable;
  light.bitEnumOption = 1;
  auto captionedLight = writable;
  captionedLight.bitEnumOption = 2;
  const Text choices =
      u"<ChoiceCollection><Choice caption=\"the zero\" tag=\"0\"/><Choice caption=\"the one\" tag=\"1\"/>"
      u"<Choice caption=\"the two\" tag=\"2\"/></ChoiceCollection>";
  const Text lastBit = u"<BitEnumerator label=\"the two\" value=\"2\" tooltip=\"the hint\" status=\"ok\"/>";
  const Text bits =
      u"<BitEnumeratorList><BitEnumerator label=\"the zero\" value=\"0\" status=\"ok\"/>"
      u"<BitEnumerator label=\"the one\" value=\"1\" status=\"ok\"/>" +
      lastBit + u"</BitEnumeratorList>";

  // The linked view is written for the status text and the gauge but dropped for the combo box.
  // Gauge limits that are left out become id 0. A width of 0 yields no controlWidth, and autoSize
  // counts for the packed text but not for the time value. A Boolean and a FloatBar on an
  // enumeration get no control.
  const struct {
    EValueType type;
    CParameterOptions options;
    CMenuElement element;
    Text control;  ///< what follows the tag; "" is none at all
  } cases[] = {
      {EFloat, {}, {.hideLabel = true}, u"FdtNumericControl *"},
      {EFloat, measured, {}, u"FdtAnalogDisplayControl * editFormat=\"%.1f\""},
      {EInt8,
       {.dynamic = true},
       {.readOnly = true, .hideLabel = true},
       u"FdtAnalogDisplayControlNoLabel enabled=\"0\" *"},
      {EEnum16, writable, {.linkedViewId = 7}, u"FdtCustomComboBoxControl *"},
      {EEnum16, writable, {.readOnly = true}, u"FdtEnumTextControl enabled=\"0\" *"},
      {EEnum16, unlisted, {}, u"FdtEnumTextControl *"},
      {EEnum16, readOnly, {.linkedViewId = 7}, u"FdtStatusTextControl * linkedViewID=\"7\""},
      {EEnum16, readOnly, {.hideLabel = true, .linkedViewId = 7}, u"FdtStatusTextControlNoLabel * linkedViewID=\"7\""},
      {EEnum16,
       writable,
       {.linkedViewId = 7, .gauge = {.value = 20, .lo = 21, .hi = 22}},
       u"FdtLinearGaugeDisplay enabled=\"0\" * linkedViewID=\"7\" gaugeValueParamId=\"20\" loloParamId=\"0\" "
       u"loParamId=\"21\" hiParamId=\"22\" hihiParamId=\"0\""},
      {EEnum8,
       options,
       {.width = 50},
       u"FdtOptionControl * enabled=\"1\" horizontal=\"0\" itemsEachLine=\"4294967295\">" + choices},
      {EBitEnum8, writable, {}, u"FdtBitEnumeratedControl *>" + bits},
      {EBitEnum8, light, {}, u"FdtLEDControl *>" + bits},
      {EBitEnum8, captionedLight, {}, u"FdtLEDControl2 *>" + bits},
      {EBitEnum8,
       light,
       {.bitMask = 2},
       u"FdtBitControl * bitMask=\"2\"><BitEnumeratorList>" + lastBit + u"</BitEnumeratorList>"},
      {EPackedAscii, {}, {.autoSize = true}, u"FdtPackedAsciiControl autoSize=\"1\" stringLength=\"32\" *"},
      {EFFVisible, {}, {.width = 250}, u"FdtTextControl *><OverwriteSize controlWidth=\"250\"/>"},
      {EFFTimeValue,
       {},
       {.autoSize = true, .width = 0, .height = 9},
       u"FdtTextControl *><OverwriteSize controlHeight=\"9\"/>"},
      {ETime, {}, {.helpContextId = 37}, u"FdtTextControl helpContextID=\"37\" *"},
      {EBoolean, {}, {}, u""},
      {EFloat, {}, {.kind = FloatBar, .horizontalBar = false}, u"FdtFloatBarControl * horizontalBar=\"0\""},
      {EEnum8, {}, {.kind = FloatBar}, u""},
  };
  ParameterId id = 0x1122000;
  for (const auto& item : cases) {
    Add(++id, item.type, item.options, 32);
    CMenuElement element = item.element;
    element.id = id;
    Text expected;
    if (!item.control.empty()) {
      // A non-empty pattern needs a space behind the name and a star for the shared attribute. The
      // second case, with id 17965058, becomes the name, tag="17965058",
      // showInstanceDatasetIcon="0" and editFormat="%.1f". The tag alone passes through Format, so
      // the percent sign of the edit format survives.
      const std::size_t nameEnd = item.control.find(u" ");
      const Text name = item.control.substr(0, nameEnd);
      const std::size_t common = item.control.find(u"*");
      expected = u"<" + name + Format(u" tag=\"%u\"", id) + item.control.substr(nameEnd, common - nameEnd) +
                 u"showInstanceDatasetIcon=\"0\"" + item.control.substr(common + 1);
      expected += item.control.find(u">") == Text::npos ? u"/>" : u"</" + name + u">";
    }
    // The caption gives the view contents even where no control is expected, and shows that the
    // output goes on right behind the element.
    EXPECT_EQ(Write({element, {.kind = Caption}}), expected + u"<FdtCaptionControl label=\"\"/>");
  }
}

TEST_F(LayoutTest, OtherElementsAreWrittenAsTheyAre) {
  online.AddParameter(std::make_unique<CImageParameter>(5, u"PICTURE", online, u"picture"));
  GetLanguageSupport().SetText(u"picture", u"XML/a.png");
  // Braces in a caption are looked up, while the static text stays as it is. The element's own
  // picture path is written unchanged, but the key of image parameter 5 leads to a path below the
  // module folder. The hidden text, the unknown id 6 and the empty cell leave no trace.
  EXPECT_EQ(Write({{.kind = Caption, .text = u"{one}"},
                   {.kind = StaticText, .text = u"as it is", .width = 75},
                   {.kind = StaticText, .text = u"hidden", .visible = false},
                   {.kind = Image, .text = u"b.png"},
                   {.id = 5},
                   {.id = 6},
                   {.kind = EmptyCell},
                   {.kind = CustomDialog, .id = 0xCCCC2}}),
            u"<FdtCaptionControl label=\"the one\"/>"
            u"<FdtStaticTextControl staticText=\"as it is\"><OverwriteSize controlWidth=\"75\"/></FdtStaticTextControl>"
            u"<FdtImageControl tag=\"\" imagePath=\"b.png\"/><FdtImageControl tag=\"5\" imagePath=\"" +
                GetModuleFolder() + u"XML/a.png\"/><FdtCustomDialogControl tag=\"838850\"/>");
}

TEST_F(LayoutTest, ControlsStandInTwoColumns) {
  CMenuBuilder& menus = ui.GetMenuBuilder();
  menus.BeginMenuItem(EMenuItemKind::View, 1, u"NAME", u"{view}", true, 12);
  menus.SetVerticalDivider(false);
  for (const EMenuElementKind kind :
       {Caption, StaticText, ColumnBreak, Caption, NewRow, EmptyCell, Caption, ColumnBreak, NewRow, Caption}) {
    menus.AddElement({.kind = kind});
  }
  menus.EndMenuItem();
  Text places;
  const XmlDocument layout = XmlDocument::Parse(ui.GetLayoutDescriptionEx(user, kProgId, kOnlineParameters, 1));
  for (const XmlNode& place : layout.SelectNodes(u"//Location")) {
    places += place.GetAttribute(u"newRow") + place.GetAttribute(u"column") + u" ";
  }
  // Each pair is newRow, then column. The first caption has 10, the static text 00 and the caption
  // behind the column break 01. The next one has 00, because the empty cell has taken the start of
  // the new row without a Location of its own. The last one follows a NewRow and is back in column
  // 0 with 10.
  EXPECT_EQ(places, u"10 00 01 00 10 ");
  EXPECT_TRUE(
      GetView(1).starts_with(u"<GenericView viewId=\"1\" label=\"the view\" layoutManager=\"DoubleColumnLayout\" "
                             u"verticalDivider=\"0\" helpContextId=\"12\">"))
      << GetView(1);
}

TEST_F(LayoutTest, TabsAndViewsWithoutControls) {
  ui.SetDevicePicture(u"device.png");
  const Text picture = u"<FdtImageControl tag=\"\" imagePath=\"device.png\"/>";
  EXPECT_EQ(Write({}), picture);
  // A caption does not count as a control, so the device picture is added behind it, as it is to
  // an empty view.
  EXPECT_EQ(Write({{.kind = Caption}}), u"<FdtCaptionControl label=\"\"/>" + picture);

  CMenuBuilder& menus = ui.GetMenuBuilder();
  menus.BeginMenuItem(EMenuItemKind::Tab, 9, u"NAME", u"tab");  // not in a container
  menus.BeginMenuItem(EMenuItemKind::TabContainer, 2, u"NAME", u"{view}");
  menus.AddElement({.kind = Caption});
  // The hidden tab uses up the id 1000002 but is not written, so the visible ones are 1000001 and
  // 1000003. The container's own caption and view 4 do not appear in it either.
  for (const bool visible : {true, false, true}) {
    menus.BeginMenuItem(EMenuItemKind::Tab, CMenuBuilder::kNextId, {}, u"tab", visible);
    menus.AddElement({.kind = CustomDialog, .id = 3});
    menus.EndMenuItem();
  }
  menus.BeginMenuItem(EMenuItemKind::View, 4, u"NAME", u"{view}");
  menus.EndMenuItem();
  menus.EndMenuItem();
  const auto tab = [](int id) {
    return Format(
        u"<GenericView viewId=\"%d\" label=\"the tab\" layoutManager=\"SingleColumnLayout\">"
        u"<FdtCustomDialogControl tag=\"3\"/></GenericView>",
        id);
  };
  EXPECT_EQ(GetView(2), u"<TabbedContainer viewId=\"2\">" + tab(1000001) + tab(1000003) + u"</TabbedContainer>");
  // A tab can be asked for by its own id, and without a name it gets one made from that id.
  EXPECT_EQ(GetView(1000003), tab(1000003));
  EXPECT_EQ(services.GetNameLookup().GetNameForId(1000003), u"MenuItem1000003");
}

TEST_F(LayoutTest, AViewThatTheUserMayNotSeeIsEmpty) {
  const Text empty =
      u"<UILayoutDescription><NavigationArea/><ApplicationArea enableIconTooltip='1'>\t"
      u"<GenericView viewId='0' layoutManager='SingleColumnLayout'/></ApplicationArea></UILayoutDescription>";
  AddView(1, {}, kAdministratorBit);
  // The cases are a view for administrators, an id without a view and a program without a menu.
  // The first entry spells out std::pair to fix the element type, in which the program id is a
  // pointer, so names of different lengths fit.
  for (const auto& [progId, viewId] : {std::pair(kProgId, 1), {kProgId, 2}, {u"Other.UICtrl", 1}}) {
    EXPECT_EQ(ui.GetLayoutDescriptionEx(user, progId, kOnlineParameters, viewId), empty);
  }
  // The administrator flag opens the view even at observer level. An unknown store, in contrast,
  // throws instead of giving the empty view.
  user.LoadFromXML(u"<FDT xmlns='x-schema:FDTUserInformationSchema.xml' userLevel='observer' administrator='1'/>");
  EXPECT_NE(ui.GetLayoutDescriptionEx(user, kProgId, kOnlineParameters, 1), empty);
  EXPECT_THROW(ui.GetLayoutDescriptionEx(user, kProgId, 3, 1), std::invalid_argument);
}

// Does nothing when run and just hands out its options, which the test sets before it gives the
// object away.
struct Button : IDeviceMethod {
  void Execute(const Text&) override {}
  void Cancel() override {}
  void OnResponse(const Text&) override {}
  bool IsBusy() const override { return false; }
  CMethodOptions GetOptions() const override { return options; }
  CMethodOptions options;
};

TEST_F(LayoutTest, MethodsHaveButtons) {
  COperations methods(services);
  const auto add = [&](int id, const Text& name, const CMethodOptions& options) {
    auto method = std::make_unique<Button>();
    method->options = options;
    methods.AddMethod(id, std::move(method));
    services.GetNameLookup().Register(id, name);
  };
  add(7, u"RESET", {.label = u"one", .help = u"hint", .isButton = true});
  add(8, u"TEST", {.label = u"two", .isButton = true, .buttonText = u"two", .iconPath = u"icon"});
  add(9, u"SECRET", {});
  GetLanguageSupport().SetText(u"icon", u"/icon.png");

  // The fixture's service was made without methods, so this test needs its own one, whose menu has
  // to be begun again.
  CUIService service(parameters, services, &methods);
  CMenuBuilder& menus = service.GetMenuBuilder();
  menus.BeginMenu(kProgId);
  menus.BeginMenuItem(EMenuItemKind::View, 1, u"NAME", u"{view}");
  // RESET gets a plain button, TEST one with text and icon. SECRET lacks isButton and appears in
  // neither the layout nor the view data.
  for (const auto name : {u"RESET", u"TEST", u"SECRET"}) menus.AddElement({.kind = Method, .text = name});
  menus.EndMenuItem();
  // Inside cuts off the search text itself, so the expectation starts in the middle of a tag name.
  EXPECT_EQ(Inside(service.GetLayoutDescriptionEx(user, kProgId, kOnlineParameters, 1), u"<FdtB", u"</GenericView>"),
            u"uttonControl tag=\"RESET\" actionId=\"7\"/><FdtLabelButtonControl tag=\"TEST\" icon=\"/icon.png\" "
            u"buttonText=\"the two\" actionId=\"8\"/>");
  EXPECT_EQ(
      service.GetViewDataForView(user, kProgId, kOnlineParameters, 1),
      u"<ViewData><ControlData tag=\"RESET\" label=\"the one\" name=\"\" tooltip=\"the hint\" onlineMethod=\"1\"/>"
      u"<ControlData tag=\"TEST\" label=\"the two\" name=\"\" tooltip=\"\" onlineMethod=\"1\"/></ViewData>");
}

}  // namespace
