#pragma once

#include <optional>

#include "dtm/DeviceModel/ui/LayoutBuilder.h"
#include "dtm/DeviceModel/ui/MenuBuilder.h"
#include "dtm/DeviceModel/ui/ParameterDescriptionBuilder.h"
#include "platform/xml/Xml.h"

class CParameters;
class CUserInfo;
class ICommonServices;
class IDTMNotification;
class IOperations;

/// Answers what the user interfaces ask of the device model: how they look, what they show, and what the user changes.
/// Requests may come from several threads at once; none leaves anything behind that another one uses.
///
/// A store is named by its id; an unknown one throws std::invalid_argument unless something else is said. Documents are
/// in the current language.
class CUIService {
 public:
  /// The methods may be null.
  CUIService(CParameters& parameters, ICommonServices& services, IOperations* methods);

  // To be set up before the first request

  CMenuBuilder& GetMenuBuilder() { return menus_; }
  /// Takes the layouts from a file instead of the menus. When that fails the user is told, and there are none.
  void LoadLayoutFile(const Text& path, IDTMNotification& notification);
  /// The path of the picture that fills views without controls.
  void SetDevicePicture(const Text& path) { devicePicture_ = path; }

  // Layouts

  /// A control's menu, as far as the user may see it, with the states of its entries.
  Text GetLayoutDescription(const CUserInfo& user, const Text& progId, int storeId);
  /// One view with its controls; without any when the user may not see it.
  Text GetLayoutDescriptionEx(const CUserInfo& user, const Text& progId, int storeId, std::uint32_t viewId) const;

  /// The states of the views that the last user who asked for a menu sees.
  Text BuildNavigationStatus(int storeId, const Text& progId) const;
  /// The states that the device itself reports for the entries.
  Text BuildBoundStatus(int storeId, const Text& progId) const;

  /// The edits that are not applied yet, each with the entries that have a field for it; empty when there is none. For
  /// example
  /// "<PendingEdits><Edit parameterID='5' valid='1'><Entry viewID='7'/></Edit></PendingEdits>".
  Text BuildPendingEdits(int storeId, const Text& progId) const;

  // Values

  /// The "ViewData" of the controls that a "ListOfControls" document names.
  Text GetViewData(int storeId, const Text& controls) const;
  Text GetViewDataForView(const CUserInfo& user, const Text& progId, int storeId, std::uint32_t viewId) const;
  /// The "ControlData" of one parameter.
  Text GetParameterDescription(int storeId, ParameterId id, ParameterDescriptionKind& kind) const;
  /// Sets after how many seconds a value of the device counts as not available.
  void NotifyDescriptionBuilder(std::uint32_t seconds) { descriptions_.SetMaximumValueAge(seconds); }

  // Edits

  /// Takes what the user typed. Returns why it was refused; never throws.
  Text SetEngineeringValue(int storeId, ParameterId id, const Text& value) const;

  // These may talk to the device. The first two never throw.

  void ExecutePreEditActions(int storeId, const Text& layout, std::uint32_t viewId) const;
  void ExecutePreEditActionsForControls(int storeId, const Text& controls) const;
  void ExecutePostEditAction(int storeId, ParameterId id) const;

 private:
  /// Empty when there is no such view for the user.
  XmlDocument WriteView(const CUserInfo& user, const Text& progId, int storeId, std::uint32_t viewId) const;
  template <class AddStates>
  Text WriteStates(int storeId, const Text& progId, AddStates addStates) const;
  void ExecutePreEditActionsOf(int storeId, const Text& xml, const Text& tags) const;

  CParameters& parameters_;
  ICommonServices& services_;
  IOperations* methods_;
  CMenuBuilder menus_;
  std::optional<CLayoutBuilder> layoutFile_;
  Text devicePicture_;
  CParameterDescriptionBuilder descriptions_;
  std::atomic<std::uint32_t> userBits_ = 0;
};
