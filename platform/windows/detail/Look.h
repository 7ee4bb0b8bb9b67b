#pragma once

namespace Gui {

/// Gives the application its style, palette and font, whatever the desktop's are.
void ApplyLook();

}  // namespace Gui
