/*
 * Checks that the streaming writer and the tree agree on the same text, escapes and empty elements
 * included.
 */
#include <gtest/gtest.h>

#include "platform/xml/TextWriter.h"
#include "platform/xml/Xml.h"

namespace {

TEST(XmlTextWriterTest, WritesWhatATreeWouldWrite) {
  const Text xml = XmlTextWriter()
                       .BeginElement(u"all")
                       .BeginElement(u"a")
                       .Attribute(u"x", u"1 < \"2\" &\n\x01")
                       .Attribute(u"y", {})
                       .EndElement()
                       .BeginElement(u"b")
                       .BeginElement(u"c")
                       .EndElement()
                       .EndElement()
                       .EndElement()
                       .GetXml();
  // The line break becomes a character reference, since a parser would turn a bare one into a
  // blank, and U+0001, which XML cannot hold, becomes U+FFFD.
  EXPECT_EQ(xml, u"<all><a x=\"1 &lt; &quot;2&quot; &amp;&#10;\uFFFD\" y=\"\"/><b><c/></b></all>");
  EXPECT_EQ(XmlDocument::Parse(xml).Xml(), xml);
}

}  // namespace
