#include "frame/Frame.h"

#include <algorithm>

#include "frame/Container.h"
#include "frame/Control.h"
#include "frame/DataSetFile.h"
#include "platform/com/Classes.h"
#include "platform/text/Format.h"
#include "platform/xml/Xml.h"

namespace StandIn {

namespace {

/// The first device type of an information document, as a document of its own.
Text FindDeviceType(const Text& information) {
  try {
    const XmlNode type = XmlDocument::Parse(information).SelectSingleNode(u"//fdt:DtmDeviceType");
    return type ? type.Xml() : Text();
  } catch (const XmlParseError&) {
    return {};
  }
}

}  // namespace

Frame::Frame(std::ostream* out)
    : journal(std::make_shared<Journal>(out)),
      communication(new Communication(journal)),
      createDtm([] { return CreateInstance(Text(kDTMCoreProgId)); }),
      container_(new Container(*this)) {}

Frame::~Frame() {
  while (!controls_.empty()) Close(controls_.back()->InvokeId());
  dtm_ = nullptr;
  communication->CloseConnections();
  container_->Disconnect();
}

void Frame::SetVersion121(bool is121) {
  communication->isVersion121 = is121;
  if (is121) {
    missing.erase(IDtmEvents2::IID);
  } else {
    missing.insert(IDtmEvents2::IID);
  }
}

void Frame::BeHelpful() {
  saving = Saving::Inside;
  journal->AllowAll();
  communication->TreatAllWell();
}

ComPtr<IFdtContainer> Frame::AsContainer() const { return container_.Get(); }

void Frame::Create() {
  if (dtm_) throw RunError(2, u"there is a DTM already");
  HRESULT result = S_OK;
  try {
    dtm_ = createDtm();
  } catch (const ComError& e) {
    result = e.Error();
  }
  IUnknown* created = dtm_.Get();
  journal->Answered(u"CreateInstance", result, &created);
  if (Succeeded(result)) return;
  throw RunError(2, Text(u"cannot create ") + kDTMCoreProgId + u": " + ComError(result).ErrorMessage() +
                        u"\nIts module and registration file have to lie beside this program.");
}

bool Frame::Start(const Text& userLevel, const Text& dataSet) {
  Create();
  const HRESULT begun = dataSet.empty() ? Call(u"InitNew", &IPersistStreamInit::InitNew) : Load(dataSet);
  if (Failed(begun)) return false;
  VARIANT_BOOL accepted = VARIANT_FALSE;
  Call(u"Environment", &IDtm::Environment, kSystemTag, AsContainer().Get(), &accepted);
  if (accepted == VARIANT_TRUE && dataSet.empty()) {
    Text information;
    Call(u"GetInformation", &IDtmInformation::GetInformation, &information);
    accepted = VARIANT_FALSE;
    Call(u"InitNew", &IDtm::InitNew, FindDeviceType(information), &accepted);
  }
  if (accepted != VARIANT_TRUE) return false;
  accepted = VARIANT_FALSE;
  const Text user = Format(
      u"<?xml version='1.0'?><FDT xmlns='x-schema:FDTUserInformationSchema.xml'><FDTUserInformation"
      u" userName='User' userLevel='%s' administrator='0' oemService='0'/></FDT>",
      userLevel);
  Call(u"Config", &IDtm::Config, user, &accepted);
  return accepted == VARIANT_TRUE;
}

bool Frame::SetNodeAddress(std::uint8_t address) {
  const Text parameters = Format(
      u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
      u"<DtmDevice><ExportedVariables><fdt:DtmVariables><fdt:DtmVariable name='Vfd.0.Address'><fdt:Value>"
      u"<fdt:Variant dataType='int'><fdt:NumberData number='%u'/></fdt:Variant>"
      u"</fdt:Value></fdt:DtmVariable></fdt:DtmVariables></ExportedVariables></DtmDevice></FDT>",
      address);
  VARIANT_BOOL accepted = VARIANT_FALSE;
  Call(u"SetParameters", &IDtmParameter::SetParameters, {}, parameters, &accepted);
  return accepted == VARIANT_TRUE;
}

void Frame::GoOnline(IFdtCommunication* way) {
  VARIANT_BOOL accepted = VARIANT_FALSE;
  Call(u"SetCommunication", &IDtm::SetCommunication, way, &accepted);
  if (accepted == VARIANT_TRUE) isOnline_ = true;
}

void Frame::GoOffline(const std::function<void()>& next) {
  const std::size_t before = journal->Lines().size();
  if (!Ask(u"PrepareToReleaseCommunication", &IDtm::PrepareToReleaseCommunication)) return next();
  Await(u"OnPreparedToReleaseCommunication", before, [this, next] {
    if (Ask(u"ReleaseCommunication", &IDtm::ReleaseCommunication)) {
      isOnline_ = false;
      communication->CloseConnections();
    }
    next();
  });
}

void Frame::Stop() {
  if (host && !host->CloseAll()) return;
  const auto release = [this] {
    const std::size_t before = journal->Lines().size();
    if (!Ask(u"PrepareToRelease", &IDtm::PrepareToRelease)) return Release();
    Await(u"OnPreparedToRelease", before, [this] { Release(); });
  };
  isOnline_ ? GoOffline(release) : release();
}

void Frame::Release() {
  if (!dtm_) throw RunError(2, u"there is no DTM");
  isOnline_ = false;
  const std::uint32_t left = dtm_.Detach()->Release();
  journal->Answered(u"Release", S_OK, &left);
}

bool Frame::Transfer(const char16_t* name,
                     HRESULT (IDtmOnlineParameter::*request)(const Text&, const Text&, VARIANT_BOOL*),
                     const char16_t* event) {
  constexpr std::uint32_t kLongerThanTheDtmWaits = 60000;  // for a device that does not answer
  const std::size_t before = journal->Lines().size();
  VARIANT_BOOL accepted = VARIANT_FALSE;
  Call(name, request, u"transfer", {}, &accepted);
  return accepted == VARIANT_TRUE && WaitForEvent(event, before, kLongerThanTheDtmWaits).ends_with(u" TRUE");
}

Text Frame::WaitForEvent(const char16_t* event, std::size_t from, std::uint32_t silence) {
  for (std::size_t seen = from;; seen = journal->Lines().size()) {  // a slow device takes its time
    if (const auto line = journal->WaitFor(Text(u"frame < ") + event + u" ", from, silence)) return *line;
    if (journal->Lines().size() == seen) throw RunError(1, Text(event) + u" did not come");
  }
}

void Frame::Await(const char16_t* event, std::size_t from, const std::function<void()>& next) {
  // When a thread of the DTM waits for the end of the present call, the event waits for that thread. So it does under
  // a question, whose own loop would run a wait that is merely posted.
  if (CoGetCurrentLogicalThreadId() != home_ || communication->IsAnswering() || openQuestions_ > 0) {
    awaited_.push_back({event, from, next});
    return GoOnIfPrepared();
  }
  WaitForEvent(event, from);
  if (dtm_) next();
}

void Frame::GoOnIfPrepared() {
  std::erase_if(awaited_, [this](const Awaited& awaited) {
    if (!journal->WaitFor(Text(u"frame < ") + awaited.event + u" ", awaited.from, 0)) return false;
    loop_.Post([this, next = awaited.next] {
      if (dtm_) next();
    });
    return true;
  });
}

HRESULT Frame::Load(const Text& file) {
  const auto stream = DataSetFile::Open(file);
  if (!stream) throw RunError(2, u"cannot open " + file);
  return Call(u"Load", &IPersistStreamInit::Load, stream.Get());
}

HRESULT Frame::Save(const Text& file, bool clearDirty) {
  const auto stream = DataSetFile::Create(file);
  const HRESULT result = Call(u"Save", &IPersistStreamInit::Save, stream.Get(), clearDirty);
  const bool isSaved = Succeeded(result) && stream->Keep();
  if (display) display->OnSaved(isSaved);
  return Succeeded(result) && !isSaved ? E_FAIL : result;
}

bool Frame::SaveForDtm() {
  if (!dtm_) return false;  // let go of, and still at work
  const auto save = [this] {
    if (saving == Saving::Full) return Succeeded(Save(u"full"));
    if (!projectFile.empty()) return Succeeded(Save(projectFile));
    return Succeeded(Call(u"Save", &IPersistStreamInit::Save, CreateMemoryStream().Get(), true));
  };
  if (saving != Saving::Later) return save();
  loop_.Post([this, save] {
    if (dtm_) save();
  });
  return true;
}

void Frame::Open(const Text& progId, bool wantsDataSet) {
  const ComPtr<IUnknown> dtm = Dtm<IUnknown>();
  const ComPtr<Control> control(new Control(progId, wantsDataSet, journal));
  controls_.push_back(control);
  VARIANT_BOOL accepted = VARIANT_FALSE;
  control->Init(progId, {}, dtm.Get(), &accepted);
}

bool Frame::IsOpen(const Text& invokeId) const {
  return (host && host->IsOpen(invokeId)) ||
         std::ranges::any_of(controls_, [&](const auto& control) { return control->InvokeId() == invokeId; });
}

bool Frame::Close(const Text& invokeId) {
  const auto found = std::ranges::find(controls_, invokeId, [](const auto& control) { return control->InvokeId(); });
  if (found == controls_.end()) return host && host->Close(invokeId);
  const ComPtr<Control> control = *found;
  controls_.erase(found);
  VARIANT_BOOL closed = VARIANT_FALSE;
  control->PrepareToRelease(&closed);
  return true;
}

}  // namespace StandIn
