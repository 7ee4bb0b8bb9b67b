/*
 * Builds the object that fits a value type and puts it into the store. Create picks the class
 * through Make, while CreateValueArray names it directly; both end in Add. Add moves the object
 * into the store, then sets the description, enters the name in the lookup and applies the
 * default, and the later steps rely on the earlier ones.
 */
#include "dtm/DeviceModel/parameters/ParameterFactory.h"

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/DeviceModel/parameters/EnumParameter.h"
#include "dtm/DeviceModel/parameters/FmsBooleanParameter.h"
#include "dtm/DeviceModel/parameters/NumericParameter.h"
#include "dtm/DeviceModel/parameters/StringParameter.h"
#include "dtm/DeviceModel/parameters/TimeParameters.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"

namespace {

std::unique_ptr<CPrimitiveParameter> Make(ParameterId id, const Text& name, CVirtualMemory& store, EValueType type,
                                          std::uint32_t length) {
  const ValueType* known = FindValueType(type);
  // A type without an entry counts as Other and still gets its chance in the second switch, which
  // gives null for a type without a class.
  switch (known ? known->family : EValueFamily::Other) {
    case EValueFamily::Numeric:
      return std::make_unique<CNumericParameter>(id, name, store, type);
    case EValueFamily::Enum:
      return std::make_unique<CEnumParameter>(id, name, store, type);
    case EValueFamily::BitEnum:
      return std::make_unique<CBitEnumParameter>(id, name, store, type);
    case EValueFamily::String:
      return std::make_unique<CStringParameter>(id, name, store, type, length);
    default:
      break;
  }
  switch (type) {  // each of these has a class of its own
    case ETime:
      return std::make_unique<CTimeParameter>(id, name, store);
    case EFFTimeValue:
      return std::make_unique<CFFTimeValueParameter>(id, name, store);
    case EFFDateAndTime:
      return std::make_unique<CFFDateAndTimeParameter>(id, name, store);
    case EFFDuration:
      return std::make_unique<CFFDurationParameter>(id, name, store);
    case EBoolean:
      return std::make_unique<CFmsBooleanParameter>(id, name, store);
    default:
      return nullptr;
  }
}

}  // namespace

// A template, so that CreateValueArray gets its CFFValueArray back without a cast.
template <class Parameter>
Parameter& CParameterFactory::Add(std::unique_ptr<Parameter> parameter,
                                  std::shared_ptr<CParameterOptions> options) const {
  Parameter& added = store_.AddParameter(std::move(parameter));
  // A given record replaces what a constructor has set, such as the unit of an EOctetString; null
  // leaves that in place. It must come before the default, which is converted with the record's
  // offset and scaling factor.
  if (options) added.SetOptions(std::move(options));
  // Every block has a TAG_DESC, an UPDATE_EVT__TIME_STAMP and the like: names of the fieldbus types tell no block.
  const bool unique = added.GetValueType() < EFFVisible && !added.GetName().empty();
  // The test compares the codes of the value types, so it depends on their order: EFFVisible and
  // those after it stay out of the lookup, as do empty names.
  if (services_ && unique) services_->GetNameLookup().Register(added.GetParameterId(), added.GetName());
  // The call is virtual and so has to wait until the object is complete. CStringParameter throws
  // for a default text that it refuses; the parameter is in the store by then.
  added.ApplyDefaultValue();
  return added;
}

CPrimitiveParameter* CParameterFactory::Create(ParameterId id, const Text& name, EValueType type, std::uint32_t length,
                                               std::shared_ptr<CParameterOptions> options) const {
  auto parameter = Make(id, name, store_, type, length);
  return parameter ? &Add(std::move(parameter), std::move(options)) : nullptr;
}

CFFValueArray& CParameterFactory::CreateValueArray(ParameterId id, const Text& name, ParameterId elementId,
                                                   std::uint16_t elementCount,
                                                   std::shared_ptr<CParameterOptions> options) const {
  return Add(std::make_unique<CFFValueArray>(id, name, store_, elementId, elementCount), std::move(options));
}
