#pragma once

#include <functional>
#include <map>

#include "dtm/DeviceModel/IDeviceTables.h"
#include "dtm/foundation/Threading.h"

class CCommunicationService;
class CFFIdentificationService;
class CParameters;
class ICommonServices;
class IDTMNotification;
class IDTMStatus;
class IPersistenceManager;

/// What transfers use of the device model and of its DTM. All of it must live longer.
struct CUpDownLoadEnvironment {
  CParameters& parameters;
  CCommunicationService& communication;
  const CFFIdentificationService& identification;
  ICommonServices& services;
  IDTMNotification& notification;
  IDTMStatus& status;
  IPersistenceManager& dataSet;
};

enum class TransferResult {
  Succeeded,
  Refused,  ///< by the device, in one place at least; the rest was transferred
  Failed,
  Canceled,
};

/// Brings the data set to the device or fetches it from there, for a request of the frame. Requests are made and
/// canceled on the frame's thread while the worker performs them.
class CTransferService {
 public:
  CTransferService(const CTransferService&) = delete;
  CTransferService& operator=(const CTransferService&) = delete;
  virtual ~CTransferService() = default;

  /// Prepares the data set. False when the user does not want that: then the transfer must not be performed. From here
  /// to the end of the transfer it can be canceled under this id.
  bool Request(const Text& invokeId);
  /// The transfer will not be performed after all: the data set is as it was before the request. From any thread.
  void Withdraw(const Text& invokeId);
  /// Ends the transfer before its next item, or before its first one. False when it has ended or never was requested.
  bool Cancel(const Text& invokeId);
  /// Transfers everything to or from the data set, which must be locked, and publishes it. Shows the progress; never
  /// throws. Meanwhile the data set is the selected store.
  TransferResult Perform(const Text& invokeId) noexcept;

 protected:
  CTransferService(const CUpDownLoadEnvironment& environment, const char16_t* titleKey)
      : environment_(environment), titleKey_(titleKey) {}

  virtual bool PrepareDataSet() = 0;
  /// Takes the preparation back.
  virtual void RestoreDataSet() {}
  /// Called on the worker when the expected device is connected.
  virtual TransferResult Transfer(const Text& invokeId) = 0;

  /// Transfers the items from 0 to count - 1, each by a call that returns false when the device refuses, then completes
  /// the transfer unless it was canceled. Whatever is thrown ends it and is logged.
  TransferResult TransferItems(
      const Text& invokeId, std::size_t count, const std::function<bool(std::size_t item)>& transfer,
      const std::function<void()>& complete = [] {});
  void ReportProgress(std::size_t percent);

  const CUpDownLoadEnvironment environment_;

 private:
  bool IsCanceled(const Text& invokeId) const;

  const char16_t* const titleKey_;

  mutable Threading::CCriticalSection lock_;
  std::map<Text, bool> requests_;  ///< queued or running, by invoke id: whether they are canceled; under the lock
};
