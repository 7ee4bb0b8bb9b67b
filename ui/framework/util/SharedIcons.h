#pragma once

#include "platform/windows/Painting.h"

/// The numbers of the icons, which are files beside the modules.
namespace Icons {

// The connection.
constexpr int kDisturbed = 1, kDisconnected = 2, kDisconnecting = 3, kConnecting = 4, kConnected = 5, kStandBy = 38;
/// These two take turns, which makes the blinking. The first also marks a value that refreshes by itself.
constexpr int kRefreshing = 16, kRefreshingAlternate = 44;

// Where the values come from.
constexpr int kDataSet = 6, kDataSetLocked = 7, kDevice = 8, kDeviceLocked = 9;
constexpr int kDeviceAndDataSet = 39, kDeviceAndDataSetLocked = 40, kDataSetMismatch = 41, kDirectMode = 15;

// The state of a value. The blank ones stand for "nothing to report", in a row and in the tree.
constexpr int kNotAvailable = 29, kInvalid = 30, kModified = 31, kBlank = 34, kBlankEntry = 45;

// The device's diagnosis: in the status area, and as the signs of status values.
constexpr int kGood = 36, kDiagnosisDeactivated = 42;
constexpr int kPaneMaintenance = 11, kPaneFailure = 12, kPaneFunctionCheck = 13, kPaneOffSpecification = 35;
constexpr int kFailure = 207, kMaintenance = 208, kOffSpecification = 209, kFunctionCheck = 210;
constexpr int kOfflineFailure = 203, kOfflineMaintenance = 204, kOfflineOffSpecification = 205,
              kOfflineFunctionCheck = 206;

// Commands.
constexpr int kNavigationTree = 20, kPrint = 202, kHome = 436, kHelp = 43, kLargeHelp = 46;

}  // namespace Icons

/// The icons that all controls of a module share, 16 x 16 pixels but for the large help icon.
class CSharedIcons {
 public:
  /// Counted: the icons are there from the first start of use to the last end.
  static void Initialize();
  static void Release();

  /// A shared icon or one of the module's own; no image when there is none.
  static Gui::Image GetIcon(int id);
  /// Id 0 takes the next free one. Returns the id, or 0 when it is taken.
  static int AddIcon(const Gui::Image& icon, int id);
  /// The same, or -1 when the file gives no icon.
  static int AddIconFromFile(const Text& path, int id);
};
