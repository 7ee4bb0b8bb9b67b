#pragma once

#include "platform/windows/Widgets.h"
#include "tests/ui/ControlTest.h"
#include "ui/framework/util/SharedIcons.h"

/// A view whose control under test has the tag 5. Another field stands behind it, for the user to go on to.
class EditorTest : public ControlTest {
 protected:
  using Texts = std::vector<Text>;

  void Show(const Text& type, const Text& attributes = {}, const Text& content = {}) {
    view = &ShowView(u"<" + type + u" tag='5' " + attributes + u">" + content + u"</" + type +
                     u"><FdtTextControl tag='6'/>");
  }
  void Data(const Text& attributes, const Text& content = {}) {
    Update(u"<ControlData tag='5' " + attributes + u">" + content + u"</ControlData>");
  }
  void Press(const Text& key) { ASSERT_TRUE(Gui::User::Key(window, key)); }
  void Leave() { ASSERT_TRUE(Gui::User::Click(Find(u"edit", u"6").window)); }
  /// As a rebuild does, which the user has not asked for.
  void TakeFocus() { window.ClearFocus(Gui::FocusLoss::Taken); }
  void RefuseWith(const Text& reply) {
    model.onEvent = [reply](CUIEventBase& event) { event.SetReply(reply); };
  }
  void ForbidWriting() {
    Controller().SetWriteEnabled(false);
    Controller().UpdateEditStatesOfAllViews();
  }

  int Icon() const { return Find(u"icon", u"5").icon.value_or(0); }
  Text Tip() const { return Find(u"icon", u"5").tip; }

  static constexpr char16_t kChoices[] =
      u"<ChoiceCollection><Choice tag='1' caption='One'/><Choice tag='2' caption='Two'/>"
      u"<Choice tag='3' caption='Three'/></ChoiceCollection>";

  IApplicationView* view = nullptr;
};
