/*
 * Does the work that all kinds of window share, from adoption to death. Adopt registers a window,
 * links it into its parent's list and lays it out. Callbacks come through Run, which counts as a
 * use of the widgets, applies the nearest guard and prints what is raised. Kill ends a whole
 * branch but leaves its widgets alone, so code that is still running may go on touching them. Run,
 * Click and NoticeSize look at the "alive" flag before they act.
 */
#include "platform/windows/detail/WindowData.h"

#include "platform/windows/detail/Focus.h"
#include "platform/windows/detail/PainterSurface.h"
#include "platform/windows/detail/Timers.h"
#include "platform/windows/detail/Windows.h"

namespace Gui {

using Data = Window::Data;

namespace {

using Remains = std::vector<std::shared_ptr<void>>;

// Unhooks a branch before anything in it is destroyed: callbacks, timers and posted work are moved
// into the remains, and the caller lets them go. The flag falls first, so that Run refuses
// whatever is still called.
void Strip(Data& window, Remains& remains) {
  window.alive = false;
  window.parent = window.focus = nullptr;
  for (Data* child : std::exchange(window.children, {})) Strip(*child, remains);
  for (std::shared_ptr<void>* callback : window.callbacks) {
    if (*callback) remains.push_back(std::move(*callback));
  }
  while (!window.timers.empty()) remains.push_back(Timers::Stop(window, window.timers.begin()->first));
  for (Callback& call : window.posted) remains.push_back(std::make_shared<Callback>(std::move(call)));
  window.posted.clear();
  if (window.menu) window.menu->close();
}

}  // namespace

Data* Data::Of(const QWidget* widget) {
  for (; widget; widget = widget->isWindow() ? nullptr : widget->parentWidget()) {
    if (Data* window = Windows::Get().Find(widget)) return window;
  }
  return nullptr;
}

bool Data::HasFocus() {
  const Data& root = Root();
  return root.focus == this && !root.focusRests;
}

void Data::Run(const Callback& handler) noexcept {
  if (!alive) return;
  const Windows::InUse inUse;
  const Data* guarded = this;
  while (!guarded->guard && guarded->parent) guarded = guarded->parent;
  try {
    const auto nearest = guarded->guard.Share();
    // Calls the guard's function directly, for the call operator of its slot would lead back into
    // Run without end. The shared pointer keeps the function whole if the handler replaces the
    // guard.
    nearest ? (*nearest)(handler) : handler();
  } catch (...) {
    PrintCaughtException();
  }
}

void Data::Kill() {
  if (!alive) return;
  // Comes before Strip, which cuts the parent links that Root and Contains climb.
  if (Contains(Root().focus)) Root().focus = nullptr;
  if (parent) std::erase(parent->children, this);
  Remains remains;  // what the callbacks hold goes last, for it may use windows as it goes
  Strip(*this, remains);
}

void Data::NoticeSize() {
  const Size size = FromQt(widget->size());
  if (!alive || std::exchange(noticedSize, size) == size) return;
  const Windows::InUse inUse;
  Layout();
  sized();
}

void Data::SetTabStop(bool is) {
  isTabStop = is;
  keys->setFocusPolicy(is ? Qt::TabFocus : Qt::NoFocus);  // what the mouse does to the focus is the layer's business
}

void Data::TakeKeys() {
  takesKeys = true;
  SetTabStop(true);
}

void Data::Click() {
  if (!alive) return;
  const Windows::InUse inUse;
  if (!HasFocus()) Focus::Clear(Root(), FocusLoss::Left);
  if (isTabStop) Focus::Give(*this, FocusLoss::Left, Qt::MouseFocusReason);
  if (IsUsable()) Clicked();
}

Thing Data::AsThing(const Text& kind) {
  Thing thing;
  thing.kind = kind;
  // With no name, id 7 gives "7"; with neither, "-".
  thing.name = !name.empty() ? name : id > 0 ? FromQt(QString::number(id)) : Text(u"-");
  thing.text = GetText();
  thing.disabled = !widget->isEnabled();
  thing.focus = HasFocus();
  thing.tip = toolTip;
  thing.window = Handle();
  thing.clickable = static_cast<bool>(clicked);
  return thing;
}

void Data::SetText(const Text& newText) {
  if (std::exchange(text, newText) != newText) widget->update();
}

void Data::UpdateColors() {
  QPalette palette;
  if (background) palette.setColor(QPalette::Window, ToQColor(*background));
  // Child widgets inherit the palette in Qt, so only a window without children sets its text
  // colour. The disabled group is left out and keeps its usual look.
  if (textColor && children.empty()) {
    for (const auto group : {QPalette::Active, QPalette::Inactive}) {
      for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText}) {
        palette.setColor(group, role, ToQColor(*textColor));
      }
    }
  }
  widget->setPalette(palette);
  widget->setAutoFillBackground(background.has_value());
  widget->update();
}

void PlainWidget::paintEvent(QPaintEvent*) {
  Data* window = Windows::Get().Find(this);
  if (!window || !window->alive) return;
  PainterSurface surface(this);
  window->Paint(surface);
}

Window Adopt(std::shared_ptr<Data> data, Data* parent, const Rect& rect) {
  Windows::Get().Add(data);
  data->parent = parent;
  if (parent) parent->children.push_back(data.get());
  data->Place(rect);
  // Noted here, so that NoticeSize stays quiet until the size differs from this first one.
  data->noticedSize = FromQt(data->widget->size());
  data->Layout();
  if (data->widget->isHidden()) data->widget->show();  // else it comes into sight with its parent
  return Window(std::move(data));
}

void ScrollTo(const Data& window) {
  for (Data* around = window.parent; around; around = around->parent) around->Reveal(window);
}

}  // namespace Gui
