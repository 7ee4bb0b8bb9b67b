#include "platform/desktop/Desktop.h"

#include <spawn.h>
#include <strings.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <mutex>
#include <thread>
#include <vector>

#include "platform/text/Format.h"
#include "platform/text/Paths.h"

namespace {

std::mutex standInsLock;
std::vector<const DesktopStandIn*> standIns;

std::function<void(const Text&)> CurrentStandIn() {
  const std::lock_guard lock(standInsLock);
  return standIns.empty() ? nullptr : standIns.back()->open;
}

bool IsWebAddress(const std::string& text) {
  return strncasecmp(text.c_str(), "http://", 7) == 0 || strncasecmp(text.c_str(), "https://", 8) == 0;
}

OpenResult RunOpener(std::string argument) {
  std::string program = "xdg-open";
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

}  // namespace

OpenResult OpenWithDesktop(const Text& addressOrPath) {
  std::string target = addressOrPath.ToUtf8();
  if (target.empty()) return OpenResult::FileNotFound;
  if (!IsWebAddress(target)) {
    // An absolute path, so that no file name is taken for an option or an address.
    target = std::filesystem::absolute(NativePath(addressOrPath)).string();
    if (access(target.c_str(), R_OK) != 0) return errno == EACCES ? OpenResult::AccessDenied : OpenResult::FileNotFound;
  }
  const auto standIn = CurrentStandIn();
  if (!standIn) return RunOpener(target);
  standIn(Text::FromUtf8(target));
  return OpenResult::Opened;
}

bool ShowHtmlHelp(const Text& helpFolder, std::uint32_t contextId) {
  const std::filesystem::path page = NativePath(helpFolder) / Format(u"%u.html", contextId).ToUtf8();
  return OpenWithDesktop(Text::FromUtf8(page.string())) == OpenResult::Opened;
}

DesktopStandIn::DesktopStandIn(std::function<void(const Text&)> open) : open(std::move(open)) {
  const std::lock_guard lock(standInsLock);
  standIns.push_back(this);
}

DesktopStandIn::~DesktopStandIn() {
  const std::lock_guard lock(standInsLock);
  std::erase(standIns, this);
}
