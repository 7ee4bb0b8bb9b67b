#pragma once

#include <istream>

#include "frame/Frame.h"

namespace StandIn {

/// Plays a scenario, steps one a line, with a frame and a device of its own, and prints what is called and answered. A
/// DTM that is left at the end is stopped. Raises RunError, whose text begins with the place. The set-up, if any, may
/// change the new frame.
void PlayScenario(std::istream& steps, const std::string& name, std::ostream& out,
                  const std::function<void(Frame&)>& setUp = {});

/// All steps with their arguments, one a line.
void PrintSteps(std::ostream& out);

}  // namespace StandIn
