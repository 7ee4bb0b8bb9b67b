/*
 * Keeps a stream's bytes in a vector, with one position shared by reading and writing. Read and
 * Write advance it by the bytes they handled, and Seek may set it beyond the end, where Read finds
 * nothing. No lock guards this state.
 */
#include "platform/com/Stream.h"

#include <algorithm>
#include <cstring>
#include <vector>

namespace {

class MemoryStream final : public ComObject<IStream> {
 public:
  HRESULT Read(void* bytes, std::uint32_t count, std::uint32_t* read) override {
    // Tested first because the unsigned difference would wrap: size 4 and position 10 leave 0
    // bytes.
    const std::size_t left = position_ < bytes_.size() ? bytes_.size() - position_ : 0;
    const auto taken = static_cast<std::uint32_t>(std::min<std::size_t>(count, left));
    if (taken > 0) std::memcpy(bytes, bytes_.data() + position_, taken);
    position_ += taken;
    if (read) *read = taken;
    return taken == count ? S_OK : S_FALSE;
  }

  HRESULT Write(const void* bytes, std::uint32_t count, std::uint32_t* written) override {
    if (written) *written = 0;
    if (count == 0) return S_OK;
    // Also fills a gap left by Seek with zeros: size 4, position 10 and count 2 give 12 bytes, of
    // which 4 to 9 are zero.
    if (bytes_.size() < position_ + count) bytes_.resize(position_ + count);
    std::memcpy(bytes_.data() + position_, bytes, count);
    position_ += count;
    if (written) *written = count;
    return S_OK;
  }

  HRESULT Seek(std::int64_t move, StreamOrigin origin, std::uint64_t* position) override {
    const std::int64_t from = origin == StreamOrigin::Start     ? 0
                              : origin == StreamOrigin::Current ? static_cast<std::int64_t>(position_)
                                                                : static_cast<std::int64_t>(bytes_.size());
    if (from + move < 0) return E_INVALIDARG;
    position_ = static_cast<std::size_t>(from + move);
    if (position) *position = position_;
    return S_OK;
  }

 private:
  std::vector<std::uint8_t> bytes_;
  std::size_t position_ = 0;
};

}  // namespace

ComPtr<IStream> CreateMemoryStream() { return new MemoryStream; }
