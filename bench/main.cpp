/*
 * Runs the measurements in sequence and prints a closing note: the DTM comes first, without
 * windows, then the controls under an offscreen application. The exit code is 2 for refused
 * arguments, 0 at the end and the error's own code after a StandIn::RunError.
 */
#include <iostream>

#include "bench/Comparison.h"
#include "bench/Paths.h"
#include "frame/Journal.h"
#include "platform/com/Apartment.h"
#include "platform/windows/Application.h"

int main(int count, char** arguments) try {
  if (!TakeArguments(count, arguments)) return 2;
  const Apartment apartment;
  MeasureDtmMemory();
  PrintHead();
  MeasureDtm();  // before there are windows, in whose loop the thread would wait

  const Gui::Application application(Gui::Application::Screen::Offscreen);
  Gui::Clock::Stop();
  MeasureOnlineControl();
  MeasureOfflineControl();
  MeasureRecording();
  MeasureIdleControls();

  std::cout << "\n  Work is the processor time of all threads, in the best of many runs, and memory is what is in use"
               " on the heap. Reading\n  and uploading cost more when their threads wake each other across cores;"
               " \"taskset -c 0 make bench\" keeps path and\n  floor on the same one.\n\n";
  return 0;
} catch (const StandIn::RunError& error) {
  std::cerr << error.what() << std::endl;
  // Ends the process without static destructors or exit handlers.
  std::_Exit(error.exitCode);
}
