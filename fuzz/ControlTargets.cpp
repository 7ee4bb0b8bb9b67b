/*
 * Feeds arbitrary input into the calls through which a control passes text to the DTM: values
 * typed for parameters, edit session commands and requests for view data. Each Target joins a name
 * to a function that handles one input. A refusal is a valid outcome; Check states what must hold
 * all the same. TypedText reuses one set of parameters and resets each before use, EditSession
 * starts from a renewed Dtm, and ControlList works on the shared one.
 */
#include "dtm/DeviceModel/parameters/FFValueArray.h"
#include "dtm/DeviceModel/parameters/ParameterFactory.h"
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/stores/VirtualMemory.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/XMLLoader.h"
#include "fuzz/Dtm.h"
#include "fuzz/Target.h"
#include "interfaces/DtmInterfaces.h"
#include "interfaces/EditSessionCommands.h"

// What the user types, and the documents that the controls hand in.

namespace {

/// A store with a parameter of each type that can be typed into.
struct ParametersOfAllTypes {
  ParametersOfAllTypes() {
    const CParameterFactory factory(store, nullptr);
    // Tries each code from 0 to 255 and skips those that FindValueType does not know, so a new
    // type is covered without a change here.
    for (int code = 0; code < 256; ++code) {
      const auto type = static_cast<EValueType>(code);
      if (!FindValueType(code)) continue;
      for (const ETimeKind kind : {ETimeKind::DateAndTime, ETimeKind::Clock, ETimeKind::DaysAndClock}) {
        const auto options = std::make_shared<CParameterOptions>(CParameterOptions{
            .timeKind = kind,
            .possibleValues = {{0, u"zero", {}}, {1, u"one", {}}, {2, u"two", {}}, {4, u"four", {}}}});
        // One more than the current count, so the ids stay distinct within the store.
        const auto id = static_cast<ParameterId>(store.GetParameterCount() + 1);
        if (CPrimitiveParameter* added = factory.Create(id, u"", type, 8, options)) parameters.push_back(added);
        // The kind of time matters to ETime alone; other types leave after the first round and are
        // not added three times.
        if (type != ETime) break;
      }
    }
  }
  CVirtualMemory store{nullptr, u"", false};
  std::vector<CPrimitiveParameter*> parameters;
};

const Target typedText("TypedText", [](std::string_view input) {
  // Built with the first input and kept for all later ones.
  static const ParametersOfAllTypes all;
  const Text typed = ToText(input);
  for (CPrimitiveParameter* parameter : all.parameters) {
    const auto bytes = [&] { return CConversions::ToHexString(parameter->GetRawValue()); };
    const Text type = GetValueTypeName(parameter->GetValueType());
    // Back to zero bytes, so the result does not depend on what an earlier input left behind.
    parameter->SetRawValue(std::vector<std::uint8_t>(parameter->GetRawSize()));
    const Text before = bytes();
    Text message;
    if (!parameter->SetFromEngineeringValue(typed, message)) {
      // A refusal must leave the bytes as they were and give the user a reason.
      Check(bytes() == before && !message.empty(), type + u": refused, but changed or without a reason");
      continue;
    }
    if (parameter->GetValueType() == EBoolean) continue;  // shown in words, typed as a number
    // What was typed may differ from what is shown, so only the shown form has to be stable: if
    // "007" is shown as "7", then "7" must be accepted and shown as "7" again.
    const Text shown = parameter->GetEngineeringValue();
    Check(parameter->SetFromEngineeringValue(shown, message), type + u": shown, but refused: " + shown);
    Check(parameter->GetEngineeringValue() == shown, type + u": typed again, shown otherwise: " + shown);
  }
});

/// The first line says which command it is for.
const Target editSession("EditSession", [](std::string_view input) {
  std::int32_t command = 0;
  const Text line = ToText(TakeLine(input));
  // Without a number there is no command to try, and the costlier renewal below is spared.
  if (!Succeeds([&] { command = CConversions::ToInt32(line); })) return;
  Dtm& dtm = Dtm::Renewed();
  const Text text = ToText(input);
  for (const std::int32_t application : {kOfflineApplication, kOnlineApplication}) {
    // Both applications get the same command on the same Dtm, so the second call meets whatever
    // the first has left.
    dtm.Takes(&IParameterAccess::ManageEditSession, application, command, text);
  }
  WaitUntilSettled(10000);
});

const Target controlList("ControlList", [](std::string_view input) {
  Dtm& dtm = Dtm::Get();
  for (const std::int32_t application : {kOfflineApplication, kOnlineApplication}) {
    Text data;
    const HRESULT result = dtm.frame.Dtm<IParameterAccess>()->GetViewData(application, ToText(input), &data);
    // Other results are allowed answers. With S_OK the data must load as XML; it also serves as
    // the message if it does not.
    if (result == S_OK) Check(Succeeds([&] { CXMLLoader().LoadFromString(data); }), data);
  }
});

}  // namespace
