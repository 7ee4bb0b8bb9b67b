#pragma once

#include <gmock/gmock.h>

#include "dtm/foundation/Conversions.h"
#include "platform/com/Apartment.h"
#include "platform/windows/Application.h"
#include "platform/windows/Screen.h"
#include "tests/ui/FakeControlDtm.h"
#include "ui/framework/control/FdtActiveXImpl.h"
#include "ui/framework/controls/CustomControlFactory.h"
#include "ui/framework/controls/descriptors/ParameterDescriptionFactory.h"

/// An edit model that builds nothing, and notes what reaches it.
class RecordingModel final : public CEditModelBase {
 public:
  /// Such as "text 5 {25}", "text 5 {x} invalid", "choice 5 {2}", "bits 5 {3}", "value 5 {1.1.2000}", "action 400",
  /// "request 7", "activated 7", "changing 7 8", "pane 6", "help 7 3050" and "notice 100 {5}". 5 stands for a tag.
  std::vector<Text> events;
  /// Runs for each event, after it is noted.
  std::function<void(CUIEventBase&)> onEvent = [](CUIEventBase&) {};
  std::function<void(std::int32_t kind)> onNotice = [](std::int32_t) {};
  std::function<void()> onStart = [] {};
  std::function<bool()> canClose = [] { return true; };
  int shutdowns = 0;

  /// The events since the last call.
  std::vector<Text> TakeEvents() { return std::exchange(events, {}); }

  void Start() override {
    descriptions_ = std::make_unique<CParameterDescriptionFactory>(services_.Query<IParameterAccess>());
    GetController().SetParameterDescriptionFactory(descriptions_.get());
    GetController().SetCustomControlFactory(&controls_);
    GetController().SetNavigationAreaWidthRatio(0.18);
    onStart();
  }
  bool CanClose() override { return canClose(); }
  void Shutdown() override { ++shutdowns; }
  std::int32_t GetModelKind() const override { return kOnlineApplication; }
  void UpdateUI(std::int32_t kind, const Text& text) override {
    events.push_back(u"notice " + Number(kind) + u" {" + text + u"}");
    onNotice(kind);
  }
  void ShowHelp(ViewId view, std::uint32_t id) override {
    events.push_back(u"help " + Number(view) + u" " + Number(id));
  }

  bool OnAction(CActionEvent& e) override { return Note(e, u"action " + Number(e.GetActionId())); }
  bool OnViewActivated(CViewActivatedEvent& e) override { return Note(e, u"activated " + Number(e.GetViewId())); }
  bool OnViewRequest(CViewRequestEvent& e) override { return Note(e, u"request " + Number(e.GetViewId())); }
  bool OnViewChanging(CViewChangingEvent& e) override {
    return Note(e, u"changing " + Number(e.GetCurrentViewId()) + u" " + Number(e.GetNewViewId()));
  }
  bool OnStatusAreaEvent(CStatusAreaEvent& e) override { return Note(e, u"pane " + Number(e.GetPaneId())); }
  bool OnTextDataSet(CTextDataSetEvent& e) override { return NoteValue(e, u"text ", e.GetText()); }
  bool OnGenericSet(CGenericSetEvent& e) override { return NoteValue(e, u"value ", e.GetValue()); }
  bool OnBitEnumSet(CBitEnumSetEvent& e) override { return NoteValue(e, u"bits ", Number(e.GetValue())); }
  bool OnComboBoxSet(CComboBoxSetEvent& e) override { return NoteValue(e, u"choice ", e.GetChoice().GetTag()); }
  bool OnOptionSet(COptionSetEvent& e) override { return NoteValue(e, u"choice ", e.GetChoice().GetTag()); }

 private:
  static Text Number(std::int32_t number) { return CConversions::ToString(number); }
  bool Note(CUIEventBase& event, const Text& line) {
    events.push_back(line);
    onEvent(event);
    return true;
  }
  bool NoteValue(CSetEvent& event, const Text& kind, const Text& value) {
    return Note(event, kind + event.GetTag() + u" {" + value + (event.IsValueValid() ? u"}" : u"} invalid"));
  }

  CCustomControlFactory controls_;
  std::unique_ptr<CParameterDescriptionFactory> descriptions_;
};

/// A control with all its areas in a window of 1000 x 700, a recording model and a fake DTM. Start binds them.
class ControlTest : public testing::Test {
 protected:
  static constexpr char16_t kFunctionCall[] = u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml'/>";
  static constexpr ControlIdentity kIdentity{
      u"Test.UICtrl", u"{0A6B1C52-33D7-4F0E-9B58-6E2F7A1D4C90}"_guid, {400, 300}};

  explicit ControlTest(const ControlIdentity& identity = kIdentity)
      : control(new CFdtActiveXImpl(identity, std::unique_ptr<IUIEditModel>(&model))) {
    Gui::Clock::Stop();
    CheckResult(control->CreateIn(top));
    CheckResult(control->GetWindow(&window));
    window.SetRect({0, 0, 1000, 700});
  }
  ~ControlTest() override {
    if (control) control->Close();
  }

  /// Whether the control accepts.
  bool Start() {
    VARIANT_BOOL accepted = VARIANT_FALSE;
    initResult = control->Init(u"id", kFunctionCall, static_cast<IDTMBaseServices*>(dtm.Get()), &accepted);
    isStarted_ = true;
    return accepted == VARIANT_TRUE;
  }
  IUIController& Controller() const { return control->GetController(); }

  /// Starts the control if need be, and loads a description with that inside its root element.
  void Load(const Text& content) {
    if (!isStarted_) Start();
    Controller().LoadLayoutDescription(u"<UILayoutDescription>" + content + u"</UILayoutDescription>");
  }
  /// Shows view 1 with these control elements, and forgets the events so far.
  IApplicationView& ShowView(const Text& controls, const Text& attributes = u"layoutManager='SingleColumnLayout'") {
    Load(u"<ApplicationArea enableIconTooltip='1'><GenericView viewId='1' " + attributes + u">" + controls +
         u"</GenericView></ApplicationArea>");
    Controller().ActivateView(1);
    Gui::Application::ProcessEvents();
    model.events.clear();
    return *Controller().FindView(1);
  }
  /// Hands ControlData elements to the active view.
  void Update(const Text& controlData) {
    Controller().UpdateView(Controller().GetActiveViewId(), u"<ViewData>" + controlData + u"</ViewData>");
  }

  /// All that is shown of a kind, with any name or with that one.
  std::vector<Gui::Thing> All(const Text& kind, const Text& name = {}) const {
    std::vector<Gui::Thing> things = Gui::DescribeScreen(window);
    std::erase_if(things, [&](const Gui::Thing& t) { return t.kind != kind || (!name.empty() && t.name != name); });
    return things;
  }
  /// The first of them; without one, a thing without a window.
  Gui::Thing Find(const Text& kind, const Text& name = {}) const {
    const std::vector<Gui::Thing> things = All(kind, name);
    return things.empty() ? Gui::Thing() : things.front();
  }

  const Apartment apartment;
  const Gui::Application application{Gui::Application::Screen::Offscreen};
  const Gui::Owned<Gui::Panel> top = Gui::Panel::CreateTopLevel(u"Test", {1000, 700});
  const ComPtr<FakeControlDtm> dtm = new FakeControlDtm;
  /// Belongs to the control.
  RecordingModel& model = *new RecordingModel;
  ComPtr<CFdtActiveXImpl> control;
  Gui::Window window;
  HRESULT initResult = S_OK;

 private:
  bool isStarted_ = false;
};
