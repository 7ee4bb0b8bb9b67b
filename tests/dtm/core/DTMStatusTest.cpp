/*
 * Checks an object that holds the state of a DTM, decides which calls that state allows and tells
 * user controls about changes. The fixture connects it to a recorder that keeps each notification
 * as text. Calls from the frame are checked at once, while calls to the frame are restricted only
 * after the newer FDT version has been set. The last two tests compare the recorded texts to show
 * when a notification is left out.
 */
#include <gmock/gmock.h>

#include "dtm/core/DTMStatus.h"
#include "dtm/foundation/BaseException.h"

namespace {

using enum DtmState;
using testing::ElementsAre;
using testing::IsEmpty;

struct Controls : IUIManager {
  void NotifyAll(std::int32_t kind, const Text& text) override {
    EXPECT_EQ(kind, UpdateKind::kDtmInfo);
    heard.push_back(text.ToUtf8());
  }
  void NotifyControl(const Text&, std::int32_t, const Text&) override {}
  bool HasControl(const Text&, std::int32_t) const override { return false; }
  bool RequestOpenControl(std::int32_t) override { return false; }

  // Returns what was recorded and leaves the list empty, so the next step sees its own
  // notifications only.
  std::vector<std::string> Take() { return std::exchange(heard, {}); }
  std::vector<std::string> heard;
};

struct DTMStatus : testing::Test {
  // Declared before the status, which is built with it, so it is also destroyed after it.
  Controls controls;
  // The interval of one hour cannot pass during a test, so the results don't depend on how fast it
  // runs.
  CDTMStatus status{controls, [] { return Text(u"T1"); }, std::chrono::hours(1)};
};

/// The refusal's message; empty when the call is allowed.
template <typename Call>
Text Refusal(Call call) {
  try {
    call();
    return {};
  } catch (const CBaseException& refusal) {
    EXPECT_EQ(refusal.GetErrorCode(), 525);
    return refusal.GetMessage();
  }
}

}  // namespace

TEST_F(DTMStatus, RefusesCallsThatTheStateDoesNotAllow) {
  EXPECT_EQ(Refusal([&] { status.VerifyCondition(DtmCallCondition::Config); }), u"IDtm::Config [State:Up]");
  EXPECT_EQ(Refusal([&] { status.VerifyCondition(DtmCallCondition::PersistLoad); }), u"");

  // Walks the legal road to Online, where writing to the device is allowed but changing the
  // language is not.
  for (const DtmState state : {ExistingCreated, Running, Configured, CommunicationSet, GoingOnline, Online}) {
    status.SetState(state);
  }
  EXPECT_EQ(Refusal([&] { status.VerifyCondition(DtmCallCondition::DeviceDataWriteRequest); }), u"");
  EXPECT_EQ(Refusal([&] { status.VerifyCondition(DtmCallCondition::SetLanguage); }),
            u"IDtm::SetLanguage [State:Online]");
}

TEST_F(DTMStatus, RefusesCallsToFramesOfTheNewerVersionOnly) {
  // Run again after each change below, so the same call is judged under a different version or
  // state.
  const auto lock = [&] { status.VerifyOutgoingCondition(FrameCallCondition::ContainerLockDataSet); };
  EXPECT_FALSE(status.IsFdtVersion121());
  EXPECT_EQ(Refusal(lock), u"");

  status.SetFdtVersion(kFdt121);
  EXPECT_TRUE(status.IsFdtVersion121());
  EXPECT_EQ(Refusal(lock), u"IFdtContainer::LockDataSet [State:Up]");
  status.SetState(ExistingCreated);
  status.SetState(Running);
  EXPECT_EQ(Refusal(lock), u"");
  EXPECT_EQ(Refusal([&] { status.VerifyOutgoingCondition(FrameCallCondition::Topology); }),
            u"IFdtTopology [State:Running]");

  // A number other than that of the newer version counts as not being it.
  status.SetFdtVersion(static_cast<EFdtVersion>(7));
  EXPECT_FALSE(status.IsFdtVersion121());
}

TEST_F(DTMStatus, TellsTheControlsEachChangeOnce) {
  status.ResetDirty();
  // The second round sets the same values again and must add no notification.
  // SetPrivateDialogEnabled also returns whether something changed: true in round 0, false in
  // round 1.
  for (int i = 0; i < 2; ++i) {
    status.SetDataSetState(kDataSetAllDataLoaded);
    status.SetIsModifiedInDevice(true);
    EXPECT_EQ(status.SetPrivateDialogEnabled(true), i == 0);
    status.SetIsCommunicating(true);
  }
  EXPECT_THAT(controls.Take(),
              ElementsAre("<DTMInfo dataSetState='allDataLoaded' />", "<DTMInfo modifiedInDevice='1' />",
                          "<DTMInfo isPrivateDialogEnabled='1' />", "<DTMInfo isCommunicating='1' />"));
  EXPECT_TRUE(status.IsDirty());
}

TEST_F(DTMStatus, ReportsActivityOncePerInterval) {
  using enum CommunicationActivity;
  const std::string on = "<DTMInfo isCommunicating='1' />";
  const std::string off = "<DTMInfo isCommunicating='0' />";
  // One status goes through all steps, so each result depends on those before. Stopped at the
  // start changes nothing. Started reports at once and its repetition is silent. The first Active
  // reports again, and the second falls into the same interval. After Stopped has reported 0,
  // Active reports at once, although the hour has not passed.
  const struct {
    CommunicationActivity activity;
    std::vector<std::string> told;
  } steps[] = {{Stopped, {}}, {Started, {on}},  {Started, {}}, {Active, {on}},
               {Active, {}},  {Stopped, {off}}, {Active, {on}}};
  for (const auto& step : steps) {
    status.SetCommunicationActivity(step.activity);
    EXPECT_EQ(controls.Take(), step.told);
  }
}
