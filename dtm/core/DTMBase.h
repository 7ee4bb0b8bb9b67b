#pragma once

#include "dtm/core/ChannelAdministration.h"
#include "dtm/core/FrameAdapter.h"
#include "dtm/core/OnlineStateObserver.h"
#include "dtm/documents/DeviceType.h"
#include "dtm/documents/UserInfo.h"
#include "dtm/foundation/StringObject.h"

/// The generic half of a DTM: what it has whatever its device is. Lives on the frame's thread; the parts say themselves
/// which threads may use them.
struct CDTMBase {
  /// The DTM as others hold it: with it, all of this lives on. Null outside of one.
  IUnknown* object = nullptr;
  CStringObject tag;  ///< the user's name of the device; a part of the data set
  CFrameAdapter frame{status, functions, controls, dataSet};
  CUIManager controls{frame};  ///< the user interfaces that are open
  CDTMStatus status{controls, [this] { return tag.GetValue(); }};
  CPersistenceManager dataSet{status, frame};
  CFunctionManager functions{status, controls, frame};
  CUserInfo user;
  CDeviceType deviceType;  ///< without an element before there is a data set
  CChannelAdministration channels;

 private:
  COnlineStateObserver onlineStateObserver_{status, frame, controls};
};
