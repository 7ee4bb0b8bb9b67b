#pragma once

#include <atomic>
#include <filesystem>
#include <fstream>

#include "dtm/foundation/Threading.h"
#include "platform/text/Text.h"

/// The trace log of the module: a file that may be limited in size and then rings through numbered ones, or standard
/// error. It drops everything until it is configured.
class CRingLogger {
 public:
  /// Takes a document with an element "Configuration", whose attributes may be "outFile", "truncate", "logLevel",
  /// "maxSizeInBytes" and "numberOfMaxLogFiles". The first one that works holds for good. Returns whether the log is
  /// on.
  bool Configure(const Text& configuration) noexcept;
  /// In place of a configuration: standard error, without a header.
  void LogToStandardError(int level) noexcept {
    if (!enabled_.exchange(true)) level_ = level;
  }
  /// Whether entries of the level are written: for those whose texts take long to make.
  bool Takes(int level) const noexcept { return enabled_ && level <= level_; }
  /// Writes one entry of a level from 1 (errors) to 5 (library traces); false when it is not written.
  bool Log(int level, const Text& context, const Text& first, const Text& second = {}, const Text& third = {}) noexcept;
  /// Writes one line whatever the level.
  bool WriteLine(const Text& text);

 private:
  void WriteHeader(const Text& configuration);
  void WriteEntry(const Text& text);
  std::filesystem::path FileOfRing(std::uint32_t index) const;
  void OpenFileOfRing(std::uint32_t index, bool truncate);
  /// The first file that has room, or the first of all.
  std::uint32_t FindFileWithRoom() const;

  std::atomic<bool> enabled_ = false;
  std::atomic<int> level_ = 2;
  Threading::CCriticalSection lock_;  // for what follows
  std::filesystem::path baseFile_;
  std::ofstream file_;
  std::uint32_t ringIndex_ = 0;
  std::uint32_t numberOfFiles_ = 1;
  std::uint32_t maximumSize_ = 0;  // in bytes; 0 is no limit
};

CRingLogger& GetLogger();
