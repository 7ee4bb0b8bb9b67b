#include <sstream>

#include "interfaces/UpdateKinds.h"
#include "platform/text/Format.h"
#include "platform/text/Paths.h"
#include "platform/windows/NumberFormat.h"
#include "platform/windows/SaveDialog.h"
#include "tests/ui/ControlTest.h"
#include "ui/framework/control/UICtrl.h"
#include "ui/observe/EditModel.h"
#include "ui/observe/SegmentTracePageDlg.h"

namespace Observe {
namespace {

using testing::ElementsAre;
using testing::FieldsAre;
using testing::IsEmpty;
using enum CSegmentTracePageDlg::Item;

// Of the first segment.
constexpr ParameterId kDevices = 34791424, kVoltage = 34811904, kNoise = 34902016;
constexpr ParameterId kLowestVoltage = 34828288, kHighestVoltage = 34820096, kHighestNoise = 34910208;

/// A DTM that also has a way to the user.
class AskingDtm : public FakeControlDtm {
 public:
  struct User : ComObject<IUserInteraction> {
    HRESULT ShowMessage(std::int32_t, const Text& title, const Text& message) override {
      told.push_back(title + u": " + message);
      return S_OK;
    }
    HRESULT ShowQuestion(std::int32_t, const Text&, const Text&, std::int32_t, std::int32_t,
                         std::int32_t* given) override {
      told.push_back(u"question");
      *given = answer();
      return S_OK;
    }
    std::vector<Text> told;
    std::function<EMessageAnswer()> answer = [] { return kAnswerNo; };
  };

  HRESULT QueryInterface(const GUID& iid, void** object) override {
    return iid == IUserInteraction::IID ? user->QueryInterface(iid, object)
                                        : FakeControlDtm::QueryInterface(iid, object);
  }

  const ComPtr<User> user = new User;
};

/// The observe control, started on a DTM that is online.
class TracePageTest : public testing::Test {
 protected:
  TracePageTest() {
    Gui::Clock::Stop();
    dtm->texts = {{u"NUM_FD_Label", u"Devices"},
                  {u"OUT_VOLTAGE_Label", u"Voltage"},
                  {u"NOISE_Label", u"<Noise's & hum>"},
                  {u"SIG_LEV_MIN_Label", u"Weakest"},
                  {u"SIG_LEV_MAX_Label", u"Strongest"},
                  {u"OBSERVEUI_DIALOG_TEXT_4", u"None"},
                  {u"OBSERVEUI_DIALOG_TEXT_9", u"Start"},
                  {u"OBSERVEUI_DIALOG_TEXT_10", u"Stop"},
                  {u"unit_code_1240", u"V"}};
    CheckResult(control->CreateIn(top));
    VARIANT_BOOL accepted = VARIANT_FALSE;
    CheckResult(control->Init(u"id", u"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml'/>",
                              static_cast<IDTMBaseServices*>(dtm.Get()), &accepted));
    for (const Gui::Thing& thing : Gui::DescribeScreen(top)) {
      if (thing.kind == u"plot") plot = Gui::Plot(thing.window);
    }
    page = plot.Parent();
  }
  ~TracePageTest() override { control->Close(); }

  void Pick(int box, const Text& entry) { ASSERT_TRUE(Gui::User::Pick(page.Child(box), entry)) << entry; }
  void Click(int button) { ASSERT_TRUE(Gui::User::Click(page.Child(button))); }
  bool IsRecording() const { return page.Child(kStartStopButton).GetText() == u"Stop"; }
  void Record(const Text& first, const Text& second) {
    Pick(kFirstParameterBox, first);
    Pick(kSecondParameterBox, second);
    Click(kStartStopButton);
  }

  void Notify(std::int32_t kind, const Text& text) { control->UpdateUI(kind, Variant(text)); }
  void GoOffline() { Notify(UpdateKind::kDtmInfo, u"<DTMInfo state='Aborted'/>"); }
  void Announce(ParameterId id, const Text& value, bool isAvailable = true) {
    dtm->parameters[id].controlData = Format(u"<ControlData value='%s' available='%d'/>", value, int{isAvailable});
    Notify(UpdateKind::kParameterChanged, CConversions::ToString(id));
  }
  void Tick() { Gui::Clock::Advance(10'000); }
  void TickAndRead(const Text& devices, const Text& voltage) {
    Tick();
    Announce(kDevices, devices);
    Announce(kVoltage, voltage);
  }

  /// The lines of an exported file, without their first fields, which go to "times".
  std::vector<std::string> Export() {
    std::filesystem::remove(NativePath(file));
    chooseFile = [this] { return file; };
    Click(kExportButton);
    std::istringstream bytes(ReadWholeFile(file).value_or("\tno file\r\n"));
    std::vector<std::string> lines;
    times.clear();
    for (std::string time, rest; std::getline(bytes >> std::ws, time, '\t') && std::getline(bytes, rest, '\r');) {
      times.push_back(time);
      lines.push_back(rest);
    }
    return lines;
  }
  std::vector<Text> Told() { return std::exchange(dtm->user->told, {}); }

  const Apartment apartment;
  const Gui::Application application{Gui::Application::Screen::Offscreen};
  const Gui::Owned<Gui::Panel> top = Gui::Panel::CreateTopLevel(u"Test", {1000, 700});
  const Gui::UserLocaleStandIn locale{u"en_US"};
  const Text file = Text::FromUtf8(testing::TempDir()) + u"trace.csv";
  std::function<Text()> chooseFile = [] { return Text(); };
  const Gui::SaveDialogStandIn saveDialog{[this](const Gui::SaveDialog&) {
    dtm->user->told.push_back(u"dialog");
    return chooseFile();
  }};
  const ComPtr<AskingDtm> dtm = new AskingDtm;
  const ComPtr<CFdtActiveXImpl> control = new CUICtrl<CEditModel>;
  Gui::Plot plot;
  Gui::Window page;
  std::vector<std::string> times;
};

TEST_F(TracePageTest, EachTickGivesOneRowWhateverIsChosen) {
  const struct {
    Text first, second;
    std::vector<std::string> lines;
  } cases[] = {
      {u"Voltage", u"Devices", {"Voltage\tDevices", "28.40\t5.00", "27.00\t6.00"}},
      {u"Devices", u"Voltage", {"Devices\tVoltage", "5.00\t28.40", "6.00\t27.00"}},
      {u"Voltage", u"None", {"Voltage\t", "28.40\t0.00", "27.00\t0.00"}},
      {u"None", u"Voltage", {"\tVoltage", "0.00\t28.40", "0.00\t27.00"}},
      {u"Voltage", u"Voltage", {"Voltage\tVoltage", "28.40\t28.40", "27.00\t27.00"}},
  };
  for (const auto& [first, second, lines] : cases) {
    Record(first, second);
    TickAndRead(u"5", u" 28.4");
    const std::string firstTime = FormatTimeStamp().ToUtf8();
    TickAndRead(u"6", u" 27.0");
    Click(kStartStopButton);
    EXPECT_EQ(Export(), lines);
    EXPECT_THAT(times, ElementsAre("Time", firstTime, FormatTimeStamp().ToUtf8()));
  }
}

TEST_F(TracePageTest, ARowNeverMixesTwoReads) {
  Record(u"Voltage", u"Devices");
  Announce(kDevices, u"1");  // for another reader, before the first tick
  Announce(kVoltage, u"1");
  Tick();
  Announce(kDevices, u"2");
  Tick();  // in the middle of a slow read
  Announce(kVoltage, u"2");
  Announce(kDevices, u"3");
  const std::string time = FormatTimeStamp().ToUtf8();
  Gui::Clock::Advance(700);
  Announce(kVoltage, u"3");
  Announce(kDevices, u"4");  // for another reader again
  Announce(kVoltage, u"4");
  EXPECT_THAT(Export(), ElementsAre("Voltage\tDevices", "3.00\t3.00"));
  EXPECT_THAT(times, ElementsAre("Time", time));

  Tick();
  Announce(kDevices, u"5");
  Click(kStartStopButton);
  Click(kStartStopButton);
  Announce(kVoltage, u"5");
  EXPECT_THAT(Export(), IsEmpty());
}

TEST_F(TracePageTest, WhatIsNoMeasurementGetsNoPointAndAnEmptyField) {
  Record(u"Voltage", u"Devices");
  TickAndRead(u"5", u"-/-");
  Tick();
  Announce(kDevices, u"5", false);
  Announce(kVoltage, u"28.4", false);
  EXPECT_THAT(Export(), ElementsAre("Voltage\tDevices", "\t5.00", "\t"));
  EXPECT_THAT(plot.Samples(CConversions::ToString(kVoltage)), IsEmpty());
  EXPECT_EQ(plot.Samples(CConversions::ToString(kDevices)).size(), 1u);
}

TEST_F(TracePageTest, RowsAndPointsOlderThanTheSpanGo) {
  Record(u"Devices", u"None");
  for (int tick = 1; tick <= 150; ++tick) TickAndRead(CConversions::ToString(tick), u"0");
  const std::vector<std::string> lines = Export();
  ASSERT_EQ(lines.size(), 61u);
  EXPECT_EQ(lines[1], "91.00\t0.00");
  EXPECT_EQ(plot.Samples(CConversions::ToString(kDevices)).size(), 60u);

  Click(kStartStopButton);
  Pick(kTimeSpanBox, u"##OBSERVEUI_XSPAN_24HOUR");
  Pick(kUpdateIntervalBox, u"##OBSERVEUI_UPDATERATE_2SEC");
  EXPECT_EQ(plot.Channels().at(0).capacity, 49'680u);
  EXPECT_NEAR(plot.GetXAxis().span, 1, 1e-6);
}

TEST_F(TracePageTest, AValueChosenInTheMiddleOfARecordingGetsIntoNoColumn) {
  Record(u"Voltage", u"Devices");
  Notify(UpdateKind::kDtmInfo, u"<DTMInfo state='Online'/>");  // frees the boxes
  Pick(kSecondParameterBox, u"<Noise's & hum>");
  TickAndRead(u"5", u"28.4");
  Announce(kNoise, u"14");
  EXPECT_THAT(Export(), ElementsAre("Voltage\tDevices", "28.40\t"));
}

TEST_F(TracePageTest, AxesFollowTheLimits) {
  Pick(kFirstParameterBox, u"Voltage");
  const struct {
    Text low, high;
    double start, span;
    std::size_t lines;
  } cases[] = {{u"10", u"50", 8, 52, 2},  {u"-10", u"50", -12, 72, 2}, {u"0", u"30", 0, 36, 2},
               {u"50", u"30", 40, 10, 2}, {u"-/-", u"2.5", 0, 3, 1},   {u"-/-", u">>>", 0, 10, 0}};
  for (const auto& [low, high, start, span, lines] : cases) {
    Announce(kLowestVoltage, low, false);
    Announce(kHighestVoltage, high, false);
    ASSERT_EQ(plot.YAxes().size(), 1u);
    EXPECT_DOUBLE_EQ(plot.YAxes()[0].start, start) << low;
    EXPECT_DOUBLE_EQ(plot.YAxes()[0].span, span) << high;
    EXPECT_EQ(plot.LimitLines().size(), lines);
  }

  Pick(kSecondParameterBox, u"<Noise's & hum>");
  Announce(kHighestVoltage, u"31");
  Announce(kHighestNoise, u"50");
  EXPECT_THAT(plot.LimitLines(),
              ElementsAre(FieldsAre(u"axis_out_voltage", 31, 0xFF80FF), FieldsAre(u"axis_noise", 50, 0xFFFF80)));
  EXPECT_EQ(plot.YAxes().at(0).title, u"V");
  EXPECT_EQ(plot.YAxes().at(1).side, Gui::Plot::Side::Right);
}

TEST_F(TracePageTest, BothSignalLevelsShareTheLeftAxis) {
  Pick(kFirstParameterBox, u"Strongest");
  Pick(kSecondParameterBox, u"Weakest");
  ASSERT_EQ(plot.YAxes().size(), 1u);
  EXPECT_EQ(plot.YAxes()[0].side, Gui::Plot::Side::Left);
  EXPECT_THAT(plot.Channels(), ElementsAre(FieldsAre(u"34881536", u"Strongest", u"axis_signal_level", 0x0000FF, 60),
                                           FieldsAre(u"34861056", u"Weakest", u"axis_signal_level", 0xFF0000, 60)));
}

TEST_F(TracePageTest, ThePlotTakesTheRoomThatTheViewHasToSpare) {
  const Gui::ScrollView view(page.Parent());
  const struct {
    Gui::Size view, plot;
  } cases[] = {{{1280, 646}, {1025, 577}}, {{400, 300}, {525, 377}}, {{780, 446}, {525, 377}}};
  for (const auto& [viewSize, plotSize] : cases) {
    view.Resize(viewSize);
    EXPECT_EQ(plot.GetRect().Extent(), plotSize) << viewSize.width;
    EXPECT_EQ(page.Child(kActionsGroup).GetRect().x, plot.GetRect().Right() + 7);
    EXPECT_LE(page.Child(kExportButton).GetRect().Right(), page.GetRect().width);
    EXPECT_EQ(view.ClientSize() != viewSize, viewSize.width < 780) << "scroll bars at " << viewSize.width;
  }
}

TEST_F(TracePageTest, AFileThatTakesNoBytesIsNoExport) {
  const Text full = file + u".full";
  std::filesystem::create_symlink("/dev/full", NativePath(full));
  Record(u"Voltage", u"None");
  TickAndRead(u"5", u"28.4");
  Click(kStartStopButton);
  chooseFile = [&] { return full; };
  Click(kExportButton);
  Click(kStartStopButton);
  EXPECT_THAT(Told(),
              ElementsAre(u"dialog", u"BREMO VXM DTM: Error during CSV-Export.: No space left on device", u"question"));
}

TEST_F(TracePageTest, AFolderThatTakesNoFileBringsTheDialogAgain) {
  Click(kExportButton);
  EXPECT_THAT(Told(), IsEmpty());
  Record(u"Voltage", u"None");
  Text answer = u"/no/such/folder/trace.csv";
  chooseFile = [&] { return std::exchange(answer, file); };
  Click(kExportButton);
  EXPECT_THAT(Told(), ElementsAre(u"dialog", u"Error: CreateFile failed with error code 3",
                                  testing::Truly([](const Text& told) { return told.starts_with(u"Insufficient"); }),
                                  u"dialog"));
}

TEST_F(TracePageTest, WithoutPrivateDialogsYesKeepsTheRows) {
  Record(u"Voltage", u"None");
  Click(kStartStopButton);
  Notify(UpdateKind::kDtmInfo, u"<DTMInfo isPrivateDialogEnabled='0'/>");
  dtm->user->answer = [] { return kAnswerYes; };
  Click(kStartStopButton);
  EXPECT_THAT(Told(), ElementsAre(u"question"));
  EXPECT_FALSE(IsRecording());
}

TEST_F(TracePageTest, RowsThatComeAfterAnExportAreAskedAboutWhenTheConnectionBroke) {
  Record(u"Voltage", u"None");
  chooseFile = [this] {
    TickAndRead(u"5", u"28.4");
    return file;
  };
  Click(kExportButton);
  EXPECT_THAT(*ReadWholeFile(file), testing::HasSubstr("28.40"));
  TickAndRead(u"5", u"9.1");
  GoOffline();
  Notify(UpdateKind::kDtmInfo, u"<DTMInfo state='Online'/>");
  Click(kStartStopButton);
  EXPECT_THAT(Told(), ElementsAre(u"dialog", u"question"));
}

TEST_F(TracePageTest, NothingStartsWhenTheConnectionOrTheControlGoesBehindTheQuestion) {
  Record(u"Voltage", u"None");
  Click(kStartStopButton);
  const int timers = Gui::Application::TimerCount();
  dtm->user->answer = [this] { return GoOffline(), kAnswerNo; };
  Click(kStartStopButton);
  EXPECT_FALSE(IsRecording());
  EXPECT_EQ(Gui::Application::TimerCount(), timers);

  Notify(UpdateKind::kDtmInfo, u"<DTMInfo state='Online'/>");
  Told();
  dtm->user->answer = [this] { return control->Close(), kAnswerYes; };
  Click(kStartStopButton);
  EXPECT_THAT(Told(), ElementsAre(u"question"));
  EXPECT_EQ(Gui::Application::TimerCount(), 0);
}

TEST_F(TracePageTest, ItWorksOnlyOnlineAndConnectsUnlessTheCommunicationIsGone) {
  const struct {
    Text reported, byNow;
    bool isEnabled;
    std::ptrdiff_t connects;
  } cases[] = {{u"CommunicationSet", u"CommunicationSet", false, 1},
               {u"GoingOnline", u"Online", false, 0},
               {u"Online", u"Online", true, 0},
               {u"CommunicationSet", u"Configured", false, 0}};
  for (const auto& [reported, byNow, isEnabled, connects] : cases) {
    dtm->info = Format(u"<DTMInfo state='%s'/>", byNow);
    dtm->calls.clear();
    Notify(UpdateKind::kDtmInfo, Format(u"<DTMInfo state='%s'/>", reported));
    EXPECT_EQ(page.Child(kStartStopButton).IsEnabled(), isEnabled) << reported;
    EXPECT_EQ(std::ranges::count(dtm->calls, Text(u"command 0 ")), connects) << reported << ' ' << byNow;
  }
}

TEST_F(TracePageTest, AReleasedControlReadsNoMore) {
  Record(u"Voltage", u"None");
  VARIANT_BOOL accepted = VARIANT_FALSE;
  control->PrepareToRelease(&accepted);
  EXPECT_EQ(accepted, VARIANT_TRUE);
  dtm->calls.clear();
  Tick();
  EXPECT_THAT(dtm->calls, IsEmpty());
}

TEST_F(TracePageTest, ANewLanguageKeepsTheChoices) {
  Pick(kTimeSpanBox, u"##OBSERVEUI_XSPAN_1HOUR");
  dtm->texts[u"OBSERVEUI_XSPAN_1HOUR"] = u"1 Std.";
  dtm->texts[u"OBSERVEUI_DIALOG_TEXT_11"] = u"Ansicht";
  Notify(UpdateKind::kDtmInfo, u"<DTMInfo languageChanged='1'/>");
  EXPECT_EQ(page.Child(kTimeSpanBox).GetText(), u"1 Std.");
  EXPECT_THAT(Gui::DescribeScreen(top), testing::Contains(testing::Field(&Gui::Thing::text, u"Ansicht 8")));
}

}  // namespace
}  // namespace Observe
