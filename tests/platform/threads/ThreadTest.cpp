/*
 * Checks the events, mutexes, dispatchers and message loops that threads here work with, and
 * WaitUntilSettled, which tells when nothing is left to do. Work posted to a Dispatcher runs on
 * the thread that made it, once that thread serves its messages. Many tests let threads pass work
 * on and then require exact counts, so a lost wake-up or a report of idleness given too early
 * shows up.
 */
#include <gmock/gmock.h>

#include <atomic>
#include <stdexcept>
#include <thread>

#include "platform/threads/Thread.h"

using testing::ElementsAre;

TEST(WaitForAny, ObtainsTheLowestThatIsSignalled) {
  // The first argument makes an event manual-reset, the second sets it from the start. The first
  // wait therefore uses up second, while third stays signalled until Reset.
  Event first(false), second(false, true), third(true, true);
  EXPECT_EQ(WaitForAny({&first, &second, &third}), 1u);
  EXPECT_EQ(WaitForAny({&first, &second, &third}), 2u);
  EXPECT_EQ(WaitForAny({&first, &second, &third}), 2u);
  third.Reset();
  EXPECT_EQ(WaitForAny({&first, &second, &third}, 0), WAIT_TIMEOUT);
  EXPECT_EQ(WaitForAny({&first, &second, &third}, 5), WAIT_TIMEOUT);

  const Thread setter = StartThread([&] { first.Set(); });
  EXPECT_EQ(WaitForAny({&first, &second, &third}), 0u);
  EXPECT_EQ(WaitForAny({&setter.Ended()}), 0u);
}

TEST(WaitForAny, AutoResetEventLetsOneWaiterPass) {
  Event event(false), stop(true);
  std::atomic<int> passed = 0;
  std::vector<Thread> waiters;
  for (int i = 0; i < 4; ++i) {
    waiters.push_back(StartThread([&] {
      while (WaitForAny({&event, &stop}) == 0) ++passed;
    }));
  }
  // Each Set must let exactly one of four waiters through. Settling first gives that waiter time
  // to count, so passed equals i in each round.
  for (int i = 1; i <= 100; ++i) {
    event.Set();
    ASSERT_TRUE(WaitUntilSettled(5000));
    ASSERT_EQ(passed, i);
  }
  stop.Set();
  for (const Thread& waiter : waiters) WaitForAny({&waiter.Ended()});
}

TEST(Mutex, IsTheOwnersUntilItEnds) {
  Mutex mutex;
  // The owner may wait again without blocking, but then has to release as often: after two waits
  // and one release the mutex is still held.
  EXPECT_TRUE(mutex.Wait(0));
  EXPECT_TRUE(mutex.Wait(0));
  mutex.Release();
  Event tried(false);
  const Thread other = StartThread([&] {
    EXPECT_FALSE(mutex.Wait(1));
    mutex.Release();  // not the owner
    EXPECT_FALSE(mutex.Wait(0));
    tried.Set();
    EXPECT_TRUE(mutex.Wait());  // and never releases it
  });
  WaitForAny({&tried});
  EXPECT_TRUE(mutex.Wait(0));
  mutex.Release();
  mutex.Release();
  WaitForAny({&other.Ended()});
  // The other thread ended as the owner, and the mutex must be obtainable all the same.
  EXPECT_TRUE(mutex.Wait());
}

TEST(Dispatcher, RunsWorkInOrderOnItsThread) {
  std::vector<int> seen;
  Dispatcher dispatcher;
  const auto home = std::this_thread::get_id();
  for (int sender = 0; sender < 2; ++sender) {
    const Thread thread = StartThread([&, sender] {
      for (int i = 0; i < 100; ++i) {
        dispatcher.Post([&, value = sender * 100 + i] {
          EXPECT_EQ(std::this_thread::get_id(), home);
          seen.push_back(value);
        });
      }
    });
    WaitForAny({&thread.Ended()});
    EXPECT_EQ(seen.size(), sender * 100u);  // a plain wait serves nothing
    PumpMessages();
  }
  ASSERT_EQ(seen.size(), 200u);
  // The second sender's values begin at 100, so a sorted list means that both senders' work ran in
  // the order it was posted.
  EXPECT_TRUE(std::ranges::is_sorted(seen));
}

TEST(Dispatcher, TakesItsWorkWithIt) {
  const auto held = std::make_shared<int>();
  auto dispatcher = std::make_unique<Dispatcher>();
  dispatcher->Post([&] { dispatcher.reset(); });  // work may destroy its dispatcher
  dispatcher->Post([held] { FAIL(); });
  PumpMessages();
  EXPECT_FALSE(dispatcher);
  // The second piece of work was dropped without running, and what it had captured was released
  // with it.
  EXPECT_EQ(held.use_count(), 1);
}

TEST(MessageLoop, QuitWaitsForWhatCameBeforeAndSurvivesNestedWaits) {
  std::vector<int> seen;
  Dispatcher dispatcher;
  // The nested PumpMessages serves the queued 1 and then the new 2, before 3 is added. If it
  // swallowed the quit, RunMessageLoop would not return.
  dispatcher.Post([&] {
    PostQuit();
    dispatcher.Post([&] { seen.push_back(2); });
    PumpMessages();  // must leave the quit to the loop
    seen.push_back(3);
  });
  dispatcher.Post([&] { seen.push_back(1); });
  RunMessageLoop();
  EXPECT_THAT(seen, ElementsAre(1, 2, 3));

  std::atomic<int> served = 0;
  Event ready(false);
  std::unique_ptr<Dispatcher> remote;
  Thread thread = StartThread([&] {
    // Made on this thread, so that its work is served by the loop below, and destroyed here as
    // well once the loop has ended.
    remote = std::make_unique<Dispatcher>();
    ready.Set();
    RunMessageLoop();
    remote.reset();
  });
  WaitForAny({&ready});
  remote->Post([&] { ++served; });
  // The work was posted before the quit, so it must still be served: served ends at 1.
  thread.PostQuit();
  WaitForAny({&thread.Ended()});
  EXPECT_EQ(served, 1);
}

TEST(MessageLoop, FailureOfWorkReachesWhoServesIt) {
  Dispatcher dispatcher;
  dispatcher.Post([] { throw std::runtime_error("work"); });
  EXPECT_THROW(PumpMessages(), std::runtime_error);
  // The work that threw no longer counts as pending, so the system is settled at once.
  EXPECT_TRUE(WaitUntilSettled(0));
}

// Work runs through three threads and back here; at no moment may the system look idle before all of it is done.
TEST(WaitUntilSettled, SeesWorkOnItsWay) {
  Event items(false), stop(true);
  std::atomic<int> rounds = 0, last = 0;
  Dispatcher home;
  Event relay(false);
  // One round goes from items through this thread to relay, from there through the second thread
  // to home, whose work runs on the waiting test thread and sets items again.
  const Thread first = StartThread([&] {
    while (WaitForAny({&items, &stop}) == 0) relay.Set();
  });
  const Thread second = StartThread([&] {
    while (WaitForAny({&relay, &stop}) == 0) {
      home.Post([&] {
        // Every 50th round stops the chain, so after the i-th start last must be i * 50. A smaller
        // number would mean that settling was reported midway.
        if (++rounds % 50 != 0)
          items.Set();
        else
          last = rounds.load();
      });
    }
  });
  for (int i = 1; i <= 20; ++i) {
    items.Set();
    ASSERT_TRUE(WaitUntilSettled(10000));
    ASSERT_EQ(last, i * 50);
  }

  // A thread that waits with a limit has something to do yet.
  const Thread timed = StartThread([&] { WaitForAny({&stop}, 30); });
  // The wait of 30 ms is still running after 5 ms, so the system does not count as settled; the
  // longer call sees it end.
  EXPECT_FALSE(WaitUntilSettled(5));
  EXPECT_TRUE(WaitUntilSettled(10000));
  stop.Set();
  for (const Thread* thread : {&first, &second, &timed}) WaitForAny({&thread->Ended()});
}

TEST(WaitUntilSettled, NoticesThatQueuedWorkIsDropped) {
  auto dispatcher = std::make_unique<Dispatcher>();
  dispatcher->Post([] {});
  const auto start = std::chrono::steady_clock::now();
  // Nobody serves the queued work, so only the reset below can end this wait. Its limit of 20 s
  // lies above the 10 s allowed at the end, so running into the limit fails the test.
  std::thread asking([] { EXPECT_TRUE(WaitUntilSettled(20000)); });
  std::this_thread::sleep_for(std::chrono::milliseconds(10));  // it waits by now
  dispatcher.reset();
  asking.join();
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
}

// The end of a thread is what another one has waited for, to go on.
TEST(WaitUntilSettled, SeesThatSomebodyGoesOn) {
  for (int i = 0; i < 20; ++i) {
    Event end(true);
    std::atomic<bool> hasGoneOn = false;
    const Thread first = StartThread([&] { WaitForAny({&end}); });
    // The chain starts with the work posted to home, which WaitUntilSettled serves itself. The
    // first thread ends, this one wakes, and its short sleep leaves a gap in which idleness might
    // be reported too early.
    const Thread second = StartThread([&] {
      WaitForAny({&first.Ended()});
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      hasGoneOn = true;
    });
    Dispatcher home;
    home.Post([&] { end.Set(); });
    EXPECT_TRUE(WaitUntilSettled(10000));
    EXPECT_TRUE(hasGoneOn);
    WaitForAny({&second.Ended()});
  }
}
