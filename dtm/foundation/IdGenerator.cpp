#include "dtm/foundation/IdGenerator.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/StringUtilities.h"

std::uint32_t CIdGenerator::GetId() {
  if (const std::uint32_t id = ++lastId_) return id;
  GetLogger().Log(2, {}, Here(), u"Id overflow -> 0");
  return ++lastId_;
}

Text CIdGenerator::CreateGuidString() { return CStringUtilities::ToLower(NewGuid().ToText().substr(1, 36)); }
