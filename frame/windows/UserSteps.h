#pragma once

#include "frame/Scenario.h"
#include "frame/windows/ControlHost.h"

namespace StandIn {

/// Settles, and lets the windows do what they have to, if there are any.
void SettleWithWindows();

/// Plays a scenario that may also open the real controls and work them as a user does. Windows come with the first
/// "show": off the screen, and with their clock stopped. The second set-up may change their host.
void PlayScenarioWithControls(std::istream& steps, const std::string& name, std::ostream& out,
                              const std::function<void(Frame&)>& setUp = {},
                              const std::function<void(ControlHost&)>& setUpHost = {});

/// The steps that this adds, one a line.
void PrintUserSteps(std::ostream& out);

}  // namespace StandIn
