#pragma once

#include <functional>

#include "platform/text/Text.h"

enum class OpenResult { Opened, FileNotFound, AccessDenied, NoProgram, Failed };

/// Opens an address that begins with "http://" or "https://", or else the file of that name, with the program that the
/// user's desktop has for it.
OpenResult OpenWithDesktop(const Text& addressOrPath);

/// Shows the page of a help topic: the file "2030.html" in the folder. False when there is no such page or no way to
/// show it.
bool ShowHtmlHelp(const Text& helpFolder, std::uint32_t contextId);

/// While it lives, it gets what would go to the desktop: an address, or the absolute path of a file that can be read.
/// It is called on the thread that opens. Of several the youngest counts.
class DesktopStandIn {
 public:
  explicit DesktopStandIn(std::function<void(const Text& addressOrPath)> open);
  ~DesktopStandIn();
  DesktopStandIn(const DesktopStandIn&) = delete;
  DesktopStandIn& operator=(const DesktopStandIn&) = delete;

  const std::function<void(const Text& addressOrPath)> open;
};
