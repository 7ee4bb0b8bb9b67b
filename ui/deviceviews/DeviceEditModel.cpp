/*
 * Wraps the calls to the DTM's services that device controls share, and fills the common areas of
 * the frame from the answers. ConnectParameters comes first, since edit sessions go through the
 * access that it obtains. Named values that cannot be had come back empty, whereas failed calls
 * for sessions, DTM information and messages are raised by CheckResult.
 */
#include "ui/deviceviews/DeviceEditModel.h"

#include "dtm/foundation/Conversions.h"
#include "ui/framework/model/Areas.h"

void CDeviceEditModel::ConnectParameters() {
  parameterAccess_ = services_.Query<IParameterAccess>();
  if (!parameterAccess_) return;
  parameterDescriptionFactory_ = std::make_unique<CParameterDescriptionFactory>(parameterAccess_);
  // The controller gets a bare pointer. The model keeps the ownership, so the factory must live as
  // long as the controller uses it.
  GetController().SetParameterDescriptionFactory(parameterDescriptionFactory_.get());
}

bool CDeviceEditModel::ManageEditSession(std::int32_t command, const Text& text) const {
  VARIANT_BOOL result = VARIANT_FALSE;
  CheckResult(parameterAccess_->ManageEditSession(applicationCode_, command, text, &result));
  return result == VARIANT_TRUE;
}

Text CDeviceEditModel::GetItem(const Text& name) const {
  Variant value;
  // A failed call is no error here: the empty text tells callers that there is no such value.
  return Succeeded(services_->GetItem(name, &value)) ? value.ToText() : Text();
}

std::optional<std::uint32_t> CDeviceEditModel::GetNumberItem(const Text& name) const {
  try {
    return CConversions::ToUInt32(GetItem(name));
  } catch (...) {
    // A text that cannot be converted ends here, so callers need not catch anything.
    return std::nullopt;
  }
}

bool CDeviceEditModel::IsNeeded(const Text& name) const {
  const Text answer = GetItem(name);
  // An item that the DTM does not know arrives here as empty text and gives true, so a step is
  // left out only on an explicit no.
  return answer.empty() || CConversions::ToBool(answer);
}

void CDeviceEditModel::SetItem(const Text& name, const Variant& value) const {
  VARIANT_BOOL accepted = VARIANT_FALSE;
  services_->SetItem(name, value, &accepted);
}

DtmInfo CDeviceEditModel::GetDtmInfo() const {
  Text document;
  CheckResult(services_->GetDTMInfo(&document));
  return DtmInfo(document);
}

// The reported state is compared first, so other states cost no call to the DTM. If
// "CommunicationSet" is reported but the DTM's own document already says "Configured", the answer
// is false.
bool CDeviceEditModel::AwaitsConnection(const Text& state) const {
  // The DTM also passes this state when the frame takes the communication back, which may be over by now. A check
  // would fail then, and the user who has just disconnected would be told so.
  return state == u"CommunicationSet" && GetDtmInfo().state != u"Configured";
}

void CDeviceEditModel::SetupIdentificationArea() const {
  IIdentificationArea& area = GetController().GetIdentificationArea();
  area.SetCompanyLogoFromFile(GetItem(u"CompanyLogoPath"));
  area.SetDevicePictureFromFile(GetItem(u"DeviceImagePath"));
  area.SetDeviceDescription(GetItem(u"DeviceCategory"));
  area.SetManufacturer(GetItem(u"Manufacturer"));
  area.SetHomePageLink(GetItem(u"CompanyHomePageURL"));
}

void CDeviceEditModel::SetActionButton(int action, const Text& labelKey) const {
  IActionArea& actions = GetController().GetActionArea();
  const Text label = GetText(labelKey);
  // AddButton returns false for a button that exists, and then only its text is set. The same call
  // can thus renew the label in another language.
  if (!actions.AddButton(action, label)) actions.SetButtonText(action, label);
}

void CDeviceEditModel::SetupDirectModeAreas() const {
  // The button has to be added before it can be enabled below.
  SetActionButton(Actions::kClose, u"BUTTON_LABEL_CLOSE");
  IActionArea& actions = GetController().GetActionArea();
  actions.EnableButton(Actions::kClose, true);
  actions.ShowHelpButton(true);

  IStatusArea& status = GetController().GetStatusArea();
  status.SetDataSourceState(IStatusArea::DataSource::Device);
  status.ShowDirectMode(true);
}

void CDeviceEditModel::ShowMessage(EMessageType type, const Text& key) const {
  // Queried for each message, so nothing is held between calls.
  if (const auto user = GetUserInteraction()) {
    CheckResult(user->ShowMessage(type, GetText(messageTitleKey_), GetText(key)));
  }
}

std::optional<EMessageAnswer> CDeviceEditModel::Ask(const Text& key, EMessageButtons buttons,
                                                    EDefaultButton defaultButton) const {
  const auto user = GetUserInteraction();
  if (!user) return std::nullopt;
  // Stands if the call succeeds without giving an answer. Nothing is returned only when there is
  // no one to ask; a failed question raises its error instead.
  std::int32_t answer = kAnswerNone;
  CheckResult(
      user->ShowQuestion(kMessageQuestion, GetText(messageTitleKey_), GetText(key), buttons, defaultButton, &answer));
  return static_cast<EMessageAnswer>(answer);
}
