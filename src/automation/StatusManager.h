// The program's one IVGStatusManager.
#pragma once

#include "com/plugins/IVGStatusManager.h"

const ComPtr<IVGStatusManager>& statusManager();
