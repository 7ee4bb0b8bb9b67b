#pragma once

#include <source_location>
#include <string>

#include "platform/com/Stream.h"
#include "platform/com/Variant.h"

/// Reads and writes the records of stored data sets, all little-endian. Frames keep these bytes in their projects, so
/// the forms must not change. A missing stream raises code 528; a failed or short transfer 522 with the HRESULT.
class CStreamWrapper {
 public:
  explicit CStreamWrapper(ComPtr<IStream> stream) : stream_(std::move(stream)) {}

  /// Remembers the position for RestoreSeekPointer.
  void StoreSeekPointer();
  void RestoreSeekPointer();
  void ResetSeekPointer();
  /// Some frames hand over a stream that stands at its end: such a one is read from its start, any other from where it
  /// stands.
  void FindInitialReadPosition();
  /// The current position: how much was written to a new stream.
  std::uint32_t GetDataSize();

  std::uint32_t ReadDWORD();
  void WriteDWORD(std::uint32_t number);
  /// Texts fail with std::runtime_error.
  Text ReadString();
  void WriteString(const Text& text);
  /// After a failure the stream stands where the value begins.
  Variant ReadVariant();
  void WriteVariant(const Variant& value);
  /// Whether ReadVariant would give the value back: it refuses objects and texts that fill more than 1 MiB.
  static bool IsStorable(const Variant& value);

 private:
  using Place = std::source_location;
  std::uint64_t Seek(std::int64_t move, StreamOrigin origin, Place place = Place::current());
  std::string Read(std::uint32_t count, Place place = Place::current());
  std::uint64_t ReadNumber(int bytes, Place place = Place::current());
  void Write(const std::string& bytes, Place place = Place::current());
  Variant ReadValue();

  ComPtr<IStream> stream_;
  std::uint64_t storedPosition_ = 0;
};

/// Copies up to count bytes between the streams' positions; returns how many arrived.
std::uint32_t CopyStream(IStream& source, IStream& target, std::uint32_t count);
