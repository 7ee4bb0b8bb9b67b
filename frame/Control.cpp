/*
 * Registers a control with the DTM and later takes it off again. Init keeps the DTM and whether
 * the data set was granted, and PrepareToRelease needs both to unregister; UpdateUI only writes to
 * the journal.
 */
#include "frame/Control.h"

namespace StandIn {

HRESULT Control::Init(const Text& invokeId, const Text&, IUnknown* dtm, VARIANT_BOOL* accepted) {
  if (!accepted) return E_POINTER;
  *accepted = VARIANT_FALSE;
  invokeId_ = invokeId;
  dtm_ = ComPtr<IUnknown>(dtm).Query<IDTMBaseServices>();
  if (!dtm_) return E_NOINTERFACE;
  IUnknown* const self = static_cast<IDtmActiveXControl*>(this);
  const VARIANT_BOOL lock = wantsDataSet_ ? VARIANT_TRUE : VARIANT_FALSE;
  VARIANT_BOOL granted = VARIANT_FALSE;
  const HRESULT result = dtm_->RegisterActiveXControl(progId_, invokeId_, self, lock, &granted);
  // Without a wish for the data set, a granted registration must not count as a lock to give back.
  if (wantsDataSet_) hasDataSet_ = granted;
  journal_->Answered(u"RegisterActiveXControl", result, &granted);
  // A denied lock does not matter here: the control is accepted once the registration succeeds.
  if (Succeeded(result)) *accepted = VARIANT_TRUE;
  return result;
}

HRESULT Control::PrepareToRelease(VARIANT_BOOL* accepted) {
  if (!accepted) return E_POINTER;
  *accepted = VARIANT_TRUE;
  // Emptied before the call, so a second or nested PrepareToRelease finds no DTM and unregisters
  // nothing.
  const auto dtm = std::exchange(dtm_, nullptr);
  if (!dtm) return S_OK;
  VARIANT_BOOL done = VARIANT_FALSE;
  const HRESULT result = dtm->UnregisterActiveXControl(invokeId_, hasDataSet_, &done);
  journal_->Answered(u"UnregisterActiveXControl", result, &done);
  return S_OK;
}

HRESULT Control::UpdateUI(std::int32_t kind, const Variant& data) {
  if (journal_->IsForeignCall(u"UpdateUI")) return E_UNEXPECTED;
  journal_->Add(progId_ + u" < " + Printed(kind) + u" " + Printed(data));
  return S_OK;
}

}  // namespace StandIn
