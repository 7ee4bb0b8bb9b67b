#pragma once

#include <array>

#include "platform/windows/Window.h"

namespace Gui {

/// A text that wraps at words and starts at the top.
class Label : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static Label Create(const Window& parent, const Rect& rect, const Text& text = {});

  void SetAlignment(Align align) const;
  /// In the middle of the height.
  void CenterVertically() const;
  /// The text stands in the middle of so many pixels, level with a field of that height; higher where it needs the
  /// room.
  void LevelWith(int height) const;
  /// One line that ends in "..." when it is too long.
  void SetEllipsis() const;
  /// False when some of the text cannot be seen.
  bool Fits() const;
  /// Of all the lines that the text takes at the present width.
  int TextHeight() const;
  /// Makes it a link.
  void OnClicked(Callback callback) const;
};

/// Shows an icon or a picture. An image with a number counts as an icon.
class Picture : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static Picture Create(const Window& parent, const Rect& rect, const Image& image = {});

  /// The window takes the size of the image, if there is one.
  void SetImage(const Image& image) const;
  Image GetImage() const;
  /// Return and Space click too, where it is a tab stop.
  void OnClicked(Callback callback) const;
};

/// A thin line along the longer side of its rectangle.
class Line : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static Line Create(const Window& parent, const Rect& rect);
};

/// A frame with a blue caption. What stands in it are its siblings; it lies below them and takes no clicks.
class GroupBox : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static GroupBox Create(const Window& parent, const Rect& rect, const Text& text = {});
};

/// One line of text. SetText clears the modified mark and shows the start of the text; an equal text leaves caret and
/// selection alone. Read-only it is grey, and still takes the focus and keys.
class Edit : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static Edit Create(const Window& parent, const Rect& rect);

  void SetReadOnly(bool readOnly) const;
  bool IsReadOnly() const;
  void SetAlignment(Align align) const;
  void SetPassword() const;
  /// What the user enters becomes upper case.
  void SetUpperCase() const;
  /// Bounds what the user enters, not what the program sets; 0 is no limit.
  void SetLimit(int characters) const;
  /// The user has changed the text.
  bool IsModified() const;
  void SetModified(bool modified) const;
  /// Start and end; both are the caret when nothing is selected.
  std::pair<int, int> Selection() const;
  void Select(int start, int end) const;

  /// Asked for each typed character, not for control keys or pasted text; false refuses it.
  void OnChar(std::function<bool(char16_t character)> callback) const;
  /// Gets what is pasted or dropped in any way, and answers what to insert. Only the first line of that goes in.
  void OnPaste(std::function<Text(const Text& text)> callback) const;
  void OnChange(Callback callback) const;
  /// Return or Enter is released, which was pressed in this window.
  void OnEnter(Callback callback) const;
};

/// Return clicks a push button that has the focus, when it saw the press too.
class Button : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  enum class Kind {
    Push,
    CheckBox,
    Radio,       ///< a click checks it; unchecking the others is left to the owner
    Tool,        ///< flat, with an image, and no tab stop
    ToolToggle,  ///< the same, but it stays pressed
  };
  static Button Create(const Window& parent, const Rect& rect, const Text& text = {}, Kind kind = Kind::Push);

  void SetImage(const Image& image) const;
  void SetChecked(bool checked) const;
  bool IsChecked() const;
  void OnClicked(Callback callback) const;
};

/// A drop-down list, unsorted. GetText gives the chosen entry. The wheel works only while it has the focus. It takes
/// the height of its closed box, at most that of the rectangle.
class ComboBox : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static ComboBox Create(const Window& parent, const Rect& rect);

  /// Returns the index; selects nothing.
  int Add(const Text& text, std::int64_t data = 0) const;
  void Clear() const;
  int Count() const;
  Text TextAt(int index) const;
  std::int64_t DataAt(int index) const;
  /// -1 is none.
  void Select(int index) const;
  int Selection() const;
  /// Of the open list; 7 at first.
  void SetVisibleRows(int rows) const;
  /// Grey. The list still opens, but a choice snaps back and tells nobody.
  void SetReadOnly(bool readOnly) const;
  bool IsOpen() const;
  void Close() const;

  /// The user chose an entry, be it the same again: from the list, which is closed by now, or by key or wheel.
  void OnChosen(std::function<void(bool fromList)> callback) const;
  /// Return or Enter is released over the closed box, which saw the press.
  void OnEnter(Callback callback) const;
};

/// Four fields from 0 to 255, which have the focus as one. Nothing can be pasted into them.
class AddressEdit : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static AddressEdit Create(const Window& parent, const Rect& rect);

  void SetAddress(std::array<std::uint8_t, 4> address) const;
  void Clear() const;
  /// An empty field counts as 0.
  std::array<std::uint8_t, 4> Address() const;
  bool IsBlank() const;
  void OnChange(Callback callback) const;
  void OnEnter(Callback callback) const;
};

struct Date {
  int year = 0, month = 0, day = 0;
  bool operator==(const Date&) const = default;
};

/// A short date with a calendar.
class DatePicker : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static DatePicker Create(const Window& parent, const Rect& rect);

  /// False, and nothing changes, when there is no such day.
  bool SetDate(Date date) const;
  Date GetDate() const;
  /// Grey; neither keys nor the calendar change it.
  void SetReadOnly(bool readOnly) const;
  /// The user chose a day in the calendar, which is closed by now.
  void OnPicked(Callback callback) const;
  void OnChange(Callback callback) const;
  void OnEnter(Callback callback) const;
};

class ProgressBar : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  static ProgressBar Create(const Window& parent, const Rect& rect, bool vertical = false);

  /// 0 to 100 at first.
  void SetRange(int lower, int upper) const;
  std::pair<int, int> Range() const;
  /// As far as the range goes.
  void SetPosition(int position) const;
  int Position() const;
};

/// A window that its owner paints. Kind, text, icon and marks say on a described screen what the painting shows; a
/// change of them repaints.
class Canvas : public TypedWindow {
 public:
  using TypedWindow::TypedWindow;
  enum class Kind { Decoration, Label, Display, Led, Gauge, Pane };
  static Canvas Create(const Window& parent, const Rect& rect, Kind kind);

  void SetIcon(const Image& icon) const;
  Image GetIcon() const;
  void SetLit(bool lit) const;
  bool IsLit() const;
  /// The text does not fit.
  void SetCut(bool cut) const;

  void OnPaint(std::function<void(Surface& surface)> callback) const;
  void OnClicked(Callback callback) const;
};

}  // namespace Gui
