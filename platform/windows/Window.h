#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "platform/windows/Painting.h"

namespace Gui {

using Callback = std::function<void()>;

/// Why a window no longer has the focus. Popups, menus, message boxes and other applications take none away.
enum class FocusLoss {
  Left,   ///< the user went on: what he typed counts
  Taken,  ///< the program hid or disabled the window, or put the focus elsewhere: what he typed does not
};

/// A weak handle to a window, which belongs to its parent. Once the window is destroyed, and on an empty handle, every
/// operation does nothing and every question answers 0, false or empty. What the program sets notifies nobody, unless
/// said otherwise. Texts are plain: no markup, no mnemonics. Setting what is already set costs nothing, and nothing is
/// painted before the thread comes to its loop.
///
/// A window has one callback of each kind; a new one replaces it. A callback may destroy its own window.
class Window {
 public:
  Window() = default;

  /// Whether the window exists.
  explicit operator bool() const;
  bool operator==(const Window&) const = default;

  /// Takes the window and its children off the screen at once, with their callbacks, timers and posted calls.
  void Destroy() const;
  /// Drops the window's own callbacks: for whoever has borrowed it, and goes first.
  void DropCallbacks() const;

  Window Parent() const;
  /// Keeps the place, and whether the window itself is shown. It becomes the last child.
  void SetParent(const Window& parent) const;
  /// In the order of their coming, which is that of the Tab key.
  std::vector<Window> Children() const;
  /// Whether the other is this window or lies anywhere inside it.
  bool Contains(const Window& other) const;

  /// The id of a dialog's item.
  void SetId(int id) const;
  int Id() const;
  Window Child(int id) const;
  /// What a described screen calls the window: the id of the parameter that it shows. Else it is called by its id.
  void SetName(const Text& name) const;

  /// In the parent, also while hidden.
  Rect GetRect() const;
  void SetRect(const Rect& rect) const;
  void MoveTo(Point place) const;
  void Resize(Size size) const;
  /// Without border and scroll bars.
  Size ClientSize() const;
  /// Above its siblings.
  void Raise() const;

  /// New windows are shown.
  void Show(bool show = true) const;
  bool IsShown() const;
  /// Shown, as are all its parents.
  bool IsVisible() const;
  void Enable(bool enable = true) const;
  /// Its parents count too.
  bool IsEnabled() const;

  void SetText(const Text& text) const;
  Text GetText() const;
  void SetFont(const Font& font) const;
  void SetTextColor(Color color) const;
  /// Else the parent shines through.
  void SetBackground(Color color) const;
  /// At most 300 pixels wide, for 20 seconds, also while the window is disabled. An empty text removes it.
  void SetToolTip(const Text& text) const;
  Text GetToolTip() const;
  void SetHandCursor(bool hand) const;
  void Repaint() const;

  /// The window that had the focus learns that it was Taken, or Left when this is done for the user.
  void SetFocus(FocusLoss why = FocusLoss::Taken) const;
  bool HasFocus() const;
  /// The window that has the focus, if it is this one or lies inside.
  Window FocusedWindow() const;
  /// Takes the focus from such a window. Every click of the user on a button, tab, tree or link does so first, as Left.
  void ClearFocus(FocusLoss why) const;
  void OnSetFocus(Callback callback) const;
  void OnKillFocus(std::function<void(FocusLoss)> callback) const;

  /// Whatever takes keys is a tab stop by itself.
  void SetTabStop(bool isTabStop) const;
  /// Those that are visible and enabled, of this window and all inside it, in order.
  std::vector<Window> TabStops() const;
  /// Tab or Shift+Tab anywhere inside. False leaves the key to the top-level window.
  void OnTabKey(std::function<bool(bool backwards)> callback) const;

  void SetHelpId(std::uint32_t id) const;
  std::uint32_t HelpId() const;
  /// F1 climbs from the focus to the first window with this callback, and brings the first help id above the focus.
  void OnHelp(std::function<void(std::uint32_t helpId)> callback) const;

  /// Whoever changed the size, at once, also while the window is hidden.
  void OnSize(Callback callback) const;

  /// Ticks on the windows' clock until it is killed. Ids count for each window; a running one starts anew.
  void SetTimer(int id, std::uint32_t milliseconds, Callback tick) const;
  void KillTimer(int id) const;
  /// Calls later, in the order of posting, when the thread serves its messages.
  void Post(Callback callback) const;

  /// Every callback, tick and posted call of this window and of all inside it is run by the guard: the place to keep
  /// their owner alive and to catch what they raise. The nearest guard counts. Without one a failure is printed.
  void SetHandlerGuard(std::function<void(const Callback& handler)> guard) const;

  struct Data;
  explicit Window(std::shared_ptr<Data> data) : data_(std::move(data)) {}
  /// For the layer itself; null when there is no window.
  Data* Get() const;

 private:
  std::shared_ptr<Data> data_;
};

/// A handle that takes its window along when it goes, and so the callbacks that point at its owner.
template <typename W>
class Owned : public W {
 public:
  Owned() = default;
  Owned(const W& window) : W(window) {}
  Owned(Owned&& other) noexcept : W(std::exchange(static_cast<W&>(other), W())) {}
  Owned& operator=(Owned other) noexcept {
    std::swap(static_cast<W&>(*this), static_cast<W&>(other));
    return *this;
  }
  ~Owned() { this->Destroy(); }
};

/// Nothing inside the window is painted while one of these lives. They nest.
class UpdateLock {
 public:
  explicit UpdateLock(const Window& window);
  ~UpdateLock();
  UpdateLock(const UpdateLock&) = delete;
  UpdateLock& operator=(const UpdateLock&) = delete;

 private:
  const Window window_;
};

/// The base of the handles that know their kind of window. One made of a window of another kind does nothing in the
/// operations of its own.
class TypedWindow : public Window {
 public:
  TypedWindow() = default;
  explicit TypedWindow(const Window& window) : Window(window) {}
};

}  // namespace Gui
