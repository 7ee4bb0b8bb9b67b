#include "platform/com/Classes.h"

Text ProgIdFromClassId(const GUID&) { return {}; }
