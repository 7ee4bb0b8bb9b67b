#include "dtm/DeviceModel/services/FFIdentificationService.h"
#include "tests/dtm/DeviceModel/ConnectedDevice.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct FFIdentificationServiceTest : ConnectedDevice {
  FFIdentificationServiceTest() {
    GetLanguageSupport().SetText(u"ERROR_MISMATCH_COMMAND_1", u"%u.%u.%u.%u, not %u.%u.%u.%u");
    GetLanguageSupport().SetText(u"FF_IDENTITY_DEVICETYPE_ERROR", u"no device type");
    GetLanguageSupport().SetText(u"CANNOT_CONNECT_TO_DEVICE", u"no device");
  }
  /// The error text; empty for the expected device.
  Text Check() {
    Text error;
    const bool expected = identification.IsExpectedDeviceTypeConnected(&error);
    EXPECT_EQ(expected, error.empty());
    return error;
  }
  void SetObject(std::uint32_t index, std::u16string_view hex) {
    link->device.blocks.Set(index, *StandIn::FromHex(hex));
  }

  CFFIdentificationService identification{access, frame, services, u"FBAP", 400, tables.GetExpectedIdentity()};
};

}  // namespace

TEST_F(FFIdentificationServiceTest, KnowsTheDevice) {
  EXPECT_EQ(Check(), u"");
  EXPECT_THAT(Accesses(), ElementsAre(u"read 410", u"read 411", u"read 412", u"read 413"));
}

TEST_F(FFIdentificationServiceTest, TellsHowAnotherDeviceDiffers) {
  SetObject(412, u"02");
  // DD revisions come before device revisions here.
  EXPECT_EQ(Check(), u"4346445.1.1.1, not 4346445.1.1.2");
  EXPECT_THAT(services.log,
              ElementsAre(u"0 Device identity check failed.\n"
                          u"Expected Manufacturer Id=42524D, DevType=1, DD Revision=1, Device Revision=1.\n"
                          u"\t\t\t Actual Manufacturer Id=42524D, Device Type=1, DD Revision=1, "
                          u"Device Revision=2. | "));
  EXPECT_THAT(frame.errors, IsEmpty());
  EXPECT_FALSE(identification.IsExpectedDeviceTypeConnected());
}

TEST_F(FFIdentificationServiceTest, DoesNotTakeAFailureForTheDevice) {
  Refuse(u"411");
  EXPECT_EQ(Check(), u"no device type");
  EXPECT_THAT(Accesses(), ElementsAre(u"read 410", u"read 411"));
  EXPECT_THAT(frame.errors, ElementsAre(u"no device type"));

  link->TreatAllWell();
  SetObject(411, u"010001");  // not the width of a device type
  EXPECT_EQ(Check(), u"no device");
  SetObject(411, u"0001");
  EXPECT_EQ(Check(), u"");
  status.state = DtmState::Configured;
  provider.Terminate();
  EXPECT_EQ(Check(), u"no device");
  EXPECT_THAT(frame.errors, ElementsAre(u"no device type"));
}
