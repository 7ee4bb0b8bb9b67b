#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "dtm/DeviceModel/parameters/ParameterBase.h"
#include "dtm/DeviceModel/parameters/Updater.h"
#include "dtm/DeviceModel/parameters/ValueWrapper.h"

class CPrimitiveParameter;
class IOperations;

/// A method that runs when a parameter is edited.
struct CParameterAction {
  int methodId = 0;
  IOperations* methods = nullptr;
};

/// What hangs on the few parameters that are more than a value.
struct CParameterLinks {
  std::vector<std::unique_ptr<CUpdaterBase>> updaters;
  std::vector<CPrimitiveParameter*> dependants;  ///< their values are out of date once this one changed
  CPrimitiveParameter* unitParameter = nullptr;  ///< its value names the unit where no unit key is set
  /// Says whether the current value makes sense, else why not.
  std::function<bool(const CPrimitiveParameter&, Text& message)> validityCheck;

  CParameterAction preEditAction;
  std::vector<CParameterAction> postEditActions;
  int preReadAction = 0;  ///< method ids, these four; 0 is none
  int postReadAction = 0;
  int preWriteAction = 0;
  int postWriteAction = 0;
};

/// A parameter with a value. The engineering value is what the user reads and types.
class CPrimitiveParameter : public CParameterBase {
 public:
  EParameterType GetParameterType() const final { return EPrimitive; }
  EValueType GetValueType() const { return GetType().code; }
  CValueWrapper& GetValueWrapper() const { return wrapper_; }

  virtual Text GetEngineeringValue() const { return wrapper_.GetValueAsString(); }
  /// False, with a message for the user, when the text is refused.
  virtual bool SetFromEngineeringValue(const Text& text, Text& message) = 0;
  virtual void ApplyDefaultValue() {}
  /// Whether the current value can stand, else why not.
  virtual bool CheckValidity(Text& message) const;
  Text GetUnitText() const;

  std::size_t GetRawSize() const { return wrapper_.GetSize(); }
  /// The applied value, for the way to the device. Hold the store's lock while using the bytes.
  std::span<const std::uint8_t> GetRawValue() const { return wrapper_.GetRawBytes(); }
  /// Takes a value that came from the device and tells updaters and listeners; false when it was the same.
  bool SetRawValue(std::span<const std::uint8_t> bytes);
  /// The same for a value that is in the store already.
  void OnRawValueSet(bool changed);

  ParameterHandling GetParameterHandling() const { return GetOptions().handling; }
  bool IsDynamic() const { return GetOptions().dynamic; }
  /// False while the value is being read and after that failed.
  bool IsValueValid() const { return valueValid_; }
  void SetValueValid(bool valid) { valueValid_ = valid; }
  /// For a value that comes from elsewhere, and for edits that end: what the user typed in vain no longer counts.
  void ForgetRefusedText() { refusedInRound_ = 0; }

  const CParameterLinks& GetLinks() const;
  CParameterLinks& EditLinks();

  /// Tell the updaters, and mark the dependants after a change. Whether listeners should hear of it too.
  bool OnValueChanged();
  bool OnValueReceived();

  /// Run the methods around an edit. A method that fails is logged and makes the result false.
  bool ExecutePreEditAction() const;
  bool ExecutePostEditAction() const;

 protected:
  /// The size is for the types that are no numbers.
  CPrimitiveParameter(ParameterId id, Text name, CVirtualMemory& store, EValueType type, std::size_t size = 0);
  const ValueType& GetType() const { return wrapper_.GetType(); }

  /// The value is not what the user typed last, as that made no sense.
  void RefuseText();
  bool IsTextRefused() const;

 private:
  mutable CValueWrapper wrapper_;  ///< only the way to the value, which lies in the store
  std::unique_ptr<CParameterLinks> links_;
  std::atomic<std::uint32_t> refusedInRound_ = 0;  ///< the store's edit round of the last refused text
  std::atomic<bool> valueValid_ = true;
};
