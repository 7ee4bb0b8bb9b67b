#pragma once

class CRepository;

/// The DTM's data set, as those see it who change it. Callable from any thread.
class IPersistenceManager {
 public:
  virtual ~IPersistenceManager() = default;

  /// Takes the data set, from the frame too; false when the frame refuses. It may be taken several times: each success
  /// wants one Unlock. Serves incoming calls while another thread has it.
  virtual bool Lock() = 0;
  virtual void Unlock() = 0;

  /// Marks the data set as changed, whatever its parts say.
  virtual void SetDirty() = 0;
  virtual bool IsDirty() const = 0;
  /// When something changed, takes over the new state of all parts and asks the frame to save it. Call it between Lock
  /// and Unlock.
  virtual void Publish() = 0;

  /// Named values that are saved with the data set.
  virtual CRepository& GetRepository() = 0;
};
