#pragma once

#include <optional>

#include "interfaces/UserMessages.h"
#include "ui/deviceviews/DtmInfo.h"
#include "ui/framework/controls/descriptors/ParameterDescriptionFactory.h"
#include "ui/framework/model/EditModelBase.h"

/// What every control that shows the device's parameters asks of the DTM, and the parts of the frame that they fill
/// alike. A call that the DTM fails raises its COM error, one through an interface that it does not offer E_POINTER.
class CDeviceEditModel : public CEditModelBase2 {
 public:
  std::int32_t GetModelKind() const override { return applicationCode_; }
  /// Empty when the DTM does not offer it.
  ComPtr<IUserInteraction> GetUserInteraction() const { return services_.Query<IUserInteraction>(); }
  /// One of EditSessionCommands.h; the answer is the command's result.
  bool ManageEditSession(std::int32_t command, const Text& text = {}) const;

 protected:
  /// Messages and questions bear the text of the title's key.
  explicit CDeviceEditModel(EApplicationCode applicationCode, const char16_t* messageTitleKey = nullptr)
      : applicationCode_(applicationCode), messageTitleKey_(messageTitleKey) {}

  /// The first step of a start: gets the access to the parameters and, if the DTM offers it, gives the controller
  /// their descriptions.
  void ConnectParameters();

  /// A named value of the DTM; empty when it has none.
  Text GetItem(const Text& name) const;
  /// Nothing when the value is no unsigned number.
  std::optional<std::uint32_t> GetNumberItem(const Text& name) const;
  /// A named value such as "IsIdentityCheckNeeded". No answer counts as yes.
  bool IsNeeded(const Text& name) const;
  void SetItem(const Text& name, const Variant& value) const;

  DtmInfo GetDtmInfo() const;
  /// Whether a DTM that has reported this state is to be asked to connect and to check the device's identity.
  bool AwaitsConnection(const Text& state) const;

  void SetupIdentificationArea() const;
  /// Adds the button. One that is there only gets the label: the user may be pressing it.
  void SetActionButton(int action, const Text& labelKey) const;
  /// For controls that work on the device itself: the Close button, help, and the status panes that say so.
  void SetupDirectModeAreas() const;
  /// The frame closes the control some time later.
  void RequestClose() const { services_->CloseRequest(invokeId_); }

  /// Shows the text of a key and waits for the user. Without a way to him there is no message, and no answer.
  void ShowMessage(EMessageType type, const Text& key) const;
  std::optional<EMessageAnswer> Ask(const Text& key, EMessageButtons buttons, EDefaultButton defaultButton) const;

  static constexpr double kNavigationWidthRatio = 0.18;

  const EApplicationCode applicationCode_;
  ComPtr<IParameterAccess> parameterAccess_;                                   ///< empty when the DTM does not offer it
  std::unique_ptr<CParameterDescriptionFactory> parameterDescriptionFactory_;  ///< null then

 private:
  const Text messageTitleKey_;
};
