#pragma once

#include <memory>
#include <vector>

#include "platform/windows/Plot.h"

// The least work for what a control shows, done with Qt alone in a top-level window of its own. Whatever shows
// something has painted it when it returns.

/// What a window and all inside it show at this moment, in Qt's stock widgets: one for each window, of the same kind
/// and at the same place, with the same text or a ready picture, and hidden where that is.
class BareWidgets {
 public:
  /// Only looks; Make makes them.
  explicit BareWidgets(const Gui::Window& model);
  ~BareWidgets();

  void Make();
  void Remove();
  /// Gives the fields, once they are made, the texts of another moment of the same windows.
  void ShowTextsOf(const BareWidgets& other);

 private:
  struct Data;
  const std::unique_ptr<Data> data_;
};

/// The curves of a plot as polylines through ready points: one pixel wide, not smoothed, on a blank ground.
class BarePolylines {
 public:
  explicit BarePolylines(const Gui::Plot& model);
  ~BarePolylines();

  void Paint();

 private:
  struct Widget;
  const std::unique_ptr<Widget> widget_;
};
