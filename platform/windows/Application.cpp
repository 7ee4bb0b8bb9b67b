#include "platform/windows/Application.h"
