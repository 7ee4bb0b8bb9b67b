#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "dtm/DeviceModel/parameters/ParameterBase.h"
#include "dtm/DeviceModel/parameters/ParameterMap.h"
#include "dtm/DeviceModel/stores/BinaryBuffer.h"
#include "dtm/foundation/IUIManager.h"
#include "dtm/foundation/Threading.h"

class CPrimitiveParameter;
class CTransferImage;
class ICommonServices;
class IMenuBuilder;

/// A parameter store: parameters by id, and the image of all their values. Stores that are filled by the same steps
/// have the same image layout. While a store is being edited, changes go to a second image until they are applied.
///
/// Fill and connect a store before other threads see it; its values may then be used from any thread. Updaters and
/// listeners are called without the lock, unless the caller holds it.
class CVirtualMemory {
 public:
  CVirtualMemory(ICommonServices* services, Text name, bool online);
  ~CVirtualMemory();

  const Text& GetName() const { return name_; }
  bool IsOnline() const { return online_; }
  /// The lock of the collection that holds the store; null outside of one.
  Threading::CCriticalSection* GetLock() const { return lock_; }

  // Parameters

  /// Takes the parameter. When its id is in use, that is logged and look-ups find the new parameter.
  template <class Parameter>
  Parameter& AddParameter(std::unique_ptr<Parameter> parameter) {
    Parameter& added = *parameter;
    Register(std::move(parameter));
    return added;
  }
  std::size_t GetParameterCount() const { return parameters_.size(); }
  bool HasParameter(ParameterId id) const { return FindParameter(id) != nullptr; }
  /// Null for an unknown id.
  CParameterBase* FindParameter(ParameterId id) const;
  /// The same, but an unknown id is logged.
  CParameterBase* GetParameter(ParameterId id) const;
  /// Null for an unknown id and for a parameter without a value.
  CPrimitiveParameter* FindPrimitiveParameter(ParameterId id) const;
  /// Throws for both.
  CPrimitiveParameter& GetPrimitiveParameter(ParameterId id) const;
  /// Throws, without a text, for every parameter that is no number.
  CPrimitiveParameter& GetNumericParameter(ParameterId id) const;

  /// In the order in which they were added.
  std::vector<ParameterId> GetParameterIds() const;
  // In ascending order, these four. Parameters without a value are left out.
  std::vector<ParameterId> GetParameterIdsWithUpdaters() const;
  std::vector<ParameterId> GetReadableParameterIds() const;
  /// Those whose edited value is not the applied one.
  std::vector<ParameterId> GetModifiedParameterIds() const;
  /// Those whose applied value is another in the other store, which must have them all.
  std::vector<ParameterId> GetDifferingParameterIds(const CVirtualMemory& other) const;

  // The image

  /// A copy of the edited or of the applied values. Without an edit both are the same.
  CBinaryBuffer GetBuffer(bool edited) const;
  /// Replaces the edited or the applied values; throws, and changes nothing, unless the length is the store's own.
  void SetBuffer(const CBinaryBuffer& buffer, bool edited);

  /// From now on changes are edits; those not applied yet are dropped.
  void BeginEdit();
  /// Drops the edits and goes on editing; false when nothing is being edited.
  bool CancelEdit();
  /// Applies the edits and goes on editing. True, and the store is modified, when there were any.
  bool ApplyEdit();
  bool HasEditChanges() const;
  /// Drops the edits, but so that the valid ones can come back. Returns the edit round that begins with that.
  std::uint32_t SetEditsAside();
  /// Brings back those that were set aside for that round, unless the user has discarded all edits since, or has given
  /// their parameters other values.
  void RestoreEditsAside(std::uint32_t round);
  /// Those that were set aside up to that round will not come back.
  void ForgetEditsAside(std::uint32_t round);
  /// Nor will that of a parameter for which the user has entered a value since, be it the applied one.
  void ForgetEditAside(ParameterId id);
  /// Goes on whenever all values are replaced or edits end: what the user typed in vain before no longer counts.
  std::uint32_t GetEditRound() const { return editRound_; }
  bool IsModified() const { return modified_; }
  void ResetModified() { modified_ = false; }

  // Changes

  /// Takes a value from the device, lowest byte first, and tells updaters and listeners. During a transfer it goes to
  /// the image of that.
  void SetParameterRawValue(ParameterId id, std::span<const std::uint8_t> bytes);
  /// Value wrappers call this after every change.
  void OnParameterValueChanged(ParameterId id) const;

  /// Runs all updaters as after a change; the menus that they update are these from now on.
  void RunUpdaters(IMenuBuilder* menuBuilder) const;
  /// Runs all updaters as after a change, or as after values were received.
  void NotifyUpdaters(bool changed) const;

  void SetChangeNotifier(IUIManager* controls) { controls_ = controls; }
  /// Adds a control, by ProgID, that shows this store's values.
  void AddListener(const Text& progId);
  std::vector<Text> GetListeners() const;
  /// Says which changes a listener hears of; without a filter all of them.
  void SetListenerFilter(std::function<bool(ParameterId, const Text& progId)> filter) { filter_ = std::move(filter); }
  /// Sends the parameter's id to every listener.
  void NotifyParameterChanged(std::int32_t kind, ParameterId id) const;

 private:
  friend class CParameters;
  friend class CPrimitiveParameter;
  friend class CTransferImage;
  friend class CValueWrapper;

  struct EditAside {
    std::uint32_t round;
    std::vector<std::uint8_t> bytes;
  };

  void Register(std::unique_ptr<CParameterBase> parameter);
  template <class Condition>
  std::vector<ParameterId> SelectIds(Condition condition) const;
  template <class Action>
  void ForEachUpdater(Action action) const;
  void NotifyReceived(const CPrimitiveParameter& parameter, bool changed) const;

  std::size_t AllotBytes(std::size_t count);
  CBinaryBuffer& GetImage(bool edited) { return edited && edits_ ? *edits_ : values_; }
  const CBinaryBuffer& GetImage(bool edited) const { return edited && edits_ ? *edits_ : values_; }

  ICommonServices* services_;
  Text name_;
  bool online_;
  Threading::CCriticalSection* lock_ = nullptr;

  std::vector<std::unique_ptr<CParameterBase>> parameters_;  // in the order in which they were added
  CParameterMap<CParameterBase> parametersById_;
  std::set<ParameterId> linked_;  // the few that have links

  // Under the lock. The images never change their length once the store is filled.
  CBinaryBuffer values_;
  std::optional<CBinaryBuffer> edits_;
  CTransferImage* transfer_ = nullptr;
  std::map<ParameterId, std::uint32_t> appliedInRound_;  // of the values that the user ever applied
  std::map<ParameterId, EditAside> editsAside_;
  std::vector<Text> listeners_;

  std::atomic<std::uint32_t> editRound_ = 1;
  std::atomic<bool> modified_ = false;
  IUIManager* controls_ = nullptr;
  std::function<bool(ParameterId, const Text&)> filter_;
};
