/*
 * Scales pictures down but never up: 200 by 100 at height 50 becomes 100 by 50.
 */
#include "ui/framework/areas/FrameArea.h"

Gui::Image CFrameArea::FitToHeight(const Gui::Image& picture, int height) {
  const Gui::Size size = picture.GetSize();
  if (size.height <= height) return picture;
  // A picture of 1 by 100 would otherwise lose its width altogether.
  return picture.Scaled({std::max(size.width * height / size.height, 1), height});
}
