#pragma once

#include "platform/xml/Xml.h"
#include "ui/deviceviews/PendingRefresh.h"
#include "ui/framework/model/EditModelBase.h"

namespace UpdateKind {

/// A running method shows its next step, a layout with control data; then its end. This DTM has no methods.
constexpr std::int32_t kMethodStep = 5000;
constexpr std::int32_t kMethodEnded = 5001;

}  // namespace UpdateKind

/// Runs a method, a dialog that the DTM drives step by step, in a view of its own, and freezes the frame meanwhile. So
/// it does in the busy state, while the DTM carries out an action before a view is edited or after a value was written.
/// One of them runs at a time.
class CMethodProxy {
 public:
  static constexpr ViewId kMethodViewId = 999999;

  /// The owner hears what was held back once the proxy is idle again.
  explicit CMethodProxy(CEditModelBase2& owner) : owner_(owner) {}
  /// Once the owner has its controller. What needs the methods of a DTM that offers none raises E_POINTER.
  void Initialize(const ComPtr<IUnknown>& dtm) { methodInteraction_ = dtm.Query<IMethodInteraction>(); }

  bool IsActive() const { return state_ != State::Idle; }
  /// Whether the view is being shown again after the busy state. Its action must not be asked for then, or it would
  /// start again for ever.
  bool IsLeavingBusyState() const { return isLeavingBusyState_; }

  void EnterBusyState();
  /// Nothing happens when the DTM does not queue the method.
  void StartMethod(const Text& methodId);
  /// For a control that shuts down: the frame stays as it is.
  void EndMethod();
  void SetOkEnabled(bool enabled) const;

  /// Both answer whether they have taken what they were offered.
  bool UpdateUI(std::int32_t kind, const Text& text);
  bool HandleEvent(CUIEventBase& event);

 private:
  enum class State { Idle, Method, Busy };

  IUIController& Controller() const { return owner_.GetController(); }
  void Begin(State state);
  void End();
  void FreezeFrame(bool freeze) const;
  void SetUserLevel(const Text& level) const;
  void ShowView(ViewId viewId) const;
  void ShowMethodView(const Text& step);
  void ApplyValue(const Text& tag, const Text& value) const;
  bool Respond(const CActionEvent& click) const;

  CEditModelBase2& owner_;
  ComPtr<IMethodInteraction> methodInteraction_;
  State state_ = State::Idle;
  bool isLeavingBusyState_ = false;
  XmlDocument methodDocument_;  ///< the current step, with what the user has entered
  CPendingRefresh pendingRefresh_;

  // As they were at the beginning.
  ViewId savedViewId_ = 0;
  std::uint32_t savedHelpId_ = 0;
  Text savedUserLevel_;
};
