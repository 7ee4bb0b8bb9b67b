/*
 * Tests XML, text, templates and number conversion with rules that hold for any input, since no
 * expected result is known. Most of these rules are round trips: what was read is written, read
 * again and compared. Where the first step may lose something, the comparison starts after it.
 * Targets that need two texts take one of them from the first line.
 */
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/XMLComparer.h"
#include "fuzz/Target.h"
#include "platform/text/Format.h"
#include "platform/xml/SchemaCache.h"
#include "platform/xml/Xml.h"

namespace {

/// Empty when the text is no document.
XmlDocument Parse(const Text& xml, const XmlSchemaCache* schemas = nullptr) {
  // A parse error is the one refusal that is expected; another exception goes on to the caller.
  try {
    return XmlDocument::Parse(xml, schemas);
  } catch (const XmlParseError&) {
    return {};
  }
}

const Target xml("Xml", [](std::string_view input) {
  const XmlDocument document = Parse(ToText(input));
  if (!document) return;
  const Text written = document.Xml();
  const XmlDocument again = Parse(written);
  Check(again && again.Xml() == written, written);
  Check(CXMLComparer::Compare(document, again), written);
  for (const XmlNode& inner : document.DocumentElement().ChildNodes()) {
    // An element written by itself must be a document too, although declarations that it uses,
    // such as namespaces, may stand on its parent.
    if (inner.Type() == XmlNodeType::Element) Check(static_cast<bool>(Parse(inner.Xml())), inner.Xml());
  }
});

const Target xmlQuery("XmlQuery", [](std::string_view input) {
  // TakeLine shortens the input, so the query has to be taken before the rest is read as the
  // document.
  const Text query = ToText(TakeLine(input));
  const XmlDocument document = Parse(ToText(input));
  if (!document) return;
  Succeeds([&] {
    const std::vector<XmlNode> nodes = document.SelectNodes(query);
    // Both ways of asking must agree: the single node is the first of the list, or an empty node
    // when the list is empty. A query that is refused ends this quietly.
    Check(document.SelectSingleNode(query) == (nodes.empty() ? XmlNode() : nodes[0]), query);
  });
});

/// The first line is a document, the others are the schema of its namespace.
const Target xmlSchema("XmlSchema", [](std::string_view input) {
  const Text document = ToText(TakeLine(input));
  const InputFile file(input);
  XmlSchemaCache schemas;
  // The document is parsed against the schema only when that was taken. Whether it is valid does
  // not matter here.
  if (Succeeds([&] { schemas.AddFile(u"x-schema:S.xml", file.Path()); })) Parse(document, &schemas);
});

const Target text("Text", [](std::string_view input) {
  const Text text = ToText(input);
  // Text that is not valid may change on its way through UTF-8, so the second trip is compared and
  // not the first. The same goes for ANSI, which lacks many characters; UTF-16 has to keep the
  // text at once.
  const Text written = Text::FromUtf8(text.ToUtf8());
  Check(Text::FromUtf8(written.ToUtf8()) == written);
  Check(Text::FromUtf16Le(text.ToUtf16Le()) == text);
  const Text ansi = Text::FromAnsi(text.ToAnsi());
  Check(Text::FromAnsi(ansi.ToAnsi()) == ansi);
});

/// Templates come from the language file.
const Target textTemplate("TextTemplate", [](std::string_view input) {
  const Text text = ToText(input);
  // The whole input is a template here, once without values for its places and once with four of
  // different types.
  Format(text);
  Format(text, 5, u"five", -5.5, std::uint64_t{5});
  std::int32_t a = 0, b = 0;
  const Text pattern = ToText(TakeLine(input));
  // There are two places to store numbers, so more than two cannot have been read.
  Check(Scan(ToText(input), pattern, {&a, &b}) <= 2);
});

const Target number("Number", [](std::string_view input) {
  const Text text = ToText(input);
  const auto convert = [&](auto read) {
    Succeeds([&] {
      const auto value = read(text);
      // Compares values and not texts, since one number can be written in several ways. A NaN is
      // unequal to itself, and the second condition lets it pass.
      Check(read(CConversions::ToString(value)) == value || value != value, text);
    });
  };
  convert([](const Text& t) { return CConversions::ToLong(t); });
  convert([](const Text& t) { return CConversions::ToUnsignedLong(t); });
  convert([](const Text& t) { return CConversions::ToDouble(t); });
  convert([](const Text& t) { return CConversions::ToBool(t); });
  Succeeds([&] {
    const std::vector<std::uint8_t> bytes = CConversions::to_byte_array(text);
    Check(CConversions::to_byte_array(CConversions::ToHexString(bytes)) == bytes, text);
  });
});

}  // namespace
