#include "platform/threads/Thread.h"

#include <exception>
#include <thread>
#include <utility>

#include "platform/threads/ThreadState.h"

struct Thread::Running {
  const std::shared_ptr<ThreadState> state = std::make_shared<ThreadState>(true);
  std::thread thread;

  ~Running() {
    if (!thread.joinable()) return;
    if (WaitForAny({&state->ended}, 0) == 0) {
      thread.join();
    } else {
      thread.detach();
    }
  }
};

Thread StartThread(std::function<void()> body) {
  Thread started;
  started.running_ = std::make_shared<Thread::Running>();
  const std::shared_ptr<ThreadState> state = started.running_->state;
  try {
    started.running_->thread = std::thread([state, body = std::move(body)]() mutable noexcept {
      state->Adopt();
      std::exchange(body, nullptr)();  // what the body holds goes before the thread counts as ended
    });
  } catch (const std::exception&) {
    state->End();
    return {};
  }
  return started;
}

Waitable& Thread::Ended() const {
  static Event ended(true, true);
  return running_ ? running_->state->ended : ended;
}

void Thread::PostQuit() const {
  if (running_) running_->state->quit.Set();
}

void PumpMessages() { WaitForAny({}, 0, Serve::Messages); }

void RunMessageLoop() {
  ThreadState& thread = ThreadState::Current();
  thread.Wait({&thread.quit}, INFINITE, Serve::Messages, /*takesInput=*/true);
  PumpMessages();  // what came before the quit
}

void PostQuit() { ThreadState::Current().quit.Set(); }

void SetEventLoop(EventLoop* loop) { ThreadState::Current().SetEventLoop(loop); }

bool WaitUntilSettled(std::uint32_t limit) { return ThreadState::WaitUntilSettled(limit); }

Dispatcher::Dispatcher() : home_(ThreadState::Current().shared_from_this()) {}

Dispatcher::~Dispatcher() { home_->Drop(this); }

void Dispatcher::Post(std::function<void()> work) { home_->Post(std::move(work), this); }
