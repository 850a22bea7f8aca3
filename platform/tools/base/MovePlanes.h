// On which plane the user has moved things: on that they keep their depth. None where that isn't
// known.
#pragma once

#include <optional>
#include <vector>

#include "tools/base/DragTool.h"

namespace tools {

/// That of a drag. Along an axis of the plane in use nothing to which things have snapped can have
/// led them away from that.
std::optional<Matrix> planeOfMove(CZozivorView& view, const MeasuredWay& move);
/// The plane that something hasn't left when the pointer let go of it. None where that isn't known:
/// where the user has laid it onto another part, as a lid onto a post, or draws flat. In cabinet
/// projection what lies on the front stays there then.
std::optional<Matrix> planeKept(CZozivorView& view, const Matrix& planeOfWay,
                                const std::vector<document::NodeId>& moved);

}  // namespace tools
