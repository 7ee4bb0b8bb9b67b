/*
 * Turns XML bytes into a tree of nodes by way of libxml2's SAX callbacks. Load makes an empty
 * document and a Builder; the callbacks go through Guard and add nodes below current_, which moves
 * down at a start tag and up at an end tag. Characters gather in text_ until another node or the
 * end tag needs them in place. Schemas, when given, check attributes at the start and content at
 * the end, and the visitor gets an element once it is whole. The first failure stops the parser
 * and is raised again after libxml2 has returned.
 */
#include <libxml/parser.h>
#include <libxml/parserInternals.h>

#include <algorithm>
#include <array>
#include <iterator>
#include <span>
#include <stdexcept>

#include "platform/text/Paths.h"
#include "platform/xml/Node.h"
#include "platform/xml/SchemaCache.h"

namespace {

std::string_view View(const xmlChar* text) { return text ? reinterpret_cast<const char*>(text) : ""; }

/// Builds a tree from what the parser reports.
class Builder {
 public:
  Builder(XmlNodeData& document, const XmlSchemaCache* schemas, std::function<void(XmlNodeData&)> onElement)
      : current_(&document), schemas_(schemas), onElement_(std::move(onElement)) {}

  /// Raises the first error.
  void Parse(std::string_view bytes, bool isUtf8, const Text& url) {
    // libxml2 takes the length as an int.
    if (bytes.size() > INT32_MAX) throw std::length_error("The document is too long.");
    bytes_ = bytes;
    static const xmlSAXHandler kHandler = MakeHandler();
    const std::unique_ptr<xmlParserCtxt, void (*)(xmlParserCtxtPtr)> parser(xmlNewParserCtxt(), xmlFreeParserCtxt);
    if (!parser) throw std::bad_alloc();
    parser_ = parser.get();
    *parser_->sax = kHandler;
    parser_->userData = this;
    // The characters of a text are what they are, whatever its declaration says of an encoding.
    // NOENT only makes values come decoded: without a handler for them, declared entities do not exist.
    const int options = XML_PARSE_NONET | XML_PARSE_NOENT | (isUtf8 ? XML_PARSE_IGNORE_ENC : 0);
    xmlCtxtReadMemory(parser_, bytes.data(), static_cast<int>(bytes.size()), nullptr, nullptr, options);
    // Covers a bad document for which no error reached the handler.
    if (!failure_ && !parser_->wellFormed) Fail({parser_->errNo, u"The document is not well-formed."});
    if (!failure_) return;
    try {
      std::rethrow_exception(failure_);
    } catch (XmlParseError& error) {
      // Caught by reference, so the plain throw passes on the same object with its url. Other
      // exceptions leave unchanged.
      error.url = url;
      throw;
    }
  }

 private:
  static xmlSAXHandler MakeHandler() {
    xmlInitParser();  // before several threads use the library
    xmlSAXHandler handler{};
    // Without this mark libxml2 would use neither the namespace callbacks nor serror.
    handler.initialized = XML_SAX2_MAGIC;
    handler.startDocument = [](void* self) {
      Guard(self, [](Builder& builder) {
        constexpr int kNoDeclaration = -1;
        // libxml2 leaves standalone at -1 when there is no XML declaration; a declaration that
        // does not mention standalone gives -2.
        if (builder.parser_->standalone == kNoDeclaration) return;
        builder.Add(XmlNodeType::ProcessingInstruction, u"xml", u"version=\"1.0\"");
      });
    };
    handler.startElementNs = [](void* self, const xmlChar* name, const xmlChar* prefix, const xmlChar* uri,
                                int declared, const xmlChar** declarations, int count, int,
                                const xmlChar** attributes) {
      Guard(self, [&](Builder& builder) {
        // libxml2 passes a declaration as two pointers, prefix and URI, and an attribute as five:
        // local name, prefix, URI, and the begin and end of the value. Three attributes make a
        // span of 15.
        builder.StartElement(name, prefix, uri, {declarations, 2u * declared}, {attributes, 5u * count});
      });
    };
    handler.endElementNs = [](void* self, const xmlChar*, const xmlChar*, const xmlChar*) {
      Guard(self, [](Builder& builder) { builder.EndElement(); });
    };
    // One text may come in several pieces, and CDATA comes here as well, for want of a handler of
    // its own.
    handler.characters = handler.ignorableWhitespace = [](void* self, const xmlChar* text, int length) {
      Guard(self, [&](Builder& builder) { builder.text_.append(reinterpret_cast<const char*>(text), length); });
    };
    handler.comment = [](void* self, const xmlChar* text) {
      Guard(self, [&](Builder& builder) { builder.Add(XmlNodeType::Comment, {}, Text::FromUtf8(View(text))); });
    };
    handler.processingInstruction = [](void* self, const xmlChar* target, const xmlChar* text) {
      Guard(self, [&](Builder& builder) {
        builder.Add(XmlNodeType::ProcessingInstruction, Text::FromUtf8(View(target)), Text::FromUtf8(View(text)));
      });
    };
    handler.serror = [](void* self, xmlErrorPtr error) {
      if (error->level < XML_ERR_ERROR) return;
      Guard(self, [&](Builder& builder) {
        std::string_view message = error->message ? error->message : "";
        while (message.ends_with('\n')) message.remove_suffix(1);
        builder.Fail({error->code, Text::FromUtf8(message)});
      });
    };
    return handler;
  }

  /// No exception may pass through the parser: it is kept and the parser stopped.
  template <typename Action>
  static void Guard(void* self, Action action) noexcept {
    Builder& builder = *static_cast<Builder*>(self);
    // What comes after the first failure is ignored, so a later error cannot replace it.
    if (builder.failure_) return;
    try {
      action(builder);
    } catch (const XmlParseError& error) {
      // An XmlParseError that an action raises gets the parser's position; other exceptions are
      // kept as they are.
      builder.Fail(error);
    } catch (...) {
      builder.Stop(std::current_exception());
    }
  }

  void Stop(std::exception_ptr failure) {
    failure_ = std::move(failure);
    xmlStopParser(parser_);
  }

  /// Adds to an error where the parser stands.
  void Fail(XmlParseError error) {
    if (const xmlParserInput* input = parser_->input) {
      error.line = input->line;
      error.linePosition = input->col;
      const long position = std::max(xmlByteConsumed(parser_), 0L);
      // Counts units of Text, not bytes: an "é" before the place takes two bytes in UTF-8 but adds
      // one.
      error.filePosition = static_cast<int>(Text::FromUtf8(bytes_.substr(0, position)).size());
      // Documents are often one long line; a piece of it shows the place.
      constexpr std::ptrdiff_t kReach = 60;
      // Takes at most 60 bytes on each side and stays within the parser's buffer. The piece then
      // shrinks to the line in question, and to whole characters: bytes of the form 10xxxxxx are
      // the inner ones of a UTF-8 character.
      const xmlChar* begin = input->cur - std::min(kReach, input->cur - input->base);
      const xmlChar* end = input->cur + std::min(kReach, input->end - input->cur);
      begin = std::find(std::reverse_iterator(input->cur), std::reverse_iterator(begin), '\n').base();
      end = std::find(input->cur, end, '\n');
      while (begin < end && (*begin & 0xC0) == 0x80) ++begin;
      while (end > begin && end < input->end && (*end & 0xC0) == 0x80) --end;
      error.sourceText = Text::FromUtf8({reinterpret_cast<const char*>(begin), reinterpret_cast<const char*>(end)});
    }
    Stop(std::make_exception_ptr(std::move(error)));
  }

  /// The text of a name. The parser gives each name one address, so most are found again without looking at them.
  Text Name(const xmlChar* prefix, const xmlChar* name) {
    const auto hash = reinterpret_cast<std::uintptr_t>(prefix) * 31 + reinterpret_cast<std::uintptr_t>(name);
    // Each slot holds one name, and a newcomer that falls on it takes it over. Names are compared
    // by address, so pass only strings that keep their address and content while the Builder
    // lives, as those in the parser's dictionary do; an attribute's value would not do.
    KnownName& known = names_[(hash ^ hash >> 8) % names_.size()];
    if (known.name != name || known.prefix != prefix || !name) {
      known = {prefix, name, Text::FromUtf8(View(name))};
      if (prefix) known.text = Text::FromUtf8(View(prefix)) + u":" + known.text;
    }
    return known.text;
  }

  XmlNodeData& Add(XmlNodeType type, Text name, Text value = {}) {
    // Text read so far stands before the new node, so it must go in first.
    AddPendingText();
    return current_->Add(current_->children, std::make_unique<XmlNodeData>(type, std::move(name), std::move(value)));
  }

  void AddPendingText() {
    // Text of nothing but blanks makes no node, so the indentation between elements vanishes; " a
    // " is kept with its blanks.
    if (text_.find_first_not_of(" \t\r\n") != text_.npos) {
      current_->Add(current_->children,
                    std::make_unique<XmlNodeData>(XmlNodeType::Text, Text(), Text::FromUtf8(text_)));
    }
    text_.clear();
  }

  void StartElement(const xmlChar* name, const xmlChar* prefix, const xmlChar* uri,
                    std::span<const xmlChar*> declarations, std::span<const xmlChar*> attributes) {
    XmlNodeData& element = Add(XmlNodeType::Element, Name(prefix, name));
    element.namespaceUri = Name(nullptr, uri);
    element.attributes.reserve(declarations.size() / 2 + attributes.size() / 5);
    const auto add = [&](Text attribute, Text value) -> XmlNodeData& {
      return element.Add(element.attributes,
                         std::make_unique<XmlNodeData>(XmlNodeType::Attribute, std::move(attribute), std::move(value)));
    };
    // Static because Name recognises a string by its address.
    static constexpr xmlChar kXmlns[] = "xmlns";
    for (std::size_t i = 0; i < declarations.size(); i += 2) {
      const xmlChar* declared = declarations[i];
      add(declared ? Name(kXmlns, declared) : Name(nullptr, kXmlns), Name(nullptr, declarations[i + 1]));
    }
    for (std::size_t i = 0; i < attributes.size(); i += 5) {
      const auto [local, space, spaceUri, begin, end] =
          std::tie(attributes[i], attributes[i + 1], attributes[i + 2], attributes[i + 3], attributes[i + 4]);
      XmlNodeData& attribute =
          add(Name(space, local),
              Text::FromUtf8({reinterpret_cast<const char*>(begin), reinterpret_cast<const char*>(end)}));
      if (View(space) != "xml") attribute.namespaceUri = Name(nullptr, spaceUri);  // "xml" needs no declaration
    }
    if (schemas_) schemas_->CheckAttributes(element);
    current_ = &element;
  }

  void EndElement() {
    AddPendingText();
    // Only now, with the last text added, are the children complete.
    if (schemas_) schemas_->CheckContent(*current_);
    // Steps back to the parent before the visitor runs, and nothing here touches the element
    // afterwards.
    XmlNodeData& element = *std::exchange(current_, current_->holder);
    if (onElement_) onElement_(element);
  }

  struct KnownName {
    const xmlChar* prefix = nullptr;
    const xmlChar* name = nullptr;
    Text text;
  };

  xmlParserCtxtPtr parser_ = nullptr;
  std::string_view bytes_;
  XmlNodeData* current_;
  const XmlSchemaCache* schemas_;
  const std::function<void(XmlNodeData&)> onElement_;
  std::string text_;  ///< of the current element, since its last child
  std::array<KnownName, 256> names_;
  std::exception_ptr failure_;
};

}  // namespace

XmlDocument XmlDocument::Load(std::string_view bytes, bool isUtf8, const Text& url, const XmlSchemaCache* schemas,
                              const Visitor& visit) {
  // Stays empty without a visitor, so that no handle is made for each element.
  std::function<void(XmlNodeData&)> onElement;
  if (visit) onElement = [&](XmlNodeData& element) { visit(XmlNode(&element)); };
  // This handle owns the tree while it grows; if parsing raises, what was built goes with it.
  const XmlDocument document = Create();
  Builder(document.Get(), schemas, onElement).Parse(bytes, isUtf8, url);
  return document;
}

XmlDocument XmlDocument::Parse(const Text& xml, const XmlSchemaCache* schemas, const Visitor& visit) {
  return Load(xml.ToUtf8(), true, {}, schemas, visit);
}

XmlDocument XmlDocument::ParseFile(const Text& path, const XmlSchemaCache* schemas, const Visitor& visit) {
  const std::optional<std::string> bytes = ReadWholeFile(path);
  if (!bytes) {
    XmlParseError error(XML_IO_LOAD_ERROR, u"The file cannot be read.");
    error.url = path;
    throw error;
  }
  // The bytes are as the file has them, so here the declared encoding counts.
  return Load(*bytes, false, path, schemas, visit);
}
