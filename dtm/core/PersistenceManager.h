#pragma once

#include <atomic>
#include <functional>
#include <vector>

#include "dtm/core/DTMStatus.h"
#include "dtm/foundation/IPersistence.h"
#include "dtm/foundation/IPersistenceManager.h"
#include "dtm/foundation/Repository.h"

/// What the persistence manager asks of the frame, on any thread. A failure is logged and counts as a refusal.
class IDataSetFrame {
 public:
  virtual ~IDataSetFrame() = default;

  virtual bool LockDataSet() = 0;
  virtual bool UnlockDataSet() = 0;
  /// The frame saves inside this call, on its own thread, or later.
  virtual void SignalSaveRequest() = 0;
  virtual void SignalParameterChanged() = 0;
  virtual void SignalError(const Text& message) = 0;
};

/// Keeps the data set as the bytes that the frame stores, so that the frame's save never waits for the device model,
/// and shares the data set with the frame's other users. Load, Save and InitNew are for the frame's thread.
class CPersistenceManager final : public IPersistenceManager {
 public:
  CPersistenceManager(CDTMStatus& status, IDataSetFrame& frame) : status_(status), frame_(frame) {}
  ~CPersistenceManager() override;

  /// The objects that are saved as texts of their own; they replace those of an earlier call. Their order is part of
  /// the stored form.
  void RegisterPersistence(std::vector<IPersistence*> parts);

  bool Lock() override;
  void Unlock() override;
  /// Gives the data set back although the frame may not have saved it: there will be nobody to do so later.
  void EndLock();
  /// Whether Lock and Publish of other threads wait for the end of the present call, which the frame makes inside one
  /// of these.
  bool IsHeldUpByThisThread() const { return dataSetLock_.IsHeldUpByThisThread(); }
  /// While another user of the project has the data set, nothing is published.
  void SetLockedElsewhere(bool locked) { lockedElsewhere_ = locked; }

  void SetDirty() override;
  bool IsDirty() const override;
  void Publish() override;
  /// With the lock: publishes what was changed while nobody had it, if anything. A failure is logged.
  void PublishBacklog();
  /// Locks, publishes and unlocks. Without the lock the changes wait for the next time; a failure is logged.
  void SaveChanges();
  Variant GetItem(const Text& name) const override;
  void SetItem(const Text& name, const Variant& value) override;

  /// Begins the data set of a device of this type: the text of its element.
  void InitNew(const Text& deviceType);
  /// Takes over a stored data set, or changes nothing when the stream ends too early. "accept" gets the device type
  /// first: it raises the refusal, or makes the DTM one of that type, which registers its parts.
  void Load(const ComPtr<IStream>& stream, const std::function<void(const Text& deviceType)>& accept);
  /// When the frame had to save before it got the data set back, it gets it now.
  void Save(const ComPtr<IStream>& stream, bool clearDirty);
  /// How many bytes Save will write; 0 before there is a data set.
  std::uint32_t GetImageSize() const;

 private:
  /// A finished one never changes.
  struct Image {
    ComPtr<IStream> bytes;
    std::uint32_t size = 0;
  };

  bool HasChanged() const;
  void BuildImage();
  void ExecuteUnlock();
  template <typename T>
  T Locked(const T& member) const {
    const CAutoLock lock(imageLock_);
    return member;
  }

  CDTMStatus& status_;
  IDataSetFrame& frame_;
  std::atomic<bool> lockedElsewhere_ = false;

  // Guards what follows, and the making of images. Held while calling the frame, whose answer may come back here.
  Threading::CLogicalThreadLock dataSetLock_;
  std::uint32_t lockCount_ = 0;
  bool unlockPending_ = false;  ///< the last holder has gone, but the frame has to save first
  std::vector<IPersistence*> parts_;
  Text deviceType_;

  mutable Threading::CCriticalSection imageLock_;  // guards what follows; held for the copy only
  CRepository repository_;
  Image image_;
  bool isUnsaved_ = true;    ///< the frame has not saved the image
  bool isOutdated_ = false;  ///< the image lacks a change, whatever the parts say
};
