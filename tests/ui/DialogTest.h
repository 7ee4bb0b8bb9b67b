/*
 * Gives dialog tests a running control and a fake DTM whose parameters they write as XML.
 * SetNumber and SetChoice only store a description in the fake; Announce then tells the control
 * that the parameter has changed and lets the waiting events run. After that a test looks at the
 * windows through Field, Edit or Icon, and TakeCalls shows what was asked of the DTM.
 */
#pragma once

#include "interfaces/UpdateKinds.h"
#include "tests/ui/ControlTest.h"
#include "ui/deviceviews/DialogSite.h"

/// A started control, for the device's dialogs to stand in.
class DialogTest : public ControlTest {
 protected:
  DialogTest() {
    Start();
    // Drops what the start itself has noted, so that the first TakeCalls of a test holds only that
    // test's calls.
    TakeCalls();
  }

  DialogSite Site(std::int32_t application = kOnlineApplication) const {
    return {Controller(), dtm, application, Controller().GetParameterDescriptionFactory()};
  }
  /// Registers it as dialog 7, and shows view 1 with it inside.
  IApplicationView& ShowDialog(std::unique_ptr<ICustomDialog> dialog) {
    Controller().RegisterCustomDialog(7, std::move(dialog));
    return ShowView(u"<FdtCustomDialogControl id='7' tag='7'/>");
  }

  // The value and the attributes go into the XML unescaped, so an apostrophe in the value would
  // end it early. Passing other attributes replaces the default range as a whole.
  void SetNumber(std::uint32_t id, const Text& value, const Text& attributes = u"min='  9.0' max=' 32.0'") {
    dtm->parameters[id] = {kNumericDescription, u"<ControlData value='" + value + u"' " + attributes + u"/>"};
  }
  void SetChoice(std::uint32_t id, const Text& value, const Text& attributes = {}) {
    dtm->parameters[id] = {kEnumDescription,
                           u"<ControlData value='" + value + u"' " + attributes +
                               u"><ChoiceCollection><Choice tag='2' caption='Good'/></ChoiceCollection></ControlData>"};
  }
  void Notify(std::int32_t kind, const Text& text = {}) {
    control->UpdateUI(kind, text);
    Gui::Application::ProcessEvents();
  }
  void Announce(std::uint32_t id) { Notify(UpdateKind::kParameterChanged, CConversions::ToString(id)); }
  void NotifyState(const Text& state) { Notify(UpdateKind::kDtmInfo, u"<DTMInfo state='" + state + u"'/>"); }

  /// The window of that kind that shows the parameter.
  Gui::Thing Field(const Text& kind, std::uint32_t id) const { return Find(kind, CConversions::ToString(id)); }
  Gui::Thing Edit(std::uint32_t id) const { return Field(u"edit", id); }
  int Icon(std::uint32_t id) const { return Field(u"icon", id).icon.value_or(0); }
  void Enter(std::uint32_t id, const Text& text) const {
    Gui::User::Type(Edit(id).window, text);
    Gui::User::Key(window, u"Return");
  }
  // Empties the log as it reads it, so two calls in a row never give the same entry twice.
  std::vector<Text> TakeCalls() { return std::exchange(dtm->calls, {}); }
};
