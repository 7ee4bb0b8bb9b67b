#pragma once

#include "dtm/DeviceModel/communication/CommunicationService.h"
#include "dtm/FF/FFH1AccessSynchron.h"
#include "dtm/foundation/IUIManager.h"

class IDTMStatus;

/// Brings the device's commands to it over the fieldbus, each as one FMS read or write. What the device refuses goes to
/// the log, as a message to the user, and as an FFError document to all open controls.
class CFFCommunicationService final : public CCommunicationService {
 public:
  CFFCommunicationService(const CParameters& parameters, IDTMNotification& notification, ICommonServices& services,
                          IUIManager& controls, IDTMStatus& status, CFFH1AccessSynchron& access)
      : CCommunicationService(parameters, &notification, services, &controls), status_(status), access_(access) {}

  bool ExecuteCommand(const CFFCommand& command) override;
  /// Writes hexadecimal digits into one member of the object that the command reads. False when the device refuses or
  /// gives no answer, which the user is told.
  bool WriteMember(const CFFCommand& read, std::uint32_t subindex, const Text& data);

  /// An object of the device's management VFD, or a member of one, in hexadecimal digits. Nothing when the device
  /// refuses, which the user is told; code 512 when it gives no answer.
  std::optional<Text> FMSReadFromMIB(std::uint32_t index, std::uint8_t subindex = 0);
  /// Tells the user that what came of such an object is of no use.
  void ReportUnusableMIBObject(std::uint32_t index);

  /// Runs any other service, for those who do without its results when it fails: that is logged, shown to the user, and
  /// gives false like a refusal.
  bool Ask(const std::function<bool(CFFH1AccessSynchron&)>& service);

  // What a control wants to know from the device: all open controls get the answer as it comes, or an empty text.

  void PublishFMSStatus(const Text& vfdTag);
  void PublishFMSIdentify(const Text& vfdTag);
  void PublishFMSGetOd(const Text& vfdTag, bool allAttributes, bool startFlag, EOdIndexKind kind, std::uint32_t index);
  void PublishSMIdentify();
  template <typename Query>
  void PublishSMFindTag(const Query& query) {
    controls_->NotifyAll(UpdateKind::kFindTagResponse, access_.SMFindTagRaw(query));
  }

 private:
  struct Communicating;

  bool Read(const CFFCommand& command);
  bool Write(const CFFCommand& command);
  void ReportRefusal(const CFFCommand& command, const CErrorInfo& error);

  IDTMStatus& status_;
  CFFH1AccessSynchron& access_;
};
