// The program's one IVGStatusManager.
#pragma once

#include "application/IVGStatusManager.h"

IVGStatusManager& statusManager();
