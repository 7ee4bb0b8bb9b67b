/*
 * Checks how CResponseBuffer matches responses to waits, keeps early ones, admits a single waiter
 * and ends waits on closing. One thread is enough: DuringWait posts work that runs inside the
 * wait, and Wait turns the outcome into text.
 */
#include <gtest/gtest.h>

#include "dtm/FF/ResponseBuffer.h"

namespace {

RequestItem Response(const char16_t* invokeId, const char16_t* text, RequestKind kind = RequestKind::Transaction) {
  RequestItem item{.kind = kind, .invokeId = invokeId};
  item.Complete(text);
  return item;
}

struct ResponseBuffer : testing::Test {
  /// The text that the wait brings, or how it ended.
  Text Wait(RequestItem item, std::uint32_t limit = 0) {
    const WaitResult result = buffer.Wait(item, limit);
    if (result == WaitResult::Responded) return item.response;
    return result == WaitResult::TimedOut ? u"timed out" : result == WaitResult::Busy ? u"busy" : u"closed";
  }
  /// Does the work as soon as somebody waits.
  void DuringWait(std::function<void()> work) {
    // Without pumping, the posted work would not run and an endless wait would not return.
    buffer.SetPumpMessages(true);
    dispatcher.Post(std::move(work));
  }

  CResponseBuffer buffer;
  Dispatcher dispatcher;
};

}  // namespace

TEST_F(ResponseBuffer, KeepsResponsesUntilSomebodyWaitsForThem) {
  buffer.AddResponse(Response(u"a", u"a1"));
  buffer.AddResponse(Response(u"b", u"b1", RequestKind::Connect));
  buffer.AddResponse(Response(u"a", u"a2"));
  buffer.AddResponse(Response(u"c", u"c1"));
  // The invokeId is compared with its case, so "A" does not find "a".
  EXPECT_EQ(Wait({.invokeId = u"A"}), u"timed out");
  EXPECT_EQ(Wait({.invokeId = u"a"}), u"a1");
  EXPECT_EQ(Wait({.kind = RequestKind::Connect}), u"b1");
  // Without an invokeId the oldest of the kind is taken: a2 came before c1.
  EXPECT_EQ(Wait({}), u"a2");
  buffer.RemoveResponse(u"c");
  EXPECT_EQ(Wait({}), u"timed out");
}

TEST_F(ResponseBuffer, WakesTheOneThatWaits) {
  DuringWait([&] {
    // A second wait is refused at once, even without a time limit. Afterwards a1 ends the outer
    // wait, while b1 and a2 are kept for later.
    EXPECT_EQ(Wait({.invokeId = u"b"}, INFINITE), u"busy");
    buffer.AddResponse(Response(u"b", u"b1"));
    buffer.AddResponse(Response(u"a", u"a1"));
    buffer.AddResponse(Response(u"a", u"a2"));
  });
  EXPECT_EQ(Wait({.invokeId = u"a"}, INFINITE), u"a1");
  EXPECT_EQ(Wait({.invokeId = u"a"}), u"a2");
  EXPECT_EQ(Wait({.invokeId = u"b"}), u"b1");
}

TEST_F(ResponseBuffer, EndsWaitsWhenItCloses) {
  buffer.AddResponse(Response(u"a", u"a1"));
  DuringWait([&] { buffer.SetConnected(false); });
  EXPECT_EQ(Wait({.invokeId = u"b"}, INFINITE), u"closed");
  // Closed, the buffer keeps nothing: after reopening, neither a1 nor a2 is there.
  buffer.AddResponse(Response(u"a", u"a2"));
  EXPECT_EQ(Wait({.invokeId = u"a"}, INFINITE), u"closed");

  buffer.SetConnected(true);
  EXPECT_EQ(Wait({.invokeId = u"a"}), u"timed out");
}

TEST_F(ResponseBuffer, WaitsOnWhenTheWorkOfOthersFails) {
  // The exception must not leave the wait, and the work posted after it must still run.
  DuringWait([] { throw std::runtime_error("somebody else's work"); });
  DuringWait([&] { buffer.AddResponse(Response(u"a", u"a1")); });
  EXPECT_EQ(Wait({.invokeId = u"a"}, INFINITE), u"a1");
}
