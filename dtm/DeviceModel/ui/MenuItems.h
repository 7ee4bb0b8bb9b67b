#pragma once

#include <atomic>
#include <memory>
#include <vector>

#include "dtm/DeviceModel/parameters/CollectionParameter.h"
#include "dtm/foundation/Threading.h"

class CUserInfo;

enum class EMenuElementKind {
  Parameter,  ///< the control follows from the parameter and the fields below
  FloatBar,   ///< a number as a bar
  Method,     ///< a button that starts a method of the device
  Caption,
  StaticText,
  Image,
  CustomDialog,  ///< a place for a dialog of the control itself
  ColumnBreak,   ///< goes on in the right-hand column
  NewRow,        ///< goes on in a new row on the left
  EmptyCell,
};

/// The parameters of a gauge besides its status; 0 for a limit that it lacks.
struct CGaugeParameters {
  ParameterId value = 0;
  ParameterId lolo = 0;
  ParameterId lo = 0;
  ParameterId hi = 0;
  ParameterId hihi = 0;
};

/// One row of a view: a control, or where the next one goes.
struct CMenuElement {
  EMenuElementKind kind = EMenuElementKind::Parameter;
  std::uint32_t id = 0;           ///< the parameter, or the custom dialog
  ParameterPath memberPath = {};  ///< leads from a collection to the parameter that is meant
  Text text = {};                 ///< a text key in braces, or the text itself; a method's name, an image's path

  bool visible = true;
  bool readOnly = false;
  bool hideLabel = false;
  bool autoSize = false;
  bool horizontalBar = true;
  bool showInstanceDatasetIcon = false;  ///< the value is that of the data set
  std::int32_t width = -1;               ///< -1 is none, these three
  std::int32_t height = -1;
  std::int32_t helpContextId = -1;

  std::uint32_t bitMask = 0;       ///< shows this bit only
  std::uint32_t linkedViewId = 0;  ///< the view that a status leads to
  CGaugeParameters gauge = {};     ///< with a value, the parameter is the status of a gauge
};

/// Who sees a menu item: one bit for each kind of user.
enum UserBits : std::uint32_t {
  kObserverBit = 0x01,
  kOperatorBit = 0x02,
  kMaintenanceBit = 0x04,
  kPlanningEngineerBit = 0x08,
  kOemServiceBit = 0x10,
  kAdministratorBit = 0x20,
  kAllUserBits = 0x3F,
};

/// The kinds of user that somebody is.
std::uint32_t ComputeUserMask(const CUserInfo& user);

enum class EMenuItemKind { View, TabContainer, Tab };

/// An entry of a menu and the view that it opens. A tab container has no view of its own; its tabs are no entries.
/// Once the menus stand, only the label and the help context change, on any thread.
class CMenuItem {
 public:
  CMenuItem(CMenuItem* parent, EMenuItemKind kind, std::uint32_t id, Text label, bool visible,
            std::int32_t helpContextId = -1)
      : kind(kind), id(id), parent(parent), visible(visible), helpContextId(helpContextId), label_(std::move(label)) {}

  const EMenuItemKind kind;
  const std::uint32_t id;
  CMenuItem* const parent;  ///< null for the root of a tree
  const bool visible;
  std::uint32_t userBits = 0;
  std::vector<std::unique_ptr<CMenuItem>> children;  ///< the tabs among them
  std::vector<CMenuElement> elements;
  bool doubleColumn = false;
  bool verticalDivider = true;
  std::atomic<std::int32_t> helpContextId;

  bool IsShownTo(std::uint32_t users) const { return visible && (userBits & users); }
  /// The first item with this id, here or below, that one of the users may see. It need not be visible.
  const CMenuItem* FindViewItem(std::uint32_t users, std::uint32_t viewId) const;

  /// A text key, which stands in braces except for tabs; what else is not in braces is the text itself.
  Text GetLabel() const;
  void SetLabel(const Text& label);
  /// The label as the user reads it, in the current language.
  Text GetLabelText() const;

 private:
  mutable Threading::CCriticalSection lock_;
  Text label_;
};
