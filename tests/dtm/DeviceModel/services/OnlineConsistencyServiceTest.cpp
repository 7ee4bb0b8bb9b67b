#include "dtm/DeviceModel/services/OnlineConsistencyService.h"
#include "tests/dtm/DeviceModel/ConnectedDevice.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

struct OnlineConsistencyServiceTest : ConnectedDevice {
  /// What the open controls see of the run, apart from the communication.
  std::vector<Text> Run() {
    controls.told.clear();
    frame.progress = nullptr;
    const auto result = consistency.CreateConsistentOnlineDataSet();
    EXPECT_EQ(controls.told.back() == u"all 142 success", result == COnlineConsistencyService::Result::Succeeded);
    std::erase_if(controls.told, [](const Text& line) { return line.starts_with(u"all 1 "); });
    return controls.told;
  }
  /// Does it as soon as the device is accessed in this way.
  void When(const Text& access, const std::function<void()>& action) {
    journal->onLine = [access, action](const Text& line) {
      if (line == u"device < " + access) action();
    };
  }

  COnlineConsistencyService consistency{communication, online, frame, controls};
};

}  // namespace

TEST_F(OnlineConsistencyServiceTest, ReadsWhatOthersDependOn) {
  EXPECT_FALSE(consistency.IsEnabled());
  EXPECT_THAT(Run(), ElementsAre(u"all 141 ", u"all 140 0", u"all 140 12", u"all 140 25", u"all 140 37", u"all 140 50",
                                 u"all 140 62", u"all 140 75", u"all 140 87", u"all 140 100", u"all 140 100",
                                 u"all 142 success"));
  EXPECT_EQ(frame.progress, u"0 12 25 37 50 62 75 87 100 100 [100]");
  EXPECT_THAT(Accesses(), ElementsAre(u"read 2002", u"read 2102", u"read 2202", u"read 2302", u"read 2402",
                                      u"read 2502", u"read 2602", u"read 2702"));
  EXPECT_TRUE(consistency.IsEnabled());

  for (const ParameterId id : online.GetParameterIdsWithUpdaters()) {
    communication.GetCommunicationOptimizer().IsReadNeeded(id);  // somebody else reads them
  }
  EXPECT_THAT(Run(), ElementsAre(u"all 141 ", u"all 140 0", u"all 140 100", u"all 142 success"));
  EXPECT_THAT(Accesses(), IsEmpty());
}

TEST_F(OnlineConsistencyServiceTest, CanBeCanceled) {
  consistency.Enable();
  consistency.RequestCancel();
  EXPECT_THAT(Run(), ElementsAre(u"all 140 100", u"all 142 canceled"));
  EXPECT_THAT(Accesses(), IsEmpty());
  EXPECT_FALSE(consistency.IsEnabled());

  When(u"read 2102", [&] { consistency.RequestCancel(); });
  EXPECT_THAT(
      Run(), ElementsAre(u"all 141 ", u"all 140 0", u"all 140 12", u"all 140 25", u"all 140 100", u"all 142 canceled"));
  EXPECT_THAT(Accesses(), ElementsAre(u"read 2002", u"read 2102"));

  journal->onLine = nullptr;
  Run();
  EXPECT_THAT(Accesses(), SizeIs(8)) << "a canceled run leaves no value out of the next one";
  EXPECT_TRUE(consistency.IsEnabled());
}

TEST_F(OnlineConsistencyServiceTest, OneRefusedValueDoesNotKeepTheUserFromTheOthers) {
  Refuse(u"2102");
  EXPECT_THAT(Run(), Contains(u"all 142 success"));
  EXPECT_THAT(Accesses(), SizeIs(8));
  EXPECT_THAT(frame.errors, SizeIs(1));
  EXPECT_TRUE(consistency.IsEnabled());
}

TEST_F(OnlineConsistencyServiceTest, ReadsOnBehindAnAnswerThatIsTooShort) {
  Treat(u"2102", {.kind = StandIn::Treatment::AnswerShort, .bytes = 1});
  EXPECT_THAT(Run(), Contains(u"all 142 error"));
  EXPECT_THAT(Accesses(), SizeIs(8));
  EXPECT_FALSE(consistency.IsEnabled());
  EXPECT_FALSE(consistency.IsRunDue()) << "it would fail again";
  consistency.ForgetFailure();
  EXPECT_TRUE(consistency.IsRunDue());
}

TEST_F(OnlineConsistencyServiceTest, DoesNotClaimWhatItDidNotRead) {
  Lose(u"2102");
  EXPECT_THAT(Run(), Contains(u"all 142 error"));
  EXPECT_THAT(Accesses(), SizeIs(2));
  EXPECT_FALSE(consistency.IsEnabled());

  link->TreatAllWell();
  access.SetTimeLimits({.initiatePause = 1});
  When(u"read 2102", [&] { consistency.Disable(); });  // as for another device
  EXPECT_THAT(Run(), Contains(u"all 142 success"));
  EXPECT_FALSE(consistency.IsEnabled());

  status.state = DtmState::Configured;
  provider.Terminate();
  EXPECT_THAT(Run(), ElementsAre(u"all 141 ", u"all 140 0", u"all 140 100", u"all 142 error"));
}
