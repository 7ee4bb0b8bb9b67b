#pragma once

#include <exception>
#include <functional>
#include <utility>
#include <vector>

#include "platform/com/Types.h"

class XmlDocument;
class XmlSchemaCache;
struct XmlNodeData;

enum class XmlNodeType { Element = 1, Attribute = 2, Text = 3, ProcessingInstruction = 7, Comment = 8, Document = 9 };

/// A node of an XML tree: a handle, cheap to copy, that keeps the node and its whole tree alive. An operation on an
/// empty handle raises E_POINTER, one that the tree cannot follow E_FAIL. One thread at a time uses a tree.
///
/// Names are those written in the document, "fdt:tag". A name without a namespace of its own takes the one that its
/// prefix has where it is inserted. Declarations ("xmlns:fdt") are attributes like any other.
class XmlNode {
 public:
  XmlNode() noexcept = default;
  XmlNode(const XmlNode& other) noexcept : XmlNode(other.node_) {}
  XmlNode(XmlNode&& other) noexcept : node_(std::exchange(other.node_, nullptr)) {}
  XmlNode& operator=(XmlNode other) noexcept {
    std::swap(node_, other.node_);
    return *this;
  }
  ~XmlNode();

  explicit operator bool() const noexcept { return node_; }
  /// Whether both are the same node.
  bool operator==(const XmlNode&) const noexcept = default;

  XmlNodeType Type() const;
  /// "fdt:tag"; "#text", "#comment" or "#document" for a node without a name.
  Text Name() const;
  /// The name without its prefix.
  Text BaseName() const;
  Text NamespaceUri() const;

  /// The value of an attribute, text, comment or instruction; elements and documents have none and raise
  /// DISP_E_TYPEMISMATCH.
  Text Value() const;
  void SetValue(const Text& value) const;
  /// All text inside the node, in document order.
  Text InnerText() const;
  /// Puts one text in the place of everything inside the element.
  void SetInnerText(const Text& text) const;

  /// The document that the node belongs to, inserted or not; a document belongs to itself.
  XmlDocument OwnerDocument() const;
  /// Empty for attributes and for what stands in no tree.
  XmlNode ParentNode() const;
  XmlNode FirstChild() const;
  /// Copies of the lists, so that the tree may change while one walks them.
  std::vector<XmlNode> ChildNodes() const;
  std::vector<XmlNode> Attributes() const;

  /// Attributes by their written name. A missing one reads as the empty text; setting it adds it behind the others.
  Text GetAttribute(std::u16string_view name) const;
  void SetAttribute(std::u16string_view name, const Text& value) const;
  void RemoveAttribute(std::u16string_view name) const;

  /// The first node, or every node, that a query selects, in document order. Queries are location paths in the older
  /// pattern language: "//a/b[@c='x']/@d", ".//fdt:a[not(fdt:b)]", "a[0]|../b/*".
  /// - Only leading steps may be "." or "..". Paths of a union that begin at different nodes follow one another.
  /// - Positions count from 0, among the matching children of one parent.
  /// - A name without prefix stands for elements written without one, whatever their namespace.
  /// - A prefix stands for its selection namespace, see XmlDocument; if it has none, for itself as it is written.
  XmlNode SelectSingleNode(std::u16string_view query) const;
  std::vector<XmlNode> SelectNodes(std::u16string_view query) const;

  /// A node that stands elsewhere, in this document or another, moves here. Returns the child.
  XmlNode AppendChild(const XmlNode& child) const { return InsertBefore(child, {}); }
  /// Appends when there is no node to stand before.
  XmlNode InsertBefore(const XmlNode& child, const XmlNode& before) const;
  void RemoveChild(const XmlNode& child) const;
  void ReplaceChild(const XmlNode& newChild, const XmlNode& oldChild) const;
  /// A copy with everything inside, standing in no tree, under another name when one is given.
  XmlNode CloneNode(std::u16string_view newName = {}) const;

  /// The node as XML text. It can be loaded by itself: an inner element declares the namespaces it uses.
  Text Xml() const;

 private:
  friend XmlDocument;
  explicit XmlNode(XmlNodeData* node) noexcept;
  XmlNodeData& Get() const;

  XmlNodeData* node_ = nullptr;
};

/// What keeps a text from being loaded as a document.
struct XmlParseError : std::exception {
  XmlParseError(int code, Text reason) : code(code), reason(std::move(reason)), what_(this->reason.ToUtf8()) {}
  const char* what() const noexcept override { return what_.c_str(); }

  int code;
  Text reason;
  int line = 0;          ///< from 1
  int linePosition = 0;  ///< from 1
  int filePosition = 0;  ///< characters before the place
  Text sourceText;       ///< what stands around the place
  Text url;              ///< the file, when it was one

 private:
  std::string what_;
};

struct XmlNamespace {
  Text prefix;
  Text name;
};

/// The document node of a tree. White-space-only text is dropped on loading. Nothing is ever loaded from outside:
/// neither entities nor document types.
class XmlDocument : public XmlNode {
 public:
  XmlDocument() noexcept = default;
  static XmlDocument Create();
  /// Sees each element as soon as it is complete, inside those that are not yet. It may remove the element: so a long
  /// document is read without ever standing whole.
  using Visitor = std::function<void(const XmlNode& element)>;
  /// Both raise XmlParseError. With schemas, the document must conform to those of its namespaces.
  static XmlDocument Parse(const Text& xml, const XmlSchemaCache* schemas = nullptr, const Visitor& visit = {});
  static XmlDocument ParseFile(const Text& path, const XmlSchemaCache* schemas = nullptr, const Visitor& visit = {});

  /// The root element.
  XmlNode DocumentElement() const;
  /// An element of this document that stands in no tree yet.
  XmlNode CreateElement(std::u16string_view name, const Text& namespaceUri = {}) const;
  bool DeclaresNamespace(std::u16string_view name) const;
  /// What prefixes stand for in queries on this document.
  void SetSelectionNamespaces(std::vector<XmlNamespace> namespaces) const;

 private:
  friend XmlNode;
  explicit XmlDocument(XmlNodeData* node) noexcept : XmlNode(node) {}
  static XmlDocument Load(std::string_view bytes, bool isUtf8, const Text& url, const XmlSchemaCache* schemas,
                          const Visitor& visit);
};
