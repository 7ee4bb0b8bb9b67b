/*
 * Keeps the register that leads from a widget to its window, and puts off the deletion of widgets
 * until nothing uses them. DeleteLater queues a window; DeleteLater itself, or the last InUse to
 * end, posts the work, and DeleteDestroyed deletes the widgets. Get needs a living instance.
 */
#include "platform/windows/detail/Windows.h"

#include <cstdio>

#include "platform/windows/detail/WindowData.h"

namespace Gui {

namespace {
Windows* instance = nullptr;
}

Windows::Windows() { instance = this; }

Windows::~Windows() {
  while (!windows_.empty()) {
    const auto root = windows_.begin()->second->Root().shared_from_this();
    root->Kill();
    // Deleting the widget sets off the connection made in Add, which takes its entry out, so the
    // loop comes to an end.
    delete root->widget;
  }
  instance = nullptr;
}

Windows& Windows::Get() { return *instance; }

void Windows::Add(const std::shared_ptr<Window::Data>& window) {
  windows_[window->widget] = window.get();
  // The connection keeps the window until the widget's parts are gone too. A host may delete the widget unasked.
  QObject::connect(window->widget, &QObject::destroyed, [this, window] {
    windows_.erase(window->widget);
    window->Kill();
  });
}

Window::Data* Windows::Find(const QWidget* widget) const {
  const auto found = windows_.find(widget);
  return found == windows_.end() ? nullptr : found->second;
}

void Windows::DeleteLater(Window::Data& window) {
  destroyed_.push_back(window.shared_from_this());
  PostDeleting();
}

Windows::InUse::~InUse() {
  --Get().uses_;
  Get().PostDeleting();
}

void Windows::PostDeleting() {
  if (IsInUse() || destroyed_.empty() || std::exchange(deletingPosted_, true)) return;
  Post([this] {
    deletingPosted_ = false;
    // If a callback is still running, the InUse that ends last posts the work anew, which the
    // cleared flag allows.
    if (!IsInUse()) DeleteDestroyed();
  });
}

void Windows::DeleteDestroyed() {
  for (const auto& window : std::exchange(destroyed_, {})) {
    if (Find(window->widget) == window.get()) delete window->widget;  // else it went with its parent
  }
}

void PrintCaughtException() noexcept {
  try {
    throw;
  } catch (const std::exception& failure) {
    std::fprintf(stderr, "A handler of a window failed: %s\n", failure.what());
  } catch (...) {
    std::fputs("A handler of a window failed.\n", stderr);
  }
}

}  // namespace Gui
