#include "platform/windows/Window.h"

#include <QCoreApplication>

#include "platform/windows/detail/Focus.h"
#include "platform/windows/detail/Timers.h"
#include "platform/windows/detail/WindowData.h"
#include "platform/windows/detail/Windows.h"

namespace Gui {

namespace {

using Data = Window::Data;

void CollectTabStops(Data& window, std::vector<Window>& stops) {
  if (!window.IsUsable()) return;
  if (window.isTabStop) stops.push_back(window.Handle());
  for (Data* child : window.children) CollectTabStops(*child, stops);
}

void SetColor(Data* window, std::optional<Color> Data::*member, Color color) {
  if (window && std::exchange(window->*member, color) != color) window->UpdateColors();
}

}  // namespace

Data* Window::Get() const { return data_ && data_->alive ? data_.get() : nullptr; }

Window::operator bool() const { return Get() != nullptr; }

void Window::Destroy() const {
  Data* const window = Get();
  if (!window) return;
  const Windows::InUse inUse;
  const bool isHosted = !window->parent && !window->widget->isWindow();
  Windows::Get().DeleteLater(*window);
  Focus::TakeFor(*window, [&] {
    window->Kill();
    window->widget->hide();
  });
  if (isHosted) window->widget->setParent(nullptr);  // the host may go at once, while one of our events still runs
}

void Window::DropCallbacks() const {
  if (!Get()) return;
  std::vector<std::shared_ptr<void>> remains;  // what the callbacks hold goes last, for it may use windows as it goes
  for (std::shared_ptr<void>* callback : data_->callbacks) remains.push_back(std::move(*callback));
}

Window Window::Parent() const { return Get() && data_->parent ? data_->parent->Handle() : Window(); }

void Window::SetParent(const Window& parent) const {
  Data *const window = Get(), *const holder = parent.Get();
  if (!window || !holder || window->Contains(holder)) return;
  const auto link = [&] {
    if (window->parent) std::erase(window->parent->children, window);
    window->parent = holder;
    window->focus = nullptr;
    holder->children.push_back(window);
  };
  if (window->parent == holder) return link();
  Focus::TakeFor(*window, [&] {
    link();
    const QPoint place = window->widget->pos();
    window->widget->setParent(holder->inner);
    window->widget->move(place);
    window->widget->setVisible(window->shown);
  });
}

std::vector<Window> Window::Children() const {
  std::vector<Window> children;
  for (Data* child : ValueOf(*this, &Data::children)) children.push_back(child->Handle());
  return children;
}

bool Window::Contains(const Window& other) const { return Get() && data_->Contains(other.Get()); }

void Window::SetId(int id) const {
  if (Get()) data_->id = id;
}

int Window::Id() const { return ValueOf(*this, &Data::id); }

Window Window::Child(int id) const {
  if (!Get()) return {};
  const auto found = std::ranges::find(data_->children, id, &Data::id);
  return found == data_->children.end() ? Window() : (*found)->Handle();
}

void Window::SetName(const Text& name) const {
  if (Get()) data_->name = name;
}

Rect Window::GetRect() const { return Get() ? FromQt(data_->widget->geometry()) : Rect{}; }

void Window::SetRect(const Rect& rect) const {
  Data* const window = Get();
  if (!window || rect == GetRect()) return;
  window->Place({rect.x, rect.y, std::max(rect.width, 0), std::max(rect.height, 0)});
  window->NoticeSize();
}

void Window::MoveTo(Point place) const {
  const Rect rect = GetRect();
  SetRect({place.x, place.y, rect.width, rect.height});
}

void Window::Resize(Size size) const {
  const Rect rect = GetRect();
  SetRect({rect.x, rect.y, size.width, size.height});
}

Size Window::ClientSize() const { return Get() ? data_->ClientSize() : Size{}; }

void Window::Raise() const {
  if (Get()) data_->widget->raise();
}

void Window::Show(bool show) const {
  Data* const window = Get();
  if (!window || std::exchange(window->shown, show) == show) return;
  if (show) return window->widget->show();
  Focus::TakeFor(*window, [&] { window->widget->hide(); });
}

bool Window::IsShown() const { return ValueOf(*this, &Data::shown); }

bool Window::IsVisible() const { return Get() && data_->IsVisible(); }

void Window::Enable(bool enable) const {
  Data* const window = Get();
  if (!window) return;
  if (enable) return window->widget->setEnabled(true);
  Focus::TakeFor(*window, [&] { window->widget->setEnabled(false); });
}

bool Window::IsEnabled() const { return Get() && data_->widget->isEnabled(); }

void Window::SetText(const Text& text) const {
  if (Get()) data_->SetText(text);
}

Text Window::GetText() const { return Get() ? data_->GetText() : Text(); }

void Window::SetFont(const Font& font) const {
  if (Get() && std::exchange(data_->font, font) != font) data_->widget->setFont(ToQt(font));
}

void Window::SetTextColor(Color color) const { SetColor(Get(), &Data::textColor, color); }

void Window::SetBackground(Color color) const { SetColor(Get(), &Data::background, color); }

void Window::SetToolTip(const Text& text) const {
  if (Get()) data_->toolTip = text;
}

Text Window::GetToolTip() const { return ValueOf(*this, &Data::toolTip); }

void Window::SetHandCursor(bool hand) const {
  if (!Get() || hand == (data_->widget->cursor().shape() == Qt::PointingHandCursor)) return;
  hand ? data_->widget->setCursor(Qt::PointingHandCursor) : data_->widget->unsetCursor();
}

void Window::Repaint() const {
  if (Get()) data_->widget->update();
}

void Window::SetFocus(FocusLoss why) const {
  if (Get()) Focus::Give(*data_, why, why == FocusLoss::Left ? Qt::TabFocusReason : Qt::OtherFocusReason);
}

bool Window::HasFocus() const { return Get() && data_->HasFocus(); }

Window Window::FocusedWindow() const {
  Data* const holder = Get() ? data_->Root().focus : nullptr;
  return holder && data_->Contains(holder) && holder->HasFocus() ? holder->Handle() : Window();
}

void Window::ClearFocus(FocusLoss why) const {
  if (Get()) Focus::Clear(*data_, why);
}

void Window::OnSetFocus(Callback callback) const { Connect(*this, &Data::gotFocus, std::move(callback)); }

void Window::OnKillFocus(std::function<void(FocusLoss)> callback) const {
  Connect(*this, &Data::lostFocus, std::move(callback));
}

void Window::SetTabStop(bool isTabStop) const {
  if (Get()) data_->SetTabStop(isTabStop);
}

std::vector<Window> Window::TabStops() const {
  std::vector<Window> stops;
  if (Get()) CollectTabStops(*data_, stops);
  return stops;
}

void Window::OnTabKey(std::function<bool(bool)> callback) const { Connect(*this, &Data::tabKey, std::move(callback)); }

void Window::SetHelpId(std::uint32_t id) const {
  if (Get()) data_->helpId = id;
}

std::uint32_t Window::HelpId() const { return ValueOf(*this, &Data::helpId); }

void Window::OnHelp(std::function<void(std::uint32_t)> callback) const {
  Connect(*this, &Data::help, std::move(callback));
}

void Window::OnSize(Callback callback) const { Connect(*this, &Data::sized, std::move(callback)); }

void Window::SetTimer(int id, std::uint32_t milliseconds, Callback tick) const {
  if (Get()) Timers::Start(*data_, id, milliseconds, std::move(tick));
}

void Window::KillTimer(int id) const {
  if (Get()) Timers::Stop(*data_, id);
}

void Window::Post(Callback callback) const {
  if (!Get()) return;
  data_->posted.push_back(std::move(callback));
  Windows::Get().Post([window = data_] {
    if (!window->alive) return;
    const Callback call = std::move(window->posted.front());
    window->posted.pop_front();
    window->Run(call);
  });
}

void Window::SetHandlerGuard(std::function<void(const Callback&)> guard) const {
  Connect(*this, &Data::guard, std::move(guard));
}

UpdateLock::UpdateLock(const Window& window) : window_(window) {
  Data* const data = window_.Get();
  if (data && data->updateLocks++ == 0) data->widget->setUpdatesEnabled(false);
}

UpdateLock::~UpdateLock() {
  Data* const data = window_.Get();
  if (!data || --data->updateLocks > 0) return;
  data->widget->setUpdatesEnabled(true);
  // Qt does not repeat the request to paint that a locked top-level window has let pass.
  if (data->widget->isWindow()) QCoreApplication::postEvent(data->widget, new QEvent(QEvent::UpdateRequest));
}

}  // namespace Gui
