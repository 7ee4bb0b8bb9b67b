/*
 * Draws the bar of panes that shows the state of the DTM and its data, the user's role, progress
 * and a message. A state code picks an entry from a constant table, ShowSign puts its icon and its
 * text or tooltip on the pane's canvas, and PaintPane draws what the canvas holds. UpdateUI joins
 * this path with names read from a DTM document. Create has to come first, since ShowSign drops
 * any sign while there is no window. A click on the diagnosis pane goes the other way, to the
 * controller as an event.
 */
#include "ui/framework/areas/StatusArea.h"

#include "dtm/foundation/Conversions.h"
#include "interfaces/UpdateKinds.h"
#include "ui/framework/model/IUIController.h"
#include "ui/framework/model/UIEvents.h"
#include "ui/framework/util/GlobalUtilities.h"
#include "ui/framework/util/SharedIcons.h"

struct CStatusArea::Sign {
  int icon;  ///< 0 for none
  UiText text;
  // Null where the DTM has no name for the state; CodeOf then passes over the entry.
  const char16_t* name = nullptr;  ///< what the DTM calls the state
};

namespace {

using Sign = CStatusArea::Sign;

constexpr int kHeight = 24, kPaneGap = 2, kPadding = 4, kIconSize = 16;
constexpr int kIconPaneWidth = kIconSize + 2 * kPadding;
// Indexed by Pane, so both must keep the same order. ShowSign also takes a width of exactly
// kIconPaneWidth (16 + 2 * 4 = 24) to mean that the text goes into the tooltip, so a pane meant to
// show text must not be that wide.
constexpr int kPaneWidths[] = {
    120,             // connection
    kIconPaneWidth,  // activity
    144,             // data source
    kIconPaneWidth,  // mismatch
    kIconPaneWidth,  // data status
    kIconPaneWidth,  // direct mode
    kIconPaneWidth,  // diagnosis
    140,             // user role
    100,             // progress
    0,               // the message takes the rest
};

constexpr int kStatusAnimationTimer = 65001;
constexpr std::uint32_t kActivityLingersMs = 100;

// Each table is in the order of its enumeration.
constexpr Sign kConnectionSigns[] = {
    {Icons::kConnected, UiText::Connected, u"Online"},
    {Icons::kDisconnected, UiText::Disconnected},
    {Icons::kConnecting, UiText::Connecting, u"GoingOnline"},
    {Icons::kDisconnecting, UiText::Disconnecting, u"GoingOffline"},
    {Icons::kStandBy, UiText::StandBy, u"CommunicationSet"},
    {Icons::kDisturbed, UiText::Disturbed, u"Aborted"},
};
constexpr Sign kDataSourceSigns[] = {
    {Icons::kDataSet, UiText::DataSet},
    {Icons::kDataSetLocked, UiText::DataSetLocked},
    {Icons::kDevice, UiText::Device},
    {Icons::kDeviceLocked, UiText::DeviceLocked},
    {Icons::kDeviceAndDataSet, UiText::DeviceAndDataSet},
    {Icons::kDeviceAndDataSetLocked, UiText::DeviceAndDataSetLocked},
};
constexpr Sign kDataStatusSigns[] = {
    {Icons::kNotAvailable, UiText::InsecureValue},
    {Icons::kInvalid, UiText::InvalidModified},
    {Icons::kModified, UiText::Modified},
};
constexpr Sign kDiagnosisSigns[] = {
    {Icons::kDiagnosisDeactivated, UiText::DiagnosisDeactivated},
    {Icons::kPaneFailure, UiText::Failure},
    {Icons::kPaneFunctionCheck, UiText::FunctionalCheck},
    {Icons::kPaneOffSpecification, UiText::OffSpecification},
    {Icons::kPaneMaintenance, UiText::MaintenanceRequired},
    {Icons::kGood, UiText::Ok},
};
constexpr Sign kUserRoleSigns[] = {
    {0, UiText::Observer, u"observer"},
    {0, UiText::Operator, u"operator"},
    {0, UiText::MaintenancePersonnel, u"maintenance"},
    {0, UiText::PlanningEngineer, u"planningEngineer"},
    {0, UiText::Administrator, u"administrator"},
    {0, UiText::OemService, u"oemService"},
};
constexpr Sign kMismatchSign{Icons::kDataSetMismatch, UiText::DataSetMismatch};
constexpr Sign kDirectModeSign{Icons::kDirectMode, UiText::DirectMode};

template <typename Code>
const Sign* SignOf(std::span<const Sign> signs, Code code) {
  const auto index = static_cast<std::size_t>(code);
  return index < signs.size() ? &signs[index] : nullptr;
}

template <typename Code>
Code CodeOf(std::span<const Sign> signs, const Text& name, Code otherwise) {
  const auto found = std::ranges::find_if(signs, [&](const Sign& sign) { return sign.name && name == sign.name; });
  return found == signs.end() ? otherwise : static_cast<Code>(found - signs.begin());
}

// An icon moves the text from 4 to 24 pixels. In the connection pane, 120 wide, that leaves 96 for
// the text instead of 116.
Gui::Rect TextRect(const Gui::Canvas& pane) {
  const int left = pane.GetIcon() ? kIconPaneWidth : kPadding;
  const Gui::Size size = pane.GetRect().Extent();
  return {left, 0, size.width - left, size.height};
}

}  // namespace

CStatusArea::CStatusArea(IUIController& controller) : CFrameArea(controller, kHeight) {}

void CStatusArea::Create(const Gui::Window& parent) {
  window_ = Gui::Panel::Create(parent, {0, 0, 0, kHeight});
  window_.SetBackground(Gui::Colors::kFace);

  int left = 0;
  // Each pane starts where the last one ended plus the gap: connection at 0, activity at 120 + 2 =
  // 122, data source at 122 + 24 + 2 = 148.
  for (int pane = 0; pane < kPaneCount; ++pane) {
    panes_[pane] = Gui::Canvas::Create(window_, {left, 1, kPaneWidths[pane], kHeight - 1}, Gui::Canvas::Kind::Pane);
    panes_[pane].SetName(CConversions::ToString(pane));
    // The pane number is captured by value, since the handler runs long after the loop variable is
    // gone.
    panes_[pane].OnPaint([this, pane](Gui::Surface& surface) { PaintPane(static_cast<Pane>(pane), surface); });
    left += kPaneWidths[pane];
    if (pane != kMessage) Gui::Line::Create(window_, {left, 1 + kPadding, kPaneGap, kHeight - 1 - 2 * kPadding});
    left += kPaneGap;
  }
  panes_[kDiagnosis].OnClicked([this] { OnDiagnosisClicked(); });
  SetDiagnosticStatus(Diagnosis::None);

  const Gui::Rect room = panes_[kProgress].GetRect();
  // The bar is a child of the whole area, not of the pane. It lies over the progress pane, two
  // pixels in on each side, and stays hidden until ShowProgressBar.
  progress_ = Gui::ProgressBar::Create(window_, {room.x + 2, room.y + 2, room.width - 4, room.height - 4});
  progress_.Show(false);

  window_.OnSize([this, edge = Gui::Line::Create(window_, {})] {
    const int width = window_.ClientSize().width;
    edge.SetRect({0, 0, width, 1});
    const Gui::Canvas& message = panes_[kMessage];
    // The message pane was created with width 0 and gets its real width only here. The maximum
    // keeps it from turning negative when the window is narrower than the panes before it.
    message.Resize({std::max(width - message.GetRect().x, 0), kHeight - 1});
    SetPaneText(kMessage, message.GetText());  // it may fit now, or no longer
  });
}

void CStatusArea::UpdateUI(std::int32_t kind, const Text& text) {
  if (kind != UpdateKind::kDtmInfo) return;
  const XmlDocument info = CGlobalUtilities::LoadXmlDocument(text);
  if (!info) return;
  // An attribute that is absent or empty leaves its pane as it was, so a document may carry only
  // what has changed.
  if (const Text state = CGlobalUtilities::GetXmlValue(info, u"//@state"); !state.empty())
    SetConnectionState(ConnectionStateFromName(state));
  if (const Text state = CGlobalUtilities::GetXmlValue(info, u"//@dataSetState"); !state.empty())
    SetDataSetStateByName(state);
  if (const Text flag = CGlobalUtilities::GetXmlValue(info, u"//@isCommunicating"); !flag.empty())
    SetCommunicating(flag == u"1");
}

ConnectionState CStatusArea::ConnectionStateFromName(const Text& name) {
  // Disconnected has no name in the table, so it is reached through this fallback, as is any
  // unknown name.
  return CodeOf(kConnectionSigns, name, ConnectionState::Disconnected);
}

IStatusArea::DataSetState CStatusArea::DataSetStateFromName(const Text& name) {
  if (name == u"validModified") return DataSetState::ValidModified;
  if (name == u"invalidModified") return DataSetState::InvalidModified;
  return name == u"allDataLoaded" ? DataSetState::AllDataLoaded : DataSetState::Default;
}

IStatusArea::UserRole CStatusArea::UserRoleFromName(const Text& name) {
  return CodeOf(kUserRoleSigns, name, UserRole::None);
}

void CStatusArea::SetDataSetStateByName(const Text& name) {
  // The flag holds back only states that come by name; a direct call of
  // ShowInstanceDatasetMismatch still shows.
  if (followsDataSetState_) ShowInstanceDatasetMismatch(DataSetStateFromName(name));
}

void CStatusArea::SetConnectionState(ConnectionState state) {
  const Sign* sign = SignOf(kConnectionSigns, state);
  // A state outside the table is shown as Disconnected rather than as an empty pane.
  ShowSign(kConnection, sign ? sign : SignOf(kConnectionSigns, ConnectionState::Disconnected));
}

void CStatusArea::SetCommunicating(bool communicating) {
  if (communicating) {
    // A pending timer from the last transaction would otherwise clear the icon in the middle of
    // this one.
    window_.KillTimer(kStatusAnimationTimer);
    // Each call with true swaps the two icons, so repeated calls make the animation. The icon on
    // the pane is the only record of which one comes next.
    const bool showsFirst = panes_[kActivity].GetIcon().Number() == Icons::kRefreshing;
    const Sign next{showsFirst ? Icons::kRefreshingAlternate : Icons::kRefreshing, UiText::Communicating};
    ShowSign(kActivity, &next);
    return;
  }
  // The icon lingers, so that it does not flicker between two transactions.
  panes_[kActivity].SetToolTip({});
  window_.SetTimer(kStatusAnimationTimer, kActivityLingersMs, [this] {
    // Stopping the timer in its own handler makes it fire once.
    window_.KillTimer(kStatusAnimationTimer);
    ShowSign(kActivity, nullptr);
  });
}

void CStatusArea::SetDataSourceState(DataSource source) { ShowSign(kDataSource, SignOf(kDataSourceSigns, source)); }

void CStatusArea::ShowInstanceDatasetMismatch(DataSetState state) {
  // Only the two modified states count as a mismatch.
  const bool matches = state == DataSetState::Default || state == DataSetState::AllDataLoaded;
  ShowSign(kMismatch, matches ? nullptr : &kMismatchSign);
}

void CStatusArea::DisableDataSetStateDisplay() {
  // Nothing sets this back to true, so the named states stay ignored for the life of the area.
  followsDataSetState_ = false;
  ShowSign(kMismatch, nullptr);
}

void CStatusArea::SetDataStatus(DataStatus status) { ShowSign(kDataStatus, SignOf(kDataStatusSigns, status)); }

void CStatusArea::ShowDirectMode(bool show) { ShowSign(kDirectMode, show ? &kDirectModeSign : nullptr); }

void CStatusArea::SetDiagnosticStatus(Diagnosis status) {
  const Sign* sign = SignOf(kDiagnosisSigns, status);
  // A status without a sign is kept as None, so an empty pane can't be clicked.
  diagnosis_ = sign ? status : Diagnosis::None;
  ShowSign(kDiagnosis, sign);
  panes_[kDiagnosis].SetHandCursor(IsDiagnosisClickable());
}

void CStatusArea::SetStatusOption(bool clickable) {
  wantsDiagnosisClicks_ = clickable;
  panes_[kDiagnosis].SetHandCursor(IsDiagnosisClickable());
}

void CStatusArea::SetUserRole(UserRole role) { ShowSign(kUserRole, SignOf(kUserRoleSigns, role)); }

std::uint32_t CStatusArea::SetProgressRange(std::int16_t lower, std::int16_t upper) {
  const auto [lowerBefore, upperBefore] = progress_.Range();
  progress_.SetRange(lower, upper);
  // The former range in one value, lower bound in the low 16 bits and upper in the high 16: 0 to
  // 100 gives 0x00640000. Without the 16-bit cast, the sign bits of a negative lower bound would
  // spill into the upper half.
  return static_cast<std::uint16_t>(lowerBefore) | static_cast<std::uint32_t>(upperBefore) << 16;
}

int CStatusArea::SetProgressPos(int position) {
  const int before = progress_.Position();
  progress_.SetPosition(position);
  // The former position, which OffsetProgressPos passes on as well.
  return before;
}

void CStatusArea::ShowSign(Pane pane, const Sign* sign) {
  if (!window_) return;
  // The icon has to be set before the text, because SetPaneText measures against the room that the
  // icon leaves. User roles have icon number 0 and get an empty image.
  panes_[pane].SetIcon(sign && sign->icon != 0 ? CSharedIcons::GetIcon(sign->icon) : Gui::Image());
  const Text text = sign ? controller_.GetTextResource().GetText(sign->text) : Text();
  if (kPaneWidths[pane] == kIconPaneWidth)
    panes_[pane].SetToolTip(text);
  else
    SetPaneText(pane, text);
}

void CStatusArea::SetPaneText(Pane pane, const Text& text) {
  panes_[pane].SetText(text);
  // Has to be worked out again whenever the text, the icon or the width changes.
  panes_[pane].SetCut(!text.empty() && Gui::TextExtent(text).width > TextRect(panes_[pane]).width);
}

void CStatusArea::PaintPane(Pane pane, Gui::Surface& surface) const {
  const Gui::Canvas& canvas = panes_[pane];
  if (const Gui::Image icon = canvas.GetIcon())
    surface.Draw({kPadding, (canvas.GetRect().height - kIconSize) / 2, kIconSize, kIconSize}, icon);
  surface.Write(TextRect(canvas), canvas.GetText(), Gui::Colors::kText);
}

void CStatusArea::OnDiagnosisClicked() {
  // The click handler stays attached whatever the state, so the check belongs here; the hand
  // cursor is only a hint.
  if (!IsDiagnosisClickable()) return;
  // The event names the pane by its number and carries the diagnosis shown at the time of the
  // click.
  CStatusAreaEvent event(kDiagnosis);
  event.SetStatusOption(static_cast<int>(diagnosis_));
  controller_.FireEvent(event);
}
