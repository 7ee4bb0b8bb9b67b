/*
 * These tests check the documents that the service prints for a function of the DTM, using a
 * simulated device and a frame that records errors and progress. A document comes from a text
 * registered for the function, from a fixed list of parameters, or from the menu of a control. The
 * service takes values from the online or offline store and reads them from the device first if
 * the request asks for that. Tests build a menu, request a document and reduce its XML to a short
 * outline. They then compare which device accesses took place and what the frame was told.
 */
#include "dtm/DeviceModel/services/DocumentationService.h"
#include "dtm/DeviceModel/ui/MenuBuilder.h"
#include "dtm/documents/UserInfo.h"
#include "dtm/foundation/XMLLoader.h"
#include "interfaces/ClassIds.h"
#include "tests/dtm/DeviceModel/ConnectedDevice.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr ParameterId kTag = 0x02102000;  // segment 1, these
constexpr ParameterId kEnable = 0x0212B000;
constexpr ParameterId kCurrentLimit = 0x0213B000;
constexpr ParameterId kNoise = 0x02149000;
constexpr ParameterId kNoiseLimit = 0x0214A000;
constexpr ParameterId kFaults = 0x02153000;
constexpr ParameterId kAddress = 0x0215D016;  // of a field device, as its state
constexpr ParameterId kState = 0x0215D01F;
constexpr ParameterId kUnknown = 0x02999000;

struct DocumentationServiceTest : ConnectedDevice {
  DocumentationServiceTest() {
    // Without the prefix, expected outlines can contain plain keys. The setting is global, so the
    // destructor has to restore it for other tests.
    GetLanguageSupport().SetMissingTextPrefix({});  // a key is its text
    GetLanguageSupport().SetText(u"blank", {});
    // Function 3 prints the control whose menu is opened on the next line. Items added by a test
    // land in that menu, so most tests need no further setup.
    documentation.AddOnlineDocumentation(3, u"Online UI", u"Test.UICtrl", kOnlineParameters);
    menus.BeginMenu(u"Test.UICtrl");
  }

  // The token comes from the fixture's stop source, so a test can cancel a running request through
  // it.
  CDocumentationRequest Request(std::int32_t functionId, bool fromDevice = false) const {
    return {functionId, {u"VXM", u"BREMO", u"1.0", u"2024-12-31"}, user, fromDevice, cancel.get_token()};
  }
  ~DocumentationServiceTest() override { GetLanguageSupport().SetMissingTextPrefix(u"##"); }

  /// The lists and variables of a document: "list(variable=value unit minimum..maximum; )".
  static Text Outline(const Text& xml) {
    // An empty answer gives an empty outline instead of a parse error.
    return xml.empty() ? Text() : Outline(GetXMLLoader().LoadFromString(xml).DocumentElement());
  }
  static Text Outline(const XmlNode& node) {
    Text text;
    // Lists are followed recursively and other elements are skipped. After the displayed value
    // come the names of enumerator entries, such as the unit, and then the numbers, such as the
    // range: "50 unit_code_1243 4 100".
    for (const XmlNode& child : node.ChildNodes()) {
      const Text name = child.GetAttribute(u"fdt:name");
      if (child.Name() == u"DocumentVariables") text += name + u"(" + Outline(child) + u")";
      if (child.Name() != u"DocumentVariable") continue;
      text += name + u"=" + child.GetAttribute(u"fdt:display");
      for (const XmlNode& part : child.SelectNodes(u".//fdt:EnumeratorEntry/@name")) text += u" " + part.Value();
      for (const XmlNode& part : child.SelectNodes(u".//fdt:NumberData/@number")) text += u" " + part.Value();
      text += u"; ";
    }
    return text;
  }
  // The item is left open so that further items can be nested in it. Every call needs its own
  // EndMenuItem.
  void AddItem(EMenuItemKind kind, const Text& label, const std::vector<ParameterId>& shown, bool visible = true) {
    menus.BeginMenuItem(kind, CMenuBuilder::kNextId, {}, label, visible);
    for (const ParameterId id : shown) menus.AddElement({.id = id});
  }

  CUserInfo user;
  CMenuBuilder menus{services.GetNameLookup()};
  CDocumentationService documentation{parameters, menus, communication, status, frame, services};
  std::stop_source cancel;
};

}  // namespace

// The values must come from the offline store, so the tag "online" in the other store must not
// appear. The unknown id is dropped without an error, and a parameter listed twice is printed
// twice. The faults value 144 is 128 + 16 and therefore prints two names.
TEST_F(DocumentationServiceTest, ShowsTheDataSetAsTheUserReadsIt) {
  Set(offline, kTag, u"Boiler");
  Set(offline, kFaults, u"144");
  Set(online, kTag, u"online");
  documentation.AddDocumentation(5, {}, {{}, {kTag, kEnable, kFaults, kUnknown, kNoise, kNoiseLimit, kTag}});
  const Text xml = documentation.GetDocumentation(Request(5));
  EXPECT_NE(xml.find(u" title=\"VXM 1.0\">"), Text::npos) << xml;
  EXPECT_EQ(Outline(xml),
            u"T1(tag_desc_label=Boiler; SEGMENT_ENABLE_Label=SEGMENT_ENABLE_1_EnumDescr; "
            u"OTHER_DIAG_Label=OTHER_DIAG_128_BitEnumDescr | OTHER_DIAG_16_BitEnumDescr; "
            u"NOISE_Label=0 unit_code_1243; NOISE_LIM_HI_Label=50 unit_code_1243 4 100; tag_desc_label=Boiler; )");
  EXPECT_THAT(Accesses(), IsEmpty());

  // A function keeps its first documentation, and a second one for the same id is refused.
  EXPECT_FALSE(documentation.AddDocumentation(5, u"another", {}));
  // A nested list without a name is headed "General", and a list without parameters is still
  // printed.
  documentation.AddDocumentation(6, u"Title", {u"List", {}, {{{}, {kTag}}, {u"Empty"}}});
  EXPECT_EQ(Outline(documentation.GetDocumentation(Request(6))), u"List(General(tag_desc_label=Boiler; )Empty())");
}

TEST_F(DocumentationServiceTest, PutsARegisteredDocumentFirst) {
  // A function without documentation is no failure: the answer is empty and nothing is logged.
  EXPECT_EQ(documentation.GetDocumentation(Request(1)), u"");
  EXPECT_THAT(services.log, IsEmpty());
  // A text that is not valid XML is logged but still accepted and returned unchanged. It hides the
  // documentation of the control until it is unregistered.
  EXPECT_TRUE(documentation.RegisterFunctionDocumentation(3, u"<no document"));
  EXPECT_FALSE(documentation.RegisterFunctionDocumentation(3, u"<FDT/>"));
  EXPECT_EQ(documentation.GetDocumentation(Request(3)), u"<no document");
  EXPECT_THAT(services.log, ElementsAre(u"0 Failed to validate user documentation XML | "));
  EXPECT_TRUE(documentation.UnregisterFunctionDocumentation(3));
  EXPECT_FALSE(documentation.UnregisterFunctionDocumentation(3));
  EXPECT_EQ(Outline(documentation.GetDocumentation(Request(3))), u"T1()");
}

// The outline follows the menu, but nested items come before the item's own variables, and the
// braces around the label are removed. Hidden items and those for administrators are left out with
// all their content, as is the unknown parameter.
TEST_F(DocumentationServiceTest, PrintsWhatTheControlShowsToTheUser) {
  AddItem(EMenuItemKind::View, u"{top}", {kTag, kFaults, kFaults, kUnknown});
  AddItem(EMenuItemKind::TabContainer, u"Segment 1 - A", {});
  AddItem(EMenuItemKind::Tab, u"tab", {kAddress, kState});
  menus.EndMenuItem();
  AddItem(EMenuItemKind::Tab, u"hidden", {kNoise}, false);
  menus.EndMenuItem();
  AddItem(EMenuItemKind::View, u"behind the tabs", {kNoise});
  menus.EndMenuItem();
  menus.EndMenuItem();
  AddItem(EMenuItemKind::View, u"for others", {kNoise});
  // The flag applies to the item that is still open, so it must be set before EndMenuItem.
  menus.AddFlagsToCurrentItem(kAdministratorBit);
  menus.EndMenuItem();
  AddItem(EMenuItemKind::View, u"hidden", {kNoise}, false);
  menus.EndMenuItem();
  menus.EndMenuItem();

  Set(online, kTag, u"known");
  EXPECT_EQ(Outline(documentation.GetDocumentation(Request(3))),
            u"T1(top(Segment 1 - A(tab(FD_ADDRESS_Label=248; FD_STATUS_Label=FD_STATUS_0_EnumDescr; )"
            u"behind the tabs(NOISE_Label=0 unit_code_1243; ))"
            u"tag_desc_label=known; OTHER_DIAG_Label=; OTHER_DIAG_Label=; ))");
  EXPECT_THAT(Accesses(), IsEmpty());
}

// Five entries need three accesses. The tag appears twice but is read once, and state and address
// arrive together with the read at 2064.
TEST_F(DocumentationServiceTest, ReadsWhatItPrintsOnce) {
  AddItem(EMenuItemKind::View, u"top", {kTag, kState, kAddress, kTag, kNoise});
  menus.EndMenuItem();
  link->device.blocks.Set(2002, StandIn::Wire::Characters(32, "Boiler"));
  link->device.blocks.Set(2044, {0, 12});
  EXPECT_TRUE(communication.GetCommunicationOptimizer().IsReadNeeded(kNoise));  // a control is about to read it
  EXPECT_EQ(Outline(documentation.GetDocumentation(Request(3, true))),
            u"T1(top(tag_desc_label=Boiler; FD_STATUS_Label=FD_STATUS_2_EnumDescr; FD_ADDRESS_Label=20; "
            u"tag_desc_label=Boiler; NOISE_Label=12 unit_code_1243; ))");
  EXPECT_THAT(Accesses(), ElementsAre(u"read 2002", u"read 2064", u"read 2044"));
  EXPECT_EQ(frame.progress, u"0 [100]");
  EXPECT_THAT(frame.errors, IsEmpty());

  // From the data set, or without a connection, there is nothing to read.
  documentation.AddOnlineDocumentation(2, u"Offline UI", u"Test.UICtrl", kOfflineParameters);
  documentation.GetDocumentation(Request(2, true));
  // Accesses reports what happened since it was last asked, so this covers the offline request
  // alone.
  EXPECT_THAT(Accesses(), IsEmpty());
  EXPECT_THAT(frame.errors, IsEmpty());
  // In this state no device can be read. The document is still printed from the stored values, and
  // the frame is told that they were not refreshed.
  status.state = DtmState::Configured;
  EXPECT_NE(documentation.GetDocumentation(Request(3, true)), u"");
  EXPECT_THAT(Accesses(), IsEmpty());
  EXPECT_THAT(frame.errors, ElementsAre(u"ERROR_UPLOAD_PRINT"));
}

TEST_F(DocumentationServiceTest, TellsThatTheDeviceDidNotGiveAllValues) {
  AddItem(EMenuItemKind::View, u"top", {kTag, kEnable, kState});
  menus.EndMenuItem();
  Set(online, kTag, u"known");
  const Text printed =
      u"T1(top(tag_desc_label=known; SEGMENT_ENABLE_Label=SEGMENT_ENABLE_1_EnumDescr; "
      u"FD_STATUS_Label=FD_STATUS_2_EnumDescr; ))";
  using StandIn::Treatment;
  // Whether the device refuses the tag or answers with too few bytes, the other two reads go on.
  // The tag then prints its previous value, "known".
  for (const Treatment& treatment :
       {Treatment{.kind = Treatment::Refuse, .error = {6, 5}}, {.kind = Treatment::AnswerShort, .bytes = 1}}) {
    Treat(u"2002", treatment);
    EXPECT_EQ(Outline(documentation.GetDocumentation(Request(3, true))), printed);
    EXPECT_THAT(Accesses(), SizeIs(3));
    EXPECT_EQ(frame.errors.back(), u"ERROR_UPLOAD_PRINT");
    frame.errors.clear();
  }

  // Here no answer comes at all, so printing gives up after the first read. The outline is still
  // the same because the earlier rounds left the enable and state values in the store.
  Lose(u"2002");
  EXPECT_EQ(Outline(documentation.GetDocumentation(Request(3, true))), printed);
  EXPECT_THAT(Accesses(), SizeIs(1)) << "the device may be gone";
  EXPECT_EQ(frame.errors.back(), u"ERROR_UPLOAD_PRINT");
}

TEST_F(DocumentationServiceTest, AnswersNothingAfterAFailure) {
  // The last argument selects the store, and 9 leads to none that can be used. The failure reaches
  // the caller as an empty text and the frame as a message, not as an exception.
  documentation.AddOnlineDocumentation(7, u"Title", u"Test.UICtrl", 9);
  EXPECT_EQ(documentation.GetDocumentation(Request(7)), u"");
  EXPECT_THAT(frame.errors, ElementsAre(u"DOCUMENTATION_SERVICE_CONSTRUCTING_ERROR"));
}

TEST_F(DocumentationServiceTest, PrintsWhileTheFrameGoesOnAndMayCancel) {
  AddItem(EMenuItemKind::View, u"top", {kTag, kNoise, kState});
  menus.EndMenuItem();
  // The stop is requested in the middle of the reading, when the second access shows up in the
  // journal. The state at 2064 is then not read any more.
  journal->onLine = [this](const Text& line) {
    if (line == u"device < read 2044") cancel.request_stop();
  };
  Text documents[2];
  Threading::ThreadInfo worker = Threading::CThreadRunner::Run([&] {
    documents[0] = documentation.GetDocumentation(Request(3, true));
    // This request carries no stop token, so the earlier cancellation does not affect it. It reads
    // all three values again, which shows that a cancelled run does not count as having read them.
    documents[1] = documentation.GetDocumentation({.functionId = 3, .dtm = {}, .user = user, .online = true});
  });
  // The main thread keeps handling messages while the worker prints. The wait must also come
  // before the texts are examined, since the worker writes to these local variables.
  WaitForAny({&worker.Ended()}, INFINITE, Serve::Messages);
  EXPECT_EQ(documents[0], u"");
  EXPECT_NE(documents[1], u"");
  EXPECT_THAT(Accesses(), ElementsAre(u"read 2002", u"read 2044", u"read 2002", u"read 2044", u"read 2064"));
  EXPECT_THAT(frame.errors, IsEmpty());
}
