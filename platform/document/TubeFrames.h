// Frames of thick free lines that lead before a wall from hub to hub, as that of a bicycle.
#pragma once

#include <functional>
#include <vector>

#include "document/Version.h"

namespace document {

bool isTube(const Node& part, const Version& version, const Matrix& plane);
/// Whether a tube begins, bends or ends on a face.
bool hasEndOn(const Node& face, const Node& tube, const Version& version);
/// A part with all the tubes that it meets end to end: they lie as high as each other. Of those
/// that are `left` none is taken.
std::vector<const Node*> frameOf(const Node& part, const Version& version, const Matrix& plane,
                                 const std::function<bool(const Node&)>& isLeft);

/// Models have more lines than anybody draws, and these don't lie as high as each other.
constexpr std::size_t mostTubes = 100;

}  // namespace document
