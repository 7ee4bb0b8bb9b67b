#pragma once

#include <cstdint>
#include <initializer_list>
#include <map>
#include <optional>
#include <string_view>
#include <vector>

#include "platform/text/Text.h"

namespace StandIn {

using Bytes = std::vector<std::uint8_t>;

/// Two upper-case digits a byte, as the documents carry them.
Text ToHex(const Bytes& bytes);
/// Nothing when the text is anything else than whole bytes.
std::optional<Bytes> FromHex(std::u16string_view text);

/// How the values of a device lie on the wire.
namespace Wire {

Bytes Number(int size, std::int64_t value);  ///< most significant byte first
inline Bytes U8(std::int64_t value) { return Number(1, value); }
inline Bytes U16(std::int64_t value) { return Number(2, value); }
inline Bytes U32(std::int64_t value) { return Number(4, value); }
inline Bytes Time(std::int64_t value) { return Number(8, value); }  ///< in 1/32 milliseconds
Bytes Real(float value);
/// Bit 0 travels first: it is the highest bit of the first byte.
Bytes Bits(int size, std::uint32_t value);
Bytes Characters(std::size_t size, std::string_view text);  ///< filled up with zeros

}  // namespace Wire

/// Why a device refuses a service.
struct FmsError {
  int errorClass;
  int errorCode;
};

/// The objects of one virtual field device. An access that it refuses raises FmsError.
class ObjectDictionary {
 public:
  /// An object with its members, of which a simple variable has one. A host may write it only when it is writable.
  void Add(std::uint32_t index, std::initializer_list<Bytes> members, bool writable);
  /// An object that shows others, one behind the other.
  void AddView(std::uint32_t index, std::vector<std::uint32_t> shown);

  /// Members count from 1; 0 is the whole object.
  Bytes Read(std::uint32_t index, std::uint32_t member = 0) const;
  void Write(std::uint32_t index, std::uint32_t member, const Bytes& value);
  /// The same for the device itself, which may change what a host may only read.
  void Update(std::uint32_t index, std::uint32_t member, const Bytes& value);

  /// Gives an object other bytes, whatever it is and whether it was there before.
  void Set(std::uint32_t index, Bytes value);

  /// The indexes, ascending.
  std::vector<std::uint32_t> Indexes() const;

 private:
  struct Object {
    Bytes value;
    std::vector<std::size_t> sizes;  ///< of the members
    bool writable = false;
    std::vector<std::uint32_t> shown;
  };
  /// Where a member lies in the object's bytes; member 0 is all of them.
  struct Place {
    std::size_t begin, end;
  };
  static Place FindMember(const Object& object, std::uint32_t member);
  const Object& Find(std::uint32_t index) const;

  std::map<std::uint32_t, Object> objects_;
};

}  // namespace StandIn
