/*
 * Owns the parameters and the bytes of their values, as an applied image and, once editing has
 * begun, an edited one of the same length. Values change in the edited image until ApplyEdit
 * copies it over the applied one; during a transfer, device values go to the transfer's image
 * instead. The edit round, a rising counter, lets edits set aside and transfer results be matched
 * with what the user did in the meantime. Images are handled under the collection's lock, and the
 * methods here let go of it before they run updaters.
 */
#include "dtm/DeviceModel/stores/VirtualMemory.h"

#include <algorithm>
#include <ctime>

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/stores/TransferImage.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/StandardError.h"
#include "platform/text/Format.h"

namespace {

using enum IDeviceModelLogger::Severity;

// A repeat of this id is logged as a warning, one of any other id as an error.
constexpr ParameterId kWithoutAddress = 0xFFFFFFFF;

void Log(ICommonServices* services, IDeviceModelLogger::Severity severity, const Text& title, const Text& key,
         ParameterId id) {
  if (services) services->GetLogger().Log(severity, title, Format(GetText(key), id));
}

// The type is checked before the static cast; null and other types both give null.
CPrimitiveParameter* AsPrimitive(CParameterBase* parameter) {
  return parameter && parameter->GetParameterType() == EPrimitive ? static_cast<CPrimitiveParameter*>(parameter)
                                                                  : nullptr;
}

}  // namespace

CVirtualMemory::CVirtualMemory(ICommonServices* services, Text name, bool online)
    : services_(services), name_(std::move(name)), online_(online) {}

CVirtualMemory::~CVirtualMemory() = default;

void CVirtualMemory::Register(std::unique_ptr<CParameterBase> parameter) {
  const ParameterId id = parameter->GetParameterId();
  // The exchange enters the new parameter and yields the one entered before, so anything but null
  // is a duplicate. The older parameter stays in the list and alive, but look-ups by id no longer
  // reach it.
  if (std::exchange(parametersById_[id], parameter.get())) {
    if (id == kWithoutAddress) {
      Log(services_, Warning, u"Parameter with unknwon address used. Is this is a local varisble in a method?",
          u"PARAMETER_ID_DUPLICATE", id);
    } else {
      Log(services_, Error, u"Access violation!", u"PARAMETER_ID_DUPLICATE", id);
    }
  }
  parameters_.push_back(std::move(parameter));
}

CParameterBase* CVirtualMemory::FindParameter(ParameterId id) const { return parametersById_.Find(id); }

CParameterBase* CVirtualMemory::GetParameter(ParameterId id) const {
  CParameterBase* parameter = FindParameter(id);
  if (!parameter) Log(services_, Error, u"Access violation!", u"PARAMETER_ID_NOT_FOUND", id);
  return parameter;
}

CPrimitiveParameter* CVirtualMemory::FindPrimitiveParameter(ParameterId id) const {
  return AsPrimitive(FindParameter(id));
}

// Both failures are logged before the throw: the unknown id by GetParameter, the wrong type here.
CPrimitiveParameter& CVirtualMemory::GetPrimitiveParameter(ParameterId id) const {
  CParameterBase* parameter = GetParameter(id);
  if (!parameter) throw CStandardError(u"Parameter is unknown");
  if (CPrimitiveParameter* primitive = AsPrimitive(parameter)) return *primitive;
  Log(services_, Error, u"Type violation!", u"PARAMETER_ID_NOT_FOUND", id);
  throw CStandardError(u"Parameter is not of type primitive");
}

CPrimitiveParameter& CVirtualMemory::GetNumericParameter(ParameterId id) const {
  CPrimitiveParameter* parameter = FindPrimitiveParameter(id);
  if (!parameter || !parameter->GetValueWrapper().IsNumeric()) throw CStandardError();
  return *parameter;
}

std::vector<ParameterId> CVirtualMemory::GetParameterIds() const {
  std::vector<ParameterId> ids;
  for (const auto& parameter : parameters_) ids.push_back(parameter->GetParameterId());
  return ids;
}

// Goes through the map by id and not the list, which gives ascending order and, for an id added
// twice, only the parameter added last.
template <class Condition>
std::vector<ParameterId> CVirtualMemory::SelectIds(Condition condition) const {
  std::vector<ParameterId> ids;
  for (const auto& [id, parameter] : parametersById_) {
    const CPrimitiveParameter* primitive = AsPrimitive(parameter);
    if (primitive && condition(*primitive)) ids.push_back(id);
  }
  return ids;
}

std::vector<ParameterId> CVirtualMemory::GetParameterIdsWithUpdaters() const {
  std::vector<ParameterId> ids;
  // Visits only the linked ids, so the cost does not grow with the size of the store.
  for (const ParameterId id : linked_) {
    const CPrimitiveParameter* parameter = FindPrimitiveParameter(id);
    if (parameter && !parameter->GetLinks().updaters.empty()) ids.push_back(id);
  }
  return ids;
}

std::vector<ParameterId> CVirtualMemory::GetReadableParameterIds() const {
  return SelectIds([](const CPrimitiveParameter& parameter) {
    const ParameterHandling handling = parameter.GetParameterHandling();
    return handling == ParameterHandlingRead || handling == ParameterHandlingBoth;
  });
}

std::vector<ParameterId> CVirtualMemory::GetModifiedParameterIds() const {
  return SelectIds([](const CPrimitiveParameter& parameter) { return !parameter.GetValueWrapper().IsUnmodified(); });
}

std::vector<ParameterId> CVirtualMemory::GetDifferingParameterIds(const CVirtualMemory& other) const {
  return SelectIds([&other](const CPrimitiveParameter& parameter) {
    // Throws when the other store has no primitive parameter with this id.
    const CPrimitiveParameter& twin = other.GetPrimitiveParameter(parameter.GetParameterId());
    return !parameter.GetValueWrapper().IsEqual(twin.GetValueWrapper());
  });
}

std::size_t CVirtualMemory::AllotBytes(std::size_t count) {
  CAutoLock lock(lock_);
  // Both images grow by the same count, so that a value lies at the same place in either and the
  // two can be compared and copied as a whole.
  if (edits_) edits_->Grow(count);
  return values_.Grow(count);
}

CBinaryBuffer CVirtualMemory::GetBuffer(bool edited) const {
  CAutoLock lock(lock_);
  return GetImage(edited);
}

void CVirtualMemory::SetBuffer(const CBinaryBuffer& buffer, bool edited) {
  CAutoLock lock(lock_);
  // The length is checked first, so a refused buffer leaves image and round untouched. Value
  // positions are fixed, and another length would put them outside the image.
  if (buffer.GetSize() != values_.GetSize()) {
    throw CBaseException(Here(), 581, Format(u"%u bytes instead of %u", buffer.GetSize(), values_.GetSize()));
  }
  // Without an edit the edited image is the applied one, so the applied values are replaced then,
  // whatever the flag says.
  GetImage(edited) = buffer;
  ++editRound_;
}

void CVirtualMemory::BeginEdit() {
  CAutoLock lock(lock_);
  // Editing starts from the applied values, so nothing counts as modified at first.
  edits_ = values_;
}

bool CVirtualMemory::CancelEdit() {
  {
    CAutoLock lock(lock_);
    if (!edits_) return false;
    edits_ = values_;
    // Cancelling also discards what was set aside, so a later RestoreEditsAside finds nothing to
    // bring back.
    editsAside_.clear();
    ++editRound_;
  }
  NotifyUpdaters(true);
  return true;
}

bool CVirtualMemory::ApplyEdit() {
  CAutoLock lock(lock_);
  // The round goes on even when there is nothing to apply.
  ++editRound_;
  if (!edits_ || *edits_ == values_) return false;
  // The modified ids must be collected before the images are made equal, as none would be found
  // afterwards. The round noted for each keeps CTransferImage::Commit from overwriting the value
  // with one from a transfer that began earlier, and an older edit set aside is dropped in favour
  // of the applied one.
  for (const ParameterId id : GetModifiedParameterIds()) {
    appliedInRound_[id] = editRound_;
    editsAside_.erase(id);
  }
  values_ = *edits_;
  modified_ = true;
  return true;
}

bool CVirtualMemory::HasEditChanges() const {
  CAutoLock lock(lock_);
  return edits_ && *edits_ != values_;
}

// Stores the edited bytes under the new round and resets the edited image to the applied values.
// If the round was 4, the edits are kept under 5 and 5 is returned, which the caller passes to
// RestoreEditsAside or ForgetEditsAside.
std::uint32_t CVirtualMemory::SetEditsAside() {
  CAutoLock lock(lock_);
  const std::uint32_t round = ++editRound_;
  // HasEditChanges takes the lock again, which works because its owner may do so. Without edits
  // there is nothing to show anew, so no updater runs.
  if (!HasEditChanges()) return round;
  for (const ParameterId id : GetModifiedParameterIds()) {
    const CPrimitiveParameter& parameter = GetPrimitiveParameter(id);
    // It would come back unseen, perhaps under the question whether to apply the others.
    if (Text refusal; !parameter.CheckValidity(refusal)) continue;
    const auto edit = parameter.GetValueWrapper().In(*edits_);
    // There is one entry for each parameter, so an edit set aside in an earlier round is replaced.
    editsAside_[id] = {round, {edit.begin(), edit.end()}};
  }
  edits_ = values_;
  // Released by hand, because updaters should not run under the lock.
  lock.Unlock();
  NotifyUpdaters(true);
  return round;
}

void CVirtualMemory::RestoreEditsAside(std::uint32_t round) {
  CAutoLock lock(lock_);
  for (const auto& [id, edit] : editsAside_) {
    const CValueWrapper& value = GetPrimitiveParameter(id).GetValueWrapper();
    // A parameter that has been edited again since keeps its newer value.
    if (edit.round == round && value.IsUnmodified()) std::ranges::copy(edit.bytes, value.In(*edits_).begin());
  }
  // Entries of the round go even if they were not brought back, so a second call with the same
  // round does nothing. Updaters run only if there were any.
  if (std::erase_if(editsAside_, [round](const auto& entry) { return entry.second.round == round; }) == 0) return;
  lock.Unlock();
  NotifyUpdaters(true);
}

void CVirtualMemory::ForgetEditsAside(std::uint32_t round) {
  CAutoLock lock(lock_);
  // Earlier rounds go too: with round 5, entries of 4 and 5 are erased and one of 6 stays.
  std::erase_if(editsAside_, [round](const auto& entry) { return entry.second.round <= round; });
}

void CVirtualMemory::ForgetEditAside(ParameterId id) {
  CAutoLock lock(lock_);
  editsAside_.erase(id);
}

void CVirtualMemory::SetParameterRawValue(ParameterId id, std::span<const std::uint8_t> bytes) {
  CPrimitiveParameter& parameter = GetPrimitiveParameter(id);
  // The lock lasts to the end of this statement, so the transfer image cannot detach itself while
  // Receive writes to it. Updaters and listeners hear of the value only at Commit. Without a
  // transfer, the steps below run after the lock is released.
  if (CAutoLock lock(lock_); transfer_) return transfer_->Receive(parameter, bytes);
  const bool changed = parameter.SetRawValue(bytes);
  parameter.SetTimeStamp(std::time(nullptr));
  NotifyReceived(parameter, changed);
}

// Listeners hear of the parameter itself even when its value is the same, since it was read anew;
// the dependants are reported only after a real change.
void CVirtualMemory::NotifyReceived(const CPrimitiveParameter& parameter, bool changed) const {
  NotifyParameterChanged(UpdateKind::kParameterChanged, parameter.GetParameterId());
  if (!changed) return;
  for (const CPrimitiveParameter* dependant : parameter.GetLinks().dependants) {
    NotifyParameterChanged(UpdateKind::kParameterChanged, dependant->GetParameterId());
  }
}

void CVirtualMemory::OnParameterValueChanged(ParameterId id) const {
  CPrimitiveParameter* parameter = AsPrimitive(GetParameter(id));
  // The parameter's own OnValueChanged runs first, and its result decides whether listeners hear
  // of the change.
  if (parameter && parameter->OnValueChanged()) NotifyParameterChanged(UpdateKind::kValueChanged, id);
}

template <class Action>
void CVirtualMemory::ForEachUpdater(Action action) const {
  // The ids are collected before the first updater runs, so the loop does not depend on the set of
  // linked ids while actions are at work.
  for (const ParameterId id : GetParameterIdsWithUpdaters()) {
    for (const auto& updater : GetPrimitiveParameter(id).GetLinks().updaters) action(*updater);
  }
}

void CVirtualMemory::RunUpdaters(IMenuBuilder* menuBuilder) const {
  ForEachUpdater([menuBuilder](CUpdaterBase& updater) {
    // Set before the run, because the updater may need the menus during it.
    updater.SetMenuBuilder(menuBuilder);
    updater.OnValueChanged();
  });
}

void CVirtualMemory::NotifyUpdaters(bool changed) const {
  ForEachUpdater([changed](CUpdaterBase& updater) { changed ? updater.OnValueChanged() : updater.OnValueReceived(); });
}

void CVirtualMemory::AddListener(const Text& progId) {
  CAutoLock lock(lock_);
  listeners_.push_back(progId);
}

std::vector<Text> CVirtualMemory::GetListeners() const {
  CAutoLock lock(lock_);
  return listeners_;
}

void CVirtualMemory::NotifyParameterChanged(std::int32_t kind, ParameterId id) const {
  if (!controls_) return;
  // Works on a copy of the list, so the lock is not held while the controls are called.
  for (const Text& listener : GetListeners()) {
    if (!filter_ || filter_(id, listener)) controls_->NotifyControl(listener, kind, CConversions::ToString(id));
  }
}
