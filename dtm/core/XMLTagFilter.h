#pragma once

#include "dtm/foundation/IDTMStatus.h"

/// Makes documents fit for a frame of FDT 1.2: takes out or rewrites what only FDT 1.2.1 knows, and logs each edit. For
/// a frame of FDT 1.2.1, and when a document cannot be read, the text stays as it is.
class CXMLTagFilter {
 public:
  explicit CXMLTagFilter(const IDTMStatus& status) : status_(status) {}

  Text FilterParameterDocument(const Text& document) const;
  Text FilterInformationDocument(const Text& document) const;
  Text FilterFunctionsDocument(const Text& document) const;

 private:
  const IDTMStatus& status_;
};
