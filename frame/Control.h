#pragma once

#include "frame/Journal.h"
#include "interfaces/DtmInterfaces.h"
#include "interfaces/FdtDtm.h"

namespace StandIn {

/// Stands for a user interface of the DTM: it registers with the DTM, and the journal gets what it is told.
class Control final : public ComObject<IDtmActiveXControl, IUpdateUI> {
 public:
  Control(const Text& progId, bool wantsDataSet, std::shared_ptr<Journal> journal)
      : progId_(progId), wantsDataSet_(wantsDataSet), journal_(std::move(journal)) {}

  const Text& InvokeId() const { return invokeId_; }

  HRESULT Init(const Text& invokeId, const Text& functionCall, IUnknown* dtm, VARIANT_BOOL* accepted) override;
  /// Unregisters, and gives back the data set if it had got it.
  HRESULT PrepareToRelease(VARIANT_BOOL* accepted) override;
  HRESULT UpdateUI(std::int32_t kind, const Variant& data) override;

 private:
  const Text progId_;
  const bool wantsDataSet_;
  const std::shared_ptr<Journal> journal_;
  Text invokeId_;
  ComPtr<IDTMBaseServices> dtm_;
  VARIANT_BOOL hasDataSet_ = VARIANT_FALSE;
};

}  // namespace StandIn
