#pragma once

#include <QPointer>
#include <QWidget>
#include <deque>
#include <map>
#include <optional>

#include "platform/windows/Screen.h"
#include "platform/windows/detail/Conversions.h"

// A kind of window is a class derived from Window::Data that overrides what it does differently, a handle whose Create
// calls Make, and operations that begin with As.

namespace Gui {

class PainterSurface;

/// Holds one callback of a window, which drops it when it is destroyed: the code may lie in a module that goes then.
template <typename Signature>
class Slot;

template <typename Result, typename... Arguments>
class Slot<Result(Arguments...)> {
 public:
  using Function = std::function<Result(Arguments...)>;
  explicit Slot(Window::Data* owner);
  Slot(const Slot&) = delete;

  void operator=(Function function) {
    function_ = function ? std::make_shared<Function>(std::move(function)) : nullptr;
  }
  explicit operator bool() const { return function_ != nullptr; }
  /// Stays valid when the callback is replaced or dropped.
  std::shared_ptr<Function> Share() const { return std::static_pointer_cast<Function>(function_); }
  /// Calls it under the window's guard. The answer is empty when there is no callback, or when it fails.
  Result operator()(Arguments... arguments) const;

 private:
  Window::Data& owner_;
  std::shared_ptr<void> function_;
};

/// A window. It lives as long as its widget and its handles; the widget outlasts every event and callback that is
/// running. So after a callback all of it may be touched, but it may be no longer "alive".
struct Window::Data : std::enable_shared_from_this<Data> {
  explicit Data(QWidget* widget) : widget(widget), inner(widget), keys(widget) {}
  virtual ~Data() = default;

  /// The window that a widget is, or is a part of. Popups are part of none.
  static Data* Of(const QWidget* widget);
  Window Handle() { return Window(shared_from_this()); }
  Data& Root() { return parent ? parent->Root() : *this; }
  bool Contains(const Data* other) const { return other && (other == this || Contains(other->parent)); }
  bool IsVisible() const { return alive && shown && (!parent || parent->IsVisible()); }
  bool IsUsable() const { return IsVisible() && widget->isEnabled(); }
  bool HasFocus();
  Rect Bounds() const { return FromQt(widget->rect()); }

  /// Runs a callback under the nearest guard. Nothing that it raises comes out.
  void Run(const Callback& handler) noexcept;
  /// Ends the life of this window and all inside it; the widgets are left as they are.
  void Kill();
  /// Lays out and tells the owner, if the size is a new one.
  void NoticeSize();
  void SetTabStop(bool is);
  /// Makes it a tab stop that a press of the mouse gives the focus to.
  void TakeKeys();
  /// The user has clicked: what he typed elsewhere is committed, then the window acts, if it is usable after that.
  void Click();
  /// What all kinds say of themselves on a described screen.
  Thing AsThing(const Text& kind);

  /// Adds what the window shows, without its children.
  virtual void Describe(std::vector<Thing>&) {}
  /// For a window whose widget is a PlainWidget.
  virtual void Paint(PainterSurface&) {}
  /// The size has changed.
  virtual void Layout() {}
  virtual void Place(const Rect& rect) { widget->setGeometry(ToQt(rect)); }
  virtual Size ClientSize() const { return FromQt(widget->size()); }
  virtual void SetText(const Text& newText);
  virtual Text GetText() const { return text; }
  /// Colours or the state that they show have changed.
  virtual void UpdateColors();
  /// Scrolls, if it can, so that a window inside is in sight.
  virtual void Reveal(const Data&) {}
  virtual bool FocusesOnPress(const QWidget&) const { return takesKeys; }
  /// Whether the layer is to make a Click of the mouse's press and release.
  virtual bool WantsClicks() const { return clicked && widget->isEnabled(); }
  virtual void Clicked() { clicked(); }
  /// Return was pressed and released.
  virtual void Entered() { entered(); }

  QWidget* const widget;
  QWidget* inner;  ///< the parent of the children's widgets
  QWidget* keys;   ///< what gets the focus
  bool alive = true, shown = true, isTabStop = false, takesKeys = false;
  Data* parent = nullptr;
  std::vector<Data*> children;

  int id = 0;
  std::uint32_t helpId = 0;
  Text name, text, toolTip;
  Font font;
  std::optional<Color> textColor, background;
  Size noticedSize;
  int updateLocks = 0;
  QPointer<QWidget> menu;

  /// Of a root: where the keys go. Where they only rest, because nobody has the focus, Qt picks no field by itself.
  Data* focus = nullptr;
  bool focusRests = false;

  struct Timer {
    std::shared_ptr<Callback> tick;
    std::uint32_t period;
    std::pair<std::int64_t, std::uint64_t> turn;  ///< when it is due, and its place among those due then
  };
  std::map<int, Timer> timers;
  std::deque<Callback> posted;

  std::vector<std::shared_ptr<void>*> callbacks;  ///< of all slots
  Slot<void(const Callback&)> guard{this};
  Slot<void()> sized{this}, gotFocus{this}, clicked{this}, entered{this};
  Slot<void(FocusLoss)> lostFocus{this};
  Slot<bool(bool)> tabKey{this};
  Slot<void(std::uint32_t)> help{this};
  Slot<void(int)> menuChosen{this};
};

template <typename Result, typename... Arguments>
Slot<Result(Arguments...)>::Slot(Window::Data* owner) : owner_(*owner) {
  owner->callbacks.push_back(&function_);
}

template <typename Result, typename... Arguments>
Result Slot<Result(Arguments...)>::operator()(Arguments... arguments) const {
  const auto function = Share();
  if constexpr (std::is_void_v<Result>) {
    if (function) owner_.Run([&] { (*function)(arguments...); });
  } else {
    Result result{};
    if (function) owner_.Run([&] { result = (*function)(arguments...); });
    return result;
  }
}

/// A widget that its window paints.
class PlainWidget : public QWidget {
 public:
  using QWidget::QWidget;

 protected:
  void paintEvent(QPaintEvent*) override;
};

/// Gives a new window its life, and its place in the parent, if it has one.
Window Adopt(std::shared_ptr<Window::Data> data, Window::Data* parent, const Rect& rect);

/// A new window of a kind, whose constructor takes the parent of its widget first. None without a parent.
template <typename Kind, typename... Arguments>
Window Make(const Window& parent, const Rect& rect, Arguments&&... arguments) {
  Window::Data* holder = parent.Get();
  if (!holder) return {};
  return Adopt(std::make_shared<Kind>(holder->inner, std::forward<Arguments>(arguments)...), holder, rect);
}

/// Null when the window is gone or of another kind.
template <typename Kind>
Kind* As(const Window& window) {
  return dynamic_cast<Kind*>(window.Get());
}

/// Sets a member that the painting shows.
template <typename Kind, typename Value>
void SetPainted(const Window& window, Value Kind::*member, const std::type_identity_t<Value>& value) {
  Kind* data = As<Kind>(window);
  if (data && std::exchange(data->*member, value) != value) data->widget->update();
}

/// A member, or the empty value when there is no such window.
template <typename Kind, typename Value>
Value ValueOf(const Window& window, Value Kind::*member) {
  const Kind* data = As<Kind>(window);
  return data ? data->*member : Value{};
}

template <typename Kind, typename Signature>
void Connect(const Window& window, Slot<Signature> Kind::*slot, std::function<Signature> callback) {
  if (Kind* data = As<Kind>(window)) data->*slot = std::move(callback);
}

/// Scrolls all that lies around the window so that it is in sight.
void ScrollTo(const Window::Data& window);

}  // namespace Gui
