// Steps of very many operations, as macros make them.
#pragma once

#include <cstddef>

namespace document {

/// Each operation keeps the drawing as it has found and left it, which takes some kilobytes. Of
/// those in one step that come after so many, only the last one does, and stands for them all: the
/// others seem to have changed nothing.
constexpr std::size_t mostKeptApart = 10'000;

}  // namespace document
