#pragma once

class CVirtualMemory;
class IMenuBuilder;
class IOperations;

/// Reacts to the values of one parameter. Called on the thread that changes or receives the value, without any lock.
class CUpdaterBase {
 public:
  CUpdaterBase(CVirtualMemory& store, IOperations* operations, IMenuBuilder* menuBuilder = nullptr)
      : store_(store), operations_(operations), menuBuilder_(menuBuilder) {}
  virtual ~CUpdaterBase() = default;

  virtual void OnValueChanged() = 0;   ///< by the user, or with the whole store
  virtual void OnValueReceived() = 0;  ///< from the device

  void SetMenuBuilder(IMenuBuilder* menuBuilder) { menuBuilder_ = menuBuilder; }

 protected:
  CVirtualMemory& store_;
  IOperations* operations_;
  IMenuBuilder* menuBuilder_;  ///< null until the menus stand
};
