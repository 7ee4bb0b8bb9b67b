/*
 * Gives window tests an offscreen application with one top-level window and a record of callbacks.
 * Callbacks made by Note and Field append to told, and Told hands the record over and empties it,
 * so each expectation sees only what came since the last one.
 */
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/com/Apartment.h"
#include "platform/windows/Application.h"
#include "platform/windows/Screen.h"
#include "platform/windows/Widgets.h"

namespace Gui {

using testing::ElementsAre;
using testing::IsEmpty;

/// A top-level window, and a record of what the callbacks were told.
class WindowsTest : public testing::Test {
 protected:
  Callback Note(std::string what) {
    return [this, what] { told.push_back(what); };
  }
  std::vector<std::string> Told() { return std::exchange(told, {}); }

  /// An edit that notes how it loses the focus.
  Edit Field(const Window& parent, const std::string& name, Point place = {}) {
    const Edit edit = Edit::Create(parent, {place.x, place.y, 100, 20});
    edit.OnKillFocus(
        [=, this](FocusLoss why) { told.push_back(name + (why == FocusLoss::Left ? " left" : " taken")); });
    return edit;
  }

  std::vector<std::string> Lines() const {
    std::vector<std::string> lines;
    for (const Thing& thing : DescribeScreen(top)) lines.push_back(thing.Line().ToUtf8());
    return lines;
  }

  // Declared before the window and so destroyed after it, because callbacks may still append while
  // top goes down.
  std::vector<std::string> told;
  Apartment apartment;
  Application application{Application::Screen::Offscreen};
  const Panel top = Panel::CreateTopLevel(u"Test", {640, 480});
};

}  // namespace Gui
