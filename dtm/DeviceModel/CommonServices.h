#pragma once

#include <algorithm>
#include <vector>

#include "dtm/DeviceModel/ICommonServices.h"

/// Writes to the log of the module, under the name of the device model.
class CDeviceModelLogger final : public IDeviceModelLogger {
 public:
  void Log(Severity severity, const Text& message, const Text& detail) override;
};

/// Thousands of names are entered at each start and hardly one is asked for, so they are searched one by one. Fill it
/// before other threads see it.
class CLookupService final : public INameLookup {
 public:
  /// An unknown id has a name that says so.
  Text GetNameForId(std::uint32_t id) const override;
  std::uint32_t GetIDForName(const Text& name) const override;
  void Register(std::uint32_t id, const Text& name) override;
  /// Its id loses its name too, even when that is another one.
  void Unregister(const Text& name) override;
  bool HasName(const Text& name) const override { return FindName(name); }
  bool HasId(std::uint32_t id) const override { return FindId(id); }

 private:
  /// Unregister ends the two ways of an entry one by one.
  struct Entry {
    Text name;
    std::uint32_t id;
    bool leadsToId = true;
    bool leadsToName = true;
  };
  const Entry* FindName(const Text& name) const;
  const Entry* FindId(std::uint32_t id) const;

  std::vector<Entry> entries_;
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
