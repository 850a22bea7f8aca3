// The styles that new drawings begin with.
#pragma once

#include <memory>

#include "base/Result.h"

class WStyleList;

/// Null while the user has saved none, or they cannot be read.
std::shared_ptr<const WStyleList> defaultStyles();
Result saveDefaultStyles(const WStyleList& styles);
/// Those that come with the program hold again. The user's are kept beside, as ".old".
void resetDefaultStyles();
