#include "ui/framework/control/UpdateQueue.h"

// Whoever was busy may still be running, so the waiting work is only posted here.
CUpdateQueue::Busy::~Busy() {
  --queue_.busy_;
  queue_.Wake();
}

void CUpdateQueue::Close() {
  window_ = {};
  waiting_.clear();
}

void CUpdateQueue::Post(Gui::Callback work) {
  if (!IsOpen()) return;
  waiting_.push_back(std::move(work));
  Wake();
}

void CUpdateQueue::Wake() {
  if (IsBusy() || IsEmpty() || std::exchange(isPosted_, true)) return;
  window_.Post([this] { OnProcessUpdateQueue(); });
}

void CUpdateQueue::OnProcessUpdateQueue() {
  isPosted_ = false;
  if (IsBusy() || IsEmpty()) return;
  const Busy busy(*this);
  const Gui::Callback work = std::move(waiting_.front());
  waiting_.pop_front();
  work();
}
