#pragma once

#include "dtm/DeviceModel/parameters/FormattedParameter.h"

/// EFFValueArray: elements of one type, which another parameter of the store describes. It shows all bytes in
/// hexadecimal digits. A text changes some of the elements: "2;0:0A0B;5:FFFF;" sets these two, "0;" none.
class CFFValueArray final : public CFormattedParameter {
 public:
  /// The element parameter must be in the store.
  CFFValueArray(ParameterId id, Text name, CVirtualMemory& store, ParameterId elementId, std::uint16_t elementCount);

  ParameterId GetElementId() const { return elementId_; }
  std::size_t GetElementCount() const { return descriptions_.size(); }

  // These throw for an index beyond the elements.
  Text GetElementAsHex(std::size_t index) const;
  Text GetElementDescription(std::size_t index) const;
  /// Throws for bytes of another length than an element has.
  void SetElement(std::size_t index, std::span<const std::uint8_t> bytes, const Text& description = {});

 private:
  void CheckIndex(std::size_t index) const;
  Text ToText(std::span<const std::uint8_t> bytes) const override;
  bool FromText(const Text& text, std::span<std::uint8_t> bytes, Text& message) const override;

  ParameterId elementId_;
  std::size_t elementSize_;
  std::vector<Text> descriptions_;  ///< under the store's lock
};

/// A control's request to write one element: "<WriteSingleArrayElement arrayID='68194304' elementIndex='3'/>".
struct CWriteSingleArrayElementDTMHelper {
  /// Throws for what is no XML and for attributes that are no numbers.
  explicit CWriteSingleArrayElementDTMHelper(const Text& request);

  ParameterId arrayId = 0;
  std::uint16_t elementIndex = 0;
};
