/*
 * Checks what a user types against the limits in an XML Validator element. CreateValidator picks a
 * class from the type attributes, and the constructor of that class reads the limits once. Each
 * Validate then takes two steps that the derived class supplies: ParseValue turns the text into a
 * number and may throw, and Accepts compares the number with the limits. Both kinds of failure end
 * in Fail, which keeps the worded reason in error_ until the next Validate.
 */
#include "ui/framework/model/Validators.h"

#include <limits>

#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/StringUtilities.h"
#include "platform/text/Format.h"
#include "ui/framework/model/TextProvider.h"

namespace {

/// Parses a value, and words what is wrong with it.
template <typename T>
class TRangeValidator : public IValidator {
 public:
  bool Validate(const Text& text) final {
    // Cleared before parsing, so that the reason for an earlier failure does not outlast a value
    // that passes.
    error_ = {};
    T value;
    try {
      value = ParseValue(text);
    } catch (const std::exception&) {
      return Fail(std::is_integral_v<T> ? UiText::NoWholeNumber : UiText::NoFloatingNumber);
    }
    return Accepts(value);
  }
  Text GetErrorText() const final { return error_; }

 protected:
  explicit TRangeValidator(const ITextResource* texts) : texts_(texts) {}

  virtual T ParseValue(const Text& text) const = 0;
  virtual bool Accepts(T value) = 0;

  // Returns false so that callers can end with it. Without texts error_ stays empty, and the
  // replacements then find nothing to replace.
  bool Fail(UiText reason, std::initializer_list<std::pair<std::u16string_view, T>> placeholders = {}) {
    if (texts_) error_ = texts_->GetText(reason);
    for (const auto& [name, value] : placeholders) error_ = CStringUtilities::Replace(error_, name, FormatValue(value));
    return false;
  }
  bool FailRange(T minimum, T maximum) {
    return Fail(UiText::ValueOutOfRange, {{u"{min}", minimum}, {u"{max}", maximum}});
  }

 private:
  static Text FormatValue(T value) {
    return Format(std::is_floating_point_v<T> ? u"%g" : std::is_signed_v<T> ? u"%d" : u"%u", value);
  }

  const ITextResource* const texts_;
  Text error_;
};

// The radix counts for the 32-bit type alone; the 64-bit conversions are called without it.
template <typename T>
T ToWhole(const Text& text, int radix) {
  if constexpr (std::is_same_v<T, std::uint32_t>) return CConversions::ToUnsignedLong(text, radix);
  if constexpr (std::is_same_v<T, std::int64_t>) return CConversions::ToInt64(text);
  if constexpr (std::is_same_v<T, std::uint64_t>) return CConversions::ToUInt64(text);
}

template <typename T, int radix>
class TValidatorNumericRange final : public TRangeValidator<T> {
 public:
  // The defaults are the limits of T, so a missing attribute leaves that side open. What a
  // conversion throws here ends in the catch of CreateValidator, which then gives no validator.
  TValidatorNumericRange(const XmlNode& validator, const ITextResource* texts)
      : TRangeValidator<T>(texts),
        minimum_(Read(validator, u"min", std::numeric_limits<T>::min())),
        maximum_(Read(validator, u"max", std::numeric_limits<T>::max())),
        step_(radix == 10 ? Read(validator, u"step", 0) : 0) {}

 private:
  /// The bounds of binary and hexadecimal input are written as in a program: 255, 0xFF or 0377.
  static T Read(const XmlNode& validator, std::u16string_view name, T otherwise) {
    const Text text = validator.GetAttribute(name);
    return text.empty() ? otherwise : ToWhole<T>(text, 0);
  }

  T ParseValue(const Text& text) const override { return ToWhole<T>(text, radix); }
  bool Accepts(T value) override {
    if (value < minimum_ || value > maximum_) return this->FailRange(minimum_, maximum_);
    // Multiples count from zero, not from the minimum: with min 1 and step 5, 10 passes and 11
    // fails. A step of 0 means none, and testing it first also avoids a division by zero.
    return step_ <= 0 || value % step_ == 0 || this->Fail(UiText::NotDivisible, {{u"{step}", step_}});
  }

  const T minimum_, maximum_, step_;
};

using CValidatorNumericRangeBase2 = TValidatorNumericRange<std::uint32_t, 2>;
using CValidatorNumericRangeBase16 = TValidatorNumericRange<std::uint32_t, 16>;
using CValidatorNumericRange = TValidatorNumericRange<std::int64_t, 10>;
using CValidatorNumericRangeUnsigned = TValidatorNumericRange<std::uint64_t, 10>;

// Open sides are infinite here, because numeric_limits<double>::min() is the smallest positive
// normal number and not the lowest one.
class CValidatorNumericRange_double final : public TRangeValidator<double> {
 public:
  CValidatorNumericRange_double(const XmlNode& validator, const ITextResource* texts)
      : TRangeValidator(texts),
        minimum_(Read(validator, u"min", -kInfinity)),
        maximum_(Read(validator, u"max", kInfinity)) {}

 private:
  static constexpr double kInfinity = std::numeric_limits<double>::infinity();
  static constexpr double kTolerance = 0.00001;

  static double Read(const XmlNode& validator, std::u16string_view name, double otherwise) {
    const Text text = validator.GetAttribute(name);
    return text.empty() ? otherwise : CConversions::ToDouble(text);
  }

  double ParseValue(const Text& text) const override { return CConversions::ToDouble(text); }
  bool Accepts(double value) override {
    // The tolerance lets a value pass that misses a bound by a rounding error: with max 10,
    // 10.000009 passes and 10.00002 fails. NaN fails, since its comparisons are false. So does an
    // infinite value on an open side, where infinity minus infinity is NaN.
    return (minimum_ - value <= kTolerance && value - maximum_ <= kTolerance) || FailRange(minimum_, maximum_);
  }

  const double minimum_, maximum_;
};

}  // namespace

std::unique_ptr<IValidator> CValidatorFactory::CreateValidator(const XmlNode& element, const ITextResource* texts,
                                                               ICustomValidatorFactory* customFactory) try {
  const XmlNode validator = element ? element.SelectSingleNode(u"./Validator") : XmlNode();
  // The custom factory is not asked either when there is no Validator element.
  if (!validator) return nullptr;

  const Text type = validator.GetAttribute(u"type");
  // The more specific cases of numericRange come first. Below the plain test for that type,
  // neither the %b format nor an EUInt value type would ever be looked at.
  if (type == u"numericRange_bin" || (type == u"numericRange" && element.GetAttribute(u"editFormat") == u"%b")) {
    return std::make_unique<CValidatorNumericRangeBase2>(validator, texts);
  }
  if (type == u"numericRange" && element.GetAttribute(u"valueType").starts_with(u"EUInt")) {
    return std::make_unique<CValidatorNumericRangeUnsigned>(validator, texts);
  }
  if (type == u"numericRange") return std::make_unique<CValidatorNumericRange>(validator, texts);
  if (type == u"numericRange_double") return std::make_unique<CValidatorNumericRange_double>(validator, texts);
  if (type == u"numericRange_Hexa" || type == u"numericRange_hex") {
    return std::make_unique<CValidatorNumericRangeBase16>(validator, texts);
  }
  // The custom factory gets the whole element, not just its Validator child. What it throws is
  // caught below as well.
  return customFactory ? customFactory->CreateValidator(element, texts) : nullptr;
} catch (...) {
  // The control then takes any input, and the DTM has the last word.
  return nullptr;
}
