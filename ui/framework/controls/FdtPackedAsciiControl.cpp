#include "ui/framework/controls/FdtPackedAsciiControl.h"

namespace {

bool IsAllowed(char16_t c) { return (c >= u' ' && c <= u'_') || (c >= u'a' && c <= u'z'); }

}  // namespace

void CFdtPackedAsciiControl::ConnectEdit() {
  CFdtTextControl::ConnectEdit();
  edit_.SetUpperCase();
  edit_.OnChar(IsAllowed);
  edit_.OnPaste([](const Text& text) { return std::ranges::all_of(text, IsAllowed) ? text : Text(); });
}
