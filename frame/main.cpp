/*
 * Turns the command line into one of three courses: a project in its window, a series of
 * scenarios, or the usage text. Main picks the course and its exit code. A RunError from any of
 * them travels up to main, which prints it and ends the process with the code that the error
 * carries.
 */
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <string>
#include <vector>

#include "frame/Overview.h"
#include "frame/windows/FrameWindow.h"
#include "frame/windows/UserSteps.h"
#include "platform/com/Apartment.h"
#include "platform/windows/Application.h"

namespace {

constexpr char kUsage[] =
    R"(vxmframe [--project FILE]             opens the frame's window on the simulated device, or without a display
                                      reads the device and prints its segments; keeps the data in FILE
vxmframe run [--documents] FILE...    plays scenarios; "-" is the standard input

Steps of a scenario, one a line:
)";

// Arguments are taken in order, so "--documents" counts for the files behind it: in "run a
// --documents b" the scenario a plays without documents and b with them.
int Run(const std::vector<std::string>& arguments) {
  bool showsDocuments = false;
  for (const std::string& argument : arguments) {
    if (argument == "--documents") {
      showsDocuments = true;
      continue;
    }
    std::ifstream file;
    if (argument != "-") file.open(argument);
    // For "-" the file was not opened at all, and such a stream still counts as good, so the test
    // passes.
    if (!file) throw StandIn::RunError(2, u"cannot open " + Text::FromUtf8(argument));
    StandIn::PlayScenarioWithControls(argument == "-" ? std::cin : file, argument, std::cout,
                                      [&](StandIn::Frame& frame) {
                                        if (showsDocuments) frame.communication->documents = &std::cout;
                                      });
  }
  return 0;
}

int ShowProject(const Text& file) {
  if (!Gui::Application::HasDisplay()) return StandIn::ShowDevice(file, std::cout);
  // Made before the frame and its window, and so destroyed after both.
  const Gui::Application application(Gui::Application::Screen::Desktop);
  StandIn::Frame frame;
  frame.projectFile = file;
  StandIn::FrameWindow(frame).Run();
  return 0;
}

int Main(const std::vector<std::string>& arguments) {
  if (arguments.empty()) return ShowProject(u"VXM.project");
  if (arguments.size() == 2 && arguments[0] == "--project") return ShowProject(Text::FromUtf8(arguments[1]));
  // "run" without anything behind it does not get here, but ends at the usage text with code 2.
  if (arguments.size() > 1 && arguments[0] == "run") return Run({arguments.begin() + 1, arguments.end()});
  const bool isAsked = arguments[0] == "--help";
  std::ostream& out = isAsked ? std::cout : std::cerr;
  out << kUsage;
  StandIn::PrintSteps(out);
  out << "\nSteps with the real controls, on the one in front; each ends by settling:\n";
  StandIn::PrintUserSteps(out);
  return isAsked ? 0 : 2;
}

}  // namespace

int main(int count, char** arguments) {
  const Apartment apartment;
  try {
    return Main({arguments + 1, arguments + count});
  } catch (const StandIn::RunError& error) {
    // _Exit flushes no streams, so what a scenario has printed so far would be lost without this.
    std::cout.flush();
    std::cerr << error.what() << std::endl;
    // At once: a DTM in the middle of its work may keep threads that never end.
    std::_Exit(error.exitCode);
  }
}
