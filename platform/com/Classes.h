#pragma once

#include "platform/com/Object.h"

/// The ProgID that a class is registered with; empty when there is none.
Text ProgIdFromClassId(const GUID& classId);
