// A small window in which a model is turned until it is seen as wanted.
#pragma once

#include <optional>

#include "import3d/Preview.h"

/// The view in the end; none when the user thinks better of it. It begins with that of the request.
/// The window stays in front of another program's one, if that is given by its number.
std::optional<import3d::View> chooseView(const import3d::Preview& model, const import3d::View& view,
                                         std::uint64_t inFrontOf);
