/*
 * Measures how long a DTM takes to start, read, upload, describe a view and store its data, and
 * how much memory one more takes. A Session brings a DTM online and uploads its values; in
 * MeasureDtm one session serves the rows after the first. Their floors work on material taken from
 * it beforehand: Record catches the documents of a read and of an upload, GetView and GetImages
 * supply others. So this has to be gathered before Compare runs.
 */
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <iostream>
#include <iterator>
#include <list>
#include <sstream>

#include "bench/Comparison.h"
#include "bench/Floors.h"
#include "bench/Paths.h"
#include "dtm/foundation/FilePaths.h"
#include "interfaces/MenuIds.h"
#include "platform/text/Format.h"
#include "platform/text/Paths.h"
#include "tests/dtm/core/InspectedDtm.h"

// The main paths of the DTM, run whole: a frame, its DTM and a device that answers at once.

namespace {

std::string ReadFile(const Text& name) {
  const std::optional<std::string> bytes = ReadWholeFile(MakeAbsolutePath(name));
  Require(bytes.has_value(), "read a data file");
  return *bytes;
}

void LiveAndDie() {
  StandIn::Frame frame;
  Require(frame.Start(u"maintenance"), "start");
  frame.Stop();
}

struct Session {
  Session() {
    frame.communication->answersAtOnce = true;
    Require(frame.Start(u"maintenance"), "start");
    frame.GoOnline();
    Upload();
    access = frame.Dtm<IParameterAccess>();
  }
  ~Session() {
    // Members are destroyed only after this body, so without this line the interface would still
    // be held while the frame stops.
    access = nullptr;
    frame.Stop();
  }

  void Upload() { Require(frame.Upload(), "upload"); }

  void ReadParameter() {
    constexpr std::int32_t kSegmentTag = 0x02102000;
    VARIANT_BOOL isQueued = VARIANT_FALSE;
    access->ReadRequest(kOnlineApplication, {}, kSegmentTag, VARIANT_FALSE, &isQueued);
    // Fails both when the request was not queued and when the read does not settle in time.
    Require(isQueued == VARIANT_TRUE && WaitUntilSettled(10000), "read");
  }

  Text GetView(std::uint32_t view) const {
    Text data;
    access->GetViewDataForUser(kOfflineControlProgId, kOfflineApplication, static_cast<std::int32_t>(view), &data);
    return data;
  }

  void SaveAndLoad() {
    CPersistenceManager& manager = dtm.Base().dataSet;
    manager.InitNew(dtm.Base().deviceType.WriteToXML());
    const ComPtr<IStream> stream = CreateMemoryStream();
    manager.Save(stream, true);
    // Saving leaves the position behind the last byte written, and loading has to begin at the
    // first.
    stream->Seek(0, StreamOrigin::Start, nullptr);
    manager.Load(stream, [](const Text&) {});
  }

  // Puts both images one after the other, so the size of the result is that of the two together.
  std::vector<std::uint8_t> GetImages() const {
    std::vector<std::uint8_t> images;
    for (const VirtualMemoryId store : {kOnlineParameters, kOfflineParameters}) {
      std::ranges::copy(dtm.Store(store).GetBuffer(false).GetBytes(), std::back_inserter(images));
    }
    return images;
  }

  /// The documents that frame and DTM exchange for some work.
  std::vector<std::string> Record(const std::function<void()>& work) {
    std::ostringstream log;
    frame.communication->documents = &log;
    work();
    // The log is local to this call, so the pointer to it must be taken back before the call ends.
    frame.communication->documents = nullptr;
    std::istringstream lines(log.str());
    std::vector<std::string> documents;
    for (std::string line; std::getline(lines, line);) {
      // Takes what stands between the first and the last brace: {abc} gives abc. In a line without
      // braces npos + 1 wraps to 0, and the whole line is kept. A document with a line break in it
      // would count as several.
      const std::size_t begin = line.find('{') + 1;
      documents.push_back(line.substr(begin, line.rfind('}') - begin));
    }
    return documents;
  }

  StandIn::Frame frame;
  InspectedDtm dtm{frame};
  ComPtr<IParameterAccess> access;
};

// Asks for 3 + 8 * 4 = 35 views and compares the lengths of their documents; among equals the
// first wins.
std::uint32_t FindLargestView(const Session& session) {
  std::vector<std::uint32_t> views{MenuIds::kOverview, MenuIds::kDevice, MenuIds::kResourceBlockOverview};
  for (int segment = 1; segment <= 8; ++segment) {
    views.insert(views.end(), {MenuIds::MeasuredValues(segment), MenuIds::Limits(segment),
                               MenuIds::PowerConditioners(segment), MenuIds::FieldDevices(segment)});
  }
  return *std::ranges::max_element(views, {}, [&](std::uint32_t view) { return session.GetView(view).size(); });
}

double ResidentMebibytes() {
  std::ifstream file("/proc/self/statm");
  double pages = 0;
  // The first number is the whole address space, the second the resident part; reading twice into
  // one variable keeps the second. 2560 pages of 4096 bytes make 10 MiB.
  file >> pages >> pages;
  return pages * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

}  // namespace

void MeasureDtmMemory() {
  if (!IsWanted("memory of one more DTM")) return;
  constexpr double kGoal = 4;
  constexpr int kCount = 8;
  // Stands before the first reading, so that what a process sets up only once is not charged to
  // the others.
  const Session session;
  const double before = ResidentMebibytes();
  std::list<Session> more(kCount);
  // The eight sessions are still alive at this second reading: growth from 120 to 148 MiB makes
  // 3.5 for each.
  const double each = (ResidentMebibytes() - before) / kCount;
  std::cout << Format(
      u"\n  One more DTM takes %.1f MiB of memory; the goal is less than %.0f. Its two images have %u"
      u" bytes, for %u parameters each.\n",
      each, kGoal, session.GetImages().size(), session.dtm.Store(kOnlineParameters).GetParameterCount());
}

void MeasureDtm() {
  Session session;
  const std::vector<std::string> dataFiles{ReadFile(u"XML/DTMSettings.xml"), ReadFile(u"XML/DTMInfo.xml"),
                                           ReadFile(u"NLS/Language.xml"),
                                           ReadFile(u"XML/FdtFFH1ManagementTemplate.xml")};
  session.ReadParameter();  // the first also looks whether it is the right device
  const std::vector<std::string> exchange = session.Record([&] { session.ReadParameter(); });
  // With 4 documents for a read, an upload of 400 counts as 100 accesses; a remainder is dropped.
  // The read must have left at least one document, as their number is the divisor.
  const std::size_t accesses = session.Record([&] { session.Upload(); }).size() / exchange.size();
  HandOvers handOvers;
  const auto read = [&] {
    for (const std::string& document : exchange) ParsedDocument(document).Write();
    handOvers.Run();
  };
  const std::uint32_t view = FindLargestView(session);
  // Parsed once here, so that the floor of the view measures only the writing.
  const ParsedDocument viewData(session.GetView(view).ToUtf8());
  const std::vector<std::uint8_t> images = session.GetImages();
  CDevice& device = session.dtm.Device();
  const std::string stored[] = {device.model.GetPersistenceService().WriteToXML().ToUtf8(),
                                device.busInformation.WriteToXML().ToUtf8()};

  Compare({
      {"start and release a DTM", "parsing the data files that it reads", 3, {LiveAndDie}, {[&] {
         // The braces matter: with parentheses this would declare a variable named file instead of
         // parsing.
         for (const std::string& file : dataFiles) ParsedDocument{file};
       }}},
      {"read a value from the device",
       "its documents and the hand-overs between threads",
       3,
       {[&] { session.ReadParameter(); }},
       {read}},
      {"upload all values", "that of reading a value, for each access", 3, {[&] { session.Upload(); }}, {[&] {
         for (std::size_t i = 0; i < accesses; ++i) read();
       }}},
      {"describe the largest view", "writing the same document", 5, {[&] { session.GetView(view); }}, {[&] {
         viewData.Write();
       }}},
      // The stored form is more than the images: they stand in one document, and the bus information in another.
      {"save and load",
       "the images into digits and back, the stored documents written and parsed",
       1.5,
       {[&] { session.SaveAndLoad(); }},
       {[&] {
         ConvertToHexAndBack(images);
         for (const std::string& document : stored) ParsedDocument(document).Write();
       }}},
  });
}
