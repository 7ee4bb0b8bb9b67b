#pragma once

#include <functional>
#include <map>
#include <optional>

#include "dtm/DeviceModel/IDeviceTables.h"
#include "dtm/foundation/Threading.h"

class CCommunicationService;
class CFFIdentificationService;
class CParameters;
class CTransferImage;
class CVirtualMemory;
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
///
/// A transfer works on an image of its own. What the user edits meanwhile stays an edit; what the user applies
/// meanwhile is in the data set afterwards, whatever the result, and makes that another than the device's.
class CTransferService {
 public:
  using OnSuccess = std::function<void(const CTransferImage&)>;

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
  /// throws. Meanwhile the data set is the selected store. After a success the callback gets what the device has now.
  TransferResult Perform(const Text& invokeId, const OnSuccess& onSuccess = {}) noexcept;

 protected:
  CTransferService(const CUpDownLoadEnvironment& environment, const char16_t* titleKey)
      : environment_(environment), titleKey_(titleKey) {}

  /// The data set's edit round in which the transfer begins; nothing when the user does not want it.
  virtual std::optional<std::uint32_t> PrepareDataSet() = 0;
  /// Takes the preparation back.
  virtual void RestoreDataSet(std::uint32_t /*editRound*/) {}
  virtual std::size_t GetItemCount() const = 0;
  /// False when the device refuses. Whatever is thrown ends the transfer and is logged.
  virtual bool TransferItem(std::size_t item) = 0;
  /// Called after the items, however far they got.
  virtual void Conclude(TransferResult result, std::uint32_t editRound) = 0;

  CVirtualMemory& GetDataSet() const;
  void ReportProgress(std::size_t percent);

  const CUpDownLoadEnvironment environment_;

 private:
  struct Requested {
    std::uint32_t editRound = 0;
    bool isCanceled = false;
  };

  Requested GetRequest(const Text& invokeId) const;
  TransferResult TransferItems(const Text& invokeId, CTransferImage& image);

  const char16_t* const titleKey_;

  mutable Threading::CCriticalSection lock_;
  std::map<Text, Requested> requests_;  ///< queued or running, by invoke id; under the lock
};
