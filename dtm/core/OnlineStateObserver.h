#pragma once

#include <array>

#include "dtm/core/FrameAdapter.h"

/// Tells the frame and the open controls how the DTM comes online and goes offline.
class COnlineStateObserver final : public IStateObserver {
 public:
  COnlineStateObserver(CDTMStatus& status, CFrameAdapter& frame, IUIManager& controls);
  ~COnlineStateObserver() override;

  void OnStateChanged(DtmState oldState, DtmState newState, const Text& reason) override;

 private:
  void NotifyFrame(DtmState oldState, DtmState newState, const Text& reason);

  CDTMStatus& status_;
  CFrameAdapter& frame_;
  IUIManager& controls_;
  std::array<std::uint32_t, 5> registrations_;
};
