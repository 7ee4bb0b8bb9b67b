#pragma once

#include <algorithm>
#include <unordered_map>
#include <vector>

#include "dtm/DeviceModel/ICommonServices.h"

/// Writes to the log of the module, under the name of the device model.
class CDeviceModelLogger final : public IDeviceModelLogger {
 public:
  void Log(Severity severity, const Text& message, const Text& detail) override;
};

/// Fill it before other threads see it.
class CLookupService final : public INameLookup {
 public:
  /// An unknown id has a name that says so.
  Text GetNameForId(std::uint32_t id) const override;
  std::uint32_t GetIDForName(const Text& name) const override;
  void Register(std::uint32_t id, const Text& name) override;
  /// Its id loses its name too, even when that is another one.
  void Unregister(const Text& name) override;
  bool HasName(const Text& name) const override { return ids_.contains(name); }
  bool HasId(std::uint32_t id) const override { return std::ranges::count(names_, id, &Entry::id) > 0; }

 private:
  struct Entry {
    std::uint32_t id;
    Text name;
  };
  std::vector<Entry> names_;  ///< as registered; searched one by one, as only messages need the name of an id
  std::unordered_map<Text, std::uint32_t> ids_;
};

class CCommonServices final : public ICommonServices {
 public:
  CCommonServices();
  ~CCommonServices() override;

  IDeviceModelLogger& GetLogger() override { return logger_; }
  INameLookup& GetNameLookup() override { return names_; }

 private:
  CDeviceModelLogger logger_;
  CLookupService names_;
};
