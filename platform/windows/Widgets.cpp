/*
 * Backs labels, pictures, lines, group boxes, progress bars and canvases with data objects that
 * paint themselves, and buttons with Qt's own button widgets. Painting enters at Paint, which has
 * the derived type draw its content and then adds the focus outline. Clicks from Qt's button
 * signal or from the keyboard go through Click, and a button changes its check mark in Clicked,
 * before the owner's callback runs. The public methods find the data object by its type and read
 * or change its fields. Describe reports the same state for a description of the screen.
 */
#include "platform/windows/Widgets.h"

#include <QCheckBox>
#include <QKeyEvent>
#include <QPushButton>
#include <QRadioButton>
#include <QToolButton>

#include "platform/windows/detail/PainterSurface.h"
#include "platform/windows/detail/WindowData.h"

// The windows that show something or are clicked; those that hold a value are in Fields.cpp.

namespace Gui {

namespace {

using Data = Window::Data;

/// A painted window that can be made a link.
struct PaintedData : Data {
  struct Widget : PlainWidget {
    using PlainWidget::PlainWidget;
    void keyPressEvent(QKeyEvent* event) override {
      // Other keys, and the repeats of a held Space, are ignored and so passed on to the parent
      // widget.
      if (event->key() != Qt::Key_Space || event->isAutoRepeat()) return event->ignore();
      Of(this)->Entered();
    }
  };
  explicit PaintedData(QWidget* parent) : Data(new Widget(parent)) {}

  void Entered() override {
    if (clicked) Click();
  }
  void Paint(PainterSurface& surface) final {
    PaintContent(surface);
    // Drawn last, so that the content does not cover it. The test of alive comes first because a
    // canvas runs its owner's callback while painting, and that may close the window.
    if (alive && isTabStop && widget->hasFocus()) surface.Outline(Bounds(), Colors::kAccent, 2);
  }
  virtual void PaintContent(PainterSurface& surface) = 0;

  // Grey wins over a colour of the window's own while it is disabled; the usual colour applies
  // when none is set.
  Color TextColor(Color usual) const { return widget->isEnabled() ? textColor.value_or(usual) : Colors::kGreyText; }
};

struct LabelData : PaintedData {
  LabelData(QWidget* parent, const Text& caption) : PaintedData(parent) { text = caption; }

  // Shared by measuring and drawing; if the two used different flags, Fits and TopMargin would
  // judge another layout than the one painted.
  int Flags() const {
    return ToQt(align) | (centered ? Qt::AlignVCenter : Qt::AlignTop) | Qt::TextExpandTabs |
           (ellipsis ? Qt::TextSingleLine : Qt::TextWordWrap);
  }

  // Text without control characters that fits on one line needs no layout. Otherwise Qt lays it
  // out in the widget's rectangle: at a width of 100, a text 130 wide wraps and grows in height,
  // while with an ellipsis it stays one line and 130 wide.
  QSizeF Taken() const {
    const Size line = TextExtent(text, font);
    const bool isPlain = std::ranges::none_of(text, [](char16_t character) { return character < u' '; });
    if (isPlain && line.width <= widget->width()) return ToQt(line);
    return QFontMetricsF(ToQt(font)).boundingRect(widget->rect(), Flags(), ToQt(text)).size();
  }

  // Centres the text within the first levelWith pixels but keeps it inside the widget. With
  // levelWith 24 and text 14 high the margin is 5; in a widget 16 high it is held to 2. Text
  // higher than levelWith gets 0.
  int TopMargin() const {
    if (levelWith == 0 || centered) return 0;
    const int taken = qRound(Taken().height());
    return std::max(std::min((levelWith - taken) / 2, widget->height() - taken), 0);
  }

  bool Fits() const {
    // Text sizes can be fractions while the widget's are whole, hence the half pixel of tolerance:
    // a width of 100.4 fits into 100, one of 100.6 does not.
    const QSizeF room = widget->size(), taken = Taken();
    // The topmost row of pixels of a line is blank.
    return text.empty() || (taken.width() <= room.width() + 0.5 && taken.height() <= room.height() + 1);
  }

  void PaintContent(PainterSurface& surface) override {
    if (text.empty()) return;
    const QFont face = ToQt(font);
    QString shownText = ToQt(text);
    // Shortened just when it does not fit, and with the same font that paints it.
    if (ellipsis && !Fits()) shownText = QFontMetrics(face).elidedText(shownText, Qt::ElideRight, widget->width());
    surface.painter.setFont(face);
    // A label with a callback shows the accent colour, unless it is disabled or has a colour of
    // its own.
    surface.painter.setPen(ToQColor(TextColor(clicked ? Colors::kAccent : Colors::kText)));
    surface.painter.drawText(widget->rect().adjusted(0, TopMargin(), 0, 0), Flags(), shownText);
  }

  void Describe(std::vector<Thing>& things) override {
    if (!text.empty()) things.emplace_back(AsThing(u"label")).cut = !Fits();
  }

  Align align = Align::Left;
  bool centered = false, ellipsis = false;
  // Zero switches the levelling off, as does centered.
  int levelWith = 0;
};

struct PictureData : PaintedData {
  using PaintedData::PaintedData;

  void PaintContent(PainterSurface& surface) override {
    const QSize room = widget->size();
    QSize size = ToQt(image.GetSize());
    // True when either side exceeds the room. An image of 200 by 100 in a room of 100 by 100
    // shrinks to 100 by 50 and is painted 25 from the top; a smaller one is centred at its own
    // size.
    if (size.boundedTo(room) != size) size.scale(room, Qt::KeepAspectRatio);
    const QSize margin = room - size;
    surface.Draw({margin.width() / 2, margin.height() / 2, size.width(), size.height()}, image);
  }

  void Describe(std::vector<Thing>& things) override {
    if (!image) return;
    Thing& thing = things.emplace_back(AsThing(image.Number() != 0 ? u"icon" : u"picture"));
    if (image.Number() != 0) thing.icon = image.Number();
  }

  Image image;
};

struct LineData : PaintedData {
  using PaintedData::PaintedData;

  void PaintContent(PainterSurface& surface) override {
    const auto [width, height] = Bounds().Extent();
    // The longer side gives the direction, and a square counts as horizontal. At 200 by 5 the line
    // lies in row 2, the middle one.
    surface.Fill(width >= height ? Rect{0, (height - 1) / 2, width, 1} : Rect{(width - 1) / 2, 0, 1, height},
                 Colors::kLine);
  }
};

struct GroupBoxData : PaintedData {
  static constexpr int kIndent = 9, kGap = 3;

  GroupBoxData(QWidget* parent, const Text& caption) : PaintedData(parent) {
    text = caption;
    // The box covers the windows inside its frame, so it lets the mouse through and goes beneath
    // its siblings.
    widget->setAttribute(Qt::WA_TransparentForMouseEvents);
    widget->lower();
  }

  Rect Caption() const {
    // The caption is cut at the right edge: a box 100 wide leaves it 91. Describe compares this
    // width with the full one.
    const Size extent = TextExtent(text, font);
    return {kIndent, 0, std::min(extent.width, widget->width() - kIndent), extent.height};
  }

  void PaintContent(PainterSurface& surface) override {
    const Rect caption = Caption();
    surface.Write(caption, text, TextColor(Colors::kAccent), font);
    // The caption is written before the clipping starts, since the clip leaves out its rectangle
    // and kGap on either side. The outline drawn next thus has a gap there.
    if (!text.empty())
      surface.painter.setClipRegion(QRegion(widget->rect()) - ToQt(caption).adjusted(-kGap, 0, kGap, 0));
    // The top edge runs through the middle of the caption: 8 for one 16 high.
    const int top = caption.height / 2;
    surface.Outline({0, top, widget->width(), widget->height() - top}, Colors::kLine, 3);
  }

  void Describe(std::vector<Thing>& things) override {
    if (!text.empty()) things.emplace_back(AsThing(u"label")).cut = Caption().width < TextExtent(text, font).width;
  }
};

/// The check mark changes only when the click counts, which shows after the commit that it brings.
template <typename Base>
struct ButtonWidget : Base {
  using Base::Base;
  // Qt calls this on a click before it emits the signal; left empty, it leaves the mark to
  // Clicked.
  void nextCheckState() override {}
  // The whole rectangle counts, where Qt's check boxes and radio buttons would take just the mark
  // and its label.
  bool hitButton(const QPoint& place) const override { return this->rect().contains(place); }
};

struct ButtonData : Data {
  using enum Button::Kind;

  // Static, because it runs for the base class's argument, before the members exist.
  static QAbstractButton* NewWidget(QWidget* parent, Button::Kind kind) {
    if (kind == Push) return new ButtonWidget<QPushButton>(parent);
    if (kind == CheckBox) return new ButtonWidget<QCheckBox>(parent);
    if (kind == Radio) return new ButtonWidget<QRadioButton>(parent);
    auto* const tool = new ButtonWidget<QToolButton>(parent);
    tool->setAutoRaise(true);
    return tool;
  }

  ButtonData(QWidget* parent, const Text& caption, Button::Kind kind) : Data(NewWidget(parent, kind)), kind(kind) {
    // Qt would otherwise uncheck the other radio buttons of the same parent by itself.
    button->setAutoExclusive(false);
    button->setCheckable(kind != Push && kind != Tool);
    SetTabStop(!IsTool());
    ButtonData::SetText(caption);
    QObject::connect(button, &QAbstractButton::clicked, [this] { Click(); });
  }

  bool IsTool() const { return kind == Tool || kind == ToolToggle; }
  // The stored text keeps the caption as given; the Qt button gets the result of WithoutMnemonic.
  void SetText(const Text& caption) override { button->setText(WithoutMnemonic(text = caption)); }
  /// A disabled button may be waiting for just the commit that the click brings.
  bool WantsClicks() const override { return !widget->isEnabled(); }

  void Clicked() override {
    // A radio button stays checked when clicked again, while a check box or toggle changes over.
    // On the kinds that are not checkable the call has no effect. It precedes the callback, which
    // can therefore read the new state.
    button->setChecked(kind == Radio || !button->isChecked());
    clicked();
  }

  void Entered() override {
    if (kind == Push) Click();
  }

  void Describe(std::vector<Thing>& things) override {
    constexpr int kEdges = 4, kCheckMark = 19;
    Thing& thing = things.emplace_back(AsThing(u"button"));
    thing.clickable = true;
    thing.selected = button->isChecked();
    if (image.Number() != 0) thing.icon = image.Number();
    // A push button needs its text, the edges and the image: 80 + 4 + 16 = 100, so it is cut at a
    // width of 99. The others count the mark instead, and tools are not reported as cut.
    const int beside = kind == Push ? kEdges + image.GetSize().width : kCheckMark;
    thing.cut = !IsTool() && !text.empty() && TextExtent(text, font).width + beside > widget->width();
  }

  QAbstractButton* const button = static_cast<QAbstractButton*>(widget);
  const Button::Kind kind;
  Image image;
};

struct ProgressData : PaintedData {
  ProgressData(QWidget* parent, bool vertical) : PaintedData(parent), vertical(vertical) {}

  void PaintContent(PainterSurface& surface) override {
    surface.Fill(Bounds(), Colors::kWindow, 2);
    surface.Outline(Bounds(), Colors::kLine, 2);
    const auto [lower, upper] = range;
    // An empty or reversed range shows no bar, and the division below never meets zero.
    if (upper <= lower) return;
    Rect bar = FromQt(widget->rect().adjusted(2, 2, -2, -2));
    int& length = vertical ? bar.height : bar.width;
    const int whole = length;
    // Computed in double because the difference of two ints may overflow. With range 0 to 200,
    // position 50 and 96 pixels inside the frame, the bar is 24 long.
    length = static_cast<int>(whole * (static_cast<double>(position) - lower) / (static_cast<double>(upper) - lower));
    // A vertical bar grows from the bottom, so it starts lower by the part left empty: 96 - 24 =
    // 72.
    if (vertical) bar.y += whole - length;
    surface.Fill(bar, Colors::kAccent, 1);
  }

  void Describe(std::vector<Thing>& things) override {
    things.emplace_back(AsThing(u"display")).text = FromQt(QString::number(position));
  }

  const bool vertical;
  std::pair<int, int> range{0, 100};
  int position = 0;
};

struct CanvasData : PaintedData {
  CanvasData(QWidget* parent, Canvas::Kind kind) : PaintedData(parent), kind(kind) {}

  void PaintContent(PainterSurface& surface) override { paint(surface); }

  void Describe(std::vector<Thing>& things) override {
    // Indexed by the value of the kind, so the order must follow Canvas::Kind. Decoration returns
    // before the lookup and needs no name.
    constexpr const char16_t* kKinds[] = {nullptr, u"label", u"display", u"led", u"gauge", u"pane"};
    if (kind == Canvas::Kind::Decoration) return;
    Thing& thing = things.emplace_back(AsThing(kKinds[static_cast<int>(kind)]));
    thing.lit = lit;
    thing.cut = cut;
    if (icon.Number() != 0) thing.icon = icon.Number();
  }

  const Canvas::Kind kind;
  Image icon;
  // Both come from the owner, because the content is painted by its callback and cannot be
  // measured here.
  bool lit = false, cut = false;
  Slot<void(Surface&)> paint{this};
};

template <typename Kind>
void ConnectClick(const Window& window, Callback callback) {
  if (auto* data = As<Kind>(window)) data->clicked = std::move(callback);
}

}  // namespace

Label Label::Create(const Window& parent, const Rect& rect, const Text& text) {
  return Label(Make<LabelData>(parent, rect, text));
}

void Label::SetAlignment(Align align) const { SetPainted(*this, &LabelData::align, align); }

void Label::CenterVertically() const { SetPainted(*this, &LabelData::centered, true); }

void Label::LevelWith(int height) const { SetPainted(*this, &LabelData::levelWith, height); }

void Label::SetEllipsis() const { SetPainted(*this, &LabelData::ellipsis, true); }

bool Label::Fits() const {
  const auto* data = As<LabelData>(*this);
  return data && data->Fits();
}

// Depends on the present width, as a narrower label may wrap into more lines.
int Label::TextHeight() const {
  const auto* data = As<LabelData>(*this);
  return data ? qRound(data->Taken().height()) : 0;
}

void Label::OnClicked(Callback callback) const {
  if (!As<LabelData>(*this)) return;
  // Must come before the callback is moved away, which may leave it empty.
  SetHandCursor(callback != nullptr);
  Repaint();
  ConnectClick<LabelData>(*this, std::move(callback));
}

Picture Picture::Create(const Window& parent, const Rect& rect, const Image& image) {
  const Picture picture(Make<PictureData>(parent, rect));
  picture.SetImage(image);
  return picture;
}

void Picture::SetImage(const Image& image) const {
  SetPainted(*this, &PictureData::image, image);
  // A picture takes the size of its image, so with one the rectangle given to Create settles just
  // the place.
  if (GetImage()) Resize(image.GetSize());
}

Image Picture::GetImage() const { return ValueOf(*this, &PictureData::image); }

void Picture::OnClicked(Callback callback) const { ConnectClick<PictureData>(*this, std::move(callback)); }

Line Line::Create(const Window& parent, const Rect& rect) { return Line(Make<LineData>(parent, rect)); }

GroupBox GroupBox::Create(const Window& parent, const Rect& rect, const Text& text) {
  return GroupBox(Make<GroupBoxData>(parent, rect, text));
}

Button Button::Create(const Window& parent, const Rect& rect, const Text& text, Kind kind) {
  return Button(Make<ButtonData>(parent, rect, text, kind));
}

void Button::SetImage(const Image& image) const {
  auto* data = As<ButtonData>(*this);
  // The exchange stores the new image and returns the old one; when they are equal, nothing is
  // rendered again.
  if (!data || std::exchange(data->image, image) == image) return;
  data->button->setIconSize(ToQt(image.GetSize()));
  data->button->setIcon(QPixmap::fromImage(Render(image, image.GetSize(), data->widget->devicePixelRatioF())));
}

void Button::SetChecked(bool checked) const {
  // Does not run the owner's callback, as Qt emits clicked for clicks and not for setChecked.
  if (auto* data = As<ButtonData>(*this)) data->button->setChecked(checked);
}

bool Button::IsChecked() const {
  const auto* data = As<ButtonData>(*this);
  return data && data->button->isChecked();
}

void Button::OnClicked(Callback callback) const { ConnectClick<ButtonData>(*this, std::move(callback)); }

ProgressBar ProgressBar::Create(const Window& parent, const Rect& rect, bool vertical) {
  return ProgressBar(Make<ProgressData>(parent, rect, vertical));
}

void ProgressBar::SetRange(int lower, int upper) const {
  SetPainted(*this, &ProgressData::range, {lower, upper});
  // Sets the position again to bring it into the new range: 80 becomes 50 when 0 to 100 shrinks to
  // 0 to 50.
  SetPosition(Position());
}

std::pair<int, int> ProgressBar::Range() const { return ValueOf(*this, &ProgressData::range); }

void ProgressBar::SetPosition(int position) const {
  const auto [lower, upper] = Range();
  // In a reversed range the lower bound wins: 10 to 5 gives 10. std::clamp would be undefined
  // there.
  SetPainted(*this, &ProgressData::position, std::max(lower, std::min(position, upper)));
}

int ProgressBar::Position() const { return ValueOf(*this, &ProgressData::position); }

Canvas Canvas::Create(const Window& parent, const Rect& rect, Kind kind) {
  return Canvas(Make<CanvasData>(parent, rect, kind));
}

void Canvas::SetIcon(const Image& icon) const { SetPainted(*this, &CanvasData::icon, icon); }

Image Canvas::GetIcon() const { return ValueOf(*this, &CanvasData::icon); }

void Canvas::SetLit(bool lit) const { SetPainted(*this, &CanvasData::lit, lit); }

bool Canvas::IsLit() const { return ValueOf(*this, &CanvasData::lit); }

void Canvas::SetCut(bool cut) const { SetPainted(*this, &CanvasData::cut, cut); }

void Canvas::OnPaint(std::function<void(Surface&)> callback) const {
  Repaint();
  Connect(*this, &CanvasData::paint, std::move(callback));
}

// With a callback set, Space works too when the canvas has the focus, by way of Entered.
void Canvas::OnClicked(Callback callback) const { ConnectClick<CanvasData>(*this, std::move(callback)); }

}  // namespace Gui
