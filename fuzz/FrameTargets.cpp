/*
 * Plays the frame's part towards the DTM: it hands in data sets, documents, function calls and
 * answers made from the input. Two rules recur. What was refused must leave the state as it was,
 * and what was taken must come out the same after another round of writing and reading. Targets
 * that may change values begin with Dtm::Renewed, others share Dtm::Get, and the data set target
 * also builds a DTM of its own from a file. Documents that come out are tested with IsDocument.
 */
#include "dtm/core/DTMBase.h"
#include "dtm/documents/Channel.h"
#include "dtm/documents/ChildBusInformation.h"
#include "dtm/documents/DtmDeviceList.h"
#include "dtm/documents/LinkedDTMList.h"
#include "dtm/documents/UserDialog.h"
#include "dtm/foundation/XMLLoader.h"
#include "fuzz/Dtm.h"
#include "fuzz/Target.h"
#include "interfaces/DtmInterfaces.h"
#include "interfaces/FdtDtm.h"

// What the frame keeps for the DTM, and the documents that it hands in.

namespace {

/// HART and PROFIBUS.
constexpr const char16_t* kBusProtocols[] = {u"036D1498-387B-11D4-86E1-00E0987270B9",
                                             u"036D1499-387B-11D4-86E1-00E0987270B9"};

bool IsDocument(const Text& text) {
  return Succeeds([&] { CXMLLoader().LoadFromString(text); });
}

const Target dataSet("DataSet", [](std::string_view input) {
  // Taken first, as the second DTM that has to give the same values and bytes as the one made from
  // the file.
  Dtm& other = Dtm::Renewed();
  const InputFile file(input);
  Dtm dtm(file.Path());
  // A refused data set is no failure, but the DTM must still be able to start with a new one.
  if (!dtm.isConfigured) {
    return Check(dtm.frame.Dtm<IPersistStreamInit>()->InitNew() == S_OK, u"It cannot begin anew");
  }
  // Read before Save, which publishes the data set, so the comparison below is with the values as
  // they were loaded.
  const Text loaded = dtm.Values();
  const std::string saved = dtm.Save();
  other.Load(saved);
  Check(other.Values() == loaded, u"Not loaded as it was saved");
  // Equal values are not enough: the bytes must match too, which also covers what Values does not
  // show.
  Check(other.Save() == saved, u"Not saved as it was loaded");
  Text document;
  dtm.frame.Dtm<IDtmParameter>()->GetParameters({}, &document);
  // The document that the DTM gives out for its parameters has to be one that it takes back.
  Check(dtm.Takes(&IDtmParameter::SetParameters, Text(), document), u"Its own document is refused: " + document);
});

/// The texts in a data set, one a line: so changes do not end at the lengths that stand before them.
const Target dataSetTexts("DataSetTexts", [](std::string_view input) {
  // Writes a fixed head and then one string for each line, and hands the result to the data set
  // target. The input "a\nb" gives the strings "a" and "b"; a line break at the very end adds no
  // empty string, since nothing is left of the input then.
  const ComPtr<IStream> stream = CreateMemoryStream();
  CStreamWrapper writer(stream);
  writer.WriteString(u"786733B6-1A38-4008-8279-35199C31106C");
  writer.WriteDWORD(1);
  writer.WriteDWORD(3);
  while (!input.empty()) writer.WriteString(ToText(TakeLine(input)));
  const std::uint32_t size = writer.GetDataSize();
  std::string bytes(size, '\0');
  // Writing has left the position at the end, so without this the read would get nothing of what
  // was written.
  stream->Seek(0, StreamOrigin::Start, nullptr);
  stream->Read(bytes.data(), size, nullptr);
  dataSet.run(bytes);
});

const Target parameterDocument("ParameterDocument", [](std::string_view input) {
  Dtm& dtm = Dtm::Renewed();
  // Values includes the buffers that are being edited, so a refused document that got as far as
  // those is noticed.
  const Text before = dtm.Values();
  if (!dtm.Takes(&IDtmParameter::SetParameters, Text(), ToText(input))) {
    return Check(dtm.Values() == before, u"Refused, but changed");
  }
  Text document, again;
  // The input itself may be written in another way than the DTM writes it. So the comparison
  // starts with the DTM's first document: it must be taken, and the next one must be equal to it.
  dtm.frame.Dtm<IDtmParameter>()->GetParameters({}, &document);
  Check(dtm.Takes(&IDtmParameter::SetParameters, Text(), document), document);
  dtm.frame.Dtm<IDtmParameter>()->GetParameters({}, &again);
  Check(again == document, again);
});

const Target deviceType("DeviceType", [](std::string_view input) {
  CDeviceType type;
  // Text that is no device type ends the run here. What follows relies on a type that was read.
  if (!Succeeds([&] { type.ReadFromXML(ToText(input)); })) return;
  const Text written = type.WriteToXML();
  // Compared from the first written form on, because the input may have another order or spacing
  // than the writer.
  Check(CDeviceType(written).WriteToXML() == written, written);
  // Kept apart as single calls so that one that throws does not keep the later ones from running.
  // The calls that add something come last, after those that read what the input holds.
  const std::function<void()> uses[] = {
      [&] { type.GetVerInfo_Name(); },
      [&] { type.GetVerInfo_Date(true); },
      [&] { type.GetManufacturerId(); },
      [&] { type.GetDeviceTypeId(); },
      [&] { type.GetDtmDevTypeIDVersion(); },
      [&] { type.GetDeviceIcon(kGraphicDiagnosis); },
      [&] { type.GetDeviceBitmap(kGraphicNoState); },
      [&] { type.GetDtmDocument(kDocumentHelp, 1033); },
      [&] { Check(IsDocument(type.ExtractSupportedProtocols())); },
      [&] { Check(IsDocument(type.ExtractRequiredProtocols())); },
      [&] { type.AddBusCategory(u"P", u"protocol", kCommunicationBoth); },
      [&] { type.AddDeviceIcon(kGraphicNoState, u"icon.png"); },
      [&] {
        type.AddDtmDocument(kDocumentHelp, 9, {kDocumentFile, u"help", u"help.pdf", {}});
      },
      [&] { type.AddSupportedDataSetFormat(u"id", kSupportFull, u"format"); },
  };
  for (const auto& use : uses) Succeeds(use);
  // Some of the additions above may have been refused halfway; the type must still write a
  // document.
  Check(IsDocument(type.WriteToXML()), type.WriteToXML());
  Text identification;
  // The frame gets the raw input here, not the form written above, so the DTM reads it by its own
  // way. The result is not checked.
  Dtm::Get().frame.Dtm<IDtmInformation2>()->GetDeviceIdentificationInformation(
      ToText(input), u"036D1691-387B-11D4-86E1-00E0987270B9", &identification);
});

const Target userInformation("UserInformation", [](std::string_view input) {
  CUserInfo user;
  // Gives the user known rights first. If the input is refused, these must still hold: a document
  // that fails midway must not leave the user with other rights than before.
  user.LoadFromXML(
      u"<FDT xmlns='x-schema:FDTUserInformationSchema.xml'><FDTUserInformation userName='User' userLevel='maintenance'"
      u" administrator='1' oemService='0'/></FDT>");
  if (Succeeds([&] { user.LoadFromXML(ToText(input)); })) return;
  Check(user.GetUserLevel() == kMaintenance && user.IsAdministrator() && !user.IsOEMService());
});

const Target functionCall("FunctionCall", [](std::string_view input) {
  Dtm& dtm = Dtm::Get();
  const Text call = ToText(input);
  Text functions, id, documentation;
  // Functions are looked at only when the call succeeded and gave a text; having none for this
  // call is permitted.
  if (dtm.frame.Dtm<IDtm>()->GetFunctions(call, &functions) == S_OK && !functions.empty()) Check(IsDocument(functions));
  dtm.frame.Dtm<IDtmActiveXInformation>()->GetActiveXProgId(call, &id);
  dtm.frame.Dtm<IDtmActiveXInformation>()->GetActiveXGuid(call, &id);
  std::int32_t application = 7;
  dtm.frame.Dtm<IParameterAccess>()->GetFunctionState(call, &application);
  dtm.frame.Dtm<IDtmDocumentation>()->GetDocumentation(call, &documentation);
  // An empty text stands for no documentation, and anything else has to be a document.
  Check(documentation.empty() || IsDocument(documentation), documentation);
  dtm.Takes(&IDtm::InvokeFunctionRequest, u"I1", call);
});

const Target channelParameters("ChannelParameters", [](std::string_view input) {
  Dtm& dtm = Dtm::Get();
  const Text protocol = u"P";
  // Both kinds of channel get the same input through two entries, SetChannelParameters and
  // SetParameterXML. For either, a refusal must leave what read returns unchanged.
  for (const auto capability : {kProcessValueChannel, kCommunicationChannel}) {
    const ComPtr<CChannel> channel(new CChannel(capability, {nullptr, dtm.inside.Base().status, dtm.inside.Base().frame,
                                                             dtm.inside.Base().frame, dtm.inside.Base().dataSet}));
    channel->SetChannelId(u"1");
    channel->SetChannelTag(u"first");
    channel->AddSupportedProtocol(protocol, u"protocol");
    const auto read = [&] {
      Text parameters;
      channel->GetChannelParameters({}, protocol, &parameters);
      Check(IsDocument(parameters), parameters);
      return parameters;
    };
    const Text before = read();
    VARIANT_BOOL accepted = VARIANT_FALSE;
    channel->SetChannelParameters({}, protocol, ToText(input), &accepted);
    if (accepted != VARIANT_TRUE) Check(read() == before, read());
    // Read anew, because the first entry may have taken the input and changed the channel.
    // Comparing with the text from before would then fail without cause.
    const Text between = read();
    if (Failed(channel->SetParameterXML(ToText(input)))) Check(read() == between, read());
  }
});

const Target busInformation("BusInformation", [](std::string_view input) {
  for (const auto protocol : kBusProtocols) {
    const auto read = CreateBusInformation(protocol);
    // An input can suit one protocol and not the other, so a refusal goes on to the next.
    if (!Succeeds([&] { read->Parse(ToText(input)); })) continue;
    const auto again = CreateBusInformation(protocol);
    const Text written = read->BuildXml();
    Check(IsDocument(written), written);
    // The written document need not be taken again, but if it is, it must lead to the same text.
    if (Succeeds([&] { again->Parse(written); })) Check(again->BuildXml() == written, written);
  }
});

const Target deviceList("DeviceList", [](std::string_view input) {
  Succeeds([&] {
    const CDtmDeviceList devices(ToText(input));
    // Sets an address on the devices in the list, as one who works with it would, and then looks
    // whether the list still writes a document.
    for (const XmlNode& device : devices.GetDevices()) device.SetAttribute(u"address", u"17");
    Check(IsDocument(devices.GetXML()), devices.GetXML());
  });
});

/// Another DTM of the project, which answers with the input.
const Target childDtm("ChildDtm", [](std::string_view input) {
  // Stands in for the other DTM: it answers a request for its parameters with the input and
  // accepts what is set without keeping it.
  struct Child : ComObject<IDtmParameter> {
    explicit Child(const Text& document) : document(document) {}
    HRESULT GetParameters(const Text&, Text* parameters) override { return *parameters = document, S_OK; }
    HRESULT SetParameters(const Text&, const Text&, VARIANT_BOOL*) override { return S_OK; }
    const Text document;
  };
  Dtm& dtm = Dtm::Get();
  dtm.frame.children = {{u"T2", ComPtr<IDispatch>(new Child(ToText(input)))}};
  for (const auto protocol : kBusProtocols) {
    CLinkedDTMList children(dtm.inside.Base().frame);
    children.Refresh(dtm.frame.kSystemTag, u"T1/1", protocol);
    // Index 0 exists only if the list took the child. The input then serves a second time, as bus
    // information for it.
    if (children.GetCount() > 0) Succeeds([&] { children.ApplyBusInformation(0, ToText(input)); });
    dtm.inside.Base().frame.IsProtocolRequired(u"T2", protocol);
  }
  // The DTM is shared by later inputs and Get does not clear its children, so this one would
  // otherwise stay for them.
  dtm.frame.children.clear();
});

const Target dialogAnswer("DialogAnswer", [](std::string_view input) {
  // Answers the dialog with the input and gives nothing for the rest. The button that comes back
  // is not compared; ShowDialog has to cope with any answer.
  struct Frame : IContainerServices {
    explicit Frame(const Text& answer) : answer(answer) {}
    Text UserDialog(const Text&) override { return answer; }
    ComPtr<IDispatch> GetDTMForSystemTag(const Text&) override { return {}; }
    bool ReleaseDTMForSystemTag(const Text&) override { return false; }
    std::vector<Text> GetLinkedDTMs(const Text&, const Text&) override { return {}; }
    const Text answer;
  } frame(ToText(input));
  CUserDialog(frame).ShowDialog(kMessageQuestion, u"Title", u"Question?", kButtonsYesNo, kDefaultNo);
});

}  // namespace
