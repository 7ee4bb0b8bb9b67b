#pragma once

#include <cstdint>
#include <map>

/// Which image of a list a state has; the first, unless it was given another.
class CIconMapping {
 public:
  void SetImageIndex(std::uint32_t state, std::size_t index) { indexes_[state] = index; }
  std::size_t GetImageIndex(std::uint32_t state) const {
    const auto found = indexes_.find(state);
    return found == indexes_.end() ? 0 : found->second;
  }
  void Clear() { indexes_.clear(); }

 private:
  std::map<std::uint32_t, std::size_t> indexes_;
};
