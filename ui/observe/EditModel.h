#pragma once

#include "interfaces/ClassIds.h"
#include "ui/deviceviews/DeviceEditModel.h"
#include "ui/framework/control/ControlIdentity.h"

namespace Observe {

class CSegmentTraceViewDialog;

/// Sets the frame up around its one view, the traces, and tells that what the DTM announces.
class CEditModel final : public CDeviceEditModel {
 public:
  static constexpr ControlIdentity kIdentity{
      kObserveControlProgId, u"{92B55E1B-4FF5-4AD8-A495-871757C13DB9}"_guid, {542, 366}};

  CEditModel() : CDeviceEditModel(kObserveApplication) {}

  void Start() override;
  /// Never refuses, not even while a page records.
  bool CanClose() override;
  /// Ends the recordings. The DTM's interfaces stay, for a page that is still asking the user.
  void Shutdown() override;
  void UpdateUI(std::int32_t kind, const Text& text) override;
  bool OnAction(CActionEvent& event) override;
  void ShowHelp(ViewId viewId, std::uint32_t helpContextId) override;
  /// While the DTM is online, whatever the user's level: a trace changes nothing in the device.
  bool IsWriteAllowed() const override;

  /// The ControlData document of one of the device's parameters.
  Text GetParameterDescription(std::uint32_t id) const;

 private:
  /// Null before the start, and when its window is gone.
  CSegmentTraceViewDialog* GetTraceView() const;
  void OnDtmInfo(const DtmInfo& info);
  void OnDtmStateChanged(const Text& state);
  /// For commands whose failure changes nothing for the control.
  void Send(std::int32_t command) const;

  bool isOnline_ = false;
};

}  // namespace Observe
