#include "dtm/documents/Desktop.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "dtm/foundation/FilePaths.h"
#include "platform/text/Format.h"

OpenResult OpenWithDesktop(const Text& path) {
  // An absolute path, so that no file name is taken for an option.
  const std::string file = std::filesystem::absolute(NativePath(path)).string();
  if (access(file.c_str(), R_OK) != 0) return errno == EACCES ? OpenResult::AccessDenied : OpenResult::FileNotFound;

  std::string program = "xdg-open";
  std::string argument = file;
  char* const arguments[] = {program.data(), argument.data(), nullptr};
  pid_t opener = 0;
  if (posix_spawnp(&opener, program.c_str(), nullptr, nullptr, arguments, environ) != 0) return OpenResult::NoProgram;

  // Mostly it ends as soon as the window is there; some desktops let it run until the user closes the window.
  int status = 0;
  for (int waits = 0; waitpid(opener, &status, WNOHANG) == 0; ++waits) {
    if (waits == 100) return OpenResult::Opened;
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  if (status == 0) return OpenResult::Opened;
  constexpr int kNoTool = 3;
  return WIFEXITED(status) && WEXITSTATUS(status) == kNoTool ? OpenResult::NoProgram : OpenResult::Failed;
}

bool ShowHtmlHelp(const Text& helpFolder, std::uint32_t contextId) {
  return OpenWithDesktop(CombineFilePath(helpFolder, Format(u"%u.html", contextId))) == OpenResult::Opened;
}
