#pragma once

#include <cstdint>
#include <vector>

#include "platform/text/Text.h"

/// One entry of an enumeration: the caption that the user sees, and the tag that is written when he picks it.
class CChoice {
 public:
  /// The empty one stands for no selection.
  explicit CChoice(bool isEmpty = true) : isEmpty_(isEmpty) {}
  CChoice(Text caption, Text tag, std::int32_t value = 0)
      : value_(value), caption_(std::move(caption)), tag_(std::move(tag)) {}

  const Text& GetCaption() const { return caption_; }
  const Text& GetTag() const { return tag_; }
  std::int32_t GetValue() const { return value_; }
  bool IsEmpty() const { return isEmpty_; }
  bool operator==(const CChoice& other) const { return tag_ == other.tag_ && caption_ == other.caption_; }

 private:
  std::int32_t value_ = 0;
  Text caption_, tag_;
  bool isEmpty_ = false;
};

/// The choices of one control, and which is selected.
class CChoiceCollection {
 public:
  int GetCount() const { return static_cast<int>(choices_.size()); }
  /// The empty choice for an index that has none.
  const CChoice& GetChoice(int index) const { return index >= 0 && index < GetCount() ? choices_[index] : empty_; }
  const CChoice& GetSelectedChoice() const { return GetChoice(selected_); }
  int GetSelectedIndex() const { return selected_; }
  auto begin() const { return choices_.begin(); }
  auto end() const { return choices_.end(); }

  /// Returns its index.
  int Add(const CChoice& choice) {
    choices_.push_back(choice);
    return GetCount() - 1;
  }
  /// Keeps the selected index.
  void Clear() { choices_.clear(); }
  /// Selects the first choice with the tag and returns its index; -1 when there is none.
  int SelectByTag(const Text& tag) {
    for (selected_ = 0; selected_ < GetCount(); ++selected_) {
      if (choices_[selected_].GetTag() == tag) return selected_;
    }
    return selected_ = -1;
  }

  /// The same choices in the same order, whichever is selected.
  bool operator==(const CChoiceCollection& other) const { return choices_ == other.choices_; }

 private:
  std::vector<CChoice> choices_;
  int selected_ = -1;
  CChoice empty_;
};
