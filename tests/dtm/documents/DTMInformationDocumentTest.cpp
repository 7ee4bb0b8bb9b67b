/*
 * Fills a CDTMInformationDocument from a template and compares the whole XML, then reads device
 * types back out of one. LoadTemplate has to come first, because the other calls work on the
 * loaded document. Parts missing from the template are either skipped or reported as an error,
 * depending on the call.
 */
#include "dtm/documents/DTMInformationDocument.h"
#include "dtm/foundation/LanguageSupport.h"
#include "tests/dtm/documents/Documents.h"

TEST(DTMInformationDocument, FillsATemplate) {
  CDTMInformationDocument document;
  EXPECT_EQ(ErrorCode([&] { document.GetXML(); }), 528);
  document.LoadTemplate(u"<FDT xmlns='x-schema:DTMInformationSchema.xml'/>");
  // The template has no FDTVersion element, so this changes nothing and raises no error, whereas a
  // schema path without DtmInfo fails with 526.
  document.SetFdtVersion({1, 2, 1, 0}, true);
  EXPECT_EQ(ErrorCode([&] { document.AddSchemaPath(u"A", u"a"); }), 526);
  EXPECT_EQ(document.GetXML(), u"<FDT xmlns=\"x-schema:DTMInformationSchema.xml\"/>");

  GetLanguageSupport().SetText(u"NAME", u"VXM");
  document.LoadTemplate(
      u"<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
      u"<FDTVersion major='0' minor='0'/><DtmInfo><fdt:VersionInformation name='{NAME}'/><DtmDeviceTypes/>"
      u"</DtmInfo></FDT>");
  // The placeholder was replaced while the template was loaded, so clearing the texts now must not
  // change the name.
  GetLanguageSupport().Clear();
  document.SetFdtVersion({1, 2, 1, 5}, false);
  EXPECT_EQ(document.GetFdtVersion(), (SchemaVersion{1, 2, 0, 0}));
  document.SetFdtVersion({1, 2, 1, 5}, true);
  EXPECT_EQ(document.GetFdtVersion(), (SchemaVersion{1, 2, 1, 5}));
  document.AddSchemaPath(u"A", u"a.xml");
  // Added last but expected first: each new path goes in front of the earlier ones.
  document.AddSchemaPath(u"B", u"b.xml");
  const CDeviceType type(
      u"<fdt:DtmDeviceType xmlns:fdt='x-schema:FDTDataTypesSchema.xml' dtmDevTypeID='1'>"
      u"<fdt:VersionInformation name='VXM'/></fdt:DtmDeviceType>");
  document.AddDeviceType(type);
  const auto expected = [](const Text& version) {
    return Rewritten(
        u"<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
        u"<FDTVersion major='1' minor='2' release='1' build='5'/><DtmInfo><fdt:VersionInformation name='VXM'" +
        version +
        u"/><DtmSchemaPaths><DtmSchemaPath fdt:busCategory='B' fdt:path='b.xml'/>"
        u"<DtmSchemaPath fdt:busCategory='A' fdt:path='a.xml'/></DtmSchemaPaths><DtmDeviceTypes>"
        u"<fdt:DtmDeviceType dtmDevTypeID='1'><fdt:VersionInformation name='VXM'/></fdt:DtmDeviceType>"
        u"</DtmDeviceTypes></DtmInfo></FDT>");
  };
  EXPECT_EQ(document.GetXML(), expected({}));
  document.SetVersionInformation({u"VXM", u"B", u"1.0", u"2024-12-31"});
  EXPECT_EQ(document.GetXML(), expected(u" vendor='B' version='1.0' date='2024-12-31'"));
}

TEST(DTMInformationDocument, GivesItsDeviceTypes) {
  CDTMInformationDocument document;
  document.LoadTemplate(
      u"<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmInfo>"
      u"<DtmDeviceTypes><fdt:DtmDeviceType dtmDevTypeID='1'><fdt:VersionInformation name='A'/></fdt:DtmDeviceType>"
      u"<fdt:DtmDeviceType dtmDevTypeID='2'><fdt:VersionInformation name='B'/></fdt:DtmDeviceType></DtmDeviceTypes>"
      u"</DtmInfo></FDT>");
  ASSERT_EQ(document.GetDeviceTypeCount(), 2u);
  CDeviceType type;
  // The index starts at 0, so 2 is outside a list of two, and type must stay empty.
  EXPECT_FALSE(document.GetDeviceType(2, type));
  EXPECT_FALSE(type.GetElement());
  ASSERT_TRUE(document.GetDeviceType(1, type));
  EXPECT_EQ(type.GetVerInfo_Name(), u"B");
  // The type refers to the element inside the document, so the icon appears in the document's own
  // XML.
  type.AddDeviceIcon(kGraphicNoState, u"b.ico");
  EXPECT_NE(document.GetXML().find(u"b.ico"), Text::npos);

  CDeviceType offered(type.WriteToXML());
  EXPECT_TRUE(document.ContainsDeviceType(offered));
  // Id 1 exists in the document, but there it belongs to name A, so a matching id alone is not
  // enough.
  offered.SetDtmDevTypeID(u"1");
  EXPECT_FALSE(document.ContainsDeviceType(offered));
}
