#pragma once

#include <cstdint>

/// Names a view, its entry in the navigation, a tab page or a custom dialog.
using ViewId = std::uint32_t;
constexpr ViewId kNoView = 0xFFFFFFFF;

/// How bad the state of a value is, or the worst one in a view. Higher is worse.
enum StatusLevel : std::int32_t {
  kLevelNormal,
  kLevelRefreshing,
  kLevelDataSet,
  kLevelModified,
  kLevelInvalid,
  kLevelNotAvailable,
};

/// What a value's level says of the user's input: nothing, when the value is bad and he has not touched it.
constexpr StatusLevel InputLevelOf(StatusLevel level, bool isTouched) {
  return level < kLevelInvalid ? level : isTouched ? kLevelInvalid : kLevelNormal;
}

/// The DTM's state, as far as a control cares.
enum class ConnectionState { Connected, Disconnected, Connecting, Disconnecting, StandBy, Disturbed };
