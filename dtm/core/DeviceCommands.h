#pragma once

#include "dtm/core/DeviceWorker.h"

struct CDevice;

// The requests that controls make of the device. Each runs only when there is a way to the expected device, and
// answers for its values whatever becomes of it: those that it did not read or write are not available afterwards, and
// the user is told of a write that never ran. A request that is canceled leaves all as it is.

CommandRequest MakeReadRequest(CDevice& device, ParameterId id);
/// Writes what the user has typed, else what the online store has now.
CommandRequest MakeWriteRequest(CDevice& device, ParameterId id);
/// For the edit-session commands that ask the device itself; any other only has its identity checked.
CommandRequest MakeDeviceRequest(CDevice& device, std::int32_t command, const Text& text);
