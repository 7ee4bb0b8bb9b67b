#pragma once

#include <istream>

#include "frame/Frame.h"
#include "frame/Words.h"

namespace StandIn {

/// Steps that a scenario knows besides its own.
class IMoreSteps {
 public:
  virtual ~IMoreSteps() = default;
  /// False when there is no such step. A reaction runs in the middle of other work, and must not wait for its end.
  virtual bool Run(const Text& name, Words& words, bool isReaction) = 0;
  /// Before the DTM is stopped at the scenario's end.
  virtual void Finish() = 0;
};
using MakeMoreSteps = std::function<std::unique_ptr<IMoreSteps>(Frame& frame)>;

/// Goes on when nobody has anything to do. Raises RunError when that takes longer than the limit in milliseconds.
void Settle(std::uint32_t limit = 10000);

/// Plays a scenario, steps one a line, with a frame and a device of its own, and prints what is called and answered. A
/// DTM that is left at the end is stopped. Raises RunError, whose text begins with the place. The set-up, if any, may
/// change the new frame.
void PlayScenario(std::istream& steps, const std::string& name, std::ostream& out,
                  const std::function<void(Frame&)>& setUp = {}, const MakeMoreSteps& moreSteps = {});

/// All steps with their arguments, one a line.
void PrintSteps(std::ostream& out);
void PrintStep(std::ostream& out, const Text& name, const Text& arguments, const Text& effect);

}  // namespace StandIn
