#pragma once

#include <utility>

#include "dtm/foundation/IPersistence.h"
#include "dtm/foundation/Threading.h"

/// A text that is saved with the data set. A new one counts as changed. Callable from any thread.
class CStringObject final : public IPersistence {
 public:
  Text GetValue() const {
    const CAutoLock lock(lock_);
    return value_;
  }
  /// Counts as a change only when the text is another one.
  void SetIfDifferent(const Text& value) {
    const CAutoLock lock(lock_);
    if (std::exchange(value_, value) != value) dirty_ = true;
  }

  void ReadFromXML(const Text& text) override {
    const CAutoLock lock(lock_);
    value_ = text;
    dirty_ = false;
  }
  Text WriteToXML() override { return GetValue(); }
  bool IsDirty() const override {
    const CAutoLock lock(lock_);
    return dirty_;
  }
  void ResetDirty() override {
    const CAutoLock lock(lock_);
    dirty_ = false;
  }

 private:
  mutable Threading::CCriticalSection lock_;  ///< of both members
  Text value_;
  bool dirty_ = true;
};
