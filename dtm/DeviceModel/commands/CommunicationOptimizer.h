#pragma once

#include <set>

#include "dtm/DeviceModel/commands/CommandSelector.h"
#include "dtm/foundation/Threading.h"

/// Spares the device reads: a read brings all values of its command, so one that is due or running serves them all.
/// Callable from any thread.
class CCommunicationOptimizer {
 public:
  explicit CCommunicationOptimizer(const CCommandSelector& selector) : selector_(selector) {}

  /// True for the first who asks for any parameter of a command: that one must read it, or forget it. False for a
  /// parameter that no command reads.
  bool IsReadNeeded(ParameterId id);
  /// The parameter's read has ended or will not take place, or its value is out of date: the next read is needed again.
  void ForgetParameter(ParameterId id);
  /// Forgets all.
  void Reset();

 private:
  const CCommandSelector& selector_;
  Threading::CCriticalSection lock_;
  std::set<const CFFCommand*> reads_;  // due or running; under the lock
};
