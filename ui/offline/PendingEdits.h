#pragma once

#include <set>

#include "ui/framework/model/IUIController.h"

namespace Offline {

/// What the user has entered, and neither applied nor discarded. A stored value that he has not touched is no part of
/// it, however bad it is.
struct PendingEdits {
  /// From the DTM's named value "PendingEdits", and from the views: they alone know what is still being typed, or is
  /// too bad to be sent.
  PendingEdits(const Text& ofDtm, const IUIController& controller);

  bool Exist() const { return level >= kLevelModified; }

  /// Modified when all are valid, else invalid.
  StatusLevel level = kLevelNormal;
  /// The active view does not show them all: an upload that fails gives edits back wherever the user is by then.
  bool someAreUnseen = false;
  /// Where those can be seen.
  std::set<ViewId> viewsOfUnseen;
};

}  // namespace Offline
