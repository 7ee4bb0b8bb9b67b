#include "dtm/foundation/RingLogger.h"

#include <unistd.h>

#include <chrono>
#include <ctime>
#include <iostream>
#include <optional>

#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FdtEnumTexts.h"
#include "dtm/foundation/SystemInfo.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"
#include "platform/text/Format.h"
#include "platform/text/Paths.h"

namespace {

std::optional<std::uint32_t> ToNumber(const Text& text) {
  try {
    return CConversions::ToUnsignedLong(text);
  } catch (const std::exception&) {
    return {};
  }
}

/// A name of a level or its number.
int ToLogLevel(const Text& text) {
  const std::uint32_t number = ToNumber(text).value_or(0);
  return number >= 1 && number <= 5 ? static_cast<int>(number) : StringToLogLevel(text);
}

Text EntryPrefix() {
  const auto now = std::chrono::system_clock::now().time_since_epoch();
  const auto milliseconds = std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
  const std::time_t seconds = milliseconds / 1000;
  std::tm local{};
  localtime_r(&seconds, &local);
  return Format(u"[%04d-%02d-%02d %2d:%02d:%02d.%03d] [TID=%u] ", local.tm_year + 1900, local.tm_mon + 1, local.tm_mday,
                local.tm_hour, local.tm_min, local.tm_sec, milliseconds % 1000, gettid());
}

/// Log files have the line ends of the frames' platform.
std::string WithFileLineEnds(const std::string& text) {
  std::string out;
  for (const char c : text) {
    if (c == '\n') out += '\r';
    out += c;
  }
  return out;
}

}  // namespace

bool CRingLogger::Configure(const Text& configuration) noexcept {
  if (enabled_) return true;
  try {
    // Loaded before the lock is taken: the loader has a lock of its own and writes to this log.
    const XmlDocument document = GetXMLLoader().LoadFromString(configuration);
    const auto setting = [&](const char16_t* query) { return CXMLUtilities::GetNodeValue(document, query); };
    const CAutoLock lock(lock_);
    if (enabled_) return true;
    if (CXMLUtilities::NodeExists(document, u"//Configuration/@logLevel")) {
      level_ = ToLogLevel(setting(u"//Configuration/@logLevel"));
    }
    if (const Text outFile = setting(u"//Configuration/@outFile"); !outFile.empty()) {
      baseFile_ = NativePath(outFile);
      maximumSize_ = ToNumber(setting(u"//@maxSizeInBytes")).value_or(0);
      numberOfFiles_ = std::max(1u, ToNumber(setting(u"//@numberOfMaxLogFiles")).value_or(1));
      const bool truncate = setting(u"//@truncate") == u"1";
      OpenFileOfRing(truncate ? 0 : FindFileWithRoom(), truncate);
      if (!file_.is_open()) return false;
    }
    enabled_ = true;
    WriteHeader(configuration);
  } catch (...) {
    // Nobody could be told but the log itself: it stays off, and a later configuration may succeed.
  }
  return enabled_;
}

void CRingLogger::WriteHeader(const Text& configuration) {
  const CWinOSInfo system = CWinOSInfo::ReadVersion();
  WriteLine(u"OS Name:                  " + system.GetOSName());
  WriteLine(u"OS Version:               " + system.GetVersionText());
  CFileVersionReader frame;
  if (frame.SetHostProgram()) {
    WriteLine(u"FrameApplicaion:          " + frame.GetProductName());
    WriteLine(u"FrameApplicaion Version:  " + frame.GetProductVersion());
  }
  WriteLine(configuration);
}

bool CRingLogger::Log(int level, const Text& context, const Text& first, const Text& second,
                      const Text& third) noexcept {
  if (!Takes(level)) return false;
  try {
    const Text where = context.empty() ? Text() : u", " + context;
    WriteEntry(Format(u"Level: %d%s\n%s\n%s\n%s\n", level, where, first, second, third));
    return true;
  } catch (...) {
    return false;  // a log that cannot be written must not stop what it reports on
  }
}

bool CRingLogger::WriteLine(const Text& text) {
  if (!enabled_) return false;
  WriteEntry(text + u"\n");
  return true;
}

void CRingLogger::WriteEntry(const Text& text) {
  const std::string entry = (EntryPrefix() + text).ToUtf8();
  const CAutoLock lock(lock_);
  if (file_.is_open() && maximumSize_ != 0 && file_.tellp() > std::streamoff{maximumSize_}) {
    OpenFileOfRing((ringIndex_ + 1) % numberOfFiles_, true);
  }
  if (file_.is_open()) {
    file_ << WithFileLineEnds(entry) << std::flush;
    if (file_) return;
    file_.clear();  // the disk may have room again for the next one
  }
  std::cerr << entry;
}

std::filesystem::path CRingLogger::FileOfRing(std::uint32_t index) const {
  if (index == 0) return baseFile_;
  auto name = baseFile_.stem();
  name += "_" + std::to_string(index);
  name += baseFile_.extension();
  return baseFile_.parent_path() / name;
}

void CRingLogger::OpenFileOfRing(std::uint32_t index, bool truncate) {
  file_.close();
  file_.clear();
  ringIndex_ = index;
  const auto mode = truncate ? std::ios::trunc : std::ios::app | std::ios::ate;
  file_.open(FileOfRing(index), std::ios::binary | std::ios::out | mode);
}

std::uint32_t CRingLogger::FindFileWithRoom() const {
  for (std::uint32_t index = 0; maximumSize_ != 0 && index < numberOfFiles_; ++index) {
    std::error_code missing;
    const auto size = std::filesystem::file_size(FileOfRing(index), missing);
    if (missing || size < maximumSize_) return index;
  }
  return 0;
}

CRingLogger& GetLogger() {
  static CRingLogger instance;
  return instance;
}
