#pragma once

#include <vector>

#include "dtm/DeviceModel/parameters/ValueTypes.h"

class CDeviceType;
class CVirtualMemory;
class IChannelAdministration;
struct ChannelOwner;

/// Offers each of these values to the frame as a process value: a channel "NAME_Id" that describes it. False when there
/// are none, and at the first that the store lacks: those before it are offered.
bool OfferParameterChannels(const CVirtualMemory& store, const std::vector<ParameterId>& ids,
                            const CDeviceType& deviceType, const ChannelOwner& owner, IChannelAdministration& channels);
