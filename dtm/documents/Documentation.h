#pragma once

#include "dtm/documents/FdtElements.h"

/// Writes an FDT documentation document: nested lists of variables as the user reads them. What is added goes into the
/// list, and to the variable, that was opened last.
class CDocumentation {
 public:
  /// Opens the outermost list.
  CDocumentation(const Text& title, const VersionInformation& dtm, const Text& listName);

  /// Opens a list inside the current one, in front of its variables.
  void PushVariableList(const Text& name);
  /// Goes back to the list around the current one; the outermost one stays open.
  void PopVariableList();
  /// Renames the current list.
  void SetListName(const Text& name) { list_.SetAttribute(u"fdt:name", name); }

  /// The status is a code of StatusFlagToString; 0 writes none.
  void AddDocumentVariable(const Text& name, const Text& display, std::int32_t status = 0);
  /// Both describe the current variable, without one they raise code 528. They leave out what is empty.
  void AddUnit(const Text& unit);
  void AddRange(const Text& lower, const Text& upper);

  Text GetXML() const { return list_.OwnerDocument().Xml(); }

 private:
  const XmlNode& GetVariable() const;

  XmlNode list_;
  XmlNode variable_;  // empty behind the opening or closing of a list
};
