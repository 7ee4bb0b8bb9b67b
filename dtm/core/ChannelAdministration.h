/*
 * Keeps the DTM's channels by name in one collection that callers may also hold.
 */
#pragma once

#include "dtm/documents/ChannelCollection.h"
#include "dtm/foundation/IChannelAdministration.h"

class CChannelAdministration final : public IChannelAdministration {
 public:
  void RegisterChannel(const Text& name, IFdtChannel* channel) override;
  ComPtr<IChannelCollection> GetChannelCollection() override { return channels_; }
  /// Code 582 when there is none of that name.
  ComPtr<IFdtChannel> FindChannelByName(const Text& name) const;
  void RemoveAllChannels() { channels_->RemoveAllChannels(); }

 private:
  // The pointer never changes, so whoever took the collection earlier sees later additions and
  // removals.
  const ComPtr<CChannelCollection> channels_{new CChannelCollection};
};
