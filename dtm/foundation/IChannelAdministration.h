#pragma once

#include "interfaces/FdtChannel.h"

/// The channels that the DTM offers. Only for the frame's thread.
class IChannelAdministration {
 public:
  virtual ~IChannelAdministration() = default;

  /// The name becomes the channel's id.
  virtual void RegisterChannel(const Text& name, IFdtChannel* channel) = 0;
  virtual ComPtr<IChannelCollection> GetChannelCollection() = 0;
};
