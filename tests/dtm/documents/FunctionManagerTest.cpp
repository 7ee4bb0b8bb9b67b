/*
 * Checks the list of functions a DTM offers its frame: registering them, describing them as XML
 * for an operation phase, checking availability and running them. GetXML decides which functions
 * are enabled and the manager remembers that answer; later checks and calls for execution are
 * judged by it, not by the current state. Tests therefore call GetXML, directly or through
 * Enabled, before they execute a function. The last test covers the function call documents that
 * carry an id between the frame and the DTM.
 */
#include <gmock/gmock.h>

#include <thread>

#include "dtm/documents/FunctionCall.h"
#include "dtm/documents/FunctionManager.h"
#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/XMLLoader.h"
#include "interfaces/ClassIds.h"
#include "tests/dtm/documents/FakeDtm.h"

namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using testing::StartsWith;

struct Controls : IUIManager {
  void NotifyAll(std::int32_t, const Text&) override {}
  void NotifyControl(const Text&, std::int32_t, const Text&) override {}
  // At most one control counts as open, the one a test names in openControl, and not for the id 0.
  bool HasControl(const Text& progId, std::int32_t id) const override { return progId == openControl && id != 0; }
  bool RequestOpenControl(std::int32_t) override { return false; }

  Text openControl;
};

Text Phase(const char16_t* name) {
  return Format(u"<FDT xmlns='x-schema:FDTOperationPhaseSchema.xml' operationPhase='%s'/>", name);
}

struct FunctionManager : testing::Test {
  FunctionManager() {
    GetLanguageSupport().SetText(u"dtmFunctions", u"Segment monitor");
    GetLanguageSupport().SetText(u"DEVICE_MANUAL_NAME", u"Manual");
    GetLanguageSupport().SetText(u"DEVICE_MANUAL_HELP", u"Opens it");
    // The angle brackets are there to show that the path is escaped in the XML.
    GetLanguageSupport().SetText(u"DEVICE_MANUAL_FILENAME", u"Manual <en>.pdf");
    functions.RegisterFunctions({
        {.id = 2, .applicationId = 10, .progId = kOfflineControlProgId, .printable = true},
        {.id = 3,
         .applicationId = 12,
         .progId = kOnlineControlProgId,
         .enableMode = kWhenCommunicating,
         .printable = true},
        {.id = 10, .progId = kAboutControlProgId, .label = u"ABOUT"},
    });
  }
  // The language texts are shared by the whole process, so they are removed before the next test.
  ~FunctionManager() override { GetLanguageSupport().Clear(); }

  /// The ids of the functions that can be used, as the frame is told.
  std::string Enabled(const char16_t* phase = u"") {
    std::string ids;
    // Calling GetXML also renews the availability that the manager remembers, so this helper is
    // more than a query. The ids come in document order with a space after each, as in "2 10 ".
    const XmlDocument document = GetXMLLoader().LoadFromString(functions.GetXML(Phase(phase)));
    for (const XmlNode& status : document.SelectNodes(u"//Status[@enabled='1']")) {
      ids += status.ParentNode().GetAttribute(u"functionId").ToUtf8() + " ";
    }
    return ids;
  }

  FakeStatus status;
  Controls controls;
  FakeNotification notification;
  CFunctionManager functions{status, controls, notification};
};

}  // namespace

TEST_F(FunctionManager, TellsTheFrameOfItsFunctions) {
  // An application id makes an entry a StandardFunction: 10 is written as fdtOfflineParameterize
  // and 12 as fdtOnlineParameterize. Function 10 has none and becomes a plain Function with a
  // label. 'ABOUT' stays as it is because no text is registered for that key yet, and function 3
  // is disabled because the DTM is not communicating.
  const Text expected = Format(
      u"<FDT xmlns='x-schema:DTMFunctionsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'"
      u" xmlns:appId='x-schema:FDTApplicationIdSchema.xml'>"
      u"<Functions label='Segment monitor' fdt:name='' help=''>"
      u"<StandardFunction fdt:name='2' help='' printableStandardFunction='1' functionId='2'>"
      u"<Status toggle='0' checked='0' hidden='0' enabled='1' separator='0'/>"
      u"<appId:ApplicationId applicationId='fdtOfflineParameterize'/></StandardFunction>"
      u"<StandardFunction fdt:name='3' help='' printableStandardFunction='1' functionId='3'>"
      u"<Status toggle='0' checked='0' hidden='0' enabled='0' separator='0'/>"
      u"<appId:ApplicationId applicationId='fdtOnlineParameterize'/></StandardFunction>"
      u"<Function fdt:name='10' help='' printable='0' label='ABOUT' hasGUI='1' resizable='1' functionId='10'>"
      u"<Status toggle='0' checked='0' hidden='0' enabled='1' separator='0'/></Function>"
      u"<Document label='Manual' help='Opens it' path='%sManual &lt;en&gt;.pdf'>"
      u"<MimeType mime-type='application/pdf'/></Document></Functions></FDT>",
      GetModuleFolder());
  EXPECT_EQ(functions.GetXML(Phase(u"runtime")), GetXMLLoader().LoadFromString(expected).Xml());
}

TEST_F(FunctionManager, FollowsStateControlsAndLanguage) {
  EXPECT_EQ(Enabled(), "2 10 ");
  status.state = DtmState::CommunicationSet;
  EXPECT_EQ(Enabled(), "2 3 10 ");
  // A function whose control is already open is no longer enabled.
  controls.openControl = kAboutControlProgId;
  EXPECT_EQ(Enabled(), "2 3 ");

  // Labels are looked up when the XML is built, so new texts show without registering the
  // functions again. The quotes in the second text have to survive as attribute content.
  GetLanguageSupport().SetText(u"dtmFunctions", u"Segmentmonitor");
  GetLanguageSupport().SetText(u"ABOUT", u"\u00DCber \"VXM\"");
  const XmlDocument document = GetXMLLoader().LoadFromString(functions.GetXML(Phase(u"")));
  EXPECT_EQ(document.SelectSingleNode(u"//Functions/@label").Value(), u"Segmentmonitor");
  EXPECT_EQ(document.SelectSingleNode(u"//Function/@label").Value(), u"\u00DCber \"VXM\"");
}

TEST_F(FunctionManager, OffersAFunctionOnlyWhereItBelongs) {
  // Phases 1 and 3 include runtime but not service, which is phase 4. The trailing 1 names the
  // default function, found further down as defaultFunctionId.
  functions.RegisterFunctions({{.id = 1, .enableMode = kWhenNotCommunicating, .operationPhases = {1, 3}}}, 1);
  EXPECT_EQ(Enabled(u"runtime"), "1 ");
  EXPECT_EQ(Enabled(u"service"), "");
  EXPECT_EQ(Enabled(u"Service"), "1 ");  // no phase that FDT knows
  // The phase still fits, but being online rules out a function meant for times without
  // communication.
  status.state = DtmState::Online;
  EXPECT_EQ(Enabled(u"runtime"), "");
  EXPECT_THAT(functions.GetXML(Phase(u"")).ToUtf8(), testing::HasSubstr(" defaultFunctionId=\"1\""));

  EXPECT_THAT(Failure([&] { functions.GetXML({}); }), StartsWith("526"));
  // An operationPhase outside the expected namespace is refused with 526, like an empty text.
  EXPECT_THAT(Failure([&] { functions.GetXML(u"<FDT operationPhase='runtime'/>"); }), StartsWith("526"));
}

TEST_F(FunctionManager, ATemplateDecidesWhatIsOffered) {
  // The template decides which functions appear, so 2 is gone. For the registered function 10 the
  // manager's own status replaces the template's '0', while the unregistered 99 keeps the '1' it
  // was given.
  functions.LoadTemplate(
      u"<FDT><Functions label='{ABOUT}'><Function functionId='10'><Status enabled='0'/></Function>"
      u"<Function functionId='99'><Status enabled='1'/></Function></Functions></FDT>");
  EXPECT_EQ(Enabled(), "10 99 ");
  functions.ExecuteFunction(u"I1", BuildFunctionCall(99));  // nobody knows what it should do
  EXPECT_THAT(notification.told, ElementsAre("I1: failed"));

  // A template that cannot be parsed leaves the previous one in force.
  EXPECT_THAT(Failure([&] { functions.LoadTemplate(u"<FDT>"); }), StartsWith("526"));
  EXPECT_EQ(Enabled(), "10 99 ");
}

TEST_F(FunctionManager, RegisteringAgainReplacesTheFunctions) {
  // The repeated id 5 makes the whole list fail with 523, and the earlier functions stay as they
  // were.
  EXPECT_EQ(Failure([&] { functions.RegisterFunctions({{.id = 5}, {.id = 6}, {.id = 5}}); }), "523 ");
  EXPECT_EQ(Enabled(), "2 10 ");
  functions.RegisterFunctions({{.id = 2}});
  EXPECT_EQ(Enabled(), "2 ");
}

TEST_F(FunctionManager, AvailabilityIsWhatTheFrameWasToldLast) {
  const auto check = [&](std::int32_t id, bool forPrinting) {
    return Failure([&] { functions.CheckFunctionAvailable(id, forPrinting); });
  };
  // Nothing has been told to the frame yet, so function 2 is unavailable for normal use. Printing
  // depends only on the function being printable, which 2 is and 10 is not.
  EXPECT_EQ(check(2, false), "530 2");
  EXPECT_EQ(check(2, true), "");
  EXPECT_EQ(check(10, true), "530 10");
  EXPECT_EQ(check(0, false), "530 0");
  functions.GetXML(Phase(u""));
  EXPECT_EQ(check(2, false), "");
  EXPECT_EQ(check(3, false), "530 3");
  // The state now suits function 3, but it stays refused until GetXML is called again.
  status.state = DtmState::Online;
  EXPECT_EQ(check(3, false), "530 3");
}

TEST_F(FunctionManager, RunsCommandsAndTellsTheirEnd) {
  const auto run = [&](std::int32_t id) {
    return Failure([&] { functions.ExecuteFunction(u"I1", BuildFunctionCall(id)); });
  };
  functions.RegisterFunctions({{.id = 1, .command = [](const Text& invokeId) { return invokeId == u"I1"; }},
                               {.id = 2, .progId = kAboutControlProgId},
                               {.id = 3, .command = [](const Text&) -> bool { throw CBaseException(Here(), 519); }}});
  // Registering alone does not make a function available; it must first be reported through
  // GetXML.
  EXPECT_EQ(run(1), "530 1");
  functions.GetXML(Phase(u""));
  EXPECT_EQ(run(1), "");
  EXPECT_EQ(run(2), "530 2 (is user interface!)");
  // The command's exception reaches the caller, and the frame is told of the failure as well. The
  // calls refused with 530 send no notification, so four runs leave two entries.
  EXPECT_EQ(run(3), "519 ");
  EXPECT_THAT(notification.told, ElementsAre("I1: done", "I1: failed"));
}

TEST_F(FunctionManager, NamesTheControlOfAFunction) {
  // Finding the control needs no earlier GetXML. For an unknown id the message is the complete
  // call text rather than the number.
  EXPECT_EQ(functions.FindActiveXProgId(BuildFunctionCall(3)), kOnlineControlProgId);
  const Text unknown = BuildFunctionCall(4);
  EXPECT_EQ(Failure([&] { functions.FindActiveXProgId(unknown); }), "530 " + unknown.ToUtf8());

  functions.RegisterFunctions({{.id = 1, .progId = u"Test.Speaker"}, {.id = 3, .progId = u"Not.Registered"}});
  // The class id needs a registered class behind the name, so this fails with 535, and the id
  // found below comes without braces.
  EXPECT_EQ(Failure([&] { functions.FindActiveXClassId(BuildFunctionCall(3)); }), "535 Not.Registered");
  EXPECT_EQ(functions.FindActiveXClassId(BuildFunctionCall(1)), u"5B1E2A60-7C1F-4F0E-9B53-1D3B6E0C4A11");
}

TEST_F(FunctionManager, ServesTheWorkerMeanwhile) {
  const Text call = BuildFunctionCall(2);
  std::thread worker([&] {
    for (int i = 0; i < 100; ++i) {
      EXPECT_EQ(functions.FindActiveXProgId(call), kOfflineControlProgId);
      // The worker asks only for what holds at any moment: the printing check needs no GetXML, and
      // each new registration below keeps id 2 with the same control and printable flag. That
      // makes the result independent of how the threads interleave.
      functions.CheckFunctionAvailable(2, true);
    }
  });
  for (int i = 0; i < 100; ++i) {
    functions.GetXML(Phase(u""));
    functions.RegisterFunctions({{.id = 2, .progId = kOfflineControlProgId, .printable = true}});
  }
  worker.join();
}

TEST(FunctionCall, NamesAFunction) {
  // The arguments are function id, operation phase and application id. Phase 7 is written as
  // notSupported and phase 4 as service; leaving out the application id leaves out its element.
  const XmlDocument call = GetXMLLoader().LoadFromString(BuildFunctionCall(10, 7, 12));
  EXPECT_THAT(call.Xml().ToUtf8(),
              EndsWith("<FDTFunctionCall func:functionId=\"10\" ops:operationPhase=\"notSupported\">"
                       "<appId:ApplicationId applicationId=\"fdtOnlineParameterize\"/></FDTFunctionCall></FDT>"));
  EXPECT_THAT(BuildFunctionCall(10, 4).ToUtf8(), EndsWith(" ops:operationPhase='service'></FDTFunctionCall></FDT>"));
  EXPECT_EQ(GetFunctionId(BuildFunctionCall(-1)), -1);

  // The first placeholder takes the namespace bound to the prefix f, the second the attributes of
  // the call.
  constexpr char16_t kCall[] =
      u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml' xmlns:f='%s'><FDTFunctionCall %s/></FDT>";
  const char16_t* const kFunctions = u"x-schema:DTMFunctionsSchema.xml";
  EXPECT_EQ(GetFunctionId(Format(kCall, kFunctions, u"f:functionId='11'")), 11);  // the frame has prefixes of its own
  // A call without an id yields 0, while '2x' fails with 550. An id on the FDT root instead of on
  // FDTFunctionCall is refused with 526.
  EXPECT_EQ(GetFunctionId(Format(kCall, kFunctions, u"")), 0);
  EXPECT_THAT(Failure([&] { GetFunctionId(Format(kCall, kFunctions, u"f:functionId='2x'")); }), StartsWith("550"));
  EXPECT_THAT(
      Failure([&] { GetFunctionId(u"<FDT xmlns:func='x-schema:DTMFunctionsSchema.xml' func:functionId='2'/>"); }),
      StartsWith("526"));
}
