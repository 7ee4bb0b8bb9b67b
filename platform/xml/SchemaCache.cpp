/*
 * Turns XDR schema files into tables of element and attribute types, one set for a namespace, and
 * holds parsed elements against them. Loading reads the declarations directly under the root into
 * plain structs. An element is then checked in two steps: its attributes first, which also proves
 * that its type is declared, then its children and text, which relies on that proof. The content
 * check walks a tree of particles along the list of children and blames the child at which the
 * furthest attempt stopped. Attribute types of other schemas are looked up during the check, not
 * while loading.
 */
#include "platform/xml/SchemaCache.h"

#include <libxml/xmlerror.h>

#include <algorithm>
#include <optional>
#include <span>

#include "platform/xml/Node.h"
#include "platform/xml/SimpleType.h"

namespace {

struct QualifiedName {
  Text namespaceUri;
  Text name;
};

/// An attribute of an element. What is not said here says the attribute type of that name, perhaps of another schema.
struct AttributeUse {
  QualifiedName name;
  bool required = false;
  // Set when the element type itself declares the attribute type; empty sends CheckAttributes to
  // the schema of the name's namespace.
  std::optional<XmlSimpleType> type;
};

/// A part of a content model: an element or a group.
struct Particle {
  enum class Kind { Element, Sequence, Choice, AnyOrder };
  Kind kind = Kind::Element;
  QualifiedName element;
  std::vector<Particle> items;
  // ReadCount yields 0, 1 or UINT32_MAX, the last meaning no limit. ContentMatcher::Take relies on
  // a minimum of at most 1.
  std::uint32_t min = 1;
  std::uint32_t max = 1;
};

struct ElementType {
  bool open = true;  ///< may hold more than is said here
  // Both flags together mean mixed content, neither means an empty element.
  bool holdsText = true;
  bool holdsElements = true;
  XmlSimpleType text;
  Particle content;
  std::vector<AttributeUse> attributes;
};

struct AttributeType {
  bool required = false;
  XmlSimpleType type;
};

}  // namespace

struct XmlSchemaCache::Schema {
  std::map<Text, ElementType, std::less<>> elements;
  std::map<Text, AttributeType, std::less<>> attributes;
};

namespace {

/// Reads the declarations of a schema file. The words of the schema language are known by their names without prefix,
/// whatever namespace the file gives them.
class SchemaReader {
 public:
  SchemaReader(Text namespaceUri, XmlNode root) : namespaceUri_(std::move(namespaceUri)), root_(std::move(root)) {}

  static AttributeType ReadAttributeType(const XmlNode& node) { return {IsRequired(node), XmlSimpleType(node)}; }

  ElementType ReadElementType(const XmlNode& node) const {
    ElementType type;
    type.open = node.GetAttribute(u"model") != u"closed";
    type.text = XmlSimpleType(node);
    Text content = node.GetAttribute(u"content");
    // Without a written content, a data type on the declaration implies text alone, and no data
    // type implies mixed content.
    if (content.empty()) content = type.text.IsAnyText() ? u"mixed" : u"textOnly";
    type.holdsText = content == u"mixed" || content == u"textOnly";
    type.holdsElements = content == u"mixed" || content == u"eltOnly";
    // Mixed content without a written order lets its elements come in any order and number; other
    // content takes them in sequence.
    type.content = ReadGroup(node, content == u"mixed" ? u"many" : u"seq");
    // The outermost group stands for the whole content, so it is matched once, whatever counts
    // ReadGroup took from this node.
    type.content.min = type.content.max = 1;

    std::map<Text, AttributeType> local;
    // Local attribute types are gathered before the uses are read, so a use may stand ahead of the
    // declaration it names.
    for (const XmlNode& child : node.ChildNodes()) {
      if (child.BaseName() == u"AttributeType") local[child.GetAttribute(u"name")] = ReadAttributeType(child);
      if (child.BaseName() == u"datatype") type.text = XmlSimpleType(child);
    }
    for (const XmlNode& child : node.ChildNodes()) {
      if (child.BaseName() != u"attribute") continue;
      // Here "type" names an attribute type, not a data type, so no XmlSimpleType is read from the
      // use itself.
      AttributeUse use{Resolve(child.GetAttribute(u"type")), IsRequired(child), {}};
      if (const auto declared = local.find(child.GetAttribute(u"type")); declared != local.end()) {
        // Either place can make the attribute required: a use that says nothing still is when its
        // local declaration says "yes".
        use.required |= declared->second.required;
        use.type = declared->second.type;
      }
      type.attributes.push_back(std::move(use));
    }
    return type;
  }

 private:
  static bool IsRequired(const XmlNode& node) { return node.GetAttribute(u"required") == u"yes"; }

  static std::uint32_t ReadCount(const XmlNode& node, std::u16string_view name) {
    const Text count = node.GetAttribute(name);
    // "*" gives UINT32_MAX and "0" gives 0; whatever else is written, or nothing, counts as 1.
    return count == u"*" ? UINT32_MAX : count == u"0" ? 0 : 1;
  }

  // Reads elements and nested groups in file order, which is the order a sequence demands. Nested
  // groups are read by recursion and default to a sequence; other child nodes are passed over.
  Particle ReadGroup(const XmlNode& node, const Text& defaultOrder) const {
    const Text written = node.GetAttribute(u"order");
    const Text& order = written.empty() ? defaultOrder : written;
    Particle group;
    group.kind = order == u"one"    ? Particle::Kind::Choice
                 : order == u"many" ? Particle::Kind::AnyOrder
                                    : Particle::Kind::Sequence;
    group.min = ReadCount(node, u"minOccurs");
    group.max = ReadCount(node, u"maxOccurs");
    for (const XmlNode& child : node.ChildNodes()) {
      if (child.BaseName() == u"group") group.items.push_back(ReadGroup(child, u"seq"));
      if (child.BaseName() != u"element") continue;
      Particle element;
      element.element = Resolve(child.GetAttribute(u"type"));
      element.min = ReadCount(child, u"minOccurs");
      element.max = ReadCount(child, u"maxOccurs");
      group.items.push_back(std::move(element));
    }
    return group;
  }

  /// A name without prefix lies in the namespace that the schema describes.
  QualifiedName Resolve(const Text& name) const {
    const std::size_t colon = name.find(u":");
    if (colon == Text::npos) return {namespaceUri_, name};
    // The prefix is looked up among the declarations on the root: with xmlns:a="urn:x" there,
    // "a:b" becomes the name b in urn:x.
    return {root_.GetAttribute(u"xmlns:" + name.substr(0, colon)), name.substr(colon + 1)};
  }

  Text namespaceUri_;
  XmlNode root_;
};

using Children = std::span<const XmlNodeData* const>;

// Compares namespace and name without prefix, so a document may choose other prefixes than the
// schema.
bool IsNamed(const XmlNodeData& node, const QualifiedName& name) {
  return node.BaseName() == name.name && node.namespaceUri == name.namespaceUri;
}

/// Holds the children of an element against its content model. The models allow no two ways to read the same children,
/// so the first one that fits is taken.
class ContentMatcher {
 public:
  /// The child that does not fit, or null at the end of the children when some are missing; nothing when all is well.
  std::optional<const XmlNodeData*> FindFault(const Particle& model, Children children) {
    // Starts at the full count, so that when nothing is taken the first child is the one at fault.
    left_ = children.size();
    Children rest = children;
    if (Take(model, rest) && rest.empty()) return {};
    // The children before this index were taken by the furthest attempt. For a, c against the
    // sequence a, b, c, one child is left after a, so index 2 - 1 names c.
    return left_ == 0 ? nullptr : children[children.size() - left_];
  }

 private:
  /// Takes from the children as many as the particle wants; false when there are too few.
  bool Take(const Particle& particle, Children& children) {
    for (std::uint32_t count = 0; count < particle.max; ++count) {
      // Each attempt works on a copy, so a group that fails halfway takes nothing from the
      // caller's children.
      Children rest = children;
      // With a minimum of at most 1, false can come only from the first attempt, when nothing has
      // been taken yet. The choice and any-order cases build on that.
      if (!TakeOnce(particle, rest)) return count >= particle.min;
      // A fit that takes nothing would repeat without end under an unlimited maximum; it also
      // satisfies any minimum, so the loop can stop.
      if (rest.size() == children.size()) break;
      children = rest;
    }
    return true;
  }

  bool TakeOnce(const Particle& particle, Children& children) {
    switch (particle.kind) {
      case Particle::Kind::Element:
        if (children.empty() || !IsNamed(*children.front(), particle.element)) return false;
        children = children.subspan(1);
        // Keeps the best result over all attempts, including those that are given up later,
        // because FindFault reports from it.
        left_ = std::min(left_, children.size());
        return true;
      case Particle::Kind::Sequence:
        // The items share one list, so each goes on where the one before it stopped, and the first
        // failure ends the sequence.
        return std::all_of(particle.items.begin(), particle.items.end(),
                           [&](const Particle& item) { return Take(item, children); });
      case Particle::Kind::Choice: {
        bool fits = false;
        for (const Particle& item : particle.items) {
          Children rest = children;
          if (!Take(item, rest)) continue;
          fits = true;
          // An optional item fits without taking anything. It is remembered, but later items still
          // get their turn: in a choice of optional a or b, the child b must reach the second
          // item.
          if (rest.size() == children.size()) continue;
          children = rest;
          break;
        }
        return fits;
      }
      case Particle::Kind::AnyOrder:
        // Each pass starts again at the first item and ends once one has taken a child. The list
        // shrinks with every successful pass, so the loop ends; finding nothing to take is no
        // failure.
        while (std::any_of(particle.items.begin(), particle.items.end(), [&](const Particle& item) {
          const std::size_t before = children.size();
          return Take(item, children) && children.size() < before;
        })) {
        }
        return true;
    }
    return false;
  }

  std::size_t left_ = 0;  ///< the fewest children that any attempt left over
};

// Looks for the child's name anywhere in the model, whatever the order and counts, to tell
// declared children from the extra ones an open type allows.
bool Names(const Particle& particle, const XmlNodeData& child) {
  return particle.kind == Particle::Kind::Element
             ? IsNamed(child, particle.element)
             : std::any_of(particle.items.begin(), particle.items.end(),
                           [&](const Particle& item) { return Names(item, child); });
}

[[noreturn]] void Fail(int code, const Text& reason) { throw XmlParseError(code, reason); }
Text Quoted(const Text& name) { return u"\"" + name + u"\""; }

}  // namespace

void XmlSchemaCache::AddFile(const Text& namespaceUri, const Text& path) {
  const XmlNode root = XmlDocument::ParseFile(path).DocumentElement();
  if (root.BaseName() != u"Schema") {
    XmlParseError error(XML_DTD_NO_DTD, u"The file is no schema.");
    // The path is known here and not to Fail, so this error is built by hand.
    error.url = path;
    throw error;
  }
  const SchemaReader reader(namespaceUri, root);
  // The schema is filled before it enters the map, so a failure while reading leaves an earlier
  // one for the namespace in place. Replacing the pointer, not the contents, leaves copies of the
  // cache with the schema they had.
  auto schema = std::make_shared<Schema>();
  for (const XmlNode& node : root.ChildNodes()) {
    const Text kind = node.BaseName();
    const Text name = kind.ends_with(u"Type") ? node.GetAttribute(u"name") : Text();
    // When a name is declared twice, the later declaration replaces the earlier one.
    if (kind == u"ElementType") schema->elements[name] = reader.ReadElementType(node);
    if (kind == u"AttributeType") schema->attributes[name] = reader.ReadAttributeType(node);
  }
  schemas_[namespaceUri] = std::move(schema);
}

// Null means that the namespace has no schema and its elements go unchecked. The pointer is
// borrowed from the map, so it must not be kept across an AddFile for the same namespace.
const XmlSchemaCache::Schema* XmlSchemaCache::Find(const Text& namespaceUri) const {
  const auto schema = schemas_.find(namespaceUri);
  return schema == schemas_.end() ? nullptr : schema->second.get();
}

void XmlSchemaCache::CheckAttributes(const XmlNodeData& element) const {
  const Schema* schema = Find(element.namespaceUri);
  if (!schema) return;
  const auto found = schema->elements.find(element.BaseName());
  // Once a namespace has a schema, each of its elements must be declared there, even when the
  // parent's type is open.
  if (found == schema->elements.end()) {
    Fail(XML_DTD_UNKNOWN_ELEM,
         u"The schema " + Quoted(element.namespaceUri) + u" has no element " + Quoted(element.name) + u".");
  }
  const ElementType& type = found->second;
  // An attribute without prefix belongs to its element, so it lies in the element's namespace.
  const auto isNamed = [&](const XmlNodeData& attribute, const QualifiedName& name) {
    const Text& uri = attribute.Prefix().empty() ? element.namespaceUri : attribute.namespaceUri;
    return attribute.BaseName() == name.name && uri == name.namespaceUri;
  };

  for (const AttributeUse& use : type.attributes) {
    const AttributeType* shared = nullptr;
    // Looking this up now, not in AddFile, lets schemas that refer to each other be added in any
    // order. A use with a type of its own skips the lookup.
    if (const Schema* home = use.type ? nullptr : Find(use.name.namespaceUri)) {
      const auto declared = home->attributes.find(use.name.name);
      if (declared != home->attributes.end()) shared = &declared->second;
    }
    const auto attribute = std::find_if(element.attributes.begin(), element.attributes.end(),
                                        [&](const auto& one) { return isNamed(*one, use.name); });
    if (attribute == element.attributes.end()) {
      if (!use.required && !(shared && shared->required)) continue;
      Fail(XML_DTD_MISSING_ATTRIBUTE,
           u"The element " + Quoted(element.name) + u" lacks the attribute " + Quoted(use.name.name) + u".");
    }
    // The local type wins over the shared one; with neither, any value passes.
    const XmlSimpleType* values = use.type ? &*use.type : shared ? &shared->type : nullptr;
    if (values && !values->Accepts((*attribute)->value)) {
      Fail(XML_DTD_ATTRIBUTE_VALUE, u"The attribute " + Quoted((*attribute)->name) + u" of the element " +
                                        Quoted(element.name) + u" cannot have the value " +
                                        Quoted((*attribute)->value) + u".");
    }
  }
  if (type.open) return;
  for (const auto& attribute : element.attributes) {
    // Namespace declarations and attributes with the prefix xml are allowed even in a closed type,
    // without being declared.
    if (!attribute->IsDeclaration() && attribute->Prefix() != u"xml" &&
        std::none_of(type.attributes.begin(), type.attributes.end(),
                     [&](const AttributeUse& use) { return isNamed(*attribute, use.name); })) {
      Fail(XML_DTD_UNKNOWN_ATTRIBUTE,
           u"The element " + Quoted(element.name) + u" has no attribute " + Quoted(attribute->name) + u".");
    }
  }
}

// CheckAttributes must have passed for this element, with the same schema, before this is called:
// the type is taken from the table without a test.
void XmlSchemaCache::CheckContent(const XmlNodeData& element) const {
  const Schema* schema = Find(element.namespaceUri);
  if (!schema) return;
  const ElementType& type = schema->elements.find(element.BaseName())->second;  // as found for its attributes
  std::vector<const XmlNodeData*> children;
  for (const auto& child : element.children) {
    if (child->type == XmlNodeType::Text && !type.holdsText) {
      Fail(XML_DTD_NOT_PCDATA, u"The element " + Quoted(element.name) + u" cannot hold text.");
    }
    if (child->type != XmlNodeType::Element) continue;
    // In an open type, children that the model does not name are left out: a, x, b is matched as
    // a, b. A closed type, or one without elements, passes every child on, so that a stray one is
    // found at fault.
    if (!type.holdsElements || !type.open || Names(type.content, *child)) children.push_back(child.get());
  }
  // The optional tells whether there is a fault; the pointer inside it may still be null, which
  // selects the second message.
  if (const auto fault = ContentMatcher().FindFault(type.content, children)) {
    Fail(XML_DTD_CONTENT_MODEL, *fault ? u"The element " + Quoted((*fault)->name) +
                                             u" cannot stand here in the element " + Quoted(element.name) + u"."
                                       : u"The element " + Quoted(element.name) + u" lacks an element at its end.");
  }
  // Runs at the end of the element, when its text is complete.
  if (!type.text.IsAnyText() && !type.text.Accepts(element.InnerText())) {
    Fail(XML_DTD_CONTENT_ERROR,
         u"The element " + Quoted(element.name) + u" cannot have the value " + Quoted(element.InnerText()) + u".");
  }
}
