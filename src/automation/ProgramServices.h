#pragma once

#include "com/plugins/IProgramServices.h"

/// The one object of the program for components.
const ComPtr<IProgramServices>& programServices();
