/*
 * Moves the pointer through Qt, which takes the place in coordinates of the whole desktop, not of
 * a window.
 */
#include "windows/Pointer.h"

#include <QCursor>

void SetCursorPos(PixelPoint place) {
  QCursor::setPos(place.x, place.y);
}
