#include "dtm/FF/ResponseBuffer.h"

#include <algorithm>

bool RequestItem::Matches(const RequestItem& awaited) const {
  if (awaited.kind != RequestKind::Any && awaited.kind == kind) return true;
  return awaited.invokeId.empty() ? awaited.kind == RequestKind::Any : awaited.invokeId == invokeId;
}

void CResponseBuffer::SetConnected(bool connected) {
  const CAutoLock lock(lock_);
  connected_ = connected;
  if (connected) return;
  responses_.clear();
  waitEnded_.Set();
}

void CResponseBuffer::SetPumpMessages(bool pump) {
  const CAutoLock lock(lock_);
  pumpMessages_ = pump;
}

void CResponseBuffer::AddResponse(RequestItem response) {
  const CAutoLock lock(lock_);
  if (!connected_) return;
  if (awaited_ && !responded_ && response.Matches(*awaited_)) {
    *awaited_ = std::move(response);
    responded_ = true;
    waitEnded_.Set();
  } else {
    responses_.push_back(std::move(response));
  }
}

void CResponseBuffer::RemoveResponse(const Text& invokeId) {
  const CAutoLock lock(lock_);
  RequestItem removed{.invokeId = invokeId};
  TakeResponse(removed);
}

bool CResponseBuffer::TakeResponse(RequestItem& awaited) {
  const auto found =
      std::ranges::find_if(responses_, [&](const RequestItem& response) { return response.Matches(awaited); });
  if (found == responses_.end()) return false;
  awaited = std::move(*found);
  responses_.erase(found);
  return true;
}

WaitResult CResponseBuffer::Wait(RequestItem& awaited, std::uint32_t limit) {
  bool pump;
  {
    const CAutoLock lock(lock_);
    if (TakeResponse(awaited)) return WaitResult::Responded;
    if (awaited_) return WaitResult::Busy;
    if (!connected_) return WaitResult::Closed;
    awaited_ = &awaited;
    responded_ = false;
    waitEnded_.Reset();
    pump = pumpMessages_;
  }
  const bool ended = pump ? Threading::WaitForSingleObjectWithMessagePump(waitEnded_, limit)
                          : WaitForAny({&waitEnded_}, limit) != WAIT_TIMEOUT;
  const CAutoLock lock(lock_);
  awaited_ = nullptr;
  if (responded_) return WaitResult::Responded;
  return ended ? WaitResult::Closed : WaitResult::TimedOut;
}
