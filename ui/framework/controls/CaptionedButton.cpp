/*
 * Pairs a button with a label at the same place that shows the caption while the button is
 * disabled; the label keeps the text, so the button's own can be emptied and restored.
 */
#include "ui/framework/controls/CaptionedButton.h"

namespace {

/// Where a button begins its own text.
constexpr int kTextOffset = 20;

}  // namespace

CCaptionedButton::CCaptionedButton(const Gui::Window& parent, const Gui::Rect& rect, const Text& caption,
                                   Gui::Button::Kind kind)
    : button_(Gui::Button::Create(parent, rect, caption, kind)),
      readOnlyText_(
          Gui::Label::Create(parent, {rect.x + kTextOffset, rect.y, rect.width - kTextOffset, rect.height}, caption)) {
  readOnlyText_.CenterVertically();
  readOnlyText_.Show(false);
}

CCaptionedButton::CCaptionedButton(const Gui::Button& button, const Text& caption)
    : button_(button), isReadOnly_(!button.IsEnabled()) {
  button_.SetText(caption);
}

void CCaptionedButton::SetEditable(bool editable) const {
  if (isReadOnly_) return;
  // A disabled window gets no keyboard input, so the focus goes to the parent before the button is
  // disabled.
  if (!editable && button_.HasFocus()) button_.Parent().SetFocus();
  button_.Enable(editable);
  if (!readOnlyText_) return;
  button_.SetText(editable ? readOnlyText_.GetText() : Text());
  readOnlyText_.Show(!editable);
}
