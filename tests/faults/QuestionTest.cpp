#include "interfaces/EditSessionCommands.h"
#include "tests/faults/Plant.h"
#include "tests/faults/Walks.h"

namespace {

/// Has the frame disconnect under each message, whose loop serves the thread as that of a box on the screen does.
struct Impatient final : StandIn::IUserDisplay {
  explicit Impatient(StandIn::Frame& frame) : frame(frame) {}

  Text Ask(const Text&) override {
    frame.GoOffline();
    WaitUntilSettled(20);
    return u"buttonOk";
  }
  void OnErrorMessage(const Text&) override {}
  void OnProgress(const Text&, int, bool) override {}
  void OnTransferFinished(bool) override {}
  void OnFunctionsChanged() override {}
  void OnOnlineStateChanged(bool) override {}
  void OnPrint(const Text&) override {}
  void OnSaved(bool) override {}

  StandIn::Frame& frame;
};

TEST(Question, OfTheWorkerLetsTheFrameDisconnect) {
  const Watchdog watchdog(0);
  Plant plant;
  Impatient user(plant.frame);
  plant.frame.display = &user;
  plant.frame.communication->device.blocks.Set(411, {0, 0x99});  // another type of device
  VARIANT_BOOL queued = VARIANT_FALSE;
  plant.frame.Dtm<IParameterAccess>()->ManageEditSession(kOnlineApplication, EditSession::kOpen, {}, &queued);
  plant.Calm();
  plant.frame.display = nullptr;
  EXPECT_EQ(plant.Count(u"frame < UserDialog"), 1);
  EXPECT_FALSE(plant.frame.HasCommunication());
}

}  // namespace
