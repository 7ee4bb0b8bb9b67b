#pragma once

#include <optional>

#include "platform/windows/Widgets.h"
#include "ui/framework/model/States.h"

class ITextResource;

/// What is known of a shown value. The first that holds, in this order, gives its level.
struct ValueState {
  bool available = true;
  std::optional<Text> error = {};  ///< why it is invalid
  bool modified = false;
  bool ofDataSet = false;
  bool refreshing = false;
};

StatusLevel LevelOf(const ValueState& state);
/// The number of the shared icon.
int IconOf(StatusLevel level);
/// What the icon of a level means; empty for the normal one.
Text GetStatusText(StatusLevel level, const ITextResource& texts);

/// Shows the state in its icon window and returns the level. An error is always the icon's tooltip; the other levels
/// explain themselves when texts are given.
StatusLevel ShowValueState(const Gui::Picture& icon, const ValueState& state, const ITextResource* texts);
