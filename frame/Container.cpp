/*
 * Answers the DTM's requests whose answer takes some work. A method wraps that work in a function
 * of the frame and hands it to Ask, which empties the answer, tells the journal and runs the work
 * only when the journal does not refuse and the frame is still connected. So the work may use the
 * frame unchecked, and a refused call leaves an empty answer behind. QueryInterface stands apart:
 * it hides the interfaces that the frame lists as missing.
 */
#include "frame/Container.h"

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
  // A message that cannot be parsed, or whose default is absent or empty, gets this button.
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

HRESULT Container::OpenActiveXControlRequest(const Text& tag, const Text& functionCall, VARIANT_BOOL* opened) {
  // Read before Ask, which empties the answer first; read within the work it would be false every
  // time. Without a host the opening counts as done.
  const VARIANT_BOOL preset = opened ? *opened : VARIANT_FALSE;
  const auto open = [&](Frame& frame) {
    return !frame.host || frame.host->Open(functionCall) ? preset : VARIANT_FALSE;
  };
  return Ask(opened, open, u"OpenActiveXControlRequest", tag, functionCall);
}

HRESULT Container::CloseActiveXControlRequest(const Text& invokeId, VARIANT_BOOL* closed) {
  const VARIANT_BOOL preset = closed ? *closed : VARIANT_FALSE;
  const auto close = [&](Frame& frame) { return frame.Close(invokeId) ? preset : VARIANT_FALSE; };
  return Ask(closed, close, u"CloseActiveXControlRequest", invokeId);
}

HRESULT Container::UserDialog(const Text& tag, const Text& message, Text* answer) {
  const auto press = [&](Frame& frame) {
    ++frame.openQuestions_;
    Text button = frame.display ? frame.display->Ask(message) : frame.pressedButton;
    --frame.openQuestions_;
    // An empty button, from the display or from pressedButton, falls back on the message's own
    // default.
    if (button.empty()) button = SuggestedButton(message);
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
    // GetChildNodes lists the child from now on, but it has no DTM yet, so GetDtmForSystemTag
    // fails for its tag.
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
    // The temporary pointer holds a reference of its own, and Detach passes it to the caller, who
    // has to release it.
    return child == frame.children.end() ? nullptr : ComPtr<IDispatch>(child->second).Detach();
  };
  const HRESULT result = Ask(dtm, find, u"GetDtmForSystemTag", tag);
  // Ask fails on a null pointer, so dtm is followed only when there is something behind it.
  return Succeeded(result) && !*dtm ? E_FAIL : result;
}

}  // namespace StandIn
