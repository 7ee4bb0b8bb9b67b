#pragma once

#include <utility>
#include <vector>

#include "dtm/DeviceModel/parameters/ValueTypes.h"

/// Leads from parameter ids to objects, in the order of the ids. It lies in one piece of memory, for there are
/// thousands of entries, which mostly come in that order, and each value from the device looks up several.
template <typename T>
class CParameterMap {
 public:
  /// Null for an unknown id.
  T* Find(ParameterId id) const {
    const std::size_t place = FindPlace(id);
    return place < entries_.size() && entries_[place].first == id ? entries_[place].second : nullptr;
  }

  /// The entry of the id; a new one is null.
  T*& operator[](ParameterId id) {
    const std::size_t place = FindPlace(id);
    if (place == entries_.size() || entries_[place].first != id)
      entries_.emplace(entries_.begin() + place, id, nullptr);
    return entries_[place].second;
  }

  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }

 private:
  /// A binary search without the branch that a processor guesses wrong every other time.
  std::size_t FindPlace(ParameterId id) const {
    if (entries_.empty() || entries_.back().first < id) return entries_.size();
    std::size_t first = 0;
    for (std::size_t count = entries_.size(); count > 1; count -= count / 2) {
      first += entries_[first + count / 2 - 1].first < id ? count / 2 : 0;
    }
    return first;
  }

  std::vector<std::pair<ParameterId, T*>> entries_;
};
