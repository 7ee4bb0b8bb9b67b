/*
 * Carries what the user does to an edit model by double dispatch: the raiser fires an event, and
 * its Accept calls the one method of IUIEventCallback that fits its class. The bool of that method
 * comes back as whether the event was handled. Further answers stay in the event, such as a reply
 * text or a forbidden view change, for the raiser to read after the call. Sources, values and ids
 * are const, so a handler cannot alter what was reported.
 */
#pragma once

#include <optional>

#include "ui/framework/model/Choice.h"
#include "ui/framework/model/States.h"

// What a user does, on its way to the edit model. An event lives on the stack of its raiser for one
// IUIController::FireEvent. Each kind is one class, which also goes by its name with "Impl".

/// What buttons and help ask of an edit model.
namespace Actions {
// CActionEvent carries its action as a plain integer, so a model may also receive numbers that are
// not listed here.
constexpr std::int32_t kNavigationTree = 10, kPrint = 11, kHelp = 12, kHome = 13;
constexpr std::int32_t kOk = 100, kCancel = 200, kApply = 300, kClose = 400;
}  // namespace Actions

// Tells which class stands behind a CUIEventBase reference, and so what it may be cast to. The
// kinds that end in Get reach no method of IUIEventCallback; a model has to test for them itself.
enum class EventKind {
  TextDataGet = 1,
  TextDataSet = 2,
  Action = 3,
  StatusArea = 4,
  ViewRequest = 5,
  ComboBoxGet = 6,
  ComboBoxSet = 7,
  BitEnumGet = 8,
  BitEnumSet = 9,
  ViewActivated = 10,
  GenericSet = 11,
  OptionGet = 12,
  OptionSet = 13,
  ViewChanging = 14,
};

// Declared ahead because both sides need each other: the callback names the events in its
// signatures, and the events call the callback in Accept.
class CActionEvent;
class CViewActivatedEvent;
class CViewRequestEvent;
class CBitEnumSetEvent;
class CComboBoxSetEvent;
class CTextDataSetEvent;
class CGenericSetEvent;
class COptionSetEvent;
class CStatusAreaEvent;
class CViewChangingEvent;

/// Each answers whether it has handled the event.
class IUIEventCallback {
 public:
  virtual ~IUIEventCallback() = default;
  // False by default, here and below, so a model overrides just the methods it has a use for and
  // the others report their events as unhandled.
  virtual bool OnAction(CActionEvent&) { return false; }
  virtual bool OnViewActivated(CViewActivatedEvent&) { return false; }
  virtual bool OnViewRequest(CViewRequestEvent&) { return false; }
  virtual bool OnBitEnumSet(CBitEnumSetEvent&) { return false; }
  virtual bool OnComboBoxSet(CComboBoxSetEvent&) { return false; }
  virtual bool OnTextDataSet(CTextDataSetEvent&) { return false; }
  virtual bool OnGenericSet(CGenericSetEvent&) { return false; }
  virtual bool OnOptionSet(COptionSetEvent&) { return false; }
  virtual bool OnStatusAreaEvent(CStatusAreaEvent&) { return false; }
  virtual bool OnViewChanging(CViewChangingEvent&) { return false; }
};

class CUIEventBase {
 public:
  virtual ~CUIEventBase() = default;
  /// Calls the handler of the event's kind.
  virtual bool Accept(IUIEventCallback& callback) = 0;
  EventKind GetKind() const { return kind_; }

  /// A handler that refuses a value says why; the raiser shows it.
  void SetReply(const Text& text) { reply_ = text; }
  // Tells an empty reply from none: after SetReply with an empty text this is true, while
  // GetReplyText returns an empty text in both cases.
  bool HasReply() const { return reply_.has_value(); }
  Text GetReplyText() const { return reply_.value_or(Text()); }

 protected:
  explicit CUIEventBase(EventKind kind) : kind_(kind) {}

 private:
  const EventKind kind_;
  std::optional<Text> reply_;
};

/// The control in which the user has set a value.
struct EventSource {
  // The order of the members counts, as CGetEvent fills the first three by position. Both ids have
  // the same type, so swapping them would still compile and silently exchange view and control.
  ViewId viewId = 0;
  std::uint32_t controlId = 0;
  Text tag;
  bool showInstanceDatasetIcon = false;
};

/// What the events of new values share.
class CSetEvent : public CUIEventBase {
 public:
  ViewId GetViewId() const { return source_.viewId; }
  std::uint32_t GetControlId() const { return source_.controlId; }
  const Text& GetTag() const { return source_.tag; }
  bool GetShowInstanceDatasetIcon() const { return source_.showInstanceDatasetIcon; }
  /// The verdict of the control's validator.
  bool IsValueValid() const { return isValid_; }

 protected:
  // An event that passes no verdict counts as valid. Those of combo boxes and options do so, and
  // IsValueValid is therefore true for them.
  CSetEvent(EventKind kind, EventSource source, bool isValid = true)
      : CUIEventBase(kind), source_(std::move(source)), isValid_(isValid) {}

 private:
  const EventSource source_;
  const bool isValid_;
};

class CTextDataSetEvent final : public CSetEvent {
 public:
  // A text that failed validation is carried, too, and Accept passes it on without looking at the
  // verdict. A handler that must not store bad input has to ask IsValueValid itself.
  CTextDataSetEvent(EventSource source, Text text, bool isValid)
      : CSetEvent(EventKind::TextDataSet, std::move(source), isValid), text_(std::move(text)) {}
  bool Accept(IUIEventCallback& callback) override { return callback.OnTextDataSet(*this); }
  const Text& GetText() const { return text_; }

 private:
  const Text text_;
};

class CGenericSetEvent final : public CSetEvent {
 public:
  // The value is a text here as well, but it arrives at OnGenericSet; a model that overrides
  // OnTextDataSet alone does not get it.
  CGenericSetEvent(EventSource source, Text value, bool isValid)
      : CSetEvent(EventKind::GenericSet, std::move(source), isValid), value_(std::move(value)) {}
  bool Accept(IUIEventCallback& callback) override { return callback.OnGenericSet(*this); }
  const Text& GetValue() const { return value_; }

 private:
  const Text value_;
};

class CBitEnumSetEvent final : public CSetEvent {
 public:
  CBitEnumSetEvent(EventSource source, std::int32_t value, bool isValid)
      : CSetEvent(EventKind::BitEnumSet, std::move(source), isValid), value_(value) {}
  bool Accept(IUIEventCallback& callback) override { return callback.OnBitEnumSet(*this); }
  /// All bits, after the change.
  std::int32_t GetValue() const { return value_; }

 private:
  // Signed, while CBitEnumGetEvent holds its bits unsigned. With the top bit alone set, this one
  // is -2147483648 and the other 2147483648, so convert before comparing them.
  const std::int32_t value_;
};

class CComboBoxSetEvent final : public CSetEvent {
 public:
  CComboBoxSetEvent(EventSource source, CChoice choice, int selectedIndex)
      : CSetEvent(EventKind::ComboBoxSet, std::move(source)), choice_(std::move(choice)), index_(selectedIndex) {}
  bool Accept(IUIEventCallback& callback) override { return callback.OnComboBoxSet(*this); }
  const CChoice& GetChoice() const { return choice_; }
  int GetSelectedIndex() const { return index_; }

 private:
  // A copy of its own, so it stays valid when the handler clears or refills the collection from
  // which it was taken. Nothing here checks that it matches the index.
  const CChoice choice_;
  const int index_;
};

class COptionSetEvent final : public CSetEvent {
 public:
  // No index comes along, unlike with a combo box; a handler tells the options apart by the
  // choice's tag or value.
  COptionSetEvent(EventSource source, CChoice choice)
      : CSetEvent(EventKind::OptionSet, std::move(source)), choice_(std::move(choice)) {}
  bool Accept(IUIEventCallback& callback) override { return callback.OnOptionSet(*this); }
  const CChoice& GetChoice() const { return choice_; }

 private:
  const CChoice choice_;
};

/// How the button stands after the click.
enum class ActionState { Checked, Unchecked, Push };

class CActionEvent final : public CUIEventBase {
 public:
  explicit CActionEvent(std::int32_t actionId) : CUIEventBase(EventKind::Action), actionId_(actionId) {}
  bool Accept(IUIEventCallback& callback) override { return callback.OnAction(*this); }
  std::int32_t GetActionId() const { return actionId_; }
  ActionState GetActionState() const { return state_; }
  void SetActionState(ActionState state) { state_ = state; }
  const Text& GetActionArgument() const { return argument_; }
  void SetActionArgument(const Text& argument) { argument_ = argument; }

 private:
  const std::int32_t actionId_;
  // Stays Push unless the raiser calls SetActionState, which it must do before firing for the
  // handler to see another state.
  ActionState state_ = ActionState::Push;
  Text argument_;
};

class CStatusAreaEvent final : public CUIEventBase {
 public:
  explicit CStatusAreaEvent(int paneId) : CUIEventBase(EventKind::StatusArea), paneId_(paneId) {}
  bool Accept(IUIEventCallback& callback) override { return callback.OnStatusAreaEvent(*this); }
  int GetPaneId() const { return paneId_; }
  int GetStatusOption() const { return option_; }
  void SetStatusOption(int option) { option_ = option; }

 private:
  const int paneId_;
  // Also what a handler reads when no option was set.
  int option_ = 0;
};

/// A view is wanted that is not registered; the handler may build it.
class CViewRequestEvent final : public CUIEventBase {
 public:
  // The event has room for the id alone, not for a view. A handler that builds one hands it over
  // by another way, such as IUIController::RegisterView.
  explicit CViewRequestEvent(ViewId viewId) : CUIEventBase(EventKind::ViewRequest), viewId_(viewId) {}
  bool Accept(IUIEventCallback& callback) override { return callback.OnViewRequest(*this); }
  ViewId GetViewId() const { return viewId_; }

 private:
  const ViewId viewId_;
};

/// A view, or a page of a tabbed one, has come into sight.
class CViewActivatedEvent final : public CUIEventBase {
 public:
  // Sent after the fact, so it has no means to forbid the view; that is what CViewChangingEvent is
  // for.
  explicit CViewActivatedEvent(ViewId viewId) : CUIEventBase(EventKind::ViewActivated), viewId_(viewId) {}
  bool Accept(IUIEventCallback& callback) override { return callback.OnViewActivated(*this); }
  ViewId GetViewId() const { return viewId_; }

 private:
  const ViewId viewId_;
};

/// The navigation is about to show another view. A handler that answers true may forbid it.
class CViewChangingEvent final : public CUIEventBase {
 public:
  // Both ids have the same type, so the compiler does not notice when they are passed in the wrong
  // order.
  CViewChangingEvent(ViewId current, ViewId next)
      : CUIEventBase(EventKind::ViewChanging), current_(current), next_(next) {}
  bool Accept(IUIEventCallback& callback) override { return callback.OnViewChanging(*this); }
  ViewId GetCurrentViewId() const { return current_; }
  ViewId GetNewViewId() const { return next_; }
  void SetChangeAllowed(bool allowed) { isAllowed_ = allowed; }
  bool IsChangeAllowed() const { return isAllowed_; }

 private:
  const ViewId current_, next_;
  // Allowed unless a handler objects, so an event that nobody handles lets the change pass. To
  // forbid it, a handler has to call SetChangeAllowed(false) and return true; returning true alone
  // leaves it allowed.
  bool isAllowed_ = true;
};

using CTextDataSetEventImpl = CTextDataSetEvent;
using CGenericSetEventImpl = CGenericSetEvent;
using CBitEnumSetEventImpl = CBitEnumSetEvent;
using CComboBoxSetEventImpl = CComboBoxSetEvent;
using COptionSetEventImpl = COptionSetEvent;
using CActionEventImpl = CActionEvent;
using CStatusAreaEventImpl = CStatusAreaEvent;
using CViewRequestEventImpl = CViewRequestEvent;
using CViewActivatedEventImpl = CViewActivatedEvent;
using CViewChangingEventImpl = CViewChangingEvent;
