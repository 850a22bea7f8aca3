// Backgrounds of pages that follow a file.
#pragma once

#include "base/Threads.h"
#include "filters/Drawing.h"

/// Takes the images anew from their files. One that is missing or can't be read stays as the
/// drawing has it. For any thread.
void followLinkedBackgrounds(filters::Drawing& drawing, Progress& progress);
