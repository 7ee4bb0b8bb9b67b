#pragma once

#include <algorithm>

/// The windows that the controls are made of, over Qt, of which nothing shows here. All of it belongs to the one thread
/// that made the Application.
namespace Gui {

// Places are plain pixels; a dense screen scales them all alike.

struct Point {
  int x = 0, y = 0;
  bool operator==(const Point&) const = default;
};

struct Size {
  int width = 0, height = 0;
  bool operator==(const Size&) const = default;
};

struct Rect {
  int x = 0, y = 0, width = 0, height = 0;
  bool operator==(const Rect&) const = default;

  constexpr int Right() const { return x + width; }
  constexpr int Bottom() const { return y + height; }
  constexpr Point TopLeft() const { return {x, y}; }
  constexpr Size Extent() const { return {width, height}; }
};

/// The smallest rectangle that holds both. One whose four values are 0 counts as none.
constexpr Rect Union(const Rect& a, const Rect& b) {
  if (a == Rect{} || b == Rect{}) return a == Rect{} ? b : a;
  const int x = std::min(a.x, b.x), y = std::min(a.y, b.y);
  return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Bottom(), b.Bottom()) - y};
}

/// Dialog templates count in quarters and eighths of a character of 6 x 13 pixels.
constexpr Size FromDialogUnits(Size units) { return {(units.width * 6 + 2) / 4, (units.height * 13 + 4) / 8}; }
constexpr Rect FromDialogUnits(const Rect& units) {
  const Size place = FromDialogUnits(Size{units.x, units.y}), size = FromDialogUnits(units.Extent());
  return {place.width, place.height, size.width, size.height};
}

}  // namespace Gui
