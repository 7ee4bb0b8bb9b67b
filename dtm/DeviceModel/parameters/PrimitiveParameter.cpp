/*
 * Takes values from the device, tells those who depend on them, and runs the methods and checks
 * that hang on a parameter. Bytes arrive through SetRawValue, or through OnRawValueSet alone when
 * the store has them already; updaters hear of them before listeners do. Parameters without links
 * share one empty record until EditLinks makes their own.
 */
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"

#include "dtm/DeviceModel/parameters/EnumParameter.h"
#include "dtm/DeviceModel/parameters/IOperations.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/LanguageSupport.h"

namespace {

bool Execute(const CParameterAction& action, const CVirtualMemory& store) {
  // No method to run counts as success.
  if (!action.methods || action.methodId == 0) return true;
  try {
    const auto listeners = store.GetListeners();
    // The method's argument is the store's first listener, or an empty text when there is none.
    return action.methods->CallMethod(action.methodId, listeners.empty() ? Text() : listeners.front());
  } catch (...) {
    LogCaughtException();
    return false;
  }
}

}  // namespace

CPrimitiveParameter::CPrimitiveParameter(ParameterId id, Text name, CVirtualMemory& store, EValueType type,
                                         std::size_t size)
    : CParameterBase(id, std::move(name), store), wrapper_(id, store, *FindValueType(type), size) {}

bool CPrimitiveParameter::CheckValidity(Text& message) const {
  const auto& check = GetLinks().validityCheck;
  return !check || check(*this, message);
}

Text CPrimitiveParameter::GetUnitText() const {
  if (!GetOptions().unit.empty()) return GetText(GetOptions().unit);
  const CPrimitiveParameter* unit = GetLinks().unitParameter;
  if (!unit) return {};
  // An enumeration describes its current value by a text key, which needs a lookup; other values
  // are shown as they are.
  const auto* enumeration = dynamic_cast<const CEnumParameter*>(unit);
  return enumeration ? GetText(enumeration->GetCurrentValueDescription()) : unit->GetEngineeringValue();
}

bool CPrimitiveParameter::SetRawValue(std::span<const std::uint8_t> bytes) {
  const bool changed = wrapper_.SetRawBytes(bytes);
  OnRawValueSet(changed);
  return changed;
}

void CPrimitiveParameter::OnRawValueSet(bool changed) {
  ForgetRefusedText();
  const bool wasValid = valueValid_.exchange(true);
  // An unchanged value goes on when it was invalid before, so that the updaters learn that it
  // counts again.
  if (!changed && wasValid) return;
  // OnValueReceived must stand first: behind a false changed it would be skipped. Listeners are
  // told only of a changed value that has updaters.
  if (OnValueReceived() && changed) {
    GetVirtualMemory().NotifyParameterChanged(UpdateKind::kValueChanged, GetParameterId());
  }
}

// Keeping the round instead of a flag lets refusals lapse once the store starts another round. 0
// means no refusal, so a round must not be 0.
void CPrimitiveParameter::RefuseText() { refusedInRound_ = GetVirtualMemory().GetEditRound(); }

bool CPrimitiveParameter::IsTextRefused() const { return refusedInRound_ == GetVirtualMemory().GetEditRound(); }

const CParameterLinks& CPrimitiveParameter::GetLinks() const {
  static const CParameterLinks kNone;
  return links_ ? *links_ : kNone;
}

CParameterLinks& CPrimitiveParameter::EditLinks() {
  if (!links_) {
    links_ = std::make_unique<CParameterLinks>();
    // The store keeps the ids of parameters with links, so use GetLinks for mere reading.
    GetVirtualMemory().linked_.insert(GetParameterId());
  }
  return *links_;
}

bool CPrimitiveParameter::OnValueChanged() {
  const CParameterLinks& links = GetLinks();
  for (const auto& updater : links.updaters) updater->OnValueChanged();
  // This goes one level deep: the dependants of a dependant are not marked.
  for (CPrimitiveParameter* dependant : links.dependants) dependant->SetValueValid(false);
  return !links.updaters.empty() || !links.dependants.empty();
}

// Unlike OnValueChanged, this leaves the dependants' validity alone.
bool CPrimitiveParameter::OnValueReceived() {
  const CParameterLinks& links = GetLinks();
  for (const auto& updater : links.updaters) updater->OnValueReceived();
  return !links.updaters.empty();
}

bool CPrimitiveParameter::ExecutePreEditAction() const { return Execute(GetLinks().preEditAction, GetVirtualMemory()); }

bool CPrimitiveParameter::ExecutePostEditAction() const {
  bool succeeded = true;
  // The &= does not short-circuit, so the remaining methods run even after one has failed.
  for (const CParameterAction& action : GetLinks().postEditActions) succeeded &= Execute(action, GetVirtualMemory());
  return succeeded;
}
