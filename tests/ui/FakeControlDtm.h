/*
 * Stands in for a device's DTM by answering from public fields that a test fills. Plain questions
 * copy a field through Give and leave no trace, while registrations, locks, requests and changes
 * go through Note, which adds a line to the log. Requests are only noted: nothing is read, written
 * or reported back, so a test must change the fields and notify the control itself.
 */
#pragma once

#include <map>
#include <vector>

#include "dtm/foundation/Conversions.h"
#include "interfaces/DtmInterfaces.h"

/// A DTM that answers what a test has put into it, and notes what is asked of it.
class FakeControlDtm : public ComObject<IDTMBaseServices, IParameterAccess> {
 public:
  // What GetParameterDescription answers. The defaults stand for a parameter the test has not set:
  // no kind, and an element without attributes.
  struct Description {
    std::int32_t kind = kNoDescription;
    Text controlData = u"<ControlData />";
  };

  Text info = u"<DTMInfo name='VXM' state='Online' userLevel='planningEngineer' isPrivateDialogEnabled='1'/>";
  bool grantsDataSet = true;
  std::map<Text, Text> texts;
  std::map<Text, Variant> items;
  std::map<std::uint32_t, Description> parameters;
  Text layout, viewData;
  std::map<std::uint32_t, Text> viewLayouts;
  /// The answer to every value.
  Text refusal;
  /// The calls that change something, such as "write 5".
  std::vector<Text> calls;

  HRESULT CloseRequest(const Text& invokeId) override { return Note(u"close " + invokeId); }
  HRESULT GetText(const Text& key, Text* text) override {
    // A key without a text comes back marked, such as "##BUTTON_X" for "BUTTON_X", so that a
    // missing text can be told from one that a test has set.
    return Give(text, texts.contains(key) ? texts[key] : u"##" + key);
  }
  HRESULT LockDataSet(VARIANT_BOOL* locked) override { return Note(u"lock", locked); }
  HRESULT UnlockDataSet(VARIANT_BOOL* unlocked) override { return Note(u"unlock", unlocked); }
  HRESULT GetVersionInfo(Text*) override { return E_NOTIMPL; }
  HRESULT GetDTMInfo(Text* document) override { return Give(document, info); }
  // Asking for an unknown name succeeds with an empty value, and the lookup adds that name to the
  // map. Parameters and view layouts behave alike.
  HRESULT GetItem(const Text& name, Variant* value) override { return Give(value, items[name]); }
  HRESULT SetItem(const Text& name, const Variant& value, VARIANT_BOOL* accepted) override {
    return Note(name + u" " + value.ToText(), accepted);
  }
  HRESULT RegisterActiveXControl(const Text& progId, const Text& invokeId, IUnknown*, VARIANT_BOOL,
                                 VARIANT_BOOL* granted) override {
    *granted = CConversions::ToVariantBool(grantsDataSet);
    // Noted and successful even if the data set is refused; only the granted flag tells the
    // difference.
    return Note(u"register " + progId + u" " + invokeId);
  }
  HRESULT UnregisterActiveXControl(const Text& invokeId, VARIANT_BOOL unlock, VARIANT_BOOL* done) override {
    return Note(u"unregister " + invokeId + (unlock ? u" and unlock" : u""), done);
  }

  HRESULT GetLayoutDescription(const Text&, std::int32_t, Text* result) override { return Give(result, layout); }
  HRESULT GetViewLayoutDescription(const Text&, std::int32_t, std::int32_t viewId, Text* result) override {
    return Give(result, viewLayouts[viewId]);
  }
  HRESULT GetViewDataForUser(const Text&, std::int32_t, std::int32_t, Text* data) override {
    return Give(data, viewData);
  }
  HRESULT GetViewData(std::int32_t, const Text&, Text* data) override { return Give(data, viewData); }
  HRESULT GetParameterDescription(std::int32_t, std::int32_t id, std::int32_t* kind, Text* controlData) override {
    *kind = parameters[id].kind;
    return Give(controlData, parameters[id].controlData);
  }
  // A refusal travels in the error text, not in the result, which is a success either way. The
  // value is noted but not stored, so the parameter's description still holds the old one.
  HRESULT SetEngineeringValue(std::int32_t, std::int32_t id, const Text& value, Text* error) override {
    *error = refusal;
    return Note(u"set " + CConversions::ToString(id) + u" " + value);
  }
  HRESULT ReadRequest(std::int32_t, const Text&, std::int32_t id, VARIANT_BOOL, VARIANT_BOOL* queued) override {
    return Note(u"read " + CConversions::ToString(id), queued);
  }
  HRESULT WriteRequest(std::int32_t, const Text&, std::int32_t id, VARIANT_BOOL, VARIANT_BOOL* queued) override {
    return Note(u"write " + CConversions::ToString(id), queued);
  }
  HRESULT CancelReadRequests(const Text&, VARIANT_BOOL, VARIANT_BOOL* done) override {
    return Note(u"cancel reads", done);
  }
  HRESULT CancelWriteRequests(const Text&, VARIANT_BOOL, VARIANT_BOOL* done) override {
    return Note(u"cancel writes", done);
  }
  HRESULT ManageEditSession(std::int32_t, std::int32_t command, const Text& text, VARIANT_BOOL* result) override {
    *result = VARIANT_FALSE;
    // The text follows after a blank even when it is empty, so such a note ends in a blank. The
    // result stays false for a derived class to change.
    return Note(u"command " + CConversions::ToString(command) + u" " + text);
  }
  HRESULT GetFunctionState(const Text&, std::int32_t*) override { return E_NOTIMPL; }

 protected:
  // T comes from the result pointer alone, because type_identity_t keeps the value out of the
  // deduction. So a literal or another convertible value can be given for a Text without naming
  // the type.
  template <typename T>
  static HRESULT Give(T* result, const std::type_identity_t<T>& value) {
    *result = value;
    return S_OK;
  }
  // With an answer pointer it also reports true through it. Callers whose answer may be something
  // else set it themselves and pass none.
  HRESULT Note(const Text& call, VARIANT_BOOL* answer = nullptr) {
    calls.push_back(call);
    return answer ? Give(answer, VARIANT_TRUE) : S_OK;
  }
};
