#include "dtm/foundation/NamespaceManagers.h"

void CNamespaceManager::Apply(const XmlDocument& document) const {
  if (document && !namespaces_.empty()) document.SetSelectionNamespaces(namespaces_);
}

const CNamespaceManager& GetFdtCommonNamespaceManager() {
  static const CNamespaceManager manager = [] {
    CNamespaceManager fdt;
    fdt.AddNamespace(u"fdt", u"x-schema:FDTDataTypesSchema.xml");
    fdt.AddNamespace(u"dtmInfo", u"x-schema:DTMInformationSchema.xml");
    fdt.AddNamespace(u"appId", u"x-schema:FDTApplicationIdSchema.xml");
    fdt.AddNamespace(u"func", u"x-schema:DTMFunctionsSchema.xml");
    fdt.AddNamespace(u"ops", u"x-schema:FDTOperationPhaseSchema.xml");
    return fdt;
  }();
  return manager;
}
