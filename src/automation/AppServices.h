#pragma once

#include "com/plugins/IDcaAppServices.h"

/// The one object of the program for components.
const ComPtr<IDcaAppServices>& appServices();
