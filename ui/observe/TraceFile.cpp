/*
 * Turns rows into text and brings them to disk. WriteCsv composes the whole content in memory,
 * with FormatNumber for the values, and opens the file only afterwards, so a failed conversion
 * leaves an existing file as it was. Failures of the file reach the caller as an exception from
 * WriteCsv, but as a number from ProbeFile.
 */
#include "ui/observe/TraceFile.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <system_error>

#include "platform/text/Format.h"
#include "platform/text/Paths.h"
#include "platform/windows/Application.h"
#include "platform/windows/NumberFormat.h"

namespace Observe {

namespace {

constexpr std::size_t kLongestNumber = 31;
constexpr int kPathNotFound = 3, kAccessDenied = 5;

// With tabs between the fields, a decimal comma in the user's number format cannot split a number.
std::string Line(const std::string& time, const std::string& first, const std::string& second) {
  return time + '\t' + first + '\t' + second + "\r\n";
}

}  // namespace

Text FormatTimeStamp() {
  const Gui::LocalTime now = Gui::Clock::Now();
  return Format(u"%d-%d-%d %d:%d:%d.%d", now.year, now.month, now.day, now.hour, now.minute, now.second,
                now.millisecond);
}

std::string FormatNumber(double value) {
  std::u16string number(Gui::FormatUserNumber(value).view());
  if (number.size() > kLongestNumber) return {};
  // The file's code page has neither the narrow space that groups French digits nor the true minus sign.
  std::ranges::replace(number, u'\u202F', u'\u00A0');
  std::ranges::replace(number, u'\u2212', u'-');
  return Text(number).ToAnsi();
}

void WriteCsv(const Text& path, const std::deque<CSingleData>& rows) {
  std::string bytes;
  // The first row can speak for all, because the rows of a recording are copies of one labelled
  // sample. Without rows the file becomes empty.
  if (!rows.empty()) bytes = Line("Time", rows.front().first.label.ToAnsi(), rows.front().second.label.ToAnsi());
  for (const CSingleData& row : rows) {
    bytes += Line(row.timeStamp.ToAnsi(), FormatNumber(row.first.value), FormatNumber(row.second.value));
  }

  // Binary mode keeps the "\r\n" of each line from becoming "\r\r\n".
  std::FILE* const file = std::fopen(NativePath(path).c_str(), "wb");
  if (!file) throw std::system_error(errno, std::generic_category());
  int error = std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size() ? 0 : errno;
  // Closing flushes the buffer, so a full disk may show only here.
  if (std::fclose(file) != 0) error = errno;
  if (error != 0) throw std::system_error(error, std::generic_category());
}

int ProbeFile(const Text& path) {
  const std::filesystem::path native = NativePath(path);
  // The "x" makes fopen fail on an existing file, so the removal below can only hit the file
  // created here.
  if (std::FILE* const file = std::fopen(native.c_str(), "wbx")) {
    std::fclose(file);
    std::remove(native.c_str());
    return 0;
  }
  switch (const int error = errno) {
    case EEXIST:
      // If "a.csv_temp" is taken, "a.csv_temp_" is tried next.
      return ProbeFile(path + u"_");
    case EACCES:
    case EPERM:
    case EROFS:
      return kAccessDenied;
    case ENOENT:
    case ENOTDIR:
      return kPathNotFound;
    default:
      return error;
  }
}

}  // namespace Observe
