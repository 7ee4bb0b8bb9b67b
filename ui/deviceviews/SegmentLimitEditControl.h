#pragma once

#include "platform/windows/Widgets.h"
#include "ui/deviceviews/DialogSite.h"
#include "ui/framework/controls/StatusRule.h"

/// Makes an edit of a dialog show one parameter. By itself it only displays; the online and the offline control each
/// derive the editor of a limit from it.
class CSegmentLimitEditControl {
 public:
  /// The site outlives it. Without a status icon nothing is judged.
  CSegmentLimitEditControl(const DialogSite& site, const Gui::Edit& edit, const Gui::Picture& statusIcon = {});
  virtual ~CSegmentLimitEditControl();
};
