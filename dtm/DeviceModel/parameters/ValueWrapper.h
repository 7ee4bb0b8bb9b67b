#pragma once

#include <span>

#include "dtm/DeviceModel/parameters/ValueTypes.h"

class CVirtualMemory;

/// Typed access to the bytes of one value in its store. A new value gets its bytes, all zero, at the end of the store's
/// image, so the order in which parameters are created is part of what is saved.
/// Unless told otherwise, operations see the edited value while the store is being edited. All take the store's lock.
class CValueWrapper {
 public:
  CValueWrapper(ParameterId id, CVirtualMemory& store, std::size_t size);
  CValueWrapper(const CValueWrapper&) = delete;
  CValueWrapper& operator=(const CValueWrapper&) = delete;
  virtual ~CValueWrapper() = default;

  std::size_t GetSize() const { return size_; }
  std::size_t GetOffset() const { return offset_; }
  /// Whether GetDouble works.
  virtual bool IsNumeric() const { return false; }

  // A wrapper offers what fits its type; the rest throws an exception without text. A setter refuses a number that the
  // type cannot hold, and writes nothing then. The store hears of every change.
  virtual std::int64_t GetInt64() const;
  virtual void SetInt64(std::int64_t value);
  virtual double GetDouble() const;
  virtual void SetDouble(double value);
  virtual Text GetValueAsString() const;

  /// Access to the bytes from a position on. Throws when they do not all belong to the value.
  void Read(std::span<std::uint8_t> bytes, std::size_t position = 0) const;
  void Write(std::span<const std::uint8_t> bytes, std::size_t position = 0);

  /// The applied value. Hold the store's lock while using the bytes.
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
  std::span<std::uint8_t> GetBytes(bool edited) const;
  std::span<std::uint8_t> GetEditedPart(std::size_t position, std::size_t count) const;

  CVirtualMemory& store_;
  ParameterId id_;
  std::uint32_t size_;
  std::uint32_t offset_;
};
