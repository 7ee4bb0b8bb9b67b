#pragma once

#include <gtest/gtest.h>

#include "platform/com/Apartment.h"
#include "tests/dtm/core/InspectedDtm.h"

/// A frame with its DTM, online, and the device. The user has given each segment another tag than the device has.
class Plant {
 public:
  Plant();
  /// Ends the DTM, if the test did not. The frame must have its data set back then.
  ~Plant();

  /// Does something when the journal gets the line of that number, from 0, among those that begin with the text. The
  /// call that the line tells of is not answered yet.
  void At(const Text& start, int number, std::function<void()> action);
  /// How many such lines there were until Calm.
  int Steps() const { return steps_; }
  /// The line at which that was; empty when there were not so many.
  const Text& Hit() const { return hit_; }
  /// Gives up the wait for this access at once; all others have their time.
  void LosePatience() { SetTimeLimits({.connect = 1, .transaction = 1, .disconnect = 1, .initiatePause = 1}); }
  /// The end of the faults, and of all that follows from them.
  void Calm();

  /// How many lines of the journal begin with the text.
  int Count(const Text& start) const;
  /// The applied values in hexadecimal digits.
  Text Values(VirtualMemoryId store = kOfflineParameters) const {
    return dtm.Store(store).GetBuffer(false).ToHexString();
  }
  /// Whether the frame's project file holds these.
  bool HasSaved(const Text& values) const;
  bool IsLikeTheDevice() const { return dtm.Base().status.GetDataSetState() == kDataSetAllDataLoaded; }
  /// All that the device's blocks hold.
  std::vector<StandIn::Bytes> Objects() const;

 private:
  const Apartment apartment_;

 public:
  StandIn::Frame frame;
  InspectedDtm dtm{frame};

 private:
  void OnLine(const Text& line);
  void SetTimeLimits(const FFH1TimeLimits& limits) { dtm.Device().access.SetTimeLimits(limits); }

  Text start_;  ///< empty while there are no steps
  int number_ = 0;
  int steps_ = 0;
  std::function<void()> action_;
  Text hit_;
};

/// The line of an access to the device begins with this.
constexpr char16_t kAccess[] = u"device < ";

/// Something that goes wrong at one step.
struct Fault {
  const char* name;
  void (*strike)(Plant& plant);
  enum Kind { Harmless, Ruins, Shortens };
  Kind kind = Ruins;           ///< what shortens the data of an answer ruins only a read
  bool withholdsOnly = false;  ///< the device does answer, but without the value

  friend void PrintTo(const Fault& fault, std::ostream* out) { *out << fault.name; }
};

/// What can become of one access to the device.
std::vector<Fault> DeviceFaults();

/// Runs a story once for each of its steps, in a new plant each time, with the fault at that step.
class Sweep : public testing::TestWithParam<Fault> {
 protected:
  /// The lines of the steps begin with the text. A first run without the fault counts them.
  /// With FAULT_STRIDE=n in the environment, only every n-th step in the middle of a long story gets the fault.
  void ForEachStep(const Text& start, const std::function<void(Plant&)>& story,
                   const std::function<void(Plant&)>& prepare = {});
  /// The faults and their result agree.
  void ExpectOutcome(const Plant& plant, bool succeeded) const;
};
