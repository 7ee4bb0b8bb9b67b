#include "dtm/foundation/RingLogger.h"

bool CRingLogger::Log(int, const Text&, const Text&, const Text&, const Text&) noexcept { return false; }
bool CRingLogger::WriteLine(const Text&) { return false; }

CRingLogger& GetLogger() {
  static CRingLogger instance;
  return instance;
}
