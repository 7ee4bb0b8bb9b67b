#include "dtm/documents/DTMProxy.h"

#include "dtm/foundation/BaseException.h"

CDTMProxy::~CDTMProxy() {
  if (!dtm_) return;
  parameters_ = nullptr;
  dtm_ = nullptr;
  frame_.ReleaseDTMForSystemTag(systemTag_);
}

IDtmParameter& CDTMProxy::LoadDTM() {
  if (!dtm_) dtm_ = frame_.GetDTMForSystemTag(systemTag_);
  if (!dtm_) throw CBaseException(Here(), 539);
  if (!parameters_) parameters_ = dtm_.Query<IDtmParameter>();
  if (!parameters_) throw CBaseException(Here(), 540, u"IDtmParameter");
  return *parameters_;
}

CDTMParameterDocument CDTMProxy::GetParameterDocument() {
  Text xml;
  CheckResult(LoadDTM().GetParameters(u"FDT", &xml));
  CDTMParameterDocument document;
  document.LoadTemplate(xml);
  return document;
}

void CDTMProxy::SetParameterDocument(const CDTMParameterDocument& document) {
  VARIANT_BOOL accepted = VARIANT_FALSE;
  const HRESULT result = LoadDTM().SetParameters(u"FDT", document.GetXML(), &accepted);
  if (Failed(result) || accepted != VARIANT_TRUE) throw CBaseException(Here(), 541);
}

void CDTMProxy::SetBusInformation(const CBusInformation& busInformation) {
  CDTMParameterDocument document = GetParameterDocument();
  document.InsertBusInformation(busInformation);
  SetParameterDocument(document);

  const std::unique_ptr<CBusInformation> stored = busInformation.Clone();
  GetParameterDocument().ParseBusInformation(*stored);
  if (!stored->IsSameBusAddress(busInformation)) throw CBaseException(Here(), 541);
}
