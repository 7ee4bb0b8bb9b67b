/*
 * Answers the controls by name. GetItem looks the name up in a table of small functions that read
 * from the branding, the device type, the device and the settings, while SetItem goes through a
 * chain of comparisons and stores a value or starts an action. The two treat an unknown name
 * differently: GetItem returns an empty Variant, SetItem throws code 524. The manual and the help
 * open only while the frame enables private dialogs.
 */
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/XMLUtilities.h"
#include "interfaces/ClassIds.h"
#include "platform/desktop/Desktop.h"

// What the controls know by name: pictures, texts and settings, and a few things that the DTM does for them.

namespace {

Text GetDeviceManualPath() { return MakeAbsolutePath(GetText(u"DEVICE_MANUAL_FILENAME")); }

// Opened must not get here: the default branch would describe it as an unknown error. That branch
// appends the number of the result, as it has no words for it.
Text DescribeFailure(OpenResult result, const Text& path) {
  const Text start = u"Couldn't open the device manual. ";
  switch (result) {
    case OpenResult::FileNotFound:
      return start + u"The specified file was not found. The device manual should be located at " + path;
    case OpenResult::AccessDenied:
      return start + u"The operating system denied access to the specified file.";
    case OpenResult::NoProgram:
      return start + u"Please check if there is a program associated with PDF-files.";
    default:
      return start + u"An unknown error occurred. Error code: " +
             CConversions::ToString(static_cast<std::int32_t>(result));
  }
}

// Where private dialogs are disabled, the frame hears an error and the call returns normally, so
// SetItem still answers true. An opening that fails is told to the frame first and then thrown, so
// the caller of SetItem learns of it as well.
void OpenDeviceManual(CDTMBase& dtm) {
  if (!dtm.status.IsPrivateDialogEnabled()) {
    dtm.frame.SignalError(u"Couldn't open the device manual. Private dialogs are not allowed.");
    return;
  }
  const Text path = GetDeviceManualPath();
  const OpenResult result = OpenWithDesktop(path);
  if (result == OpenResult::Opened) return;
  dtm.frame.SignalError(DescribeFailure(result, path));
  throw CBaseException::WithDescription(Here(), u"ShellExecute returned an error code",
                                        CConversions::ToString(static_cast<std::int32_t>(result)));
}

/// A page that the help lacks is replaced by its first one.
bool ShowHelp(const CDTMBase& dtm, std::uint32_t contextId) {
  constexpr std::uint32_t kFirstPage = 1000;
  // Counts as done although nothing opens; false is left for help in which neither page could be
  // shown.
  if (!dtm.status.IsPrivateDialogEnabled()) return true;
  const Text folder = MakeAbsolutePath(GetText(u"DTM_ONLINE_HELP"));
  // The second call runs only if the first one fails: for a missing page 2040, page 1000 is tried
  // next.
  return ShowHtmlHelp(folder, contextId) || ShowHtmlHelp(folder, kFirstPage);
}

}  // namespace

Variant CDTMCoreImpl::GetItem(const Text& name) {
  using Self = const CDTMCoreImpl&;
  // The lambdas capture nothing, so they convert to plain function pointers and the table can be
  // constexpr; the object comes in as the argument. A value is computed when its item is asked
  // for. The two "Needed" flags are given as text, the two intervals as VT_UINT numbers in
  // milliseconds.
  static constexpr struct {
    std::u16string_view name;
    Variant (*get)(Self dtm);
  } kItems[] = {
      {u"CompanyLogoPath", [](Self dtm) -> Variant { return dtm.branding_.GetCompanyLogoPath(); }},
      {u"CompanyHomePageURL", [](Self dtm) -> Variant { return dtm.branding_.GetCompanyHomePageURL(); }},
      {u"DeviceImagePath",
       [](Self dtm) -> Variant { return dtm.branding_.GetDevicePicturePath(dtm.dtm_.deviceType.GetVerInfo_Name()); }},
      {u"ABOUT_VIEW_URL", [](Self dtm) -> Variant { return dtm.branding_.GetAboutFilePath(); }},
      {u"DeviceCategory", [](Self) -> Variant { return GetText(u"ID_CATEGORY_OF_DEVICE"); }},
      {u"Manufacturer", [](Self dtm) -> Variant { return dtm.dtm_.deviceType.GetVerInfo_Vendor(); }},
      {u"DTMVersion",
       [](Self dtm) -> Variant {
         return CXMLUtilities::GetNodeValue(dtm.branding_.GetDTMInformation(),
                                            u"./DtmInfo/fdt:VersionInformation/@version");
       }},
      {u"BusInfo", [](Self dtm) -> Variant { return dtm.Device().busInformation.BuildXml(); }},
      {u"IsIdentityCheckNeeded",
       [](Self dtm) -> Variant { return CConversions::ToString(dtm.Device().worker.IsIdentityCheckNeeded()); }},
      {u"IsConsistencyUploadNeeded",
       [](Self dtm) -> Variant { return CConversions::ToString(!dtm.Device().worker.IsOnlineStoreConsistent()); }},
      {u"PendingEdits",
       [](Self dtm) -> Variant {
         return dtm.Device().model.GetUIService().BuildPendingEdits(kOfflineParameters, kOfflineControlProgId);
       }},
      {u"CyclicTimeInterval",
       [](Self dtm) -> Variant { return Variant::Whole(VT_UINT, dtm.settings_.cyclicInterval); }},
      {u"NamurStatusTimeInterval",
       [](Self dtm) -> Variant { return Variant::Whole(VT_UINT, dtm.settings_.namurStatusInterval); }},
  };
  for (const auto& item : kItems) {
    if (item.name == name) return item.get(*this);
  }
  return {};
}

bool CDTMCoreImpl::SetItem(const Text& name, const Variant& value) {
  if (name == u"MaxNumberOfWorkerQueueItems") {
    // The number comes as text here and for PrintRequest; ShowHelp takes a whole number from the
    // Variant instead.
    maximumRequestCount_ = CConversions::ToUInt32(value.ToText());
  } else if (name == u"PrintRequest") {
    dtm_.frame.SignalPrint(CConversions::ToInt32(value.ToText()), true);
  } else if (name == u"DeviceManual") {
    OpenDeviceManual(dtm_);
  } else if (name == u"ShowHelp") {
    return ShowHelp(dtm_, static_cast<std::uint32_t>(value.WholeValue()));
  } else {
    throw CBaseException(Here(), 524, name);
  }
  return true;
}
