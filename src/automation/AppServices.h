#pragma once

#include "module/app/IDcaAppServices.h"

/// The one object of the program for components.
const ComPtr<IDcaAppServices>& appServices();
