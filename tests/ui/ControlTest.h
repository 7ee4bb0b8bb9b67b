#pragma once

#include <gmock/gmock.h>

#include "dtm/foundation/Conversions.h"
#include "platform/com/Apartment.h"
#include "platform/windows/Application.h"
#include "platform/windows/Screen.h"
#include "ui/framework/control/FdtActiveXImpl.h"
#include "ui/framework/controls/CustomControlFactory.h"
#include "ui/framework/controls/descriptors/ParameterDescriptionFactory.h"

/// A DTM that answers what a test has put into it, and notes what is asked of it.
class FakeControlDtm : public ComObject<IDTMBaseServices, IParameterAccess> {
 public:
  struct Description {
    std::int32_t kind = kNoDescription;
    Text controlData = u"<ControlData />";
  };

  Text info = u"<DTMInfo name='VXM' state='Online' userLevel='planningEngineer' isPrivateDialogEnabled='1'/>";
  bool grantsDataSet = true;
  std::map<Text, Text> texts;
  std::map<Text, Variant> items;
  std::map<std::uint32_t, Description> parameters;
  Text layout, viewData;
  std::map<std::uint32_t, Text> viewLayouts;
  /// The answer to every value.
  Text refusal;
  /// The calls that change something, such as "write 5".
  std::vector<Text> calls;

  HRESULT CloseRequest(const Text& invokeId) override { return Note(u"close " + invokeId); }
  HRESULT GetText(const Text& key, Text* text) override {
    return Give(text, texts.contains(key) ? texts[key] : u"##" + key);
  }
  HRESULT LockDataSet(VARIANT_BOOL* locked) override { return Note(u"lock", locked); }
  HRESULT UnlockDataSet(VARIANT_BOOL* unlocked) override { return Note(u"unlock", unlocked); }
  HRESULT GetVersionInfo(Text*) override { return E_NOTIMPL; }
  HRESULT GetDTMInfo(Text* document) override { return Give(document, info); }
  HRESULT GetItem(const Text& name, Variant* value) override { return Give(value, items[name]); }
  HRESULT SetItem(const Text& name, const Variant& value, VARIANT_BOOL* accepted) override {
    return Note(name + u" " + value.ToText(), accepted);
  }
  HRESULT RegisterActiveXControl(const Text& progId, const Text& invokeId, IUnknown*, VARIANT_BOOL,
                                 VARIANT_BOOL* granted) override {
    *granted = CConversions::ToVariantBool(grantsDataSet);
    return Note(u"register " + progId + u" " + invokeId);
  }
  HRESULT UnregisterActiveXControl(const Text& invokeId, VARIANT_BOOL unlock, VARIANT_BOOL* done) override {
    return Note(u"unregister " + invokeId + (unlock ? u" and unlock" : u""), done);
  }

  HRESULT GetLayoutDescription(const Text&, std::int32_t, Text* result) override { return Give(result, layout); }
  HRESULT GetViewLayoutDescription(const Text&, std::int32_t, std::int32_t viewId, Text* result) override {
    return Give(result, viewLayouts[viewId]);
  }
  HRESULT GetViewDataForUser(const Text&, std::int32_t, std::int32_t, Text* data) override {
    return Give(data, viewData);
  }
  HRESULT GetViewData(std::int32_t, const Text&, Text* data) override { return Give(data, viewData); }
  HRESULT GetParameterDescription(std::int32_t, std::int32_t id, std::int32_t* kind, Text* controlData) override {
    *kind = parameters[id].kind;
    return Give(controlData, parameters[id].controlData);
  }
  HRESULT SetEngineeringValue(std::int32_t, std::int32_t id, const Text& value, Text* error) override {
    *error = refusal;
    return Note(u"set " + CConversions::ToString(id) + u" " + value);
  }
  HRESULT ReadRequest(std::int32_t, const Text&, std::int32_t id, VARIANT_BOOL, VARIANT_BOOL* queued) override {
    return Note(u"read " + CConversions::ToString(id), queued);
  }
  HRESULT WriteRequest(std::int32_t, const Text&, std::int32_t id, VARIANT_BOOL, VARIANT_BOOL* queued) override {
    return Note(u"write " + CConversions::ToString(id), queued);
  }
  HRESULT CancelReadRequests(const Text&, VARIANT_BOOL, VARIANT_BOOL* done) override {
    return Note(u"cancel reads", done);
  }
  HRESULT CancelWriteRequests(const Text&, VARIANT_BOOL, VARIANT_BOOL* done) override {
    return Note(u"cancel writes", done);
  }
  HRESULT ManageEditSession(std::int32_t, std::int32_t command, const Text& text, VARIANT_BOOL* result) override {
    *result = VARIANT_FALSE;
    return Note(u"command " + CConversions::ToString(command) + u" " + text);
  }
  HRESULT GetFunctionState(const Text&, std::int32_t*) override { return E_NOTIMPL; }

 protected:
  template <typename T>
  static HRESULT Give(T* result, const std::type_identity_t<T>& value) {
    *result = value;
    return S_OK;
  }
  HRESULT Note(const Text& call, VARIANT_BOOL* answer = nullptr) {
    calls.push_back(call);
    return answer ? Give(answer, VARIANT_TRUE) : S_OK;
  }
};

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
