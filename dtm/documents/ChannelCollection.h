#pragma once

#include <vector>

#include "interfaces/FdtChannel.h"

/// The channels that a DTM offers, in the order in which they were added.
class CChannelCollection final : public ComObject<IChannelCollection, IChannelCollectionAdmin> {
 public:
  /// Answers null and E_INVALIDARG for a channel that is not there.
  HRESULT GetItem(const Variant& key, IFdtChannel** channel) override;
  HRESULT GetCount(std::int32_t* count) override;

  /// Takes the place of an older channel with that name.
  HRESULT AddChannel(const Text& name, IFdtChannel* channel) override;
  HRESULT RemoveAllChannels() override;

 private:
  struct Item {
    Text name;
    ComPtr<IFdtChannel> channel;
  };
  std::vector<Item> items_;
};
