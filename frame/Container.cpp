#include "frame/Container.h"

#include "platform/com/Proxy.h"
#include "platform/text/Format.h"
#include "platform/xml/Xml.h"

namespace StandIn {

namespace {

VARIANT_BOOL Flag(bool value) { return value ? VARIANT_TRUE : VARIANT_FALSE; }

/// What a user who only confirms answers.
Text SuggestedButton(const Text& message) {
  try {
    const XmlNode button = XmlDocument::Parse(message).SelectSingleNode(u"//@messageDefault");
    if (button && !button.Value().empty()) return button.Value();
  } catch (const XmlParseError&) {
  }
  return u"buttonOk";
}

}  // namespace

HRESULT Container::QueryInterface(const GUID& iid, void** object) {
  if (object && frame_ && frame_->missing.contains(iid)) {
    *object = nullptr;
    return E_NOINTERFACE;
  }
  return ComObject::QueryInterface(iid, object);
}

HRESULT Container::SaveRequest(const Text& tag, VARIANT_BOOL* accepted) {
  return Ask(
      accepted, [](Frame& frame) { return Flag(frame.SaveForDtm()); }, u"SaveRequest", tag);
}

HRESULT Container::GetXMLSchemaPath(Text* folder) {
  return Ask(
      folder, [](Frame& frame) { return frame.schemaFolder; }, u"GetXMLSchemaPath");
}

HRESULT Container::CloseActiveXControlRequest(const Text& invokeId, VARIANT_BOOL* closed) {
  const VARIANT_BOOL preset = closed ? *closed : VARIANT_FALSE;
  const auto close = [&](Frame& frame) { return frame.Close(invokeId) ? preset : VARIANT_FALSE; };
  return Ask(closed, close, u"CloseActiveXControlRequest", invokeId);
}

HRESULT Container::UserDialog(const Text& tag, const Text& message, Text* answer) {
  const auto press = [&](Frame& frame) {
    const Text button = frame.pressedButton.empty() ? SuggestedButton(message) : frame.pressedButton;
    return Format(
        u"<?xml version='1.0'?><FDT xmlns='x-schema:FDTUserMessageSchema.xml'>"
        u"<FDTUserMessage resultMessage='%s'/></FDT>",
        button);
  };
  return Ask(answer, press, u"UserDialog", tag, message);
}

HRESULT Container::GetChildNodes(const Text& tag, const Text& channelPath, Text* children) {
  const auto list = [](Frame& frame) {
    Text tags;
    for (const auto& [child, dtm] : frame.children) tags += Format(u"<DtmSystemTag systemTag='%s'/>", child);
    return u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMSystemTagListSchema.xml'><DtmSystemTagList>" + tags +
           u"</DtmSystemTagList></FDT>";
  };
  return Ask(children, list, u"GetChildNodes", tag, channelPath);
}

HRESULT Container::CreateChild(const Text& child, const Text& channelPath, Text* childTag) {
  const auto create = [](Frame& frame) {
    const Text tag = Format(u"%s.%u", Frame::kSystemTag, frame.children.size() + 1);
    frame.children[tag] = nullptr;
    return tag;
  };
  return Ask(childTag, create, u"CreateChild", child, channelPath);
}

HRESULT Container::DeleteChild(const Text& child, const Text& channelPath, VARIANT_BOOL* deleted) {
  return Ask(
      deleted, [&](Frame& frame) { return Flag(frame.children.erase(child) > 0); }, u"DeleteChild", child, channelPath);
}

HRESULT Container::GetDtmForSystemTag(const Text& tag, IDispatch** dtm) {
  const auto find = [&](Frame& frame) -> IDispatch* {
    const auto child = frame.children.find(tag);
    return child == frame.children.end() ? nullptr : ComPtr<IDispatch>(child->second).Detach();
  };
  const HRESULT result = Ask(dtm, find, u"GetDtmForSystemTag", tag);
  return Succeeded(result) && !*dtm ? E_FAIL : result;
}

namespace {

struct ContainerProxy : Proxy<IFdtContainer> {
  using I = IFdtContainer;
  HRESULT SaveRequest(const Text& tag, VARIANT_BOOL* accepted) override { return Call(&I::SaveRequest, tag, accepted); }
  HRESULT LockDataSet(const Text& tag, VARIANT_BOOL* locked) override { return Call(&I::LockDataSet, tag, locked); }
  HRESULT UnlockDataSet(const Text& tag, VARIANT_BOOL* unlocked) override {
    return Call(&I::UnlockDataSet, tag, unlocked);
  }
  HRESULT GetXMLSchemaPath(Text* folder) override { return Call(&I::GetXMLSchemaPath, folder); }
};
const ProxyClass<ContainerProxy> containerProxy;

struct EventsProxy : Proxy<IDtmEvents> {
  using I = IDtmEvents;
  HRESULT OnParameterChanged(const Text& tag, const Text& parameter) override {
    return Call(&I::OnParameterChanged, tag, parameter);
  }
  HRESULT OnErrorMessage(const Text& tag, const Text& message) override {
    return Call(&I::OnErrorMessage, tag, message);
  }
  HRESULT OnProgress(const Text& tag, const Text& title, std::uint16_t percent, VARIANT_BOOL show) override {
    return Call(&I::OnProgress, tag, title, percent, show);
  }
  HRESULT OnUploadFinished(const Text& invokeId, VARIANT_BOOL success) override {
    return Call(&I::OnUploadFinished, invokeId, success);
  }
  HRESULT OnDownloadFinished(const Text& invokeId, VARIANT_BOOL success) override {
    return Call(&I::OnDownloadFinished, invokeId, success);
  }
  HRESULT OnApplicationClosed(const Text& invokeId) override { return Call(&I::OnApplicationClosed, invokeId); }
  HRESULT OnFunctionChanged(const Text& tag) override { return Call(&I::OnFunctionChanged, tag); }
  HRESULT OnChannelFunctionChanged(const Text& path) override { return Call(&I::OnChannelFunctionChanged, path); }
  HRESULT OnPrint(const Text& tag, const Text& functionCall) override { return Call(&I::OnPrint, tag, functionCall); }
  HRESULT OnNavigation(const Text& tag) override { return Call(&I::OnNavigation, tag); }
  HRESULT OnOnlineStateChanged(const Text& tag, VARIANT_BOOL online) override {
    return Call(&I::OnOnlineStateChanged, tag, online);
  }
  HRESULT OnPreparedToRelease(const Text& tag) override { return Call(&I::OnPreparedToRelease, tag); }
  HRESULT OnPreparedToReleaseCommunication(const Text& tag) override {
    return Call(&I::OnPreparedToReleaseCommunication, tag);
  }
  HRESULT OnInvokedFunctionFinished(const Text& invokeId, VARIANT_BOOL success) override {
    return Call(&I::OnInvokedFunctionFinished, invokeId, success);
  }
  HRESULT OnScanResponse(const Text& invokeId, const Text& result) override {
    return Call(&I::OnScanResponse, invokeId, result);
  }
};
const ProxyClass<EventsProxy> eventsProxy;

struct Events2Proxy : Proxy<IDtmEvents2> {
  HRESULT OnStateChanged(const Text& tag, const Text& transition) override {
    return Call(&IDtmEvents2::OnStateChanged, tag, transition);
  }
};
const ProxyClass<Events2Proxy> events2Proxy;

struct ActiveXProxy : Proxy<IFdtActiveX> {
  HRESULT OpenActiveXControlRequest(const Text& tag, const Text& functionCall, VARIANT_BOOL* opened) override {
    return Call(&IFdtActiveX::OpenActiveXControlRequest, tag, functionCall, opened);
  }
  HRESULT CloseActiveXControlRequest(const Text& invokeId, VARIANT_BOOL* closed) override {
    return Call(&IFdtActiveX::CloseActiveXControlRequest, invokeId, closed);
  }
};
const ProxyClass<ActiveXProxy> activeXProxy;

struct DialogProxy : Proxy<IFdtDialog> {
  HRESULT UserDialog(const Text& tag, const Text& message, Text* answer) override {
    return Call(&IFdtDialog::UserDialog, tag, message, answer);
  }
};
const ProxyClass<DialogProxy> dialogProxy;

struct TopologyProxy : Proxy<IFdtTopology> {
  using I = IFdtTopology;
  HRESULT GetChildNodes(const Text& tag, const Text& channelPath, Text* children) override {
    return Call(&I::GetChildNodes, tag, channelPath, children);
  }
  HRESULT CreateChild(const Text& child, const Text& channelPath, Text* childTag) override {
    return Call(&I::CreateChild, child, channelPath, childTag);
  }
  HRESULT DeleteChild(const Text& child, const Text& channelPath, VARIANT_BOOL* deleted) override {
    return Call(&I::DeleteChild, child, channelPath, deleted);
  }
  HRESULT GetDtmForSystemTag(const Text& tag, IDispatch** dtm) override {
    return Call(&I::GetDtmForSystemTag, tag, dtm);
  }
  HRESULT ReleaseDtmForSystemTag(const Text& tag, VARIANT_BOOL* released) override {
    return Call(&I::ReleaseDtmForSystemTag, tag, released);
  }
};
const ProxyClass<TopologyProxy> topologyProxy;

struct AuditTrailProxy : Proxy<IDtmAuditTrailEvents> {
  using I = IDtmAuditTrailEvents;
  HRESULT OnStartTransaction(const Text& tag, VARIANT_BOOL* started) override {
    return Call(&I::OnStartTransaction, tag, started);
  }
  HRESULT OnAuditTrailEvent(const Text& tag, const Text& event) override {
    return Call(&I::OnAuditTrailEvent, tag, event);
  }
  HRESULT OnEndTransaction(const Text& tag, VARIANT_BOOL* ended) override {
    return Call(&I::OnEndTransaction, tag, ended);
  }
};
const ProxyClass<AuditTrailProxy> auditTrailProxy;

struct ScanResponseProxy : Proxy<IScanResponseEvents> {
  HRESULT OnScanResponse(const Text& invokeId, const Text& result) override {
    return Call(&IScanResponseEvents::OnScanResponse, invokeId, result);
  }
};
const ProxyClass<ScanResponseProxy> scanResponseProxy;

struct ExplorerViewProxy : Proxy<IExplorerViewHost> {
  using I = IExplorerViewHost;
  HRESULT ExplorerViewCall7(const Text& a, const Text& b) override { return Call(&I::ExplorerViewCall7, a, b); }
  HRESULT ExplorerViewCall9(const Text& a, const Text& b) override { return Call(&I::ExplorerViewCall9, a, b); }
  HRESULT ExplorerViewCall10(const Text& a, const Text& b) override { return Call(&I::ExplorerViewCall10, a, b); }
};
const ProxyClass<ExplorerViewProxy> explorerViewProxy;

}  // namespace

}  // namespace StandIn
