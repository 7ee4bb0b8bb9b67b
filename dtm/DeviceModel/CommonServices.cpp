/*
 * Writes the device model's log entries and keeps its table of names and ids. Registrations are
 * appended to one vector, and both lookups search it from the front, so the first entry that still
 * leads the wanted way wins. Unregistering removes nothing and only switches off these ways.
 */
#include "dtm/DeviceModel/CommonServices.h"

#include <algorithm>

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

const CLookupService::Entry* CLookupService::FindName(const Text& name) const {
  const auto found = std::ranges::find_if(entries_, [&](const Entry& e) { return e.leadsToId && e.name == name; });
  return found != entries_.end() ? &*found : nullptr;
}

const CLookupService::Entry* CLookupService::FindId(std::uint32_t id) const {
  const auto found = std::ranges::find_if(entries_, [&](const Entry& e) { return e.leadsToName && e.id == id; });
  return found != entries_.end() ? &*found : nullptr;
}

Text CLookupService::GetNameForId(std::uint32_t id) const {
  const Entry* found = FindId(id);
  // The id is shown as a signed number: 0xFFFFFFFF gives "No name for -1".
  return found ? found->name : Format(u"No name for %d", static_cast<std::int32_t>(id));
}

std::uint32_t CLookupService::GetIDForName(const Text& name) const {
  const Entry* found = FindName(name);
  if (!found) throw CBaseException::WithDescription(Here(), Format(u"no id for name %s found", name));
  return found->id;
}

void CLookupService::Register(std::uint32_t id, const Text& name) { entries_.push_back({name, id}); }

void CLookupService::Unregister(const Text& name) {
  const Entry* found = FindName(name);
  if (!found) return;
  // With the entries {A, 1} and {B, 1}, unregistering A leaves 1 without a name, though B still
  // leads to 1. A later Register of A appends a new entry that works both ways.
  for (Entry& entry : entries_) {
    if (entry.name == name) entry.leadsToId = false;
    if (entry.id == found->id) entry.leadsToName = false;
  }
}
