#pragma once

#include <vector>

#include "platform/com/Object.h"

/// What the DTM asks of its frame. Callable from any thread; a frame that refuses or fails gives an empty answer.
class IContainerServices {
 public:
  virtual ~IContainerServices() = default;

  /// Shows an FDT user message and waits for the user's answer, a document too.
  virtual Text UserDialog(const Text& message) = 0;

  /// Another DTM of the project. Give it back with ReleaseDTMForSystemTag, after the last pointer to it is gone.
  virtual ComPtr<IDispatch> GetDTMForSystemTag(const Text& systemTag) = 0;
  virtual bool ReleaseDTMForSystemTag(const Text& systemTag) = 0;
  /// The system tags of the DTMs below a channel.
  virtual std::vector<Text> GetLinkedDTMs(const Text& systemTag, const Text& channelPath) = 0;
};
