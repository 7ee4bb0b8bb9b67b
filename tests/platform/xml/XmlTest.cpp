/*
 * Tests the XML tree: parsing and its errors, writing, queries, namespaces, and the moving and
 * lifetime of nodes. Most tests change or query a small document and compare its written text,
 * which shows structure and namespace declarations together. Select, ErrorOf and ParseErrorOf turn
 * selections and exceptions into plain values, so that tables of cases can be compared.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "platform/text/Format.h"
#include "platform/xml/Xml.h"

namespace {

/// The values, or names, of what a query selects, joined by blanks.
Text Select(const XmlNode& node, const Text& query) {
  Text found;
  for (const XmlNode& selected : node.SelectNodes(query)) {
    if (!found.empty()) found += u" ";
    found += selected.Type() == XmlNodeType::Attribute ? selected.Value() : selected.Name();
  }
  // Every query in the tests thereby also checks that SelectSingleNode finds something exactly
  // when SelectNodes does.
  const XmlNode first = node.SelectSingleNode(query);
  EXPECT_EQ(static_cast<bool>(first), !found.empty());
  return found;
}

template <typename Action>
HRESULT ErrorOf(Action action) {
  try {
    action();
  } catch (const ComError& error) {
    // Only ComError is turned into a value; an exception of another type leaves the function and
    // fails the test.
    return error.Error();
  }
  return S_OK;
}

XmlParseError ParseErrorOf(const Text& xml) {
  try {
    XmlDocument::Parse(xml);
  } catch (const XmlParseError& error) {
    return error;
  }
  // Code 0 stands for a text that parsed, which is why the tests ask for a code other than 0.
  return {0, {}};
}

}  // namespace

TEST(Xml, WritesWhatItRead) {
  const struct {
    const char16_t* read;
    const char16_t* written = nullptr;  ///< when it differs
  } cases[] = {
      {u"<?xml version=\"1.0\"?><a/>"},
      {u"<?xml version='1.0' encoding='ISO-8859-1'?>\t\t<a>\t<b>\n</b></a>", u"<?xml version=\"1.0\"?><a><b/></a>"},
      {u"<a b=\"\u00E4\u20AC\xD83D\xDE00\">\u00E4 x </a>"},
      {u"<a b=\"&lt;&gt;&amp;&quot;'&#9;&#10;&#13;\">&lt;&gt;&amp;\"'\t\n&#13;</a>"},
      {u"<a><!-- c --><?pi data?>x<![CDATA[<y>]]></a>", u"<a><!-- c --><?pi data?>x&lt;y&gt;</a>"},
      {u"<FDT xmlns=\"u\" xmlns:p=\"v\" z=\"1\" p:y=\"2\"><p:b/><c xmlns=\"\"><d/></c></FDT>"},
      {u"<a xmlns:p=\"v\"><b xmlns:p=\"v\"/><b xmlns:p=\"w\" p:c=\"\"/></a>",
       u"<a xmlns:p=\"v\"><b/><b xmlns:p=\"w\" p:c=\"\"/></a>"},
      {u"<a xml:lang=\"de\"/>"},
  };
  // Where written is null, the text must come back unchanged. The other rows show what is
  // normalised: blanks between elements, the encoding, CDATA sections and repeated namespace
  // declarations.
  for (const auto& one : cases) EXPECT_EQ(XmlDocument::Parse(one.read).Xml(), one.written ? one.written : one.read);
}

TEST(Xml, KeepsManyNamesApart) {
  Text xml = u"<a>";
  for (int i = 0; i < 2000; ++i) xml += Format(u"<e%d xmlns:p%d=\"urn:%d\" p%d:b%d=\"\"/>", i, i, i, i, i);
  xml += u"</a>";
  // Compared inside EXPECT_TRUE so that a failure does not print two texts with 2000 elements
  // each.
  EXPECT_TRUE(XmlDocument::Parse(xml).Xml() == xml);
}

TEST(Xml, ReplacesCharactersThatXmlCannotHold) {
  const XmlDocument document = XmlDocument::Parse(u"<a/>");
  document.DocumentElement().SetAttribute(u"b", Text(u"x\x01y\xFFFF"));
  EXPECT_EQ(XmlDocument::Parse(document.Xml()).DocumentElement().GetAttribute(u"b"), u"x\uFFFDy\uFFFD");
}

TEST(Xml, SaysWhereATextIsWrong) {
  const XmlParseError error = ParseErrorOf(u"<a>\n <\u00E4 b='\u00E4'></c>\n</a>");
  EXPECT_GT(error.code, 0);
  EXPECT_EQ(error.line, 2);
  EXPECT_EQ(error.linePosition, 15);
  EXPECT_EQ(error.filePosition, 18);
  EXPECT_EQ(error.sourceText, u" <\u00E4 b='\u00E4'></c>");
  EXPECT_NE(error.reason.find(u"mismatch"), Text::npos);

  for (const char16_t* bad :
       {u"", u"  ", u"x", u"<a>", u"<a/><b/>", u"<a b='1' b='2'/>", u"<p:a/>", u"<a p:b=''/>", u"<a>&b;</a>"}) {
    EXPECT_NE(ParseErrorOf(bad).code, 0) << Text(bad);
  }
  Text deep;
  for (int i = 0; i < 10000; ++i) deep += u"<a>";
  // The elements are also left unclosed, so a mere failure would prove little; the reason has to
  // name the depth.
  EXPECT_NE(ParseErrorOf(deep).reason.find(u"depth"), Text::npos);
}

TEST(Xml, LoadsNothingFromOutside) {
  const std::filesystem::path secret = std::filesystem::path(testing::TempDir()) / "secret.txt";
  std::ofstream(secret) << "secret";
  const Text path = Text::FromUtf8(secret.string());
  // The first four try to bring in the file through an entity in text, an entity in an attribute,
  // an external subset and a parameter entity. The last uses nested internal entities. Each must
  // end in an error instead of an expanded text.
  const Text uses[] = {u"<!DOCTYPE a [<!ENTITY e SYSTEM '" + path + u"'>]><a>&e;</a>",
                       u"<!DOCTYPE a [<!ENTITY e SYSTEM '" + path + u"'>]><a b='&e;'/>",
                       u"<!DOCTYPE a SYSTEM '" + path + u"'><a>&e;</a>",
                       u"<!DOCTYPE a [<!ENTITY % e SYSTEM '" + path + u"'> %e;]><a>&f;</a>",
                       u"<!DOCTYPE a [<!ENTITY e 'eeeeeeee'><!ENTITY f '&e;&e;&e;'>]><a>&f;</a>"};
  for (const Text& xml : uses) EXPECT_NE(ParseErrorOf(xml).code, 0) << xml;
  // Naming an external subset is no error as long as the content needs nothing from it.
  EXPECT_EQ(XmlDocument::Parse(u"<!DOCTYPE a SYSTEM '" + path + u"'><a>x</a>").InnerText(), u"x");
}

TEST(Xml, ReadsFilesInTheirEncoding) {
  const std::string folder = testing::TempDir();
  // The byte E4 in ISO-8859-1 and the bytes C3 A4 in UTF-8, here after a byte order mark, are the
  // same character U+00E4. Each stream is a temporary, so the file is closed before it is read.
  std::ofstream(folder + "latin.xml") << "<?xml version='1.0' encoding='ISO-8859-1'?><a b='\xE4'/>";
  std::ofstream(folder + "utf8.xml") << "\xEF\xBB\xBF<a b='\xC3\xA4'/>";
  std::ofstream(folder + "bad.xml") << "<a>";
  for (const char16_t* name : {u"latin.xml", u"utf8.xml"}) {
    EXPECT_EQ(Select(XmlDocument::ParseFile(Text::FromUtf8(folder) + name), u"/a/@b"), u"\u00E4");
  }
  for (const char16_t* name : {u"bad.xml", u"missing.xml"}) {
    try {
      XmlDocument::ParseFile(Text::FromUtf8(folder) + name);
      ADD_FAILURE() << Text(name);
    } catch (const XmlParseError& error) {
      // A file that is missing raises the same exception as one that is malformed, and both name
      // the file.
      EXPECT_TRUE(error.url.ends_with(name));
    }
  }
}

TEST(Xml, SelectsNodes) {
  const XmlDocument document = XmlDocument::Parse(
      u"<FDT xmlns='x-schema:FdtFFH1CommunicationSchema.xml' xmlns:p='urn:p' id='0'>"
      u"<E i='a' k='1'><E i='a1'/><p:E i='a2'/></E>"
      u"<E i='b' k='2' p:t='x'><F j='f0'/><F j='f1'/>text</E>"
      u"<G i='c'><F j='f2'/><F j='f3'/><H><E i='d'/></H></G></FDT>");
  // Indexes start at 0 and count among siblings, so //E[0] gives the first E under each parent: a,
  // a1 and d. Filters apply from left to right: [@k='2'][0] finds b, but [0][@k='2'] first takes
  // a, whose k is 1, and so finds nothing. A name without a prefix does not match p:E.
  const struct {
    const char16_t* query;
    const char16_t* found;
  } cases[] = {
      {u"//E[0]/@i", u"a a1 d"},
      {u"//E[1]/@i", u"b"},
      {u"/FDT/E/@i", u"a b"},
      {u"FDT/E[@k='2']/F/@j", u"f0 f1"},
      {u"//F[1]/@j", u"f1 f3"},
      {u"//E[@k=\"2\"][0]/@i", u"b"},
      {u"//E[0][@k='2']/@i", u""},
      {u"//E//E/@i", u"a1"},
      {u"//E/@i", u"a a1 b d"},
      {u"//p:E/@i", u"a2"},
      {u"//@p:t", u"x"},
      {u"//@i", u"a a1 a2 b c d"},
      {u"/*/@*", u"0"},
      {u"/FDT/*/@i", u"a b c"},
      {u"//*[@i='c']/F/@j", u"f2 f3"},
      {u"//*[not(@i)]/@j", u"f0 f1 f2 f3"},
      {u"//*[F/@j='f3']/@i", u"c"},
      {u"//*[not(F)]/@i", u"a a1 a2 d"},
      {u"(//H|//p:E | //FDT)", u"FDT p:E H"},
      {u"/", u"#document"},
      {u"//E/text()", u"#text"},
      {u"//nothing", u""},
  };
  for (const auto& one : cases) {
    EXPECT_EQ(Select(document, one.query), one.found) << Text(one.query);
  }

  const XmlNode second = document.SelectSingleNode(u"/FDT/E[1]");
  EXPECT_EQ(Select(second, u"."), u"E");
  EXPECT_EQ(Select(second, u"./F/@j"), u"f0 f1");
  EXPECT_EQ(Select(second, u"F[1]/@j"), u"f1");
  EXPECT_EQ(Select(second, u".//@i"), u"b");
  // A query that begins with // searches the whole document, whatever node it is called on, while
  // .// stays below that node.
  EXPECT_EQ(Select(second, u"//E[0]/@i"), u"a a1 d");
  EXPECT_EQ(Select(second, u"../@id"), u"0");
  // The result of the left side comes first here, although b stands before c in the document.
  EXPECT_EQ(Select(second, u"../G/@i|@i"), u"c b");
  EXPECT_EQ(Select(second.SelectSingleNode(u"@i"), u"../@k"), u"2");
  EXPECT_EQ(Select(document, u".."), u"");

  // Dots are accepted only at the start of a path, so "a/.." and "a/./b" are refused although
  // "../@id" and "./F/@j" work. The long index does not fit in 32 bits.
  for (const char16_t* bad : {u"", u"//", u"a[", u"a[@b='c]", u"a b", u"@a/b", u"(a", u"a]", u"a[@b=c]", u"/a/",
                              u"a||b", u"a[99999999999]", u"a/..", u"a/./b"}) {
    EXPECT_EQ(ErrorOf([&] { document.SelectSingleNode(bad); }), E_INVALIDARG) << Text(bad);
  }
}

TEST(Xml, SelectsByNamespaceWhereAPrefixHasOne) {
  const XmlDocument document =
      XmlDocument::Parse(u"<a xmlns='urn:a' xmlns:x='urn:b'><x:b x:c='1' c='2'/><b c='3'/></a>");
  // Until selection namespaces are set, names are compared as they are written: "b" finds the
  // element without a prefix, and the unknown prefix y finds nothing.
  EXPECT_EQ(Select(document, u"//b/@c"), u"3");
  EXPECT_EQ(Select(document, u"//y:b/@y:c"), u"");
  document.SetSelectionNamespaces({{u"q", u"urn:a"}, {u"y", u"urn:b"}});
  EXPECT_EQ(Select(document, u"//y:b/@y:c"), u"1");
  EXPECT_EQ(Select(document, u"//q:b/@c"), u"3");
  // x is not among the selection namespaces, so it is still compared with the prefix in the
  // document, while y above finds the same element through its namespace.
  EXPECT_EQ(Select(document, u"//x:b/@c"), u"2");
  EXPECT_EQ(Select(document, u"//b/@c"), u"3");
}

TEST(Xml, KeepsATreeAliveFromAnyOfItsNodes) {
  // The document is a temporary, so from here on the handle to c alone keeps the tree alive.
  XmlNode inner = XmlDocument::Parse(u"<a><b><c/></b><d/></a>").SelectSingleNode(u"//c");
  EXPECT_EQ(inner.OwnerDocument().Xml(), u"<a><b><c/></b><d/></a>");
  XmlNode b = inner.ParentNode();
  b.ParentNode().RemoveChild(b);
  EXPECT_FALSE(b.ParentNode());
  EXPECT_EQ(b.OwnerDocument().Xml(), u"<a><d/></a>");
  // Drops the last direct handle to the detached b; it must live on because inner is still its
  // child.
  b = {};
  EXPECT_EQ(inner.ParentNode().Xml(), u"<b><c/></b>");
  // A detached node keeps its owner document, and // searches there, not in the detached branch.
  EXPECT_EQ(Select(inner, u"//d"), u"d");

  XmlNode created = XmlDocument::Create().CreateElement(u"e");
  created.SetInnerText(u"x");
  const XmlNode text = created.FirstChild();
  // Replaces the text node that is still held; the held one keeps its old value even after its
  // element is let go.
  created.SetInnerText(u"y");
  created = {};
  EXPECT_EQ(text.Value(), u"x");
}

TEST(Xml, MovesNodesWithinAndBetweenDocuments) {
  const XmlDocument from = XmlDocument::Parse(u"<r xmlns:p='urn:p'><p:a p:b='1'><c/></p:a><d/></r>");
  const XmlDocument to = XmlDocument::Parse(u"<r xmlns='urn:r'><x/><y/></r>");
  const XmlNode root = to.DocumentElement();
  // Inserting takes the node out of its former document, so from loses p:a. The declaration of p
  // is written at the root of the target because p:a needs it, and it disappears again once p:a is
  // replaced.
  const XmlNode moved = root.InsertBefore(from.SelectSingleNode(u"//p:a"), root.SelectSingleNode(u"y"));
  EXPECT_EQ(from.Xml(), u"<r xmlns:p=\"urn:p\"><d/></r>");
  EXPECT_EQ(to.Xml(), u"<r xmlns=\"urn:r\" xmlns:p=\"urn:p\"><x/><p:a p:b=\"1\"><c/></p:a><y/></r>");
  EXPECT_EQ(moved.OwnerDocument(), to);

  // Appending a child that is already there moves it: x, p:a, y become p:a, y, x. With d in the
  // place of p:a the order is d, y, x.
  root.AppendChild(root.FirstChild());
  root.ReplaceChild(from.SelectSingleNode(u"//d"), moved);
  EXPECT_EQ(to.Xml(), u"<r xmlns=\"urn:r\"><d/><y/><x/></r>");
  to.ReplaceChild(from.DocumentElement(), root);
  EXPECT_EQ(to.Xml(), u"<r xmlns:p=\"urn:p\"/>");
  EXPECT_EQ(from.Xml(), u"");

  // The replaced root is still usable. Its clone is deep and independent, so the fourth child
  // appears in the copy while root keeps three.
  const XmlNode copy = root.CloneNode();
  copy.AppendChild(copy.FirstChild().CloneNode());
  EXPECT_EQ(copy.Xml(), u"<r xmlns=\"urn:r\"><d/><y/><x/><d/></r>");
  EXPECT_EQ(root.ChildNodes().size(), 3u);
  EXPECT_EQ(to.CloneNode().Xml(), to.Xml());
}

TEST(Xml, CreatesNodesInTheNamespaceOfTheirPlace) {
  const XmlDocument document =
      XmlDocument::Parse(u"<FDT xmlns='urn:d' xmlns:fdt='urn:fdt'><L xmlns:ff='urn:ff'/></FDT>");
  const XmlNode list = document.SelectSingleNode(u"//L");
  list.AppendChild(document.CreateElement(u"A", list.NamespaceUri()));
  // The prefix is given without a namespace; in its new place the element finds urn:ff through the
  // declaration on L.
  const XmlNode entry = list.AppendChild(document.CreateElement(u"ff:B"));
  entry.AppendChild(document.CreateElement(u"C"));
  entry.SetAttribute(u"fdt:tag", u"1");
  entry.SetAttribute(u"fdt:tag", u"2");
  // Written by itself, L has to repeat the declarations it takes from FDT; within the whole
  // document they stay on FDT.
  EXPECT_EQ(list.Xml(),
            u"<L xmlns=\"urn:d\" xmlns:ff=\"urn:ff\" xmlns:fdt=\"urn:fdt\"><A/><ff:B fdt:tag=\"2\"><C/></ff:B></L>");
  EXPECT_EQ(document.Xml(),
            u"<FDT xmlns=\"urn:d\" xmlns:fdt=\"urn:fdt\"><L xmlns:ff=\"urn:ff\"><A/><ff:B "
            u"fdt:tag=\"2\"><C/></ff:B></L></FDT>");
  EXPECT_EQ(entry.NamespaceUri(), u"urn:ff");
  EXPECT_EQ(entry.BaseName(), u"B");
  document.SetSelectionNamespaces({{u"fdt", u"urn:fdt"}, {u"x", u"urn:ff"}});
  EXPECT_EQ(Select(list, u"./x:B/@fdt:tag"), u"2");
  EXPECT_EQ(Select(XmlDocument::Parse(document.Xml()), u"//ff:B/C"), u"C");

  const XmlDocument built = XmlDocument::Create();
  const XmlNode root = built.AppendChild(built.CreateElement(u"FDT"));
  root.AppendChild(built.CreateElement(u"E", u"urn:e")).AppendChild(built.CreateElement(u"p:F", u"urn:p"));
  root.AppendChild(built.CreateElement(u"p:F", u"urn:p"));
  // p is used at two depths but declared once, at the topmost element.
  EXPECT_EQ(built.Xml(), u"<FDT xmlns:p=\"urn:p\"><E xmlns=\"urn:e\"><p:F/></E><p:F/></FDT>");
  // Setting xmlns is more than adding an attribute: it changes the namespace of the element
  // itself.
  root.SetAttribute(u"xmlns", u"urn:d");
  EXPECT_EQ(root.NamespaceUri(), u"urn:d");
  EXPECT_TRUE(built.DeclaresNamespace(u"urn:d"));
  EXPECT_FALSE(built.DeclaresNamespace(u"urn:x"));
}

TEST(Xml, RefusesWhatATreeCannotHold) {
  const XmlDocument document = XmlDocument::Parse(u"<a b='1'><c>t</c></a>");
  const XmlNode root = document.DocumentElement();
  const XmlNode c = root.FirstChild();
  // A document holds one root element only. The next lines try a cycle, an attribute as a child,
  // text directly in the document, and the removal of a node that is not a direct child.
  EXPECT_EQ(ErrorOf([&] { document.AppendChild(document.CreateElement(u"d")); }), E_FAIL);
  EXPECT_EQ(ErrorOf([&] { c.AppendChild(root); }), E_FAIL);
  EXPECT_EQ(ErrorOf([&] { root.AppendChild(root.SelectSingleNode(u"@b")); }), E_FAIL);
  EXPECT_EQ(ErrorOf([&] { document.AppendChild(c.FirstChild()); }), E_FAIL);
  EXPECT_EQ(ErrorOf([&] { document.RemoveChild(c); }), E_FAIL);
  EXPECT_EQ(ErrorOf([&] { document.SetAttribute(u"a", u"1"); }), E_FAIL);
  EXPECT_EQ(ErrorOf([&] { root.Value(); }), DISP_E_TYPEMISMATCH);
  for (const char16_t* name : {u"", u"1", u"a b", u":a", u"a:", u"a:b:c", u"a:1", u"<"}) {
    EXPECT_EQ(ErrorOf([&] { document.CreateElement(name); }), E_FAIL) << Text(name);
  }
  // None of the refused calls may leave a trace in the tree.
  EXPECT_EQ(document.Xml(), u"<a b=\"1\"><c>t</c></a>");

  const XmlNode none;
  EXPECT_EQ(ErrorOf([&] { none.Name(); }), E_POINTER);
  EXPECT_EQ(ErrorOf([&] { none.SelectSingleNode(u"a"); }), E_POINTER);
  EXPECT_EQ(ErrorOf([&] { root.AppendChild(none); }), E_POINTER);
}

TEST(XmlVisitor, SeesCompleteElementsAndMayRemoveThem) {
  Text seen;
  XmlNode kept;
  const auto visit = [&](const XmlNode& element) {
    // The visitor runs when an element is complete, so children come before their parents: c, b,
    // b, d, a. Each entry starts with the n of the parent, as in "2<c/>"; the root's parent is the
    // document, which gives an empty text.
    seen += element.ParentNode().GetAttribute(u"n") + element.Xml();
    if (element.Name() != u"b") return;
    element.ParentNode().RemoveChild(element);
    // Holds the element beyond its removal and beyond the temporary document; the second b
    // overwrites the first, hence the "y" below.
    kept = element;
  };
  EXPECT_EQ(XmlDocument::Parse(u"<a n='1'><b n='2'><c/></b>x<b>y</b><d/></a>", nullptr, visit).Xml(),
            u"<a n=\"1\">x<d/></a>");
  EXPECT_EQ(seen, u"2<c/>1<b n=\"2\"><c/></b>1<b>y</b>1<d/><a n=\"1\">x<d/></a>");
  EXPECT_EQ(kept.InnerText(), u"y");
  // An exception from the visitor must pass through the parser with its type intact, and not turn
  // into an XmlParseError.
  EXPECT_THROW(XmlDocument::Parse(u"<a><b/></a>", nullptr, [](const XmlNode&) { throw 1; }), int);
}
