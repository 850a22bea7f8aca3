#include "application/snapping/SnapKeys.h"

#include "windows/Keys.h"

namespace {

using document::SnapKind;

constexpr SnapKey keys[] = {
    {'1', SnapKind::node},     {'2', SnapKind::crossing},      {'3', SnapKind::midpoint},
    {'4', SnapKind::quadrant}, {'5', SnapKind::tangent},       {'6', SnapKind::edge},
    {'7', SnapKind::centre},   {'8', SnapKind::perpendicular}, {'9', SnapKind::baseline},
    {'0', SnapKind::grid},     {VK_OEM_3, std::nullopt},
};

}  // namespace

const SnapKey* heldSnapKey() {
  const SnapKey* held = nullptr;
  for (const SnapKey& each : keys) {
    if (!isKeyDown(each.key)) continue;
    if (held) return nullptr;
    held = &each;
  }
  return held;
}
