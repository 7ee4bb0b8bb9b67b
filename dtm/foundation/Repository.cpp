#include "dtm/foundation/Repository.h"

#include <stdexcept>

void CRepository::SetItem(const Text& name, const Variant& value) {
  if (!CStreamWrapper::IsStorable(value)) throw std::invalid_argument("CRepository: Value cannot be stored");
  items_[name] = value;
  modified_ = true;
}

Variant CRepository::GetItem(const Text& name) const {
  const auto item = items_.find(name);
  if (item == items_.end()) throw std::runtime_error("CRepository: Item not found");
  return item->second;
}

void CRepository::SaveToStream(CStreamWrapper& stream) const {
  stream.WriteDWORD(static_cast<std::uint32_t>(items_.size()));
  for (const auto& [name, value] : items_) {
    stream.WriteString(name);
    stream.WriteVariant(value);
  }
}

void CRepository::LoadFromStream(CStreamWrapper& stream) {
  for (std::uint32_t left = stream.ReadDWORD(); left > 0; --left) {
    const Text name = stream.ReadString();
    SetItem(name, stream.ReadVariant());
  }
  modified_ = false;
}
