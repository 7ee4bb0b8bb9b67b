#pragma once

#include <deque>
#include <string>

#include "platform/text/Text.h"

namespace Observe {

/// One value of a row. A column without a parameter keeps the empty label and the zero.
struct CParamData {
  Text label;
  double value = 0;  ///< not a number where the read brought no measurement
};

/// One row of a recording: what one read of the device brought.
struct CSingleData {
  Text timeStamp;
  CParamData first, second;
};

/// The local time, without leading zeros: "2024-3-5 9:7:3.45" has 45 milliseconds.
Text FormatTimeStamp();

/// A value as a field of the file, in the user's number format. Empty for one that is no number, or absurdly large.
std::string FormatNumber(double value);

/// Writes the rows with tabs between their fields, under a heading with the labels of the first. A file that cannot be
/// opened, written or closed raises a std::system_error.
void WriteCsv(const Text& path, const std::deque<CSingleData>& rows);

/// Creates a file and deletes it again, under a longer name where that one is taken. 0, or the code of the error.
int ProbeFile(const Text& path);

}  // namespace Observe
