#pragma once

#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <sstream>
#include <utility>

/// While it lives, it gets what would go to standard error: the failures that the guards of the controls log, and the
/// warnings of the windows. A sanitizer's report does not come this way.
class Complaints {
 public:
  Complaints() = default;
  ~Complaints() {
    std::cerr.rdbuf(streamBefore_);
    std::fclose(std::exchange(stderr, fileBefore_));
    std::free(printed_);
  }
  Complaints(const Complaints&) = delete;

  /// Those since the last call.
  std::string Take() {
    std::fflush(stderr);
    const std::string news = logged_.str() + (printed_ + std::exchange(taken_, size_));
    logged_.str({});
    return news;
  }

 private:
  std::stringbuf logged_;
  std::streambuf* const streamBefore_ = std::cerr.rdbuf(&logged_);
  char* printed_ = nullptr;
  std::size_t size_ = 0, taken_ = 0;
  std::FILE* const fileBefore_ = std::exchange(stderr, open_memstream(&printed_, &size_));
};
