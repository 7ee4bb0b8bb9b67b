#include "ui/framework/controls/FdtStatusTextControl.h"

void CFdtStatusTextControl::Create() {
  if (IsAttached()) return;
  CFdtTextControl::Create();
  EnableInput(false);
  if (noLabel_) RemoveWindow(label_);
  RemoveWindow(unit_);
  const Gui::Rect valueIcon = {metrics_.Unit().x, metrics_.IconTop(), RowMetrics::kIconSize, RowMetrics::kIconSize};
  link_.Connect(AddWindow(Gui::Picture::Create(ViewWindow(), valueIcon)));
}

void CFdtStatusTextControl::AttachToDialogItems(const Gui::Label& label, const Gui::Picture& levelIcon,
                                                const Gui::Edit& edit, const Gui::Picture& valueIcon) {
  AttachToWindows(label, levelIcon, edit, {});
  EnableInput(false);
  link_.Connect(AddWindow(valueIcon));
}

void CFdtStatusTextControl::UpdateData(const XmlNode& data) {
  UpdateQuietly([&] {
    descriptor_.Read(data);
    link_.ShowStatus(ToStatusValue(descriptor_.GetValue()).value_or(0));
    link_.Icon().SetToolTip(descriptor_.GetSelectedTooltip());
    CFdtTextControl::UpdateData(data);
    ReadLinkedViewId(data);
  });
}

void CFdtStatusTextControl::UpdateStatus() {
  link_.SetAvailable(available_);
  CFdtTextControl::UpdateStatus();
}

std::optional<Text> CFdtStatusTextControl::ValueOf(const XmlNode&) const {
  return ToStatusValue(descriptor_.GetValue()) ? descriptor_.GetCurrentValueCaption() : descriptor_.GetValue();
}
