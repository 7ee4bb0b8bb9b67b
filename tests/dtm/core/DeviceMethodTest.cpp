/*
 * Runs a device method inside a complete DTM and watches, through the frame's journal, how
 * controls and connection behave meanwhile. The fixture builds a device whose tables add one
 * method that waits until it is answered or canceled. A test starts it by name or through the
 * action that follows an edit, then searches the journal for the expected lines in order. One test
 * keeps the method busy and ends it with an answer, the other lets it be left by going offline.
 */
#include <gtest/gtest.h>

#include "dtm/DeviceModel/methods/IDeviceMethod.h"
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/documents/FunctionCall.h"
#include "interfaces/EditSessionCommands.h"
#include "platform/com/Apartment.h"
#include "tests/dtm/core/InspectedDtm.h"

namespace {

constexpr ParameterId kSegmentTag = 0x02102000;

/// Runs until it is canceled or the user answers.
struct WaitingMethod : IDeviceMethod {
  void Execute(const Text&) override { WaitForAny({&end}); }
  void Cancel() override { end.Set(); }
  void OnResponse(const Text&) override { end.Set(); }
  bool IsBusy() const override { return isBusy; }

  // Set by a cancel or an answer and waited for in Execute, so either of them ends the method.
  Event end{false};
  std::atomic<bool> isBusy = true;
};

/// A device with a method, which the user can start, and which runs after the first segment was named.
struct DeviceWithMethod : CDeviceTables {
  // Keeps a reference to the test's own pointer, which is filled in later when the methods are
  // added.
  explicit DeviceWithMethod(WaitingMethod*& method) : method(method) {}

  bool AddParameters(CVirtualMemory& onlineStore, CVirtualMemory& offline, ICommonServices& services) const override {
    // Remembered because AddMethods is not given the store but needs a parameter from it.
    // AddParameters therefore has to run first.
    online = &onlineStore;
    services.GetNameLookup().Register(1, u"wait");
    return CDeviceTables::AddParameters(onlineStore, offline, services);
  }
  void AddMethods(COperations& methods) const override {
    auto added = std::make_unique<WaitingMethod>();
    // The pointer is taken before ownership moves to the operations, so it is valid only as long
    // as they keep the method.
    method = added.get();
    methods.AddMethod(1, std::move(added));
    // Ties method 1 to the segment tag, so that the post-edit action of this parameter starts it.
    online->GetPrimitiveParameter(kSegmentTag).EditLinks().postEditActions.push_back({1, &methods});
  }

  WaitingMethod*& method;
  mutable CVirtualMemory* online = nullptr;
};

struct DeviceMethod : testing::Test {
  DeviceMethod() {
    frame.Start(u"maintenance");
    frame.GoOnline();
    frame.Open(kOnlineControlProgId, false);
  }
  ~DeviceMethod() override { frame.Stop(); }

  /// Whether the text comes in a line behind the one found last.
  bool Comes(const char16_t* text) {
    const std::vector<Text>& lines = frame.journal->Lines();
    if (!frame.journal->WaitFor(text, seen)) return false;
    // Moves the position just behind the matching line. Later searches start there, so the order
    // of the calls checks the order of the lines, and one line cannot satisfy two of them.
    while (lines[seen++].find(text) == Text::npos) {
    }
    return true;
  }
  // Requests only the post-edit action of the segment tag, without changing its value, and returns
  // whether it was accepted.
  bool NameSegment() {
    VARIANT_BOOL result = VARIANT_FALSE;
    frame.Dtm<IParameterAccess>()->ManageEditSession(kOnlineApplication, EditSession::kPostEditAction,
                                                     CConversions::ToString(kSegmentTag), &result);
    return result == VARIANT_TRUE;
  }

  const Apartment apartment;
  StandIn::Frame frame;
  WaitingMethod* method = nullptr;
  // Declared after the frame and the method pointer, since it uses both, and so destroyed before
  // them.
  InspectedDtm dtm{frame, [this] { return std::make_unique<DeviceWithMethod>(method); }};
  std::size_t seen = 0;
};

}  // namespace

TEST_F(DeviceMethod, KeepsTheControlsWaitingAndTheConnectionOpen) {
  ASSERT_TRUE(NameSegment());
  EXPECT_TRUE(Comes(u"< 1600 {<MethodPage><UILayoutDescription>"));
  WaitUntilSettled(10000);

  Text document;
  const Text functionCall = BuildFunctionCall(kOfflineFunction);
  frame.Call(u"GetDocumentation", &IDtmDocumentation::GetDocumentation, functionCall, &document);
  EXPECT_TRUE(Comes(u"{Printing is not possible while a method runs on the device.}"));
  // Starts as true, so the false expected below must come from the call.
  VARIANT_BOOL done = VARIANT_TRUE;
  frame.Call(u"PrepareToReleaseCommunication", &IDtm::PrepareToReleaseCommunication, &done);
  EXPECT_TRUE(Comes(u"{The connection stays open until the running method has ended."));
  EXPECT_EQ(done, VARIANT_FALSE);

  // The empty answer reaches OnResponse, which ends the wait; the control is then told that the
  // method is over.
  frame.Call(u"SetMethodResponse", &IMethodInteraction::SetMethodResponse, u"", &done);
  EXPECT_TRUE(Comes(u"< 1601 {}"));
}

TEST_F(DeviceMethod, EndsWhenItCanBeLeft) {
  // Marks the running method as one that may be left, so going offline can end it instead of being
  // held up.
  method->isBusy = false;
  VARIANT_BOOL queued = VARIANT_FALSE;
  // Started by its registered name, unlike the start through the segment tag below.
  frame.Call(u"InvokeMethod", &IMethodInteraction::InvokeMethod, u"", u"wait", &queued);
  EXPECT_EQ(queued, VARIANT_TRUE);
  // The second one never runs, and the control must not wait for it.
  ASSERT_TRUE(NameSegment());
  frame.GoOffline();
  EXPECT_TRUE(Comes(u"< 1601 {}"));
  // Once offline, the action after an edit is refused and starts nothing.
  EXPECT_FALSE(NameSegment());
}
