/*
 * Checks how the registry of open controls notifies them, closes them and lets them go. What it
 * tells the controls and the frame ends up in one Events list, in order of arrival, so a test can
 * compare the sequence across both. Notifications are only queued, so a test has to call Settle
 * before it looks for them. Some tests make a registry of their own with a short waiting time, to
 * reach the cases where a control does not leave in time.
 */
#include <gmock/gmock.h>

#include <thread>

#include "dtm/core/UIManager.h"
#include "dtm/foundation/BaseException.h"
#include "interfaces/DtmInterfaces.h"
#include "platform/com/Apartment.h"
#include "platform/text/Format.h"
#include "platform/xml/Xml.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// What happened on the frame's thread, the only one where controls and frame are called.
struct Events {
  void Add(const Text& event) {
    EXPECT_EQ(std::this_thread::get_id(), home);
    list.push_back(event.ToUtf8());
  }
  std::vector<std::string> Take() { return std::exchange(list, {}); }

  const std::thread::id home = std::this_thread::get_id();
  std::vector<std::string> list;
};

struct Control final : ComObject<IUpdateUI> {
  Control(Events& events, Text name) : events(events), name(std::move(name)) {}
  HRESULT UpdateUI(std::int32_t kind, const Variant& data) override {
    EXPECT_TRUE(data.IsText());
    events.Add(Format(u"%s %d %s", name, kind, data.TextValue()));
    // Runs after the event is recorded, so the hook finds its own notification in the list
    // already.
    if (onUpdate) onUpdate();
    return E_FAIL;  // nobody's business
  }
  Events& events;
  Text name;
  std::function<void()> onUpdate;
};

// Has no IUpdateUI, so it can be registered but not notified.
struct Mute final : ComObject<IDispatch> {};

struct Frame : IControlFrame {
  explicit Frame(Events& events) : events(events) {}
  bool OpenActiveXRequest(const Text& functionCall) override {
    events.Add(functionCall);
    return true;
  }
  void CloseActiveXRequest(const Text& invokeId) override {
    // Only records the request. The control stays registered unless onClose, or something it
    // starts, unregisters it.
    events.Add(u"close " + invokeId);
    if (onClose) onClose(invokeId);
  }
  void SignalFunctionChanged() override { events.Add(u"functions"); }
  void SignalApplicationClosed(const Text& invokeId) override { events.Add(u"closed " + invokeId); }
  Events& events;
  std::function<void(const Text&)> onClose;
};

struct UIManager : testing::Test {
  ComPtr<Control> Register(const Text& progId, const Text& invokeId) {
    const ComPtr<Control> control(new Control(events, invokeId));
    registry.RegisterControl(progId, invokeId, control);
    return control;
  }
  /// What happens until everything that was queued has been delivered.
  std::vector<std::string> Settle() {
    EXPECT_TRUE(WaitUntilSettled(5000));
    return events.Take();
  }

  const Apartment apartment;  // the frame's
  Events events;
  Frame frame{events};
  CUIManager registry{frame, 5000};
};

}  // namespace

TEST_F(UIManager, NotifiesTheOpenControls) {
  Register(u"Online", u"a");
  Register(u"Online", u"b");
  registry.RegisterControl(u"Mute", u"m", new Mute);
  registry.RegisterControl(u"Missing", u"n", nullptr);
  // The control without IUpdateUI and the missing one are announced like the others; they just get
  // no notifications.
  EXPECT_THAT(Settle(), ElementsAre("functions", "functions", "functions", "functions"));

  registry.NotifyDtmInfo(u"isCommunicating", u"1");
  // Goes to one control of that name, "a", which was registered first, and not to "b". "Offline"
  // below matches none and is dropped.
  registry.NotifyControl(u"Online", 132, u"text");
  registry.NotifyControl(u"Offline", 132, u"text");
  EXPECT_THAT(events.Take(), IsEmpty()) << "notifying only queues";
  EXPECT_THAT(Settle(),
              ElementsAre("a 1 <DTMInfo isCommunicating='1' />", "b 1 <DTMInfo isCommunicating='1' />", "a 132 text"));
}

TEST_F(UIManager, RefusesControlsThatOtherThreadsCannotReach) {
  const auto thread = StartThread([&] {
    const ComPtr<IUnknown> control(new Mute);
    EXPECT_THROW(registry.RegisterControl(u"Online", u"a", control), CBaseException);
  });
  WaitForAny({&thread.Ended()});
  // The failed registration must leave no entry behind.
  EXPECT_FALSE(registry.HasControls());
}

TEST_F(UIManager, ForgetsAControlWithItsNotifications) {
  const ComPtr<Control> a = Register(u"Online", u"a");
  Register(u"Online", u"B");
  events.Take();
  bool removed = false;
  registry.NotifyAll(1, {});
  registry.NotifyAll(2, {});
  EXPECT_FALSE(registry.UnregisterControl(u"c"));
  // Invoke ids match regardless of case: "b" finds the control registered as "B", and the frame
  // hears the id as it was registered.
  EXPECT_TRUE(registry.UnregisterControl(u"b"));
  EXPECT_FALSE(registry.UnregisterControl(u"b"));
  auto heard = Settle();
  // Those to "a" are struck out, as they are not what is tested. One to "B" would remain and fail
  // the comparison.
  std::erase_if(heard, [](const std::string& event) { return event == "a 1 " || event == "a 2 "; });
  EXPECT_THAT(heard, ElementsAre("closed B", "functions"));
  EXPECT_TRUE(registry.HasControls());

  // It may leave while it is being notified: then its notification cannot be waited for.
  CUIManager impatient(frame, 1);
  a->onUpdate = [&] { removed = impatient.UnregisterControl(u"a"); };
  impatient.RegisterControl(u"Online", u"a", a);
  impatient.NotifyAll(3, {});
  EXPECT_THAT(Settle(), ElementsAre("functions", "a 3 ", "closed a", "functions"));
  // The removal succeeds although the notification that it was called from had not ended.
  EXPECT_TRUE(removed);
}

TEST_F(UIManager, DeliversABurstInOrderAndLetsTheFrameInBetween) {
  const ComPtr<Control> a = Register(u"Online", u"a");
  Register(u"Offline", u"b");
  events.Take();
  Dispatcher loop;
  a->onUpdate = [&] {
    // The first delivery leaves exactly one event in the list, so this posts once, while nearly
    // the whole burst is still to come.
    if (events.list.size() == 1) loop.Post([&] { events.Add(u"frame"); });
  };
  std::vector<std::string> sent;
  for (int kind = 0; kind < 500; ++kind) {
    registry.NotifyAll(kind, {});
    // Kind by kind, and within a kind in order of registration: "a 0 ", "b 0 ", "a 1 ". The blank
    // at the end stands before the empty text.
    for (const char* name : {"a ", "b "}) sent.push_back(name + std::to_string(kind) + " ");
  }
  auto heard = Settle();
  // The burst makes 1000 events. The frame's own work has to come among the first 100, so the
  // queue must not be emptied in one go.
  EXPECT_LT(std::ranges::find(heard, "frame") - heard.begin(), 100);
  std::erase(heard, "frame");
  EXPECT_EQ(heard, sent);
}

TEST_F(UIManager, KnowsWhichFunctionsAreOpen) {
  // The number after the dot ties the control to function 3. "About" has none, so it answers for 7
  // as well.
  Register(u"Online.3=FunctionId", u"a");
  Register(u"About", u"b");
  EXPECT_TRUE(registry.HasControl(u"Online", 3));
  EXPECT_FALSE(registry.HasControl(u"Online", 4));
  EXPECT_TRUE(registry.HasControl(u"About", 7));
  // Unlike invoke ids, these names are compared with regard to case.
  EXPECT_FALSE(registry.HasControl(u"about", 7));

  events.Take();
  EXPECT_TRUE(registry.RequestOpenControl(11));
  const XmlDocument call = XmlDocument::Parse(Text::FromUtf8(events.Take().at(0)));
  EXPECT_EQ(call.SelectSingleNode(u"/FDT/FDTFunctionCall/@func:functionId").Value(), u"11");
}

TEST_F(UIManager, HasTheFrameCloseAControlLater) {
  Register(u"Online", u"a");
  frame.onClose = [&](const Text& invokeId) { registry.UnregisterControl(invokeId); };
  events.Take();
  // Only queues the request, so the caller returns before the frame is asked to close the control.
  registry.CloseRequest(u"a");
  EXPECT_THAT(events.Take(), IsEmpty());
  EXPECT_THAT(Settle(), ElementsAre("close a", "closed a", "functions"));
}

TEST_F(UIManager, ShutsDownWhateverTheControlsDo) {
  Dispatcher loop;
  {
    CUIManager closing(frame, 20);
    closing.RegisterControl(u"Online", u"a", new Control(events, u"a"));
    closing.RegisterControl(u"Online", u"b", new Control(events, u"b"));
    frame.onClose = [&](const Text& invokeId) {
      // "a" leaves a little later, through the message loop, while "b" does not react at all, so
      // Shutdown has to go on without it.
      if (invokeId == u"a") loop.Post([&] { closing.UnregisterControl(u"a"); });
    };
    events.Take();
    closing.Shutdown();
    closing.Shutdown();
    closing.NotifyAll(1, {});
    closing.NotifyControl(u"Online", 1, {});
    // The second Shutdown asks nobody again, and the notifications after it are dropped although
    // "b" is still registered.
    EXPECT_THAT(Settle(), ElementsAre("close a", "close b", "closed a"));
    EXPECT_TRUE(closing.UnregisterControl(u"b"));
    EXPECT_FALSE(closing.HasControls());
    // After the shutdown the frame still hears that the control is closed, but no longer that the
    // functions changed.
    EXPECT_THAT(events.Take(), ElementsAre("closed b"));
  }
  // The end of the registry finds a notification on its way to this thread.
  CUIManager ending(frame, 20);
  ending.RegisterControl(u"Online", u"c", new Control(events, u"c"));
  ending.NotifyAll(1, {});
  Threading::CEvent never(true);
  // Nobody sets this event: the wait only gives the notification time to get on its way before the
  // registry ends.
  WaitForAny({&never}, 20);
}

TEST_F(UIManager, LetsGoOfControlsThatNeverUnregistered) {
  const ComPtr<Control> control(new Control(events, u"1"));
  {
    CUIManager other(frame);
    other.RegisterControl(u"A", u"1", control);
  }
  control->AddRef();
  // The pair of calls only reads the count. 1 is the test's own reference, so the registry has
  // released its own.
  EXPECT_EQ(control->Release(), 1u);
}
