#pragma once

#include "dtm/core/DTMCore.h"
#include "dtm/core/DTMCoreImpl.h"
#include "frame/Frame.h"

/// Has a frame make its DTM of this program's own code, not of the module: so one can look inside, and change the
/// tables of its device.
class InspectedDtm {
 public:
  using MakeTables = std::function<std::unique_ptr<const IDeviceTables>()>;
  explicit InspectedDtm(StandIn::Frame& frame, const MakeTables& makeTables = std::make_unique<CDeviceTables>) {
    frame.createDtm = [=, this] {
      return ComPtr<IDTMCore>(new CDTMCore([&](CDTMBase& dtm) {
        auto made = std::make_unique<CDTMCoreImpl>(dtm, makeTables());
        inside_ = made.get();
        return made;
      }));
    };
  }
  InspectedDtm(const InspectedDtm&) = delete;

  // Of the DTM that the frame has started last, while it lives.
  CDevice& Device() const { return inside_->Device(); }
  CDTMBase& Base() const { return Device().dtm; }
  CVirtualMemory& Store(VirtualMemoryId id) const { return Device().model.GetParameters().GetVirtualMemory(id); }

 private:
  CDTMCoreImpl* inside_ = nullptr;
};
