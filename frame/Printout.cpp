#include "frame/Printout.h"

#include "platform/text/Format.h"
#include "platform/xml/Xml.h"

namespace StandIn {

namespace {

Text Escaped(const Text& text) {
  std::u16string escaped;
  for (const char16_t c : text) escaped += c == u'&' ? u"&amp;" : c == u'<' ? u"&lt;" : std::u16string(1, c);
  return escaped;
}

Text ValueOf(const XmlNode& node, const char16_t* query) {
  const XmlNode found = node.SelectSingleNode(query);
  return found ? Escaped(found.Value()) : Text();
}

Text Row(const XmlNode& variable, bool isShaded) {
  const Text lower = ValueOf(variable, u".//fdt:LowerRange//@number");
  const Text upper = ValueOf(variable, u".//fdt:UpperRange//@number");
  return Format(
      u"<tr bgcolor='%s'><td width='40%%'>%s</td><td width='40%%'><b>%s</b> %s</td>"
      u"<td width='20%%' style='color:#666'>%s</td></tr>",
      isShaded ? u"#f0f2f5" : u"#ffffff", ValueOf(variable, u"@fdt:name"), ValueOf(variable, u"@fdt:display"),
      ValueOf(variable, u"fdt:Unit//@name"), lower.empty() ? Text() : lower + u" to " + upper);
}

/// A heading names the whole path, for a page in the middle says nothing of its segment otherwise.
void AppendGroup(const XmlNode& group, const Text& path, Text& html) {
  Text rows;
  int count = 0;
  for (const XmlNode& variable : group.SelectNodes(u"DocumentVariable")) rows += Row(variable, count++ % 2 == 0);
  if (!rows.empty())
    html += u"<h3 style='margin-top:18px'>" + path + u"</h3><table width='100%' cellspacing='0' cellpadding='3'>" +
            rows + u"</table>";
  for (const XmlNode& inner : group.SelectNodes(u"DocumentVariables")) {
    const Text name = ValueOf(inner, u"@fdt:name");
    AppendGroup(inner, path.empty() ? name : path + u" / " + name, html);
  }
}

}  // namespace

Printout::Printout(const Text& documentation) {
  const XmlNode root = XmlDocument::Parse(documentation).DocumentElement();
  title = root.GetAttribute(u"title");
  html = Format(u"<h2>%s %s: %s</h2>", ValueOf(root, u"fdt:VersionInformation/@vendor"),
                ValueOf(root, u"fdt:VersionInformation/@name"), Escaped(title));
  AppendGroup(root, {}, html);
}

}  // namespace StandIn
