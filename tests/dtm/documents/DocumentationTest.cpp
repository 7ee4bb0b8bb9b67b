/*
 * Checks the XML report built from variable lists, variables, units and ranges. Units and ranges
 * go to the variable added last, so the order of calls decides where they end up. Each test gets a
 * fresh document from the fixture and compares the whole output with kHead plus an expected body.
 */
#include "dtm/documents/Documentation.h"
#include "tests/dtm/documents/Documents.h"

namespace {

// The title and version repeat what the fixture passes to the constructor, so both must change
// together.
constexpr char16_t kHead[] =
    u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMDocumentationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'"
    u" xmlns:dtmInfo='x-schema:DTMInformationSchema.xml' title='Report'>"
    u"<fdt:VersionInformation name='VXM' vendor='B' version='1.0' date='2024-12-31'/>";

Text Range(const Text& lower, const Text& upper) {
  return u"<fdt:Range><fdt:LowerRange><fdt:NumberData number='" + lower +
         u"'/></fdt:LowerRange><fdt:UpperRange><fdt:NumberData number='" + upper + u"'/></fdt:UpperRange></fdt:Range>";
}

struct Documentation : testing::Test {
  CDocumentation document{u"Report", {u"VXM", u"B", u"1.0", u"2024-12-31"}, u"Tag"};
};

}  // namespace

TEST_F(Documentation, DescribesVariables) {
  EXPECT_EQ(document.GetXML(), Rewritten(kHead + Text(u"<DocumentVariables fdt:name='Tag'/></FDT>")));
  // No variable exists yet that could take a unit or a range.
  EXPECT_EQ(ErrorCode([&] { document.AddUnit(u"V"); }), 528);
  EXPECT_EQ(ErrorCode([&] { document.AddRange(u"0", u"1"); }), 528);

  // This renames the open list: 'Voltages' replaces 'Tag' in the output.
  document.SetListName(u"Voltages");
  document.AddDocumentVariable(u"Supply", u"24.1", 2);
  // A range with neither bound is dropped, while one with only a lower bound, like 40, is written
  // with an empty upper number. The empty unit below is dropped too.
  document.AddRange(u"", u"");
  document.AddRange(u"9", u"32");
  document.AddRange(u"40", u"");
  document.AddUnit(u"V");
  document.AddDocumentVariable(u"Name", u"");
  document.AddUnit(u"");
  EXPECT_EQ(document.GetXML(),
            Rewritten(kHead +
                      Text(u"<DocumentVariables fdt:name='Voltages'>"
                           u"<DocumentVariable fdt:name='Supply' fdt:display='24.1' fdt:statusFlag='warning'>"
                           u"<fdt:Unit><fdt:EnumeratorVariable><fdt:Variable>"
                           u"<fdt:EnumeratorEntry index='1' name='V'/></fdt:Variable></fdt:EnumeratorVariable>"
                           u"</fdt:Unit><fdt:Ranges>") +
                      Range(u"9", u"32") + Range(u"40", u"") +
                      u"</fdt:Ranges></DocumentVariable><DocumentVariable fdt:name='Name' fdt:display=''/>"
                      u"</DocumentVariables></FDT>"));
}

TEST_F(Documentation, NestsLists) {
  document.PushVariableList(u"A");
  document.AddDocumentVariable(u"a", u"1");
  document.PushVariableList(u"B");
  // Opening list B leaves no current variable, so the unit does not fall back to 'a' in the outer
  // list.
  EXPECT_EQ(ErrorCode([&] { document.AddUnit(u"V"); }), 528);
  document.AddDocumentVariable(u"b", u"2");
  document.PopVariableList();
  document.PopVariableList();
  // This pop is one more than the pushes. The outermost list stays open and takes 'c'.
  document.PopVariableList();
  document.AddDocumentVariable(u"c", u"3");
  // Nested lists are written ahead of variables, so D precedes 'c' although it was added later.
  document.PushVariableList(u"D");
  EXPECT_EQ(document.GetXML(),
            Rewritten(kHead + Text(u"<DocumentVariables fdt:name='Tag'><DocumentVariables fdt:name='A'>"
                                   u"<DocumentVariables fdt:name='B'><DocumentVariable fdt:name='b' fdt:display='2'/>"
                                   u"</DocumentVariables><DocumentVariable fdt:name='a' fdt:display='1'/>"
                                   u"</DocumentVariables><DocumentVariables fdt:name='D'/>"
                                   u"<DocumentVariable fdt:name='c' fdt:display='3'/></DocumentVariables></FDT>")));
}
