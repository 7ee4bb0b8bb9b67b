#pragma once

#include "platform/text/Text.h"

struct CDevice;

/// Carries out those edit-session commands that ask for something from the device; others do nothing. The expected
/// device is connected. For the worker.
void ExecuteDeviceCommand(CDevice& device, std::int32_t command, const Text& text);
