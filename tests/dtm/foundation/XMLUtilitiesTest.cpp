/*
 * Tests helpers that read, write, place, copy and remove XML nodes through a node and a path.
 * Reading a missing node gives an empty text unless the caller demands it, and writing to one does
 * nothing. Failures are compared as a pair of code and message: 551 for an unsuitable argument,
 * 558 for a path without a usable node, 545 for a missing attribute and 549 for a COM error.
 */
#include <gtest/gtest.h>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/XMLUtilities.h"

namespace {

/// What an operation raises: its code and message. A COM error is 549.
template <typename Action>
std::pair<int, Text> Failure(Action action) {
  try {
    action();
  } catch (...) {
    // CaughtException turns the exception in flight into a CBaseException, so it must be called
    // inside the handler. The text of COM errors is dropped so that the code alone is compared.
    const CBaseException failure = CaughtException();
    return {failure.GetErrorCode(), failure.GetErrorCode() == 549 ? Text() : failure.GetMessage()};
  }
  // Code 0 with an empty text means that nothing was raised.
  return {0, {}};
}

using Raised = std::pair<int, Text>;

}  // namespace

TEST(XMLUtilities, ReadsValues) {
  const XmlDocument document = XmlDocument::Parse(u"<a xmlns:fdt='urn:f'><b fdt:tag='1' tag='2'>text</b></a>");
  const XmlNode b = document.SelectSingleNode(u"//b");
  EXPECT_EQ(CXMLUtilities::GetNodeValue(document, u"//@fdt:tag"), u"1");
  EXPECT_EQ(CXMLUtilities::GetNodeValue(document, u"//b/text()"), u"text");
  EXPECT_EQ(CXMLUtilities::GetNodeValue(document, u"//c"), u"");
  EXPECT_EQ(Failure([&] { CXMLUtilities::GetNodeValue(document, u"//c", true); }), Raised(558, u"//c"));
  // An element has no value of its own; its text is in a child node, which the text() query above
  // reaches.
  EXPECT_EQ(Failure([&] { CXMLUtilities::GetNodeValue(document, u"//b"); }), Raised(549, u""));
  EXPECT_EQ(Failure([&] { CXMLUtilities::GetNodeValue({}, u"//b"); }), Raised(551, u""));

  // An empty path means the node itself, as "." does below. Asked for a plain tag, the helper
  // returns the value of fdt:tag, not the 2 of the attribute without a prefix.
  EXPECT_EQ(CXMLUtilities::GetAttributeValue(b, u"", u"tag"), u"1");
  EXPECT_EQ(CXMLUtilities::GetAttributeValue(document, u"//b", u"fdt:tag"), u"1");
  EXPECT_EQ(CXMLUtilities::GetAttributeValue(b, u".", u"c"), u"");
  // A demanded value can fail in two ways: here the element exists but lacks the attribute, so the
  // message names the attribute. In the next case the path leads to an attribute instead of an
  // element, so the message names the path.
  EXPECT_EQ(Failure([&] { CXMLUtilities::GetAttributeValue(b, u".", u"c", true); }), Raised(545, u"c"));
  EXPECT_EQ(Failure([&] { CXMLUtilities::GetAttributeValue(b, u"@tag", u"tag", true); }), Raised(558, u"@tag"));
  EXPECT_EQ(Failure([&] { CXMLUtilities::GetAttributeValue({}, u"", u"tag"); }), Raised(551, u""));
  EXPECT_TRUE(CXMLUtilities::NodeExists(document, u"//b"));
  EXPECT_FALSE(CXMLUtilities::NodeExists(document, u"//c"));
  EXPECT_FALSE(CXMLUtilities::NodeExists({}, u"//c"));
}

TEST(XMLUtilities, WritesValues) {
  const XmlDocument document = XmlDocument::Parse(u"<a xmlns:fdt='urn:f'><b c='1'>text</b></a>");
  const XmlNode b = document.SelectSingleNode(u"//b");
  CXMLUtilities::SetNodeValue(document, u"//@c", u"2");
  // Writing to an element replaces its text, although reading its value fails.
  CXMLUtilities::SetNodeValue(document, u"//b", u"new");
  // Neither a path that finds nothing nor an empty document is an error when writing.
  CXMLUtilities::SetNodeValue(document, u"//@missing", u"3");
  CXMLUtilities::SetNodeValue({}, u"//b", u"3");
  CXMLUtilities::SetAttributeValue(b, u"", u"fdt:tag", u"4");
  CXMLUtilities::SetAttributeValue(document, u"//b", u"d", u"5");
  // Replaces the 4 written above; no second attribute is added.
  CXMLUtilities::SetAttributeValue(b, u".", u"fdt:tag", u"6");
  CXMLUtilities::SetAttributeValue(b, u"e", u"f", u"7");
  // The missing element e was not created. The declaration of fdt belongs to the root, but b is
  // written out alone here and has to carry it.
  EXPECT_EQ(b.Xml(), u"<b xmlns:fdt=\"urn:f\" c=\"2\" fdt:tag=\"6\" d=\"5\">new</b>");
  CXMLUtilities::RemoveXMLAttribute(b, u"fdt:tag");
  CXMLUtilities::RemoveXMLAttribute(b, u"missing");
  EXPECT_EQ(b.Xml(), u"<b c=\"2\" d=\"5\">new</b>");
  // A document is not an element and so has no attributes to remove.
  EXPECT_EQ(Failure([&] { CXMLUtilities::RemoveXMLAttribute(document, u"c"); }), Raised(551, u""));
  EXPECT_EQ(Failure([&] { CXMLUtilities::SetAttributeValue({}, u"", u"c", u""); }), Raised(551, u""));
}

TEST(XMLUtilities, PlacesElements) {
  // The new element goes behind the leading run of elements whose names are listed. Names match
  // without their prefix, so B covers p:B, and one name may match repeatedly: with A, B and C the
  // run takes in the second A too. With B alone the run is empty, because A comes first, and N
  // lands before A but still behind the comment.
  const struct {
    std::vector<Text> names;
    const char16_t* result;
  } cases[] = {
      {{u"A", u"p:B"}, u"<r xmlns:p=\"urn:p\"><!--x--><A/><p:B/><N/><C/><A/></r>"},
      {{u"A", u"B", u"C"}, u"<r xmlns:p=\"urn:p\"><!--x--><A/><p:B/><C/><A/><N/></r>"},
      {{u"B"}, u"<r xmlns:p=\"urn:p\"><!--x--><N/><A/><p:B/><C/><A/></r>"},
  };
  for (const auto& one : cases) {
    const XmlDocument document = XmlDocument::Parse(u"<r xmlns:p='urn:p'><!--x--><A/><p:B/><C/><A/></r>");
    CXMLUtilities::InsertAfterLeadingSiblings(document.DocumentElement(), document.CreateElement(u"N"), one.names);
    EXPECT_EQ(document.Xml(), one.result);
  }

  const XmlDocument document = XmlDocument::Parse(u"<r><a/></r>");
  const XmlNode a = document.SelectSingleNode(u"//a");
  CXMLUtilities::AppendChild(a, document.CreateElement(u"b"), false, true);
  // Appends with a copy, so r ends up with two elements. Setting c afterwards shows which is
  // which: a is now the last child, and the copy with its own b stands before it.
  CXMLUtilities::AppendChildAt(document, u"/r", a, true, true);
  a.SetAttribute(u"c", u"1");
  EXPECT_EQ(document.Xml(), u"<r><a><b/></a><a c=\"1\"><b/></a></r>");
  EXPECT_EQ(Failure([&] { CXMLUtilities::AppendChildAt(document, u"/x", a); }), Raised(549, u""));

  // The path finds the first match, which is the copy, so a itself stays usable for the next step.
  CXMLUtilities::RemoveXMLElement(document.SelectSingleNode(u"/r/a"));
  CXMLUtilities::ReplaceXMLElement(a.FirstChild(), document.CreateElement(u"d"));
  EXPECT_EQ(document.Xml(), u"<r><a c=\"1\"><d/></a></r>");
  // The root contains a, so it cannot take the place of its own descendant. The element in the
  // next case has no parent in which it could be replaced.
  EXPECT_EQ(Failure([&] { CXMLUtilities::ReplaceXMLElement(a, document.DocumentElement()); }), Raised(551, u""));
  EXPECT_EQ(Failure([&] { CXMLUtilities::ReplaceXMLElement(document.CreateElement(u"e"), a); }), Raised(551, u""));
  EXPECT_EQ(Failure([&] { CXMLUtilities::RemoveXMLElement(document); }), Raised(551, u""));
  // Removing the root is allowed and leaves an empty document.
  CXMLUtilities::RemoveXMLElement(document.DocumentElement());
  EXPECT_EQ(document.Xml(), u"");
}

TEST(XMLUtilities, CopiesAnElementUnderAnotherName) {
  const XmlDocument document = XmlDocument::Parse(
      u"<F xmlns='urn:f' xmlns:g='urn:g'><StandardFunction g:id='1' label='x'><Document/></StandardFunction></F>");
  // The element's name is fixed when it is created, so renaming means building a new element with
  // the attributes and children of the old one, which stays as it is.
  const XmlNode copy = CXMLUtilities::CloneNode(document.SelectSingleNode(u"//StandardFunction"), u"Function");
  // The copy belongs nowhere until the caller inserts it. It keeps the namespace of its source,
  // which is why the output below needs no further declaration on Function.
  EXPECT_FALSE(copy.ParentNode());
  EXPECT_EQ(copy.NamespaceUri(), u"urn:f");
  document.DocumentElement().AppendChild(copy);
  EXPECT_EQ(
      document.Xml(),
      u"<F xmlns=\"urn:f\" xmlns:g=\"urn:g\"><StandardFunction g:id=\"1\" label=\"x\"><Document/></StandardFunction>"
      u"<Function g:id=\"1\" label=\"x\"><Document/></Function></F>");
}
