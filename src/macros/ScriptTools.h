// Tools that scripts have always had: units, dates, files, the desktop's dialogs. Macros reach them
// through the program's object.
#pragma once

#include "com/Dispatch.h"

/// Each has a search for files of its own.
ComPtr<IDispatch> CreateScriptToolsObject();
