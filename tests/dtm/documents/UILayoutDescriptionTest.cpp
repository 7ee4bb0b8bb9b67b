/*
 * Builds layout documents through CUILayoutDescription and compares the whole XML, once from an
 * empty document and once from a page that already holds the layout element. The order of calls
 * matters, since a caption control goes into the view added last. The static helpers need no
 * layout object and write straight into the node they are given.
 */
#include "dtm/documents/UILayoutDescription.h"
#include "tests/dtm/documents/Documents.h"

TEST(UILayoutDescription, WritesViews) {
  CUILayoutDescription layout(XmlDocument::Create());
  // With no view added yet the control has no parent, so the call fails.
  EXPECT_EQ(ErrorCode([&] { layout.AddCaptionControl(1, u"a"); }), 549);
  layout.AddGenericView(1);
  layout.AddGenericView(2, ViewLayout::Dummy, true, 12);
  // The largest 32-bit id must come out as 4294967295, not as -1.
  layout.AddCaptionControl(4294967295, u"Please wait");
  EXPECT_EQ(layout.GetXML(),
            Rewritten(u"<UILayoutDescription><ApplicationArea>"
                      u"<GenericView layoutManager='SingleColumnLayout' viewId='1'/>"
                      u"<GenericView layoutManager='DummyLayout' autoSizeLables='1' helpContextId='12' viewId='2'>"
                      u"<FdtCaptionControl controlId='4294967295' label='Please wait'/></GenericView>"
                      u"</ApplicationArea></UILayoutDescription>"));

  // The empty element is filled in place, ahead of ControlData, instead of a second one being
  // appended.
  const XmlDocument page = XmlDocument::Parse(u"<MethodPage><UILayoutDescription/><ControlData/></MethodPage>");
  CUILayoutDescription(page).AddGenericView(1);
  EXPECT_EQ(page.Xml(), Rewritten(u"<MethodPage><UILayoutDescription><ApplicationArea>"
                                  u"<GenericView layoutManager='SingleColumnLayout' viewId='1'/></ApplicationArea>"
                                  u"</UILayoutDescription><ControlData/></MethodPage>"));
}

TEST(UILayoutDescription, DescribesTheValuesOfAControl) {
  const XmlDocument document = XmlDocument::Parse(u"<ControlData/>");
  const XmlNode control = document.DocumentElement();
  CUILayoutDescription::AddValidator(control, true, u"0.5", u"1.5");
  // Replaces the validator of the call before: just the range 0 to 1 is left.
  CUILayoutDescription::AddValidator(control, false, u"0", u"1");
  CUILayoutDescription::AddChoiceCollection(control, u"Off", u"0");
  // Joins the ChoiceCollection that the first choice created.
  CUILayoutDescription::AddChoiceCollection(control, u"On", u"1");
  // The top bit is set, so the value would be written as negative if it passed through a signed
  // 32-bit number.
  CUILayoutDescription::AddBitEnumeratorList(control, u"Alarm", 0x80000000, u"Something is wrong", u"error");
  CUILayoutDescription::AddBitEnumeratorList(control, u"Test", 1, u"", u"");
  EXPECT_EQ(document.Xml(),
            Rewritten(u"<ControlData><Validator type='numericRange' min='0' max='1'/>"
                      u"<ChoiceCollection><Choice caption='Off' tag='0'/><Choice caption='On' tag='1'/>"
                      u"</ChoiceCollection><BitEnumeratorList>"
                      u"<BitEnumerator label='Alarm' value='2147483648' tooltip='Something is wrong' status='error'/>"
                      u"<BitEnumerator label='Test' value='1' tooltip='' status=''/></BitEnumeratorList>"
                      u"</ControlData>"));
}
