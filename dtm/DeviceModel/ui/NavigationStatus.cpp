#include "dtm/DeviceModel/ui/NavigationStatus.h"

#include <algorithm>

#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/DeviceModel/ui/ParameterDescriptionBuilder.h"
#include "dtm/documents/FdtElements.h"
#include "dtm/foundation/Conversions.h"
#include "interfaces/UpdateKinds.h"

namespace {

/// The states of a view, worse ones having greater numbers.
enum ViewState : std::uint32_t {
  kFine = 0,
  kModified = 3,
  kWrongValue = 4,
  kNotAvailable = 5,
  kModifiedAndWrong = 7,
};

void AddViewState(const XmlNode& area, const CMenuItem& item, const Text& state, const Text& error = {}) {
  AppendElement(area, u"ApplicationView",
                {{u"viewID", CConversions::ToString(item.id)}, {u"state", state}, {u"semanticError", error}});
}

/// In its own view or on one of its tabs.
bool Shows(const CMenuItem& item, ParameterId id) {
  const auto isIn = [id](const CMenuElement& element) {
    return element.kind == EMenuElementKind::Parameter && element.id == id;
  };
  const auto isOnTab = [id](const auto& child) { return child->kind == EMenuItemKind::Tab && Shows(*child, id); };
  return std::ranges::any_of(item.elements, isIn) || std::ranges::any_of(item.children, isOnTab);
}

}  // namespace

void CNavigationStatus::AddEntries(const XmlNode& parent, const CMenuItem& item) const {
  for (const auto& child : item.children) {
    if (!child->IsShownTo(userBits_) || child->kind == EMenuItemKind::Tab) continue;
    const XmlNode entry = AppendElement(
        parent, u"Entry",
        {{u"label", child->GetLabelText()}, {u"assignedApplicationViewId", CConversions::ToString(child->id)}});
    if (!item.parent) entry.SetAttribute(u"tag", u"RootItem");
    const Status status = EvaluateEntry(*child);
    entry.SetAttribute(u"dataStatus", CConversions::ToString(status.code));
    entry.SetAttribute(u"semanticError", status.error);
    AddEntries(entry, *child);
    const bool leadsNowhere = child->id == 0 && !entry.FirstChild();  // view 0 is the empty one
    if (leadsNowhere) parent.RemoveChild(entry);
  }
}

std::uint32_t CNavigationStatus::AddViewStates(const XmlNode& area, const CMenuItem& item) const {
  std::uint32_t worst = kFine;
  for (const auto& child : item.children) {
    if (!child->IsShownTo(userBits_)) continue;
    const Status status = EvaluateView(*child);
    const std::uint32_t code = std::max(status.code, AddViewStates(area, *child));
    AddViewState(area, *child, CConversions::ToString(code), status.error);
    worst = std::max(worst, code);
  }
  return worst;
}

void CNavigationStatus::AddBoundStates(const XmlNode& area, const CMenuItem& item, const CMenuBuilder& menus) const {
  for (const auto& child : item.children) {
    if (!child->IsShownTo(userBits_)) continue;
    AddBoundStates(area, *child, menus);
    std::vector<std::int64_t> values;
    const std::vector<ParameterId>& bound = menus.GetBoundParameters(child->id);
    for (const ParameterId id : bound) {
      const CPrimitiveParameter* parameter = store_.FindPrimitiveParameter(id);
      if (!parameter) continue;
      values.push_back(parameter->IsValueValid() ? parameter->GetValueWrapper().GetInt64()
                                                 : UpdateKind::kUnknownStatus);
    }
    if (values.empty() || values.size() != bound.size()) continue;
    AddViewState(area, *child, CConversions::ToString(static_cast<std::int32_t>(std::ranges::max(values))));
  }
}

void CNavigationStatus::AddEntriesThatShow(const XmlNode& parent, const CMenuItem& item, ParameterId id) const {
  for (const auto& child : item.children) {
    if (!child->IsShownTo(userBits_) || child->kind == EMenuItemKind::Tab) continue;
    if (Shows(*child, id)) AppendElement(parent, u"Entry", {{u"viewID", CConversions::ToString(child->id)}});
    AddEntriesThatShow(parent, *child, id);
  }
}

CNavigationStatus::Status CNavigationStatus::EvaluateView(const CMenuItem& item) const {
  bool wrong = false;
  bool modified = false;
  Text error;
  for (const CMenuElement& element : item.elements) {
    if (element.kind != EMenuElementKind::Parameter || !element.visible) continue;
    const CParameterBase* parameter = store_.FindParameter(element.id);
    if (!parameter) continue;
    const CParameterState state = descriptions_.EvaluateParameterState(*parameter);
    if (state.invalid) error = state.invalidText;
    if (!state.available) return {wrong && modified ? kModifiedAndWrong : kNotAvailable, error};
    wrong |= state.invalid;
    modified |= state.modified;
  }
  if (wrong) return {modified ? kModifiedAndWrong : kWrongValue, error};
  return {modified ? kModified : kFine};
}

CNavigationStatus::Status CNavigationStatus::EvaluateEntry(const CMenuItem& item) const {
  if (item.kind != EMenuItemKind::TabContainer) return EvaluateView(item);
  for (const auto& tab : item.children) {
    const Status status = tab->kind == EMenuItemKind::Tab ? EvaluateView(*tab) : Status();
    if (status.code != kFine) return status;
  }
  return {};
}
