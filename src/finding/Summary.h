// A search as a plain sentence: "Find rectangles (width 40 mm), with an outline (width 0.35 mm)."
#pragma once

#include <string>

#include "module/finding/CFindInfo.h"

namespace finding {

std::string summaryOf(const CFindInfo& info);

/// The names of colour models, in the order in which lists show them.
struct NamedModel {
  colour::Model model;
  std::string name;
};
std::vector<NamedModel> colourModels();
/// The delivered palettes, by their numbers.
std::vector<std::pair<int, std::string>> colourPalettes();

}  // namespace finding
