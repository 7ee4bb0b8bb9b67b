#pragma once

#include <unordered_map>

#include "platform/threads/Thread.h"
#include "platform/windows/Window.h"

class QWidget;

namespace Gui {

/// All windows of the Application, those that are destroyed but not yet deleted too.
class Windows {
 public:
  Windows();
  /// Destroys and deletes what is left.
  ~Windows();
  /// While there is an Application.
  static Windows& Get();

  void Add(const std::shared_ptr<Window::Data>& window);
  Window::Data* Find(const QWidget* widget) const;
  int Count() const { return static_cast<int>(windows_.size()); }
  /// When the thread serves its messages and nothing is InUse.
  void DeleteLater(Window::Data& window);
  /// The work must hold nothing of a module.
  void Post(std::function<void()> work) { dispatcher_.Post(std::move(work)); }

  /// Lives while an event of a widget or a callback runs: Qt and the layer go on using their widgets afterwards.
  class InUse {
   public:
    InUse() { ++Get().uses_; }
    ~InUse();
    InUse(const InUse&) = delete;
  };
  bool IsInUse() const { return uses_ > 0; }

 private:
  void PostDeleting();
  void DeleteDestroyed();

  Dispatcher dispatcher_;
  std::unordered_map<const QWidget*, Window::Data*> windows_;
  std::vector<std::shared_ptr<Window::Data>> destroyed_;
  int uses_ = 0;
  bool deletingPosted_ = false;
};

/// Says on the standard error what is being caught, where nobody else can be told.
void PrintCaughtException() noexcept;

}  // namespace Gui
