#include "dtm/DeviceModel/commands/CommunicationOptimizer.h"

bool CCommunicationOptimizer::IsReadNeeded(ParameterId id) {
  const CFFCommand* command = selector_.FindCommand(id, CFFCommand::Read);
  CAutoLock lock(lock_);
  return command && reads_.insert(command).second;
}

void CCommunicationOptimizer::ForgetParameter(ParameterId id) {
  const CFFCommand* command = selector_.FindCommand(id, CFFCommand::Read);
  CAutoLock lock(lock_);
  reads_.erase(command);
}

void CCommunicationOptimizer::Reset() {
  CAutoLock lock(lock_);
  reads_.clear();
}
