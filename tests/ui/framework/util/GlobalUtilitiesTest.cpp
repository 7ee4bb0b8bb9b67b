#include "tests/ui/ControlTest.h"
#include "ui/framework/model/ReadBackEvents.h"
#include "ui/framework/util/GlobalUtilities.h"

namespace {

using Utilities = CGlobalUtilities;

TEST(GlobalUtilitiesTest, TellsAbsentFromEmptyAndChangesDocuments) {
  EXPECT_FALSE(Utilities::LoadXmlDocument(u"<a>"));
  EXPECT_FALSE(Utilities::LoadXmlDocumentFromFile(u"no such file"));
  EXPECT_TRUE(Utilities::LoadXmlDocumentFromFile(u"deploy\\XML\\DTMInfo.xml"));
  EXPECT_THROW(Utilities::GetXmlValue({}, u"./@x"), ComError);

  const XmlNode root = Utilities::LoadXmlDocument(u"<a x=''><b><c/></b></a>").DocumentElement();
  EXPECT_EQ(Utilities::GetXmlValue(root, u"./@x", u"default"), u"");
  EXPECT_EQ(Utilities::GetXmlValue(root, u"./@y", u"default"), u"default");
  EXPECT_TRUE(Utilities::SetXmlValue(root, u"./@x", u"1"));
  EXPECT_FALSE(Utilities::SetXmlValue(root, u"./@y", u"1"));
  EXPECT_TRUE(Utilities::SetXmlAttribute(root, u"b/c", u"z", u"2"));
  EXPECT_FALSE(Utilities::SetXmlAttribute(root, u"d", u"z", u"2"));
  Utilities::ReplaceChildNodes(root, root.FirstChild());
  EXPECT_EQ(root.Xml(), u"<a x=\"1\"><c z=\"2\"/></a>");
}

TEST(GlobalUtilitiesTest, RoundsHalfAwayFromZero) {
  EXPECT_EQ(Utilities::RoundDecimal(2.5, 0), 3);
  EXPECT_EQ(Utilities::RoundDecimal(-2.5, 0), -3);
  EXPECT_EQ(Utilities::RoundDecimal(1.2345, 2), 1.23);
}

TEST(EditModelBaseTest, ReadsTheFunctionIdUnderAnyPrefix) {
  RecordingModel model;
  for (const auto& [id, expected] : {std::pair{u"11", 11u}, {u"-1", 0u}, {u"11x", 0u}, {u"<", 0u}}) {
    model.SetFunctionCall(u"<FDT xmlns:f='x-schema:DTMFunctionsSchema.xml'><Call f:functionId='" + Text(id) +
                          u"'/></FDT>");
    EXPECT_EQ(model.GetFunctionId(), expected) << Text(id);
  }
}

TEST(EditModelBaseTest, LeavesReadBackEventsToTheModelsOwnHandling) {
  RecordingModel model;
  CComboBoxGetEvent event(1, 2, u"tag");
  EXPECT_FALSE(model.HandleEvent(event));
  EXPECT_TRUE(model.events.empty());
  event.GetChoices().Add({u"A", u"1"});
  EXPECT_FALSE(event.AreChoicesSet());
  event.SetChoices({});
  EXPECT_TRUE(event.AreChoicesSet());
  EXPECT_EQ(event.GetChoices().GetCount(), 0);
}

}  // namespace
