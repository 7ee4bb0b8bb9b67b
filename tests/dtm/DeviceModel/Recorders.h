#pragma once

#include <vector>

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/foundation/IDTMNotification.h"
#include "dtm/foundation/IUIManager.h"
#include "platform/text/Format.h"

/// Common services that keep what is logged, as "severity message | detail", and what is registered.
class RecordingServices : public ICommonServices, IDeviceModelLogger, INameLookup {
 public:
  std::vector<Text> log;
  std::vector<std::pair<std::uint32_t, Text>> names;

  IDeviceModelLogger& GetLogger() override { return *this; }
  INameLookup& GetNameLookup() override { return *this; }

 private:
  void Log(Severity severity, const Text& message, const Text& detail) override {
    log.push_back(Format(u"%d %s | %s", static_cast<int>(severity), message, detail));
  }
  Text GetNameForId(std::uint32_t id) const override {
    for (const auto& [known, name] : names)
      if (known == id) return name;
    return {};
  }
  std::uint32_t GetIDForName(const Text& name) const override {
    for (const auto& [id, known] : names)
      if (known == name) return id;
    return 0;
  }
  void Register(std::uint32_t id, const Text& name) override { names.emplace_back(id, name); }
  void Unregister(const Text& name) override {
    std::erase_if(names, [&](const auto& entry) { return entry.second == name; });
  }
  bool HasName(const Text& name) const override { return GetIDForName(name) != 0; }
  bool HasId(std::uint32_t id) const override { return !GetNameForId(id).empty(); }
};

/// Open controls that keep what they are told, as "control kind text".
class RecordingControls : public IUIManager {
 public:
  std::vector<Text> told;

  void NotifyAll(std::int32_t kind, const Text& text) override { NotifyControl(u"all", kind, text); }
  void NotifyControl(const Text& progId, std::int32_t kind, const Text& text) override {
    told.push_back(Format(u"%s %d %s", progId, kind, text));
  }
  bool HasControl(const Text&, std::int32_t) const override { return false; }
  bool RequestOpenControl(std::int32_t) override { return false; }
};

/// A frame that keeps what it is told. Progress that it need not show any longer is in brackets.
class RecordingFrame : public IDTMNotification {
 public:
  std::vector<Text> errors;
  Text progress;

  void SignalError(const Text& message) override { errors.push_back(message); }
  void SignalProgress(const Text&, std::uint16_t percent, bool show) override {
    progress += (progress.empty() ? u"" : u" ") + Format(show ? u"%u" : u"[%u]", percent);
  }
  void SignalPrint(std::int32_t, bool) override {}
  void SignalFunctionFinished(const Text&, bool) override {}
};
