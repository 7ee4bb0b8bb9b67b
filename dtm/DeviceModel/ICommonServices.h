#pragma once

#include <cstdint>

#include "platform/text/Text.h"

/// The device model's entries in the trace log.
class IDeviceModelLogger {
 public:
  enum class Severity { Error, Warning, Info, Trace };

  virtual ~IDeviceModelLogger() = default;
  virtual void Log(Severity severity, const Text& message, const Text& detail) = 0;
};

/// Parameter ids and names, both ways. The first entry of an id and of a name stays.
class INameLookup {
 public:
  virtual ~INameLookup() = default;
  virtual Text GetNameForId(std::uint32_t id) const = 0;
  /// Throws code 512 for an unknown name.
  virtual std::uint32_t GetIDForName(const Text& name) const = 0;
  virtual void Register(std::uint32_t id, const Text& name) = 0;
  virtual void Unregister(const Text& name) = 0;
  virtual bool HasName(const Text& name) const = 0;
  virtual bool HasId(std::uint32_t id) const = 0;
};

/// What the parts of one device model share.
class ICommonServices {
 public:
  virtual ~ICommonServices() = default;
  virtual IDeviceModelLogger& GetLogger() = 0;
  virtual INameLookup& GetNameLookup() = 0;
};
