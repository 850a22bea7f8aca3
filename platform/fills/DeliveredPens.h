// The arrowheads, line styles, dot patterns and hatches that come with the program.
#pragma once

#include <memory>
#include <vector>

#include "fills/Library.h"

namespace fills {

std::vector<std::shared_ptr<const Arrowhead>> deliveredArrowheads();
std::vector<LineStyle> deliveredStandardStyles();
std::vector<LineStyle> deliveredEnhancedStyles();
std::vector<DotPattern::Dots> deliveredDotPatterns();
std::vector<HatchLibrary> deliveredHatches();

}  // namespace fills
