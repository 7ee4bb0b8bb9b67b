/*
 * Builds the windows that hold or arrange others: panels, a scrolled view, a splitter and a tab
 * strip, and also opens popup menus. Behind the scrolled view, the splitter and the tab strip
 * stands a struct derived from Data with the Qt widgets and the state; the public methods fetch it
 * with As and do nothing, or give a default, when there is none. Layout places the parts from the
 * widget's current size, and setters that change the geometry place them again at once instead of
 * waiting for a resize.
 */
#include "platform/windows/Containers.h"

#include <QCoreApplication>
#include <QMenu>
#include <QMouseEvent>
#include <QScrollBar>
#include <QTabBar>

#include "platform/windows/QtBridge.h"
#include "platform/windows/detail/Focus.h"
#include "platform/windows/detail/PainterSurface.h"
#include "platform/windows/detail/Targets.h"

namespace Gui {

namespace {

using Data = Window::Data;

struct PanelData : Data {
  explicit PanelData(QWidget* parent) : Data(new QWidget(parent)) {}
};

struct TopLevelData : Data {
  struct Widget : QWidget {
    // An ignored close event keeps the window open, so neither the user nor a call of Qt's close
    // can shut it.
    void closeEvent(QCloseEvent* event) override { event->ignore(); }
  };
  TopLevelData() : Data(new Widget) {}

  void SetText(const Text& title) override { widget->setWindowTitle(ToQt(text = title)); }
};

/// Keeps its parent as large as the widget that it watches.
struct HostWatcher : QObject {
  using QObject::QObject;
  // The watcher is a child of the panel's widget and so goes away with it. The size is taken over
  // only while the panel still sits directly in the host. The answer is false so that the host
  // handles the event as well.
  bool eventFilter(QObject* host, QEvent* event) override {
    auto* const panel = static_cast<QWidget*>(parent());
    if (event->type() == QEvent::Resize && panel->parent() == host) {
      Data::Of(panel)->Handle().Resize(FromQt(panel->parentWidget()->size()));
    }
    return false;
  }
};

// For windows that have no parent among the Gui windows, whether they stand on the desktop or
// inside a foreign Qt widget; for these the focus handling is started here.
Window AdoptRoot(const std::shared_ptr<Data>& data, const Rect& rect) {
  const Window window = Adopt(data, nullptr, rect);
  Focus::Start(*data);
  return window;
}

/// Lays itself out at once, which Qt's scroll area does only while it is visible.
struct ScrollData : Data {
  static constexpr int kLineStep = 20;

  struct Widget : QWidget {
    using QWidget::QWidget;
    void wheelEvent(QWheelEvent* event) override {
      // The wheel moves the view sideways when that part of the turn is the larger, or when there
      // is no vertical bar to move.
      const auto& view = static_cast<ScrollData&>(*Of(this));
      const bool sideways = qAbs(event->angleDelta().x()) > qAbs(event->angleDelta().y());
      // Held as a QObject because event is public there but protected in the bar's class. The
      // direct call also spares the event a second trip through the application's notify.
      QObject* const bar = sideways || view.down->isHidden() ? view.across : view.down;
      bar->event(event);
    }
  };

  explicit ScrollData(QWidget* parent) : Data(new Widget(parent)) {
    inner = new QWidget(viewport);
    for (QScrollBar* bar : {across, down}) {
      bar->setSingleStep(kLineStep);
      bar->setContextMenuPolicy(Qt::NoContextMenu);
      // A scroll offset is nothing but the place of the inner widget: at value 30 of the vertical
      // bar it stands at y = -30.
      QObject::connect(bar, &QScrollBar::valueChanged, [this] { inner->move(-across->value(), -down->value()); });
    }
  }

  void Layout() override {
    const int thickness = down->sizeHint().width(), width = widget->width(), height = widget->height();
    // Each bar takes room from the other, so the vertical one is decided twice. In 200 x 100 with
    // bars 16 thick, content of 210 x 90 first needs no vertical bar; the horizontal one leaves 84
    // of the height, and 90 > 84 then asks for both. The second look can only add the vertical
    // bar, and only when the horizontal one is already there, so that one needs no second look.
    bool hasDown = content.height > height;
    const bool hasAcross = content.width > width - (hasDown ? thickness : 0);
    hasDown = content.height > height - (hasAcross ? thickness : 0);
    viewport->resize(std::max(width - (hasDown ? thickness : 0), 0), std::max(height - (hasAcross ? thickness : 0), 0));
    // At least as large as the viewport, so the ranges below never become negative and are 0 when
    // everything fits. In the example they are 210 - 184 = 26 and 90 - 84 = 6.
    inner->resize(ToQt(content).expandedTo(viewport->size()));
    const auto fit = [](QScrollBar* bar, bool needed, const QRect& place, int whole, int inSight) {
      bar->setGeometry(place);
      // A value beyond the new range is pulled back by Qt, and valueChanged then moves the inner
      // widget along.
      bar->setRange(0, whole - inSight);
      bar->setPageStep(inSight);
      bar->setVisible(needed);
    };
    fit(across, hasAcross, {0, viewport->height(), viewport->width(), thickness}, inner->width(), viewport->width());
    fit(down, hasDown, {viewport->width(), 0, thickness, viewport->height()}, inner->height(), viewport->height());
  }

  // What the bars leave free, not the whole widget.
  Size ClientSize() const override { return FromQt(viewport->size()); }

  // The window must lie below the inner widget, as mapTo demands; ScrollIntoView checks that.
  // Layout must have set the page step, which serves as the visible length.
  void Reveal(const Data& window) override {
    const QPoint place = window.widget->mapTo(inner, QPoint());
    const auto reveal = [](QScrollBar* bar, int start, int length) {
      const int inSight = bar->pageStep();
      // Stays put when the window is wholly in sight; otherwise its end goes to the end of the
      // view. With 100 in sight, a window at 150 of length 20 gives 70. For one at 50 the result
      // is -30, which the bar limits to 0.
      if (start < bar->value() || start + length > bar->value() + inSight) bar->setValue(start + length - inSight);
    };
    reveal(across, place.x(), window.widget->width());
    reveal(down, place.y(), window.widget->height());
  }

  QWidget* const viewport = new QWidget(widget);
  QScrollBar* const across = new QScrollBar(Qt::Horizontal, widget);
  QScrollBar* const down = new QScrollBar(Qt::Vertical, widget);
  Size content;
};

// The place of the bar is kept twice: in pixels, and as a share of the room in units of 1/kWhole.
// The share is what survives a resize. It is not computed anew from the rounded pixels, so
// repeated resizing does not make the bar drift.
struct SplitterData : Data {
  static constexpr int kBarWidth = 4, kWhole = 10'000;

  class Bar : public QWidget {
   public:
    explicit Bar(SplitterData& splitter) : QWidget(splitter.widget), splitter_(splitter) {
      setCursor(Qt::SplitHCursor);
      // The outline is a child of the splitter's widget, not of the bar, so that it can travel
      // across the panes.
      outline_->setPalette(QPalette(ToQColor(Colors::kGreyText)));
      outline_->setAutoFillBackground(true);
      outline_->hide();
    }

   private:
    void paintEvent(QPaintEvent*) override { PainterSurface(this).Fill({0, 0, 1, height()}, Colors::kLine); }
    void mousePressEvent(QMouseEvent* event) override {
      if (event->button() != Qt::LeftButton) return;
      // Where inside the bar it was gripped; without this the outline would jump to the pointer
      // with its left edge.
      grip_ = event->pos().x();
      outline_->setGeometry(geometry());
      outline_->raise();
      outline_->show();
    }
    void mouseMoveEvent(QMouseEvent* event) override {
      // The bar itself stays where it is during the drag, so x() is the start: at 100, gripped at
      // 3, a pointer at 53 within the bar gives 150.
      outline_->move(std::clamp(x() + event->pos().x() - grip_, 0, splitter_.Room()), 0);
    }
    void mouseReleaseEvent(QMouseEvent*) override {
      // A hidden outline means that no drag is under way, as after a press of another button.
      if (outline_->isHidden()) return;
      outline_->hide();
      splitter_.SetPosition(outline_->x());
    }

    SplitterData& splitter_;
    QWidget* const outline_ = new QWidget(parentWidget());
    int grip_ = 0;
  };

  explicit SplitterData(QWidget* parent) : Data(new QWidget(parent)) {}

  // The positions that the bar's left edge can take, from 0 up to this; 0 also when the widget is
  // narrower than the bar.
  int Room() const { return std::max(widget->width() - kBarWidth, 0); }

  // A negative value means the middle. Any other drops the share, which PlacePanes then derives
  // from the new position.
  void SetPosition(int wanted) {
    position = wanted < 0 ? Room() / 2 : wanted;
    share = wanted < 0 ? std::optional(kWhole / 2) : std::nullopt;
    PlacePanes();
  }

  void Layout() override {
    // Half of kWhole is added to round. A share of 2500 gives 100 in a room of 400 and 200 in a
    // room of 800.
    if (share) position = (*share * Room() + kWhole / 2) / kWhole;
    PlacePanes();
  }

  void PlacePanes() {
    // Before the widget has a width there is nothing to take a share of, so the wanted position
    // waits unchanged until a Layout with room. Then 100 of 400 becomes (1000000 + 200) / 400 =
    // 2500.
    if (!share && Room() > 0) {
      position = std::min(position, Room());
      share = (position * kWhole + Room() / 2) / Room();
    }
    // When the right pane is alone it covers the whole width, bar included. The position stays as
    // it is, so the left pane comes back at its old width.
    const int height = widget->height(), rightStart = alone ? 0 : position + kBarWidth;
    bar->setGeometry(position, 0, kBarWidth, height);
    bar->setVisible(!alone);
    left.SetRect({0, 0, position, height});
    right.SetRect({rightStart, 0, widget->width() - rightStart, height});
  }

  Bar* const bar = new Bar(*this);
  Window left, right;
  int position = 0;
  std::optional<int> share = kWhole / 2;  ///< not known while a position waits for a width
  bool alone = false;
};

// The member pointer picks the side. The new pane gets its rectangle at once.
void SetPane(const Window& splitter, Window SplitterData::*side, const Window& pane) {
  if (auto* data = As<SplitterData>(splitter)) {
    data->*side = pane;
    data->PlacePanes();
  }
}

struct TabData : Data {
  using Side = TabStrip::Side;
  static constexpr int kHeight = 24, kPadding = 12;

  struct Bar : QTabBar {
    explicit Bar(TabData& strip) : QTabBar(strip.widget), strip(strip) {
      setExpanding(false);
      setDrawBase(false);
    }
    // Text 40 wide makes a tab of 64 x 24, or 24 x 64 when the strip stands upright. Changes of
    // text, font or side count only once Qt asks again.
    QSize tabSizeHint(int index) const override {
      const QSize size(TextExtent(strip.TextAt(index), strip.font).width + 2 * kPadding, kHeight);
      return strip.IsUpright() ? size.transposed() : size;
    }
    // The same as the wanted size, so Qt does not shrink tabs to make them fit.
    QSize minimumTabSizeHint(int index) const override { return tabSizeHint(index); }
    void wheelEvent(QWheelEvent* event) override { event->ignore(); }  // the wheel is for the view around
    void paintEvent(QPaintEvent*) override {
      PainterSurface surface(this);
      for (int index = 0; index < count(); ++index) {
        const Rect tab = FromQt(tabRect(index));
        const bool current = index == currentIndex();
        if (current) {
          surface.Fill(tab, strip.background.value_or(Colors::kFace));
          // One pixel thicker than the tab, so that the line towards the page falls outside the
          // bar and is cut off: the current tab stays open to its page.
          surface.Outline(strip.EdgeOf(tab, kHeight + 1), Colors::kLine);
          surface.Fill(strip.EdgeOf(tab, 2), isEnabled() ? Colors::kAccent : Colors::kLine);
        }
        Font font = strip.font;
        // The underline shows the focus only when the user has moved it by keyboard.
        font.underlined = current && hasFocus() && window()->testAttribute(Qt::WA_KeyboardFocusChange);
        surface.Write(TurnTo(tab, surface.painter), strip.TextAt(index),
                      !isEnabled() ? Colors::kGreyText
                      : current    ? Colors::kAccent
                                   : Colors::kText,
                      font, Align::Center);
        // TurnTo adds to the painter's transform; left in place, it would shift and turn the next
        // tab as well.
        surface.painter.resetTransform();
      }
    }
    /// Turns the painter to write along the tab, and answers the tab as the painter sees it then.
    Rect TurnTo(const Rect& tab, QPainter& painter) const {
      if (!strip.IsUpright()) return tab;
      const bool upwards = strip.side == Side::Left;
      // On the left the origin goes to the lower left corner and the text runs up; on the right it
      // goes to the upper right corner and the text runs down. Width and height change places in
      // the answer.
      painter.translate(upwards ? QPoint(tab.x, tab.Bottom()) : QPoint(tab.Right(), tab.y));
      painter.rotate(upwards ? -90 : 90);
      return {0, 0, tab.height, tab.width};
    }
    TabData& strip;
  };

  explicit TabData(QWidget* parent) : Data(new PlainWidget(parent)) {
    keys = bar;
    TakeKeys();
    // Reports the choices of the user. AddTab and Select block the bar's signals, so the program's
    // own changes do not come back here.
    QObject::connect(bar, &QTabBar::currentChanged, [this](int index) { selected(index); });
  }

  // Gives empty text outside the list, since Qt may ask for sizes with an index of its own.
  Text TextAt(int index) const { return index >= 0 && index < std::ssize(texts) ? texts[index] : Text(); }
  bool FocusesOnPress(const QWidget& part) const override { return &part == bar; }
  void Layout() override { bar->setGeometry(ToQt(EdgeOf(Bounds(), kHeight))); }

  bool IsUpright() const { return side == Side::Left || side == Side::Right; }
  /// A band along that edge of the rectangle where the tabs stand.
  Rect EdgeOf(const Rect& rect, int thickness) const {
    // Of a rectangle 100 wide at x = 0, a thickness of 24 gives x = 0 on the left and x = 76 on
    // the right.
    if (IsUpright()) return {side == Side::Left ? rect.x : rect.Right() - thickness, rect.y, thickness, rect.height};
    return {rect.x, side == Side::Top ? rect.y : rect.Bottom() - thickness, rect.width, thickness};
  }

  void Paint(PainterSurface& surface) override {
    // The frame starts one pixel inside the band of the tabs. Its line thus runs beneath the bar,
    // which is painted later, and the current tab's fill interrupts it.
    const QRegion beside = QRegion(widget->rect()) - ToQt(EdgeOf(Bounds(), kHeight - 1));
    surface.Outline(FromQt(beside.boundingRect()), Colors::kLine);
  }

  void Describe(std::vector<Thing>& things) override {
    for (int index = 0; index < bar->count(); ++index) {
      Thing& tab = things.emplace_back(AsThing(u"tab"));
      tab.name = u"-";
      tab.text = texts[index];
      tab.part = index;
      tab.selected = index == bar->currentIndex();
      // The strip as a whole has the focus; it is credited to the selected tab alone.
      tab.focus = tab.focus && tab.selected;
    }
  }

  Side side = Side::Top;
  // Parallel to the bar's tabs, index by index. Declared before the bar, which reads it for its
  // sizes, so that it exists when the bar is built.
  std::vector<Text> texts;
  Bar* const bar = new Bar(*this);
  Slot<void(int)> selected{this};
};

}  // namespace

Panel Panel::Create(const Window& parent, const Rect& rect) { return Panel(Make<PanelData>(parent, rect)); }

Panel Panel::CreateTopLevel(const Text& title, Size size) {
  const auto data = std::make_shared<TopLevelData>();
  data->SetText(title);
  const Panel panel(AdoptRoot(data, {0, 0, size.width, size.height}));
  data->widget->activateWindow();
  return panel;
}

Window PanelIn(QWidget* host) {
  const auto data = std::make_shared<PanelData>(host);
  // Only later changes of size reach the watcher, so the panel starts with the host's present
  // rectangle.
  host->installEventFilter(new HostWatcher(data->widget));
  return AdoptRoot(data, FromQt(host->rect()));
}

ScrollView ScrollView::Create(const Window& parent, const Rect& rect) {
  return ScrollView(Make<ScrollData>(parent, rect));
}

void ScrollView::SetScrollSize(Size size) const {
  if (auto* data = As<ScrollData>(*this)) {
    // Back to the top left corner first; a new size does not keep the old offset.
    SetScrollOffset({});
    data->content = size;
    data->Layout();
  }
}

Size ScrollView::ScrollSize() const { return ValueOf(*this, &ScrollData::content); }

void ScrollView::SetScrollOffset(Point offset) const {
  if (auto* data = As<ScrollData>(*this)) {
    // The bars limit the offset to their ranges, so one beyond the end stops at the end.
    data->across->setValue(offset.x);
    data->down->setValue(offset.y);
  }
}

Point ScrollView::ScrollOffset() const {
  const auto* data = As<ScrollData>(*this);
  return data ? Point{data->across->value(), data->down->value()} : Point{};
}

void ScrollView::ScrollIntoView(const Window& inner) const {
  // The parent is asked about, not the window itself: Reveal can only measure what lies inside the
  // scrolled content.
  if (As<ScrollData>(*this) && Contains(inner.Parent())) Get()->Reveal(*inner.Get());
}

Splitter Splitter::Create(const Window& parent) { return Splitter(Make<SplitterData>(parent, {})); }

void Splitter::SetLeftPane(const Window& pane) const {
  // ShowRightPaneAlone hides only the pane that is there at the time, so one that comes later must
  // be hidden here.
  if (IsRightPaneAlone()) pane.Show(false);
  SetPane(*this, &SplitterData::left, pane);
}

void Splitter::SetRightPane(const Window& pane) const { SetPane(*this, &SplitterData::right, pane); }

Window Splitter::RightPane() const { return ValueOf(*this, &SplitterData::right); }

void Splitter::SetPosition(int position) const {
  if (auto* data = As<SplitterData>(*this)) data->SetPosition(position);
}

int Splitter::Position() const { return ValueOf(*this, &SplitterData::position); }

void Splitter::ShowRightPaneAlone(bool alone) const {
  if (auto* data = As<SplitterData>(*this)) {
    data->alone = alone;
    data->left.Show(!alone);
    data->PlacePanes();
  }
}

bool Splitter::IsRightPaneAlone() const { return ValueOf(*this, &SplitterData::alone); }

TabStrip TabStrip::Create(const Window& parent, const Rect& rect) { return TabStrip(Make<TabData>(parent, rect)); }

void TabStrip::SetSide(Side side) const {
  // Indexed by the value of Side, so the order here must follow the order of that enumeration.
  constexpr QTabBar::Shape kShapes[] = {QTabBar::RoundedNorth, QTabBar::RoundedSouth, QTabBar::RoundedWest,
                                        QTabBar::RoundedEast};
  if (auto* data = As<TabData>(*this)) {
    // Set before the shape, because Qt then asks for the tab sizes again and these depend on the
    // side.
    SetPainted(*this, &TabData::side, side);
    data->bar->setShape(kShapes[static_cast<int>(side)]);
    data->Layout();
  }
}

void TabStrip::AddTab(const Text& text) const {
  if (auto* data = As<TabData>(*this)) {
    // Qt makes the first tab current by itself, which would otherwise be reported as a selection.
    const QSignalBlocker silence(data->bar);
    // The text must be in the list before addTab, during which the bar may already ask for the
    // size of the new tab.
    data->texts.push_back(text);
    data->bar->addTab(WithoutMnemonic(text));
  }
}

void TabStrip::SetTabText(int index, const Text& text) const {
  auto* data = As<TabData>(*this);
  // Count is 0 without a TabData, so every index returns here before data is used. The exchange
  // stores the new text and compares the old one, and an equal text ends here too.
  if (index < 0 || index >= Count() || std::exchange(data->texts[index], text) == text) return;
  data->bar->setTabText(index, WithoutMnemonic(text));
}

int TabStrip::Count() const {
  const auto* data = As<TabData>(*this);
  return data ? data->bar->count() : 0;
}

void TabStrip::Select(int index) const {
  if (auto* data = As<TabData>(*this)) {
    const QSignalBlocker silence(data->bar);
    data->bar->setCurrentIndex(index);
  }
}

int TabStrip::Selection() const {
  const auto* data = As<TabData>(*this);
  // An empty strip gives -1, Qt's value for no current tab; 0 comes only when this is no tab
  // strip.
  return data ? data->bar->currentIndex() : 0;
}

int TabStrip::TabHeight() const { return As<TabData>(*this) ? TabData::kHeight : 0; }

void TabStrip::OnSelected(std::function<void(int)> callback) const {
  Connect(*this, &TabData::selected, std::move(callback));
}

Target TabTarget(const Window& tabStrip, int index) {
  const auto* data = As<TabData>(tabStrip);
  // An index without a tab gives an empty target; otherwise it is the middle of the tab in the
  // bar's own coordinates.
  if (!data || index < 0 || index >= data->bar->count()) return {};
  return {data->bar, data->bar->tabRect(index).center()};
}

void ShowPopupMenu(const Window& owner, const std::vector<MenuEntry>& entries, std::function<void(int)> chosen) {
  Data* const data = owner.Get();
  // An empty list opens nothing and leaves a menu that is already open alone.
  if (!data || entries.empty()) return;
  // A window has room for one menu and one callback, so the old menu is closed before its callback
  // is replaced.
  if (data->menu) data->menu->close();
  data->menuChosen = std::move(chosen);
  auto* const menu = new QMenu(data->widget);
  menu->setAttribute(Qt::WA_DeleteOnClose);
  for (const MenuEntry& entry : entries) {
    menu->addAction(WithoutMnemonic(entry.text), menu, [data, command = entry.command] { data->menuChosen(command); });
  }
  data->menu = menu;
  // Returns at once, without waiting for a choice; that is why the callback is kept in data.
  menu->popup(QCursor::pos());
}

}  // namespace Gui
