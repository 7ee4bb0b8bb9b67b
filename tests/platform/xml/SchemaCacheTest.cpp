/*
 * Tests the checking of documents against schemas during parsing, and the simple types by
 * themselves. MakeCache loads two schemas that work together, and Fault wraps a piece of content
 * in a root element, parses it with the cache and returns the reason of the failure. Tables then
 * pair each content with the exact message expected.
 */
#include <gtest/gtest.h>

#include "platform/xml/SchemaCache.h"
#include "platform/xml/SimpleType.h"

namespace {

const Text kFolder = Text::FromUtf8(SOURCE_ROOT "/tests/platform/xml/schemas/");

XmlSchemaCache MakeCache() {
  XmlSchemaCache schemas;
  schemas.AddFile(u"x-schema:DeviceSchema.xml", kFolder + u"DeviceSchema.xml");
  schemas.AddFile(u"x-schema:TypesSchema.xml", kFolder + u"TypesSchema.xml");
  return schemas;
}

/// What is wrong with a document whose root holds the content; empty when it is valid.
Text Fault(const XmlSchemaCache& schemas, const Text& root, const Text& content) {
  // The root is in the device namespace by default, t: leads to the types, and o: is bound to a
  // namespace that has no schema in the cache.
  const Text xml = u"<" + root +
                   u" xmlns='x-schema:DeviceSchema.xml' xmlns:t='x-schema:TypesSchema.xml' xmlns:o='urn:o'>" + content +
                   u"</" + root + u">";
  try {
    XmlDocument::Parse(xml, &schemas);
  } catch (const XmlParseError& error) {
    // The whole document is built as one line, so any other line number would be wrong.
    EXPECT_EQ(error.line, 1);
    return error.reason;
  }
  return {};
}

}  // namespace

TEST(SchemaCache, ChecksContentAndAttributes) {
  const XmlSchemaCache schemas = MakeCache();
  const Text device = u"<Device t:tag='x' address='1'/>";
  // The rows with an empty fault are valid. The others show one fault each: address ends at 255,
  // so 256 is refused; a tag of nine characters is too long; and a plain tag is not the required
  // t:tag. Order counts too: Link may follow Device, but no Device may come after a Link.
  const struct {
    Text content;
    Text fault;
  } cases[] = {
      {device, u""},
      {u"<t:Note>1</t:Note>" + device + device + u"<Link/><t:Note>2</t:Note><Link/><!-- -->", u""},
      {u"<Device t:tag='' t:state='on' address='255' kind='b' xml:lang='de'><Device t:tag='' "
       u"address='0'/><Link/><Link/></Device>",
       u""},
      {u"", u"The element \"Devices\" lacks an element at its end."},
      {u"<t:Note>1</t:Note>", u"The element \"Devices\" lacks an element at its end."},
      {u"<Link/>", u"The element \"Link\" cannot stand here in the element \"Devices\"."},
      {device + u"<Link/>" + device, u"The element \"Device\" cannot stand here in the element \"Devices\"."},
      {device + u"<o:other/>", u"The element \"o:other\" cannot stand here in the element \"Devices\"."},
      {device + u"text", u"The element \"Devices\" cannot hold text."},
      {u"<Other/>", u"The schema \"x-schema:DeviceSchema.xml\" has no element \"Other\"."},
      {u"<Device t:tag='x' address='1'><Link><Link/></Link></Device>",
       u"The element \"Link\" cannot stand here in the element \"Link\"."},
      {u"<Device address='1'/>", u"The element \"Device\" lacks the attribute \"tag\"."},
      {u"<Device t:tag='x'/>", u"The element \"Device\" lacks the attribute \"address\"."},
      {u"<Device t:tag='x' address='256'/>",
       u"The attribute \"address\" of the element \"Device\" cannot have the value \"256\"."},
      {u"<Device t:tag='123456789' address='1'/>",
       u"The attribute \"t:tag\" of the element \"Device\" cannot have the value \"123456789\"."},
      {u"<Device t:tag='x' address='1' kind='c'/>",
       u"The attribute \"kind\" of the element \"Device\" cannot have the value \"c\"."},
      {u"<Device t:tag='x' address='1' tag='y'/>", u"The element \"Device\" has no attribute \"tag\"."},
      {u"<t:Note>x</t:Note>" + device, u"The element \"t:Note\" cannot have the value \"x\"."},
  };
  for (const auto& one : cases) EXPECT_EQ(Fault(schemas, u"Devices", one.content), one.fault) << one.content;

  // An open element may hold more, but not less.
  EXPECT_EQ(Fault(schemas, u"Extra", u"<o:other a='1'/><Link/><t:Note>1</t:Note>"), u"");
  // The foreign element is allowed but does not count towards the required content, so the element
  // is still incomplete when it ends.
  EXPECT_EQ(Fault(schemas, u"Extra", u"<o:other/>"), u"The element \"Extra\" lacks an element at its end.");
}

TEST(SchemaCache, LeavesOtherNamespacesAlone) {
  XmlSchemaCache schemas;
  // With an empty cache no namespace has a schema, so even an unknown element passes.
  EXPECT_EQ(Fault(schemas, u"Devices", u"<Nothing/>"), u"");
  schemas.AddFile(u"x-schema:TypesSchema.xml", kFolder + u"TypesSchema.xml");
  EXPECT_EQ(Fault(schemas, u"Devices", u"<Nothing><t:Note>1</t:Note></Nothing>"), u"");
  // Nothing itself goes unchecked, as its namespace has no schema here, but the t:Note inside it
  // is still checked against its own: 1 passes and 300 does not.
  EXPECT_NE(Fault(schemas, u"Devices", u"<Nothing><t:Note>300</t:Note></Nothing>"), u"");
  EXPECT_THROW(schemas.AddFile(u"x-schema:x.xml", kFolder + u"missing.xml"), XmlParseError);
}

TEST(SchemaCache, KnowsSimpleTypes) {
  // Numbers are tested at the edges of their range: i1 takes -128 and +127 but not -129 or 128.
  // The character U+0131 has the low byte 0x31, the code of "1", so it would slip through if
  // characters were cut to eight bits. For r4, "nan", "inf" and "0x1" are refused although the C
  // library's strtod reads them. Only the .tz type takes a time zone, and bin.hex needs its digits
  // in pairs.
  const struct {
    const char16_t* type;
    std::vector<const char16_t*> good;
    std::vector<const char16_t*> bad;
  } cases[] = {
      {u"string", {u"", u" x"}, {}},
      {u"boolean", {u"0", u"1"}, {u"", u"true", u"2"}},
      {u"i1", {u"-128", u"+127", u"007"}, {u"-129", u"128", u"", u" 1", u"1 ", u"+-1", u"1.0", u"\u0131"}},
      {u"ui4", {u"4294967295", u"0"}, {u"4294967296", u"-1"}},
      {u"i8", {u"-9223372036854775808"}, {u"9223372036854775808"}},
      {u"r4", {u"1.5", u"-1e5", u".5"}, {u"", u"nan", u"inf", u"1,5", u"0x1"}},
      {u"bin.hex", {u"", u"0aFF"}, {u"0", u"0g"}},
      {u"uuid", {u"036D1485-387B-11D4-86E1-00E0987270B9"}, {u"", u"{1}"}},
      {u"char", {u"x"}, {u"", u"xy"}},
      {u"date", {u"2010-06-15"}, {u"", u"15.06.2010", u"2010-06-15T00:00:00"}},
      {u"dateTime",
       {u"2010-06-15", u"2010-06-15T13:45:30", u"2010-06-15T13:45:30.250"},
       {u"2010-06-15T", u"2010-06-15T13:45:30Z"}},
      {u"time.tz", {u"13:45:30", u"13:45:30Z", u"13:45:30.5+02:00"}, {u"13:45", u"13:45:30+2"}},
  };
  for (const auto& one : cases) {
    // The type is read from an element that carries dt:type. Its document is a temporary that ends
    // with this statement, while the type is used in the loops below.
    const XmlSimpleType type(
        XmlDocument::Parse(u"<A xmlns:dt='urn:dt' dt:type='" + Text(one.type) + u"'/>").DocumentElement());
    for (const char16_t* text : one.good) EXPECT_TRUE(type.Accepts(text)) << Text(one.type) << " " << Text(text);
    for (const char16_t* text : one.bad) EXPECT_FALSE(type.Accepts(text)) << Text(one.type) << " " << Text(text);
  }
}
