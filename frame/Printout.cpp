/*
 * Turns the XML documentation of a DTM into one HTML page. The constructor writes the style and
 * the main heading, then AppendGroup descends through the nested DocumentVariables and appends a
 * table for each group that has variables of its own. Texts taken through ValueOf are already
 * escaped, so they go into the markup as they are and must not be escaped twice.
 */
#include "frame/Printout.h"

#include <map>

#include "platform/text/Format.h"
#include "platform/xml/Xml.h"

namespace StandIn {

namespace {

Text Escaped(const Text& text) {
  std::u16string escaped;
  // Works on single characters, so the ampersand of an entity just added is not escaped again.
  // Quotes stay as they are: the result is for text between tags, not for attributes.
  for (const char16_t c : text) escaped += c == u'&' ? u"&amp;" : c == u'<' ? u"&lt;" : std::u16string(1, c);
  return escaped;
}

Text ValueOf(const XmlNode& node, const char16_t* query) {
  // The query is relative to the node. Where nothing matches, the result is empty, which the
  // callers take as absent.
  const XmlNode found = node.SelectSingleNode(query);
  return found ? Escaped(found.Value()) : Text();
}

constexpr char16_t kStyle[] =
    u"<style>h2 { margin-bottom: 2px; } h3 { color: #175ca8; font-size: 12px; margin: 20px 0 4px 0; }"
    u" td { padding: 3px 6px; } .shaded { background: #f4f5f7; } .aside { color: #707780; }</style>";

Text Row(const XmlNode& variable, const Text& label, bool isShaded) {
  const Text lower = ValueOf(variable, u".//fdt:LowerRange//@number");
  const Text upper = ValueOf(variable, u".//fdt:UpperRange//@number");
  const Text value = ValueOf(variable, u"@fdt:display");
  // A missing value shows as a dash. The range appears when there is a lower limit; an upper limit
  // alone is not shown.
  return Format(
      u"<tr class='%s'><td width='40%%'>%s</td><td width='36%%'><b>%s</b> %s</td>"
      u"<td width='24%%' align='right' class='aside'>%s</td></tr>",
      isShaded ? u"shaded" : u"plain", label, value.empty() ? Text(u"–") : value, ValueOf(variable, u"fdt:Unit//@name"),
      lower.empty() ? Text() : u"range " + lower + u" to " + upper);
}

/// Values of one name are counted: only that tells the addresses of 32 field devices apart.
Text Rows(const std::vector<XmlNode>& variables) {
  std::map<Text, int> total, seen;
  // A pass of its own, because the first of several equal names can get its number only when the
  // total is known. Three equal names become (1), (2) and (3); a single one gets no number.
  for (const XmlNode& variable : variables) ++total[ValueOf(variable, u"@fdt:name")];
  Text rows;
  for (int count = 0; const XmlNode& variable : variables) {
    const Text name = ValueOf(variable, u"@fdt:name");
    const Text label = total[name] > 1 ? Format(u"%s <span class='aside'>(%d)</span>", name, ++seen[name]) : name;
    rows += Row(variable, label, count++ % 2 == 0);
  }
  return rows;
}

/// A heading names the whole path, for a page in the middle says nothing of its segment otherwise.
void AppendGroup(const XmlNode& group, const Text& path, Text& html) {
  const Text rows = Rows(group.SelectNodes(u"DocumentVariable"));
  // A group that only holds other groups gets no heading of its own, but its name stays in the
  // path of the inner ones.
  if (!rows.empty())
    html +=
        u"<h3>" + path + u"</h3><table width='100%' cellspacing='0' style='margin-bottom:16px'>" + rows + u"</table>";
  for (const XmlNode& inner : group.SelectNodes(u"DocumentVariables")) {
    const Text name = ValueOf(inner, u"@fdt:name");
    AppendGroup(inner, path.empty() ? name : path + u" / " + name, html);
  }
}

}  // namespace

Printout::Printout(const Text& documentation) {
  const XmlNode root = XmlDocument::Parse(documentation).DocumentElement();
  title = root.GetAttribute(u"title");
  // The title is escaped here and not in the member, which keeps the plain text.
  html = Format(u"%s<h2>%s %s: %s</h2>", kStyle, ValueOf(root, u"fdt:VersionInformation/@vendor"),
                ValueOf(root, u"fdt:VersionInformation/@name"), Escaped(title));
  // The empty path keeps the root's name out of the headings.
  AppendGroup(root, {}, html);
}

}  // namespace StandIn
