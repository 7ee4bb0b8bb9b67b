/*
 * Turns one small documentation document into a page and checks the title and the HTML made of it.
 */
#include <gmock/gmock.h>

#include "frame/Printout.h"

namespace StandIn {
namespace {

using ::testing::ContainsRegex;
using ::testing::HasSubstr;
using ::testing::Not;

TEST(Printout, ShowsEachValueUnderItsPathAndTakesNoTextForMarkup) {
  const Printout printout(
      u"<FDT xmlns='x-schema:DTMDocumentationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' title='Offline'>"
      u"<DocumentVariables fdt:name='Segment 1'><DocumentVariables fdt:name='Limits'>"
      u"<DocumentVariable fdt:name='Tag' fdt:display='&lt;img src=x>&amp;'/>"
      u"<DocumentVariable fdt:name='Address' fdt:display='20'/><DocumentVariable fdt:name='Address' fdt:display='21'/>"
      u"<DocumentVariable fdt:name='HI limit' fdt:display='30.4'>"
      u"<fdt:Unit><fdt:EnumeratorEntry index='1' name='V'/></fdt:Unit><fdt:Ranges>"
      u"<fdt:LowerRange><fdt:NumberData number='9.0'/></fdt:LowerRange>"
      u"<fdt:UpperRange><fdt:NumberData number='32.0'/></fdt:UpperRange></fdt:Ranges></DocumentVariable>"
      u"</DocumentVariables></DocumentVariables></FDT>");
  EXPECT_EQ(printout.title, u"Offline");
  // Nested groups become one heading with their names joined by a slash; the unit follows the
  // value, and the two ends of the range are joined by "to".
  EXPECT_THAT(printout.html.ToUtf8(), ContainsRegex("Segment 1 / Limits.*Tag.*HI limit.*30.4</b> V.*9.0 to 32.0"));
  // A name that occurs twice in its group is numbered, here (1) and (2), while Tag occurs once and
  // stays bare.
  EXPECT_THAT(printout.html.ToUtf8(), ContainsRegex("Tag</td>.*Address .*\\(1\\).*20.*Address .*\\(2\\).*21"));
  // Reading the XML turns the entity into a real angle bracket, so the text has to be escaped
  // again for the page.
  EXPECT_THAT(printout.html.ToUtf8(), AllOf(HasSubstr("&lt;img src=x>&amp;"), Not(HasSubstr("<img"))));
}

}  // namespace
}  // namespace StandIn
