/*
 * Builds XML text by appending to one string. A start tag stays unfinished until the next element
 * begins or this one ends, so attributes can still be added and an element with nothing inside can
 * close itself. The escaping is static and works on any string.
 */
#include "platform/xml/TextWriter.h"

XmlTextWriter& XmlTextWriter::BeginElement(std::u16string_view name) {
  // A child begins, so the parent's start tag must get its ">" first.
  CloseTag();
  text_.append(u"<").append(name);
  open_.push_back(name);
  inTag_ = true;
  return *this;
}

// Belongs between BeginElement and the next call that begins or ends an element, while the start
// tag is still unfinished.
XmlTextWriter& XmlTextWriter::Attribute(std::u16string_view name, std::u16string_view value) {
  WriteAttribute(text_, name, value);
  return *this;
}

XmlTextWriter& XmlTextWriter::EndElement() {
  // Still in the tag means that nothing was written inside: beginning a and b and ending both
  // gives <a><b/></a>.
  if (inTag_) {
    text_ += u"/>";
  } else {
    text_.append(u"</").append(open_.back()).append(u">");
  }
  inTag_ = false;
  open_.pop_back();
  return *this;
}

void XmlTextWriter::CloseTag() {
  if (inTag_) text_ += u'>';
  inTag_ = false;
}

void XmlTextWriter::WriteAttribute(std::u16string& out, std::u16string_view name, std::u16string_view value) {
  out.append(u" ").append(name).append(u"=\"");
  WriteEscaped(out, value, true);
  out += u'"';
}

namespace {

/// Whether the character may have to be written as something else. Without branches, so that the compiler can look at
/// many at once.
bool IsSpecial(char16_t c) {
  return (c < u' ') | (c >= 0xFFFE) | (c == u'&') | (c == u'<') | (c == u'>') | (c == u'"');
}

}  // namespace

void XmlTextWriter::WriteEscaped(std::u16string& out, std::u16string_view text, bool inAttribute) {
  char16_t hasSpecial = 0;
  for (const char16_t c : text) hasSpecial |= IsSpecial(c);
  std::size_t written = 0;
  // Text without special characters skips the loop and is copied in one piece below.
  for (std::size_t i = 0; hasSpecial && i < text.size(); ++i) {
    const char16_t c = text[i];
    const char16_t* escaped = nullptr;
    switch (c) {
      case u'&':
        escaped = u"&amp;";
        break;
      case u'<':
        escaped = u"&lt;";
        break;
      case u'>':
        escaped = u"&gt;";
        break;
      case u'"':
        escaped = inAttribute ? u"&quot;" : nullptr;
        break;
      // A parser turns a raw tab or line feed in an attribute into a space, so both are written as
      // references there.
      case u'\t':
        escaped = inAttribute ? u"&#9;" : nullptr;
        break;
      case u'\n':
        escaped = inAttribute ? u"&#10;" : nullptr;
        break;
      // A parser turns a raw carriage return into a line feed, so it is escaped in text as well.
      case u'\r':
        escaped = u"&#13;";
        break;
      default:
        escaped = c < u' ' || c >= 0xFFFE ? u"\uFFFD" : nullptr;
    }
    if (!escaped) continue;
    // Copies the plain run before the character, then its replacement. For "a<b" that is "a" and
    // "&lt;", and the line after the loop adds "b".
    out.append(text.substr(written, i - written)).append(escaped);
    written = i + 1;
  }
  out += text.substr(written);
}
