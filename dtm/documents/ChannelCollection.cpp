#include "dtm/documents/ChannelCollection.h"

#include <algorithm>

HRESULT CChannelCollection::GetItem(const Variant& key, IFdtChannel** channel) {
  if (!channel) return E_POINTER;
  *channel = nullptr;
  const auto item = key.IsText() ? std::ranges::find(items_, key.TextValue(), &Item::name)
                    : key.WholeValue() >= 1 && key.WholeValue() <= std::ssize(items_)
                        ? items_.begin() + (key.WholeValue() - 1)
                        : items_.end();
  if (item == items_.end()) return E_INVALIDARG;
  *channel = ComPtr(item->channel).Detach();
  return S_OK;
}

HRESULT CChannelCollection::GetCount(std::int32_t* count) {
  if (!count) return E_POINTER;
  *count = static_cast<std::int32_t>(items_.size());
  return S_OK;
}

HRESULT CChannelCollection::AddChannel(const Text& name, IFdtChannel* channel) {
  if (!channel) return E_POINTER;
  const auto item = std::ranges::find(items_, name, &Item::name);
  if (item == items_.end()) {
    items_.push_back({name, channel});
  } else {
    item->channel = channel;
  }
  return S_OK;
}

HRESULT CChannelCollection::RemoveAllChannels() {
  items_.clear();
  return S_OK;
}
