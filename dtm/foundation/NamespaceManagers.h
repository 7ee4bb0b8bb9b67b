#pragma once

#include "platform/xml/Xml.h"

/// The prefixes that the queries on a document use, whatever prefixes the document itself has. The XML loader applies
/// one to every document; one without declarations leaves the document as it is.
class CNamespaceManager {
 public:
  CNamespaceManager() = default;
  CNamespaceManager(std::initializer_list<XmlNamespace> namespaces) : namespaces_(namespaces) {}
  void AddNamespace(const Text& prefix, const Text& name) { namespaces_.push_back({prefix, name}); }
  void Apply(const XmlDocument& document) const;

 private:
  std::vector<XmlNamespace> namespaces_;
};

/// Declares the namespaces that the FDT documents share: fdt, dtmInfo, appId, func and ops.
const CNamespaceManager& GetFdtCommonNamespaceManager();
