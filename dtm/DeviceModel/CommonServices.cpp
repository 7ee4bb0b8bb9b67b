#include "dtm/DeviceModel/CommonServices.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/RingLogger.h"
#include "platform/text/Format.h"

using enum IDeviceModelLogger::Severity;

CCommonServices::CCommonServices() { logger_.Log(Info, u"Device Model Logger created.", {}); }
CCommonServices::~CCommonServices() { logger_.Log(Info, u"Device Model Logger terminated.", {}); }

void CDeviceModelLogger::Log(Severity severity, const Text& message, const Text& detail) {
  const int level = static_cast<int>(severity) + 1;  // the log counts from 1 in the same order
  GetLogger().Log(level, u">>DeviceModel<<", {}, message, detail);
}

Text CLookupService::GetNameForId(std::uint32_t id) const {
  const auto found = std::ranges::find(names_, id, &Entry::id);
  return found != names_.end() ? found->name : Format(u"No name for %d", static_cast<std::int32_t>(id));
}

std::uint32_t CLookupService::GetIDForName(const Text& name) const {
  const auto found = ids_.find(name);
  if (found == ids_.end()) throw CBaseException::WithDescription(Here(), Format(u"no id for name %s found", name));
  return found->second;
}

void CLookupService::Register(std::uint32_t id, const Text& name) {
  names_.push_back({id, name});
  ids_.emplace(name, id);
}

void CLookupService::Unregister(const Text& name) {
  const auto found = ids_.find(name);
  if (found == ids_.end()) return;
  std::erase_if(names_, [id = found->second](const Entry& entry) { return entry.id == id; });
  ids_.erase(found);
}
