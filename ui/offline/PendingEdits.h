#pragma once

#include <set>

#include "ui/framework/model/IUIController.h"

namespace Offline {

/// What the user has entered, and neither applied nor discarded. A stored value that he has not touched is no part of
/// it, however bad it is.
struct PendingEdits {
  using ParameterIds = std::set<std::uint32_t>;

  /// From the DTM's named value "PendingEdits", and from the views: they alone know what is still being typed, or is
  /// too bad to be sent. What was unseen before stays so until its page is in front.
  PendingEdits(const Text& ofDtm, const IUIController& controller, const ParameterIds& unseenBefore);

  bool Exist() const { return level >= kLevelModified; }

  /// Modified when all are valid, else invalid.
  StatusLevel level = kLevelNormal;
  /// Those that the DTM holds.
  ParameterIds committed;
  /// Those of them that the user may not know of: an upload that fails gives edits back wherever he is by then.
  ParameterIds unseen;
  /// Where these can be seen.
  std::set<ViewId> viewsOfUnseen;
};

}  // namespace Offline
