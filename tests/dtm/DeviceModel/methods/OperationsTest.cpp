#include <gmock/gmock.h>

#include <functional>

#include "dtm/DeviceModel/methods/Operations.h"
#include "tests/dtm/DeviceModel/Recorders.h"

using testing::ElementsAre;

namespace {

/// Keeps what it is told, and runs any code.
class TestMethod : public IDeviceMethod {
 public:
  explicit TestMethod(
      std::vector<Text>& calls, std::function<void()> body = [] {})
      : calls_(calls), body_(std::move(body)) {}
  void Execute(const Text& argument) override {
    calls_.push_back(u"execute " + argument);
    body_();
  }
  void Cancel() override { calls_.push_back(u"cancel"); }
  void OnResponse(const Text& response) override { calls_.push_back(u"response " + response); }
  bool IsBusy() const override { return true; }

 private:
  std::vector<Text>& calls_;
  std::function<void()> body_;
};

TEST(Operations, RunOneMethodAtATime) {
  RecordingServices services;
  COperations operations(services);
  std::vector<Text> calls;
  operations.AddMethod(1, std::make_unique<TestMethod>(calls, [&] {
                         EXPECT_FALSE(operations.IsIdle());
                         EXPECT_TRUE(operations.CallMethod(2, u""));
                         EXPECT_TRUE(operations.CallMethod(2, u"x"));
                         EXPECT_TRUE(operations.OnMethodResponse(u"yes"));
                         EXPECT_TRUE(operations.CancelMethod());
                       }));
  operations.AddMethod(2, std::make_unique<TestMethod>(calls));
  services.names = {{1, u"Reset"}};
  EXPECT_TRUE(operations.CallMethodByName(u"Reset", u"now"));
  EXPECT_THAT(calls, ElementsAre(u"execute now", u"response yes", u"cancel"));
  EXPECT_EQ(services.log.size(), 2u);
  EXPECT_TRUE(services.log[0].starts_with(u"1 Possible endless recursion"));
  EXPECT_TRUE(services.log[1].starts_with(u"0 Possible Corruption"));
  EXPECT_TRUE(operations.IsIdle());

  services.log.clear();
  EXPECT_FALSE(operations.CancelMethod());
  EXPECT_FALSE(operations.OnMethodResponse(u"no"));
  EXPECT_TRUE(operations.CallMethod(3, u""));
  EXPECT_THAT(services.log, ElementsAre(u"1 Corruption in Method Layer | There is a cancel but no method is running.",
                                        u"0 There was a response for a method which is not running | no",
                                        u"0 Access violation! | Method with id 3 does not exist"));
}

TEST(Operations, GoOnAfterAMethodThatThrows) {
  RecordingServices services;
  COperations operations(services);
  std::vector<Text> calls;
  operations.AddMethod(1, std::make_unique<TestMethod>(calls, [] { throw std::runtime_error("broken"); }));
  EXPECT_FALSE(operations.CallMethod(1, u""));
  EXPECT_FALSE(operations.IsMethodRunning());
}

}  // namespace
