#include <malloc.h>
#include <sys/resource.h>

#include <algorithm>
#include <iostream>

#include "bench/Comparison.h"
#include "bench/Floors.h"
#include "bench/Paths.h"
#include "bench/WindowFloors.h"
#include "dtm/foundation/Conversions.h"
#include "frame/Diagnosis.h"
#include "frame/windows/SimulatedUser.h"
#include "frame/windows/UserSteps.h"
#include "interfaces/DeviceViews.h"
#include "interfaces/DtmInterfaces.h"
#include "interfaces/EditSessionCommands.h"
#include "interfaces/MenuIds.h"
#include "platform/text/Format.h"
#include "platform/windows/Application.h"
#include "platform/windows/Widgets.h"

// The main paths of the controls, run whole: a frame with its windows, the DTM and a device that answers at once. A
// path is over when all is painted and no thread has anything left to do. The opening is the exception: it ends at the
// painted overview, before its first refresh from the device.

namespace {

using StandIn::SettleWithWindows;

/// Of the online control's timers, and of a recording, if nobody changes them.
constexpr std::uint32_t kPeriod = 10'000;

/// A DTM that is connected, and has read the device once.
struct Station {
  Station() {
    frame.communication->answersAtOnce = true;
    Require(frame.Start(u"maintenance"), "start");
    frame.GoOnline();
    Send(EditSession::kOpen);
    SettleWithWindows();
  }
  ~Station() { frame.Stop(); }

  void Show(const Text& name) {
    Require(host.Show(name), "open a control");
    SettleWithWindows();
  }
  /// Leaves no control open, and an empty journal.
  void Clear() {
    SettleWithWindows();
    Require(host.CloseAll(), "close the controls");
    SettleWithWindows();
    frame.journal->Clear();
  }
  StandIn::SimulatedUser User() const { return StandIn::SimulatedUser(host.Front()); }

  std::vector<Gui::Thing> All(const Text& kind) const {
    std::vector<Gui::Thing> things = User().Screen();
    std::erase_if(things, [&](const Gui::Thing& thing) { return thing.kind != kind; });
    return things;
  }
  /// The parameters of the fields in a window, those on its hidden pages too.
  static void CollectParameters(const Gui::Window& window, std::vector<std::int32_t>& ids) {
    for (const Gui::Window& child : window.Children()) {
      if (!child.IsShown()) {
        child.Show();
        CollectParameters(child, ids);
        child.Show(false);
      }
    }
    for (const Gui::Thing& thing : Gui::DescribeScreen(window)) {
      if (thing.kind == u"edit" && !std::ranges::count(ids, CConversions::ToLong(thing.name))) {
        ids.push_back(CConversions::ToLong(thing.name));
      }
    }
  }

  ComPtr<IParameterAccess> Access() const { return frame.Dtm<IParameterAccess>(); }
  void Send(std::int32_t command, const Text& text = {}) const {
    VARIANT_BOOL result = VARIANT_FALSE;
    CheckResult(Access()->ManageEditSession(kOnlineApplication, command, text, &result));
  }
  StandIn::ObjectDictionary& Blocks() const { return frame.communication->device.blocks; }

  /// What the device is asked during some work, in any order.
  std::multiset<Text> Accesses(const Comparison::Side& work) const {
    work.prepare();
    frame.journal->Clear();
    work.run();
    std::multiset<Text> accesses;
    for (const Text& line : frame.journal->Lines()) {
      if (line.starts_with(u"device < ")) accesses.insert(line);
    }
    return accesses;
  }

  StandIn::Frame frame;
  const Gui::Owned<Gui::Panel> desk = Gui::Panel::CreateTopLevel(u"VXM", StandIn::ControlHost::kSize);
  StandIn::ControlHost host{frame, desk};
};

/// The path runs on one station, and its floor on another that has no such control.
void CompareWithSameAccesses(const Comparison& row, const Station& ofPath, const Station& ofFloor) {
  const std::multiset<Text> accesses = ofPath.Accesses(row.path);
  Require(!accesses.empty() && accesses == ofFloor.Accesses(row.floor), "the same accesses in path and floor");
  Compare({row});
}

void Click(const Gui::Thing& entry) {
  Require(Gui::User::ClickEntry(entry.window, entry.part), "click an entry");
  SettleWithWindows();
}

void Wait(std::uint32_t milliseconds) {
  Gui::Clock::Advance(milliseconds);
  SettleWithWindows();
}

std::size_t HeapInUse(const Station& station) {
  station.frame.journal->Clear();
  const struct mallinfo2 heap = mallinfo2();
  return heap.uordblks + heap.hblkhd;
}

/// Has the DTM make a document, and parses it.
template <typename I, typename... Parameters, typename... Arguments>
void Fetch(const ComPtr<I>& dtm, HRESULT (I::*method)(Parameters...), Arguments... arguments) {
  Text document;
  CheckResult(((*dtm).*method)(arguments..., &document));
  ParsedDocument{document.ToUtf8()};
}

// -------------------------------------------------------------------------------------------------- the online control

void MeasureOpening(Station& station, const Station& bare) {
  station.Show(u"online");
  BareWidgets widgets(station.host.Front());
  Text controls = u"<ListOfControls>";
  for (const Gui::Thing& field : station.All(u"edit")) controls += u"<Control tag='" + field.name + u"'/>";
  controls += u"</ListOfControls>";

  const auto fetchAndMake = [&] {
    Fetch(bare.frame.Dtm<IDTMBaseServices>(), &IDTMBaseServices::GetDTMInfo);
    Fetch(bare.Access(), &IParameterAccess::GetLayoutDescription, kOnlineControlProgId, kOnlineApplication);
    Fetch(bare.Access(), &IParameterAccess::GetViewLayoutDescription, kOnlineControlProgId, kOnlineApplication,
          MenuIds::kOverview);
    Fetch(bare.Access(), &IParameterAccess::GetViewData, kOnlineApplication, controls);
    widgets.Make();
  };
  const auto open = [&] {
    Require(station.host.Show(u"online"), "open the online control");
    Gui::Application::ProcessEvents();
  };
  // As on a real link, the overview stands with the values that the DTM holds before the device's first answer comes.
  const auto close = [&] {
    station.Clear();
    station.frame.communication->TreatOnce({.kind = StandIn::Treatment::AnswerLate, .delay = 50});
  };
  Compare({{"open the online control",
            "as many bare widgets made and painted, the DTM's documents made and parsed",
            2,
            {open, close},
            {fetchAndMake, [&] { widgets.Remove(); }}}});
}

void MeasureFieldDevices(Station& station, const Station& bare) {
  Gui::Thing entry;
  const auto openAnew = [&] {
    station.Clear();
    station.Show(u"online");
    entry = station.User().Find(u"entry", StandIn::Printed(MenuIds::FieldDevices(1)));
  };
  openAnew();
  Click(entry);
  const Gui::Window view = station.All(u"tab").at(0).window.Parent();
  BareWidgets widgets(view);
  std::vector<std::int32_t> parameters;
  Station::CollectParameters(view, parameters);

  const auto readAndMake = [&] {
    for (const int deviceView : {1, 2}) bare.Send(EditSession::kReadView, DeviceViews::kSegments[0][deviceView]);
    StandIn::Settle();
    std::int32_t kind = 0;
    const ComPtr<IParameterAccess> access = bare.Access();
    for (const std::int32_t id : parameters) {
      Fetch(access, &IParameterAccess::GetParameterDescription, kOnlineApplication, id, &kind);
    }
    widgets.Make();
  };
  CompareWithSameAccesses({"first click on field devices",
                           "the same for that view, with its device reads",
                           2,
                           {[&] { Click(entry); }, openAnew},
                           {readAndMake, [&] { widgets.Remove(); }}},
                          station, bare);
}

/// Makes every state of every segment another, so that a refresh has something to show.
void ChangeStates(const Station& station, bool isGood) {
  constexpr std::uint32_t kFirstSummary = StandIn::kDeviceBlock + 35;
  for (std::uint32_t segment = 0; segment < 8; ++segment) {
    for (const std::uint32_t member : {2, 3, 4}) {
      station.Blocks().Update(kFirstSummary + segment, member,
                              StandIn::Wire::U8(isGood ? StandIn::kGood : StandIn::kOutOfSpecification));
    }
  }
  station.frame.journal->Clear();
}

void MeasureRefresh(Station& station, const Station& bare) {
  station.Clear();
  station.Show(u"online");
  const auto show = [&](bool isGood) {
    ChangeStates(station, isGood);
    Wait(kPeriod);
    Require((station.All(u"edit").back().text == u"Good") == isGood, "refresh the overview");
    return station.host.Front();
  };
  BareWidgets good(show(true)), bad(show(false));
  bad.Make();
  std::vector<std::int32_t> parameters;
  for (const Gui::Thing& field : station.All(u"edit")) parameters.push_back(CConversions::ToLong(field.name));

  bool isPathGood = false, isFloorGood = false;
  const auto readAndShow = [&] {
    VARIANT_BOOL queued = VARIANT_FALSE;
    const ComPtr<IParameterAccess> access = bare.Access();
    for (const std::int32_t id : parameters) access->ReadRequest(kOnlineApplication, {}, id, VARIANT_FALSE, &queued);
    bare.Send(EditSession::kReadView, DeviceViews::kDevice[2]);  // for the states in the tree, at the same beat
    StandIn::Settle();
    bad.ShowTextsOf(isFloorGood ? good : bad);
  };
  CompareWithSameAccesses({"refresh the overview, all states new",
                           "its device reads, and setting and painting the same texts",
                           2,
                           {[] { Wait(kPeriod); }, [&] { ChangeStates(station, isPathGood = !isPathGood); }},
                           {readAndShow, [&] { ChangeStates(bare, isFloorGood = !isFloorGood); }}},
                          station, bare);
}

void MeasureChangesOfView(Station& station) {
  const std::string name = "memory after 2,000 changes of view";
  if (!IsWanted(name)) return;
  station.Clear();
  station.Show(u"online");
  const std::vector<Gui::Thing> entries = station.All(u"entry");
  // Every round shows all views, and ends with the same ones open.
  constexpr std::size_t kRound = 40;
  Require(entries.size() <= kRound, "show all views in a round");
  const auto change = [&](std::size_t count) {
    for (std::size_t i = 0; i < count; ++i) {
      Click(entries[i % kRound % entries.size()]);
      station.frame.journal->Clear();
    }
    return HeapInUse(station);
  };
  const std::size_t earlier = change(200);
  CompareMemory(name, "that after the first 200", change(1800), earlier);
}

}  // namespace

void MeasureOnlineControl() {
  Station station, bare;
  MeasureOpening(station, bare);
  MeasureFieldDevices(station, bare);
  MeasureRefresh(station, bare);
  MeasureChangesOfView(station);
}

// ------------------------------------------------------------------------------------------------------------ the rest

void MeasureOfflineControl() {
  Station station, recording;
  station.Show(u"offline");
  recording.frame.Open(kOfflineControlProgId, true);
  Text layout;  // as every control does; until then the DTM has less to tell
  recording.Access()->GetLayoutDescription(kOfflineControlProgId, kOfflineApplication, &layout);
  const auto upload = [](Station& of) {
    return Comparison::Side{[&of] {
                              Require(of.frame.Upload(), "upload");
                              SettleWithWindows();
                            },
                            [&of] { of.frame.journal->Clear(); }};
  };
  CompareWithSameAccesses({"upload with the offline control open", "the same with a control that only takes notes", 1.5,
                           upload(station), upload(recording)},
                          station, recording);
  recording.frame.Close(kOfflineControlProgId);
}

void MeasureRecording() {
  const std::string sampleName = "one more sample in a plot of 24 hours";
  const std::string memoryName = "memory after a third day of recording";
  if (!IsWanted(sampleName) && !IsWanted(memoryName)) return;

  Station station;
  StandIn::LivingPlant plant(station.Blocks());
  station.Show(u"observe");
  const auto pick = [&](const Text& list, int entry) {
    const Gui::ComboBox box(station.User().Find(u"list", list).window);
    station.User().Pick(list, box.TextAt(entry));
    SettleWithWindows();
  };
  constexpr char16_t kFirstParameter[] = u"203", kSecondParameter[] = u"206", kTimeSpan[] = u"209";
  constexpr int kVoltage = 2, kCurrent = 3, kOneDay = 4;
  pick(kFirstParameter, kVoltage);
  pick(kSecondParameter, kCurrent);
  pick(kTimeSpan, kOneDay);
  station.User().ClickText(u"Start");
  const Gui::Plot plot(station.All(u"plot").at(0).window);

  const auto measure = [&] {
    plant.Measure();
    station.frame.journal->Clear();
  };
  constexpr int kSamplesOfHour = 3'600'000 / kPeriod;
  const auto recordDay = [&] {
    for (int hour = 0; hour < 24; ++hour) {
      {
        const Gui::UpdateLock unseen(station.desk);  // to paint every sample would take minutes
        for (int sample = 0; sample < kSamplesOfHour; ++sample) {
          measure();
          Wait(kPeriod);
        }
      }
      SettleWithWindows();
    }
    return HeapInUse(station);
  };
  recordDay();
  Require(station.All(u"plot").at(0).points == 2 * 24 * kSamplesOfHour, "record two values for a day");
  if (IsWanted(memoryName)) {
    const std::size_t earlier = recordDay();  // the plot holds more than its span, and is full only now
    CompareMemory(memoryName, "that after the second day", recordDay(), earlier);
  }

  BarePolylines polylines(plot);
  // The path takes in the reading of the sample from the device; the floor has no reads.
  Compare({{sampleName, "painting its two curves as bare polylines", 1.5, {[] { Wait(kPeriod); }, measure}, {[&] {
              polylines.Paint();
            }}}});
}

void MeasureIdleControls() {
  if (!IsWanted("idle controls")) return;
  Station station;
  for (const Text name : {u"about", u"observe", u"offline", u"online"}) station.Show(name);
  int ticks = 0;
  Gui::Clock::Advance(60'000, [&] {
    ++ticks;
    SettleWithWindows();
  });

  // The clock of their timers stands still. So whichever thread goes to sleep now, but for this wait, woke in vain.
  const auto sleeps = [] {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_nvcsw;
  };
  Event never(true);
  WaitForAny({&never}, 100, Serve::Messages);  // the other threads have done their work, but may not be asleep yet
  const long before = sleeps();
  WaitForAny({&never}, 3000, Serve::Messages);
  const long others = sleeps() - before - 1;
  std::cout << Format(
      u"\n  %sWith nothing to do, the four controls wake %d times a minute for their timers, and %d"
      u" times in 3 seconds for anything else.\n",
      others > 0 ? u"! " : u"", ticks, others);
}
