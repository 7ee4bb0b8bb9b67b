#pragma once

#include "dtm/documents/DTMParameterDocument.h"
#include "dtm/foundation/IContainerServices.h"
#include "interfaces/FdtDtm.h"

/// Another DTM of the project, by its system tag. The frame is asked for it when it is first needed, and gets it back
/// at the end. Each operation raises code 539 when the frame has no such DTM, and 540 when it has no parameters.
class CDTMProxy {
 public:
  CDTMProxy(IContainerServices& frame, Text systemTag) : frame_(frame), systemTag_(std::move(systemTag)) {}
  CDTMProxy(const CDTMProxy&) = delete;
  CDTMProxy& operator=(const CDTMProxy&) = delete;
  ~CDTMProxy();

  CDTMParameterDocument GetParameterDocument();
  /// Code 541 when the DTM does not take the document.
  void SetParameterDocument(const CDTMParameterDocument& document);
  /// Changes the bus information alone. Code 541 unless the DTM then has that address.
  void SetBusInformation(const CBusInformation& busInformation);

 private:
  IDtmParameter& LoadDTM();

  IContainerServices& frame_;
  const Text systemTag_;
  ComPtr<IDispatch> dtm_;
  ComPtr<IDtmParameter> parameters_;
};
