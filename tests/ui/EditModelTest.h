/*
 * Runs a control with the edit model given as the template argument against a fake DTM that can
 * also ask the user and run methods. The constructor fills the fake with layouts, data and items,
 * then creates the control and fetches its window; Init or Start afterwards connects the DTM.
 * Tests change the fake, send a notice with Notify, act through Click and Enter, and read the
 * outcome from the screen or from TakeCalls. The fake's switches are read at each call, so a test
 * may turn them at any time.
 */
#pragma once

#include <set>

#include "interfaces/UserMessages.h"
#include "platform/text/Format.h"
#include "tests/ui/ControlTest.h"
#include "ui/deviceviews/MethodProxy.h"
#include "ui/framework/model/Areas.h"

/// A fake DTM that also has a user to ask, methods, and actions around edits.
class FakeMethodDtm final : public FakeControlDtm, public IUserInteraction, public IMethodInteraction {
 public:
  // Handed out by ShowQuestion at once; no user is waited for.
  std::int32_t answer = kAnswerNone;
  /// The edit-session commands whose result is true.
  std::set<std::int32_t> queuedCommands;
  // With queuesMethods off, InvokeMethod still succeeds and is noted, but reports the method as
  // not queued. With showsMessages off, ShowMessage fails and leaves no note.
  bool queuesMethods = true, showsMessages = true;
  /// The edit-session command that fails.
  std::optional<std::int32_t> failingCommand;

  // Answers for the two added interfaces and leaves the others to the base. The casts matter: each
  // interface is a base of its own with its own address inside the object, so the pointer must be
  // the one that belongs to the interface asked for.
  HRESULT QueryInterface(const GUID& iid, void** object) override {
    if (iid != IUserInteraction::IID && iid != IMethodInteraction::IID) {
      return FakeControlDtm::QueryInterface(iid, object);
    }
    *object = iid == IUserInteraction::IID ? static_cast<void*>(static_cast<IUserInteraction*>(this))
                                           : static_cast<IMethodInteraction*>(this);
    // The caller gets a reference of its own and has to release it.
    AddRef();
    return S_OK;
  }
  // Both interfaces bring their own AddRef and Release. Sending them to the base keeps one count
  // for the whole object, whichever pointer it is held by.
  std::uint32_t AddRef() override { return FakeControlDtm::AddRef(); }
  std::uint32_t Release() override { return FakeControlDtm::Release(); }

  HRESULT ManageEditSession(std::int32_t application, std::int32_t command, const Text& text,
                            VARIANT_BOOL* result) override {
    // Called for its note and for setting the result to false. A failing command is therefore
    // logged too and leaves false behind, even if it is also among the queued ones. An empty
    // failingCommand equals no number, so then nothing fails.
    FakeControlDtm::ManageEditSession(application, command, text, result);
    if (command == failingCommand) return E_FAIL;
    return Give(result, CConversions::ToVariantBool(queuedCommands.contains(command)));
  }
  HRESULT ShowMessage(std::int32_t, const Text&, const Text& message) override {
    return showsMessages ? Note(u"message " + message) : E_FAIL;
  }
  HRESULT ShowQuestion(std::int32_t, const Text&, const Text& message, std::int32_t, std::int32_t,
                       std::int32_t* result) override {
    *result = answer;
    return Note(u"question " + message);
  }
  HRESULT InvokeMethod(const Text&, const Text& methodId, VARIANT_BOOL* queued) override {
    *queued = CConversions::ToVariantBool(queuesMethods);
    return Note(u"invoke " + methodId);
  }
  HRESULT CancelMethod(const Text&, VARIANT_BOOL* done) override { return Note(u"cancel method", done); }
  HRESULT SetMethodResponse(const Text& response, VARIANT_BOOL* done) override {
    return Note(u"respond " + response, done);
  }
};

/// A control with a real edit model and a fake DTM. Its tree has the views 1 to 30, of which 1 is the root; each shows
/// the parameter 5, and a button that starts the method "calibrate".
template <typename Model>
class EditModelTest : public testing::Test {
 protected:
  /// A step of a method: an entry, and a button.
  static constexpr char16_t kStep[] =
      u"<MethodPage><ApplicationArea><GenericView viewId='1' layoutManager='SingleColumnLayout'>"
      "<FdtTextControl id='1' tag=\"it's\" enabled='1'/><FdtButtonControl id='2' tag='ok' label='Go' actionId='1'/>"
      "</GenericView></ApplicationArea><ControlData tag=\"it's\" value='1' enabled='1'/>"
      "<Response clicked=''><Value tag=\"it's\" value='1'/></Response></MethodPage>";

  EditModelTest() {
    Gui::Clock::Stop();
    Text entries;
    for (ViewId id = 1; id <= 30; ++id) {
      // View 1 is the root entry itself, so only the views 2 to 30 become entries below it, 29 in
      // all.
      if (id > 1) entries += Format(u"<Entry assignedApplicationViewId='%u'/>", id);
      SetView(id,
              u"<FdtTextControl id='1' tag='5'/>"
              "<FdtButtonControl id='2' tag='calibrate' label='Calibrate' actionId='1' enabled='1'/>");
    }
    dtm->layout = u"<Layout><NavigationArea><Entry assignedApplicationViewId='1' tag='RootItem'>" + entries +
                  u"</Entry></NavigationArea><ApplicationArea><GenericView viewId='0'/></ApplicationArea></Layout>";
    // The parameter and the items are in place before the control is created, so it cannot meet a
    // half-filled fake.
    SetParameter(u"value='1' enabled='1' refreshing='1'");
    dtm->items = {{u"IsIdentityCheckNeeded", u"0"}, {u"IsConsistencyUploadNeeded", u"0"}};
    CheckResult(control->CreateIn(top));
    CheckResult(control->GetWindow(&window));
    window.SetRect({0, 0, 1000, 700});
  }
  // Closes the control while the DTM, the top window and the application still exist; the members
  // go only after this body.
  ~EditModelTest() override { control->Close(); }

  // View 7, for example, gets the help context 2007, while the root view gets 0.
  void SetView(ViewId id, const Text& controls) {
    dtm->viewLayouts[id] = Format(
        u"<Layout><ApplicationArea><GenericView viewId='%u' helpContextId='%u' "
        "layoutManager='SingleColumnLayout'>%s</GenericView></ApplicationArea></Layout>",
        id, id > 1 ? 2000 + id : 0, controls);
  }
  // Puts the same element into the answer for the single parameter and into the data of the view,
  // so that both ways of asking agree. Each call replaces both, so attributes left out are gone.
  void SetParameter(const Text& attributes) {
    const Text data = u"<ControlData tag='5' parameterID='5' " + attributes + u"/>";
    dtm->parameters[5] = {kStringDescription, data};
    dtm->viewData = u"<ViewData>" + data + u"</ViewData>";
  }

  // Returns the plain result, so that a test can look at a failure itself, and drops the accepted
  // flag. Start is the checked form, which also works off the waiting events.
  HRESULT Init() {
    VARIANT_BOOL accepted = VARIANT_FALSE;
    return control->Init(u"id", u"x-schema:DTMFunctionCallSchema.xml", static_cast<IDTMBaseServices*>(dtm.Get()),
                         &accepted);
  }
  void Start() {
    CheckResult(Init());
    Gui::Application::ProcessEvents();
  }
  // Gives the control's own answer: false means that it declined, which is not the same as a
  // failed call.
  bool Release() {
    VARIANT_BOOL accepted = VARIANT_FALSE;
    CheckResult(control->PrepareToRelease(&accepted));
    return accepted == VARIANT_TRUE;
  }
  IUIController& Controller() const { return control->GetController(); }
  void Select(ViewId id) { Controller().GetNavigationArea().SelectView(id); }
  void Notify(std::int32_t kind, const Text& text = {}) {
    CheckResult(control->UpdateUI(kind, text));
    Gui::Application::ProcessEvents();
  }

  /// Whether something new in the frame fails to get painted.
  bool IsFrameFrozen() const {
    // Puts a small canvas on the frame, raises it and lets the events run; if its paint handler
    // was not called by then, the frame is frozen. The canvas goes when the method returns, before
    // the flag that its handler writes to.
    bool painted = false;
    const Gui::Owned<Gui::Canvas> probe =
        Gui::Canvas::Create(Controller().GetFrameWindow(), {0, 0, 10, 10}, Gui::Canvas::Kind::Led);
    probe.OnPaint([&](Gui::Surface&) { painted = true; });
    probe.Raise();
    Gui::Application::ProcessEvents();
    return !painted;
  }

  /// The first thing of a kind with that name, text or tooltip; without one, a thing without a window.
  Gui::Thing Find(const Text& kind, const Text& what) const {
    // Compares whole texts, not parts of them. An empty search text matches a thing as soon as its
    // name, text or tooltip is empty.
    for (const Gui::Thing& thing : Gui::DescribeScreen(window)) {
      if (thing.kind == kind && (thing.name == what || thing.text == what || thing.tip == what)) return thing;
    }
    return {};
  }
  void Click(const Text& button) { ASSERT_TRUE(Gui::User::Click(Find(u"button", button).window)) << button; }
  // A failed assertion leaves only this helper: Return is then not pressed, but the calling test
  // goes on.
  void Enter(const Text& field, const Text& text) {
    ASSERT_TRUE(Gui::User::Type(Find(u"edit", field).window, text)) << field;
    Gui::User::Key(window, u"Return");
  }
  /// Takes all calls so far, and gives those that begin with one of the texts.
  std::vector<Text> TakeCalls(std::initializer_list<const char16_t*> starts = {u""}) {
    // The log is emptied before it is filtered, so calls that match no start are lost to later
    // checks. From "set 5 2" and "lock", asking for "set" gives the first and discards the second.
    // The default start is empty, which begins every text, so all calls are kept.
    std::vector<Text> calls = std::exchange(dtm->calls, {});
    std::erase_if(calls, [&](const Text& call) {
      return std::ranges::none_of(starts, [&](const char16_t* start) { return call.starts_with(start); });
    });
    return calls;
  }

  // The order of the members matters, as they are built from top to bottom and destroyed from
  // bottom to top: the apartment and the application come before, and outlast, the windows and COM
  // objects.
  const Apartment apartment;
  const Gui::Application application{Gui::Application::Screen::Offscreen};
  const Gui::Owned<Gui::Panel> top = Gui::Panel::CreateTopLevel(u"Test", {1000, 700});
  const ComPtr<FakeMethodDtm> dtm = new FakeMethodDtm;
  const ComPtr<CFdtActiveXImpl> control = new CFdtActiveXImpl(Model::kIdentity, std::make_unique<Model>());
  Gui::Window window;
};
