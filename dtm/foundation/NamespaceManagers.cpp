#include "dtm/foundation/NamespaceManagers.h"

void CNamespaceManager::Apply(const XmlDocument& document) const {
  if (document && !namespaces_.empty()) document.SetSelectionNamespaces(namespaces_);
}

const CNamespaceManager& GetFdtCommonNamespaceManager() {
  static const CNamespaceManager manager = {
      {u"fdt", u"x-schema:FDTDataTypesSchema.xml"},       {u"dtmInfo", u"x-schema:DTMInformationSchema.xml"},
      {u"appId", u"x-schema:FDTApplicationIdSchema.xml"}, {u"func", u"x-schema:DTMFunctionsSchema.xml"},
      {u"ops", u"x-schema:FDTOperationPhaseSchema.xml"},
  };
  return manager;
}
