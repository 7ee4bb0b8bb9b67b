#include "dtm/DeviceModel/communication/FFViewService.h"
#include "dtm/DeviceModel/services/DownloadService.h"
#include "dtm/DeviceModel/services/FFIdentificationService.h"
#include "dtm/DeviceModel/services/UploadService.h"
#include "tests/dtm/DeviceModel/ConnectedDevice.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

using Result = TransferResult;

constexpr ParameterId kTag = 0x02102000;   // of segment 1
constexpr ParameterId kTag2 = 0x04102000;  // of segment 2
constexpr ParameterId kStrategy = 0x02103000;
constexpr ParameterId kExecutionPeriod = 0x02000008;  // in no transfer

struct TransferServiceTest : ConnectedDevice {
  TransferServiceTest() {
    SetTag(2002, "Boiler");
    SetTag(2102, "Pump");
  }
  void SetTag(std::uint32_t index, std::string_view tag) {
    link->device.blocks.Set(index, StandIn::Wire::Characters(32, tag));
  }
  Text GetTag(std::uint32_t index) const {
    const StandIn::Bytes tag = link->device.blocks.Read(index);
    return Text::FromUtf8(std::string(tag.begin(), std::ranges::find(tag, 0)));
  }
  /// The accesses after the identity check.
  std::vector<Text> Transferred() {
    std::vector<Text> accesses = Accesses();
    accesses.erase(accesses.begin(), accesses.begin() + 4);
    return accesses;
  }
  void When(const Text& access, const std::function<void()>& action) {
    journal->onLine = [access, action](const Text& line) {
      if (line == u"device < " + access) action();
    };
  }
  TransferResult Run(CTransferService& service) {
    EXPECT_TRUE(service.Request(u"1"));
    const TransferResult result = service.Perform(u"1");
    EXPECT_EQ(parameters.GetSelected(), &online);
    EXPECT_FALSE(service.Cancel(u"1")) << "it has ended";
    return result;
  }
  std::pair<CBinaryBuffer, CBinaryBuffer> Images() const { return {offline.GetBuffer(true), offline.GetBuffer(false)}; }

  CFFIdentificationService identification{access, frame, services, u"FBAP", 400, tables.GetExpectedIdentity()};
  const CUpDownLoadEnvironment environment{parameters, communication, identification, services, frame, status, dataSet};
  CFFViewService views{communication, tables.GetViews(u"FBAP")};
  DeviceTransfers transfers{
      .uploadedViews = {u"tb_seg_1_view_1", u"tb_seg_1_view_2", u"tb_seg_1_view_3", u"tb_seg_1_view_4"},
      .uploadedParameters = {kTag, kTag2},
      .downloadedParameters = {kTag, kStrategy, kTag2, kTag}};
  CUploadService upload{environment, views, transfers};
  CDownloadService download{environment, user, transfers};
};

}  // namespace

TEST_F(TransferServiceTest, UploadsTheWholeDevice) {
  CUploadService everything(environment, views, tables.GetTransfers());
  Set(online, kStrategy, u"7");
  EXPECT_EQ(Run(everything), Result::Succeeded);
  EXPECT_THAT(Transferred(), SizeIs(110));
  EXPECT_EQ(Get(offline, kTag2), u"Pump");
  EXPECT_EQ(Get(offline, 0x03181000), u"4346445");
  EXPECT_EQ(Get(online, kTag2), u"");
  EXPECT_EQ(status.dataSetState, kDataSetAllDataLoaded);
  EXPECT_EQ(dataSet.Calls(), u"dirty publish");
  EXPECT_TRUE(frame.progress.starts_with(u"0 0 2 4 6 ")) << frame.progress;
  EXPECT_TRUE(frame.progress.ends_with(u" 96 98 [100]")) << frame.progress;
  EXPECT_THAT(frame.errors, IsEmpty());
}

TEST_F(TransferServiceTest, ACanceledUploadLeavesTheDataSetAsItWas) {
  Set(offline, kTag, u"applied");
  offline.ApplyEdit();
  Set(offline, kExecutionPeriod, u"5");
  const auto before = Images();
  When(u"read 4004", [&] { EXPECT_TRUE(upload.Cancel(u"1")); });  // an object in the middle of the third view
  EXPECT_EQ(Run(upload), Result::Canceled);
  EXPECT_THAT(Transferred(), SizeIs(9));
  EXPECT_EQ(Images(), before);
  EXPECT_EQ(status.dataSetState, kDataSetDefault);
  EXPECT_EQ(dataSet.Calls(), u"");
  EXPECT_EQ(frame.progress, u"0 0 16 33 [100]");

  journal->onLine = nullptr;
  EXPECT_FALSE(upload.Cancel(u"1"));
  EXPECT_EQ(Run(upload), Result::Succeeded);
  EXPECT_EQ(Get(offline, kTag), u"Boiler");
  EXPECT_EQ(Get(offline, kExecutionPeriod), u"1") << "the edit was not applied";
}

TEST_F(TransferServiceTest, AnUploadDoesNotApplyWhatTheUserEditsMeanwhile) {
  When(u"read 4004", [&] { Set(offline, kExecutionPeriod, u"5"); });
  EXPECT_EQ(Run(upload), Result::Succeeded);
  EXPECT_THAT(offline.GetModifiedParameterIds(), ElementsAre(kExecutionPeriod));
}

TEST_F(TransferServiceTest, ACanceledUploadKeepsWhatTheUserEditsMeanwhile) {
  When(u"read 4004", [&] {
    Set(offline, kExecutionPeriod, u"5");
    EXPECT_TRUE(upload.Cancel(u"1"));
  });
  EXPECT_EQ(Run(upload), Result::Canceled);
  EXPECT_THAT(offline.GetModifiedParameterIds(), ElementsAre(kExecutionPeriod));
  EXPECT_EQ(Get(offline, kExecutionPeriod), u"5");
}

TEST_F(TransferServiceTest, EachRequestIsCanceledByItself) {
  EXPECT_TRUE(upload.Request(u"1"));
  EXPECT_TRUE(upload.Request(u"2"));
  EXPECT_TRUE(upload.Cancel(u"1"));
  EXPECT_FALSE(upload.Cancel(u"3"));
  EXPECT_EQ(upload.Perform(u"2"), Result::Succeeded);
  Accesses();
  EXPECT_EQ(upload.Perform(u"1"), Result::Canceled);
  EXPECT_THAT(Accesses(), IsEmpty());
  EXPECT_EQ(Get(offline, kTag), u"Boiler") << "what the other one brought stays";
}

TEST_F(TransferServiceTest, AnUploadThatBreaksOffLeavesTheDataSetAsItWas) {
  Set(offline, kTag, u"edited");
  const auto before = Images();
  Treat(u"2102", {.kind = StandIn::Treatment::AnswerShort, .bytes = 31});  // the last one
  EXPECT_EQ(Run(upload), Result::Failed);
  EXPECT_EQ(Images(), before);
  EXPECT_EQ(status.dataSetState, kDataSetDefault);
  EXPECT_EQ(services.log.back(), u"0 Error during upload | ##UPLOAD_SERVICE_ERROR_READING_PARAM");

  Treat(u"4000", {.kind = StandIn::Treatment::AnswerShort, .bytes = 3});
  EXPECT_EQ(Run(upload), Result::Failed);
  EXPECT_EQ(services.log.back(), u"0 Error during upload | ##UPLOAD_SERVICE_ERROR_READING_VIEW");

  link->TreatAllWell();
  dataSet.failing = true;
  EXPECT_EQ(Run(upload), Result::Failed) << "what cannot be saved is no success";
}

TEST_F(TransferServiceTest, ARefusedItemDoesNotKeepTheOthers) {
  Refuse(u"4004");
  EXPECT_EQ(Run(upload), Result::Refused);
  EXPECT_THAT(Transferred(), SizeIs(12));
  EXPECT_EQ(Get(offline, kTag), u"Boiler");
  EXPECT_EQ(status.dataSetState, kDataSetDefault);
  EXPECT_EQ(dataSet.Calls(), u"dirty publish");
  EXPECT_THAT(frame.errors, SizeIs(1));

  Set(offline, kTag, u"A");
  Set(offline, kTag2, u"B");
  offline.ApplyEdit();
  Refuse(u"2002");
  EXPECT_EQ(Run(download), Result::Refused);
  EXPECT_EQ(GetTag(2002), u"Boiler");
  EXPECT_EQ(GetTag(2102), u"B");
  EXPECT_EQ(status.dataSetState, kDataSetDefault);
  EXPECT_EQ(Get(online, kTag), u"");
}

TEST_F(TransferServiceTest, LeavesAnotherDeviceAlone) {
  GetLanguageSupport().SetText(u"eERROR_CONNECTED_DEVICE", u"another device");
  link->device.blocks.Set(411, {0, 2});
  for (CTransferService* service :
       {static_cast<CTransferService*>(&upload), static_cast<CTransferService*>(&download)}) {
    frame = {};
    EXPECT_EQ(Run(*service), Result::Failed);
    EXPECT_THAT(Transferred(), IsEmpty());
    EXPECT_THAT(frame.errors, ElementsAre(u"another device"));
    EXPECT_EQ(frame.progress, u"0 [100]");
    EXPECT_EQ(dataSet.Calls(), u"");
  }
}

TEST_F(TransferServiceTest, DownloadsTheDataSet) {
  Set(offline, kTag, u"Mixer");
  Set(offline, kStrategy, u"7");
  offline.ApplyEdit();
  EXPECT_EQ(Run(download), Result::Succeeded);
  EXPECT_THAT(Transferred(), SizeIs(4));
  EXPECT_EQ(GetTag(2002), u"Mixer");
  EXPECT_EQ(GetTag(2102), u"");
  EXPECT_EQ(link->device.blocks.Read(2003), (StandIn::Bytes{0, 7}));
  EXPECT_EQ(status.dataSetState, kDataSetAllDataLoaded);
  EXPECT_EQ(dataSet.Calls(), u"publish");
  EXPECT_EQ(frame.progress, u"0 0 25 50 75 [100]");
  EXPECT_EQ(user.questions, 0);

  frame = {};
  Accesses();
  When(u"write 2003 0007", [&] { download.Cancel(u"1"); });
  EXPECT_EQ(Run(download), Result::Canceled);
  EXPECT_THAT(Transferred(), SizeIs(2));
  EXPECT_EQ(frame.progress, u"0 0 25");
  EXPECT_EQ(dataSet.Calls(), u"publish");

  Lose(u"2003");
  EXPECT_EQ(Run(download), Result::Failed);
  EXPECT_EQ(services.log.back(), u"0  | ##DOWNLOAD_SERVICE_ERROR_WRITING_PARAM");
}

TEST_F(TransferServiceTest, AsksBeforeADownloadDropsEdits) {
  Set(offline, kTag, u"edited");
  for (const char16_t* answer : {u"buttonCancel", u"nobutton"}) {
    user.answer = answer;
    EXPECT_FALSE(download.Request(u"1"));
    EXPECT_FALSE(download.Cancel(u"1"));
  }
  EXPECT_EQ(Get(offline, kTag), u"edited");
  user.answer = u"buttonOk";
  EXPECT_TRUE(download.Request(u"1"));
  EXPECT_EQ(Get(offline, kTag), u"");
  EXPECT_EQ(user.questions, 3);
}

TEST_F(TransferServiceTest, TransfersWithoutItems) {
  CUploadService nothing(environment, views, {});
  EXPECT_EQ(Run(nothing), Result::Succeeded);
  EXPECT_EQ(frame.progress, u"0 50 [100]");
}

TEST_F(TransferServiceTest, WorksWhileTheFrameGoesOn) {
  EXPECT_TRUE(upload.Request(u"1"));
  TransferResult results[2];
  Threading::ThreadInfo worker = Threading::CThreadRunner::Run([&] {
    results[0] = upload.Perform(u"1");
    results[1] = upload.Perform(u"2");
  });
  When(u"read 4004", [&, isFirst = true]() mutable {
    if (!std::exchange(isFirst, false)) return;
    EXPECT_TRUE(upload.Request(u"2"));
    EXPECT_TRUE(upload.Cancel(u"1"));
  });
  WaitForAny({&worker.Ended()}, INFINITE, Serve::Messages);
  EXPECT_EQ(results[0], Result::Canceled);
  EXPECT_EQ(results[1], Result::Succeeded);
  EXPECT_EQ(Get(offline, kTag), u"Boiler");
  EXPECT_EQ(parameters.GetSelected(), &online);
}
