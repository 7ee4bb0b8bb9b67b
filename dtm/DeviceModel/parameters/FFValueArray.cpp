/*
 * Keeps equal elements side by side in one raw value, with a description for each held beside it.
 * An element starts at its index times elementSize_, and reading, writing and parsing all rely on
 * that. The number of descriptions is also the number of elements, against which each index is
 * checked. The helper at the end takes the array's id and the element's index from a control's XML
 * request.
 */
#include "dtm/DeviceModel/parameters/FFValueArray.h"

#include <algorithm>

#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/StandardError.h"
#include "dtm/foundation/XMLLoader.h"

// The base is built before the members, so elementSize_ cannot be used for its size yet. Six
// elements of 2 bytes make 12 bytes.
CFFValueArray::CFFValueArray(ParameterId id, Text name, CVirtualMemory& store, ParameterId elementId,
                             std::uint16_t elementCount)
    : CFormattedParameter(id, std::move(name), store, EFFValueArray,
                          store.GetPrimitiveParameter(elementId).GetRawSize() * elementCount),
      elementId_(elementId),
      elementSize_(store.GetPrimitiveParameter(elementId).GetRawSize()),
      descriptions_(elementCount) {}

void CFFValueArray::CheckIndex(std::size_t index) const {
  if (index >= GetElementCount()) throw CStandardError(GetText(u"INVALID_INDEX"));
}

Text CFFValueArray::GetElementAsHex(std::size_t index) const {
  CheckIndex(index);
  std::vector<std::uint8_t> bytes(elementSize_);
  GetValueWrapper().Read(bytes, index * elementSize_);
  return CConversions::ToHexString(bytes);
}

Text CFFValueArray::GetElementDescription(std::size_t index) const {
  CheckIndex(index);
  // The text is copied out before the lock is released, so a SetElement on another thread cannot
  // change it meanwhile.
  CAutoLock lock(GetVirtualMemory().GetLock());
  return descriptions_[index];
}

void CFFValueArray::SetElement(std::size_t index, std::span<const std::uint8_t> bytes, const Text& description) {
  CheckIndex(index);
  if (bytes.size() != elementSize_) throw CBaseException(Here(), 551, u"The element has another length.");
  GetValueWrapper().Write(bytes, index * elementSize_);
  CAutoLock lock(GetVirtualMemory().GetLock());
  descriptions_[index] = description;
}

Text CFFValueArray::ToText(std::span<const std::uint8_t> bytes) const { return CConversions::ToHexString(bytes); }

bool CFFValueArray::FromText(const Text& text, std::span<std::uint8_t> bytes, Text& message) const {
  message = {};
  std::u16string_view rest = text;
  // Cuts off the part before the end character and drops both from the rest. A missing end
  // character throws, which the catch below turns into a refusal.
  const auto takeUntil = [&rest](char16_t end) {
    const auto length = rest.find(end);
    if (length == rest.npos) throw CStandardError();
    const auto part = rest.substr(0, length);
    rest.remove_prefix(length + 1);
    return part;
  };
  try {
    // The leading number says how many elements follow. With 2-byte elements "2;0:0A0B;5:FFFF;"
    // changes bytes 0 and 1, then 10 and 11, and needs at least six elements. A later bad element
    // may leave earlier ones changed in the buffer, but the caller drops it on false.
    for (std::uint32_t left = CConversions::ToUInt32(takeUntil(u';')); left > 0; --left) {
      const std::uint32_t index = CConversions::ToUInt32(takeUntil(u':'));
      const auto element = CConversions::to_byte_array(takeUntil(u';'));
      if (index >= GetElementCount() || element.size() != elementSize_) throw CStandardError();
      std::ranges::copy(element, bytes.begin() + index * elementSize_);
    }
    return true;
  } catch (const std::exception&) {
    message = u"Invalid value string!";
    return false;
  }
}

CWriteSingleArrayElementDTMHelper::CWriteSingleArrayElementDTMHelper(const Text& request) {
  const XmlNode node = GetXMLLoader().LoadFromString(request, true).SelectSingleNode(u"WriteSingleArrayElement");
  // Without this element the id and the index both stay 0.
  if (!node) return;
  arrayId = CConversions::ToUInt32(node.GetAttribute(u"arrayID"));
  elementIndex = CConversions::ToUInt16(node.GetAttribute(u"elementIndex"));
}
