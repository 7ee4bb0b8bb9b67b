#pragma once

#include "ui/deviceviews/ValueEdits.h"
#include "ui/online/SegmentLimitEditControl.h"

namespace Online {

/// A parameter of a segment that has the device reset something, and reads 0 again when that is done.
struct ResetCommand {
  int listId;
  std::uint32_t offset;
  /// The texts of its values, from 0 on, have keys that are numbered one after the other.
  const char16_t* keyPrefix;
  int firstKey, valueCount;
};

/// The limit edits of a dialog and the list that starts a reset. They take input only while the DTM is online, the user
/// may write and no reset is under way.
class CLimitGroup {
 public:
  /// The site outlives it, and the dialog has the items.
  CLimitGroup(const DialogSite& site, const Gui::Window& dialog, std::vector<ValueBinding> limits,
              const ResetCommand& reset);
  ~CLimitGroup();

  /// Stops watching a reset. The fields are empty and locked afterwards.
  void Bind(int segment);
  /// Locks the fields and marks them as not available, until the DTM tells of their values.
  void ShowAllNotAvailable();
  /// Has the limits and the reset command read.
  void RequestViewData2() const;
  void UpdateTexts() const;

  /// As a DTMInfo document names it; empty changes nothing.
  void OnDtmState(const Text& state);
  /// False when the parameter is none of the group's.
  bool OnParameterChanged(std::uint32_t parameterId);

 private:
  bool MayWriteToDevice() const;
  bool MayEdit() const { return !pollTicks_ && MayWriteToDevice(); }
  void SetEditable(bool editable);
  std::uint32_t ResetId() const;
  std::uint32_t ResetValue() const;
  void ShowResetValue() const;
  void OnResetChosen();
  void OnPollTick();
  void StopPoll();

  const DialogSite& site_;
  const Gui::Window dialog_;
  CValueEdits<CSegmentLimitEditControl> edits_;
  const ResetCommand reset_;
  const Gui::ComboBox list_;
  IParameterDescription* resetDescription_ = nullptr;
  int segment_ = 0;
  bool isStepped_ = false;        ///< the closed list shows an entry that the user has stepped to, and not confirmed
  std::optional<int> pollTicks_;  ///< since a reset was written, while it is watched
};

}  // namespace Online
