// The frame for text that the user drags out.
#pragma once

#include <optional>

#include "tools/base/BoxTool.h"

namespace tools {

/// Control and Shift shape it as they do a rectangle. It stands upright whichever plane is in use.
inline Rect draggedBox(const Pointer& from, Pointer to) {
  to.plane = {};
  const Frame frame = frameOf(from, to);
  return frame.placement.mapBox({0, frame.height, frame.width, 0});
}

/// Nothing when it is so small that an unsteady hand has only clicked.
inline std::optional<Rect> textFrameOf(const Pointer& from, const Pointer& to) {
  constexpr std::int64_t least = 63'500;
  const Rect box = draggedBox(from, to);
  return box.width() >= least && box.height() >= least ? std::optional(box) : std::nullopt;
}

}  // namespace tools
