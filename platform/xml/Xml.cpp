/*
 * Keeps trees of XML nodes alive by counting, and lets handles read, change, copy and query them.
 * The lists of a holder own the nodes attached to it; a detached node belongs to its handles and
 * has its document as holder. A node in use counts once on its holder, so one handle anywhere
 * keeps everything above it, and with that the whole tree. Inserting first checks the child, then
 * moves ownership and count together through Detach and SetHolder, and ends in BindNames, which
 * fills in the namespaces still open.
 */
#include "platform/xml/Xml.h"

#include <algorithm>

#include "platform/xml/Node.h"
#include "platform/xml/Query.h"

namespace {

// Goes depth first, which gives document order. Comments and instructions add nothing, since only
// text nodes contribute their value.
void AppendText(const XmlNodeData& node, std::u16string& out) {
  if (node.type == XmlNodeType::Text) out += node.value;
  for (const auto& child : node.children) AppendText(*child, out);
}

// Only the step from 0 to 1 goes on to the holder. The first handle on an element below the root
// counts the element, the root and the document up by one each, as long as they were unused; a
// second handle changes the element alone.
void AddReference(XmlNodeData* node) noexcept {
  for (; node && node->references++ == 0; node = node->holder) {
  }
}

// Mirrors AddReference: a count that falls to 0 also gives back the one that the node had on its
// holder.
void Release(XmlNodeData* node) noexcept {
  while (node && --node->references == 0) {
    // Read before the node may be deleted, as the walk goes on from there.
    XmlNodeData* holder = node->holder;
    // An attached node is still owned by a list of its holder and goes with it.
    if (!node->attached) delete node;
    node = holder;
  }
}

/// Puts another holder in charge of a node that has handles.
void SetHolder(XmlNodeData& node, XmlNodeData& holder, bool attached) {
  // The new holder is counted before the old one is released. The two may share ancestors or be
  // the same node, whose count could otherwise fall to 0 and delete the tree in between. The node
  // must be in use, because its one count on the holder is what moves here.
  AddReference(&holder);
  node.attached = attached;
  Release(std::exchange(node.holder, &holder));
}

[[noreturn]] void Refuse(const Text& reason) { throw ComError(E_FAIL, {{}, u"XML", reason}); }

// Accepts at most one colon, neither first nor last, and raises E_FAIL for everything else. Each
// UTF-16 unit from 0x80 up counts as a letter, which is broader than the XML standard.
void CheckName(std::u16string_view name) {
  const std::size_t colon = name.find(u':');
  bool start = true;
  bool valid = !name.empty() && colon != 0 && colon != name.size() - 1;
  for (std::size_t i = 0; valid && i < name.size(); ++i) {
    const char16_t c = name[i];
    const bool letter = (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z') || c == u'_' || c >= 0x80;
    // Only the first colon equals the position found above, so "a:b:c" fails at the second one.
    valid = letter || (!start && ((c >= u'0' && c <= u'9') || c == u'-' || c == u'.')) || i == colon;
    // The part behind the colon starts afresh: "a:b1" passes, "a:1b" does not.
    start = i == colon;
  }
  if (!valid) Refuse(u"\"" + Text(name) + u"\" is no XML name.");
}

auto FindIn(std::vector<std::unique_ptr<XmlNodeData>>& list, const XmlNodeData& node) {
  return std::find_if(list.begin(), list.end(), [&](const auto& item) { return item.get() == &node; });
}

XmlNodeData* FindAttribute(const XmlNodeData& element, std::u16string_view name) {
  for (const auto& attribute : element.attributes) {
    if (attribute->name == name) return attribute.get();
  }
  return nullptr;
}

/// What a prefix stands for inside an element.
Text FindNamespace(XmlNodeData* element, std::u16string_view prefix) {
  for (; element; element = element->Parent()) {
    for (const auto& attribute : element->attributes) {
      // Declarations on the element itself come before its own namespace, and nearer elements
      // before outer ones.
      if (attribute->IsDeclaration() && attribute->DeclaredPrefix() == prefix) return attribute->value;
    }
    // An element may have been given a namespace without any declaration for it, as CreateElement
    // does; its prefix then holds for what stands inside as well.
    if (!element->namespaceUri.empty() && element->Prefix() == prefix) return element->namespaceUri;
  }
  return {};
}

/// Gives the names that have no namespace yet the one of the place where they stand. Attributes without prefix never
/// have one.
void BindNames(XmlNodeData& element) {
  if (element.type != XmlNodeType::Element) return;
  // Names that already have a namespace keep it, so a node that moves does not change its meaning.
  // The element comes before its children because their search passes through it.
  if (element.namespaceUri.empty()) element.namespaceUri = FindNamespace(&element, element.Prefix());
  for (const auto& attribute : element.attributes) {
    if (!attribute->namespaceUri.empty() || attribute->IsDeclaration()) continue;
    const std::u16string_view prefix = attribute->Prefix();
    if (!prefix.empty()) attribute->namespaceUri = FindNamespace(&element, prefix);
  }
  for (const auto& child : element.children) BindNames(*child);
}

/// Takes a node out of its tree; it lives on while it has handles.
void Detach(XmlNodeData& node) {
  if (!node.attached) return;
  auto& list = node.type == XmlNodeType::Attribute ? node.holder->attributes : node.holder->children;
  const auto place = FindIn(list, node);
  // The list gives up ownership first; erasing the entry as it is would delete the node while
  // handles still point to it.
  place->release();
  list.erase(place);
  // Now only handles keep the node, so the caller must hold one. The document becomes its holder,
  // which lets OwnerDocument go on working.
  SetHolder(node, node.Document(), false);
}

/// Refuses a child that the parent cannot take in, given that it gives up another one.
void CheckChild(XmlNodeData& parent, const XmlNodeData& child, const XmlNodeData* replaced) {
  const bool inDocument = parent.type == XmlNodeType::Document;
  if ((parent.type != XmlNodeType::Element && !inDocument) || child.type == XmlNodeType::Attribute ||
      child.type == XmlNodeType::Document || (inDocument && child.type == XmlNodeType::Text)) {
    Refuse(u"This node cannot stand here.");
  }
  // Starts at the parent itself, so a node can be put neither into itself nor into anything below
  // it.
  for (XmlNodeData* node = &parent; node; node = node->Parent()) {
    if (node == &child) Refuse(u"A node cannot stand inside itself.");
  }
  if (!inDocument || child.type != XmlNodeType::Element) return;
  for (const auto& other : parent.children) {
    // The child itself does not count, so the root may move within its document; nor does the node
    // about to be replaced, which is still in the list at this point.
    if (other->type == XmlNodeType::Element && other.get() != &child && other.get() != replaced) {
      Refuse(u"A document has one root element.");
    }
  }
}

void Insert(XmlNodeData& parent, XmlNodeData& child, const XmlNodeData* before) {
  // The node already stands there, and detaching it would take away the place to look for.
  if (&child == before) return;
  Detach(child);
  // The place is looked up only after Detach, which may have shifted the same list. With A, B, C,
  // moving A before C first leaves B, C, and C is found at 1 instead of 2. The new entry takes
  // over ownership of the pointer.
  parent.children.emplace(before ? FindIn(parent.children, *before) : parent.children.end(), &child);
  SetHolder(child, parent, true);
  BindNames(child);
}

// Copies the node with all its attributes and children. Namespaces already bound are copied too,
// so the copy keeps them without the ancestors that declared them.
std::unique_ptr<XmlNodeData> Copy(const XmlNodeData& node) {
  std::unique_ptr<XmlNodeData> copy;
  if (node.type == XmlNodeType::Document) {
    auto document = std::make_unique<XmlDocumentData>();
    document->selectionNamespaces = static_cast<const XmlDocumentData&>(node).selectionNamespaces;
    copy = std::move(document);
  } else {
    copy = std::make_unique<XmlNodeData>(node.type, node.name, node.value);
  }
  copy->namespaceUri = node.namespaceUri;
  copy->attributes.reserve(node.attributes.size());
  copy->children.reserve(node.children.size());
  for (const auto& attribute : node.attributes) copy->Add(copy->attributes, Copy(*attribute));
  for (const auto& child : node.children) copy->Add(copy->children, Copy(*child));
  return copy;
}

// Looks for the namespace itself, not for a prefix, at any depth of the tree.
bool Declares(const XmlNodeData& node, std::u16string_view name) {
  return std::any_of(node.attributes.begin(), node.attributes.end(),
                     [&](const auto& attribute) { return attribute->IsDeclaration() && attribute->value == name; }) ||
         std::any_of(node.children.begin(), node.children.end(),
                     [&](const auto& child) { return Declares(*child, name); });
}

}  // namespace

Text XmlNodeData::InnerText() const {
  if (type != XmlNodeType::Element && type != XmlNodeType::Document) return value;
  // The usual case of an element with a single text needs no string to be put together.
  if (children.size() == 1 && children.front()->type == XmlNodeType::Text) return children.front()->value;
  std::u16string text;
  AppendText(*this, text);
  return text;
}

// Both counting functions accept null, so empty handles need no special case.
XmlNode::XmlNode(XmlNodeData* node) noexcept : node_(node) { AddReference(node_); }
XmlNode::~XmlNode() { Release(node_); }

XmlNodeData& XmlNode::Get() const {
  if (!node_) throw ComError(E_POINTER);
  return *node_;
}

XmlNodeType XmlNode::Type() const { return Get().type; }

Text XmlNode::Name() const {
  switch (Get().type) {
    case XmlNodeType::Text:
      return u"#text";
    case XmlNodeType::Comment:
      return u"#comment";
    case XmlNodeType::Document:
      return u"#document";
    default:
      return Get().name;
  }
}

Text XmlNode::BaseName() const { return Get().Prefix().empty() ? Get().name : Text(Get().BaseName()); }
Text XmlNode::NamespaceUri() const { return Get().namespaceUri; }

Text XmlNode::Value() const {
  if (Type() == XmlNodeType::Element || Type() == XmlNodeType::Document) throw ComError(DISP_E_TYPEMISMATCH);
  return Get().value;
}

void XmlNode::SetValue(const Text& value) const {
  if (Type() == XmlNodeType::Element || Type() == XmlNodeType::Document) throw ComError(DISP_E_TYPEMISMATCH);
  Get().value = value;
}

Text XmlNode::InnerText() const { return Get().InnerText(); }

void XmlNode::SetInnerText(const Text& text) const {
  XmlNodeData& node = Get();
  if (node.type != XmlNodeType::Element) Refuse(u"Only an element holds text.");
  // The handles in the list keep each child alive while it is detached. Children that nobody else
  // holds are deleted along with the list.
  for (const XmlNode& child : ChildNodes()) Detach(*child.node_);
  if (!text.empty()) node.Add(node.children, std::make_unique<XmlNodeData>(XmlNodeType::Text, Text(), text));
}

XmlDocument XmlNode::OwnerDocument() const { return XmlDocument(&Get().Document()); }
XmlNode XmlNode::ParentNode() const { return XmlNode(Type() == XmlNodeType::Attribute ? nullptr : Get().Parent()); }
XmlNode XmlNode::FirstChild() const { return XmlNode(Get().children.empty() ? nullptr : Get().children.front().get()); }

std::vector<XmlNode> XmlNode::ChildNodes() const {
  std::vector<XmlNode> nodes;
  nodes.reserve(Get().children.size());
  for (const auto& child : Get().children) nodes.push_back(XmlNode(child.get()));
  return nodes;
}

std::vector<XmlNode> XmlNode::Attributes() const {
  std::vector<XmlNode> nodes;
  nodes.reserve(Get().attributes.size());
  for (const auto& attribute : Get().attributes) nodes.push_back(XmlNode(attribute.get()));
  return nodes;
}

Text XmlNode::GetAttribute(std::u16string_view name) const {
  const XmlNodeData* attribute = FindAttribute(Get(), name);
  return attribute ? attribute->value : Text();
}

void XmlNode::SetAttribute(std::u16string_view name, const Text& value) const {
  XmlNodeData& element = Get();
  XmlNodeData* attribute = FindAttribute(element, name);
  if (attribute) {
    // An attribute that exists keeps its name and namespace, so there is nothing to check or bind.
    attribute->value = value;
    return;
  }
  if (element.type != XmlNodeType::Element) Refuse(u"Only an element has attributes.");
  CheckName(name);
  attribute =
      &element.Add(element.attributes, std::make_unique<XmlNodeData>(XmlNodeType::Attribute, Text(name), value));
  // A new declaration can settle names that had no namespace so far, in this element and
  // everything inside it. Any other attribute needs a namespace only for itself, and only when it
  // has a prefix.
  if (attribute->IsDeclaration()) {
    BindNames(element);
  } else if (!attribute->Prefix().empty()) {
    attribute->namespaceUri = FindNamespace(&element, attribute->Prefix());
  }
}

void XmlNode::RemoveAttribute(std::u16string_view name) const {
  // The handle is what owns the attribute once Detach has taken it from the list. A missing
  // attribute gives an empty handle, and nothing happens.
  const XmlNode attribute(FindAttribute(Get(), name));
  if (attribute) Detach(*attribute.node_);
}

XmlNode XmlNode::SelectSingleNode(std::u16string_view query) const {
  const std::vector<XmlNodeData*> found = SelectNodeData(Get(), query, 1);
  return XmlNode(found.empty() ? nullptr : found.front());
}

std::vector<XmlNode> XmlNode::SelectNodes(std::u16string_view query) const {
  std::vector<XmlNode> nodes;
  for (XmlNodeData* node : SelectNodeData(Get(), query, SIZE_MAX)) nodes.push_back(XmlNode(node));
  return nodes;
}

XmlNode XmlNode::InsertBefore(const XmlNode& child, const XmlNode& before) const {
  XmlNodeData& parent = Get();
  // All checks come before the first change, so a refused call leaves the tree as it was.
  CheckChild(parent, child.Get(), nullptr);
  if (before && before.ParentNode() != *this) Refuse(u"The node to stand before is no child of this one.");
  Insert(parent, *child.node_, before.node_);
  return child;
}

void XmlNode::RemoveChild(const XmlNode& child) const {
  // A node that stands in no tree, and an attribute, have an empty parent and are refused here
  // too.
  if (child.ParentNode() != *this) Refuse(u"The node to remove is no child of this one.");
  Detach(*child.node_);
}

void XmlNode::ReplaceChild(const XmlNode& newChild, const XmlNode& oldChild) const {
  if (oldChild.ParentNode() != *this) Refuse(u"The node to replace is no child of this one.");
  if (newChild == oldChild) return;
  CheckChild(Get(), newChild.Get(), oldChild.node_);
  // The old child marks the place, so it leaves only after the new one stands before it. The new
  // child may come from inside the old one, which then goes without it.
  Insert(Get(), *newChild.node_, oldChild.node_);
  Detach(*oldChild.node_);
}

XmlNode XmlNode::CloneNode(std::u16string_view newName) const {
  std::unique_ptr<XmlNodeData> copy = Copy(Get());
  if (!newName.empty()) {
    // The copy still belongs to the unique_ptr, so a refused name frees it.
    CheckName(newName);
    copy->name = newName;
  }
  // The holder is set directly, since nothing counts on the copy yet; the handle made next counts
  // it and the document together. A copied document has no holder.
  if (copy->type != XmlNodeType::Document) copy->holder = &Get().Document();
  return XmlNode(copy.release());
}

XmlDocument XmlDocument::Create() { return XmlDocument(new XmlDocumentData); }

XmlNode XmlDocument::DocumentElement() const {
  // Comments and instructions may stand before the root element.
  for (const auto& child : Get().children) {
    if (child->type == XmlNodeType::Element) return XmlNode(child.get());
  }
  return {};
}

XmlNode XmlDocument::CreateElement(std::u16string_view name, const Text& namespaceUri) const {
  CheckName(name);
  auto element = std::make_unique<XmlNodeData>(XmlNodeType::Element, Text(name));
  // Without a namespace the element stays unbound until it is inserted, where BindNames looks one
  // up for its prefix.
  element->namespaceUri = namespaceUri;
  element->holder = &Get();
  return XmlNode(element.release());
}

bool XmlDocument::DeclaresNamespace(std::u16string_view name) const { return Declares(Get(), name); }

void XmlDocument::SetSelectionNamespaces(std::vector<XmlNamespace> namespaces) const {
  // The cast holds because a handle of this class refers to a document node. The new list replaces
  // the earlier one.
  static_cast<XmlDocumentData&>(Get()).selectionNamespaces = std::move(namespaces);
}
