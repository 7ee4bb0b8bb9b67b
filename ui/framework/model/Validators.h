#pragma once

#include <memory>

#include "platform/xml/Xml.h"

class ITextResource;

/// Judges what a user has entered.
class IValidator {
 public:
  virtual ~IValidator() = default;
  virtual bool Validate(const Text& value) = 0;
  /// Why the last value failed; empty after one that passed.
  virtual Text GetErrorText() const = 0;
};

/// Makes the validators whose types the framework does not know.
class ICustomValidatorFactory {
 public:
  virtual ~ICustomValidatorFactory() = default;
  virtual std::unique_ptr<IValidator> CreateValidator(const XmlNode& element, const ITextResource* texts) = 0;
};

class CValidatorFactory {
 public:
  /// From the Validator child of a control's description or data. Null when there is none, or none that can be used;
  /// it never raises. The texts outlive the validator; without them it gives no reasons.
  static std::unique_ptr<IValidator> CreateValidator(const XmlNode& element, const ITextResource* texts,
                                                     ICustomValidatorFactory* customFactory);
};
