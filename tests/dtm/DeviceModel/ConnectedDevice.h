#pragma once

#include <gmock/gmock.h>

#include "dtm/DeviceModel/communication/FFCommunicationService.h"
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/DtmSpecific/DeviceTables.h"
#include "dtm/foundation/IContainerServices.h"
#include "dtm/foundation/IPersistenceManager.h"
#include "dtm/foundation/LanguageSupport.h"
#include "frame/Communication.h"
#include "tests/dtm/DeviceModel/Recorders.h"
#include "tests/dtm/FF/FakeFrame.h"

/// Keeps what is done to the data set, as "dirty publish".
struct RecordingDataSet : IPersistenceManager {
  bool Lock() override { return true; }
  void Unlock() override {}
  void SetDirty() override { calls += u"dirty "; }
  bool IsDirty() const override { return false; }
  void Publish() override {
    // The call is recorded before it fails, so a test sees the attempt as well.
    calls += u"publish";
    if (failing) throw CBaseException(Here(), 522);
  }
  Variant GetItem(const Text&) const override { return {}; }
  void SetItem(const Text&, const Variant&) override {}

  // Hands over the calls and starts afresh, so each check sees only what came after the one
  // before.
  Text Calls() { return std::exchange(calls, {}); }

  Text calls;
  bool failing = false;
};

/// Answers every question in the same way.
struct FakeUser : IContainerServices {
  Text UserDialog(const Text&) override {
    ++questions;
    return u"<FDT xmlns='x-schema:FDTUserMessageSchema.xml'><FDTUserMessageResponse resultMessage='" + answer +
           u"'/></FDT>";
  }
  ComPtr<IDispatch> GetDTMForSystemTag(const Text&) override { return {}; }
  bool ReleaseDTMForSystemTag(const Text&) override { return false; }
  std::vector<Text> GetLinkedDTMs(const Text&, const Text&) override { return {}; }

  Text answer;
  int questions = 0;
};

/// The stores and the communication of a device model, connected to the simulated device. The test's thread, which is
/// the frame's, may also do the work of the DTM.
struct ConnectedDevice : testing::Test, IFdtInterfaceAccess {
  struct Status : FakeStatus {
    void SetDataSetState(EDataSetState state) override { dataSetState = state; }
    void SetIsModifiedInDevice(bool modified) override { modifiedInDevice = modified; }
    EDataSetState dataSetState = kDataSetDefault;
    bool modifiedInDevice = false;
  };

  ConnectedDevice() {
    // The stores get their parameters before they are handed to the collection, where they are
    // found by the names given here.
    tables.AddParameters(online, offline, services);
    tables.AddCommands(communication.GetCommandAssembler(), communication.GetCommandSelector(), u"FBAP");
    parameters.AddVirtualMemory(online, kOnlineParameters);
    parameters.AddVirtualMemory(offline, kOfflineParameters);
    parameters.SelectVirtualMemory(kOnlineParameters);
    offline.BeginEdit();
    // The thread that waits for an answer may be the one that the link lives on, so it has to
    // handle messages while it waits.
    provider.GetResponseBuffer().SetPumpMessages(true);
    provider.Initialize();
    access.SetTimeLimits({.initiatePause = 1});
    access.SetDeviceNodeId(20);
  }
  ~ConnectedDevice() override {
    // Taken down from the user to the used: the provider ends while the link can still be fetched
    // by its cookie, and the cookie is revoked last. The language support is shared by the whole
    // process and must not carry texts into the next test.
    provider.Terminate();
    link->CloseConnections();
    CGIT::Instance().Revoke(linkCookie);
    GetLanguageSupport().Clear();
  }
  // Fetches the link by its cookie on each call, so that a thread in another apartment gets a
  // pointer that it may use.
  ComPtr<IFdtCommunication> GetCommunication() override {
    return CGIT::Instance().GetInterface<IFdtCommunication>(linkCookie);
  }

  void Treat(const Text& target, const StandIn::Treatment& treatment) { EXPECT_TRUE(link->Treat(target, treatment)); }
  void Refuse(const Text& target) { Treat(target, {.kind = StandIn::Treatment::Refuse, .error = {6, 5}}); }
  /// The connection breaks when the object is asked for, instead of an answer.
  void Lose(const Text& object) {
    // The device stays silent about the object, and the connection breaks as soon as the journal
    // gets a line that names it. There is one such callback, so a second call replaces the first.
    Treat(object, {.kind = StandIn::Treatment::Ignore});
    journal->onLine = [this, object](const Text& line) {
      // The space in front keeps "470" from being found in "2470".
      if (std::u16string_view(line).find(u" " + object) != std::u16string_view::npos) link->BreakConnection();
    };
  }
  /// The accesses to the device's objects since the last time, as "read 2470".
  std::vector<Text> Accesses() {
    std::vector<Text> accesses;
    // The position outlasts the call, so lines once passed are not reported again, including those
    // that are neither read nor write.
    for (; heard < journal->Lines().size(); ++heard) {
      const std::u16string_view line = journal->Lines()[heard];
      constexpr std::u16string_view kDevice = u"device < ";
      if (line.starts_with(u"device < read") || line.starts_with(u"device < write")) {
        // Cuts off the 9 characters of the direction: "device < read 2470" becomes "read 2470".
        accesses.emplace_back(line.substr(kDevice.size()));
      }
    }
    return accesses;
  }

  static Text Get(const CVirtualMemory& store, ParameterId id) {
    return store.GetPrimitiveParameter(id).GetEngineeringValue();
  }
  static void Set(CVirtualMemory& store, ParameterId id, const Text& value) {
    Text message;
    // A value that is refused fails the test with the store's message, but the test goes on.
    EXPECT_TRUE(store.GetPrimitiveParameter(id).SetFromEngineeringValue(value, message)) << message;
  }

  // Members are built in the order in which they stand and destroyed in reverse. The apartment
  // comes first, so that it is there before the link is registered and until everything else is
  // gone.
  const Apartment apartment;
  const std::shared_ptr<StandIn::Journal> journal = std::make_shared<StandIn::Journal>();
  const ComPtr<StandIn::Communication> link{new StandIn::Communication(journal)};
  const std::uint32_t linkCookie = CGIT::Instance().RegisterInterface<IFdtCommunication>(link.Get());
  std::size_t heard = 0;
  Status status;
  CCommunicationProvider provider{status, *this};
  CFFH1AccessSynchron access{provider};

  const CDeviceTables tables;
  RecordingServices services;
  RecordingFrame frame;
  RecordingControls controls;
  RecordingDataSet dataSet;
  FakeUser user;
  CVirtualMemory online{&services, u"", true};
  CVirtualMemory offline{&services, u"", false};
  CParameters parameters;
  // Stands last because it is built on the parameters, the recorders, the status and the access
  // above.
  CFFCommunicationService communication{parameters, frame, services, controls, status, access};
};
