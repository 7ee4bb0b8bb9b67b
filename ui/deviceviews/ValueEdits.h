#pragma once

#include <algorithm>
#include <deque>
#include <vector>

#include "dtm/foundation/Conversions.h"
#include "ui/deviceviews/SegmentLimitEditControl.h"

/// Which items of a dialog show a parameter, and how it is typed.
struct ValueBinding {
  std::uint32_t offset;  ///< of the parameter's id from a base
  const char16_t* valueType;
  const char16_t* editFormat;
  int editId;
  int iconId = 0, unitId = 0;  ///< 0 is none
};

/// The edits of one dialog, which are bound together.
template <typename Edit = CSegmentLimitEditControl>
class CValueEdits {
 public:
  /// The site outlives it, and the dialog has the items.
  CValueEdits(const DialogSite& site, const Gui::Window& dialog, std::vector<ValueBinding> bindings)
      : site_(site), dialog_(dialog), bindings_(std::move(bindings)) {
    for (const ValueBinding& binding : bindings_) {
      edits_.emplace_back(site, Gui::Edit(Item(binding.editId)), Gui::Picture(Item(binding.iconId)));
    }
  }

  /// Binds the first so many, whose windows go by their parameters' ids from now on.
  void Bind(std::uint32_t base, std::size_t count = SIZE_MAX) {
    if (!site_.descriptions) return;
    for (std::size_t i = 0; i < std::min(count, edits_.size()); ++i) {
      const ValueBinding& binding = bindings_[i];
      const std::uint32_t id = base + binding.offset;
      edits_[i].Bind(site_.descriptions->GetParameterDescription(site_.application, id), id, binding.valueType,
                     binding.editFormat);
      const Text name = CConversions::ToString(id);
      for (const int item : {binding.editId, binding.iconId, binding.unitId}) Item(item).SetName(name);
    }
  }

  /// Null when none shows the parameter.
  Edit* Find(std::uint32_t parameterId) {
    const auto found = std::ranges::find(edits_, parameterId, &Edit::GetParameterId);
    return found == edits_.end() ? nullptr : &*found;
  }

  auto begin() { return edits_.begin(); }
  auto end() { return edits_.end(); }
  auto begin() const { return edits_.begin(); }
  auto end() const { return edits_.end(); }

 private:
  Gui::Window Item(int id) const { return id == 0 ? Gui::Window() : dialog_.Child(id); }

  const DialogSite& site_;
  const Gui::Window dialog_;
  const std::vector<ValueBinding> bindings_;
  std::deque<Edit> edits_;
};
