#pragma once

#include <set>

#include "platform/windows/Containers.h"
#include "ui/framework/model/States.h"

// The five areas around the views, as the edit models use them. Once the control's window is gone they do nothing.

class CPopupHandler;
class IApplicationView;

/// The row of buttons below the views. A click fires the action of the button's id.
class IActionArea {
 public:
  enum class Side { Right, Left };

  virtual ~IActionArea() = default;
  /// 100 pixels wide, or as the label needs. Both are false when the id is taken.
  virtual bool AddButton(int id, const Text& label, Side side = Side::Right, bool fitToText = false) = 0;
  virtual bool AddButton(int id, const Text& label, Side side, const Gui::Rect& rect) = 0;
  virtual bool RemoveButton(int id) = 0;
  virtual void RemoveAllButtons() = 0;
  virtual bool SetButtonText(int id, const Text& label) = 0;
  virtual void EnableButton(int id, bool enable) = 0;
  virtual void EnableAllButtons(bool enable) = 0;
  virtual void ShowHelpButton(bool show) = 0;
  /// A picture or a text at the left end. False when the file gives no picture.
  virtual bool SetImage(const Text& path) = 0;
  virtual void SetInfoText(const Text& text, const Gui::Font& font, Gui::Color color) = 0;
};

/// The band at the top: the device's picture, three lines, a view if there is room, and the maker's logo.
class IIdentificationArea {
 public:
  virtual ~IIdentificationArea() = default;
  virtual void SetDeviceName(const Text& text) = 0;
  virtual void SetDeviceDescription(const Text& text) = 0;
  virtual void SetManufacturer(const Text& text) = 0;
  virtual void SetDevicePicture(const Gui::Image& picture) = 0;
  virtual void SetDevicePictureFromResource(int id) = 0;
  virtual void SetDevicePictureFromFile(const Text& path) = 0;
  virtual void SetCompanyLogo(const Gui::Image& logo) = 0;
  virtual void SetCompanyLogoFromResource(int id) = 0;
  virtual void SetCompanyLogoFromFile(const Text& path) = 0;
  /// What a click on the logo or the picture opens, while private dialogs are enabled.
  virtual void SetHomePageLink(const Text& link) = 0;
  void SetHomePageUrl(const Text& link) { SetHomePageLink(link); }
  virtual void SetDevicePictureLink(const Text& link) = 0;
  virtual void SetEmbeddedView(std::unique_ptr<IApplicationView> view) = 0;
  virtual void ShowEmbeddedView(bool show) = 0;
  virtual Gui::Window GetHwnd() const = 0;
};

struct TreeItemInfo {
  ViewId viewId = 0;
  Gui::TreeItem item = Gui::kNoItem;
  std::uint32_t state = 0;
  Text tag = {};
  bool expanded = false;
};

/// The tree beside the views. Selecting an entry activates its view.
class INavigationArea {
 public:
  /// Where the entries' images come from.
  enum class ImageMode { None, ViewStates, StatusLevels };

  virtual ~INavigationArea() = default;
  virtual Gui::Tree GetTree() const = 0;
  virtual void Enable(bool enable) = 0;
  virtual void ExpandAll() = 0;
  virtual void CollapseAll() = 0;
  /// Null removes the menu.
  virtual void SetPopupHandler(std::unique_ptr<CPopupHandler> handler) = 0;

  /// Behind a sibling, first with kNoItem, else last. A record lives until its entry is deleted.
  virtual TreeItemInfo& InsertItem(ViewId viewId, const Text& label, Gui::TreeItem parent,
                                   std::optional<Gui::TreeItem> after = {}) = 0;
  /// False for an entry with children.
  virtual bool DeleteItem(Gui::TreeItem item) = 0;
  virtual void DeleteChildItems(Gui::TreeItem item) = 0;
  virtual void DeleteAllItems() = 0;
  virtual TreeItemInfo* GetItemInfo(Gui::TreeItem item) = 0;
  virtual TreeItemInfo* FindItemByTag(const Text& tag) = 0;
  virtual Gui::TreeItem FindItemByViewId(ViewId viewId) const = 0;
  /// False when the view has no entry.
  virtual bool SelectView(ViewId viewId) = 0;

  virtual void SetImageMode(ImageMode mode) = 0;
  /// The icons of the six status levels, and no others.
  virtual void ResetStateIcons() = 0;
  virtual void SetStateIcon(std::uint32_t state, int sharedIconId) = 0;
  virtual void AddStateIcon(std::uint32_t state, const Gui::Image& icon) = 0;
  /// With StatusLevels: the worst level of each branch rises to its parents.
  virtual void UpdateItemState(ViewId viewId) = 0;
  /// With StatusLevels: the entries of these views count as modified at least, whether or not the views exist.
  virtual void SetModifiedViews(const std::set<ViewId>& viewIds) = 0;
  virtual std::uint32_t GetWorstItemState() const = 0;
  /// With ViewStates: takes the states of a view-state document.
  virtual void UpdateViewStates(const Text& document) = 0;
  /// In every mode: takes them as the states from 6 on, which an entry shows while it is collapsed.
  virtual void ApplyViewStates(const Text& document) = 0;
};

/// The strip at the bottom. None empties a pane.
class IStatusArea {
 public:
  enum class DataSetState { Default, ValidModified, InvalidModified, AllDataLoaded };
  enum class DataSource { DataSet, DataSetLocked, Device, DeviceLocked, Both, BothLocked, None };
  enum class DataStatus { Insecure, InvalidModified, Modified, None };
  enum class Diagnosis { Deactivated, Failure, FunctionalCheck, OffSpecification, MaintenanceRequired, Ok, None };
  enum class UserRole { Observer, Operator, Maintenance, PlanningEngineer, Administrator, OemService, None };

  virtual ~IStatusArea() = default;
  virtual void SetMessageText(const Text& text) = 0;
  virtual void SetConnectionState(ConnectionState state) = 0;
  virtual void SetCommunicating(bool communicating) = 0;
  virtual void SetDataSourceState(DataSource source) = 0;
  virtual void ShowInstanceDatasetMismatch(DataSetState state) = 0;
  /// For good.
  virtual void DisableDataSetStateDisplay() = 0;
  virtual void SetDataStatus(DataStatus status) = 0;
  virtual void ShowDirectMode(bool show) = 0;
  virtual void SetDiagnosticStatus(Diagnosis status) = 0;
  /// Whether a click on the diagnosis fires an event.
  virtual void SetStatusOption(bool clickable) = 0;
  virtual void SetUserRole(UserRole role) = 0;

  virtual void ShowProgressBar(bool show) = 0;
  // These return what was set before; a range as two halves of 16 bits, the lower bound in the low one.
  virtual std::uint32_t SetProgressRange(std::int16_t lower, std::int16_t upper) = 0;
  virtual int SetProgressPos(int position) = 0;
  virtual int OffsetProgressPos(int delta) = 0;
  virtual int SetProgressStep(int step) = 0;
};

/// The row of small buttons above the views. A click fires the action of the button's id; the text is its tooltip.
class IToolbarArea {
 public:
  enum class Kind { Checked, Unchecked, Push, DisabledPush };

  virtual ~IToolbarArea() = default;
  /// With an icon, a picture of the module or one from a file. No button when there is no such image.
  virtual void AddButton(int id, const Gui::Image& icon, Kind kind, const Text& text) = 0;
  virtual void AddButton(int id, int resourceId, Kind kind, const Text& text) = 0;
  virtual void AddButton(int id, const Text& path, Kind kind, const Text& text) = 0;
  virtual void AddSeparator() = 0;
  virtual void RemoveButton(int id) = 0;
  virtual void EnableButton(int id, bool enable) = 0;
};
