#include "dtm/DeviceModel/communication/FFViewService.h"
#include "tests/dtm/DeviceModel/ConnectedDevice.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr ParameterId kAddress = 0x07163016;  // of the seventh field device of segment 5
constexpr ParameterId kJitter = 0x07163017;
constexpr ParameterId kSignalLevel = 0x0716301A;
constexpr ParameterId kTag = 0x02102000;

struct FFCommunicationServiceTest : ConnectedDevice {
  FFCommunicationServiceTest() {
    CLanguageSupport& texts = GetLanguageSupport();
    texts.SetText(u"FMS_READ_SERVICE_ERROR_WITHOUT_SUBINDEX", u"read %d/%d of %u");
    texts.SetText(u"FMS_READ_SERVICE_ERROR_WITH_SUBINDEX", u"read %d/%d of %u.%u");
    texts.SetText(u"FMS_WRITE_SERVICE_ERROR_WITHOUT_SUBINDEX", u"write %d/%d of %u");
    texts.SetText(u"FMS_WRITE_SERVICE_ERROR_WITH_SUBINDEX", u"write %d/%d of %u.%u");
    texts.SetText(u"DEVICE_COMMUNICATION_ERROR", u"no answer");
    texts.SetText(u"tag_desc_label", u"Tag");
    texts.SetText(u"permitted_mode", u"Permitted");
    texts.SetText(u"FF_FMS_SERVICE_ERROR_6_NAME", u"access");
    texts.SetText(u"FF_FMS_SERVICE_ERROR_6_DESC", u"Access");
    texts.SetText(u"FF_FMS_SERVICE_ERROR_6_5_NAME", u"denied");
    texts.SetText(u"FF_FMS_SERVICE_ERROR_6_5_DESC", u"Access \"denied\"");
  }
  void SetObject(std::uint32_t index, std::u16string_view hex) {
    link->device.blocks.Set(index, *StandIn::FromHex(hex));
  }
};

}  // namespace

TEST_F(FFCommunicationServiceTest, ReadsAWholeRecord) {
  SetObject(2470, u"2041200000412800000001F401C20258000102");
  EXPECT_TRUE(communication.ReadParameter(kAddress));
  EXPECT_THAT(Accesses(), ElementsAre(u"read 2470"));
  EXPECT_EQ(Get(online, kAddress), u"32");
  EXPECT_EQ(Get(online, kJitter), u" 10.0");
  EXPECT_EQ(Get(online, kSignalLevel), u"500");
  EXPECT_THAT(controls.told,
              ElementsAre(u"all 1 <DTMInfo isCommunicating='1' />", u"all 1 <DTMInfo isCommunicating='0' />"));
}

TEST_F(FFCommunicationServiceTest, WritesAndMarksTheDeviceAsModified) {
  Set(online, kTag, u"Boiler");
  EXPECT_TRUE(communication.WriteParameter(kTag, false));
  EXPECT_EQ(link->device.blocks.Read(2002), StandIn::Wire::Characters(32, "Boiler"));
  EXPECT_TRUE(status.modifiedInDevice);
}

TEST_F(FFCommunicationServiceTest, ReportsARefusalOnce) {
  const auto member = [&] {  // MODE_BLK.PERMITTED of the device's own block, which goes alone only by its number
    return communication.ExecuteCommand(*communication.GetCommandAssembler().GetCommand(11));
  };
  const struct {
    std::function<bool()> exchange;
    Text message;
    Text document;
  } kCases[] = {
      {[&] { return communication.WriteParameter(kTag, false); }, u"write 6/5 of 2002 (Tag)",
       u"serviceName=\"FMS Write\" objectIndex=\"2002\""},
      {[&] { return communication.ReadParameter(kTag); }, u"read 6/5 of 2002 (Tag)",
       u"serviceName=\"FMS Read\" objectIndex=\"2002\""},
      {member, u"write 6/5 of 2805.3 (Permitted)", u"serviceName=\"FMS Write\" objectIndex=\"2805\" subIndex=\"3\""},
  };
  Refuse(u"*");
  for (const auto& [exchange, message, document] : kCases) {
    frame.errors.clear();
    services.log.clear();
    controls.told.clear();
    EXPECT_FALSE(exchange());
    EXPECT_THAT(frame.errors, ElementsAre(message));
    EXPECT_THAT(services.log, ElementsAre(u"0 " + message + u" | "));
    EXPECT_THAT(controls.told,
                ElementsAre(u"all 1 <DTMInfo isCommunicating='1' />",
                            u"all 601 <FFError " + document +
                                u" VFDTag=\"FBAP\" errorClass=\"6\" errorCode=\"5\" errorClassName=\"access\""
                                u" errorClassDesc=\"Access\" errorCodeName=\"denied\""
                                u" errorCodeDesc=\"Access &quot;denied&quot;\"/>",
                            u"all 1 <DTMInfo isCommunicating='0' />"));
  }
  EXPECT_FALSE(status.modifiedInDevice);
}

TEST_F(FFCommunicationServiceTest, FailsWithoutAUsableAnswer) {
  Set(online, kTag, u"kept");
  const auto answerShort = [&](std::size_t bytes) {
    Treat(u"2002", {.kind = StandIn::Treatment::AnswerShort, .bytes = bytes});
  };
  const struct {
    std::function<void()> prepare;
    Text message;
    Text failure;
  } kCases[] = {{[&] { answerShort(31); }, u"##DEVICE_ANSWER_TOO_SHORT", u"555 31 bytes instead of 32"},
                {[&] { Lose(u"2002"); }, u"no answer", u"512 "}};
  for (const auto& [prepare, message, failure] : kCases) {
    prepare();
    frame.errors.clear();
    controls.told.clear();
    communication.GetCommunicationOptimizer().IsReadNeeded(kAddress);
    EXPECT_EQ(Failure([&] { communication.ReadParameter(kTag); }), failure);
    EXPECT_EQ(frame.errors.front(), message);
    EXPECT_EQ(controls.told.back(), u"all 1 <DTMInfo isCommunicating='0' />");
    EXPECT_TRUE(communication.GetCommunicationOptimizer().IsReadNeeded(kAddress));
  }
  EXPECT_THAT(services.log, testing::Contains(u"0 Error reading from device. | "
                                              u"Error during reading from object index 2002.\n"));
  journal->onLine = nullptr;
  access.SetTimeLimits({});
  answerShort(0);
  EXPECT_FALSE(communication.ReadParameter(kTag));
  EXPECT_EQ(Get(online, kTag), u"kept");
}

TEST_F(FFCommunicationServiceTest, ReadsTheOtherObjectsOfAViewWhenOneIsRefused) {
  CFFViewService views(communication, tables.GetViews(u"FBAP"));
  SetObject(2837, std::u16string(64, u'0') + u"070605");  // the state of segment 3
  EXPECT_TRUE(views.ReadView(u"tb_vxm_view_3"));
  EXPECT_THAT(Accesses(), ElementsAre(u"read 4162", u"read 4163", u"read 4164", u"read 4165"));
  EXPECT_EQ(Get(online, 0x01125014), u"6");

  Refuse(u"4163");
  EXPECT_FALSE(views.ReadView(u"tb_vxm_view_3"));
  EXPECT_THAT(Accesses(), SizeIs(4));
  EXPECT_THAT(frame.errors, SizeIs(1));
  EXPECT_TRUE(views.ReadView(u"unknown"));
  EXPECT_THAT(Accesses(), IsEmpty());
}

TEST_F(FFCommunicationServiceTest, ReadsManagementObjects) {
  access.SetVfdConnectionType(u"MIB", EVfdConnectionType::NetworkManagement);
  EXPECT_EQ(communication.FMSReadFromMIB(272), u"FF");
  Refuse(u"MIB:272");
  EXPECT_EQ(communication.FMSReadFromMIB(272, 1), std::nullopt);
  EXPECT_THAT(frame.errors, ElementsAre(u"read 6/5 of 272.1"));
  status.state = DtmState::Configured;
  EXPECT_EQ(Failure([&] { communication.FMSReadFromMIB(272); }), u"512 ");
  EXPECT_THAT(frame.errors, ElementsAre(u"read 6/5 of 272.1", u"no answer"));
}

TEST_F(FFCommunicationServiceTest, AsksForWhatCanBeDoneWithout) {
  CFmsServiceError refusal;
  const auto read = [&](CFFH1AccessSynchron& bus) {
    Text data;
    return bus.FMSRead(u"FBAP", 2002, {}, data, refusal);
  };
  EXPECT_TRUE(communication.Ask(read));
  Refuse(u"2002");
  EXPECT_FALSE(communication.Ask(read));
  EXPECT_EQ(refusal.errorInfo.errorCode, 5);
  EXPECT_THAT(frame.errors, IsEmpty());
  status.state = DtmState::Configured;
  EXPECT_FALSE(communication.Ask(read));
  EXPECT_THAT(frame.errors, ElementsAre(u"no answer"));
}

TEST_F(FFCommunicationServiceTest, PublishesAnswersAsTheyCome) {
  access.Connect();
  communication.PublishFMSStatus(u"FBAP");
  communication.PublishFMSIdentify(u"FBAP");
  communication.PublishFMSGetOd(u"FBAP", true, false, EOdIndexKind::Index, 2005);
  communication.PublishSMIdentify();
  communication.PublishSMFindTag(CSmQueryPhysicalDevice{u"VXM-01"});
  const std::pair<Text, const char*> kExpected[] = {{u"all 602 ", "FmsStatusResponse"},
                                                    {u"all 603 ", "FmsIdentifyResponse"},
                                                    {u"all 604 ", "FmsGetOdResponse"},
                                                    {u"all 604 ", "SmIdentifyResponse"},
                                                    {u"all 605 ", "SmReplyPhysicalDevice"}};
  ASSERT_THAT(controls.told, SizeIs(std::size(kExpected)));
  for (std::size_t i = 0; i < std::size(kExpected); ++i) {
    EXPECT_TRUE(controls.told[i].starts_with(kExpected[i].first)) << controls.told[i];
    EXPECT_THAT(controls.told[i].ToUtf8(), testing::HasSubstr(kExpected[i].second));
  }
}
