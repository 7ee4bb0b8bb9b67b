#include "dtm/core/DTMCoreImpl.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/LanguageSupport.h"

namespace {

constexpr char16_t kInformation[] =
    u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
    u"<FDTVersion major='1' minor='2'/><DtmInfo><fdt:VersionInformation name='VXM DTM' vendor='BREMO' version='1.0'/>"
    u"<DtmDeviceTypes><fdt:DtmDeviceType manufacturerId='4346445' deviceTypeId='1'>"
    u"<fdt:VersionInformation name='VXM' vendor='BREMO' version='1'/><fdt:BusCategories><fdt:BusCategory"
    u" busCategory='036D1691-387B-11D4-86E1-00E0987270B9' busCategoryName='Fieldbus FF H1'/></fdt:BusCategories>"
    u"</fdt:DtmDeviceType></DtmDeviceTypes></DtmInfo></FDT>";

}  // namespace

void CDTMCoreImpl::Refuse(const Text& what) { throw CBaseException(Here(), 540, what); }

Text CDTMCoreImpl::GetInformation() { return kInformation; }

void CDTMCoreImpl::SetLanguage(const Text& languageId) {
  const Text path = CombineFilePath(GetModulePath(kInformation), u"NLS\\Language.xml");
  GetLanguageSupport().SetLanguageFromFile(path, languageId, true);
}

void CDTMCoreImpl::Initialize(const CDeviceType& deviceType) {
  dtm_.tag.SetIfDifferent(deviceType.GetVerInfo_Name());
  dtm_.dataSet.RegisterPersistence({&dtm_.tag});
}

bool CDTMCoreImpl::PrepareToReleaseCommunication() {
  dtm_.frame.SignalPreparedToReleaseCommunication();
  return true;
}

bool CDTMCoreImpl::AcceptParameterDocument(const CDTMParameterDocument& document) {
  dtm_.tag.SetIfDifferent(document.GetTag());
  return true;
}
