#include "dtm/DeviceModel/ui/MenuBuilder.h"

#include <algorithm>
#include <ranges>

#include "dtm/DeviceModel/ICommonServices.h"
#include "platform/text/Format.h"

namespace {

void SetMissingUserBits(CMenuItem& item, std::uint32_t userBits) {
  if (item.userBits == 0) item.userBits = userBits;
  for (const auto& child : item.children) SetMissingUserBits(*child, userBits);
}

}  // namespace

void CMenuBuilder::BeginMenu(const Text& progId, bool hideNavigation) {
  current_ = &trees_.emplace_back(progId, hideNavigation).root;
  current_->userBits = kAllUserBits;
}

void CMenuBuilder::BeginMenuItem(EMenuItemKind kind, std::uint32_t id, const Text& name, const Text& label,
                                 bool visible, std::int32_t helpContextId) {
  if (kind == EMenuItemKind::Tab && current_->kind != EMenuItemKind::TabContainer) return;
  if (id == kNextId) id = ++lastAutoId_;
  current_ =
      current_->children.emplace_back(std::make_unique<CMenuItem>(current_, kind, id, label, visible, helpContextId))
          .get();
  itemsById_.emplace(id, current_);
  names_.Register(id, name.empty() ? Format(u"MenuItem%u", id) : name);
}

void CMenuBuilder::EndMenuItem() {
  CMenuItem& parent = *current_->parent;
  if (!parent.parent) SetMissingUserBits(*current_, parent.userBits);
  current_ = &parent;
}

void CMenuBuilder::AddElement(CMenuElement element) {
  if (current_->kind == EMenuItemKind::TabContainer) return;
  if (element.kind == EMenuElementKind::ColumnBreak || element.kind == EMenuElementKind::NewRow) {
    current_->doubleColumn = true;
  }
  if (element.gauge.value) element.readOnly = true;
  current_->elements.push_back(std::move(element));
}

void CMenuBuilder::SetVerticalDivider(bool divider) {
  current_->doubleColumn = true;
  current_->verticalDivider = divider;
}

void CMenuBuilder::SetMenuItemLabel(std::uint32_t uiId, const Text& label) {
  for (auto [item, end] = itemsById_.equal_range(uiId); item != end; ++item) item->second->SetLabel(label);
}

void CMenuBuilder::SetHelpContextId(std::uint32_t uiId, std::int32_t helpContextId) {
  for (auto [item, end] = itemsById_.equal_range(uiId); item != end; ++item)
    item->second->helpContextId = helpContextId;
}

const CNavigationTree* CMenuBuilder::FindNavigationTree(const Text& progId) const {
  const auto found = std::ranges::find(trees_, progId, &CNavigationTree::progId);
  return found != trees_.end() ? &*found : nullptr;
}

const std::vector<ParameterId>& CMenuBuilder::GetBoundParameters(std::uint32_t uiId) const {
  static const std::vector<ParameterId> kNone;
  const auto found = bindings_.find(uiId);
  return found != bindings_.end() ? found->second : kNone;
}
