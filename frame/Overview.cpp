/*
 * Runs one session with the DTM: starts it with stored or new data, goes online, uploads, prints a
 * table of eight segments, saves and stops. Reader fetches each shown value through
 * IParameterAccess and parses the XML description that comes back, so the table shows the DTM's
 * data set and not the device directly. OpenProject has to succeed before a Reader is made. What
 * the DTM reported to its user is recovered from the frame's journal when a step fails.
 */
#include "frame/Overview.h"

#include <algorithm>
#include <array>
#include <filesystem>

#include "interfaces/DtmInterfaces.h"
#include "platform/text/Format.h"
#include "platform/text/Paths.h"
#include "platform/xml/Xml.h"

namespace StandIn {

namespace {

/// A parameter of the DTM as its user interfaces would show it.
struct Parameter {
  Text value;  ///< as the user reads it: a number, a text, or the name of a state
  Text unit;
  std::int32_t code = 0;  ///< of a state

  Text ToText() const { return unit.empty() ? value : value + u" " + unit; }
};

Text Trimmed(const Text& text) {
  const std::u16string_view view = text;
  const std::size_t first = view.find_first_not_of(u' ');
  return first == view.npos ? Text() : Text(view.substr(first, view.find_last_not_of(u' ') - first + 1));
}

class Reader {
 public:
  explicit Reader(const Frame& frame) : access_(frame.Dtm<IParameterAccess>()) {}

  Parameter Read(std::uint32_t block, std::uint32_t parameter, std::uint32_t member = 0) const {
    // Packs the address as 8 bits of block, 12 of parameter and 12 of member: block 3, parameter
    // 0x1B9, member 0x0E give 0x031B900E. A larger parameter or member would spill into its
    // neighbour.
    const std::uint32_t id = block << 24 | parameter << 12 | member;
    std::int32_t kind = 0;
    Text description;
    CheckResult(
        access_->GetParameterDescription(kOfflineApplication, static_cast<std::int32_t>(id), &kind, &description));
    const XmlNode control = XmlDocument::Parse(description).DocumentElement();
    // The value is trimmed because it is compared with the tags of the choices below, where a
    // padding blank would prevent a match.
    Parameter read{Trimmed(control.GetAttribute(u"value")), control.GetAttribute(u"unit")};
    for (const XmlNode& choice : control.SelectNodes(u"ChoiceCollection/Choice")) {
      if (choice.GetAttribute(u"tag") != read.value) continue;
      // Has to read the number before the caption replaces it in the next line. A value without a
      // matching choice keeps its text and code 0.
      Scan(read.value, u"%d", {&read.code});
      read.value = choice.GetAttribute(u"caption");
      break;
    }
    return read;
  }

 private:
  const ComPtr<IParameterAccess> access_;
};

void PrintIdentity(const Reader& reader, std::ostream& out) {
  constexpr std::uint32_t kResource = 3, kModule = 0x1B9;
  out << "\n  " << reader.Read(kResource, 0x181).value << " " << reader.Read(kResource, kModule, 0x0E).value
      << "\n  Serial number " << reader.Read(kResource, kModule, 0x0F).value << ", hardware "
      << reader.Read(kResource, kModule, 0x10).value << ", firmware " << reader.Read(kResource, kModule, 0x11).value
      << "\n\n";
}

using Row = std::array<Text, 8>;
const Row kHeadings{u"Segment", u"Voltage", u"Current", u"Devices", u"Signal level", u"Noise", u"Jitter", u"State"};

void PrintRow(const Row& row, std::ostream& out) {
  // The widths apply to the headings and the segments alike, which keeps the columns in line. The
  // state comes last and needs no width.
  out << Format(u"  %-26s%8s%9s%9s%17s%8s%9s   %s", row[0], row[1], row[2], row[3], row[4], row[5], row[6], row[7])
      << "\n";
}

Row ReadSegment(const Reader& reader, int number) {
  const auto read = [&](std::uint32_t parameter) {
    // Segment 1 is in block 2 and segments 2 to 8 are in blocks 4 to 10; block 3 between them is
    // the one that PrintIdentity reads.
    return reader.Read(static_cast<std::uint32_t>(number == 1 ? 2 : number + 2), parameter);
  };
  const Text name = Format(u"%d  %s", number, read(0x102).value);
  if (read(0x12B).code == 0) return {name, u"", u"", u"", u"", u"", u"", u"off"};
  const Parameter lowest = read(0x13F), highest = read(0x144);
  const Parameter states[] = {read(0x155), read(0x15C), read(0x17D)};  // segment, its supply, its field devices
  // The state column shows the caption with the highest code of the three: codes 0, 2 and 1 show
  // the supply's state. On a tie the first one counts.
  return {name,
          read(0x133).ToText(),
          read(0x13A).ToText(),
          read(0x12E).value,
          lowest.value + u" - " + highest.ToText(),
          read(0x149).ToText(),
          read(0x14E).ToText(),
          std::ranges::max(states, {}, &Parameter::code).value};
}

/// What the DTM has told its user so far.
Text ErrorMessages(const Frame& frame) {
  // Has to match what Journal::Called writes, down to the braces that Printed puts around the tag;
  // a change of that format would leave the messages empty.
  const Text start = Text(u"frame < OnErrorMessage ") + Printed(Text(Frame::kSystemTag)) + u" ";
  Text messages;
  for (const Text& line : frame.journal->Lines()) {
    // Cuts the braces off the printed message: of a 9-character rest such as {No data}, the 7
    // characters from the second on remain.
    if (line.starts_with(start)) messages += u"\n  " + line.substr(start.size() + 1, line.size() - start.size() - 2);
  }
  return messages;
}

}  // namespace

bool OpenProject(Frame& frame) {
  const Text& projectFile = frame.projectFile;
  const bool isKnown = std::filesystem::exists(NativePath(projectFile));
  // An empty file name asks for a new data set. It is passed when the project file does not exist
  // yet.
  if (!frame.Start(u"maintenance", isKnown ? projectFile : Text())) {
    const Text advice = isKnown ? u"The DTM does not take the data in " + projectFile + u". Move it away to start anew."
                                : u"The DTM does not start. See that the folder XML lies beside this program, with all "
                                  u"files of deploy/XML. The log in ~/.local/share/BREMO/VXM_DTM/Logging tells more.";
    throw RunError(1, advice + ErrorMessages(frame));
  }
  frame.SetNodeAddress(kNodeAddress);
  return isKnown;
}

int ShowDevice(const Text& projectFile, std::ostream& out, const std::function<void(Frame&)>& setUp) {
  Frame frame;
  frame.projectFile = projectFile;
  // Runs before OpenProject, so that its changes are in force when the DTM starts.
  if (setUp) setUp(frame);
  const bool isKnown = OpenProject(frame);
  if (isKnown) out << "\n  Found the data of the last start in " << projectFile << ".\n";
  frame.GoOnline();
  const bool isRead = frame.Upload();
  if (!isRead) out << "The device could not be read." << ErrorMessages(frame) << "\n";
  // After a failed upload the table can still be filled from the data of the last start; with new
  // data there would be nothing of this device to show.
  if (isRead || isKnown) {
    const Reader reader(frame);
    PrintIdentity(reader, out);
    PrintRow(kHeadings, out);
    out << "  " << Text(100, u'─') << "\n";
    for (int number = 1; number <= 8; ++number) PrintRow(ReadSegment(reader, number), out);
  }

  bool isSaved = true;
  // IsDirty answers S_OK for changed data and S_FALSE for unchanged data. In the second case
  // nothing is written and isSaved stays true. Saving has to come before Stop, while the DTM is
  // still there.
  if (frame.Call(u"IsDirty", &IPersistStreamInit::IsDirty) == S_OK) isSaved = Succeeded(frame.Save(projectFile));
  frame.Stop();
  if (!isSaved) {
    out << "\n  Nothing was saved: " << projectFile << " cannot be written. Name another file with --project.\n";
  } else if (isRead) {
    out << "\n  Saved in " << projectFile << ", where the next start finds it.\n";
  }
  // A table shown from old data after a failed upload still counts as a failure.
  return isRead && isSaved ? 0 : 1;
}

}  // namespace StandIn
