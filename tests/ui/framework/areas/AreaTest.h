/*
 * Gives the tests of the frame's areas a started control and a plain view to embed. The view
 * reports the level a test sets and keeps the notices it gets, and the helpers reach an area's
 * window and change the control's width.
 */
#pragma once

#include "tests/ui/ControlTest.h"
#include "ui/framework/areas/FrameArea.h"
#include "ui/framework/model/Areas.h"
#include "ui/framework/util/SharedIcons.h"
#include "ui/framework/views/ApplicationViewBase.h"

/// A view whose level a test sets.
class PlainView final : public CApplicationViewBase {
 public:
  using CApplicationViewBase::CApplicationViewBase;
  ViewSummarizedInfo GetSummarizedInfo() const override { return {level, GetViewId(), {}}; }
  // Keeps the text and drops the kind of the notice.
  void UpdateUI(std::int32_t, const Text& text) override { notices.push_back(text); }

  StatusLevel level = kLevelNormal;
  std::vector<Text> notices;
};

/// A started control with empty areas.
class AreaTest : public ControlTest {
 protected:
  static constexpr char16_t kLogoFile[] = u"deploy/Images/CompanyLogo.png";  ///< 200 x 56
  static constexpr char16_t kDeviceFile[] = u"deploy/Images/Device.png";     ///< 160 x 106

  AreaTest() {
    Start();
    Gui::Application::ProcessEvents();
    // Starting fires events of its own; without this they would show up in a test's first
    // TakeEvents.
    model.events.clear();
  }

  template <typename Area>
  static Gui::Window WindowOf(Area& area) {
    // The interface does not offer the window. The cast to a reference throws if the area is not a
    // CFrameArea.
    return dynamic_cast<CFrameArea&>(area).GetWindow();
  }
  void SetWidth(int width) {
    window.Resize({width, 700});
    Gui::Application::ProcessEvents();
  }
};
