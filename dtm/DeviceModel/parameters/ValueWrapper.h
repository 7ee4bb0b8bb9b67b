#pragma once

#include <span>

#include "dtm/DeviceModel/parameters/ValueTypes.h"

class CVirtualMemory;

/// Typed access to the bytes of one value in its store. A new value gets its bytes, all zero, at the end of the store's
/// image, so the order in which parameters are created is part of what is saved.
/// Unless told otherwise, operations see the edited value while the store is being edited. All take the store's lock.
class CValueWrapper {
 public:
  /// The size is for the types that are no numbers.
  CValueWrapper(ParameterId id, CVirtualMemory& store, const ValueType& type, std::size_t size);
  CValueWrapper(const CValueWrapper&) = delete;
  CValueWrapper& operator=(const CValueWrapper&) = delete;

  const ValueType& GetType() const { return type_; }
  std::size_t GetSize() const { return size_; }
  std::size_t GetOffset() const { return offset_; }
  /// Whether it is kept as one number: integers, real numbers, enumerations, bit enumerations and the boolean.
  bool IsNumeric() const { return type_.IsNumber(); }

  // For these only, and GetInt64 not for real numbers; otherwise they throw an exception without text. Whole types
  // round half away from zero. A setter refuses a number that the type cannot hold by std::range_error, with a text for
  // the user, and writes nothing then. The store hears of every change.
  std::int64_t GetInt64() const;
  void SetInt64(std::int64_t value) { SetDouble(static_cast<double>(value)); }
  double GetDouble() const;
  void SetDouble(double value);
  Text GetValueAsString() const;

  /// Access to the bytes from a position on. Throws when they do not all belong to the value.
  void Read(std::span<std::uint8_t> bytes, std::size_t position = 0) const;
  void Write(std::span<const std::uint8_t> bytes, std::size_t position = 0);

  /// The value's place in an image of its store.
  template <class Image>
  auto In(Image& image) const {
    return image.GetBytes().subspan(offset_, size_);
  }
  /// The applied value; during a transfer, that of its image. Hold the store's lock while using the bytes.
  std::span<const std::uint8_t> GetRawBytes() const;
  /// Takes a value in the order of the store, lowest byte first, as the applied and the edited one. The store is not
  /// told. False when the applied value was the same: then an edited one stays.
  bool SetRawBytes(std::span<const std::uint8_t> bytes);

  /// Compares the applied values.
  bool IsEqual(const CValueWrapper& other) const;
  /// Whether the edited value is the applied one.
  bool IsUnmodified() const;
  void ApplyEditValue();
  void RevertEditValue();

 private:
  std::uint64_t ReadBits() const;
  std::span<std::uint8_t> GetBytes(bool edited) const;
  std::span<std::uint8_t> GetEditedPart(std::size_t position, std::size_t count) const;

  CVirtualMemory& store_;
  const ValueType& type_;
  ParameterId id_;
  std::uint32_t size_;
  std::uint32_t offset_;
};

/// Tells the user which values are allowed.
Text FormatOutOfRangeText(double minimum, double maximum);
