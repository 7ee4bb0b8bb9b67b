/*
 * Builds a documentation document as an XML tree in memory, with two members that mark where the
 * next addition goes: the open list and the variable added last. Opening or closing a list empties
 * the variable mark, so a unit or range can only follow a variable added since then.
 */
#include "dtm/documents/Documentation.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/FdtEnumTexts.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"

CDocumentation::CDocumentation(const Text& title, const VersionInformation& dtm, const Text& listName) {
  // Only the finished document can be valid: a schema may want a date.
  const XmlNode root =
      GetXMLLoader()
          .LoadFromString(
              u"<?xml version='1.0'?>"
              u"<FDT xmlns='x-schema:DTMDocumentationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'"
              u" xmlns:dtmInfo='x-schema:DTMInformationSchema.xml' title=''/>")
          .DocumentElement();
  root.SetAttribute(u"title", title);
  SetVersionInformation(AppendElement(root, u"fdt:VersionInformation"), dtm);
  list_ = AppendElement(root, u"DocumentVariables", {{u"fdt:name", listName}});
}

void CDocumentation::PushVariableList(const Text& name) {
  const XmlNode list = CreateElement(list_, u"DocumentVariables", {{u"fdt:name", name}});
  // With lists A and B and a variable x already inside, a new list C gives the order A, B, C, x.
  CXMLUtilities::InsertAfterLeadingSiblings(list_, list, {u"DocumentVariables"});
  list_ = list;
  variable_ = {};
}

void CDocumentation::PopVariableList() {
  const XmlNode parent = list_.ParentNode();
  // The parent of the outermost list is the FDT root, whose name differs, so one pop too many
  // leaves the list as it is.
  if (parent.Name() == u"DocumentVariables") list_ = parent;
  variable_ = {};
}

void CDocumentation::AddDocumentVariable(const Text& name, const Text& display, std::int32_t status) {
  variable_ = AppendElement(list_, u"DocumentVariable", {{u"fdt:name", name}, {u"fdt:display", display}});
  if (status != 0) variable_.SetAttribute(u"fdt:statusFlag", StatusFlagToString(status));
}

void CDocumentation::AddUnit(const Text& unit) {
  const XmlNode& variable = GetVariable();
  // Goes in front of the first child, so the unit precedes the ranges even when AddRange was
  // called earlier.
  if (!unit.empty()) variable.InsertBefore(CreateUnit(variable, unit), variable.FirstChild());
}

void CDocumentation::AddRange(const Text& lower, const Text& upper) {
  const XmlNode& variable = GetVariable();
  if (!lower.empty() || !upper.empty()) AppendRange(GetOrAppendElement(variable, u"fdt:Ranges"), lower, upper);
}

const XmlNode& CDocumentation::GetVariable() const {
  if (!variable_) throw CBaseException(Here(), 528);
  return variable_;
}
