// The projects for all drawings, as macros and plug-ins reach them.
#pragma once

#include "com/Dispatch.h"

ComPtr<IDispatch> CreateGMPManagerObject();
