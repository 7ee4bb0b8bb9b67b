/*
 * Checks three parts of the XML helpers: building a document element by element, walking the
 * values that an XPath query selects, and composing and recognizing communication errors. The
 * builder and the enumerator both keep a current position, so the order of calls decides what each
 * call acts on.
 */
#include <gtest/gtest.h>

#include "dtm/foundation/XmlBuilder.h"

TEST(XmlBuilder, WritesFromTheTopDown) {
  CXmlBuilder builder;
  // There is no element yet that could hold an attribute.
  EXPECT_THROW(builder.SetAttribute(u"x", 1), ComError);
  builder.AddElement(u"A");
  builder.AddElement(u"B", u"urn:b");
  builder.SetAttribute(u"width", 120);
  // Back from B to A, or C would become a child of B.
  builder.MoveToParent();
  builder.AddElement(u"C");
  EXPECT_EQ(builder.GetXML(), u"<A><B xmlns=\"urn:b\" width=\"120\"/><C/></A>");
  builder.MoveToParent();
  builder.MoveToParent();
  builder.MoveToParent();
  EXPECT_THROW(builder.AddElement(u"D"), ComError);

  const XmlDocument document = XmlDocument::Parse(u"<A><B/></A>");
  CXmlBuilder(document, document.SelectSingleNode(u"//B")).AddElement(u"C");
  EXPECT_EQ(document.Xml(), u"<A><B><C/></B></A>");
}

TEST(XmlBuilder, EnumeratesValues) {
  CXmlNodeValueEnumerator values;
  values.Load(u"<a><b c='1'/><b c='2'/></a>", u"//b/@c");
  // The second round shows that Reset leads back to before the first value, where GetValue throws.
  for (int round = 0; round < 2; ++round, values.Reset()) {
    EXPECT_THROW(values.GetValue(), ComError);
    ASSERT_TRUE(values.MoveNext());
    EXPECT_EQ(values.GetValue(), u"1");
    ASSERT_TRUE(values.MoveNext());
    EXPECT_EQ(values.GetValue(), u"2");
    EXPECT_FALSE(values.MoveNext());
  }
  values.Load(u"<a/>", u"//b/@c");
  EXPECT_FALSE(values.MoveNext());
}

TEST(XmlBuilder, AnswersWithCommunicationErrors) {
  EXPECT_EQ(BuildCommunicationErrorXml(1, u""),
            u"<FDT><CommunicationError xmlns=\"x-schema:FDTDataTypesSchema.xml\" communicationError=\"abort\" "
            u"tag=\"\"/></FDT>");
  const Text full = BuildCommunicationErrorXml(7, u"t", u"5", u"late", u"x-schema:FdtFFH1CommunicationSchema.xml");
  EXPECT_EQ(full,
            u"<FDT xmlns=\"x-schema:FdtFFH1CommunicationSchema.xml\"><CommunicationError "
            u"xmlns=\"x-schema:FDTDataTypesSchema.xml\" communicationError=\"timeout\" tag=\"t\" errorCode=\"5\" "
            u"descriptor=\"late\"/></FDT>");
  EXPECT_TRUE(IsCommunicationError(full));
  // The namespace and the local name decide, whatever the prefix.
  EXPECT_TRUE(IsCommunicationError(u"<FDT xmlns:f='x-schema:FDTDataTypesSchema.xml'><f:CommunicationError/></FDT>"));
  EXPECT_FALSE(IsCommunicationError(u"<FDT><CommunicationErrors/></FDT>"));
}
