// The number and the class id of every state.
#pragma once

#include <unordered_map>

#include "com/Guid.h"

std::unordered_map<int, GUID> stateIds();
