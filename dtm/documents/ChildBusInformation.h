#pragma once

#include "dtm/documents/BusInformation.h"

/// An empty bus information of the kind that DTMs of the protocol have: HART or PROFIBUS. Null for any other protocol.
std::unique_ptr<CBusInformation> CreateBusInformation(const Text& protocolId);
