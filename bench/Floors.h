#pragma once

#include <libxml/tree.h>

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// The least work for a task, done with nothing of this system.

/// A document as libxml2 keeps it.
class ParsedDocument {
 public:
  explicit ParsedDocument(const std::string& utf8);
  void Write() const;

 private:
  const std::unique_ptr<xmlDoc, void (*)(xmlDocPtr)> document_;
};

/// Three threads hand on to each other as the frame, the worker and the thread for the frame's events do for one access
/// to the device.
class HandOvers {
 public:
  HandOvers();
  ~HandOvers();
  void Run();

 private:
  struct Threads;
  const std::unique_ptr<Threads> threads_;
};

/// Writes the bytes in hexadecimal digits and reads them again.
void ConvertToHexAndBack(const std::vector<std::uint8_t>& bytes);
