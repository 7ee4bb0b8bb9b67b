#pragma once

#include <memory>

#include "platform/xml/Xml.h"

/// A node as its tree holds it. What stands in a tree is owned by its parent, what does not by its handles.
/// "references" counts the handles on the node and every node it holds whose own count is not 0. So a tree lives as
/// long as there is a handle anywhere in it, and loading one counts nothing.
struct XmlNodeData {
  XmlNodeData(XmlNodeType type, Text name, Text value = {})
      : type(type), name(std::move(name)), value(std::move(value)) {}
  virtual ~XmlNodeData() = default;

  std::u16string_view Prefix() const {
    const std::u16string_view written = name;
    const std::size_t colon = written.find(u':');
    return colon == written.npos ? std::u16string_view() : written.substr(0, colon);
  }
  std::u16string_view BaseName() const { return name.view().substr(name.find(u":") + 1); }
  bool IsDeclaration() const { return name.starts_with(u"xmlns") && (name.size() == 5 || name[5] == u':'); }
  /// The prefix that a declaration declares.
  std::u16string_view DeclaredPrefix() const { return name.size() > 6 ? name.view().substr(6) : std::u16string_view(); }

  XmlNodeData* Parent() { return attached ? holder : nullptr; }
  XmlNodeData& Document() { return holder ? holder->Document() : *this; }
  XmlNodeData& Add(std::vector<std::unique_ptr<XmlNodeData>>& list, std::unique_ptr<XmlNodeData> node) {
    node->holder = this;
    node->attached = true;
    return *list.emplace_back(std::move(node));
  }
  Text InnerText() const;

  XmlNodeType type;
  bool attached = false;  ///< whether it stands in the lists of its holder
  std::uint32_t references = 0;
  XmlNodeData* holder = nullptr;  ///< the parent; the document for what stands in no tree; null for a document
  Text name;
  Text namespaceUri;
  Text value;
  std::vector<std::unique_ptr<XmlNodeData>> attributes;
  std::vector<std::unique_ptr<XmlNodeData>> children;
};

struct XmlDocumentData : XmlNodeData {
  XmlDocumentData() : XmlNodeData(XmlNodeType::Document, {}) {}
  std::vector<XmlNamespace> selectionNamespaces;
};
