/*
 * Talks to the frame as a DTM would, through the COM interfaces of its container, and uses the
 * Frame object itself to set how it shall behave. Interfaces are asked for with Query, and
 * settings made on the frame show in the next query or call. One test leaves out the fixture,
 * since there the container has to outlive the frame.
 */
#include <gmock/gmock.h>

#include "frame/Frame.h"
#include "tests/frame/FakeDtm.h"

namespace StandIn {
namespace {

using ::testing::HasSubstr;

// The order of the members matters: the apartment is there before the first COM object, and the
// container is released before the frame goes.
class FrameTest : public ::testing::Test {
 protected:
  const Apartment apartment;
  Frame frame;
  const ComPtr<IFdtContainer> container = frame.AsContainer();
};

// The same container pointer answers differently as soon as the version or the set of missing
// interfaces changes.
TEST_F(FrameTest, OffersWhatItsVersionHas) {
  EXPECT_FALSE(container.Query<IDtmEvents2>());
  frame.SetVersion121(true);
  EXPECT_TRUE(container.Query<IDtmEvents2>());
  EXPECT_TRUE(container.Query<IFdtDialog>());
  frame.missing.insert(IFdtDialog::IID);
  EXPECT_FALSE(container.Query<IFdtDialog>());
}

// Without a pressed button the frame takes the message's default; once set, pressedButton wins
// over it.
TEST_F(FrameTest, AnswersForItsUser) {
  const auto dialog = container.Query<IFdtDialog>();
  Text answer;
  dialog->UserDialog(u"T1", u"<FDT><FDTUserMessage messageDefault='buttonNo'/></FDT>", &answer);
  EXPECT_THAT(answer.ToUtf8(), HasSubstr("resultMessage='buttonNo'"));
  frame.pressedButton = u"buttonYes";
  dialog->UserDialog(u"T1", u"<FDT><FDTUserMessage messageDefault='buttonNo'/></FDT>", &answer);
  EXPECT_THAT(answer.ToUtf8(), HasSubstr("resultMessage='buttonYes'"));
}

// Children come from two sources, those created through the topology under a tag that the frame
// picks, and those put into the map by the test. Both appear in one list.
TEST_F(FrameTest, KnowsTheDtmsBelow) {
  const auto topology = container.Query<IFdtTopology>();
  Text tag, children;
  VARIANT_BOOL done = VARIANT_FALSE;
  ComPtr<IDispatch> dtm;
  frame.children[u"T7"] = ComPtr<IDtm>(new FakeDtm);
  topology->CreateChild(u"type", u"T1/1", &tag);
  topology->GetChildNodes(u"T1", u"T1/1", &children);
  EXPECT_THAT(children.ToUtf8(),
              HasSubstr("<DtmSystemTag systemTag='" + tag.ToUtf8() + "'/><DtmSystemTag systemTag='T7'/>"));
  EXPECT_EQ(topology->GetDtmForSystemTag(u"T7", reinterpret_cast<IDispatch**>(dtm.Receive())), S_OK);
  EXPECT_TRUE(dtm.Query<IDtm>());
  // A failed HRESULT is negative, and an unknown tag has to give one.
  EXPECT_LT(topology->GetDtmForSystemTag(u"T8", reinterpret_cast<IDispatch**>(dtm.Receive())), 0);
  topology->DeleteChild(tag, u"T1/1", &done);
  EXPECT_EQ(done, VARIANT_TRUE);
  topology->DeleteChild(tag, u"T1/1", &done);
  // The tag is gone after the first deletion, so the second has nothing to delete.
  EXPECT_EQ(done, VARIANT_FALSE);
}

TEST_F(FrameTest, RefusesAsTold) {
  const auto activeX = container.Query<IFdtActiveX>();
  VARIANT_BOOL opened = VARIANT_TRUE;
  EXPECT_EQ(activeX->OpenActiveXControlRequest(u"T1", u"", nullptr), E_POINTER);
  EXPECT_EQ(activeX->OpenActiveXControlRequest(u"T1", u"", &opened), S_OK);
  EXPECT_EQ(opened, VARIANT_TRUE);
  // Without a code, a refusal is a call that succeeds and answers FALSE. With a code, as further
  // down, the call itself fails with it.
  frame.journal->Refuse(u"OpenActiveXControlRequest");
  EXPECT_EQ(activeX->OpenActiveXControlRequest(u"T1", u"", &opened), S_OK);
  EXPECT_EQ(opened, VARIANT_FALSE);
  frame.journal->Refuse(u"OpenActiveXControlRequest", E_ACCESSDENIED);
  EXPECT_EQ(activeX->OpenActiveXControlRequest(u"T1", u"", &opened), E_ACCESSDENIED);
}

TEST(Frame, MayGoBeforeItsDtm) {
  const Apartment apartment;
  ComPtr<IFdtContainer> container;
  {
    const Frame frame;
    container = frame.AsContainer();
  }
  VARIANT_BOOL saved;
  // The container is still held and can be called, but it has no frame behind it and says so.
  EXPECT_EQ(container->SaveRequest(u"T1", &saved), RPC_E_DISCONNECTED);
}

}  // namespace
}  // namespace StandIn
