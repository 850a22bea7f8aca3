// The conditions that a search has for a kind, a look or an effect, in words.
#pragma once

#include <string>
#include <vector>

#include "module/finding/CFindInfo.h"

class WPrefsDoc;

namespace finding {

std::vector<std::string> detailsOf(const CFindInfo& info, Kind kind);
std::vector<std::string> detailsOf(const CFindInfo& info, Effect effect);
std::vector<std::string> detailsOf(const UniformTest& test);
std::vector<std::string> detailsOf(const OutlineTest& test);

/// Those in which the user sees lengths now.
const WPrefsDoc& unitsInUse();

}  // namespace finding
