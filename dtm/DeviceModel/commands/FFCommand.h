#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "dtm/DeviceModel/parameters/CollectionParameter.h"

/// One piece of the data of a command: the value of a parameter, or a constant byte.
struct CTransactionItem {
  ParameterId id = 0;
  /// The bits that the value takes in bytes which it shares with its neighbours; 0 for a value with bytes of its own.
  std::uint32_t bitMask = 0;
  std::uint8_t byteLength = 0;  ///< of the shared bytes; 0 is as many as the mask needs
  std::optional<std::uint8_t> constant = {};
  /// Leads from the parameter, then a collection, to the one with the value.
  std::shared_ptr<const ParameterPath> path = {};
};

/// One service of the device as data: an FMS read or write of an object, and what it carries.
struct CFFCommand {
  enum Direction : std::uint8_t { Read, Write };

  std::uint32_t number = 0;
  Direction direction = Read;
  std::uint8_t subindex = 0;  ///< 0 is the whole object, n its member n
  std::uint16_t objectIndex = 0;
  Text vfdTag = {};                          ///< of the virtual field device that holds the object
  std::vector<CTransactionItem> items = {};  ///< of a read's response or a write's request, in the order of the wire
  CVirtualMemory* targetStore = nullptr;     ///< the store of the items; null is the selected one
};
