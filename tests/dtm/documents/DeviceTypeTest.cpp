/*
 * Checks how a device type reads, edits and writes the DtmDeviceType element of an FDT document.
 * The tests start from a small XML text, change it through setters and Add calls, and compare
 * getter results or the whole text from WriteToXML. Expected texts pass through Rewritten, which
 * loads and writes them again, so quotes and spacing agree on both sides. Failures are compared as
 * codes through ErrorCode. The dirty flag is checked along the way because it separates calls that
 * changed the element from calls that left it alone.
 */
#include <cstdlib>
#include <fstream>

#include "dtm/documents/DeviceType.h"
#include "tests/dtm/documents/Documents.h"

namespace {

// The id '7x' is no number, so a test can show that the document still loads and only the numeric
// getter fails. The XML comment, the version and the empty ClassificationIds are fixed neighbours
// between which the ordering test sees new elements appear.
constexpr char16_t kType[] =
    u"<fdt:DtmDeviceType xmlns:fdt='x-schema:FDTDataTypesSchema.xml' manufacturerId='4346445' deviceTypeId='7x'"
    u" subDeviceType='S'><!--a--><fdt:VersionInformation name='VXM' vendor='B' version='1.0' date='2024-12-31'/>"
    u"<fdt:ClassificationIds/></fdt:DtmDeviceType>";

constexpr char16_t kH1[] = u"036D1691-387B-11D4-86E1-00E0987270B9";

/// The children of the element, "name" by "name".
Text ChildNames(const XmlNode& element) {
  Text names;
  // Each name is followed by a space, so an expected string ends with one too.
  for (const XmlNode& child : element.ChildNodes()) names += child.BaseName() + u" ";
  return names;
}

}  // namespace

TEST(DeviceType, WorksOnTheElementOfAnyDocument) {
  CDeviceType type;
  // Without an element the object counts as dirty, and both reading a value and writing fail with
  // 528. A document that holds no device type is refused with 526 instead.
  EXPECT_TRUE(type.IsDirty());
  EXPECT_FALSE(type.GetElement());
  EXPECT_EQ(ErrorCode([&] { type.GetVerInfo_Name(); }), 528);
  EXPECT_EQ(ErrorCode([&] { type.WriteToXML(); }), 528);
  EXPECT_EQ(ErrorCode([&] { type.ReadFromXML(u"<a/>"); }), 526);

  // As a frame sends it when it creates a data set: the data types may be the default namespace.
  type = CDeviceType(
      u"<FDT xmlns='x-schema:DTMDeviceTypeSchema.xml'><DtmDeviceType xmlns='x-schema:FDTDataTypesSchema.xml'"
      u" deviceTypeId='16'><VersionInformation name='VXM'/></DtmDeviceType></FDT>");
  // Constructing from text leaves the object dirty, while ReadFromXML below leaves it unmodified.
  EXPECT_TRUE(type.IsDirty());
  EXPECT_EQ(type.GetVerInfo_Name(), u"VXM");
  EXPECT_EQ(type.GetDeviceTypeId(), 16u);
  type.AddDeviceIcon(kGraphicNoState, u"a.ico");
  EXPECT_EQ(ChildNames(type.GetElement()), u"VersionInformation DeviceIcon ");

  type.ReadFromXML(kType);
  EXPECT_FALSE(type.IsDirty());
  EXPECT_EQ(type.GetManufacturerId(), 4346445u);
  // Loading accepted '7x'; the failure comes only when the value is asked for as a number. An
  // attribute that is absent, as in the last check of this group, reads as empty text.
  EXPECT_EQ(ErrorCode([&] { type.GetDeviceTypeId(); }), 550);
  EXPECT_EQ(type.GetSubDeviceType(), u"S");
  EXPECT_EQ(type.GetDtmDevTypeID(), u"");

  // Copying a CDeviceType shares the element, so the id 8 set through one object is seen through
  // the other. GetNode gives a separate copy, which still says '7x' afterwards.
  CDeviceType same = type;
  const XmlNode copy = type.GetNode();
  same.SetDeviceTypeId(8);
  EXPECT_TRUE(same.IsDirty());
  EXPECT_EQ(type.GetDeviceTypeId(), 8u);
  EXPECT_EQ(copy.GetAttribute(u"deviceTypeId"), u"7x");

  // This object is built from text and so has an element of its own. The change made through
  // "same" reaches "type" but not "restored", which ends their equality.
  const CDeviceType restored(type.WriteToXML());
  EXPECT_TRUE(restored.IsEqual(type));
  same.SetDtmDevTypeID(u"T");
  EXPECT_FALSE(restored.IsEqual(type));
}

TEST(DeviceType, TellsItsVersion) {
  CDeviceType type(
      u"<fdt:DtmDeviceType xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:BusCategories/>"
      u"</fdt:DtmDeviceType>");
  // With no VersionInformation present, vendor and date read as empty, but the name is mandatory
  // and fails with 558.
  EXPECT_EQ(type.GetVerInfo_Vendor(), u"");
  EXPECT_EQ(type.GetVerInfo_Date(true), u"");
  EXPECT_EQ(ErrorCode([&] { type.GetVerInfo_Name(); }), 558);
  // The new VersionInformation has to land before the existing BusCategories, so it cannot simply
  // be appended.
  type.SetVersionInfo({u"VXM", u"B", u"1.0", u"2024-12-31"});
  EXPECT_EQ(type.WriteToXML(),
            Rewritten(u"<fdt:DtmDeviceType xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
                      u"<fdt:VersionInformation name='VXM' vendor='B' version='1.0' date='2024-12-31'/>"
                      u"<fdt:BusCategories/></fdt:DtmDeviceType>"));
  EXPECT_EQ(type.GetVerInfo_Date(), u"2024-12-31");
  // The localized date follows the locale of the environment, so it is fixed here: in the C locale
  // 2024-12-31 becomes 12/31/24.
  setenv("LC_ALL", "C", 1);
  EXPECT_EQ(type.GetVerInfo_Date(true), u"12/31/24");
  // The setter takes the impossible date as it is. Only the conversion to a localized date fails,
  // because February 2024 has 29 days.
  type.SetVersionInfo({u"VXM", u"B", u"1.0", u"2024-02-30"});
  EXPECT_EQ(ErrorCode([&] { type.GetVerInfo_Date(true); }), 549);
}

TEST(DeviceType, TakesItsDescriptionFromAFile) {
  const std::string path = testing::TempDir() + "device.gsd";
  // The byte B0 is the degree sign in Latin-1 and is not valid UTF-8 on its own, so reading it
  // back as "°" shows that the file is not taken for UTF-8. The literal is split because C is a
  // hex digit and would otherwise join the escape. The temporary stream closes at the end of the
  // statement, so the file is complete before it is read.
  std::ofstream(path, std::ios::binary) << "20 \xB0"
                                           "C";
  CDeviceType type(kType);
  type.ResetDirty();
  // One path does not exist and the other is a folder. Neither raises a failure, marks the object
  // dirty or stores its path, although storing was asked for.
  for (const char16_t* unreadable : {u"/missing", u"/"}) type.SetDeviceTypeInformationFromFile(unreadable, true);
  EXPECT_FALSE(type.IsDirty());
  EXPECT_EQ(type.GetDeviceTypeInformationPath(), u"");
  // The second argument decides whether the path is kept beside the content: false takes over only
  // the text, true below records the path as well.
  type.SetDeviceTypeInformationFromFile(Text::FromUtf8(path), false);
  EXPECT_EQ(type.GetDeviceTypeInformation(), u"20 °C");
  EXPECT_EQ(type.GetDeviceTypeInformationPath(), u"");
  type.SetDeviceTypeInformationFromFile(Text::FromUtf8(path), true);
  EXPECT_EQ(type.GetDeviceTypeInformationPath(), Text::FromUtf8(path));
}

TEST(DeviceType, KeepsTheOrderOfTheSchema) {
  CDeviceType type(kType);
  type.ResetDirty();
  // With no current format yet and an empty description, this call changes nothing and raises
  // nothing, so the object stays unmodified.
  type.AddSupportedDataSetFormat(u"old", kSupportPartial, u"");
  EXPECT_FALSE(type.IsDirty());
  type.AddCurrentDataSetFormat(u"1", u"one");
  // A second current format replaces the first, so only '2' is written, and its empty description
  // leaves no attribute.
  type.AddCurrentDataSetFormat(u"2", u"");
  type.AddSupportedDataSetFormat(u"old", kSupportPartial, u"before 2");
  type.AddDeviceBitmap(kGraphicDevice, u"a.bmp");
  // Language 0 is written without a documentLanguageId. Documents and bus categories added later
  // come first in the output: 'Shop' before 'Help', 'X' before the category added ahead of it.
  type.AddDtmDocument(kDocumentHelp, 0, {kDocumentFile, u"Help", u"a.chm", u""});
  type.AddDtmDocument(kDocumentOrdering, 1033, {kDocumentExecutable, u"Shop", u"shop.exe", u"/vxm"});
  type.AddDeviceIcon(kGraphicDiagnosis, u"a.ico");
  // Both directions become two entries, supported and then required. The value 5 in the next call
  // yields a category with no entry at all.
  type.AddBusCategory(kH1, u"", kCommunicationBoth);
  type.AddBusCategory(u"X", u"Other", static_cast<ECommunicationType>(5));
  EXPECT_TRUE(type.IsDirty());
  EXPECT_EQ(
      type.WriteToXML(),
      Rewritten(
          u"<fdt:DtmDeviceType xmlns:fdt='x-schema:FDTDataTypesSchema.xml' manufacturerId='4346445' deviceTypeId='7x'"
          u" subDeviceType='S'><!--a--><fdt:VersionInformation name='VXM' vendor='B' version='1.0' date='2024-12-31'/>"
          u"<fdt:BusCategories><fdt:BusCategory busCategory='X' busCategoryName='Other'/>"
          u"<fdt:BusCategory busCategory='036D1691-387B-11D4-86E1-00E0987270B9'>"
          u"<fdt:CommunicationTypeEntry communicationType='supported'/>"
          u"<fdt:CommunicationTypeEntry communicationType='required'/></fdt:BusCategory></fdt:BusCategories>"
          u"<fdt:DeviceIcon deviceGraphicState='diagnosis' path='a.ico'/><fdt:DtmDocuments>"
          u"<fdt:DtmDocument label='Shop' documentClassification='orderingInformation' documentLanguageId='1033'>"
          u"<fdt:DocumentExe file='shop.exe' parameters='/vxm'/></fdt:DtmDocument>"
          u"<fdt:DtmDocument label='Help' documentClassification='help'><fdt:DocumentFile file='a.chm'/>"
          u"</fdt:DtmDocument></fdt:DtmDocuments><fdt:DeviceBitmap deviceGraphicState='device' path='a.bmp'/>"
          u"<fdt:ClassificationIds/><fdt:DataSetFormats><fdt:Current dataSetID='2'/>"
          u"<fdt:Supported dataSetID='old' levelOfSupport='partial' description='before 2'/></fdt:DataSetFormats>"
          u"</fdt:DtmDeviceType>"));
  EXPECT_EQ(type.GetCurrentDataSetFormat(), u"2");
}

TEST(DeviceType, ListsItsProtocols) {
  CDeviceType type(kType);
  EXPECT_EQ(ErrorCode([&] { type.ExtractSupportedProtocols(); }), 536);
  EXPECT_FALSE(type.HasProtocol(kH1));
  // A category that is only required does not help the supported list, so the extraction still
  // fails with 536 as it did with no category.
  type.AddBusCategory(u"R", u"", kCommunicationRequired);
  EXPECT_EQ(ErrorCode([&] { type.ExtractSupportedProtocols(); }), 536);
  type.AddBusCategory(kH1, u"H1", kCommunicationSupported);
  type.AddBusCategory(u"U", u"", static_cast<ECommunicationType>(5));
  // Protocol ids are compared without regard to case.
  EXPECT_TRUE(type.HasProtocol(u"036d1691-387b-11d4-86e1-00e0987270b9"));

  const Text head =
      u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMProtocolsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
      u"<fdt:BusCategories>";
  const Text tail = u"</fdt:BusCategories></FDT>";
  EXPECT_EQ(type.ExtractSupportedProtocols(),
            Rewritten(head +
                      u"<fdt:BusCategory busCategory='036D1691-387B-11D4-86E1-00E0987270B9' busCategoryName='H1'>"
                      u"<fdt:CommunicationTypeEntry communicationType='supported'/></fdt:BusCategory>" +
                      tail));
  // The category 'U' has no entry of its own, yet it is extracted as required with an entry filled
  // in. Comparing the text before and after shows that this entry goes into the extracted document
  // and not into the device type.
  const Text before = type.WriteToXML();
  EXPECT_EQ(type.ExtractRequiredProtocols(),
            Rewritten(head +
                      u"<fdt:BusCategory busCategory='U'><fdt:CommunicationTypeEntry communicationType='required'/>"
                      u"</fdt:BusCategory><fdt:BusCategory busCategory='R'>"
                      u"<fdt:CommunicationTypeEntry communicationType='required'/></fdt:BusCategory>" +
                      tail));
  EXPECT_EQ(type.WriteToXML(), before);
}

TEST(DeviceType, FindsIconsAndDocuments) {
  CDeviceType type(kType);
  EXPECT_EQ(type.GetDeviceIcon(kGraphicNoState), u"");
  type.AddDeviceIcon(kGraphicNoState, u"a");
  type.AddDeviceIcon(kGraphicNoState, u"b");
  // While only icons without a state exist, they also answer for the diagnosis state, and the
  // later 'b' wins over 'a'. Once a diagnosis icon exists, the device state gets an empty path
  // instead of 'b'.
  EXPECT_EQ(type.GetDeviceIcon(kGraphicDiagnosis), u"b");
  type.AddDeviceIcon(kGraphicDiagnosis, u"c");
  EXPECT_EQ(type.GetDeviceIcon(kGraphicDiagnosis), u"c");
  EXPECT_EQ(type.GetDeviceIcon(kGraphicDevice), u"");
  EXPECT_EQ(type.GetDeviceIcon(kGraphicNoState), u"b");
  // A bitmap that has a state does not stand in when one without a state is requested.
  type.AddDeviceBitmap(kGraphicOem, u"d");
  EXPECT_EQ(type.GetDeviceBitmap(kGraphicOem), u"d");
  EXPECT_EQ(type.GetDeviceBitmap(kGraphicNoState), u"");

  // The kind 3 is refused with 551, and the lookup after it shows that the refused document left
  // nothing behind.
  EXPECT_EQ(ErrorCode([&] {
              type.AddDtmDocument(kDocumentHelp, 0, {static_cast<EDocumentKind>(3), u"", u"", u""});
            }),
            551);
  EXPECT_FALSE(type.GetDtmDocument(kDocumentHelp, 0));
  type.AddDtmDocument(kDocumentHelp, 0, {kDocumentUrl, u"Any", u"http://any", u""});
  // A lone document with language 0 serves a request for 1031. After an English one is added, the
  // same request finds nothing.
  EXPECT_EQ(type.GetDtmDocument(kDocumentHelp, 1031)->target, u"http://any");
  type.AddDtmDocument(kDocumentHelp, 1033, {kDocumentExecutable, u"English", u"show", u"-e"});
  EXPECT_FALSE(type.GetDtmDocument(kDocumentHelp, 1031));
  EXPECT_FALSE(type.GetDtmDocument(kDocumentOrdering, 0));
  const auto document = type.GetDtmDocument(kDocumentHelp, 1033);
  ASSERT_TRUE(document);
  EXPECT_EQ(document->kind, kDocumentExecutable);
  EXPECT_EQ(document->label, u"English");
  EXPECT_EQ(document->parameters, u"-e");
}
