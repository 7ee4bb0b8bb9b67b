/*
 * Puts the entry fields of the library on Qt widgets: a line of text, a list to choose from, a
 * four-part address and a date. The public methods look up the field's data with As or a helper,
 * and do nothing or return a default when the window is of another kind. That data holds the
 * settings, the callbacks and a pointer to the Qt widget. Input goes the other way: nested widget
 * classes filter or redirect the events, Qt's signals then update the data, and a Slot calls the
 * program last. Values set by the program do not come back through these callbacks.
 */
#include <QAbstractItemView>
#include <QApplication>
#include <QCalendarWidget>
#include <QClipboard>
#include <QComboBox>
#include <QDateEdit>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMenu>
#include <QMimeData>
#include <QRegularExpressionValidator>
#include <QScopedValueRollback>
#include <QStyleOptionComboBox>
#include <limits>

#include "platform/windows/Widgets.h"
#include "platform/windows/detail/Focus.h"
#include "platform/windows/detail/PainterSurface.h"

// The windows in which the user enters a value.

namespace Gui {

namespace {

using Data = Window::Data;

constexpr Color kReadOnly = Rgb(236, 238, 241);

/// Fields that look alike share one.
const QPalette& FieldPalette(bool readOnly, Color behind, Color text) {
  // Entries are never removed, and a std::map does not move its nodes, so the returned references
  // stay valid while others are added. No lock guards it: callers must stay on one thread.
  static std::map<std::tuple<bool, Color, Color>, QPalette> known;
  const auto [entry, isNew] = known.try_emplace({readOnly, behind, text});
  QPalette& palette = entry->second;
  if (!isNew) return palette;
  // The Disabled group is left as the default palette has it, so a disabled field ignores both
  // colors. On the button, darker(112) divides the brightness by 1.12, about 241 to 215 for the
  // read-only grey, while 100 changes nothing.
  for (const auto group : {QPalette::Active, QPalette::Inactive}) {
    palette.setColor(group, QPalette::Base, ToQColor(behind));
    // The style lightens the face of a list, so that the grey of an edit would hardly show.
    palette.setColor(group, QPalette::Button, ToQColor(behind).darker(readOnly ? 112 : 100));
    for (const auto role : {QPalette::Text, QPalette::ButtonText}) palette.setColor(group, role, ToQColor(text));
  }
  return palette;
}

struct FieldData : Data {
  using Data::Data;

  // The read-only grey wins over a background that the program has set; its text color still
  // counts. Whoever changes readOnly must call UpdateColors() for this to show.
  const QPalette& Palette() const {
    const Color behind = readOnly ? kReadOnly : background.value_or(Colors::kWindow);
    return FieldPalette(readOnly, behind, textColor.value_or(Colors::kText));
  }
  void UpdateColors() override { widget->setPalette(Palette()); }

  void Describe(std::vector<Thing>& things) override { things.push_back(AsThing(u"edit")); }

  /// The text has the field's width but for a margin.
  Thing& DescribeAs(const Text& kind, const Text& shownText, int margin, std::vector<Thing>& things) {
    // The reference points into the vector, so it holds only until another thing is added. With a
    // width of 100 and a margin of 24, a text wider than 76 counts as cut; an empty one does not.
    Thing& thing = things.emplace_back(AsThing(kind));
    thing.text = shownText;
    thing.readOnly = readOnly;
    thing.cut = !shownText.empty() && TextExtent(shownText, font).width > widget->width() - margin;
    return thing;
  }

  bool readOnly = false;
  // Raised by edits, addresses and dates. A list reports through ComboData::chosen instead.
  Slot<void()> changed{this};
};

// Typed characters are put to accepts one by one, pasted text goes through pastes as a whole, and
// both end in Insert(), which applies capitals and limit. A new way of input has to join one of
// these paths, or it would get round the program's rules.
struct EditData : FieldData {
  /// Leads every way in which text comes in to Type or Paste.
  struct Widget : QLineEdit {
    using QLineEdit::QLineEdit;
    EditData& Owner() const { return static_cast<EditData&>(*Of(this)); }

    // Keys without text, such as the arrows, and control characters such as Backspace stay with
    // QLineEdit. Control alone marks a shortcut, but Control with Alt does not, since AltGr
    // arrives that way on Windows and has to type its character.
    void keyPressEvent(QKeyEvent* event) override {
      if (event->matches(QKeySequence::Paste)) return Owner().Paste(QApplication::clipboard()->text());
      const QString typed = event->text();
      const bool isCommand = (event->modifiers() & (Qt::ControlModifier | Qt::AltModifier)) == Qt::ControlModifier;
      if (typed.isEmpty() || isCommand || typed[0].category() == QChar::Other_Control) {
        return QLineEdit::keyPressEvent(event);
      }
      Owner().Type(typed);
    }
    // The commit string is emptied but its replacement range is kept, so QLineEdit still removes
    // that range and shows the composition, yet inserts nothing. The committed text then goes in
    // through Type(), like keys.
    void inputMethodEvent(QInputMethodEvent* event) override {
      const QString typed = event->commitString();
      event->setCommitString({}, event->replacementStart(), event->replacementLength());
      QLineEdit::inputMethodEvent(event);
      Owner().Type(typed);
    }
    // Clearing the selection first makes the text go in at the cursor rather than replace what was
    // selected. Where the platform has no selection clipboard the text is empty, and Paste()
    // returns at once.
    void mouseReleaseEvent(QMouseEvent* event) override {
      if (event->button() != Qt::MiddleButton) return QLineEdit::mouseReleaseEvent(event);
      deselect();
      Owner().Paste(QApplication::clipboard()->text(QClipboard::Selection));
    }
    void dropEvent(QDropEvent* event) override {
      if (isReadOnly()) return event->ignore();
      // A copy, even if a move was offered, so that the source does not remove its text. Placing
      // the cursor below also drops the selection, so that nothing is overwritten.
      event->setDropAction(Qt::CopyAction);
      event->accept();
      Focus::Give(Owner(), FocusLoss::Left, Qt::MouseFocusReason);
      setCursorPosition(cursorPositionAt(event->position().toPoint()));
      Owner().Paste(event->mimeData()->text());
    }
    void contextMenuEvent(QContextMenuEvent* event) override {
      QMenu* const menu = createStandardContextMenu();
      menu->setAttribute(Qt::WA_DeleteOnClose);
      // The texts are compared in Qt's own translation, and only at the start, because a shortcut
      // may follow the name.
      for (QAction* action : menu->actions()) {
        if (!action->text().startsWith(QLineEdit::tr("&Paste"))) continue;  // Qt gives the actions no names
        // Without this, QLineEdit's own paste would still run, and the text would go in twice,
        // once unfiltered.
        disconnect(action, &QAction::triggered, nullptr, nullptr);
        connect(action, &QAction::triggered, this, [this] { Owner().Paste(QApplication::clipboard()->text()); });
      }
      Owner().menu = menu;
      menu->popup(event->globalPos());
    }
  };

  explicit EditData(QWidget* parent) : FieldData(new Widget(parent)) {
    // Lifts QLineEdit's default maximum of 32767 characters. The field's own limit is applied in
    // Insert(), so it holds for the user's input but does not cut what SetText() brings.
    edit->setMaxLength(std::numeric_limits<int>::max());
    TakeKeys();
    // setText() does not raise textEdited, but insert() does, so changed runs for each character
    // that Type() puts in. The flag is set first, so that the callback already finds the field
    // modified.
    QObject::connect(edit, &QLineEdit::textEdited, [this] {
      modified = true;
      changed();
    });
  }

  // Without an accepts callback every character passes. Each is inserted before the next is asked
  // about, so the callback sees the text as it then stands.
  void Type(const QString& typed) {
    for (const QChar character : typed) {
      if (!readOnly && (!accepts || accepts(character.unicode()))) Insert(character);
    }
  }

  void Paste(const QString& offered) {
    if (readOnly || offered.isEmpty()) return;
    // A copied cell or line brings its line break along, which could not be seen in the box.
    const QString text = pastes ? ToQt(pastes(FromQt(offered))) : offered;
    // Keeps the first line only: "12\r\n13" becomes "12\r" at the first cut and "12" at the
    // second.
    Insert(text.section(u'\n', 0, 0).section(u'\r', 0, 0));
  }

  // Selected text will be replaced, so its length counts as free. With a limit of 5, a text of 4
  // and 2 of them selected, 5 - 4 + 2 = 3 characters fit. A text already over the limit gives a
  // negative number, which is raised to 0, so nothing is added.
  void Insert(QString added) {
    if (upperCase) std::ranges::transform(added, added.begin(), [](QChar character) { return character.toUpper(); });
    if (limit > 0) added.truncate(std::max<qsizetype>(limit - edit->text().size() + edit->selectionLength(), 0));
    if (alive && !added.isEmpty()) edit->insert(added);
  }

  // The modified flag is cleared even if the text is the same, but then the cursor and the
  // selection stay where they are. A new text is shown from its beginning.
  void SetText(const Text& newText) override {
    modified = false;
    if (newText == GetText()) return;
    edit->setText(ToQt(newText));
    edit->setCursorPosition(0);
  }
  Text GetText() const override { return FromQt(edit->text()); }

  void Describe(std::vector<Thing>& things) override {
    constexpr int kMargins = 6;
    // A password is described by as many asterisks as it has characters, so its text does not get
    // into the description.
    DescribeAs(u"edit", edit->echoMode() == QLineEdit::Normal ? GetText() : Text(GetText().size(), u'*'), kMargins,
               things);
  }

  QLineEdit* const edit = static_cast<QLineEdit*>(widget);
  bool upperCase = false, modified = false;
  int limit = 0;
  Slot<bool(char16_t)> accepts{this};
  Slot<Text(const Text&)> pastes{this};
};

/// Else scrolling a view would change the values that pass under the mouse.
template <typename Base>
struct WheelOnlyWithFocus : Base {
  using Base::Base;
  // An ignored event goes on to the parent widget, which can then scroll.
  void wheelEvent(QWheelEvent* event) override {
    Data::Of(this)->HasFocus() ? Base::wheelEvent(event) : event->ignore();
  }
};

// The selection kept here is the one that counts, not the current index of the Qt box, which may
// differ for a moment. That lets a read-only list go back after the user has chosen, and lets
// Add() undo Qt's own selecting.
struct ComboData : FieldData {
  static constexpr int kHeight = 21, kRows = 7, kMargins = 24;

  struct Widget : WheelOnlyWithFocus<QComboBox> {
    using WheelOnlyWithFocus::WheelOnlyWithFocus;
    bool event(QEvent* event) override {
      // Set only while the box itself handles a key or the wheel, so an activated signal raised
      // meanwhile ends in chosen(false). A click in the open list comes from outside such an event
      // and gives chosen(true).
      const QScopedValueRollback scope(stepping, event->type() == QEvent::KeyPress || event->type() == QEvent::Wheel);
      return QComboBox::event(event);
    }
    void showPopup() override {
      constexpr int kScrollBar = 24;
      // With a widest entry of 200 the list gets at least 224, even below a box of 80.
      view()->setMinimumWidth(view()->sizeHintForColumn(0) + kScrollBar);  // long entries can be read in the list
      QComboBox::showPopup();
    }
    /// Qt stores the drawn box under the identity of its palette, and never forgets such a key. With the widget's own
    /// copy, memory would grow for every list that is ever shown.
    void initStyleOption(QStyleOptionComboBox* option) const override {
      QComboBox::initStyleOption(option);
      // The widget is built before its FieldData, so there may be no owner yet; the style's option
      // is then left as Qt filled it.
      const auto* owner = dynamic_cast<const FieldData*>(Of(this));
      if (!owner) return;
      // Taking over the shared palette loses the current group, which is put back so that a
      // disabled or inactive box is still drawn as one.
      const QPalette::ColorGroup group = option->palette.currentColorGroup();
      option->palette = owner->Palette();
      option->palette.setCurrentColorGroup(group);
    }
    bool stepping = false;
  };

  explicit ComboData(QWidget* parent) : FieldData(new Widget(parent)) {
    box->setMaxVisibleItems(kRows);
    TakeKeys();
    FieldData::UpdateColors();
    // Qt raises activated for the user's choices, also when the same entry is chosen again, but
    // not for setCurrentIndex(). A read-only list goes back to its selection and tells nobody.
    // Otherwise the selection is stored first, so that the callback reads the new one.
    QObject::connect(box, &QComboBox::activated, [this](int index) {
      if (readOnly) return box->setCurrentIndex(selection);
      selection = index;
      chosen(!box->stepping);
    });
  }

  void Place(const Rect& rect) override {
    // A height of 100 becomes 21, one of 15 stays, and 0 or less gives 21.
    Data::Place({rect.x, rect.y, rect.width, rect.height > 0 ? std::min(rect.height, kHeight) : kHeight});
  }
  // With no selection the index is -1, for which Qt returns an empty text.
  Text GetText() const override { return FromQt(box->itemText(selection)); }
  void Describe(std::vector<Thing>& things) override { DescribeAs(u"list", GetText(), kMargins, things); }

  Widget* const box = static_cast<Widget*>(widget);
  int selection = -1;
  Slot<void(bool)> chosen{this};
};

// Four small edits in one frame, linked to their neighbors so that the keys lead from one to the
// next. Their values are read from the edits each time; nothing is stored beside them.
struct AddressData : FieldData {
  static constexpr int kFields = 4, kDot = 4;

  struct Field : QLineEdit {
    using QLineEdit::QLineEdit;
    // A period selects the next part, so that typing replaces it; Right at the end enters the next
    // part at its start. Left or Backspace at the start goes to the end of the part before. With
    // text selected the arrows and Backspace keep their usual meaning. In the last part a period
    // reaches QLineEdit, where the validator refuses it. Paste keys are swallowed.
    void keyPressEvent(QKeyEvent* event) override {
      const int key = event->key();
      const bool atStart = !hasSelectedText() && cursorPosition() == 0;
      const bool atEnd = !hasSelectedText() && cursorPosition() == text().size();
      if (next && (key == Qt::Key_Period || (key == Qt::Key_Right && atEnd))) {
        next->setFocus();
        key == Qt::Key_Period ? next->selectAll() : next->home(false);
      } else if (previous && atStart && (key == Qt::Key_Left || key == Qt::Key_Backspace)) {
        previous->setFocus();
        previous->end(false);
      } else if (!event->matches(QKeySequence::Paste)) {
        QLineEdit::keyPressEvent(event);
      }
    }
    void mouseReleaseEvent(QMouseEvent* event) override {
      // The middle button would paste the selection on some platforms. Pasting is shut off here as
      // it is for the keys, the menu and drops.
      if (event->button() != Qt::MiddleButton) QLineEdit::mouseReleaseEvent(event);
    }
    Field *previous = nullptr, *next = nullptr;
  };

  explicit AddressData(QWidget* parent) : FieldData(new PlainWidget(parent)) {
    // Takes 0 to 255, also with leading zeros as in "007", and an empty part. "25" may become
    // "255", but the 6 of "256" is refused.
    const auto* upTo255 = new QRegularExpressionValidator(
        QRegularExpression(QStringLiteral("25[0-5]|2[0-4][0-9]|[01]?[0-9]?[0-9]?")), widget);
    Field* previous = nullptr;
    for (Field*& field : fields) {
      field = new Field(widget);
      field->setFrame(false);
      field->setAlignment(Qt::AlignCenter);
      field->setValidator(upTo255);
      field->setFocusPolicy(Qt::ClickFocus);
      field->setContextMenuPolicy(Qt::NoContextMenu);
      field->setAcceptDrops(false);
      // Links both ways: the new part points back to the last one, which then points forward to
      // it. The first has no previous and the last no next, which the key handling and the
      // painting rely on.
      field->previous = std::exchange(previous, field);
      if (field->previous) field->previous->next = field;
      QObject::connect(field, &QLineEdit::textEdited, [this] { changed(); });
    }
    // The outer widget has no text of its own, so the first part is named as the receiver of keys
    // before TakeKeys() is called.
    keys = fields.front();
    TakeKeys();
  }

  bool FocusesOnPress(const QWidget& part) const override {
    // If another part of this address has the focus already, a press on the first part moves it
    // there directly.
    if (&part == keys && Of(widget->window()->focusWidget()) == this) keys->setFocus();
    return true;
  }

  void Layout() override {
    // The last part has no dot behind it, so one dot's width is added before dividing. A width of
    // 120 gives (120 - 4 + 4) / 4 = 30: parts 26 wide at 2, 32, 62 and 92, the last ending at 118.
    // What the division leaves over stays free at the right.
    const int step = (widget->width() - 4 + kDot) / kFields;
    for (int index = 0; index < kFields; ++index) {
      fields[index]->setGeometry(2 + index * step, 2, step - kDot, widget->height() - 4);
    }
  }

  void Paint(PainterSurface& surface) override {
    surface.Fill(Bounds(), widget->isEnabled() ? background.value_or(Colors::kWindow) : Colors::kFace, 2);
    surface.Outline(Bounds(), Colors::kLine, 2);
    // Each dot fills the gap that Layout() leaves before a part; the first part has none.
    for (const Field* field : fields) {
      if (field->previous) surface.Write({field->x() - kDot, 0, kDot, widget->height()}, u".", Colors::kText, font);
    }
  }

  bool IsBlank() const {
    return std::ranges::all_of(fields, [](const Field* field) { return field->text().isEmpty(); });
  }

  // Parts left empty stay empty, so 10, 0, nothing and 1 give "10.0..1". A wholly blank address
  // gives an empty text, not three dots.
  Text GetText() const override {
    QStringList parts;
    for (const Field* field : fields) parts.append(field->text());
    return IsBlank() ? Text() : FromQt(parts.join(u'.'));
  }

  // From left to right. They are children of the widget, which deletes them.
  std::array<Field*, kFields> fields;
};

struct DateData : FieldData {
  struct Widget : WheelOnlyWithFocus<QDateEdit> {
    using WheelOnlyWithFocus::WheelOnlyWithFocus;
    /// Qt refuses what is typed over the whole date; typed over the year, it runs on into month and day.
    void keyPressEvent(QKeyEvent* event) override {
      if (lineEdit()->selectedText() == text() && !event->text().isEmpty() && event->text()[0].isDigit())
        setSelectedSection(YearSection);
      // A full section has led on to the next already, which the dash would skip.
      if (event->key() != Qt::Key_Minus || !lineEdit()->hasSelectedText()) QDateEdit::keyPressEvent(event);
    }
  };

  explicit DateData(QWidget* parent) : FieldData(new Widget(QDate::currentDate(), parent)) {
    edit->setDisplayFormat(QStringLiteral("yyyy-MM-dd"));
    // Qt's own minimum is in the year 1752; earlier dates would be refused without this.
    edit->setMinimumDate(QDate(100, 1, 1));
    // Has to come before calendarWidget() is asked for below, which returns a calendar only when
    // the popup is switched on.
    edit->setCalendarPopup(true);
    TakeKeys();
    // Unlike textEdited, this signal is also raised when the program sets the date, so SetDate()
    // has to silence it.
    QObject::connect(edit, &QDateEdit::dateChanged, [this] { changed(); });
    // Raised even if the user picks the date that is already set, where changed would stay silent.
    for (const auto signal : {&QCalendarWidget::clicked, &QCalendarWidget::activated}) {
      QObject::connect(edit->calendarWidget(), signal, [this] { picked(); });
    }
  }

  Text GetText() const override { return FromQt(edit->text()); }
  void Describe(std::vector<Thing>& things) override {
    constexpr int kMargins = 24;
    DescribeAs(u"edit", GetText(), kMargins, things);
  }

  void Entered() override {
    // Takes over what is typed but not yet interpreted, so that the callback reads the new date.
    // This may raise changed first.
    edit->interpretText();
    entered();
  }

  QDateEdit* const edit = static_cast<QDateEdit*>(widget);
  Slot<void()> picked{this};
};

template <typename Kind>
void ConnectChange(const Window& window, Callback callback) {
  // The member is common to all fields; As<Kind> keeps the callback to windows of the kind asked
  // for. A later callback replaces the earlier one.
  if (auto* data = As<Kind>(window)) data->changed = std::move(callback);
}

template <typename Kind>
void ConnectEnter(const Window& window, Callback callback) {
  if (auto* data = As<Kind>(window)) data->entered = std::move(callback);
}

}  // namespace

Edit Edit::Create(const Window& parent, const Rect& rect) { return Edit(Make<EditData>(parent, rect)); }

void Edit::SetReadOnly(bool readOnly) const {
  auto* data = As<EditData>(*this);
  // The exchange stores the new value and returns the old one, so an unchanged state costs no
  // repainting.
  if (!data || std::exchange(data->readOnly, readOnly) == readOnly) return;
  data->edit->setReadOnly(readOnly);
  data->UpdateColors();
}

// The kind is checked first, because the member belongs to FieldData and other fields have it too.
bool Edit::IsReadOnly() const { return As<EditData>(*this) && ValueOf(*this, &FieldData::readOnly); }

void Edit::SetAlignment(Align align) const {
  if (auto* data = As<EditData>(*this)) data->edit->setAlignment(ToQt(align) | Qt::AlignVCenter);
}

void Edit::SetPassword() const {
  if (auto* data = As<EditData>(*this)) data->edit->setEchoMode(QLineEdit::Password);
}

// Works on input from now on; text already there, or set by the program, keeps its case.
void Edit::SetUpperCase() const {
  if (auto* data = As<EditData>(*this)) data->upperCase = true;
}

// Zero or less means no limit. A longer text that is already there is not shortened.
void Edit::SetLimit(int characters) const {
  if (auto* data = As<EditData>(*this)) data->limit = characters;
}

bool Edit::IsModified() const { return ValueOf(*this, &EditData::modified); }

void Edit::SetModified(bool modified) const {
  if (auto* data = As<EditData>(*this)) data->modified = modified;
}

// Without a selection both numbers are the place of the cursor.
std::pair<int, int> Edit::Selection() const {
  const auto* data = As<EditData>(*this);
  if (!data) return {};
  const QLineEdit& edit = *data->edit;
  if (edit.hasSelectedText()) return {edit.selectionStart(), edit.selectionEnd()};
  return {edit.cursorPosition(), edit.cursorPosition()};
}

void Edit::Select(int start, int end) const {
  auto* data = As<EditData>(*this);
  if (!data) return;
  const int length = static_cast<int>(data->edit->text().size());
  // A negative place means the end, and one beyond the text is drawn back to it. In a text of 5,
  // Select(0, -1) selects everything and Select(-1, -1) puts the cursor at the end. Select(9, 2)
  // selects backwards from 5 to 2.
  const auto within = [length](int place) { return place < 0 ? length : std::min(place, length); };
  data->edit->setCursorPosition(within(start));
  data->edit->setSelection(within(start), within(end) - within(start));
}

void Edit::OnChar(std::function<bool(char16_t)> callback) const {
  Connect(*this, &EditData::accepts, std::move(callback));
}

void Edit::OnPaste(std::function<Text(const Text&)> callback) const {
  Connect(*this, &EditData::pastes, std::move(callback));
}

void Edit::OnChange(Callback callback) const { ConnectChange<EditData>(*this, std::move(callback)); }

void Edit::OnEnter(Callback callback) const { ConnectEnter<EditData>(*this, std::move(callback)); }

ComboBox ComboBox::Create(const Window& parent, const Rect& rect) { return ComboBox(Make<ComboData>(parent, rect)); }

int ComboBox::Add(const Text& text, std::int64_t value) const {
  auto* data = As<ComboData>(*this);
  if (!data) return 0;
  data->box->addItem(ToQt(text), static_cast<qlonglong>(value));
  data->box->setCurrentIndex(data->selection);  // Qt selects a first entry
  // The index of the new entry, as it is last.
  return data->box->count() - 1;
}

void ComboBox::Clear() const {
  if (auto* data = As<ComboData>(*this)) {
    // Reset before the box is emptied, so that the selection never points at an entry that is
    // gone.
    data->selection = -1;
    data->box->clear();
  }
}

int ComboBox::Count() const {
  const auto* data = As<ComboData>(*this);
  return data ? data->box->count() : 0;
}

Text ComboBox::TextAt(int index) const {
  const auto* data = As<ComboData>(*this);
  return data ? FromQt(data->box->itemText(index)) : Text();
}

std::int64_t ComboBox::DataAt(int index) const {
  const auto* data = As<ComboData>(*this);
  // An index out of range gives 0, the same as an entry that was added with the value 0.
  return data ? data->box->itemData(index).toLongLong() : 0;
}

void ComboBox::Select(int index) const {
  if (auto* data = As<ComboData>(*this)) {
    // An index outside the list selects nothing. The callback is not called for this.
    data->selection = index >= 0 && index < Count() ? index : -1;
    data->box->setCurrentIndex(data->selection);
  }
}

int ComboBox::Selection() const { return ValueOf(*this, &ComboData::selection); }

void ComboBox::SetVisibleRows(int rows) const {
  if (auto* data = As<ComboData>(*this)) data->box->setMaxVisibleItems(std::max(rows, 1));
}

void ComboBox::SetReadOnly(bool readOnly) const {
  auto* data = As<ComboData>(*this);
  // QComboBox has no read-only state of its own. The list can still be opened and read; the
  // handler of activated undoes a choice.
  if (data && std::exchange(data->readOnly, readOnly) != readOnly) data->UpdateColors();
}

bool ComboBox::IsOpen() const {
  const QWidget* popup = As<ComboData>(*this) ? QApplication::activePopupWidget() : nullptr;
  // The active popup may belong to any window. Qt makes the list a child of its box, which tells
  // this one from the others.
  return popup && popup->parentWidget() == Get()->widget;
}

void ComboBox::Close() const {
  if (IsOpen()) As<ComboData>(*this)->box->hidePopup();
}

void ComboBox::OnChosen(std::function<void(bool)> callback) const {
  Connect(*this, &ComboData::chosen, std::move(callback));
}

void ComboBox::OnEnter(Callback callback) const { ConnectEnter<ComboData>(*this, std::move(callback)); }

AddressEdit AddressEdit::Create(const Window& parent, const Rect& rect) {
  return AddressEdit(Make<AddressData>(parent, rect));
}

void AddressEdit::SetAddress(std::array<std::uint8_t, 4> address) const {
  auto* data = As<AddressData>(*this);
  for (int index = 0; data && index < AddressData::kFields; ++index) {
    const QString number = QString::number(address[index]);
    // A part that already shows the number is left alone, so its cursor and selection stay. A
    // "007" is rewritten as "7".
    if (data->fields[index]->text() != number) data->fields[index]->setText(number);
  }
}

void AddressEdit::Clear() const {
  if (auto* data = As<AddressData>(*this)) {
    for (QLineEdit* field : data->fields) field->setText({});
  }
}

std::array<std::uint8_t, 4> AddressEdit::Address() const {
  std::array<std::uint8_t, 4> address{};
  if (const auto* data = As<AddressData>(*this)) {
    std::ranges::transform(data->fields, address.begin(), [](const QLineEdit* field) { return field->text().toInt(); });
  }
  return address;
}

bool AddressEdit::IsBlank() const {
  const auto* data = As<AddressData>(*this);
  return data && data->IsBlank();
}

void AddressEdit::OnChange(Callback callback) const { ConnectChange<AddressData>(*this, std::move(callback)); }

void AddressEdit::OnEnter(Callback callback) const { ConnectEnter<AddressData>(*this, std::move(callback)); }

DatePicker DatePicker::Create(const Window& parent, const Rect& rect) {
  return DatePicker(Make<DateData>(parent, rect));
}

bool DatePicker::SetDate(Date date) const {
  auto* data = As<DateData>(*this);
  const QDate day(date.year, date.month, date.day);
  // A day that does not exist, such as February 30, or one before the year 100 is refused, and the
  // old date stays.
  if (!data || !day.isValid() || day < data->edit->minimumDate() || day > data->edit->maximumDate()) return false;
  const QSignalBlocker silence(data->edit);
  if (day != data->edit->date()) data->edit->setDate(day);
  return true;
}

Date DatePicker::GetDate() const {
  const auto* data = As<DateData>(*this);
  if (!data) return {};
  // The date as last interpreted, while GetText() returns the text as it stands in the box.
  const QDate day = data->edit->date();
  return {day.year(), day.month(), day.day()};
}

void DatePicker::SetReadOnly(bool readOnly) const {
  auto* data = As<DateData>(*this);
  if (!data || std::exchange(data->readOnly, readOnly) == readOnly) return;
  data->edit->setReadOnly(readOnly);
  data->UpdateColors();
}

void DatePicker::OnPicked(Callback callback) const { Connect(*this, &DateData::picked, std::move(callback)); }

void DatePicker::OnChange(Callback callback) const { ConnectChange<DateData>(*this, std::move(callback)); }

void DatePicker::OnEnter(Callback callback) const { ConnectEnter<DateData>(*this, std::move(callback)); }

}  // namespace Gui
