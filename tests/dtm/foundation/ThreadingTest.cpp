/*
 * Tests the threading layer: the table that hands COM pointers between threads, the lock that
 * follows a logical call across threads, the thread runner, the message decoupler, the progress
 * ticker and the id generator. Frame is the COM object that is called from other threads, and its
 * Save runs whatever function the test gave it. Such calls are carried out on the thread that
 * registered the object, so that thread has to serve messages while it waits. Where order matters,
 * the tests use events or wait until all threads have settled.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <stdexcept>
#include <thread>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Decouplers.h"
#include "dtm/foundation/GIT.h"
#include "dtm/foundation/IdGenerator.h"
#include "dtm/foundation/ProgressTicker.h"
#include "dtm/foundation/Threading.h"
#include "platform/com/Proxy.h"

using testing::ElementsAre;
using Threading::CThreadRunner;
using Threading::ThreadInfo;

namespace {

struct IFrame : IDispatch {
  static constexpr GUID IID = u"{0E1B7C52-3C0A-4B57-8F51-6A1D2D9C7E01}"_guid;
  virtual HRESULT Save() = 0;
};
// Stands in for a Frame on other threads and passes Save on to the thread that owns the object.
// The ProxyClass constant below ties it to IFrame, and an interface without one cannot be handed
// to another thread.
struct FrameProxy : Proxy<IFrame> {
  HRESULT Save() override { return Call(&IFrame::Save); }
};
const ProxyClass<FrameProxy> frameProxy;

// Frame implements this interface but no proxy class exists for it, so asking for it from another
// thread throws ComError.
struct INoProxy : IUnknown {
  static constexpr GUID IID = u"{0E1B7C52-3C0A-4B57-8F51-6A1D2D9C7E02}"_guid;
};

// Frame does not implement this one, so asking for it gives a null pointer instead of an
// exception.
struct INotOffered : IUnknown {
  static constexpr GUID IID = u"{0E1B7C52-3C0A-4B57-8F51-6A1D2D9C7E03}"_guid;
};

struct Frame final : ComObject<IFrame, INoProxy> {
  explicit Frame(std::function<void()> save) : save(std::move(save)) {}
  HRESULT Save() override {
    save();
    return S_OK;
  }
  std::function<void()> save;
};

// Waits for the threads one after the other, so all of them have ended on return. Serving messages
// meanwhile is essential: a thread may be calling an object that lives on this one, and neither
// would get any further otherwise.
void Join(std::initializer_list<const ThreadInfo*> threads) {
  for (const ThreadInfo* thread : threads) WaitForAny({&thread->Ended()}, INFINITE, Serve::Messages);
}

// Records the progress reports and raises an event once there are enough of them. Reports can come
// from the ticker's own thread, hence the lock. A test that waits for the event must set the
// number before it starts the ticker, since with 0 the very first report raises it.
struct Notification : IDTMNotification {
  struct Report {
    Text title;
    int percent;
    bool show;
    bool operator==(const Report&) const = default;
  };
  void SignalError(const Text&) override {}
  void SignalProgress(const Text& title, std::uint16_t percent, bool show) override {
    const CAutoLock lock(section);
    reports.push_back({title, percent, show});
    if (reports.size() >= enough) enoughReports.Set();
  }
  void SignalPrint(std::int32_t, bool) override {}
  void SignalFunctionFinished(const Text&, bool) override {}

  std::size_t enough = 0;
  Threading::CEvent enoughReports{true};
  Threading::CCriticalSection section;
  std::vector<Report> reports;
};

}  // namespace

class IdGeneratorTest : public testing::Test {
 protected:
  // The counter is shared by the whole process, so a test that expects particular ids has to set
  // it first.
  static void SetLastId(std::uint32_t id) { CIdGenerator::lastId_ = id; }
};

TEST(GIT, GivesEachThreadAPointerOfItsOwn) {
  // Registering needs an apartment on the calling thread; without one it fails with 548, as the
  // next test shows.
  const Apartment apartment;
  int saved = 0;
  const ComPtr<IFrame> frame(new Frame([&] { ++saved; }));
  CGIT& git = CGIT::Instance();
  const std::uint32_t cookie = git.RegisterInterface(frame.Get());
  EXPECT_EQ(git.GetInterface<IFrame>(cookie), frame);
  const ThreadInfo thread = CThreadRunner::Run([&] {
    const ComPtr<IFrame> proxy = git.GetInterface<IFrame>(cookie);
    // The owner thread got the object itself above, while this thread gets a proxy. Save through
    // it runs on the owner thread, which is serving messages in Join.
    EXPECT_NE(proxy, frame);
    EXPECT_EQ(proxy->Save(), S_OK);
    EXPECT_THROW(git.GetInterface<INoProxy>(cookie), ComError);
    EXPECT_FALSE(git.GetInterface<INotOffered>(cookie));
  });
  Join({&thread});
  EXPECT_EQ(saved, 1);

  git.Revoke(cookie);
  // The cookie 0 stands for no registration, and revoking it does nothing.
  git.Revoke(0);
  EXPECT_FALSE(git.GetInterface<IFrame>(cookie));
  EXPECT_FALSE(git.GetInterface<IFrame>(0));

  // The owner thread ends together with its apartment, which takes the registration along. The
  // cookie then yields null, and revoking it late is still allowed.
  std::uint32_t orphan = 0;
  const ThreadInfo owner =
      CThreadRunner::Run([&] { orphan = git.RegisterInterface(ComPtr<IFrame>(new Frame({})).Get()); });
  Join({&owner});
  EXPECT_FALSE(git.GetInterface<IFrame>(orphan));
  git.Revoke(orphan);
}

TEST(GIT, RefusesObjectsOfNoApartment) {
  try {
    CGIT::Instance().RegisterInterface(ComPtr<IFrame>(new Frame({})).Get());
    FAIL();
  } catch (const CBaseException& e) {
    EXPECT_EQ(e.GetErrorCode(), 548);
  }
}

// The worker saves while it holds the lock; the frame answers by entering the lock on its own thread.
TEST(LogicalThreadLock, LetsTheOwnersCallsInOnOtherThreads) {
  const Apartment apartment;
  Threading::CLogicalThreadLock dataSet;
  int depth = 0;
  const ComPtr<IFrame> frame(new Frame([&] {
    // This runs on the main thread while the worker holds the lock, and gets in because the call
    // is made on the worker's behalf. Entering twice shows that the lock also nests within such a
    // call.
    const std::lock_guard first(dataSet);
    const std::lock_guard second(dataSet);
    ++depth;
  }));
  const std::uint32_t cookie = CGIT::Instance().RegisterInterface(frame.Get());
  Threading::CEvent locked(false);
  const ThreadInfo worker = CThreadRunner::Run([&] {
    const std::lock_guard lock(dataSet);
    locked.Set();
    CGIT::Instance().GetInterface<IFrame>(cookie)->Save();
    EXPECT_EQ(depth, 1);
    depth = 2;
  });
  // The main thread must not ask for the lock before the worker has it, or the worker would never
  // get to make its call.
  WaitForAny({&locked});
  const std::lock_guard lock(dataSet);  // serves the worker's call first
  // The frame raised the depth from 0 to 1 and the worker then set it to 2 before it let go, so 2
  // proves that the lock came here after the worker was done.
  EXPECT_EQ(depth, 2);
  CGIT::Instance().Revoke(cookie);
}

TEST(LogicalThreadLock, GoesToWaitersInTheirOrder) {
  Threading::CLogicalThreadLock lock;
  std::vector<int> order;
  std::vector<ThreadInfo> threads;
  // Three entries need three exits. After two of them the waiters must still be standing in line,
  // which the empty order below confirms.
  for (int i = 0; i < 3; ++i) lock.lock();
  for (int i = 0; i < 5; ++i) {
    threads.push_back(CThreadRunner::Run([&, i] {
      const std::lock_guard guard(lock);
      order.push_back(i);
    }));
    // Each thread has to be waiting in the queue before the next one starts; otherwise their
    // places would be left to chance.
    ASSERT_TRUE(WaitUntilSettled(5000));
  }
  lock.unlock();
  lock.unlock();
  ASSERT_TRUE(WaitUntilSettled(5000));
  EXPECT_TRUE(order.empty());
  lock.unlock();
  lock.lock();  // a newcomer, behind all five
  EXPECT_THAT(order, ElementsAre(0, 1, 2, 3, 4));
  lock.unlock();
}

TEST(LogicalThreadLock, IsWaitedForWhateverFailsMeanwhile) {
  Threading::CLogicalThreadLock lock;
  lock.lock();
  std::unique_ptr<Dispatcher> dispatcher;
  bool passed = false;
  const ThreadInfo waiter = CThreadRunner::Run([&] {
    // The waiter creates and destroys the dispatcher on its own thread, so the work posted to it
    // runs there, in the middle of the wait for the lock.
    dispatcher = std::make_unique<Dispatcher>();
    const std::lock_guard guard(lock);
    passed = true;
    dispatcher.reset();
  });
  ASSERT_TRUE(WaitUntilSettled(5000));
  // The exception is raised inside the waiting thread. It must neither end the wait nor let the
  // thread through without the lock.
  dispatcher->Post([] { throw std::runtime_error("work"); });
  ASSERT_TRUE(WaitUntilSettled(5000));
  EXPECT_FALSE(passed);
  lock.unlock();
  Join({&waiter});
  EXPECT_TRUE(passed);
}

TEST(ThreadRunner, OutlivesFailuresAndDropsItsObjectsInTheApartment) {
  bool dropped = false;
  // A shared pointer made with a deleter runs it even for a null pointer, so this serves as a hook
  // for the moment when the last owner goes. Getting a remote reference to a new object there
  // shows that the thread's apartment still exists.
  std::shared_ptr<void> held(nullptr, [&](void*) {
    EXPECT_NO_THROW(RemoteObject::Of(ComPtr<IFrame>(new Frame({})).Get(), IFrame::IID));
    dropped = true;
  });
  // Moving the pointer into the function leaves the thread as its last owner.
  const ThreadInfo thread = CThreadRunner::Run([held = std::move(held)] { throw std::runtime_error("lost"); });
  Join({&thread});
  EXPECT_TRUE(dropped);
}

TEST(MessageDecoupler, ClosesOnceAndDropsWhatComesBehind) {
  std::vector<int> seen;
  std::unique_ptr<CMessageDecoupler> decoupler;
  decoupler = std::make_unique<CMessageDecoupler>([&] { seen.push_back(0); });
  decoupler->Post([] { throw std::runtime_error("work"); });  // must not leave the frame's message loop
  decoupler->Post([&] { seen.push_back(1); });
  // The close request queues behind the work already posted, so 1 is seen before the handler's 0.
  // The second request and the work posted after it are dropped.
  decoupler->PostCloseRequest();
  decoupler->PostCloseRequest();
  decoupler->Post([&] { seen.push_back(2); });
  EXPECT_TRUE(seen.empty());
  PumpMessages();
  EXPECT_THAT(seen, ElementsAre(1, 0));

  // The handler destroys the decoupler while a second request is outstanding, and that request
  // must not touch the object any more.
  decoupler = std::make_unique<CMessageDecoupler>([&] { decoupler.reset(); });
  decoupler->PostCloseRequest();
  decoupler->PostCloseRequest();
  PumpMessages();
  EXPECT_FALSE(decoupler);
}

TEST(ProgressTicker, StepsUntilItIsStopped) {
  Notification notification;
  CProgressTicker ticker(&notification);
  // A stop without a run must not be remembered, or the run started next would end at once.
  ticker.StopProgress();  // must not end the next run
  notification.enough = 7;
  EXPECT_TRUE(ticker.RunProgress(1, 30, u"Title"));
  EXPECT_FALSE(ticker.RunProgress(1, 10, u"Other"));
  WaitForAny({&notification.enoughReports});
  ticker.StopProgress();
  // Steps of 30 give 0, 30, 60 and 90; the next would be 120 and is capped at 100. The following
  // round starts at 30, not 0. These are the seven reports waited for above.
  const int percents[] = {0, 30, 60, 90, 100, 30, 60};
  for (std::size_t i = 0; i < std::size(percents); ++i) {
    EXPECT_EQ(notification.reports[i], (Notification::Report{u"Title", percents[i], true})) << i;
  }
  // Stopping adds a last report of 100 that tells the receiver to hide the display.
  EXPECT_EQ(notification.reports.back(), (Notification::Report{u"Title", 100, false}));

  try {
    ticker.RunProgress(1, 150, u"Title");
    FAIL();
  } catch (const CBaseException& e) {
    EXPECT_EQ(e.GetErrorCode(), 551);
    EXPECT_EQ(e.GetMessage(), u"dwPercentStep=150");
  }
}

TEST(ProgressTicker, FollowsTheTime) {
  Notification notification;
  CProgressTicker ticker(&notification, false);
  Threading::CEvent finished(true);
  EXPECT_TRUE(ticker.RunTimedProgress(10, 400, u"Title", [&] { finished.Set(); }));
  EXPECT_EQ(WaitForAny({&finished}, 5000), 0u);
  ticker.StopProgress();
  // The exact number of reports depends on scheduling, so the test asks for a minimum, for 0 and
  // 100 at the ends, and for values that never fall. Equal neighbours are allowed.
  EXPECT_GE(notification.reports.size(), 3u);
  EXPECT_EQ(notification.reports.front().percent, 0);
  EXPECT_EQ(notification.reports.back().percent, 100);
  EXPECT_TRUE(std::ranges::is_sorted(notification.reports, {}, &Notification::Report::percent));
}

TEST_F(IdGeneratorTest, NeverGivesZero) {
  // The next id is the largest 32-bit value. The one after it would wrap to 0, which is skipped,
  // so counting goes on with 1.
  SetLastId(0xFFFFFFFE);
  EXPECT_EQ(CIdGenerator::GetId(), 0xFFFFFFFF);
  EXPECT_EQ(CIdGenerator::GetId(), 1u);
  EXPECT_EQ(CIdGenerator::GetId(), 2u);
}

TEST_F(IdGeneratorTest, MakesGuidTexts) {
  const Text id = CIdGenerator::CreateGuidString();
  // 32 hexadecimal digits and 4 hyphens, with no braces around them.
  EXPECT_EQ(id.size(), 36u);
  EXPECT_NE(GUID::Parse(id), GUID{});
  EXPECT_EQ(id.view().find_first_not_of(u"0123456789abcdef-"), Text::npos);
  EXPECT_NE(id, CIdGenerator::CreateGuidString());
}
