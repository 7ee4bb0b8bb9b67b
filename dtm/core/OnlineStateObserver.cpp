/*
 * Turns changes of the DTM's state machine into messages for the frame and the open controls. The
 * object registers itself for five states when it is made and takes the registrations back when it
 * goes. In between, a frame of FDT 1.2.1 receives transition documents, other frames a plain
 * online or offline.
 */
#include "dtm/core/OnlineStateObserver.h"

#include <utility>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"

namespace {

using enum DtmState;

// registrations_ has room for exactly as many entries and is filled by this array's index, so the
// two sizes must change together.
constexpr std::array kObservedStates{Online, CommunicationSet, GoingOffline, GoingOnline, Configured};

Text ToFdt(DtmState state) {
  switch (state) {
    case Online:
      return u"online";
    case GoingOnline:
      return u"goingOnline";
    case GoingOffline:
      return u"goingOffline";
    case CommunicationSet:
      return u"communicationSet";
    default:
      return {};
  }
}

/// The error that the reason tells of, when it tells of one.
XmlNode FindCommunicationError(const Text& reason, const Text& context) {
  if (reason.empty()) return {};
  try {
    return GetXMLLoader().LoadFromString(reason).SelectSingleNode(u"//fdt:CommunicationError");
  } catch (...) {
    // An unreadable reason costs just the error detail: it is logged, and the transition is still
    // sent.
    LogCaughtException(context);
    return {};
  }
}

Text BuildTransition(DtmState oldState, DtmState newState, const XmlNode& error) {
  const XmlDocument document = GetXMLLoader().LoadFromString(
      u"<FDT xmlns='x-schema:DTMStateSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmStateTransition>"
      u"<PreviousState fdt:dtmStateMachine=''/><CurrentState fdt:dtmStateMachine=''/></DtmStateTransition></FDT>");
  CXMLUtilities::SetNodeValue(document, u"//PreviousState/@fdt:dtmStateMachine", ToFdt(oldState));
  CXMLUtilities::SetNodeValue(document, u"//CurrentState/@fdt:dtmStateMachine", ToFdt(newState));
  // From GoingOnline to CommunicationSet with a reason that holds a CommunicationError, the
  // document says goingOnline, then communicationSet, and carries that error.
  if (error) CXMLUtilities::AppendChildAt(document, u"//DtmStateTransition", error, true);
  return document.Xml();
}

}  // namespace

COnlineStateObserver::COnlineStateObserver(CDTMStatus& status, CFrameAdapter& frame, IUIManager& controls)
    : status_(status), frame_(frame), controls_(controls) {
  for (std::size_t i = 0; i < kObservedStates.size(); ++i) {
    registrations_[i] = status_.GetStateMachine().RegisterObserver(kObservedStates[i], this);
  }
}

COnlineStateObserver::~COnlineStateObserver() {
  for (const std::uint32_t registration : registrations_) status_.GetStateMachine().Unregister(registration);
}

void COnlineStateObserver::OnStateChanged(DtmState oldState, DtmState newState, const Text& reason) {
  if (oldState != Configured && newState != Configured) NotifyFrame(oldState, newState, reason);
  // Reaching CommunicationSet with a reason is shown as Aborted; without one, the state's own name
  // is shown.
  const bool isAborted = newState == CommunicationSet && !reason.empty();
  controls_.NotifyDtmInfo(u"state", isAborted ? Text(u"Aborted") : CDTMStateMachine::GetStateName(newState));
}

void COnlineStateObserver::NotifyFrame(DtmState oldState, DtmState newState, const Text& reason) {
  if (status_.IsFdtVersion121()) {
    const Text tag = status_.GetDtmTag();
    const Text transition = BuildTransition(oldState, newState, FindCommunicationError(reason, tag));
    GetLogger().Log(5, tag, Here(), transition);
    frame_.SignalStateChanged(transition);
  } else if (newState == Online && oldState == GoingOnline) {
    frame_.SignalOnlineStateChanged(true);
  } else if (newState == CommunicationSet && oldState != GoingOnline) {
    // A failed attempt, GoingOnline to CommunicationSet, sends nothing, because it never got as
    // far as telling the frame of an online state. Online or GoingOffline to CommunicationSet ends
    // here.
    frame_.SignalOnlineStateChanged(false);
  }
}
