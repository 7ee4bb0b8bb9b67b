#pragma once

#include "platform/com/Object.h"

/// Where to count a stream position from.
enum class StreamOrigin : std::uint32_t { Start = 0, Current = 1, End = 2 };

/// A stream of bytes, given by the frame or made in memory. It may be used from any thread, by one at a time.
struct IStream : IUnknown {
  static constexpr GUID IID = u"{0000000C-0000-0000-C000-000000000046}"_guid;

  /// Out-pointers may be null. A short read gives S_FALSE, or S_OK from some streams: the count tells.
  virtual HRESULT Read(void* bytes, std::uint32_t count, std::uint32_t* read) = 0;
  virtual HRESULT Write(const void* bytes, std::uint32_t count, std::uint32_t* written) = 0;
  virtual HRESULT Seek(std::int64_t move, StreamOrigin origin, std::uint64_t* position) = 0;
};

/// An empty stream that grows in memory.
ComPtr<IStream> CreateMemoryStream();
