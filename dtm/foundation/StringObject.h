#pragma once

#include "dtm/foundation/IPersistence.h"

/// A text that is saved with the data set. A new one counts as changed.
class CStringObject final : public IPersistence {
 public:
  const Text& GetValue() const { return value_; }
  /// Counts as a change only when the text is another one.
  void SetIfDifferent(const Text& value) {
    if (value == value_) return;
    value_ = value;
    dirty_ = true;
  }

  void ReadFromXML(const Text& text) override {
    value_ = text;
    dirty_ = false;
  }
  Text WriteToXML() override { return value_; }
  bool IsDirty() const override { return dirty_; }
  void ResetDirty() override { dirty_ = false; }

 private:
  Text value_;
  bool dirty_ = true;
};
