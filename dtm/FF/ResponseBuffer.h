#pragma once

#include <list>

#include "dtm/foundation/Threading.h"

enum class RequestKind { Connect, Disconnect, Transaction, Any };

/// A request to the frame and its outcome; or, for a wait, which request's outcome is wanted.
struct RequestItem {
  RequestKind kind = RequestKind::Any;
  Text invokeId = {};        ///< as the requester writes it
  bool keepPending = false;  ///< one response may follow another
  bool completed = false;    ///< the outcome is known
  bool failed = false;       ///< the connection was lost before a response came
  Text response = {};

  void Complete(const Text& text) {
    response = text;
    completed = true;
  }
  void Fail() {
    response = nullptr;
    completed = failed = true;
  }
  /// A wait names an invoke id or a kind; one that names neither takes whatever comes.
  bool Matches(const RequestItem& awaited) const;
};

/// How a wait ended. Error messages give the number.
enum class WaitResult : std::int32_t {
  TimedOut,
  Closed,
  Busy,       ///< there is a wait already
  Responded,  ///< the item holds the outcome, which may be a failure
};

/// Brings a response from the thread on which it arrives to the one that waits for it, whichever comes first.
/// Callable from any thread, also from what a wait serves meanwhile. The lock is the last that anybody takes.
class CResponseBuffer {
 public:
  /// Open at first. Closing ends the wait and drops every response, also those that come later.
  void SetConnected(bool connected);
  /// Lets a waiting thread do the work that is queued for it. Off at first.
  void SetPumpMessages(bool pump);

  void AddResponse(RequestItem response);
  void RemoveResponse(const Text& invokeId);

  /// One wait at a time; the limit is in milliseconds.
  WaitResult Wait(RequestItem& awaited, std::uint32_t limit);

 private:
  bool TakeResponse(RequestItem& awaited);

  Threading::CCriticalSection lock_;  ///< guards the rest
  std::list<RequestItem> responses_;  ///< nobody has waited for them yet; the oldest first
  bool connected_ = true;
  bool pumpMessages_ = false;
  RequestItem* awaited_ = nullptr;     ///< of the thread that waits, until it leaves
  bool responded_ = false;             ///< the response is in it
  Threading::CEvent waitEnded_{true};  ///< the response came, or the buffer was closed
};
