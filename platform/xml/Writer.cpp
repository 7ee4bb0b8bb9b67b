#include "platform/xml/Node.h"
#include "platform/xml/TextWriter.h"

namespace {

/// Writes a node as text. A declaration that repeats what already holds is left out, one that is missing is added: at
/// the outermost element when its prefix is free there, so that its children need not repeat it.
class Writer {
 public:
  Text Write(const XmlNodeData& node) {
    WriteNode(node);
    return out_.insert(rootEnd_, rootDeclarations_);
  }

 private:
  struct Binding {
    std::u16string_view prefix;
    std::u16string_view name;
  };

  void WriteNode(const XmlNodeData& node) {
    switch (node.type) {
      case XmlNodeType::Element:
        return WriteElement(node);
      case XmlNodeType::Attribute:
        return XmlTextWriter::WriteAttribute(out_, node.name, node.value);
      case XmlNodeType::Text:
        return XmlTextWriter::WriteEscaped(out_, node.value, false);
      case XmlNodeType::Comment:
        out_.append(u"<!--").append(node.value).append(u"-->");
        return;
      case XmlNodeType::ProcessingInstruction:
        out_.append(u"<?").append(node.name).append(u" ").append(node.value).append(u"?>");
        return;
      case XmlNodeType::Document:
        for (const auto& child : node.children) WriteNode(*child);
    }
  }

  void WriteElement(const XmlNodeData& element) {
    const std::size_t outer = bindings_.size();
    out_.append(u"<").append(element.name);
    for (const auto& attribute : element.attributes) {
      if (!attribute->IsDeclaration()) continue;
      const Binding* known = Find(attribute->DeclaredPrefix());
      if ((known ? known->name : u"") != attribute->value.view()) {
        bindings_.push_back({attribute->DeclaredPrefix(), attribute->value});
      }
    }
    Require(element, outer);
    for (const auto& attribute : element.attributes) Require(*attribute, outer);
    const bool isRoot = rootEnd_ == 0;
    if (isRoot) rootEnd_ = out_.size();
    for (const auto& attribute : element.attributes) {
      const bool declares = attribute->IsDeclaration();
      if (declares && !IsBoundSince(outer, attribute->DeclaredPrefix())) continue;
      XmlTextWriter::WriteAttribute(out_, attribute->name, attribute->value);
      if (declares && isRoot) rootEnd_ = out_.size();
    }
    if (element.children.empty()) {
      out_ += u"/>";
    } else {
      out_ += u'>';
      for (const auto& child : element.children) WriteNode(*child);
      out_.append(u"</").append(element.name).append(u">");
    }
    bindings_.resize(outer);
  }

  /// Sees to it that the prefix of an element or attribute means its namespace.
  void Require(const XmlNodeData& node, std::size_t outer) {
    if (node.namespaceUri.empty()) return;
    const Binding binding{node.Prefix(), node.namespaceUri};
    const Binding* known = Find(binding.prefix);
    if ((known && known->name == binding.name) || IsBoundSince(outer, binding.prefix)) return;
    const bool atRoot = rootEnd_ != 0 && !known && !binding.prefix.empty();
    (atRoot ? rootBindings_ : bindings_).push_back(binding);
    XmlTextWriter::WriteAttribute(atRoot ? rootDeclarations_ : out_,
                                  binding.prefix.empty() ? u"xmlns" : u"xmlns:" + Text(binding.prefix), binding.name);
  }

  const Binding* Find(std::u16string_view prefix) const {
    for (auto binding = bindings_.rbegin(); binding != bindings_.rend(); ++binding) {
      if (binding->prefix == prefix) return &*binding;
    }
    for (const Binding& binding : rootBindings_) {
      if (binding.prefix == prefix) return &binding;
    }
    return nullptr;
  }

  bool IsBoundSince(std::size_t outer, std::u16string_view prefix) const {
    for (std::size_t i = outer; i < bindings_.size(); ++i) {
      if (bindings_[i].prefix == prefix) return true;
    }
    return false;
  }

  std::u16string out_;
  std::vector<Binding> bindings_;      ///< what the open elements declare
  std::size_t rootEnd_ = 0;            ///< behind the declarations of the outermost element, once they are written
  std::vector<Binding> rootBindings_;  ///< what is added there
  std::u16string rootDeclarations_;
};

}  // namespace

Text XmlNode::Xml() const { return Writer().Write(Get()); }
