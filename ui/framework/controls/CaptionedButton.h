#pragma once

#include "platform/windows/Widgets.h"

/// A check box or radio button whose caption stays black while the button is disabled: a label then stands in for it.
/// Both windows are for the control to own.
class CCaptionedButton {
 public:
  CCaptionedButton(const Gui::Window& parent, const Gui::Rect& rect, const Text& caption, Gui::Button::Kind kind);

  const Gui::Button& Button() const { return button_; }
  const Gui::Label& ReadOnlyText() const { return readOnlyText_; }
  void SetEditable(bool editable) const;

 private:
  Gui::Button button_;
  Gui::Label readOnlyText_;
};

using CBitEnumeratedCheckBox = CCaptionedButton;
using COptionButton = CCaptionedButton;
