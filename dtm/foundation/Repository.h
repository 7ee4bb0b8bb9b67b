#pragma once

#include <map>

#include "dtm/foundation/StreamWrapper.h"

/// Named values that are saved with the data set. A new repository counts as changed.
class CRepository {
 public:
  /// Raises std::invalid_argument for a value that a stored data set cannot hold; see CStreamWrapper::IsStorable.
  void SetItem(const Text& name, const Variant& value);
  /// A missing name raises std::runtime_error.
  Variant GetItem(const Text& name) const;

  void SaveToStream(CStreamWrapper& stream) const;
  /// Adds the stream's values to those that are here; of two with one name, the last stays.
  void LoadFromStream(CStreamWrapper& stream);

  bool IsModified() const { return modified_; }
  void ClearModified() { modified_ = false; }

 private:
  std::map<Text, Variant> items_;  // stored in this order: by UTF-16 units
  bool modified_ = true;
};
