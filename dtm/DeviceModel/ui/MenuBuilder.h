#pragma once

#include <deque>
#include <map>

#include "dtm/DeviceModel/IMenuBuilder.h"
#include "dtm/DeviceModel/ui/MenuItems.h"

class INameLookup;

/// The menu of one control. Its entries are the children of the root, which is none itself.
struct CNavigationTree {
  static constexpr std::uint32_t kRootId = 999999;

  Text progId;
  bool hideNavigation;
  CMenuItem root{nullptr, EMenuItemKind::View, kRootId, {}, true};
};

/// Holds the menus of the user interfaces and the views that their entries open. They are described once, from the top
/// down, before the first control asks for them.
class CMenuBuilder final : public IMenuBuilder {
 public:
  /// Lets the builder number an item.
  static constexpr std::uint32_t kNextId = 0xFFFFFFFF;

  explicit CMenuBuilder(INameLookup& names) : names_(names) {}

  /// Starts the menu of a control: what follows goes there. The first menu of a control counts.
  void BeginMenu(const Text& progId, bool hideNavigation = false);
  /// Starts an item inside the current one and enters its name in the name lookup. Labels are text keys, in
  /// braces except for tabs. A tab that is in no tab container is ignored.
  void BeginMenuItem(EMenuItemKind kind, std::uint32_t id, const Text& name, const Text& label, bool visible = true,
                     std::int32_t helpContextId = -1);
  /// Goes back to the item around. An entry of the top level, once ended, is open to all users, except those parts of
  /// it that name theirs.
  void EndMenuItem();

  // These are for the current item.

  /// Adds a row to the view; a tab container has none.
  void AddElement(CMenuElement element);
  /// Sets two columns, with or without a line between them.
  void SetVerticalDivider(bool divider);
  void AddFlagsToCurrentItem(std::uint32_t userBits) { current_->userBits |= userBits; }

  /// The entry shows the state that the parameter's value is; of several parameters, the largest value.
  void BindUiIdToParameters(std::uint32_t uiId, std::vector<ParameterId> parameters) {
    bindings_[uiId] = std::move(parameters);
  }

  void SetMenuItemLabel(std::uint32_t uiId, const Text& label) override;
  /// Does the same for the help that an item's view opens.
  void SetHelpContextId(std::uint32_t uiId, std::int32_t helpContextId);

  /// Null for a control without a menu.
  const CNavigationTree* FindNavigationTree(const Text& progId) const;
  /// Empty for an unbound id.
  const std::vector<ParameterId>& GetBoundParameters(std::uint32_t uiId) const;

 private:
  INameLookup& names_;
  std::deque<CNavigationTree> trees_;
  std::multimap<std::uint32_t, CMenuItem*> itemsById_;
  std::map<std::uint32_t, std::vector<ParameterId>> bindings_;
  CMenuItem* current_ = nullptr;
  std::uint32_t lastAutoId_ = 1000000;
};
