/*
 * Joins the limit edits of a segment with the list that starts a reset in the device. Bind chooses
 * the segment, and the DTM's notifications then fill and free the fields. A chosen reset is
 * written to the device and watched by a timer, which has it read until it is 0 again or the ticks
 * run out. As long as pollTicks_ holds a count, notifications cannot free the fields.
 */
#include "ui/online/LimitGroup.h"

#include "ui/deviceviews/DialogTexts.h"
#include "ui/deviceviews/SegmentBlock.h"
#include "ui/online/DeviceRequests.h"

namespace Online {

namespace {

constexpr int kPollTimer = 1000;
constexpr std::uint32_t kPollPeriod = 1000;
constexpr int kLastPollTick = 10;

}  // namespace

CLimitGroup::CLimitGroup(const DialogSite& site, const Gui::Window& dialog, std::vector<ValueBinding> limits,
                         const ResetCommand& reset)
    : site_(site),
      dialog_(dialog),
      edits_(site, dialog, std::move(limits)),
      reset_(reset),
      list_(dialog.Child(reset.listId)) {
  list_.Enable(false);
  // A reset cannot be undone, and Tab leads here from the last limit: a stray key or notch of the wheel starts none.
  list_.OnChosen([this](bool fromList) {
    isStepped_ = !fromList;
    if (fromList) OnResetChosen();
  });
  // The exchange clears the mark before anything else happens, so Enter without a step does
  // nothing, and a later loss of focus does not put the old value back.
  list_.OnEnter([this] {
    if (std::exchange(isStepped_, false)) OnResetChosen();
  });
  list_.OnKillFocus([this](Gui::FocusLoss) {
    if (std::exchange(isStepped_, false)) ShowResetValue();
  });
}

// The timer and the list's callbacks hold this pointer, so both have to go before the group does.
CLimitGroup::~CLimitGroup() {
  StopPoll();
  list_.DropCallbacks();
}

// For a segment that does not exist, or without descriptions, the earlier binding and a running
// poll stay as they are.
void CLimitGroup::Bind(int segment) {
  if (!SegmentBlock::Exists(segment) || !site_.descriptions) return;
  StopPoll();
  list_.Enable(false);
  list_.Select(0);
  // Has to be set before ResetId() is used below, which computes the id from it.
  segment_ = segment;
  edits_.Bind(SegmentBlock::Base(segment));
  resetDescription_ = site_.descriptions->GetParameterDescription(site_.application, ResetId());
  list_.SetName(CConversions::ToString(ResetId()));
}

void CLimitGroup::ShowAllNotAvailable() {
  SetEditable(false);
  for (CSegmentLimitEditControl& edit : edits_) edit.ResetStatus();
}

void CLimitGroup::RequestViewData2() const { RequestSegmentView(site_, segment_, 2); }

void CLimitGroup::UpdateTexts() const {
  // Clear loses the selection, so its index is kept. With nothing selected, -1 becomes 0, the
  // first entry.
  const int selection = std::max(list_.Selection(), 0);
  list_.Clear();
  for (int value = 0; value < reset_.valueCount; ++value) {
    list_.Add(GetNumberedText(site_, reset_.keyPrefix, reset_.firstKey + value));
  }
  list_.Select(selection);
}

void CLimitGroup::OnDtmState(const Text& state) {
  if (state == u"Online") {
    SetEditable(!pollTicks_ && site_.MayWrite());
  } else if (!state.empty()) {
    ShowAllNotAvailable();
  }
}

bool CLimitGroup::OnParameterChanged(std::uint32_t parameterId) {
  if (resetDescription_ && parameterId == ResetId()) {
    list_.Enable(MayEdit());
    resetDescription_->Refresh(site_.application);
    // An open list or an unconfirmed step is a choice in progress, which an arriving value must
    // not overwrite.
    if (!list_.IsOpen() && !isStepped_) ShowResetValue();
    return true;
  }
  CSegmentLimitEditControl* edit = edits_.Find(parameterId);
  if (edit) edit->Refresh(MayEdit());
  return edit != nullptr;
}

bool CLimitGroup::MayWriteToDevice() const {
  return site_.controller.GetDtmState() == ConnectionState::Connected && site_.MayWrite();
}

void CLimitGroup::SetEditable(bool editable) {
  for (CSegmentLimitEditControl& edit : edits_) edit.SetEditable(editable);
  list_.Enable(editable);
}

std::uint32_t CLimitGroup::ResetId() const { return SegmentBlock::Base(segment_) + reset_.offset; }

std::uint32_t CLimitGroup::ResetValue() const {
  return resetDescription_ ? CConversions::ToULongNoCheck(resetDescription_->GetValue()) : 0;
}

void CLimitGroup::ShowResetValue() const {
  // The comparison is by value across signed and unsigned, so 4294967295 is not taken for -1. A
  // value without an entry leaves the selection alone.
  if (std::cmp_less(ResetValue(), reset_.valueCount)) list_.Select(static_cast<int>(ResetValue()));
}

void CLimitGroup::OnResetChosen() {
  const int wanted = list_.Selection();
  if (wanted < 0 || std::cmp_equal(wanted, ResetValue()) || !site_.access) return;
  if (!resetDescription_ || !MayWriteToDevice()) return ShowResetValue();

  Text refusal;
  CheckResult(site_.access->SetEngineeringValue(site_.application, static_cast<std::int32_t>(ResetId()),
                                                CConversions::ToString(wanted), &refusal));
  if (!refusal.empty()) return;
  // Or the first tick would take the 0 from before for the end of the reset.
  resetDescription_->Refresh(site_.application);
  RequestWrite(site_, ResetId());
  RequestViewData2();
  // A count of 0 is not the same as none: from here on MayEdit() is false until StopPoll.
  pollTicks_ = 0;
  dialog_.SetTimer(kPollTimer, kPollPeriod, [this] { OnPollTick(); });
}

void CLimitGroup::OnPollTick() {
  // A value of 0 ends the watch at once. Otherwise ticks 1 to 9 ask again and the tenth gives up,
  // about ten seconds after the write.
  if (ResetValue() != 0 && ++*pollTicks_ < kLastPollTick) return RequestViewData2();
  StopPoll();
  // Comes after StopPoll, since MayEdit() would still be false before it.
  SetEditable(MayEdit());
}

void CLimitGroup::StopPoll() {
  dialog_.KillTimer(kPollTimer);
  pollTicks_.reset();
}

}  // namespace Online
