#pragma once

#include "platform/windows/Screen.h"

namespace StandIn {

/// Finds things in a window by what they are called, and works them with mouse and keys. What is hidden or missing
/// raises RunError; what is disabled or read-only takes the events and does nothing. Nothing here waits for the
/// outcome.
class SimulatedUser {
 public:
  explicit SimulatedUser(const Gui::Window& window) : window_(window) {}

  std::vector<Gui::Thing> Screen() const { return Gui::DescribeScreen(window_); }
  /// The first thing of a kind, such as "edit", with that name. The things of a parameter's row share its id.
  Gui::Thing Find(const Text& kind, const Text& name) const;

  void SelectView(const Text& viewId) const;
  /// "Segment 3/Field devices": the starts of the captions below the root.
  void SelectPath(const Text& path) const;
  void ChooseTab(const Text& text) const;
  /// A button or link by its text, or else by its tooltip.
  void ClickText(const Text& text) const;
  /// The button or linked icon among the things of that name.
  void ClickField(const Text& name) const;
  /// Does not leave the field.
  void Type(const Text& name, const Text& text) const;
  void Pick(const Text& name, const Text& entry) const;
  void Press(const Text& key) const;

 private:
  using Test = std::function<bool(const Gui::Thing&)>;
  /// The first thing that passes the first test that any passes.
  Gui::Thing FindFirst(const Text& wanted, std::initializer_list<Test> tests) const;
  /// The edit or list of that name, else a field of it that only shows its value.
  Gui::Thing FindField(const Text& kind, const Text& name) const;
  Gui::Tree FindTree() const;

  const Gui::Window window_;
};

}  // namespace StandIn
