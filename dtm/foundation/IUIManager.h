#pragma once

#include "interfaces/UpdateKinds.h"
#include "platform/text/Text.h"

/// The user interfaces that are open. Callable from any thread, under any lock: notifications are only queued, and
/// delivered on a thread of their own in the order in which they came.
class IUIManager {
 public:
  virtual ~IUIManager() = default;

  /// The kinds and their texts are those of UpdateKind.
  virtual void NotifyAll(std::int32_t kind, const Text& text) = 0;
  /// Tells all controls one status value of the DTM, under the name of its attribute.
  void NotifyDtmInfo(std::u16string_view attribute, std::u16string_view value) {
    NotifyAll(UpdateKind::kDtmInfo, Text(u"<DTMInfo ") + attribute + u"='" + value + u"' />");
  }
  /// Notifies the control with this ProgID, when it is open.
  virtual void NotifyControl(const Text& progId, std::int32_t kind, const Text& text) = 0;

  /// Whether the control of a function is open.
  virtual bool HasControl(const Text& progId, std::int32_t functionId) const = 0;
  /// Has the frame open the control of a function. This one does call the frame: hold no lock.
  virtual bool RequestOpenControl(std::int32_t functionId) = 0;
};
