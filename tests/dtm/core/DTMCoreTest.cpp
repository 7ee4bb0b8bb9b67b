/*
 * Drives a whole CDTMCore through a simulated frame and checks its interfaces, its states and its
 * lifetime. In the fixture the device's side is a mock that the DTM requests from a factory, so a
 * test can choose its answers and see through isAlive when it is destroyed. Frame.Start brings the
 * DTM to Configured, and Stop releases it; references held beyond Stop keep it alive but
 * disconnected. The tests at the end use the registered class from its module, to check that it
 * can be unloaded and can live inside another object.
 */
#include <dlfcn.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "dtm/DeviceModel/parameters/ParameterFactory.h"
#include "dtm/DeviceModel/services/ParameterChannels.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/core/DTMCore.h"
#include "dtm/documents/Channel.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/XMLLoader.h"
#include "frame/Frame.h"
#include "interfaces/ClassIds.h"
#include "platform/com/Classes.h"

using testing::_;
using testing::HasSubstr;
using testing::NiceMock;
using testing::Return;
using testing::Throw;

namespace {

// The type name VXM is what the identification test matches against, and the release attribute is
// the one that the schema test expects to vanish.
constexpr char16_t kInformation[] =
    u"<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
    u"<FDTVersion major='1' minor='2' release='1'/><DtmInfo><DtmDeviceTypes><fdt:DtmDeviceType>"
    u"<fdt:VersionInformation name='VXM'/></fdt:DtmDeviceType></DtmDeviceTypes></DtmInfo></FDT>";

struct Device : IDTMBaseCallback {
  // The flag belongs to the fixture and not to the device, so it can still be read after the
  // device is gone.
  explicit Device(bool& isAlive) : isAlive(isAlive) {
    isAlive = true;
    // The defaults let a DTM start and go online; a test overrides only the answers that it is
    // about.
    ON_CALL(*this, GetInformation).WillByDefault(Return(kInformation));
    ON_CALL(*this, SetCommunication).WillByDefault(Return(true));
  }
  ~Device() override { isAlive = false; }
  bool& isAlive;

  MOCK_METHOD(Text, GetInformation, (), (override));
  MOCK_METHOD(Text, GetDeviceIdentification, (const CDeviceType&, const Text&), (override));
  MOCK_METHOD(void, SetLanguage, (const Text&), (override));
  MOCK_METHOD(void, Initialize, (const CDeviceType&), (override));
  MOCK_METHOD(bool, SetCommunication, (), (override));
  MOCK_METHOD(bool, PrepareToReleaseCommunication, (), (override));
  MOCK_METHOD(void, PrepareToRelease, (), (override));
  MOCK_METHOD(void, CompleteParameterDocument, (CDTMParameterDocument&), (override));
  MOCK_METHOD(bool, AcceptParameterDocument, (const CDTMParameterDocument&), (override));
  MOCK_METHOD(Variant, GetItem, (const Text&), (override));
  MOCK_METHOD(bool, SetItem, (const Text&, const Variant&), (override));
  MOCK_METHOD(bool, UploadRequest, (const Text&), (override));
  MOCK_METHOD(bool, DownloadRequest, (const Text&), (override));
  MOCK_METHOD(void, CancelAction, (const Text&), (override));
  MOCK_METHOD(Text, GetDocumentation, (const Text&), (override));
  MOCK_METHOD(Text, GetLayoutDescription, (const Text&, std::int32_t), (override));
  MOCK_METHOD(Text, GetViewLayoutDescription, (const Text&, std::int32_t, std::int32_t), (override));
  MOCK_METHOD(Text, GetViewDataForUser, (const Text&, std::int32_t, std::int32_t), (override));
  MOCK_METHOD(Text, GetViewData, (std::int32_t, const Text&), (override));
  MOCK_METHOD(Text, GetParameterDescription, (std::int32_t, std::int32_t, ParameterDescriptionKind&), (override));
  MOCK_METHOD(Text, SetEngineeringValue, (std::int32_t, std::int32_t, const Text&), (override));
  MOCK_METHOD(bool, ReadRequest, (std::int32_t, const Text&, std::int32_t, bool), (override));
  MOCK_METHOD(bool, WriteRequest, (std::int32_t, const Text&, std::int32_t, bool), (override));
  MOCK_METHOD(void, CancelReadRequests, (const Text&, bool), (override));
  MOCK_METHOD(void, CancelWriteRequests, (const Text&, bool), (override));
  MOCK_METHOD(bool, ManageEditSession, (std::int32_t, std::int32_t, const Text&), (override));
  MOCK_METHOD(std::optional<std::int32_t>, GetFunctionState, (const Text&), (override));
  MOCK_METHOD(bool, InvokeMethod, (const Text&, const Text&), (override));
  MOCK_METHOD(void, CancelMethod, (), (override));
  MOCK_METHOD(void, SetMethodResponse, (const Text&), (override));
  MOCK_METHOD(Text, GetObserveParameters, (), (override));
};

/// A DTM with a device's side that does as the test says.
struct DTMCore : testing::Test {
  DTMCore() {
    frame.createDtm = [this] {
      // The factory runs when the DTM is built, so device and dtm are null before the frame has
      // created it. Neither pointer owns anything, and both are valid only while the DTM lives.
      return ComPtr<IDTMCore>(new CDTMCore([this](CDTMBase& base) {
        auto made = std::make_unique<NiceMock<Device>>(isAlive);
        device = made.get();
        dtm = &base;
        return made;
      }));
    };
  }

  // Declared before the frame and therefore destroyed after it, so COM is still available when the
  // frame lets its objects go.
  const Apartment apartment;
  StandIn::Frame frame;
  bool isAlive = false;
  Device* device = nullptr;
  CDTMBase* dtm = nullptr;
};

}  // namespace

TEST_F(DTMCore, OffersAllItsInterfaces) {
  frame.Start(u"maintenance");
  for (const GUID& iid :
       {IDTMCore::IID, IDispatch::IID, IDtm::IID, IDtmActiveXInformation::IID, IDTMBaseServices::IID,
        IDtmInformation::IID, IDtmParameter::IID, IFdtEvents::IID, IPersistStreamInit::IID, IDtmChannel::IID,
        IDtmOnlineParameter::IID, IDtmDocumentation::IID, IFdtCommunicationEvents::IID, IParameterAccess::IID,
        IUserInteraction::IID, IMethodInteraction::IID, IDtmInformation2::IID, IObserveUIAccess::IID}) {
    ComPtr<IUnknown> offered;
    EXPECT_EQ(frame.Dtm<IUnknown>()->QueryInterface(iid, offered.Receive()), S_OK) << iid.ToText();
  }
  // IDispatch has to lead to the same pointer as IDtm, since late-bound callers expect the methods
  // of IDtm there. IUnknown must give one fixed pointer, because COM compares objects by it.
  EXPECT_EQ(static_cast<void*>(frame.Dtm<IDispatch>().Get()), frame.Dtm<IDtm>().Get());
  EXPECT_EQ(static_cast<void*>(frame.Dtm<IUnknown>().Get()), frame.Dtm<IDTMCore>().Get());

  EXPECT_EQ(frame.Dtm<IDtm>()->Config(u"", nullptr), E_POINTER);
  EXPECT_EQ(frame.Dtm<IDtmInformation>()->GetInformation(nullptr), E_POINTER);
  EXPECT_EQ(frame.Dtm<IDtmChannel>()->GetChannels(nullptr), E_POINTER);
  EXPECT_EQ(frame.Dtm<IPersistStreamInit>()->GetSizeMax(nullptr), E_POINTER);
  // A missing stream is a failed load, not a missing place for a result, so the code differs from
  // those above.
  EXPECT_EQ(frame.Dtm<IPersistStreamInit>()->Load(nullptr), E_FAIL);
  frame.Stop();
}

TEST_F(DTMCore, AnswersThroughChannelsThatOutliveIt) {
  frame.Start(u"maintenance");
  // The store needs no device: two parameters are enough to offer channels from.
  CVirtualMemory store(nullptr, u"", false);
  const CParameterFactory factory(store, nullptr);
  factory.Create(7, u"SUPPLY", EFloat);
  factory.Create(8, u"MODE", EEnum8);
  const auto offer = [&](const std::vector<ParameterId>& ids) {
    const ChannelOwner owner{dtm->object, dtm->status, dtm->frame, dtm->frame, dtm->dataSet};
    return OfferParameterChannels(store, ids, dtm->deviceType, owner, dtm->channels);
  };
  EXPECT_FALSE(offer({}));
  // Parameter 9 does not exist, so the offer fails although 7 does. The count of 2 below shows
  // that the refused offers left no channels behind.
  EXPECT_FALSE(offer({9, 7}));
  EXPECT_TRUE(offer({8, 7}));
  std::int32_t count = 0;
  dtm->channels.GetChannelCollection()->GetCount(&count);
  EXPECT_EQ(count, 2);

  // The channel is found by its id, which is the parameter's name with _Id appended. SUPPLY has
  // number 2 because the channels are numbered from one in the order offered, {8, 7}, and EFloat
  // is written as FloatingPoint.
  ComPtr<IFdtChannel> channel = dtm->channels.FindChannelByName(u"SUPPLY_Id");
  Text text;
  channel->GetChannelParameters(u"", kFFH1ProtocolId, &text);
  EXPECT_EQ(
      text,
      u"<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:FdtFFChannelParameterSchema.xml\""
      u" xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\" xmlns:fftypes=\"x-schema:FdtFFDataTypesSchema.xml\">"
      u"<FDTChannelType><fdt:VersionInformation name=\"SUPPLY\" vendor=\"\" version=\"\" date=\"\"/>"
      u"</FDTChannelType><FDTChannel fdt:tag=\"SUPPLY_Id\" fdt:id=\"SUPPLY_Id\" protectedByChannelAssignment=\"0\""
      u" number=\"2\" dataType=\"FloatingPoint\" fdt:signalType=\"output\"/></FDT>");
  channel->GetChannelPath(&text);
  // The path is the DTM's tag, a slash and the channel's id.
  EXPECT_EQ(text, u"T1/SUPPLY_Id");

  frame.Stop();
  // The channel held by the test keeps the whole DTM alive after Stop. Its calls still succeed,
  // but the path is empty and parameters are not accepted. Releasing the channel is what finally
  // destroys the device.
  EXPECT_TRUE(isAlive);
  channel->GetChannelPath(&text);
  EXPECT_EQ(text, u"");
  VARIANT_BOOL accepted = VARIANT_TRUE;
  EXPECT_EQ(channel->SetChannelParameters(u"", kFFH1ProtocolId, u"<FDT/>", &accepted), S_OK);
  EXPECT_EQ(accepted, VARIANT_FALSE);
  channel = nullptr;
  EXPECT_FALSE(isAlive);
}

TEST_F(DTMCore, StartsAnewAfterADataSetThatCouldNotBeMade) {
  frame.Create();
  // Set after Create, because the mock exists only from then on. The first data set fails with 512
  // and the second one works.
  EXPECT_CALL(*device, Initialize).WillOnce(Throw(CBaseException(Here(), 512))).WillOnce(Return());
  VARIANT_BOOL accepted = VARIANT_FALSE;
  // The steps of a start are called one by one, since Start would not stop at the failed data set.
  frame.Call(u"InitNew", &IPersistStreamInit::InitNew);
  frame.Call(u"Environment", &IDtm::Environment, u"T1", frame.AsContainer().Get(), &accepted);
  frame.Call(u"InitNew", &IDtm::InitNew, kInformation, &accepted);
  EXPECT_EQ(accepted, VARIANT_FALSE);
  // The failure is reported through the flag, and the state stays one in which InitNew can be
  // called again.
  EXPECT_EQ(dtm->status.GetState(), DtmState::NewEnabled);
  frame.Call(u"InitNew", &IDtm::InitNew, kInformation, &accepted);
  EXPECT_EQ(accepted, VARIANT_TRUE);
  // Start would have led to Configured; here it is set by hand so that Stop finds the state it
  // usually meets.
  dtm->status.SetState(DtmState::Configured);
  frame.Stop();
}

TEST_F(DTMCore, GivesBackTheCommunicationThatTheDeviceRefuses) {
  frame.Start(u"maintenance");
  // One round refuses with false, the other with an exception. Both must end alike: back in
  // Configured, with the communication released. The second round also shows that a refusal does
  // not prevent another attempt.
  EXPECT_CALL(*device, SetCommunication).WillOnce(Return(false)).WillOnce(Throw(CBaseException(Here(), 512)));
  for (int i = 0; i < 2; ++i) {
    frame.GoOnline();
    EXPECT_EQ(dtm->status.GetState(), DtmState::Configured);
    EXPECT_FALSE(dtm->frame.GetCommunication());
  }
  frame.Stop();
}

TEST_F(DTMCore, StaysWhileItIsBusy) {
  frame.Start(u"maintenance");
  dtm->status.SetBusy(true);
  // Both calls share a signature, so one loop can cover them. Being busy is a refusal and no
  // error: the call returns S_OK and clears the flag.
  for (const auto release : {&IDtm::PrepareToRelease, &IDtm::PrepareToDelete}) {
    VARIANT_BOOL accepted = VARIANT_TRUE;
    EXPECT_EQ((*frame.Dtm<IDtm>().*release)(&accepted), S_OK);
    EXPECT_EQ(accepted, VARIANT_FALSE);
  }
  EXPECT_EQ(dtm->status.GetState(), DtmState::Configured);
  // Stop could not release the DTM while it is busy.
  dtm->status.SetBusy(false);
  frame.Stop();
}

TEST_F(DTMCore, TellsAControlWhatFailed) {
  frame.Start(u"maintenance");
  // An exception made with a description reaches the control as 0x80040200, with its text in the
  // COM error info. The other call shows a failure that arrives only as E_FAIL.
  ON_CALL(*device, GetItem).WillByDefault(Throw(CBaseException::WithDescription(Here(), u"no such thing")));
  ON_CALL(*device, GetViewData).WillByDefault(Throw(CBaseException(Here(), 524)));
  Variant value;
  EXPECT_EQ(frame.Dtm<IDTMBaseServices>()->GetItem(u"a", &value), static_cast<HRESULT>(0x80040200));
  // Has to be read right after the failed call, since a later call can replace the thread's error
  // info.
  EXPECT_EQ(TakeErrorInfo().description, u"no such thing");
  Text data;
  EXPECT_EQ(frame.Dtm<IParameterAccess>()->GetViewData(1, u"", &data), E_FAIL);
  frame.Stop();
}

TEST_F(DTMCore, TellsWhetherADeviceCanBeIdentified) {
  frame.Start(u"maintenance");
  // Gives the document and, behind a bar, the newest journal line, but only if the call has added
  // one. An empty part before the bar therefore means that no document was returned.
  const auto identify = [&](const Text& name, const Text& protocol) {
    const Text type = u"<fdt:DtmDeviceType xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:VersionInformation name='" +
                      name + u"'/><fdt:BusCategories><fdt:BusCategory busCategory='P'/></fdt:BusCategories>" +
                      u"</fdt:DtmDeviceType>";
    const std::size_t before = frame.journal->Lines().size();
    Text document;
    frame.Dtm<IDtmInformation2>()->GetDeviceIdentificationInformation(type, protocol, &document);
    const auto& lines = frame.journal->Lines();
    return document.ToUtf8() + (lines.size() > before ? "|" + lines.back().ToUtf8() : "");
  };
  ON_CALL(*device, GetDeviceIdentification).WillByDefault(Return(u"<ident/>"));
  // The type names bus category P, so Q is refused. The next call has the right protocol, but its
  // name is not the VXM of kInformation. In both cases no document comes back.
  EXPECT_EQ(identify(u"VXM", u"Q"), "|frame < OnErrorMessage {T1} {Protocol is not supported}");
  EXPECT_EQ(identify(u"Another", u"P"), "|frame < OnErrorMessage {T1} {Device type not supported}");
  // A missing schema is reported, but the document is returned all the same.
  EXPECT_EQ(identify(u"VXM", u"P"), "<ident/>|frame < OnErrorMessage {T1} {Protocol specific schema not found}");
  frame.Stop();
}

TEST_F(DTMCore, FitsItsDocumentsToTheSchemasOfTheFrame) {
  const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "DTMCoreTest";
  std::filesystem::create_directories(folder);
  // The model is closed and knows only major and minor, so the release attribute of kInformation
  // has to be removed before the frame gets the document.
  std::ofstream(folder / "DTMInformationSchema.xml")
      << "<Schema xmlns='urn:schemas-microsoft-com:xml-data' xmlns:dt='urn:schemas-microsoft-com:datatypes'>"
         "<AttributeType name='major'/><AttributeType name='minor'/>"
         "<ElementType name='FDTVersion' content='empty' model='closed'>"
         "<attribute type='major'/><attribute type='minor'/></ElementType></Schema>";
  // Must be set before Start, so that the DTM finds the folder when it connects to the frame.
  frame.schemaFolder = Text::FromUtf8(folder.string());
  frame.Start(u"maintenance");
  Text information;
  frame.Dtm<IDtmInformation>()->GetInformation(&information);
  EXPECT_THAT(information.ToUtf8(), HasSubstr("<FDTVersion major=\"1\" minor=\"2\"/>"));
  frame.Stop();
  std::filesystem::remove_all(folder);
}

TEST_F(DTMCore, AnswersLateCalls) {
  frame.Start(u"maintenance");
  // The control stays open until Stop, so that its late sign-off can be tried below.
  frame.Open(u"VXMOnline.UICtrl", false);
  // This reference keeps the DTM in memory beyond Stop, as a client that releases late would.
  const ComPtr<IDtm> kept = frame.Dtm<IDtm>();
  frame.Stop();
  EXPECT_TRUE(isAlive);

  // The frame must not hear of the DTM again.
  const std::size_t before = frame.journal->Lines().size();
  // The DTM is detached from the frame, so the error goes nowhere and adds no line to the journal.
  dtm->frame.SignalError(u"late");
  VARIANT_BOOL answer = VARIANT_TRUE;
  // Calls with a flag return S_OK and say false, so a late caller sees a refusal. InitNew of
  // IPersistStreamInit has no flag and can only fail.
  EXPECT_EQ(kept->Config(u"", &answer), S_OK);
  EXPECT_EQ(answer, VARIANT_FALSE);
  EXPECT_EQ(kept.Query<IPersistStreamInit>()->InitNew(), E_FAIL);
  EXPECT_EQ(kept.Query<IDTMBaseServices>()->LockDataSet(&answer), S_OK);
  EXPECT_EQ(answer, VARIANT_FALSE);
  EXPECT_EQ(kept.Query<IDTMBaseServices>()->UnregisterActiveXControl(u"VXMOnline.UICtrl", VARIANT_TRUE, &answer), S_OK);
  EXPECT_EQ(frame.journal->Lines().size(), before);
}

TEST_F(DTMCore, CanBeReleasedWhileItWaits) {
  frame.Start(u"maintenance");
  // The frame's user closes the project while the DTM waits for a document, and serves the frame's calls meanwhile.
  ON_CALL(*device, GetDocumentation).WillByDefault([this](const Text&) {
    frame.Stop();
    EXPECT_TRUE(isAlive);
    return Text(u"<document/>");
  });
  Text document;
  frame.Call(u"GetDocumentation", &IDtmDocumentation::GetDocumentation, u"", &document);
  EXPECT_EQ(document, u"<document/>");
  EXPECT_FALSE(isAlive);
}

namespace {

std::size_t CountEntries(const char* folder) {
  // Listing /proc/self/fd opens a descriptor itself, but each count includes it, so comparisons
  // are not affected.
  return static_cast<std::size_t>(std::distance(std::filesystem::directory_iterator(folder), {}));
}

}  // namespace

/// With the module itself, as frames use it.
TEST(DTMModule, LeavesNothingBehind) {
  const Apartment apartment;
  const auto file = std::ranges::find(RegisteredClasses(), kDTMCoreClassId, &RegisteredClass::classId)->module;
  // RTLD_NOLOAD only asks whether the module is present and does not load it.
  const auto isLoaded = [&] { return dlopen(file.c_str(), RTLD_NOLOAD | RTLD_LAZY) != nullptr; };
  {
    StandIn::Frame neighbour;  // keeps the texts loaded
    ASSERT_TRUE(neighbour.Start(u"maintenance"));
    std::size_t threads = 0, files = 0;
    for (int life = 0; life < 20; ++life) {
      StandIn::Frame frame;
      ASSERT_TRUE(frame.Start(u"maintenance"));
      frame.Open(u"VXMOnline.UICtrl", true);
      frame.GoOnline();
      frame.Stop();
      // The counts are taken after the first life, because the first one may create things that
      // are kept for later use. The 19 that follow must add nothing to them.
      if (life > 0) continue;
      threads = CountEntries("/proc/self/task");
      files = CountEntries("/proc/self/fd");
    }
    // On a busy machine, a thread that has ended stays in the list for a moment, also in the first count.
    for (int i = 0; i < 1000 && CountEntries("/proc/self/task") > threads; ++i) usleep(1000);
    // Fewer threads are allowed, as the first count may have included one that had already ended.
    // Descriptors do not linger in this way, so their number has to match exactly.
    EXPECT_LE(CountEntries("/proc/self/task"), threads);
    EXPECT_EQ(CountEntries("/proc/self/fd"), files);
    neighbour.Stop();
  }
  // The module can be unloaded only when no object of it is left, so the neighbour has to be gone
  // and the remaining work finished first.
  EXPECT_TRUE(WaitUntilSettled(5000));
  FreeUnusedModules();
  EXPECT_FALSE(isLoaded());
}

TEST(DTMCoreClass, IsRegisteredInItsCategories) {
  const auto registered = std::ranges::find(RegisteredClasses(), kDTMCoreClassId, &RegisteredClass::classId);
  // The iterator is dereferenced next, so a missing class must end the test here.
  ASSERT_NE(registered, RegisteredClasses().end());
  EXPECT_THAT(registered->categories, testing::ElementsAre(u"{036D1490-387B-11D4-86E1-00E0987270B9}"_guid,
                                                           u"{036D1491-387B-11D4-86E1-00E0987270B9}"_guid));
}

TEST(DTMCoreClass, LivesAsAPartOfAnotherObject) {
  struct Outer final : ComObject<IUnknown> {
    explicit Outer(bool& isGone) : isGone(isGone) {}
    ~Outer() override { isGone = true; }
    HRESULT QueryInterface(const GUID& iid, void** object) override {
      // The outer object answers for IUnknown itself and passes other interfaces to the inner one.
      // Passing IUnknown on as well would give callers a second identity.
      return iid == IUnknown::IID ? ComObject::QueryInterface(iid, object) : inner->QueryInterface(iid, object);
    }
    bool& isGone;
    ComPtr<IUnknown> inner;
  };
  const Apartment apartment;
  bool isGone = false;
  IUnknown* identity = nullptr;
  StandIn::Frame frame;
  frame.createDtm = [&] {
    const ComPtr<Outer> outer(new Outer(isGone));
    // The outer object must exist first, as it is handed over as the controlling unknown to which
    // the DTM delegates.
    outer->inner = CreateInstance(kDTMCoreClassId, outer.Get());
    // A plain pointer for comparison: it holds no reference and so cannot delay the end that is
    // checked below.
    identity = outer.Get();
    return outer;
  };
  ASSERT_TRUE(frame.Start(u"maintenance"));
  // Asking an interface of the DTM for IUnknown has to lead to the outer object, not to the DTM's
  // own.
  EXPECT_EQ(frame.Dtm<IDtm>().Query<IUnknown>().Get(), identity);
  EXPECT_TRUE(frame.Dtm<IDtmParameter>().Query<IDispatch>());
  frame.Stop();
  // The inner object must not hold a counted reference to the outer one; with such a cycle neither
  // would ever be destroyed.
  EXPECT_TRUE(isGone);
  EXPECT_EQ(frame.journal->Lines().back(), u"Release -> 0x00000000 0");
}
