// Connectors between two of their key frames lead from part to part in each frame.
#pragma once

#include "document/Version.h"
#include "geometry/Blending.h"

namespace effects {

/// `from` and `to` are the same connector in two key frames, and `outline` leads from one to the
/// other, of which `part` has passed in a frame.
geometry::Path connectorBetween(const document::Version& version, const document::Node& from,
                                const document::Node& to, const geometry::Blend& outline,
                                double frame, double part);

}  // namespace effects
