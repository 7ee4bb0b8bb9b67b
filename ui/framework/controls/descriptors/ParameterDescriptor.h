#pragma once

#include <optional>

#include "interfaces/DtmInterfaces.h"
#include "platform/com/Object.h"
#include "platform/xml/Xml.h"
#include "ui/framework/controls/descriptors/IParameterDescription.h"

/// The codes of the value types that the controls tell apart or know by name.
namespace ValueTypeCode {
// clang-format off
enum : std::int32_t {
  kUnknown = 0,
  kUInt8 = 10, kUInt16, kUInt24, kUInt32,
  kInt8 = 18, kInt16, kInt24, kInt32,
  kIndex8 = 40, kIndex16, kIndex24, kIndex32,
  kFloat = 50, kDouble,
  kEnum8 = 60, kEnum16, kEnum24, kEnum32,
  kBitEnum8 = 70, kBitEnum16, kBitEnum24, kBitEnum32,
  kPackedAscii = 80, kAscii, kBitString,
  kDate = 90, kTime,
  kFFVisible = 100, kFFTimeValue, kFFDateAndTime, kFFDuration, kFFValueArray,
  kBoolean = 110,
};
// clang-format on
}  // namespace ValueTypeCode

/// The code of a name such as "EUInt8", whatever its case; nothing for a name that is not known here.
std::optional<std::int32_t> ValueTypeFromName(std::u16string_view name);

/// The attributes that the control data of all parameters have. Descriptors only read.
///
/// The typed descriptors are constructed alike: they parse the control data that they are given, and ask the DTM when
/// that text is empty.
class CParameterDescriptor : public IParameterDescription {
 public:
  const Text& GetLabel() const override { return label_; }
  const Text& GetTooltip() const override { return tooltip_; }
  const Text& GetValue() const override { return value_; }
  const Text& GetUnit() const override { return unit_; }
  const Text& GetName() const override { return name_; }
  std::int32_t GetValueType() const override { return valueType_; }
  bool IsModified() const override { return modified_; }
  bool IsAvailable() const override { return available_; }
  /// Raises the COM error of a failing call, and E_POINTER without a parameter access.
  void Refresh(std::int32_t application) override;

  /// A text that is no XML or holds no ControlData element changes nothing.
  void Parse(const Text& controlData);

  /// The first ControlData element anywhere in a text; null when there is none.
  static XmlNode FindControlData(const Text& controlData);
  static std::int32_t ParseValueType(const XmlNode& data);

 protected:
  CParameterDescriptor(std::uint32_t parameterId, IParameterAccess* access)
      : access_(access), parameterId_(parameterId) {}

  /// For the constructor of a typed descriptor.
  void Fill(std::int32_t application, const Text& controlData);
  /// Takes the ControlData element of a document that describes this parameter alone. What it lacks gets its default.
  virtual void Read(const XmlNode& data);

 private:
  void ParseCommonAttributes(const XmlNode& data);

  const ComPtr<IParameterAccess> access_;
  const std::uint32_t parameterId_;
  Text label_, tooltip_, value_, unit_, name_;
  std::int32_t valueType_ = ValueTypeCode::kUnknown;
  bool modified_ = false;
  bool available_ = true;
};
