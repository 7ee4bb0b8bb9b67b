/*
 * Plays the DTM's side of the talks with a frame, with fixed answers that the tests know by heart.
 * Environment hands it the tag and the container, and events go back through that container, so it
 * has to come before a call that raises one. Communication and control are held from the call that
 * brings them until the one that takes them away, and PrepareToRelease depends on both. Uploads
 * and downloads use threads of their own, to show how the frame deals with calls from elsewhere.
 */
#pragma once

#include "interfaces/DtmInterfaces.h"
#include "interfaces/FdtDtm.h"
#include "platform/com/Apartment.h"
#include "platform/threads/Thread.h"

namespace StandIn {

/// Behaves to its frame like a DTM, and has nothing behind that.
class FakeDtm final : public ComObject<IDtm, IDtmInformation, IPersistStreamInit, IDtmOnlineParameter, IDTMBaseServices,
                                       IParameterAccess> {
 public:
  // Keeps a reference to the container; the tag is sent along with later events.
  HRESULT Environment(const Text& tag, IFdtContainer* container, VARIANT_BOOL* accepted) override {
    tag_ = tag;
    container_ = container;
    return Accept(accepted);
  }
  HRESULT InitNew(const Text& deviceType, VARIANT_BOOL* accepted) override {
    return Answer(accepted, deviceType.find(u"VXM") != Text::npos);
  }
  // Looks for the attribute exactly as written, single quotes included, so another user level is
  // refused.
  HRESULT Config(const Text& user, VARIANT_BOOL* accepted) override {
    return Answer(accepted, user.find(u"userLevel='maintenance'") != Text::npos);
  }
  HRESULT SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* accepted) override {
    communication_ = communication;
    return Accept(accepted);
  }
  // Refuses before Environment, and as long as SetCommunication has not been undone by
  // ReleaseCommunication.
  HRESULT PrepareToRelease(VARIANT_BOOL* accepted) override {
    if (!container_ || communication_) return Answer(accepted, false);
    if (control_) {
      VARIANT_BOOL closed = VARIANT_TRUE;
      // The frame calls UnregisterActiveXControl from within this request, which clears control_
      // before the call returns.
      container_.Query<IFdtActiveX>()->CloseActiveXControlRequest(u"VXMOnline.UICtrl", &closed);
    }
    // Posted rather than called, so that the frame has the answer to PrepareToRelease before the
    // event arrives. The captured pointer keeps this object alive until then.
    loop_.Post([self = ComPtr<IDtm>(this), this] { Events()->OnPreparedToRelease(tag_); });
    return Accept(accepted);
  }
  HRESULT PrepareToReleaseCommunication(VARIANT_BOOL* accepted) override {
    // Unlike OnPreparedToRelease, this event reaches the frame before the method has returned. The
    // communication itself stays held until ReleaseCommunication.
    Events()->OnPreparedToReleaseCommunication(tag_);
    return Accept(accepted);
  }
  HRESULT ReleaseCommunication(VARIANT_BOOL* accepted) override {
    communication_ = nullptr;
    return Accept(accepted);
  }
  HRESULT PrepareToDelete(VARIANT_BOOL* accepted) override { return Accept(accepted); }
  HRESULT SetLanguage(std::int32_t language, VARIANT_BOOL* accepted) override {
    return Answer(accepted, language == 1033);
  }
  // The line break and the tab are there to show how the journal writes such characters in one
  // line.
  HRESULT GetFunctions(const Text&, Text* functions) override {
    *functions = u"<a>\r\n\t</a>";
    return S_OK;
  }
  HRESULT InvokeFunctionRequest(const Text&, const Text&, VARIANT_BOOL* accepted) override { return Accept(accepted); }
  // VARIANT_TRUE is -1, so a plain 1 is refused.
  HRESULT PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* accepted) override {
    return Answer(accepted, enabled == VARIANT_TRUE);
  }

  HRESULT GetInformation(Text* information) override {
    *information = u"<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:DtmDeviceType name='VXM'/></FDT>";
    return S_OK;
  }

  HRESULT GetClassID(GUID* classId) override {
    *classId = u"{5B1E2A60-7C1F-4F0E-9B53-1D3B6E0C4A11}"_guid;
    return S_OK;
  }
  // S_FALSE means that nothing has changed since the last save.
  HRESULT IsDirty() override { return S_FALSE; }
  // The 8 bytes are four UTF-16 units, just the length of the text that Save writes.
  HRESULT Load(IStream* stream) override {
    char16_t bytes[4] = {};
    stream->Read(bytes, 8, nullptr);
    data_ = Text(std::u16string_view(bytes, 4));
    return S_OK;
  }
  HRESULT Save(IStream* stream, bool) override {
    std::uint32_t written = 0;
    stream->Write(data_.c_str(), 8, &written);
    // A stream that takes fewer than 8 bytes makes the save fail with 0x80004005.
    return written == 8 ? S_OK : E_FAIL;
  }
  HRESULT GetSizeMax(std::uint64_t* size) override {
    *size = 8;
    return S_OK;
  }
  HRESULT InitNew() override { return S_OK; }

  HRESULT CancelAction(const Text&, VARIANT_BOOL* canceled) override { return Accept(canceled); }
  HRESULT DownloadRequest(const Text&, const Text&, VARIANT_BOOL* accepted) override {
    // What a DTM must never do.
    const Thread stranger = StartThread([this] { Events()->OnNavigation(tag_); });
    WaitForAny({&stranger.Ended()});
    return Accept(accepted);
  }
  /// Has a worker save, and report its end.
  HRESULT UploadRequest(const Text& invokeId, const Text&, VARIANT_BOOL* accepted) override {
    // A COM pointer belongs to its apartment, so the worker gets the container through this object
    // instead of using container_.
    const auto container = RemoteObject::Of(container_.Get(), IFdtContainer::IID);
    // Captures copies, because the request is answered while the worker may still be running.
    StartThread([container, invokeId, tag = tag_] {
      // Declared first, so that it ends last, after the worker's interface pointers have been
      // released.
      const Apartment apartment;
      ComPtr<IFdtContainer> frame;
      container->GetInterface(IFdtContainer::IID, frame.Receive());
      VARIANT_BOOL saved = VARIANT_FALSE;
      frame->SaveRequest(tag, &saved);
      // Passes on whether the frame did save: a refused SaveRequest ends as FALSE here.
      frame.Query<IDtmEvents>()->OnUploadFinished(invokeId, saved);
    });
    return Accept(accepted);
  }

  HRESULT CloseRequest(const Text&) override { return S_OK; }
  // The prefix makes these texts easy to find, or to rule out, in a journal.
  HRESULT GetText(const Text& key, Text* text) override {
    *text = u"##" + key;
    return S_OK;
  }
  HRESULT LockDataSet(VARIANT_BOOL* locked) override { return Accept(locked); }
  HRESULT UnlockDataSet(VARIANT_BOOL* unlocked) override { return Accept(unlocked); }
  HRESULT GetVersionInfo(Text* version) override {
    *version = nullptr;
    return S_OK;
  }
  // Hands out what Load has read, so that a test can see the stored data come back.
  HRESULT GetDTMInfo(Text* document) override {
    *document = data_;
    return S_OK;
  }
  HRESULT GetItem(const Text& name, Variant* value) override {
    // Another name leaves the value as the caller passed it, and the call still succeeds.
    if (name == u"number") *value = 5;
    return S_OK;
  }
  HRESULT SetItem(const Text&, const Variant& value, VARIANT_BOOL* accepted) override {
    return Answer(accepted, value.IsText());
  }
  HRESULT RegisterActiveXControl(const Text&, const Text&, IUnknown* control, VARIANT_BOOL lock,
                                 VARIANT_BOOL* granted) override {
    control_ = ComPtr<IUnknown>(control).Query<IUpdateUI>();
    // Updates the control before answering, so the journal has this update ahead of the line for
    // RegisterActiveXControl. The control must offer IUpdateUI.
    control_->UpdateUI(1, Variant(u"<DTMInfo state='Online' />"));
    return Answer(granted, lock == VARIANT_TRUE);
  }
  HRESULT UnregisterActiveXControl(const Text&, VARIANT_BOOL unlock, VARIANT_BOOL* done) override {
    // Lets go of the control whatever the unlock flag says; the flag decides the answer alone.
    control_ = nullptr;
    return Answer(done, unlock == VARIANT_TRUE);
  }

  /// Segment 3 is on, the others are off.
  HRESULT GetParameterDescription(std::int32_t, std::int32_t id, std::int32_t*, Text* controlData) override {
    constexpr char16_t kStates[] =
        u"<ChoiceCollection><Choice caption='good' tag='0'/><Choice caption='check' tag='6'/>"
        u"</ChoiceCollection>";
    const struct {
      std::int32_t parameter;
      const char16_t *value, *unit;
    } values[] = {{0x03181000, u"BREMO", u""}, {0x031B900E, u"VXM-8", u""},   {0x031B900F, u"17", u""},
                  {0x031B9010, u"B", u""},     {0x031B9011, u"1.04.02", u""}, {0x05102000, u"Tank farm", u""},
                  {0x0512B000, u"6", u""},     {0x05133000, u" 28.6", u"V"},  {0x0513A000, u"110", u"mA"},
                  {0x0512E000, u"6", u""},     {0x0513F000, u"834", u"mV"},   {0x05144000, u"921", u"mV"},
                  {0x05149000, u"18", u"mV"},  {0x0514E000, u"  1.3", u"µs"}, {0x05155000, u"0", u""},
                  {0x0515C000, u"6", u""},     {0x0517D000, u"0", u""}};
    const char16_t *shown = u"", *shownUnit = u"";
    for (const auto& [parameter, value, unit] : values) {
      // An id that is not in the table leaves both texts empty.
      if (parameter == id) shown = value, shownUnit = unit;
    }
    // Takes bits 12 to 23 of the id: 0x0512B000 gives 0x12B. The bits above them do not count, so
    // ids that differ just there share a code.
    const std::int32_t code = id >> 12 & 0xFFF;
    // These codes get the list of choices, and "0" in place of an empty value, so a state outside
    // the table reads as "good". For other codes an empty value stays empty.
    const bool isState = code == 0x12B || code == 0x155 || code == 0x15C || code == 0x17D;
    *controlData = Text(u"<ControlData value='") + (*shown || !isState ? shown : u"0") + u"' unit='" + shownUnit +
                   u"'>" + (isState ? kStates : u"") + u"</ControlData>";
    return S_OK;
  }
  // From here on the parameter interface is not played: the calls fail with E_NOTIMPL and leave
  // their results untouched.
  HRESULT GetLayoutDescription(const Text&, std::int32_t, Text*) override { return E_NOTIMPL; }
  HRESULT GetViewDataForUser(const Text&, std::int32_t, std::int32_t, Text*) override { return E_NOTIMPL; }
  HRESULT GetViewData(std::int32_t, const Text&, Text*) override { return E_NOTIMPL; }
  HRESULT SetEngineeringValue(std::int32_t, std::int32_t, const Text&, Text*) override { return E_NOTIMPL; }
  HRESULT ReadRequest(std::int32_t, const Text&, std::int32_t, VARIANT_BOOL, VARIANT_BOOL*) override {
    return E_NOTIMPL;
  }
  HRESULT WriteRequest(std::int32_t, const Text&, std::int32_t, VARIANT_BOOL, VARIANT_BOOL*) override {
    return E_NOTIMPL;
  }
  HRESULT CancelReadRequests(const Text&, VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
  HRESULT CancelWriteRequests(const Text&, VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
  HRESULT ManageEditSession(std::int32_t, std::int32_t, const Text&, VARIANT_BOOL*) override { return E_NOTIMPL; }
  HRESULT GetFunctionState(const Text&, std::int32_t*) override { return E_NOTIMPL; }
  HRESULT GetViewLayoutDescription(const Text&, std::int32_t, std::int32_t, Text*) override { return E_NOTIMPL; }

 private:
  // A refusal travels in the flag while the call itself succeeds, so callers have to look at both.
  // The pointer must not be null.
  static HRESULT Answer(VARIANT_BOOL* answer, bool value) {
    *answer = value ? VARIANT_TRUE : VARIANT_FALSE;
    return S_OK;
  }
  static HRESULT Accept(VARIANT_BOOL* answer) { return Answer(answer, true); }
  // Asks the container anew each time, so an event needs Environment to have been called.
  ComPtr<IDtmEvents> Events() const { return container_.Query<IDtmEvents>(); }

  Text tag_;
  Text data_ = u"data";
  ComPtr<IFdtContainer> container_;
  ComPtr<IFdtCommunication> communication_;
  ComPtr<IUpdateUI> control_;
  Dispatcher loop_;
};

}  // namespace StandIn
