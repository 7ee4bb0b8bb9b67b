/*
 * This test writes small XML files, loads them into the branding manager and checks the answers
 * drawn from them. It goes through the manager's states in order: nothing loaded, a file with the
 * wrong root refused, a valid file loaded, and a later call that no longer needs its file. After
 * that it asks for device types, identification data and paths, including entries that are
 * missing.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "dtm/DeviceModel/services/BrandingManager.h"
#include "dtm/documents/DTMInformationDocument.h"
#include "dtm/foundation/FilePaths.h"

namespace {

// The data contains the awkward cases on purpose: a device name with an apostrophe, two protocol
// ids that differ in case alone, and a device type without a DeviceTypeInfoXML element.
constexpr char kBranding[] = R"(
<DTMBrandingData>
  <DTMInformationXML>
    <FDT xmlns="x-schema:DTMInformationSchema.xml" xmlns:fdt="x-schema:FDTDataTypesSchema.xml">
      <DtmInfo><fdt:VersionInformation name="DTM"/></DtmInfo>
    </FDT>
  </DTMInformationXML>
  <CompanyLogo path="C:\Logo.png"/>
  <SupportedDeviceTypes xmlns:fdt="x-schema:FDTDataTypesSchema.xml">
    <DeviceType name="O'Neill">
      <DeviceTypeInfoXML>
        <fdt:DtmDeviceType><fdt:VersionInformation name="O'Neill"/></fdt:DtmDeviceType>
      </DeviceTypeInfoXML>
      <DTMDeviceIdentInfoXML protocolId="AB-1"><FDT n="1"/></DTMDeviceIdentInfoXML>
      <DTMDeviceIdentInfoXML protocolId="ab-1"><FDT n="2"/></DTMDeviceIdentInfoXML>
      <CFFFile path="XML\O.cff"/>
    </DeviceType>
    <DeviceType name="Undescribed"><LargeDevicePicture path="/large.png"/></DeviceType>
    <DeviceType name="B">
      <DeviceTypeInfoXML><fdt:DtmDeviceType><fdt:VersionInformation name="B"/></fdt:DtmDeviceType></DeviceTypeInfoXML>
    </DeviceType>
  </SupportedDeviceTypes>
</DTMBrandingData>)";

Text WriteFile(const std::string& name, const char* content) {
  const std::string path = testing::TempDir() + name;
  // The stream is a temporary, so it is flushed and closed at the end of this statement, before
  // anyone opens the file.
  std::ofstream(path) << content;
  return Text::FromUtf8(path);
}

}  // namespace

TEST(BrandingManager, AnswersFromItsFile) {
  CBrandingManager branding;
  EXPECT_FALSE(branding.Initialize(u".\\XML\\Missing.xml"));
  EXPECT_FALSE(branding.GetDTMInformation());
  EXPECT_EQ(branding.GetCFFFilePath(u"B"), u"");
  EXPECT_FALSE(branding.Initialize(WriteFile("other.xml", "<Other/>")));
  ASSERT_TRUE(branding.Initialize(WriteFile("branding.xml", kBranding)));
  // Succeeds although the file does not exist, because the data is already loaded and is kept.
  EXPECT_TRUE(branding.Initialize(u".\\XML\\Missing.xml"));

  for (int i = 0; i < 2; ++i) {  // the answer is a copy
    CDTMInformationDocument information;
    information.LoadTemplate(branding.GetDTMInformation().Xml());
    // Three device types are listed, but "Undescribed" has no information to offer, so two remain
    // and "B" moves up to index 1. A second pass over a shared node would show if the first had
    // altered it.
    ASSERT_EQ(information.GetDeviceTypeCount(), 2u);
    CDeviceType type;
    EXPECT_TRUE(information.GetDeviceType(1, type));
    EXPECT_EQ(type.GetVerInfo_Name(), u"B");
  }

  // The protocol id is compared without regard to case, and the first of the two matching entries
  // wins.
  EXPECT_EQ(branding.GetDeviceIdentInformation(u"O'Neill", u"aB-1").GetAttribute(u"n"), u"1");
  EXPECT_FALSE(branding.GetDeviceIdentInformation(u"O'Neill", u"AB-2"));
  EXPECT_FALSE(branding.GetDeviceIdentInformation(u"unknown", u"AB-1"));

  // A relative path is completed with the module folder, while the logo's absolute path below
  // stays as it is.
  EXPECT_EQ(branding.GetCFFFilePath(u"O'Neill"), GetModuleFolder() + u"XML\\O.cff");
  EXPECT_EQ(branding.GetCFFFilePath(u""), u"");
  // Without a device name the picture of another type is found, but a named type without a picture
  // gets an empty answer.
  EXPECT_EQ(branding.GetLargeDevicePicturePath(), u"/large.png");
  EXPECT_EQ(branding.GetLargeDevicePicturePath(u"B"), u"");
  EXPECT_EQ(branding.GetCompanyLogoPath(), u"C:\\Logo.png");
  EXPECT_EQ(branding.GetCompanyHomePageURL(), u"");
  EXPECT_EQ(branding.GetAboutFilePath(), u"");
}
