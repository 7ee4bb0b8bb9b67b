/*
 * Compares documents by the attributes found at each element path. Element order between different
 * names, attribute order, text, comments and namespace declarations make no difference, and even
 * an attribute called noxmlnshere is passed over.
 */
#include <gtest/gtest.h>

#include "dtm/foundation/XMLComparer.h"

TEST(XMLComparer, ComparesAttributesByPath) {
  const char16_t* kDocument = u"<a><b c='1' d='2'/><b c='3'/><e>x</e></a>";
  const struct {
    const char16_t* other;
    bool equal;
  } cases[] = {
      {u"<a xmlns:p='urn:p'><e>y</e><b c='3'/><!--z--><b d='2' c='1'/></a>", true},
      {u"<a noxmlnshere='1'><b c='1' d='2'/><b c='3'/><f/></a>", true},
      {u"<a><b c='1' d='2'/><b c='4'/></a>", false},
      {u"<a><b c='1'/><b c='3'/></a>", false},
      {u"<a><b c='1' d='2'/><b c='3'/><b c='3'/></a>", false},
      {u"<a><b c='1' d='2'/><e><b c='3'/></e></a>", false},
  };
  const XmlDocument document = XmlDocument::Parse(kDocument);
  for (const auto& one : cases)
    EXPECT_EQ(CXMLComparer::Compare(document, XmlDocument::Parse(one.other)), one.equal) << Text(one.other);
  // Neither document has attributes, so they count as equal despite different elements and text.
  EXPECT_TRUE(CXMLComparer::Compare(XmlDocument::Parse(u"<a><b/></a>"), XmlDocument::Parse(u"<c>1</c>")));
  EXPECT_THROW(CXMLComparer::Compare(document, {}), ComError);
}
