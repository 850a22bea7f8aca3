#pragma once

#include "base/Result.h"

/// Whether a thing has happened. If not, the user is told why, unless he has stopped it himself.
bool succeeds(const Result& result);
