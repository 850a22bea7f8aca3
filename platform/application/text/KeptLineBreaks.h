// Where lines of Asian text may break: what the user has set last holds for new drawings.
#pragma once

#include "text/Attributes.h"

/// Null while he has set nothing.
std::shared_ptr<const text::LineBreakRules> keptLineBreakRules();
void keepLineBreakRules(const text::LineBreakRules& rules);
