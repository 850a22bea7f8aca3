// A small window in which a model is turned until it is seen as wanted.
#pragma once

#include <optional>

#include "import3d/Preview.h"

struct TurnedModel {
  import3d::View view;
  bool keepsSolidsWhole = false;
};

/// None when the user thinks better of it. It begins with the given view. The window stays in front
/// of another program's one, if that is given by its number.
std::optional<TurnedModel> turnModel(const import3d::Preview& model, const import3d::View& view,
                                     std::uint64_t inFrontOf);
