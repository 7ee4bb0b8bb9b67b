/*
 * Edits an IPv4 address as four bytes, with value_ as the reference that tells whether the user
 * has changed the fields. Create makes new windows and AttachToWindows takes existing ones, and
 * both end in Connect, which hooks up the events. Data arrive as dotted text through ParseAddress,
 * and Commit sends the fields back in the same form.
 */
#include "ui/framework/controls/FdtIPAddressControl.h"

#include "dtm/foundation/Conversions.h"
#include "platform/text/Format.h"

namespace {

/// 0.0.0.0 for a text that is no address.
std::array<std::uint8_t, 4> ParseAddress(std::u16string_view text) try {
  std::array<std::uint8_t, 4> address;
  // The loop reads just four parts, so without this "1.2.3.4.5" would pass as 1.2.3.4.
  if (std::ranges::count(text, u'.') != 3) return {};
  for (std::uint8_t& number : address) {
    const std::u16string_view part = text.substr(0, text.find(u'.'));
    // An exception here discards the parts already read as well.
    number = CConversions::ToUInt8(part);
    text.remove_prefix(std::min(part.size() + 1, text.size()));
  }
  return address;
} catch (const std::exception&) {
  return {};
}

}  // namespace

void CFdtIPAddressControl::Create() {
  if (IsAttached()) return;
  CreateLabel();
  CreateStatusIcon();
  Connect(Gui::AddressEdit::Create(ViewWindow(), metrics_.Control()));
}

void CFdtIPAddressControl::AttachToWindows(const Gui::Label& label, const Gui::Picture& icon,
                                           const Gui::AddressEdit& address) {
  SetAttached(true);
  label_ = AddWindow(label);
  statusIcon_ = AddWindow(icon);
  if (address && !address.IsEnabled()) SetReadOnly(true);
  Connect(address);
}

void CFdtIPAddressControl::Connect(const Gui::AddressEdit& fields) {
  fields_ = AddWindow(fields);
  // Fields taken from a dialog may already hold an address, which must not count as a change by
  // the user.
  value_ = fields_.Address();
  fields_.OnEnter([this] { Commit(); });
  fields_.OnKillFocus([this](Gui::FocusLoss why) { OnKillFocus(why); });
}

void CFdtIPAddressControl::UpdateData(const XmlNode& data) {
  ApplyAvailable(data);
  ApplySemanticError(data);
  ApplyLabel(data, label_);
  ApplyTooltip(data, label_);
  ApplyRefreshing(data);
  ApplyModified(data);
  // Else the fields that the user has already filled would change back under his hands, and a mixture be committed.
  const bool isBeingEdited = IsValueChanged() && fields_.HasFocus() && IsEditable();
  // Replaced only after the test above, which compares with the old value. During an edit it still
  // takes the new report, so a dropped edit returns to the latest address.
  value_ = ParseAddress(data.GetAttribute(u"value"));
  if (!isBeingEdited) fields_.SetAddress(value_);
  ApplyEnabled(data);
  ApplyVisible(data);
  UpdateStatus();
}

void CFdtIPAddressControl::OnKillFocus(Gui::FocusLoss why) {
  if (!IsValueChanged()) return;
  why == Gui::FocusLoss::Left ? Commit() : fields_.SetAddress(value_);
}

void CFdtIPAddressControl::Commit() {
  // Set before the event, so that a focus loss after Enter finds no change and sends nothing more.
  value_ = fields_.Address();
  CTextDataSetEvent event(Source(), Format(u"%u.%u.%u.%u", value_[0], value_[1], value_[2], value_[3]), true);
  FireSetEvent(event);
  UpdateStatus();
}
