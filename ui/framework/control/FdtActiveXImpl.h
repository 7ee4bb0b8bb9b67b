#pragma once

#include "interfaces/FdtDtm.h"
#include "platform/windows/IEmbeddedControl.h"
#include "ui/framework/control/ControlIdentity.h"
#include "ui/framework/control/UIController.h"
#include "ui/framework/model/EditModelBase.h"

/// The frame of every control: it has the windows, binds the edit model to the DTM, and is the one door through which
/// calls, notifications and the handlers of windows come in.
class CFdtActiveXImpl : public ComObject<IUpdateUI, IDtmActiveXControl, IEmbeddedControl> {
 public:
  CFdtActiveXImpl(const ControlIdentity& identity, std::unique_ptr<IUIEditModel> model);

  IUIController& GetController() { return controller_; }

  HRESULT QueryInterface(const GUID& iid, void** object) override;

  HRESULT GetExtent(Gui::Size* extent) override;
  HRESULT CreateIn(const Gui::Window& parent) override;
  HRESULT GetWindow(Gui::Window* window) override;
  /// A control that was not prepared for it lets go of the DTM without a question.
  HRESULT Close() override;

  /// Needs the window. Accepted means registered with the DTM; without the data set the control only shows.
  HRESULT Init(const Text& invokeId, const Text& functionCall, IUnknown* dtm, VARIANT_BOOL* accepted) override;
  /// Refuses while the control starts, and while the user has not answered an earlier request.
  HRESULT PrepareToRelease(VARIANT_BOOL* accepted) override;
  HRESULT UpdateUI(std::int32_t kind, const Variant& data) override;

 protected:
  ~CFdtActiveXImpl() override;

 private:
  enum class Life { New, Starting, Running, Released };

  /// Runs what comes in from outside. The control stays alive meanwhile, whoever lets go of it; a failure is logged,
  /// and answered as E_FAIL.
  HRESULT Enter(const Gui::Callback& work);
  void Register();
  void Start(const ComPtr<IUnknown>& dtm, const Text& functionCall);
  void RefreshDtmInfo();
  /// Commits what the user is typing, and asks the model.
  bool MayClose();
  /// Shuts the model down, and gives registration and data set back.
  void Unbind();
  void OnDestroy();

  const ControlIdentity identity_;
  const std::unique_ptr<IUIEditModel> model_;
  CUIController controller_;
  FrameParts parts_{controller_};

  Life life_ = Life::New;
  ComPtr<IDTMBaseServices> services_;
  Text invokeId_;
  bool hasDataSet_ = false;
  bool isModelStarted_ = false;
  bool isAskedToClose_ = false;
  bool usesIcons_ = false;
  int depth_ = 0;  ///< of Enter
};
