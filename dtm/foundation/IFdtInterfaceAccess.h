#pragma once

#include "interfaces/FdtCommunication.h"

/// The frame's interfaces as the calling thread may use them: ask anew on each thread and for each piece of work.
class IFdtInterfaceAccess {
 public:
  virtual ~IFdtInterfaceAccess() = default;

  /// Null while the frame has given no communication.
  virtual ComPtr<IFdtCommunication> GetCommunication() = 0;
};
