#pragma once

#include "ui/framework/model/IUIController.h"
#include "ui/framework/model/UIEvents.h"

/// The brain of a control: it builds what is shown, hears the DTM and the user, and decides.
class IUIEditModel : public IInternalUpdateUI {
 public:
  // The frame calls these in this order, each once.
  virtual void SetUserLevel(const Text& level) = 0;
  virtual void Init(IUIController& controller, const ComPtr<IUnknown>& dtm, const Text& invokeId,
                    const Text& progId) = 0;
  virtual void SetFunctionCall(const Text& functionCall) = 0;
  virtual void Start() = 0;
  /// Asked at each attempt to close, after the field with the focus has been left.
  virtual bool CanClose() = 0;
  /// Also after a Start that failed, and perhaps while a handler waits for the user further up the stack. Afterwards
  /// the framework calls the model no more; its timers are its own to stop.
  virtual void Shutdown() = 0;

  virtual bool HandleEvent(CUIEventBase& event) = 0;
  virtual void ShowHelp(ViewId viewId, std::uint32_t helpContextId) = 0;
  virtual bool IsWriteAllowed() const = 0;
  /// The status level of a view has changed.
  virtual void UpdateDataStatus(ViewId viewId) = 0;
  /// The application code under which the DTM knows the control.
  virtual std::int32_t GetModelKind() const = 0;
};

/// A model outlives the views and dialogs of its control.
class CEditModelBase : public IUIEditModel, public IUIEventCallback {
 public:
  void SetUserLevel(const Text& level) override { userLevel_ = level; }
  void Init(IUIController& controller, const ComPtr<IUnknown>& dtm, const Text& invokeId, const Text& progId) override;
  void SetFunctionCall(const Text& functionCall) override { functionCall_ = functionCall; }
  bool CanClose() override { return true; }
  void Shutdown() override { services_ = nullptr; }

  bool HandleEvent(CUIEventBase& event) override { return event.Accept(*this); }
  void ShowHelp(ViewId, std::uint32_t) override {}
  /// The control has the data set, and the user is no observer.
  bool IsWriteAllowed() const override;
  /// Shows the worst level of all views in the status area.
  void UpdateDataStatus(ViewId viewId) override;
  std::int32_t GetModelKind() const override { return -1; }

  /// Of the function call that opened the control; 0 when it cannot be read.
  std::uint32_t GetFunctionId() const;
  /// From Init on.
  IUIController& GetController() const { return *controller_; }

 protected:
  Text GetText(const Text& key) const { return controller_->GetTextResource().GetText(key); }

  ComPtr<IDTMBaseServices> services_;  ///< empty when the DTM does not offer them
  Text invokeId_;
  Text progId_;
  Text functionCall_;
  Text userLevel_;

 private:
  IUIController* controller_ = nullptr;
};

/// For models whose long operations switch their toolbar buttons off meanwhile.
class CEditModelBase2 : public CEditModelBase {
 public:
  virtual void EnableToolbarButtons(bool /*enable*/) {}
};
