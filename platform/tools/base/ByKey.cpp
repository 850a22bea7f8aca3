/*
 * Recognises the key that draws and picks a place: the origin if it is visible, else the centre of
 * the view.
 */
#include "tools/base/ByKey.h"

#include "application/CZozivorView.h"
#include "windows/Keys.h"

namespace tools {

bool isDrawingKey(int key) {
  return key == VK_RETURN && isKeyDown(VK_CONTROL);
}

Point placeInSight(const CZozivorView& view) {
  const Rect seen = view.zoom().GetCurrentZoomRect();
  return seen.contains(Point()) ? Point() : rounded(seen.centre());
}

}  // namespace tools
