#pragma once

#include "platform/windows/Widgets.h"
#include "ui/framework/areas/FrameArea.h"
#include "ui/framework/model/Areas.h"

class CStatusArea final : public CFrameArea, public IStatusArea {
 public:
  explicit CStatusArea(IUIController& controller);
  void Create(const Gui::Window& parent) override;
  /// Follows the DTM's state, that of its data set, and its communication.
  void UpdateUI(std::int32_t kind, const Text& text) override;

  /// The DTM's names. Any other is Disconnected, Default and None.
  static ConnectionState ConnectionStateFromName(const Text& name);
  static DataSetState DataSetStateFromName(const Text& name);
  static UserRole UserRoleFromName(const Text& name);
  void SetUserRoleByName(const Text& name) { SetUserRole(UserRoleFromName(name)); }
  void SetDataSetStateByName(const Text& name);

  void SetMessageText(const Text& text) override { SetPaneText(kMessage, text); }
  void SetConnectionState(ConnectionState state) override;
  void SetCommunicating(bool communicating) override;
  void SetDataSourceState(DataSource source) override;
  void ShowInstanceDatasetMismatch(DataSetState state) override;
  void DisableDataSetStateDisplay() override;
  void SetDataStatus(DataStatus status) override;
  void ShowDirectMode(bool show) override;
  void SetDiagnosticStatus(Diagnosis status) override;
  void SetStatusOption(bool clickable) override;
  void SetUserRole(UserRole role) override;

  void ShowProgressBar(bool show) override { progress_.Show(show); }
  std::uint32_t SetProgressRange(std::int16_t lower, std::int16_t upper) override;
  int SetProgressPos(int position) override;
  int OffsetProgressPos(int delta) override { return SetProgressPos(progress_.Position() + delta); }
  int SetProgressStep(int step) override { return progress_ ? std::exchange(progressStep_, step) : 0; }

  /// An icon and a text, as a pane shows them.
  struct Sign;

 private:
  enum Pane {
    kConnection,
    kActivity,
    kDataSource,
    kMismatch,
    kDataStatus,
    kDirectMode,
    kDiagnosis,
    kUserRole,
    kProgress,
    kMessage,
    kPaneCount
  };

  /// Null empties the pane. One with room for the icon alone gives the text as its tooltip.
  void ShowSign(Pane pane, const Sign* sign);
  void SetPaneText(Pane pane, const Text& text);
  void PaintPane(Pane pane, Gui::Surface& surface) const;
  bool IsDiagnosisClickable() const { return wantsDiagnosisClicks_ && diagnosis_ != Diagnosis::None; }
  void OnDiagnosisClicked();

  std::array<Gui::Canvas, kPaneCount> panes_;
  Gui::ProgressBar progress_;
  int progressStep_ = 10;
  Diagnosis diagnosis_ = Diagnosis::None;
  bool wantsDiagnosisClicks_ = true;
  bool followsDataSetState_ = true;
};
