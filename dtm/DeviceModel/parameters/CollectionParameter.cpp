/*
 * Follows paths through nested collections until a parameter with a value is reached. The two
 * functions call each other: GetMember resolves the path stored with a member, and
 * ResolveNestedParameter asks GetMember for each step.
 */
#include "dtm/DeviceModel/parameters/CollectionParameter.h"

#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/LanguageSupport.h"

CParameterBase& CCollectionParameter::GetMember(std::int32_t key) const {
  const auto found = members_.find(key);
  CParameterBase* member = nullptr;
  if (found != members_.end()) {
    member = ResolveNestedParameter(GetVirtualMemory(), found->second.id, found->second.path);
  }
  if (!member) throw CBaseException::WithDescription(Here(), GetText(u"COLLECTION_PARAMETER_NOT_FOUND"));
  return *member;
}

CParameterBase* ResolveNestedParameter(const CVirtualMemory& store, ParameterId id, const ParameterPath& path) {
  CParameterBase* parameter = store.GetParameter(id);
  for (const CPathElement& step : path) {
    const auto* collection = dynamic_cast<const CCollectionParameter*>(parameter);
    // Also ends the walk for an unknown id, as the cast of null gives null.
    if (!collection) break;
    std::int32_t key = step.value;
    if (step.isReference && key != -1) {
      const double index = store.GetPrimitiveParameter(static_cast<ParameterId>(key)).GetValueWrapper().GetDouble();
      // Casting a double outside the range is undefined, so such an index, or NaN, becomes -1. A
      // fraction is cut off: 2.9 gives key 2.
      key = index > INT32_MIN && index <= INT32_MAX ? static_cast<std::int32_t>(index) : -1;
    }
    parameter = &collection->GetMember(key);
  }
  return parameter;
}
