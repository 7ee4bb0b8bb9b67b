/*
 * Checks calls between apartments on different threads, how long objects live that are handed
 * across, and when the module behind them is loaded and unloaded. SpeakerThread makes a speaker in
 * an apartment of its own and shares it as a RemoteObject; Get turns that into a proxy for the
 * calling thread, and calls travel to the speaker's message loop and back. Listener notes the
 * thread it was made on, so a callback or destruction elsewhere is noticed. The tests compare
 * moduleUses before and after to find objects left behind.
 */
#include <dlfcn.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <optional>
#include <thread>
#include <vector>

#include "platform/com/Apartment.h"
#include "platform/com/Classes.h"
#include "platform/com/Proxy.h"
#include "tests/platform/module/TestModule.h"

namespace {

struct SpeakerProxy : Proxy<ISpeaker> {
  HRESULT Speak(const Text& words, IListener* listener, Text* answer) override {
    return Call(&ISpeaker::Speak, words, listener, answer);
  }
  HRESULT GetLogicalThread(GUID* id) override { return Call(&ISpeaker::GetLogicalThread, id); }
  HRESULT GetListener(IListener** listener) override { return Call(&ISpeaker::GetListener, listener); }
  HRESULT Fail(std::int32_t withException) override { return Call(&ISpeaker::Fail, withException); }
};
const ProxyClass<SpeakerProxy> speakerProxy;

struct Listener final : ComObject<IListener> {
  HRESULT OnSpeak(const Text& words, Text* answer) override {
    EXPECT_EQ(std::this_thread::get_id(), home);
    logicalThread = CoGetCurrentLogicalThreadId();
    *answer = words + u"!";
    // Not S_OK, so that the caller can tell that the listener's own result came all the way back.
    return S_FALSE;
  }
  ~Listener() override { EXPECT_EQ(std::this_thread::get_id(), home); }
  const std::thread::id home = std::this_thread::get_id();
  GUID logicalThread;
};

/// A thread whose apartment holds a speaker.
class SpeakerThread {
 public:
  // The new thread fills object_ and only then sets the event. The constructor waits for it,
  // because Get needs object_ and the lambda uses the local event.
  SpeakerThread() {
    Event ready(false);
    thread_ = StartThread([&] {
      // Lives as long as the message loop, so the apartment ends on its own thread after the quit.
      const Apartment apartment;
      object_ = RemoteObject::Of(CreateInstance(u"Test.Speaker").Query<ISpeaker>().Get(), ISpeaker::IID);
      ready.Set();
      RunMessageLoop();
    });
    WaitForAny({&ready});
  }
  // The reference goes first, while the loop still runs and can release the speaker at home. End
  // may have been called by the test already, so it must bear a second call.
  ~SpeakerThread() {
    object_ = nullptr;
    End();
  }
  void End() {
    thread_.PostQuit();
    WaitForAny({&thread_.Ended()});
  }
  // Once the other apartment has ended, GetInterface fails and CheckResult turns that into a
  // ComError.
  ComPtr<ISpeaker> Get() const {
    ComPtr<ISpeaker> speaker;
    CheckResult(object_->GetInterface(ISpeaker::IID, speaker.Receive()));
    return speaker;
  }

 private:
  Thread thread_;
  ComPtr<RemoteObject> object_;
};

// The directory being read adds an entry of its own to /proc/self/fd, but does so in both counts
// that are compared.
std::ptrdiff_t CountEntries(const char* folder) {
  return std::distance(std::filesystem::directory_iterator(folder), std::filesystem::directory_iterator());
}

}  // namespace

TEST(Apartment, CallsAcrossAndBackWhileTheCallerWaits) {
  const Apartment apartment;
  const SpeakerThread other;
  const ComPtr<ISpeaker> speaker = other.Get();
  const GUID own = CoGetCurrentLogicalThreadId();

  const ComPtr<Listener> listener(new Listener);
  Text answer;
  // The speaker calls the listener before Speak returns, so this thread has to serve the incoming
  // call while it waits; otherwise both would wait for each other.
  EXPECT_EQ(speaker->Speak(u"Hello", listener.Get(), &answer), S_FALSE);
  EXPECT_EQ(answer, u"Hello!");
  EXPECT_EQ(listener->logicalThread, own);

  GUID there;
  EXPECT_EQ(speaker->GetLogicalThread(&there), S_OK);
  EXPECT_EQ(there, own);
  EXPECT_EQ(CoGetCurrentLogicalThreadId(), own);

  ComPtr<IListener> returned;
  EXPECT_EQ(speaker->GetListener(reinterpret_cast<IListener**>(returned.Receive())), S_OK);
  EXPECT_EQ(returned.Get(), listener.Get());  // at home it is the object itself
}

TEST(Apartment, ProxyOffersWhatItsObjectOffers) {
  const Apartment apartment;
  const SpeakerThread other;
  const ComPtr<ISpeaker> speaker = other.Get();
  EXPECT_FALSE(speaker.Query<IListener>());
  EXPECT_TRUE(speaker.Query<IDispatch>());
  // Identity holds through the proxy: IUnknown is the same pointer whichever interface it is asked
  // from, and a second Get yields the same proxy.
  EXPECT_EQ(speaker.Query<IUnknown>(), speaker.Query<IDispatch>().Query<IUnknown>());
  EXPECT_EQ(speaker, other.Get());
}

TEST(Apartment, FailuresComeBackAsResults) {
  const Apartment apartment;
  std::optional<SpeakerThread> other(std::in_place);
  const ComPtr<ISpeaker> speaker = other->Get();
  EXPECT_EQ(speaker->Fail(false), E_ABORT);
  EXPECT_EQ(TakeErrorInfo().description, u"speechless");
  // The exception is caught on the speaker's side and comes back as a result; the thread goes on
  // and can be ended normally below.
  EXPECT_EQ(speaker->Fail(true), RPC_E_SERVERFAULT);

  // The proxy outlives its apartment. A method call then returns a result, while Get and Query
  // throw.
  other->End();
  EXPECT_EQ(speaker->Fail(false), RPC_E_DISCONNECTED);
  EXPECT_THROW(other->Get(), ComError);
  EXPECT_THROW(speaker.Query<IDispatch>(), ComError);
}

TEST(Apartment, ObjectsNeedOne) {
  const ComPtr<IListener> listener(new Listener);
  EXPECT_THROW(RemoteObject::Of(listener.Get(), IListener::IID), ComError);
}

TEST(Apartment, ObjectGoesAtHomeWhereverItWasReleasedLast) {
  const Apartment apartment;
  const std::uint32_t before = moduleUses;
  ComPtr<RemoteObject> remote = RemoteObject::Of(ComPtr<IListener>(new Listener).Get(), IListener::IID);
  // The only reference moves into the lambda, which is mutable so that it can drop it on the other
  // thread.
  const Thread thread = StartThread([remote = std::move(remote)]() mutable { remote = nullptr; });
  WaitForAny({&thread.Ended()});
  // The listener still exists, because its release waits for this thread to serve its messages.
  EXPECT_EQ(moduleUses, before + 1);
  PumpMessages();
  EXPECT_EQ(moduleUses, before);

  // Nor does the end of the apartment leave an object behind that others still hold.
  const Thread owner = StartThread([&] {
    const Apartment inner;
    // The reference is kept outside, past the end of the inner apartment, yet the count must be
    // back before anyone clears it.
    remote = RemoteObject::Of(ComPtr<IListener>(new Listener).Get(), IListener::IID);
  });
  WaitForAny({&owner.Ended()});
  EXPECT_EQ(moduleUses, before);
}

// The owner hands its object out again and again, while others let go of it and the apartment ends.
TEST(Apartment, ObjectMayBeHandedOutWhileItIsReleased) {
  const std::uint32_t before = moduleUses;
  for (int round = 0; round < 20; ++round) {
    std::vector<Thread> others;
    const Thread owner = StartThread([&] {
      const Apartment apartment;
      const ComPtr<IListener> listener(new Listener);
      for (int i = 0; i < 4; ++i) {
        // Each thread owns its reference through the capture and drops it when it ends. The owner
        // does not wait for them, so its apartment may end while some still hold one.
        others.push_back(StartThread(
            [remote = RemoteObject::Of(listener.Get(), IListener::IID)] { EXPECT_TRUE(remote.Query<IUnknown>()); }));
        PumpMessages();
      }
    });
    // The owner comes first, since it fills the vector that the next loop walks through.
    WaitForAny({&owner.Ended()});
    for (const Thread& other : others) WaitForAny({&other.Ended()});
    ASSERT_EQ(moduleUses, before);
  }
}

TEST(Apartment, ManyLeaveNothingBehind) {
  const Apartment apartment;
  { const SpeakerThread first; }
  // One thread has come and gone before counting, so that what is set up once for the process does
  // not look like a leak.
  const auto threads = CountEntries("/proc/self/task");
  const auto files = CountEntries("/proc/self/fd");
  for (int i = 0; i < 200; ++i) {
    const SpeakerThread other;
    GUID id;
    ASSERT_EQ(other.Get()->GetLogicalThread(&id), S_OK);
  }
  EXPECT_EQ(CountEntries("/proc/self/task"), threads);
  EXPECT_EQ(CountEntries("/proc/self/fd"), files);
}

TEST(Classes, ModuleIsLoadedWhileItIsUsed) {
  const Apartment apartment;
  const auto& known = RegisteredClasses();
  const auto speaker = std::ranges::find(known, Text(u"Test.Speaker.1"), &RegisteredClass::progId);
  ASSERT_NE(speaker, known.end());
  EXPECT_EQ(speaker->version, u"1.2.3.4");
  EXPECT_EQ(speaker->product, u"Module for tests");
  EXPECT_EQ(ProgIdFromClassId(speaker->classId), u"Test.Speaker.1");
  const auto isLoaded = [&] {
    // RTLD_NOLOAD gives a handle only if the module is loaded already. That handle counts as a
    // use, so it is closed at once.
    void* library = dlopen(speaker->module.c_str(), RTLD_NOLOAD | RTLD_NOW);
    if (library) dlclose(library);
    return library != nullptr;
  };

  ComPtr<IUnknown> object = CreateInstance(speaker->classId);
  FreeUnusedModules();
  EXPECT_TRUE(isLoaded());

  // A proxy of the module's making keeps it, too.
  ComPtr<RemoteObject> listener = RemoteObject::Of(ComPtr<IListener>(new Listener).Get(), IListener::IID);
  ComPtr<IListener> proxy;
  // Asked from another thread, since at home the object itself would come back and no proxy of the
  // module's be made.
  const Thread thread = StartThread([&] { listener->GetInterface(IListener::IID, proxy.Receive()); });
  WaitForAny({&thread.Ended()});
  object = nullptr;
  FreeUnusedModules();
  EXPECT_TRUE(isLoaded());

  proxy = nullptr;
  listener = nullptr;
  FreeUnusedModules();
  EXPECT_FALSE(isLoaded());
  EXPECT_TRUE(CreateInstance(speaker->progId));
}

TEST(Classes, UnknownOnesFail) {
  // Takes a name or a class id, so one helper covers an unknown name, an unregistered class and a
  // class whose module cannot be found.
  const auto failure = [](auto name) {
    try {
      CreateInstance(name);
      return S_OK;
    } catch (const ComError& e) {
      return e.Error();
    }
  };
  EXPECT_EQ(failure(u"Test.Unknown"), CO_E_CLASSSTRING);
  EXPECT_EQ(failure(IUnknown::IID), REGDB_E_CLASSNOTREG);
  EXPECT_EQ(failure(u"Test.Nowhere"), CO_E_DLLNOTFOUND);
}
