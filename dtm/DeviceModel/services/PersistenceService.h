#pragma once

#include <map>

#include "dtm/DeviceModel/stores/BinaryBuffer.h"
#include "dtm/foundation/IPersistence.h"
#include "platform/text/Text.h"

class CParameters;
class ICommonServices;
class IDTMNotification;

/// Saves the values of both stores in the data set, as one XML text, and takes them back from there. The user is told
/// of every failure. Callable from any thread.
class CPersistenceService final : public IPersistence {
 public:
  /// Until EnableImages is called nothing is loaded or saved.
  CPersistenceService(CParameters& parameters, ICommonServices& services, IDTMNotification& notification)
      : parameters_(parameters), services_(services), notification_(notification) {}

  /// The stores hold all their parameters, so that their images are those that other data sets have too.
  void EnableImages() { imagesEnabled_ = true; }
  /// Saves the object's text with the values, in an element of that name. The first object of a name stays. Register
  /// all of them before the first load or save.
  void RegisterPersistence(IPersistence& object, const Text& name) { additionalData_.emplace(name, &object); }

  /// Never throws. A text that is damaged or does not fit the stores changes no value. It is the user's work all the
  /// same: as long as the offline values stay as they are, it is what WriteToXML gives.
  void ReadFromXML(const Text& text) override;
  /// Throws when the values cannot be saved: what was saved before is to be kept then.
  Text WriteToXML() override;
  /// Values that are only online do not count: they belong to the device.
  bool IsDirty() const override;
  void ResetDirty() override;

 private:
  /// False when the text belongs to another version or to stores with other parameters.
  bool Load(const Text& text);
  Text BuildDocument() const;
  /// An empty text ends it.
  void KeepUnread(const Text& text);
  void ReportFailure(const Text& message, const Text& detail, const Text& key);

  CParameters& parameters_;
  ICommonServices& services_;
  IDTMNotification& notification_;
  std::map<Text, IPersistence*> additionalData_;
  bool imagesEnabled_ = false;

  // Under the lock of the stores.
  Text unread_;                    ///< the text that could not be loaded, until it is given up
  CBinaryBuffer insteadOfUnread_;  ///< the offline values at that time
};
