/*
 * Takes a DTM through tables of states and checks after each step what the frame's journal gained
 * and what an open control was told last. Both tests hand their steps to Go, which joins a frame,
 * a DTM and a control and applies the steps in order. The steps build on each other, since the
 * state that one step leaves is the previous state of the next.
 */
#include <gmock/gmock.h>

#include "dtm/core/DTMBase.h"
#include "frame/Frame.h"
#include "interfaces/DtmInterfaces.h"

using enum DtmState;

namespace {

constexpr char16_t kError[] =
    u"<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:CommunicationError communicationError='abort'/></FDT>";

/// A DTM on its way to the device and back. "frame" is what the frame heard of each step.
struct Step {
  DtmState state;
  Text reason;
  // Part of what the frame must hear. An empty text demands that it hears nothing at all.
  const char* frame;
  // Expected state attribute in the control's last message. It is "Aborted" where CommunicationSet
  // comes with a reason.
  const char* controls;
};

void Go(bool is121, const std::vector<Step>& steps) {
  const Apartment apartment;
  StandIn::Frame frame;
  frame.SetVersion121(is121);
  CDTMBase dtm;
  dtm.status.SetFdtVersion(is121 ? kFdt121 : kFdt12);
  dtm.frame.SetFrameContainer(frame.AsContainer().Get());
  // Done before the control is registered and the journal is measured, so these transitions count
  // for no step.
  for (const DtmState state : {NewCreated, NewEnabled, Running}) dtm.status.SetState(state);

  struct Control final : ComObject<IUpdateUI> {
    HRESULT UpdateUI(std::int32_t, const Variant& data) override { return heard = data.TextValue().ToUtf8(), S_OK; }
    std::string heard;
  };
  const ComPtr<Control> control(new Control);
  dtm.controls.RegisterControl(u"VXMOnline.UICtrl", u"1", control);
  for (const Step& step : steps) {
    const std::size_t before = frame.journal->Lines().size();
    dtm.status.SetState(step.state, step.reason);
    std::string heard;
    for (std::size_t i = before; i < frame.journal->Lines().size(); ++i) heard += frame.journal->Lines()[i].ToUtf8();
    EXPECT_THAT(heard, testing::HasSubstr(step.frame));
    EXPECT_EQ(heard.empty(), std::string(step.frame).empty());
    // The journal is complete as soon as SetState returns, but the control's notification is
    // queued and arrives only while this waits.
    EXPECT_TRUE(WaitUntilSettled(5000));
    EXPECT_EQ(control->heard, "<DTMInfo state='" + std::string(step.controls) + "' />");
  }
  dtm.controls.UnregisterControl(u"1");
}

}  // namespace

// An attempt that fails before Online is not reported, and GoingOffline is not either: FALSE
// follows only with CommunicationSet.
TEST(OnlineStateObserver, TellsAnOlderFrameWhetherTheDeviceIsOnline) {
  Go(false, {
                {Configured, {}, "", "Configured"},
                {CommunicationSet, {}, "", "CommunicationSet"},
                {GoingOnline, {}, "", "GoingOnline"},
                {CommunicationSet, kError, "", "Aborted"},
                {GoingOnline, {}, "", "GoingOnline"},
                {Online, {}, "OnOnlineStateChanged {} TRUE", "Online"},
                {GoingOffline, {}, "", "GoingOffline"},
                {CommunicationSet, {}, "OnOnlineStateChanged {} FALSE", "CommunicationSet"},
                {Configured, {}, "", "Configured"},
            });
}

// A reason that is no XML document is left out of the transition, yet the control still shows
// "Aborted".
TEST(OnlineStateObserver, TellsANewerFrameEachStep) {
  Go(true,
     {
         {Configured, {}, "", "Configured"},
         {CommunicationSet, {}, "", "CommunicationSet"},
         {GoingOnline,
          {},
          "<DtmStateTransition><PreviousState fdt:dtmStateMachine=\"communicationSet\"/>"
          "<CurrentState fdt:dtmStateMachine=\"goingOnline\"/></DtmStateTransition>",
          "GoingOnline"},
         {Online, {}, "<CurrentState fdt:dtmStateMachine=\"online\"/>", "Online"},
         {CommunicationSet, kError,
          "<PreviousState fdt:dtmStateMachine=\"online\"/><CurrentState fdt:dtmStateMachine=\"communicationSet\"/>"
          "<fdt:CommunicationError communicationError=\"abort\"/></DtmStateTransition>",
          "Aborted"},
         {GoingOnline, {}, "OnStateChanged", "GoingOnline"},
         {CommunicationSet, u"no document",
          "<CurrentState fdt:dtmStateMachine=\"communicationSet\"/></DtmStateTransition>", "Aborted"},
     });
}
