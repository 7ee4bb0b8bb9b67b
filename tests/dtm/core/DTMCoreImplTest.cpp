/*
 * Tests CDTMCoreImpl and CDevice directly on a CDTMBase, without a frame. The device's own
 * information document supplies the type with which it is initialized. The tests then look at
 * delivered files, channels, tags and edit sessions, and at the refusal of an incomplete
 * capabilities file.
 */
#include <gtest/gtest.h>

#include <cstring>
#include <fstream>

#include "dtm/core/DTMCoreImpl.h"
#include "dtm/documents/DTMInformationDocument.h"
#include "dtm/foundation/FilePaths.h"

namespace {

CDeviceType GetDeviceType(CDTMCoreImpl& device) {
  CDTMInformationDocument information;
  // The template is the device's own description, and its first type, index 0, is used.
  information.LoadTemplate(device.GetInformation());
  CDeviceType type;
  EXPECT_TRUE(information.GetDeviceType(0, type));
  return type;
}

}  // namespace

TEST(DTMCoreImpl, NamesFilesThatAreDelivered) {
  CDTMBase dtm;
  CDTMCoreImpl device(dtm);
  dtm.deviceType = GetDeviceType(device);
  device.Initialize(dtm.deviceType);
  EXPECT_TRUE(FileExists(dtm.deviceType.GetDeviceIcon(kGraphicNoState)));
  for (const char16_t* name : {u"CompanyLogoPath", u"DeviceImagePath", u"ABOUT_VIEW_URL"}) {
    EXPECT_TRUE(FileExists(device.GetItem(name).ToText())) << device.GetItem(name).ToText();
  }
  const std::string version = device.GetItem(u"DTMVersion").ToText().ToUtf8();
  // The page has its version written into it, so it must be changed together with DTMVersion.
  EXPECT_NE(ReadWholeFile(device.GetItem(u"ABOUT_VIEW_URL").ToText()).value().find("Version " + version),
            std::string::npos);
}

TEST(DTMCoreImpl, OffersTheChannelsOfItsTables) {
  struct Tables : CDeviceTables {
    std::vector<ParameterId> GetChannelParameters() const override { return {0x02102000}; }
  };
  CDTMBase dtm;
  CDTMCoreImpl device(dtm, std::make_unique<Tables>());
  // The second round must replace the channel of the first; if it added one, the count below would
  // be 2.
  for (int i = 0; i < 2; ++i) device.Initialize(GetDeviceType(device));
  std::int32_t count = 0;
  dtm.channels.GetChannelCollection()->GetCount(&count);
  EXPECT_EQ(count, 1);
}

TEST(DTMCoreImpl, TakesTheTagThatADocumentHas) {
  CDTMBase dtm;
  CDTMCoreImpl device(dtm);
  device.Initialize(GetDeviceType(device));
  const auto accept = [&](const Text& tag) {
    CDTMParameterDocument document;
    document.LoadTemplate(
        u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:d='x-schema:FDTDataTypesSchema.xml'>"
        u"<DtmDevice" +
        tag + u"/></FDT>");
    return device.AcceptParameterDocument(document);
  };
  // The result tells whether the tag has changed. The same tag again and a missing one give false
  // and keep Boiler, while an empty tag counts as a change and clears it.
  EXPECT_TRUE(accept(u" d:tag='Boiler'"));
  EXPECT_FALSE(accept(u" d:tag='Boiler'"));
  EXPECT_FALSE(accept(u""));
  EXPECT_EQ(dtm.tag.GetValue(), u"Boiler");
  EXPECT_TRUE(accept(u" d:tag=''"));
  EXPECT_EQ(dtm.tag.GetValue(), u"");
}

TEST(DTMCoreImpl, RefusesAControlBeforeThereIsADevice) {
  CDTMBase dtm;
  CDTMCoreImpl device(dtm);
  EXPECT_THROW(device.ManageEditSession(1, 0, {}), CBaseException);
  EXPECT_THROW(device.GetLayoutDescription(u"VXMOffline.UICtrl", 1), CBaseException);
  device.PrepareToRelease();
  // After PrepareToRelease the same call answers false instead of throwing, so late calls from
  // controls do no harm.
  EXPECT_FALSE(device.ManageEditSession(1, 0, {}));
}

// A file that lacks a section is read all the same, but then there would be no way to the device.
TEST(Device, WantsAWholeCapabilitiesFile) {
  const std::string whole = ReadWholeFile(Text::FromUtf8(SOURCE_ROOT "/deploy/XML/VXM.cff")).value();
  const Text path = Text::FromUtf8(testing::TempDir() + "part.cff");
  CDTMBase dtm;
  // The unchanged file has to work first; otherwise the refusals below would prove nothing about
  // the sections.
  EXPECT_NO_THROW(CDevice(dtm, Text::FromUtf8(SOURCE_ROOT "/deploy/XML/VXM.cff"), CDeviceTables(), true));
  // A section is made to disappear by renaming it, so that its lines stay in the file under
  // another heading.
  for (const auto& [section, other] : {std::pair("[SM VFD 1]", "[SM VFD 3]"), std::pair("[SM VFD 2]", "[SM VFD 3]"),
                                       std::pair("[VFD 2 Resource Block]", "[VFD 2 Function Block 1]")}) {
    std::string part = whole;
    ASSERT_NE(part.find(section), std::string::npos) << section;
    // The stream is a temporary that closes at the end of the statement, so the file is complete
    // before CDevice reads it.
    std::ofstream(NativePath(path)) << part.replace(part.find(section), strlen(section), other);
    try {
      const CDevice device(dtm, path, CDeviceTables(), true);
      // Reached only when the constructor has not thrown.
      ADD_FAILURE() << section;
    } catch (const CBaseException& failure) {
      EXPECT_EQ(failure.GetErrorText(), u"Common Format File (CFF) cannot be parsed. The DTM cannot be started.");
    }
  }
}
