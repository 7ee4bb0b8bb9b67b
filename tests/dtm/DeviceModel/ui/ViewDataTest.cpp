/*
 * Checks the XML that tells a user interface how to show parameters, from a single description up
 * to the data of a list of controls or a whole view. Parameters are added to the fixture's stores,
 * brought into some state, and then described; the answer is compared as a whole or by single
 * attributes. The second half follows the methods that run before and after an edit, with an
 * operations object that records which ones were called. Unknown ids, views and stores are asked
 * for as well, since they have to end in an empty answer or in no call.
 */
#include "dtm/DeviceModel/parameters/CollectionParameter.h"
#include "dtm/DeviceModel/parameters/EnumParameter.h"
#include "dtm/DeviceModel/parameters/IOperations.h"
#include "dtm/DeviceModel/parameters/ImageParameter.h"
#include "tests/dtm/DeviceModel/ui/UIDevice.h"

namespace {

// Besides the text, a description yields its kind, which lands in a member here. A test therefore
// has to describe a parameter first and look at the kind afterwards.
class ViewDataTest : public UIDevice {
 protected:
  Text Describe(ParameterId id, int storeId = kOnlineParameters) {
    return ui.GetParameterDescription(storeId, id, kind);
  }
  /// One attribute of the description; "-" when it has none.
  Text Get(ParameterId id, std::u16string_view name, int storeId = kOnlineParameters) {
    // The "-" keeps a missing attribute apart from an empty one, which comes back as an empty
    // text.
    const XmlDocument document = XmlDocument::Parse(Describe(id, storeId));
    const XmlNode attribute = document.SelectSingleNode(u"/ControlData/@" + Text(name));
    return attribute ? attribute.Value() : u"-";
  }

  ParameterDescriptionKind kind = kNoDescription;
};

TEST_F(ViewDataTest, EveryKindOfValueHasItsOwnDescription) {
  // Shared by both enumerations, whose descriptions list the same three choices in different
  // elements.
  const CParameterOptions values{.possibleValues = kThreeValues};
  const struct {
    EValueType type;
    CParameterOptions options;
    Text value;
    ParameterDescriptionKind kind;
    Text description;  ///< what follows the value type
  } cases[] = {
      {EFloat,
       {.ranges = {{0, 10}}, .displayFormat = u"%5.1f"},
       u"1.5",
       kNumericDescription,
       u" min=\"  0.0\" max=\" 10.0\" editFormat=\"%5.1f\"/>"},
      {EInt16, {}, u"-7", kNumericDescription, u" min=\"-32768\" max=\"32767\" editFormat=\"%d\"/>"},
      {EUInt8,
       {.displayFormat = u"%u", .editFormat = u"%3u"},
       u"7",
       kNumericDescription,
       u" min=\"0\" max=\"255\" editFormat=\"%3u\"/>"},
      {EAscii, {}, u"text", kStringDescription, u" stringLength=\"4\"/>"},
      {EFFVisible, {}, u"text", kStringDescription, u" stringLength=\"4\"/>"},
      {EOctetString, {}, u"0A0B0C0D", kStringDescription, u" stringLength=\"8\"/>"},
      {EEnum16, values, u"2", kEnumDescription,
       u" selectedIndex=\"2\"><ChoiceCollection><Choice caption=\"the zero\" tag=\"0\"/>"
       u"<Choice caption=\"the one\" tag=\"1\"/><Choice caption=\"the two\" "
       u"tag=\"2\"/></ChoiceCollection></ControlData>"},
      {EBitEnum8, values, u"3", kBitEnumDescription,
       u"><BitEnumeratorList><BitEnumerator label=\"the zero\" value=\"0\" tooltip=\"\" status=\"ok\"/>"
       u"<BitEnumerator label=\"the one\" value=\"1\" tooltip=\"\" status=\"ok\"/>"
       u"<BitEnumerator label=\"the two\" value=\"2\" tooltip=\"the hint\" status=\"failure\"/>"
       u"</BitEnumeratorList></ControlData>"},
      {ETime, {}, u"2024-03-05 00:00:00.0", kTimeDescription, u"/>"},
      {EFFDuration, {}, u"5-1", kTimeDescription, u"/>"},
      {EBoolean, {}, u"1", kPlainDescription, u"/>"},
  };
  ParameterId id = 0;
  for (const auto& item : cases) {
    // The last argument sizes the strings: 4 characters give stringLength 4, while 4 bytes of an
    // octet string give 8, as each byte is shown as two hex digits.
    CPrimitiveParameter& parameter = Add(++id, item.type, item.options, 4);
    Text message;
    parameter.SetFromEngineeringValue(item.value, message);
    // Value and unit are taken from the parameter itself, so what a case really pins down is the
    // value type and what follows it.
    const Text expected = Format(
        u"<ControlData tag=\"%u\" name=\"NAME\" label=\"the label\" value=\"%s\" unit=\"%s\" dynamic=\"0\" "
        u"available=\"1\" enabled=\"1\" modified=\"0\" parameterID=\"%u\" handling=\"ParameterHandlingBoth\" "
        u"visible=\"1\" valueType=\"%s\"%s",
        id, parameter.GetEngineeringValue(), parameter.GetUnitText(), id, GetValueTypeName(item.type),
        item.description);
    EXPECT_EQ(Describe(id), expected) << message;
    EXPECT_EQ(kind, item.kind);
  }
}

TEST_F(ViewDataTest, ValueArraysListTheirElements) {
  Add(1, EUInt16);
  // The bytes of an element are listed in the order in which they are stored: 0xFF, 2 becomes
  // "FF02", not a number. Element 0 is never set and shows zeros without a description.
  CParameterFactory(online, nullptr)
      .CreateValueArray(2, u"ARRAY", 1, 2)
      .SetElement(1, std::vector<std::uint8_t>{0xFF, 2}, u"second");
  const Text description = Describe(2);
  EXPECT_EQ(
      Inside(description, u"<FFValueArray", u"</FFValueArray>"),
      u" elementType=\"EPrimitive\" valueType=\"EUInt16\"><ArrayElement index=\"0\" value=\"0000\" description=\"\"/>"
      u"<ArrayElement index=\"1\" value=\"FF02\" description=\"second\"/>");
  EXPECT_EQ(kind, kValueArrayDescription);
}

TEST_F(ViewDataTest, ParametersWithoutAValue) {
  GetLanguageSupport().SetText(u"picture", u"/a.png");
  online.AddParameter(std::make_unique<CImageParameter>(1, u"PICTURE", online, u"picture"));
  online.AddParameter(std::make_unique<CCollectionParameter>(2, u"RECORD", online, EReferenceStruct,
                                                             std::map<std::int32_t, CCollectionParameter::Member>()));
  EXPECT_EQ(
      Describe(1),
      u"<ControlData tag=\"1\" name=\"\" label=\"\" value=\"\" unit=\"\" dynamic=\"0\" available=\"1\" enabled=\"1\" "
      u"modified=\"0\" imagePath=\"/a.png\"/>");
  EXPECT_EQ(kind, kPlainDescription);
  // The record does have a tag attribute, but an empty one; without it the answer would be "-".
  EXPECT_EQ(Get(2, u"tag"), u"");
  EXPECT_EQ(kind, kNoDescription);
  // The kind is already kNoDescription from the call before, so it is changed first to prove that
  // an unknown id resets it.
  kind = kPlainDescription;
  EXPECT_EQ(Describe(3), u"<ControlData />");
  EXPECT_EQ(kind, kNoDescription);
  EXPECT_TRUE(services.log.empty());
}

TEST_F(ViewDataTest, ADescriptionTellsWhatTheUserMayDo) {
  CPrimitiveParameter& measured =
      Add(1, EUInt8, {.help = u"help", .unit = u"unit", .handling = ParameterHandlingRead, .dynamic = true});
  EXPECT_EQ(Get(1, u"tooltip") + u"/" + Get(1, u"unit"), u"the help/the unit");
  // Reads as enabled 0, refreshing 1 and the handling: a value that can only be read is shown
  // disabled, and one that is dynamic is marked as refreshing, but in the online store alone.
  EXPECT_EQ(Get(1, u"enabled") + Get(1, u"refreshing") + Get(1, u"handling"), u"01ParameterHandlingRead");
  EXPECT_EQ(Get(1, u"refreshing", kOfflineParameters), u"-");

  // Values of the device go out of date; those of the data set don't.
  measured.SetTimeStamp(std::time(nullptr) - 12);
  offline.FindParameter(1)->SetTimeStamp(0);
  EXPECT_EQ(Get(1, u"available") + Get(1, u"available", kOfflineParameters), u"01");
  // The value is still 12 seconds old, but after this call that age is accepted again. An invalid
  // value stays unavailable even so.
  ui.NotifyDescriptionBuilder(240);
  EXPECT_EQ(Get(1, u"available"), u"1");
  measured.SetValueValid(false);
  EXPECT_EQ(Get(1, u"available"), u"0");

  CPrimitiveParameter& command = Add(2, EUInt8, {.handling = ParameterHandlingWrite});
  // A parameter that can only be written hides its 5 and counts as available although its value is
  // invalid, since there is nothing to read. The text in the middle of the sum is therefore empty.
  command.GetValueWrapper().SetInt64(5);
  command.SetValueValid(false);
  EXPECT_EQ(Get(2, u"available") + Get(2, u"value") + Get(2, u"handling"), u"1ParameterHandlingWrite");

  CPrimitiveParameter& setting = Add(3, EUInt8, {.ranges = {{0, 9}}});
  // Without an error the attribute is left out, hence the "-" before the 0 of "modified".
  EXPECT_EQ(Get(3, u"semanticError") + Get(3, u"modified"), u"-0");
  online.BeginEdit();
  // The wrapper takes the 10 although the range ends at 9; the violation shows only when the
  // validity is checked, and the description then carries the same reason.
  setting.GetValueWrapper().SetInt64(10);
  EXPECT_EQ(Get(3, u"modified"), u"1");
  Text reason;
  EXPECT_FALSE(setting.CheckValidity(reason));
  EXPECT_EQ(Get(3, u"semanticError"), reason);
}

// Records the numbers of the methods that are called and reports success. The other members refuse
// or return nothing, and a lookup by name throws, which lets a test see how the service copes with
// an exception from its operations.
struct PreEditMethod : IOperations {
  bool CallMethod(int methodId, const Text&) override {
    calls.push_back(methodId);
    return true;
  }
  bool CallMethodByName(const Text&, const Text&) override { return false; }
  bool CancelMethod() override { return false; }
  bool IsIdle() const override { return true; }
  bool IsMethodRunning() const override { return false; }
  bool OnMethodResponse(const Text&) override { return false; }
  IDeviceMethod* GetMethod(int) override { return nullptr; }
  IDeviceMethod* GetMethodByName(const Text&) override { throw std::runtime_error("no such name"); }
  std::vector<int> calls;
};

TEST_F(ViewDataTest, AListOfControlsGetsItsValues) {
  Add(1, EAscii, {}, 8);
  Text message;
  // What a user typed is no text key, whatever it looks like.
  online.FindPrimitiveParameter(1)->SetFromEngineeringValue(u"{one}", message);
  offline.FindPrimitiveParameter(1)->SetFromEngineeringValue(u"stored", message);
  // The four controls give three ControlData elements: the typed text unchanged, one without a
  // value, and "stored", because showInstanceDatasetIcon takes the value from the offline store.
  const Text data = ui.GetViewData(kOnlineParameters,
                                   u"<ListOfControls><Control tag='1'/><Control/><Control tag='99'/>"
                                   u"<Control tag='1' showInstanceDatasetIcon='true'/></ListOfControls>");
  Text values;
  // The flag is part of the path, so a wrong flag would select nothing and leave the values empty.
  for (const XmlNode& control :
       XmlDocument::Parse(data).SelectNodes(u"/ViewData[@preEditActionFlag='0']/ControlData")) {
    values += control.GetAttribute(u"value") + u";";
  }
  EXPECT_EQ(values, u"{one};;stored;");
  EXPECT_EQ(ui.GetViewData(kOnlineParameters, u"<ListOfControls/>"), u"<ViewData preEditActionFlag=\"0\"></ViewData>");
}

TEST_F(ViewDataTest, AFailureIsNoAnswerOfAnotherRequest) {
  PreEditMethod methods;
  const CUIService service(parameters, services, &methods);
  Add(1, EUInt8);
  // Shows that the first control alone gets an answer, so the bare element below is due to what
  // comes with it.
  EXPECT_NE(service.GetViewData(kOnlineParameters, u"<ListOfControls><Control tag='1'/></ListOfControls>"),
            u"<ViewData />");
  // An unknown name, a flag that is no boolean and a text that is no XML: each discards the whole
  // answer, even the part for the valid first control.
  for (const auto controls :
       {u"<ListOfControls><Control tag='1'/><Control tag='NOBODY'/></ListOfControls>",
        u"<ListOfControls><Control tag='1' showInstanceDatasetIcon='maybe'/></ListOfControls>", u"no document"}) {
    EXPECT_EQ(service.GetViewData(kOnlineParameters, controls), u"<ViewData />");
  }
}

TEST_F(ViewDataTest, MethodsRunAroundAnEdit) {
  PreEditMethod methods;
  Add(1, EUInt8);
  // Only the online parameter 2 gets links. Its twin in the offline store has none.
  Add(2, EUInt8).EditLinks().preEditAction = {7, &methods};
  online.FindPrimitiveParameter(2)->EditLinks().postEditActions = {{8, &methods}, {9, &methods}};
  const Text controls = u"<ListOfControls><Control tag='RESET'/><Control tag='2'/><Control tag='99'/></ListOfControls>";
  // One control with an action before the edit is enough to raise the flag for the whole list.
  EXPECT_EQ(Inside(ui.GetViewData(kOnlineParameters,
                                  u"<ListOfControls><Control tag='2'/><Control tag='1'/></ListOfControls>"),
                   u"Flag=\"", u"\""),
            u"1");
  ui.ExecutePreEditActionsForControls(kOnlineParameters, controls);
  // Neither the store without links, nor an unknown store, nor an unreadable list may call a
  // method or throw; the same goes for parameter 99 below.
  ui.ExecutePreEditActionsForControls(kOfflineParameters, controls);
  ui.ExecutePreEditActionsForControls(3, controls);
  ui.ExecutePreEditActionsForControls(kOnlineParameters, u"no document");
  ui.ExecutePostEditAction(kOnlineParameters, 2);
  ui.ExecutePostEditAction(kOnlineParameters, 99);
  // Both actions after the edit run, in the order in which they were linked.
  EXPECT_EQ(methods.calls, (std::vector{7, 8, 9}));

  ui.GetMenuBuilder().BeginMenu(kProgId);
  AddView(5, {{.kind = EMenuElementKind::Caption}, {.id = 2}});
  methods.calls.clear();
  const Text layout = ui.GetLayoutDescriptionEx(user, kProgId, kOnlineParameters, 5);
  // The layout that the service gave out is handed back to it, and the view id selects the part
  // whose controls count. View 6 is not in it, so 7 is called just once.
  ui.ExecutePreEditActions(kOnlineParameters, layout, 5);
  ui.ExecutePreEditActions(kOnlineParameters, layout, 6);
  EXPECT_EQ(methods.calls, std::vector{7});
}

TEST_F(ViewDataTest, AViewGetsItsValues) {
  Add(1, EUInt8);
  ui.GetMenuBuilder().BeginMenu(kProgId);
  AddView(5, {{.kind = EMenuElementKind::Image, .text = u"a.png"}, {.id = 1, .readOnly = true}, {.id = 1}});
  Text enabled;
  const XmlDocument data = XmlDocument::Parse(ui.GetViewDataForView(user, kProgId, kOnlineParameters, 5));
  // The picture has no data of its own, which leaves two elements for the same parameter: 0 for
  // the control that is read only and 1 for the other.
  for (const XmlNode& control : data.SelectNodes(u"/ViewData/ControlData")) enabled += control.GetAttribute(u"enabled");
  EXPECT_EQ(enabled, u"01");
  EXPECT_EQ(ui.GetViewDataForView(user, kProgId, kOnlineParameters, 6), u"<ViewData></ViewData>");
}

}  // namespace
