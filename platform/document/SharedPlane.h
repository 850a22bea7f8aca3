// Whether what is copied or imported can be laid from one drawing plane onto another as a whole.
#pragma once

#include <optional>

#include "document/CDrawingProfile.h"
#include "document/Version.h"

namespace document {

/// The plane in use, if all objects may lie on it. None for what shows a body.
std::optional<Matrix> sharedPlane(const Version& version, const std::vector<NodeId>& objects,
                                  EDrawingPlane inUse);
/// Whether the lines of a drawing that knows of no planes show a body in this projection.
bool isSeenInProjection(const Version& version, const std::vector<NodeId>& objects,
                        const CDrawingProfile& profile);

}  // namespace document
