#include "frame/DtmMethods.h"

#include <algorithm>

#include "interfaces/DtmInterfaces.h"

namespace StandIn {

namespace {

/// One parameter of a method: takes its value from the words if it is an in-argument, and holds it during the call.
template <typename T>
class Parameter;

template <std::integral T>
class Parameter<T> {
 public:
  Parameter(Frame&, Words& words) {
    const Word word = words.Next();
    value_ = static_cast<T>(word.Is(u"TRUE") ? VARIANT_TRUE : word.Is(u"FALSE") ? VARIANT_FALSE : word.Number());
  }
  T Pass() { return value_; }

 private:
  T value_;
};

template <>
class Parameter<const Text&> {
 public:
  Parameter(Frame&, Words& words) {
    const Word word = words.Next();
    if (!word.Is(u"null")) value_ = word.text;
  }
  const Text& Pass() { return value_; }

 private:
  Text value_;
};

template <>
class Parameter<const Variant&> {
 public:
  Parameter(Frame&, Words& words) {
    const Word word = words.Next();
    if (word.isQuoted) {
      value_ = word.text;
    } else if (word.Is(u"TRUE") || word.Is(u"FALSE")) {
      value_ = Variant::Bool(word.Is(u"TRUE"));
    } else if (!word.Is(u"empty")) {
      value_ = static_cast<std::int32_t>(word.Number());
    }
  }
  const Variant& Pass() { return value_; }

 private:
  Variant value_;
};

/// The frame's interface, or none.
template <std::derived_from<IUnknown> I>
class Parameter<I*> {
 public:
  Parameter(Frame& frame, Words& words) {
    const Word word = words.Next();
    if (word.Is(u"null")) return;
    if (!word.Is(u"frame")) throw RunError(2, u"neither frame nor null: " + word.text);
    value_ = frame.AsContainer().Query<I>();
    if (!value_) value_ = frame.communication.Query<I>();
  }
  I* Pass() { return value_.Get(); }

 private:
  ComPtr<I> value_;
};

template <typename T>
class Parameter<T*> {
 public:
  Parameter(Frame&, Words&) {}
  T* Pass() { return &value_; }

 private:
  T value_{};
};

template <std::derived_from<IUnknown> I>
class Parameter<I**> {
 public:
  Parameter(Frame&, Words&) {}
  ~Parameter() { ComPtr<I>::Attach(value_); }
  I** Pass() { return &value_; }

 private:
  I* value_ = nullptr;
};

void ExpectEnd(const Words& words) {
  if (!words.AtEnd()) throw RunError(2, u"too many arguments");
}

struct Method {
  std::u16string_view interface;
  std::u16string_view name;
  std::function<void(Frame&, Words&)> call;
};

template <typename I, typename... P>
std::function<void(Frame&, Words&)> Caller(const char16_t* name, HRESULT (I::*method)(P...)) {
  return [=](Frame& frame, Words& words) {
    std::tuple<Parameter<P>...> parameters{Parameter<P>(frame, words)...};
    ExpectEnd(words);
    std::apply([&](auto&... parameter) { frame.Call(name, method, parameter.Pass()...); }, parameters);
  };
}

// The frame has to know when its DTM is online.
void SetCommunication(Frame& frame, Words& words) {
  Parameter<IFdtCommunication*> way(frame, words);
  ExpectEnd(words);
  frame.GoOnline(way.Pass());
}

// A data set is named by its file.
void LoadFile(Frame& frame, Words& words) {
  const Text file = words.Next().text;
  ExpectEnd(words);
  frame.Load(file);
}
void SaveFile(Frame& frame, Words& words) {
  const Text file = words.Next().text;
  Parameter<bool> clearDirty(frame, words);
  ExpectEnd(words);
  frame.Save(file, clearDirty.Pass());
}

#define METHOD(INTERFACE, NAME) \
  { u"" #INTERFACE, u"" #NAME, Caller(u"" #NAME, &INTERFACE::NAME) }

/// All that the DTM offers. Of several methods with one name the first needs no interface.
const std::vector<Method>& Methods() {
  static const std::vector<Method> methods = {
      METHOD(IDtm, Environment),
      METHOD(IDtm, InitNew),
      METHOD(IDtm, Config),
      {u"IDtm", u"SetCommunication", SetCommunication},
      METHOD(IDtm, PrepareToRelease),
      METHOD(IDtm, PrepareToReleaseCommunication),
      METHOD(IDtm, ReleaseCommunication),
      METHOD(IDtm, PrepareToDelete),
      METHOD(IDtm, SetLanguage),
      METHOD(IDtm, GetFunctions),
      METHOD(IDtm, InvokeFunctionRequest),
      METHOD(IDtm, PrivateDialogEnabled),
      METHOD(IDtmActiveXInformation, GetActiveXGuid),
      METHOD(IDtmActiveXInformation, GetActiveXProgId),
      METHOD(IDtmInformation, GetInformation),
      METHOD(IDtmInformation2, GetDeviceIdentificationInformation),
      METHOD(IDtmParameter, GetParameters),
      METHOD(IDtmParameter, SetParameters),
      METHOD(IDtmChannel, GetChannels),
      METHOD(IDtmOnlineParameter, CancelAction),
      METHOD(IDtmOnlineParameter, DownloadRequest),
      METHOD(IDtmOnlineParameter, UploadRequest),
      METHOD(IDtmDocumentation, GetDocumentation),
      METHOD(IPersistStreamInit, GetClassID),
      METHOD(IPersistStreamInit, IsDirty),
      {u"IPersistStreamInit", u"Load", LoadFile},
      {u"IPersistStreamInit", u"Save", SaveFile},
      METHOD(IPersistStreamInit, GetSizeMax),
      METHOD(IPersistStreamInit, InitNew),
      METHOD(IFdtEvents, OnChildParameterChanged),
      METHOD(IFdtEvents, OnParameterChanged),
      METHOD(IFdtEvents, OnLockDataSet),
      METHOD(IFdtEvents, OnUnlockDataSet),
      METHOD(IFdtCommunicationEvents, OnAbort),
      METHOD(IFdtCommunicationEvents, OnConnectResponse),
      METHOD(IFdtCommunicationEvents, OnDisconnectResponse),
      METHOD(IFdtCommunicationEvents, OnTransactionResponse),
      METHOD(IDTMBaseServices, CloseRequest),
      METHOD(IDTMBaseServices, GetText),
      METHOD(IDTMBaseServices, LockDataSet),
      METHOD(IDTMBaseServices, UnlockDataSet),
      METHOD(IDTMBaseServices, GetVersionInfo),
      METHOD(IDTMBaseServices, GetDTMInfo),
      METHOD(IDTMBaseServices, GetItem),
      METHOD(IDTMBaseServices, SetItem),
      METHOD(IDTMBaseServices, RegisterActiveXControl),
      METHOD(IDTMBaseServices, UnregisterActiveXControl),
      METHOD(IParameterAccess, GetLayoutDescription),
      METHOD(IParameterAccess, GetViewDataForUser),
      METHOD(IParameterAccess, GetViewData),
      METHOD(IParameterAccess, GetParameterDescription),
      METHOD(IParameterAccess, SetEngineeringValue),
      METHOD(IParameterAccess, ReadRequest),
      METHOD(IParameterAccess, WriteRequest),
      METHOD(IParameterAccess, CancelReadRequests),
      METHOD(IParameterAccess, CancelWriteRequests),
      METHOD(IParameterAccess, ManageEditSession),
      METHOD(IParameterAccess, GetFunctionState),
      METHOD(IParameterAccess, GetViewLayoutDescription),
      METHOD(IUserInteraction, ShowMessage),
      METHOD(IUserInteraction, ShowQuestion),
      METHOD(IMethodInteraction, InvokeMethod),
      METHOD(IMethodInteraction, CancelMethod),
      METHOD(IMethodInteraction, SetMethodResponse),
      METHOD(IObserveUIAccess, GetObserveParameters),
  };
  return methods;
}

#undef METHOD

}  // namespace

void CallDtm(Frame& frame, const Text& method, Words& arguments) {
  const std::size_t dot = method.find(u".");
  const Text interface = dot == Text::npos ? Text() : method.substr(0, dot);
  const Text name = dot == Text::npos ? method : method.substr(dot + 1);
  const auto found = std::ranges::find_if(Methods(), [&](const Method& candidate) {
    return name == candidate.name && (interface.empty() || interface == candidate.interface);
  });
  if (found == Methods().end()) throw RunError(2, u"the DTM has no method " + method);
  found->call(frame, arguments);
}

}  // namespace StandIn
