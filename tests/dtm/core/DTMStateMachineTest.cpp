/*
 * Drives a state machine through its changes and checks which it accepts, what it reports and how
 * it treats observers. The first tests compare every pair of states with a table and look at the
 * refusal's text. The next ones register observers for a state or for one exact change and compare
 * what they hear, including observers that throw, unregister or change the state themselves. The
 * last two use several threads: unregistering must wait for a running call, and the reported
 * changes must form one chain.
 */
#include <gmock/gmock.h>

#include "dtm/core/DTMStateMachine.h"
#include "dtm/foundation/BaseException.h"
#include "interfaces/Proxies.h"

namespace {

using enum DtmState;
using testing::ElementsAre;

constexpr int kStates = 12;

// Hands each change to a function, so that a test can react with a lambda. The machine is given
// the address of such an object, so it has to stay alive until it is unregistered or the machine
// makes no more changes.
struct Observer : IStateObserver {
  explicit Observer(std::function<void(DtmState, DtmState, const Text&)> run) : run(std::move(run)) {}
  void OnStateChanged(DtmState oldState, DtmState newState, const Text& reason) override {
    run(oldState, newState, reason);
  }
  std::function<void(DtmState, DtmState, const Text&)> run;
};

// Takes the states one after another. A refused step throws out of here and fails the test, so the
// list has to be a legal road from the machine's current state.
void Enter(CDTMStateMachine& machine, std::initializer_list<DtmState> states) {
  for (const DtmState state : states) machine.SetState(state, {});
}

constexpr std::initializer_list<DtmState> kToCommunicationSet = {ExistingCreated, Running, Configured,
                                                                 CommunicationSet};

}  // namespace

TEST(DTMStateMachine, AllowsTheLegalChangesOnly) {
  // Row: current state, column: requested state, both from Up to Zombie.
  const char* const allowed[kStates] = {"010100000000", "001000000000", "000010000001", "000010000000",
                                        "000001000000", "000000000111", "000000010010", "000000100010",
                                        "000000010010", "000000000001", "000001001000", "010100000000"};
  // The road at index i ends in the state with number i, starting from Up. Index 6, for example,
  // goes through Online (7) to GoingOffline (6). The first road is empty because a new machine is
  // already in Up.
  const std::initializer_list<DtmState> roads[kStates] = {
      {},
      {NewCreated},
      {NewCreated, NewEnabled},
      {ExistingCreated},
      {ExistingCreated, Running},
      {ExistingCreated, Running, Configured},
      {ExistingCreated, Running, Configured, CommunicationSet, GoingOnline, Online, GoingOffline},
      {ExistingCreated, Running, Configured, CommunicationSet, GoingOnline, Online},
      {ExistingCreated, Running, Configured, CommunicationSet, GoingOnline},
      {ExistingCreated, Running, Configured, Destroyed},
      {ExistingCreated, Running, Configured, CommunicationSet},
      {ExistingCreated, Running, Configured, Zombie}};
  for (int from = 0; from < kStates; ++from) {
    for (int to = 0; to < kStates; ++to) {
      // Each pair gets a new machine, since an accepted change would spoil the starting point of
      // the next pair.
      CDTMStateMachine machine;
      Enter(machine, roads[from]);
      // Stops the test if a road misses its state, because the results after it would belong to
      // another row.
      ASSERT_EQ(static_cast<int>(machine.GetState()), from);
      bool accepted = true;
      try {
        machine.SetState(static_cast<DtmState>(to), {});
      } catch (const CBaseException& refusal) {
        EXPECT_EQ(refusal.GetErrorCode(), 518);
        accepted = false;
      }
      // Asking for the current state is accepted too, although the table has 0 on its diagonal.
      // From Configured (5), the row "000000000111" allows 9, 10 and 11, and 5 itself passes
      // through the first condition.
      EXPECT_EQ(accepted, from == to || allowed[from][to] == '1') << from << " -> " << to;
      // A refusal must leave the state as it was.
      EXPECT_EQ(static_cast<int>(machine.GetState()), accepted ? to : from);
    }
  }
}

TEST(DTMStateMachine, NamesTheRefusedChange) {
  CDTMStateMachine machine;
  try {
    machine.SetState(Configured, {});
    FAIL();
  } catch (const CBaseException& refusal) {
    EXPECT_EQ(refusal.GetMessage(), u"Up -> Configured");
  }
}

TEST(DTMStateMachine, TellsObserversWhatTheyAskedForInTheirOrder) {
  CDTMStateMachine machine;
  std::vector<std::string> heard;
  const auto listener = [&](const char* name) {
    return Observer([&heard, &machine, name](DtmState from, DtmState to, const Text& reason) {
      // The machine is already in the new state when it calls its observers.
      EXPECT_EQ(machine.GetState(), to);
      heard.push_back(name + (": " + CDTMStateMachine::GetStateName(from).ToUtf8()) + ", " + reason.ToUtf8());
    });
  };
  Observer connected = listener("connected"), online = listener("online"), set = listener("set"),
           gone = listener("gone");
  // Registered ahead of the observer named online: its exception must neither keep that one from
  // being called nor come out of SetState.
  Observer failing([](DtmState, DtmState, const Text&) { throw CBaseException(Here(), 512); });
  // Bound to one exact change, so it stays silent when Online is reached from GoingOffline further
  // down.
  machine.RegisterTrigger(GoingOnline, Online, &connected);
  const auto registration = machine.RegisterObserver(Online, &gone);
  machine.RegisterObserver(Online, &failing);
  machine.RegisterObserver(Online, &online);
  machine.RegisterObserver(CommunicationSet, &set);
  machine.Unregister(registration);
  // A number that was never given out is ignored.
  machine.Unregister(registration + 100);

  Enter(machine, kToCommunicationSet);
  Enter(machine, {GoingOnline, Online, GoingOffline, Online});
  machine.SetState(CommunicationSet, u"cut");
  // Repeating the current state is no change, so "again" is missing from the expected list.
  machine.SetState(CommunicationSet, u"again");
  EXPECT_THAT(heard, ElementsAre("set: Configured, ", "connected: GoingOnline, ", "online: GoingOnline, ",
                                 "online: GoingOffline, ", "set: Online, cut"));
}

TEST(DTMStateMachine, AnObserverMayChangeTheStateAndLeave) {
  CDTMStateMachine machine;
  std::vector<DtmState> heard;
  std::uint32_t registration = 0;
  Observer reacting([&](DtmState, DtmState, const Text&) {
    // The observer removes itself while the machine is calling it. The number is captured by
    // reference because it is known only after the registration.
    machine.Unregister(registration);
    // A change made inside a call is reported after the current one has reached its remaining
    // observers. That is why the later observer hears CommunicationSet before GoingOnline,
    // although this line runs before its first call.
    machine.SetState(GoingOnline, {});
  });
  Observer later([&](DtmState, DtmState to, const Text&) { heard.push_back(to); });
  registration = machine.RegisterObserver(CommunicationSet, &reacting);
  machine.RegisterObserver(CommunicationSet, &later);
  machine.RegisterObserver(GoingOnline, &later);

  Enter(machine, kToCommunicationSet);
  EXPECT_THAT(heard, ElementsAre(CommunicationSet, GoingOnline));
}

// As when the frame's thread ends the DTM while another one is telling the frame of an abort.
TEST(DTMStateMachine, LetsAnObserverFinishItsCallToTheThreadThatTakesItAway) {
  struct Frame final : ComObject<IDtmEvents2> {
    HRESULT OnStateChanged(const Text&, const Text&) override { return S_OK; }
  };
  const Apartment apartment;
  const ComPtr<Frame> frame(new Frame);
  // Lets the other thread obtain an interface to the frame object that lives in this thread's
  // apartment.
  const auto remote = RemoteObject::Of(frame.Get(), IDtmEvents2::IID);

  CDTMStateMachine machine;
  Event called(false);
  bool finished = false;
  Observer telling([&](DtmState, DtmState, const Text&) {
    called.Set();
    ComPtr<IDtmEvents2> events;
    CheckResult(remote->GetInterface(IDtmEvents2::IID, events.Receive()));
    CheckResult(events->OnStateChanged({}, {}));
    finished = true;
  });
  const auto registration = machine.RegisterObserver(NewCreated, &telling);
  const Thread thread = StartThread([&] { machine.SetState(NewCreated, {}); });
  // From here on the other thread is inside the observer, so the next line meets a call in
  // progress.
  WaitForAny({&called});
  // Has to wait for the running observer and meanwhile let its call into this thread's frame
  // object through. Waiting without serving that call would block both threads, and returning
  // early would leave the flag below unset.
  machine.Unregister(registration);
  EXPECT_TRUE(finished);
  // The thread uses locals of this test by reference, so it must have ended before they go.
  WaitForAny({&thread.Ended()});
}

// Threads that connect and disconnect at the same time: what observers hear is one unbroken chain of changes.
TEST(DTMStateMachine, KeepsTheOrderOfChangesAcrossThreads) {
  CDTMStateMachine machine;
  Enter(machine, kToCommunicationSet);
  std::atomic<int> inside = 0;
  DtmState last = CommunicationSet;
  int told = 0;
  Observer chain([&](DtmState from, DtmState to, const Text&) {
    // Counts the calls running at the same moment; a second one would make this 2.
    EXPECT_EQ(++inside, 1);
    EXPECT_EQ(from, last);
    last = to;
    ++told;
    --inside;
  });
  // These are the four states the threads ask for, so this observer hears every change they make.
  for (const DtmState state : {CommunicationSet, GoingOnline, Online, GoingOffline}) {
    machine.RegisterObserver(state, &chain);
  }

  std::atomic<int> changed = 0;
  std::vector<std::thread> threads;
  for (const DtmState wish : {GoingOnline, Online, GoingOffline, CommunicationSet}) {
    threads.emplace_back([&, wish] {
      Observer brief([&](DtmState, DtmState, const Text&) { ++changed; });
      for (int round = 0; round < 300; ++round) {
        // Registering and unregistering in each round makes the list of observers change while
        // other threads are being reported. The observer lives on the thread's stack and is
        // unregistered before the loop ends.
        const auto registration = machine.RegisterObserver(wish, &brief);
        // Refusals are expected here: Online, for instance, is refused while the machine is still
        // in CommunicationSet.
        try {
          machine.SetState(wish, {});
        } catch (const CBaseException&) {
        }
        machine.Unregister(registration);
      }
    });
  }
  for (std::thread& thread : threads) thread.join();
  EXPECT_GT(told, 0);
  // After the threads have been joined, the end of the reported chain must be the machine's real
  // state, so no change was lost at the end.
  EXPECT_EQ(last, machine.GetState());
}
