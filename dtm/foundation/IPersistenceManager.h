#pragma once

#include "platform/com/Variant.h"

/// The DTM's data set, as those see it who change it. Callable from any thread.
class IPersistenceManager {
 public:
  virtual ~IPersistenceManager() = default;

  /// Takes the data set, from the frame too; false when the frame refuses. It may be taken several times: each success
  /// wants one Unlock. Serves incoming calls while another thread has it.
  virtual bool Lock() = 0;
  /// The last one of a changed data set asks the frame to save it, and the frame gets it back when it has.
  virtual void Unlock() = 0;

  /// Marks the data set as changed, whatever its parts say.
  virtual void SetDirty() = 0;
  /// Whether there is something that the frame has not saved.
  virtual bool IsDirty() const = 0;
  /// When something changed, takes over the new state of all parts and asks the frame to save it. Call it between Lock
  /// and Unlock. The failure of a part is thrown: then the frame keeps getting the last state that was complete, and
  /// the data set stays changed.
  virtual void Publish() = 0;

  /// Named values that are saved with the data set. A missing name raises std::runtime_error.
  virtual Variant GetItem(const Text& name) const = 0;
  virtual void SetItem(const Text& name, const Variant& value) = 0;
};
