/*
 * Draws the menus of the real device tables as plain text and compares them with a stored drawing,
 * then checks the names of segments and the states shown in the navigation. The fixture loads the
 * language file, fills both stores from the tables and builds the menus. The drawing asks the
 * service for the navigation, then for the layout of each entry, and resolves the controls of a
 * layout through one store. While it does so, it also checks that the segments look alike and show
 * parameters of their own block alone.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <set>

#include "dtm/DeviceModel/CommonServices.h"
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/DeviceModel/ui/UIService.h"
#include "dtm/DtmSpecific/DeviceTables.h"
#include "dtm/documents/UserInfo.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/XMLLoader.h"
#include "interfaces/ClassIds.h"
#include "interfaces/MenuIds.h"
#include "platform/text/Format.h"

namespace {

class DeviceMenus : public testing::Test {
 protected:
  DeviceMenus() {
    // The drawing consists of labels, so the texts that are deployed have to be loaded.
    GetLanguageSupport().SetLanguageFromFile(Text::FromUtf8(SOURCE_ROOT "/deploy/NLS/Language.xml"), u"1033", false);
    tables.AddParameters(online, offline, services);
    parameters.AddVirtualMemory(online, kOnlineParameters);
    parameters.AddVirtualMemory(offline, kOfflineParameters);
    tables.AddMenus(ui.GetMenuBuilder());
    // Only now that the menus exist can the updaters give them labels; both stores get the same
    // builder, since a tag may change in either.
    offline.RunUpdaters(&ui.GetMenuBuilder());
    online.RunUpdaters(&ui.GetMenuBuilder());
  }
  // The language support is shared by the whole process, so the texts must not leak into the next
  // test.
  ~DeviceMenus() override { GetLanguageSupport().Clear(); }

  const CDeviceTables tables;
  CCommonServices services;
  CVirtualMemory online{&services, u"OnlineParameters", true};
  CVirtualMemory offline{&services, u"OfflineParameters", false};
  CParameters parameters;
  CUserInfo user;
  CUIService ui{parameters, services, nullptr};
};

/// The navigation of a control and the views that it opens, as the user sees them: "/Tab\", "= Heading =",
/// "Value: ___" for what can be changed, "Status -> Entry" for what leads elsewhere, "[ ] Bit", and the four limits of
/// a gauge as "|||||".
class Drawing {
 public:
  // Keeps references to the service and the store, which have to outlive it.
  Drawing(CUIService& ui, const Text& progId, const CVirtualMemory& store, int storeId)
      : ui_(ui), progId_(progId), store_(store), memoryId_(storeId) {
    const XmlDocument navigation = GetXMLLoader().LoadFromString(ui_.GetLayoutDescription(user_, progId_, memoryId_));
    // The names of all entries are gathered before anything is drawn, because a control may link
    // to an entry that comes later. Entries below a segment have the same label in each, so the
    // segment is put in front, as in "Segment 3, ...".
    for (const XmlNode& entry : navigation.SelectNodes(u"//Entry")) {
      const Text parent = entry.ParentNode().GetAttribute(u"label");
      entries_[entry.GetAttribute(u"assignedApplicationViewId")] =
          (parent.starts_with(u"Segment") ? parent + u", " : Text()) + entry.GetAttribute(u"label");
    }
    // Starts at the topmost entries only; the ones below are reached by recursion.
    for (const XmlNode& entry : navigation.SelectNodes(u"//NavigationArea/Entry")) text_ += Draw(entry, {});
  }

  std::string GetText() const { return text_.ToUtf8(); }

 private:
  Text Draw(const XmlNode& entry, const Text& indent) {
    const Text label = entry.GetAttribute(u"label");
    // Stays 0 for an entry that is no segment. Entries below a segment thus keep adding to the
    // blocks that were cleared when the segment began.
    std::int32_t segment = 0;
    Scan(label, u"Segment %d", {&segment});
    if (segment != 0) blocks_.clear();

    Text text;
    const std::uint32_t id = CConversions::ToUInt32(entry.GetAttribute(u"assignedApplicationViewId"));
    const XmlDocument layout = GetXMLLoader().LoadFromString(ui_.GetLayoutDescriptionEx(user_, progId_, memoryId_, id));
    // Views without a label are skipped; those inside a tabbed container get a tab line above
    // them.
    for (const XmlNode& view : layout.SelectNodes(u"//ApplicationArea//GenericView[@label]")) {
      const bool isTab = view.ParentNode().Name() == u"TabbedContainer";
      if (isTab) text += indent + u"  /" + view.GetAttribute(u"label") + u"\\\n";
      text += DrawView(view, indent + u"  | ");
    }
    for (const XmlNode& child : entry.SelectNodes(u"./Entry")) text += Draw(child, indent + u"    ");

    if (segment != 0) {
      // The highest byte of a parameter id is its block. Segment 1 is block 2 and segments 2 to 8
      // are blocks 4 to 10, so segment 3 may show block 5 and nothing else.
      EXPECT_THAT(blocks_, testing::ElementsAre(segment == 1 ? 2 : segment + 2)) << label;
      // They look the same, but for their numbers.
      const Text general = Replace(text, label, u"Segment N");
      // Relies on segment 1 being drawn first; the others are compared with it.
      if (segment == 1) firstSegment_ = general;
      EXPECT_EQ(general, firstSegment_) << label;
      // The others have proved equal, so just their names remain in the drawing.
      if (segment != 1) text = {};
    }
    return indent + label + u"\n" + text;
  }

  // Collects controls in two columns until one starts a new row, then prints the columns side by
  // side. Several controls can be stacked in one column of a row.
  Text DrawView(const XmlNode& view, const Text& indent) {
    Text text;
    std::vector<Text> columns[2];
    const auto endRow = [&] {
      Text last;
      for (std::size_t i = 0; i < std::max(columns[0].size(), columns[1].size()); ++i) {
        Text line = i < columns[0].size() ? columns[0][i] : Text();
        // A right column of mere blanks is left out, so the line isn't padded for nothing.
        if (i < columns[1].size() && columns[1][i].view().find_first_not_of(u' ') != Text::npos) {
          while (line.size() < 56) line += u" ";
          line += columns[1][i];
        }
        // One field device stands for all.
        if (line != last) text += indent + line + u"\n";
        last = line;
      }
      for (auto& column : columns) column.clear();
    };
    for (const XmlNode& control : view.ChildNodes()) {
      const XmlNode location = control.SelectSingleNode(u"./Location");
      if (location && location.GetAttribute(u"newRow") == u"1") endRow();
      columns[location && location.GetAttribute(u"column") == u"1"].push_back(DrawControl(control));
    }
    // No control follows that could end the last row.
    endRow();
    return text;
  }

  Text DrawControl(const XmlNode& control) {
    const Text name = control.Name();
    if (name == u"FdtCaptionControl") return u"= " + control.GetAttribute(u"label") + u" =";
    if (name == u"FdtStaticTextControl") return control.GetAttribute(u"staticText");
    if (name == u"FdtCustomDialogControl") return u"(dialog of the control)";
    if (name == u"FdtImageControl") return u"(picture, or view of the control)";
    if (name == u"FdtBitControl") {
      return u"[ ] " + control.SelectSingleNode(u"./BitEnumeratorList/BitEnumerator").GetAttribute(u"label");
    }
    if (name == u"FdtLinearGaugeDisplay") {
      Text gauge = u"|";
      // A limit without a parameter leaves its place empty, so a gauge without limits comes out as
      // "|||||".
      for (const auto limit : {u"loloParamId", u"loParamId", u"hiParamId", u"hihiParamId"}) {
        const CPrimitiveParameter* parameter = FindParameter(control, limit);
        gauge += (parameter ? ::GetText(parameter->GetLabel()) : Text()) + u"|";
      }
      return gauge;
    }
    const CPrimitiveParameter* parameter = FindParameter(control, u"tag");
    // An unknown parameter is drawn with its XML, which makes the comparison fail and shows the
    // culprit.
    if (!parameter) return u"?" + control.Xml();
    const Text label = ::GetText(parameter->GetLabel());
    const Text link = control.GetAttribute(u"linkedViewID");
    if (!link.empty()) return label + u" -> " + entries_[link];
    // An absent attribute counts as enabled.
    const bool canChange =
        parameter->GetParameterHandling() == ParameterHandlingBoth && control.GetAttribute(u"enabled") != u"0";
    return canChange ? label + u": ___" : label;
  }

  // Also notes the block of the id, even when the store has no such parameter; Draw checks these
  // blocks at the end of a segment.
  const CPrimitiveParameter* FindParameter(const XmlNode& control, std::u16string_view attribute) {
    const ParameterId id = CConversions::ToUInt32(control.GetAttribute(attribute));
    if (id != 0) blocks_.insert(id >> 24);
    return store_.FindPrimitiveParameter(id);
  }

  // The search goes on behind each match, so inserted text is not replaced again. The text to
  // replace must not be empty, or the search would never advance.
  static Text Replace(const Text& text, const Text& from, const Text& to) {
    Text result;
    std::size_t start = 0;
    for (std::size_t at; (at = text.find(from, start)) != Text::npos; start = at + from.size()) {
      result += text.substr(start, at - start) + to;
    }
    return result + text.substr(start);
  }

  CUIService& ui_;
  const Text progId_;
  const CVirtualMemory& store_;
  const int memoryId_;
  const CUserInfo user_;
  std::map<Text, Text> entries_;  ///< by id
  std::set<int> blocks_;          ///< whose parameters the current segment shows
  Text firstSegment_;
  Text text_;
};

}  // namespace

// There is one expected drawing for both controls, so online and offline have to look the same.
TEST_F(DeviceMenus, ShowTheWholeDeviceOnlineAndOffline) {
  std::ifstream file(TEST_DATA "/Navigation.txt");
  // A file that can't be read gives an empty text and so a failed comparison.
  const std::string expected{std::istreambuf_iterator<char>(file), {}};
  EXPECT_EQ(Drawing(ui, kOnlineControlProgId, online, kOnlineParameters).GetText(), expected);
  EXPECT_EQ(Drawing(ui, kOfflineControlProgId, offline, kOfflineParameters).GetText(), expected);
}

TEST_F(DeviceMenus, NameASegmentByTheTagThatCameLast) {
  const auto getNames = [&] {
    Text names;
    for (const auto progId : {kOnlineControlProgId, kOfflineControlProgId}) {
      const XmlDocument menu = GetXMLLoader().LoadFromString(ui.GetLayoutDescription(user, progId, kOnlineParameters));
      for (const int segment : {2, 3}) {
        // Looked up by the id of the view, since the label is what is being asked for.
        const Text entry = Format(u"//Entry[@assignedApplicationViewId='%u']", MenuIds::Segment(segment));
        names += menu.SelectSingleNode(entry).GetAttribute(u"label") + u"; ";
      }
    }
    return names;
  };
  constexpr ParameterId kTag = 0x04102000;  // segment 2
  // The braces survive: a tag that was typed is not taken for a text key.
  EXPECT_EQ(ui.SetEngineeringValue(kOfflineParameters, kTag, u"{Boiler}"), u"");
  EXPECT_EQ(getNames(), u"Segment 2 - {Boiler}; Segment 3; Segment 2 - {Boiler}; Segment 3; ");
  // What the device sends replaces the tag typed offline, in the menus of both controls. 32
  // characters fill the whole tag.
  online.SetParameterRawValue(kTag, std::vector<std::uint8_t>(32, 'x'));
  const Text received = u"Segment 2 - " + Text(32, u'x') + u"; Segment 3; ";
  EXPECT_EQ(getNames(), received + received);
  EXPECT_EQ(ui.SetEngineeringValue(kOfflineParameters, kTag, u"a"), u"");
  // An empty tag leaves the bare name, without the dash.
  EXPECT_EQ(ui.SetEngineeringValue(kOfflineParameters, kTag, u""), u"");
  EXPECT_EQ(getNames(), u"Segment 2; Segment 3; Segment 2; Segment 3; ");
}

TEST_F(DeviceMenus, ShowTheStatesThatTheDeviceReports) {
  const auto set = [&](ParameterId id, std::int64_t state) {
    online.GetPrimitiveParameter(id).GetValueWrapper().SetInt64(state);
  };
  set(0x01122000, 2);  // the device
  set(0x01125013, 4);  // segment 3: power conditioners, physical layer, field devices
  set(0x01125014, 2);
  set(0x01125015, 3);
  ui.GetLayoutDescription(user, kOnlineControlProgId, kOnlineParameters);
  std::map<std::uint32_t, Text> states;
  const Text document = ui.BuildBoundStatus(kOnlineParameters, kOnlineControlProgId);
  for (const XmlNode& view : GetXMLLoader().LoadFromString(document).SelectNodes(u"//ApplicationView")) {
    states[CConversions::ToUInt32(view.GetAttribute(u"viewID"))] = view.GetAttribute(u"state");
  }
  // One view for the device and four for each of the eight segments: 1 + 8 * 4. This has to be
  // checked first, as the lookups below would add missing entries to the map.
  EXPECT_EQ(states.size(), 33u);
  EXPECT_EQ(states[MenuIds::kDevice], u"2");
  EXPECT_EQ(states[MenuIds::PowerConditioners(3)], u"4");
  EXPECT_EQ(states[MenuIds::PhysicalLayer(3)], u"2");
  EXPECT_EQ(states[MenuIds::FieldDevices(3)], u"3");
  // The segment shows 4, the highest of its three states 4, 2 and 3. The device keeps its own 2.
  EXPECT_EQ(states[MenuIds::Segment(3)], u"4");
  EXPECT_EQ(states[MenuIds::Segment(4)], u"0");
}
