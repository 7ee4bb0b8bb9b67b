#pragma once

#include "platform/com/Types.h"

// The classes that the modules register. The ProgIDs of the controls are also their instance ids in IParameterAccess
// and the names by which the DTM notifies them.

constexpr GUID kDTMCoreClassId = u"{C90CF389-FE30-4DD3-B8B0-CFE1085A0C5D}"_guid;
constexpr char16_t kDTMCoreProgId[] = u"BREMO_VXM.DTMCore.1";

constexpr GUID kOnlineControlClassId = u"{C90087AC-321B-4CFD-AF41-EB07C6770B2B}"_guid;
constexpr char16_t kOnlineControlProgId[] = u"VXMOnline.UICtrl";

constexpr GUID kOfflineControlClassId = u"{E59D6C25-2AF5-4CEF-93C9-9DF30134FEE4}"_guid;
constexpr char16_t kOfflineControlProgId[] = u"VXMOffline.UICtrl";

constexpr GUID kObserveControlClassId = u"{5D0C81D4-7D2E-468F-BE03-A85BA4175EEB}"_guid;
constexpr char16_t kObserveControlProgId[] = u"VXMObserveUI.UICtrl";

constexpr GUID kAboutControlClassId = u"{5DB63948-D2C1-448D-AD30-63344CAE52C0}"_guid;
constexpr char16_t kAboutControlProgId[] = u"VXMAboutUI.UICtrl";
