/*
 * Takes a control from New through Starting and Running to Released, and binds its edit model to
 * the DTM on the way. CreateIn makes the windows, Init registers with the DTM and starts the
 * model, and PrepareToRelease or Close undoes this through Unbind. Work runs inside Enter, which
 * may be nested, because calls to the DTM and to window handlers can lead back in. Code after such
 * a call therefore checks again whether the window and the life state are still what they were.
 */
#include "ui/framework/control/FdtActiveXImpl.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/StringUtilities.h"
#include "ui/framework/util/GlobalUtilities.h"
#include "ui/framework/util/SharedIcons.h"

namespace {

constexpr char16_t kFunctionCallSchema[] = u"x-schema:DTMFunctionCallSchema.xml";

struct UpdateUIInfo {
  std::int32_t kind;
  Text text;
};

}  // namespace

CFdtActiveXImpl::CFdtActiveXImpl(const ControlIdentity& identity, std::unique_ptr<IUIEditModel> model)
    : identity_(identity), model_(std::move(model)) {
  // A control has no log file; its failures go to standard error.
  GetLogger().LogToStandardError(1);
  controller_.Attach(parts_);
  controller_.SetUiInstanceId(identity_.progId);
}

CFdtActiveXImpl::~CFdtActiveXImpl() { Close(); }

HRESULT CFdtActiveXImpl::QueryInterface(const GUID& iid, void** object) {
  // IUICtrl adds nothing to IDispatch.
  return ComObject::QueryInterface(iid == identity_.interfaceId ? IDispatch::IID : iid, object);
}

HRESULT CFdtActiveXImpl::Enter(const Gui::Callback& work) {
  // Holds a reference until the end, so a release during the work can't destroy the object under
  // the running code.
  const ComPtr<IUpdateUI> self(this);
  HRESULT result = S_OK;
  ++depth_;
  try {
    work();
  } catch (...) {
    // No exception may cross a COM boundary or a window procedure, so every one ends here.
    LogCaughtException(identity_.progId);
    result = E_FAIL;
  }
  // Only the outermost call, with no event in progress, may delete destroyed objects; code further
  // up the stack could still be using them.
  if (depth_ == 1 && !controller_.IsProcessingEvent()) controller_.DeleteDestroyed();
  --depth_;
  return result;
}

HRESULT CFdtActiveXImpl::GetExtent(Gui::Size* extent) {
  if (!extent) return E_POINTER;
  *extent = Gui::FromDialogUnits(identity_.extent);
  return S_OK;
}

HRESULT CFdtActiveXImpl::GetWindow(Gui::Window* window) {
  if (!window) return E_POINTER;
  *window = parts_.window;
  return S_OK;
}

HRESULT CFdtActiveXImpl::CreateIn(const Gui::Window& parent) {
  // usesIcons_ also tells that windows were already made, since life_ stays New until Init.
  if (!parent || life_ != Life::New || usesIcons_) return E_UNEXPECTED;
  return Enter([&] {
    // Set before the work, so that OnDestroy releases the icons even if creating the windows
    // throws.
    usesIcons_ = true;
    CSharedIcons::Initialize();
    parts_.Create(parent);
    // Window handlers thereby get the same hold on the object and the same catching of exceptions
    // as calls from outside.
    parts_.window.SetHandlerGuard([this](const Gui::Callback& handler) { Enter(handler); });
    parts_.window.Resize(Gui::FromDialogUnits(identity_.extent));
    controller_.GetUpdateQueue().Open(parts_.window);
  });
}

HRESULT CFdtActiveXImpl::Close() {
  // A start that waits further up the stack goes on taking things from the DTM: it gives them back itself.
  const HRESULT unbound = life_ == Life::Starting ? S_OK : Enter([this] { Unbind(); });
  // Runs even when unbinding failed; the earlier failure is the one returned.
  const HRESULT destroyed = Enter([this] { OnDestroy(); });
  return Failed(unbound) ? unbound : destroyed;
}

void CFdtActiveXImpl::OnDestroy() {
  controller_.ReleaseAll();
  parts_.window.Destroy();
  if (std::exchange(usesIcons_, false)) CSharedIcons::Release();
}

HRESULT CFdtActiveXImpl::Init(const Text& invokeId, const Text& functionCall, IUnknown* dtm, VARIANT_BOOL* accepted) {
  if (!accepted) return E_POINTER;
  *accepted = VARIANT_FALSE;
  // A missing DTM or a call of another schema is not an error: the result is S_OK, with accepted
  // left false.
  if (!dtm || !CStringUtilities::Contains(functionCall, kFunctionCallSchema)) return S_OK;
  if (!parts_.window || life_ != Life::New) return E_UNEXPECTED;

  return Enter([&] {
    // Notifications that arrive during the start wait in the queue if the control queues updates.
    const CUpdateQueue::Busy busy(controller_.GetUpdateQueue());
    life_ = Life::Starting;
    invokeId_ = invokeId;
    try {
      services_ = ComPtr<IUnknown>(dtm).Query<IDTMBaseServices>();
      if (services_) Register();
      // Registering calls out to the DTM, and a Close may have come in meanwhile and destroyed the
      // window.
      if (parts_.window) Start(dtm, functionCall);
    } catch (...) {
      Unbind();
      throw;
    }
    // Such a Close left the unbinding to this call.
    if (!parts_.window) return Unbind();
    life_ = Life::Running;
    *accepted = CConversions::ToVariantBool(static_cast<bool>(services_));
  });
}

void CFdtActiveXImpl::Register() {
  parts_.texts.SetDtmBaseServices(services_);
  VARIANT_BOOL granted = VARIANT_FALSE;
  CheckResult(services_->RegisterActiveXControl(identity_.progId, invokeId_, static_cast<IDtmActiveXControl*>(this),
                                                VARIANT_TRUE, &granted));
  // Remembered for Unbind, which tells the DTM whether the data set comes back with the
  // registration.
  hasDataSet_ = granted == VARIANT_TRUE;
  controller_.SetWriteEnabled(hasDataSet_);
}

void CFdtActiveXImpl::Start(const ComPtr<IUnknown>& dtm, const Text& functionCall) {
  const Gui::UpdateLock lock(parts_.window);
  RefreshDtmInfo();
  model_->Init(controller_, dtm, invokeId_, identity_.progId);
  model_->SetFunctionCall(functionCall);
  controller_.SetEditModel(model_.get());
  // Set before the call, so that a Start that throws halfway is still followed by Shutdown.
  isModelStarted_ = true;
  model_->Start();

  parts_.LayOut();
  const double ratio = controller_.GetNavigationAreaWidthRatio();
  // A ratio of 0 means that the fixed width applies. Otherwise 0.25 of a window 800 wide puts the
  // splitter at 200.
  parts_.splitter.SetPosition(ratio == 0 ? controller_.GetNavigationAreaWidth()
                                         : static_cast<int>(ratio * parts_.window.ClientSize().width));
  const Gui::Tree tree = parts_.navigation.GetTree();
  if (const auto roots = tree.ChildrenOf(Gui::kNoItem); !roots.empty()) tree.Select(roots.front());
  tree.SetFocus();
}

void CFdtActiveXImpl::RefreshDtmInfo() {
  Text document;
  if (!services_ || Failed(services_->GetDTMInfo(&document))) return;
  const XmlDocument info = CGlobalUtilities::LoadXmlDocument(document);
  if (!info) return;
  const auto value = [&info](const char16_t* path) { return CGlobalUtilities::GetXmlValue(info, path); };

  parts_.identification.SetDeviceName(parts_.texts.GetTextOrKey(value(u"//@name")));
  if (const Text description = value(u"//@deviceDescription"); !description.empty()) {
    parts_.identification.SetDeviceDescription(parts_.texts.GetTextOrKey(description));
  }
  // Unlike CStatusArea::UpdateUI, an absent state isn't skipped here but counts as Disconnected.
  const ConnectionState state = CStatusArea::ConnectionStateFromName(value(u"//@state"));
  parts_.status.SetConnectionState(state);
  controller_.SetDtmState(state);
  parts_.status.SetDataSetStateByName(value(u"//@dataSetState"));
  const Text userLevel = value(u"//@userLevel");
  controller_.SetUserLevel(userLevel);
  parts_.status.SetUserRoleByName(userLevel);
  model_->SetUserLevel(userLevel);
  controller_.SetPrivateDialogEnabled(value(u"//@isPrivateDialogEnabled") == u"1");
}

HRESULT CFdtActiveXImpl::UpdateUI(std::int32_t kind, const Variant& data) {
  if (life_ == Life::Released) return S_OK;
  return Enter([&] {
    // The text is taken out of the variant now, because a queued update runs after the caller has
    // returned.
    const UpdateUIInfo info{kind, data.ToText()};
    CUpdateQueue& queue = controller_.GetUpdateQueue();
    // A queue that isn't empty also forces queuing, or this notification would overtake earlier
    // ones.
    if (identity_.queuesUpdates && (queue.IsBusy() || !queue.IsEmpty())) {
      queue.Post([this, info] { controller_.UpdateUI(info.kind, info.text); });
    } else {
      controller_.UpdateUI(info.kind, info.text);
    }
  });
}

HRESULT CFdtActiveXImpl::PrepareToRelease(VARIANT_BOOL* accepted) {
  if (!accepted) return E_POINTER;
  *accepted = VARIANT_FALSE;
  // A control that is New or already Released has nothing to ask and accepts at once.
  if (life_ == Life::Starting || (life_ == Life::Running && isAskedToClose_)) return S_OK;
  return Enter([&] {
    if (life_ == Life::Running) {
      const CUpdateQueue::Busy busy(controller_.GetUpdateQueue());
      if (!MayClose()) return;
      Unbind();
    }
    *accepted = VARIANT_TRUE;
  });
}

bool CFdtActiveXImpl::MayClose() {
  const CAutoFlag asked(isAskedToClose_);
  const Gui::Window focus = parts_.window.FocusedWindow();
  // Leaving the field commits its text, which can run handlers; so the life state is checked again
  // before the model is asked.
  focus.ClearFocus(Gui::FocusLoss::Left);
  if (life_ != Life::Running || model_->CanClose()) return true;
  focus.SetFocus();  // the user goes on where he was
  return false;
}

void CFdtActiveXImpl::Unbind() {
  // First of all, so that notifications coming in during the shutdown are turned away by UpdateUI.
  life_ = Life::Released;
  controller_.GetUpdateQueue().Close();
  parts_.window.Enable(false);
  try {
    if (std::exchange(isModelStarted_, false)) model_->Shutdown();
  } catch (...) {
    LogCaughtException(identity_.progId);  // the data set must go back all the same
  }
  controller_.SetEditModel(nullptr);
  controller_.SetWriteEnabled(false);
  // Emptying the member before the call keeps a nested or second Unbind from unregistering twice.
  // The exchanged flags do the same for Shutdown and the data set.
  if (const ComPtr<IDTMBaseServices> services = std::exchange(services_, nullptr)) {
    VARIANT_BOOL done = VARIANT_FALSE;
    services->UnregisterActiveXControl(invokeId_, CConversions::ToVariantBool(std::exchange(hasDataSet_, false)),
                                       &done);
  }
}
