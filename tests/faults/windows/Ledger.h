#pragma once

#include <map>
#include <optional>
#include <set>

#include "tests/faults/Plant.h"

/// A parameter that the user can change. Its values are written down in one way: "30.4", "500", the number of a
/// choice, a text without its padding.
struct Setting {
  ParameterId id;
  std::uint32_t object, member;
  ValueType type;
  CNumericRange range;

  /// What an entry stands for, be it in the range or not; nothing when it is no number and should be one.
  std::optional<Text> ValueOf(const Text& entry) const;
  Text ValueOf(const StandIn::Bytes& onTheWire) const;
  bool Allows(const Text& value) const;
};

/// What the user may expect of the data set and of the device, after all that he has done. Where he cannot know which
/// of several things came first, it keeps all that may be true. A broken promise fails the test.
class Ledger {
 public:
  enum Certainty { Perhaps, Surely };

  explicit Ledger(Plant& plant);

  /// By the name of its field; null when there is none.
  const Setting* Find(const Text& field) const;
  Text InDevice(const Setting& setting) const;
  /// With the edits that are pending, or without.
  Text InDataSet(const Setting& setting, bool edited) const;

  // What is about to happen. Further steps may come before it is over.

  void CommitOnline(const Setting& setting, const Text& entry, Certainty certainty);
  void CommitOffline(const Setting& setting, const Text& entry, Certainty certainty);
  void Apply(Certainty certainty);
  void Discard();
  void BeginUpload();
  bool IsUploading() const { return isUploading_; }
  void BeginDownload();

  /// Of the frame's journal.
  void Hear(const Text& line);
  /// The data set has one of the expected values everywhere.
  void CheckDataSet();
  /// The user has been asked about all that he has changed.
  void CheckNothingPending();
  /// All work is over: no write can come any more, and none is missing without a word.
  void Close();

 private:
  using Values = std::set<Text>;
  struct Account {
    Setting setting;
    Values applied = {}, edited = {};
    Values aside = {};                   ///< edits that come back when an upload fails
    Values uploaded = {}, loaded = {};   ///< by the transfers that are running: into the data set, into the device
    std::multiset<Text> committed = {};  ///< each may be written once
    std::optional<Text> owed = {};       ///< the last of them
  };

  void HearWrite(const Text& access);
  /// Adds what the running transfers may have done by now.
  void AllowForTransfers();

  Plant& plant_;
  std::map<Text, Account> accounts_;  ///< by the names of their fields
  bool isUploading_ = false, isDownloading_ = false;
  bool hasDeviceChanged_ = false;  ///< since its last read
  int failedWrites_ = 0;
};
