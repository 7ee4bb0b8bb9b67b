#pragma once

#include "platform/windows/Containers.h"
#include "ui/framework/areas/ActionArea.h"
#include "ui/framework/areas/IdentificationArea.h"
#include "ui/framework/areas/NavigationArea.h"
#include "ui/framework/areas/StatusArea.h"
#include "ui/framework/areas/ToolbarArea.h"
#include "ui/framework/control/DialogMessageHook.h"
#include "ui/framework/model/TextProvider.h"

/// The tree at the left, the active view at the right; also the parent of all that is not in sight.
using CFdtSplitterWindow = Gui::Splitter;

/// What a control's frame is made of, besides its controller.
struct FrameParts {
  explicit FrameParts(IUIController& controller)
      : navigation(controller),
        status(controller),
        identification(controller),
        action(controller),
        toolbar(controller) {}

  /// Makes the windows.
  void Create(const Gui::Window& parent);
  /// Hands the height out to the shown areas; the splitter, which holds the tree and the active view, takes the rest.
  void LayOut() const;

  Gui::Owned<Gui::Panel> window;
  CFdtSplitterWindow splitter;
  CNavigationArea navigation;
  CStatusArea status;
  CIdentificationArea identification;
  CActionArea action;
  CToolbarArea toolbar;
  CDialogMessageHook hook;
  CTextProvider texts;
};
