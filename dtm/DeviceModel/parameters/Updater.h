#pragma once

class IMenuBuilder;

/// Reacts to the values of one parameter. Called on the thread that changes or receives the value; when the user
/// changes it, under the lock of the stores.
class CUpdaterBase {
 public:
  virtual ~CUpdaterBase() = default;

  virtual void OnValueChanged() = 0;   ///< by the user, or with the whole store
  virtual void OnValueReceived() = 0;  ///< from the device

  void SetMenuBuilder(IMenuBuilder* menuBuilder) { menuBuilder_ = menuBuilder; }

 protected:
  IMenuBuilder* menuBuilder_ = nullptr;  ///< null until the menus stand
};
