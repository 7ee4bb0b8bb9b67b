#pragma once

#include "frame/Frame.h"

namespace StandIn {

/// Where the device of a project is on its link.
constexpr std::uint8_t kNodeAddress = 20;

/// Starts the frame's DTM with the data in its project file, or with new ones; true in the first case. Raises RunError,
/// with advice for the user, when it does not start.
bool OpenProject(Frame& frame);

/// Reads the device through the DTM and prints who it is and how its segments are. The DTM's data set comes from the
/// project file, if there is one, and goes back there. Returns the exit code; RunError tells of a frame that cannot go
/// on. The set-up, if any, may change the frame before it begins.
int ShowDevice(const Text& projectFile, std::ostream& out, const std::function<void(Frame&)>& setUp = {});

}  // namespace StandIn
