/*
 * Replaces the status, notifications, frame and child DTMs with in-memory versions, and turns
 * failures into text that tests can compare. Tests steer the fakes through public fields such as
 * state, refused and stores, and read the effects back from told and parameters.
 */
#pragma once

#include <gtest/gtest.h>

#include <map>
#include <string>
#include <vector>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/IContainerServices.h"
#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/IDTMStatus.h"
#include "interfaces/FdtDtm.h"
#include "platform/text/Format.h"

/// "530 10" for code 530 with the message "10"; empty when the action succeeds.
template <typename Action>
std::string Failure(Action action) {
  try {
    action();
    return {};
  } catch (const CBaseException& failure) {
    // The space stays when the message is empty, so a bare code 523 reads "523 ". Exceptions of
    // other types pass through to the test framework.
    return Format(u"%d %s", failure.GetErrorCode(), failure.GetMessage()).ToUtf8();
  }
}

struct FakeStatus : IDTMStatus {
  DtmState GetState() const override { return state; }
  void SetState(DtmState next, const Text&) override { state = next; }
  void VerifyCondition(DtmCallCondition call) const override {
    // Only the one call named in refused fails, with code 525.
    if (call == refused) throw CBaseException(Here(), 525);
  }
  EDataSetState GetDataSetState() const override { return kDataSetDefault; }
  void SetDataSetState(EDataSetState) override {}
  bool GetIsModifiedInDevice() const override { return false; }
  void SetIsModifiedInDevice(bool) override {}
  Text GetDtmTag() const override { return u"Pump 1"; }
  Text GetSystemTag() const override { return u"Plant/DTM7"; }
  bool IsFdtVersion121() const override { return false; }

  DtmState state = DtmState::Running;
  DtmCallCondition refused = DtmCallCondition::PersistInitNew;
};

struct FakeNotification : IDTMNotification {
  void SignalError(const Text& message) override { told.push_back("error: " + message.ToUtf8()); }
  void SignalProgress(const Text&, std::uint16_t, bool) override {}
  void SignalPrint(std::int32_t, bool) override {}
  void SignalFunctionFinished(const Text& invokeId, bool success) override {
    told.push_back(invokeId.ToUtf8() + (success ? ": done" : ": failed"));
  }

  std::vector<std::string> told;
};

/// Another DTM of the project.
struct FakeChild : ComObject<IDtmParameter> {
  explicit FakeChild(Text parameters) : parameters(std::move(parameters)) {}
  HRESULT GetParameters(const Text&, Text* out) override { return *out = parameters, S_OK; }
  HRESULT SetParameters(const Text&, const Text& in, VARIANT_BOOL* accepted) override {
    // Storing and accepting are separate switches, so a child can report success and still keep
    // its old parameters.
    if (stores) parameters = in;
    *accepted = accepts ? VARIANT_TRUE : VARIANT_FALSE;
    return S_OK;
  }

  Text parameters;
  bool accepts = true;
  bool stores = true;
};

struct FakeFrame : IContainerServices {
  // Each child handed out must have been given back by now, so users of the frame have to be
  // finished before it is destroyed.
  ~FakeFrame() override { EXPECT_EQ(handedOut, 0); }
  Text UserDialog(const Text&) override { return {}; }
  ComPtr<IDispatch> GetDTMForSystemTag(const Text& systemTag) override {
    const auto child = children.find(systemTag);
    // An unknown tag gives an empty pointer and is not counted, so it needs no release.
    if (child == children.end()) return {};
    ++handedOut;
    return child->second;
  }
  // The tag is ignored and only the balance counts; one release too many returns false.
  bool ReleaseDTMForSystemTag(const Text&) override { return --handedOut >= 0; }
  std::vector<Text> GetLinkedDTMs(const Text&, const Text&) override {
    std::vector<Text> tags;
    // The map is sorted, so tags come in order of their text, not of insertion.
    for (const auto& child : children) tags.push_back(child.first);
    return tags;
  }

  std::map<Text, ComPtr<IDispatch>> children;
  int handedOut = 0;
};
