/*
 * Keeps the stores by id and the selected one as a plain pointer; adding a store also hands it the
 * collection's lock, under which it guards its values from then on.
 */
#include "dtm/DeviceModel/stores/Parameters.h"

#include <algorithm>
#include <stdexcept>

#include "dtm/foundation/LanguageSupport.h"

namespace {

[[noreturn]] void ThrowUnknownStore() { throw std::invalid_argument(GetText(u"UNKNOWN_VIRTUAL_MEMORY").ToUtf8()); }

}  // namespace

bool CParameters::AddVirtualMemory(CVirtualMemory& store, int id) {
  if (!stores_.emplace(id, &store).second) return false;
  store.lock_ = &lock_;
  return true;
}

CVirtualMemory& CParameters::GetVirtualMemory(int id) const {
  const auto found = stores_.find(id);
  if (found == stores_.end()) ThrowUnknownStore();
  return *found->second;
}

void CParameters::SelectVirtualMemory(int id) { selected_ = &GetVirtualMemory(id); }

int CParameters::GetSelectedId() const {
  // Only the pointer is kept, so the id is found by address; before any selection it is null,
  // matches no entry and throws.
  const auto found = std::ranges::find(stores_, selected_.load(), &std::pair<const int, CVirtualMemory*>::second);
  if (found == stores_.end()) ThrowUnknownStore();
  return found->first;
}
