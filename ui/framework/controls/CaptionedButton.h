#pragma once

#include "platform/windows/Widgets.h"

/// A check box or radio button whose caption stays black while the button is disabled: a label then stands in for it.
/// Both windows are for the control to own.
class CCaptionedButton {
 public:
  CCaptionedButton(const Gui::Window& parent, const Gui::Rect& rect, const Text& caption, Gui::Button::Kind kind);
  /// On a button of a dialog, without a label to stand in. One that is disabled now stays so.
  CCaptionedButton(const Gui::Button& button, const Text& caption);

  const Gui::Button& Button() const { return button_; }
  const Gui::Label& ReadOnlyText() const { return readOnlyText_; }
  void SetEditable(bool editable) const;

 private:
  Gui::Button button_;
  Gui::Label readOnlyText_;
  bool isReadOnly_ = false;
};

using CBitEnumeratedCheckBox = CCaptionedButton;
using COptionButton = CCaptionedButton;
