/*
 * Gives a channel its name as id, stores it in one collection and finds it there again.
 */
#include "dtm/core/ChannelAdministration.h"

#include "dtm/foundation/BaseException.h"

void CChannelAdministration::RegisterChannel(const Text& name, IFdtChannel* channel) {
  const auto configuration = ComPtr<IFdtChannel>(channel).Query<IChannelConfiguration>();
  // A channel without this interface is still added, only without being told its id.
  if (configuration) CheckResult(configuration->SetChannelId(name));
  CheckResult(channels_->AddChannel(name, channel));
}

ComPtr<IFdtChannel> CChannelAdministration::FindChannelByName(const Text& name) const {
  IFdtChannel* channel = nullptr;
  if (Failed(channels_->GetItem(name, &channel)) || !channel) throw CBaseException(Here(), 582);
  // Takes over the reference that GetItem handed out, without adding another.
  return ComPtr<IFdtChannel>::Attach(channel);
}
