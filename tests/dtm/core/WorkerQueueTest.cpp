/*
 * Checks in which order a worker queue handles its items, and how stopping, pausing and removing
 * treat those that wait or are in progress. Item 0 holds the worker at a gate, so a test can
 * arrange the queue meanwhile and the outcome does not hang on timing.
 */
#include <gmock/gmock.h>

#include <memory>

#include "dtm/core/WorkerQueue.h"

using testing::ElementsAre;

namespace {

/// The worker writes the numbers that it gets, and waits for the gate at number 0.
struct WorkerQueue : testing::Test {
  using Item = std::unique_ptr<int>;
  static Item Make(int number) { return std::make_unique<int>(number); }

  std::vector<int> done;
  Threading::CEvent atGate{false};
  Threading::CEvent gate{true};
  // Declared last so that it is destroyed first, since its worker uses the members above.
  Threading::CWorkerQueue<Item> queue{[this](Item& item) {
    if (*item == 0) {
      atGate.Set();
      WaitForAny({&gate});
    }
    done.push_back(*item);
    if (*item < 0) throw std::runtime_error("negative");
  }};
};

}  // namespace

TEST_F(WorkerQueue, RunsWhatIsQueuedBeforeItStops) {
  EXPECT_FALSE(queue.Add(Make(9)));
  queue.Start();
  queue.Start();
  EXPECT_TRUE(queue.Add(Make(0)));
  WaitForAny({&atGate});
  queue.Add(Make(1));
  queue.Add(Make(-2));
  queue.AddFront(Make(3));
  queue.Add(Make(4));
  // Item 0 is in progress and no longer counts; 1, -2, 3 and 4 wait.
  EXPECT_EQ(queue.GetSize(), 4);
  const auto removed = queue.RemoveIf([](const Item& item) { return *item == 1; });
  ASSERT_EQ(removed.size(), 1);
  EXPECT_EQ(*removed[0], 1);
  gate.Set();
  queue.Stop();
  // 3 was put in front, 1 was removed, and the exception at -2 did not keep 4 from running.
  EXPECT_THAT(done, ElementsAre(0, 3, -2, 4));
  EXPECT_FALSE(queue.AddFront(Make(9)));

  queue.Start();
  queue.Add(Make(5));
  queue.Stop();
  EXPECT_THAT(done, ElementsAre(0, 3, -2, 4, 5));
}

TEST_F(WorkerQueue, EndsAPauseOnlyWhenAskedTo) {
  EXPECT_FALSE(queue.Pause(INFINITE)) << "it is not running";
  queue.Resume();
  queue.Start();
  queue.Add(Make(0));
  WaitForAny({&atGate});
  EXPECT_FALSE(queue.Pause(0)) << "an item is in progress";
  gate.Set();
  EXPECT_TRUE(queue.Pause(INFINITE));
  queue.Add(Make(1));
  // The Pause that ran out of time counts too, so two are in force. This ends one, and item 1
  // still has to wait.
  queue.Resume();
  EXPECT_TRUE(queue.Pause(10)) << "the other pause goes on";
  EXPECT_THAT(done, ElementsAre(0));
  queue.Resume();
  queue.Resume();
  queue.Stop();
  EXPECT_THAT(done, ElementsAre(0, 1));

  queue.Start();
  EXPECT_TRUE(queue.Pause(INFINITE));
  queue.Add(Make(2));
  // Ends the pause as well, and item 2 still runs.
  queue.Stop();
  EXPECT_THAT(done, ElementsAre(0, 1, 2));
}

TEST_F(WorkerQueue, ServesItsHandlerWhileItWaits) {
  Dispatcher here;
  Threading::CEvent answered(false);
  Threading::CWorkerQueue<int> asking([&](int& number) {
    here.Post([&] {
      done.push_back(number);
      answered.Set();
      throw std::runtime_error("not the business of who waits");
    });
    WaitForAny({&answered});
  });
  asking.Start();
  asking.Add(1);
  // Has to serve this thread's messages while it waits, because the handler waits for work posted
  // here.
  EXPECT_TRUE(asking.Pause(INFINITE));
  asking.Resume();
  asking.Add(2);
  asking.Stop();
  EXPECT_THAT(done, ElementsAre(1, 2));
}

TEST(WorkerQueueEnd, DropsWhatHasNotBegun) {
  const auto waiter = std::make_shared<int>();
  {
    Threading::CWorkerQueue<std::shared_ptr<int>> queue([](auto&) { FAIL(); });
    queue.Start();
    EXPECT_TRUE(queue.Pause(INFINITE));
    queue.Add(waiter);
  }
  // The queue ended while paused and without Stop, so its copy is gone and the handler was not
  // called.
  EXPECT_EQ(waiter.use_count(), 1);
}
