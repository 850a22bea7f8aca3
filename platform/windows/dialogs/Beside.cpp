/*
 * Tries six places for a dialog and moves it to the one that hides the smallest area of the given
 * part of the screen.
 */
#include "windows/dialogs/Beside.h"

#include <QWidget>
#include <algorithm>

#include "windows/native/Dialog.h"

void placeBeside(CWnd& dialog, const PixelRect& part) {
  QWidget* const widget = native::widgetOf(&dialog);
  if (!widget || !widget->parentWidget() || part.isEmpty()) return;
  // The size has to be settled before it is read below, as all the places are computed from it.
  native::giveSize(*widget);
  constexpr int gap = 24;
  const int width = widget->width(), height = widget->height() + native::titleHeight;
  const QRect parent = widget->parentWidget()->window()->geometry();
  const PixelRect room = CWnd::GetWorkArea({parent.center().x(), parent.center().y()});
  const auto at = [&](int left, int top) {
    // The left and top edges are applied last, so a dialog larger than the work area keeps its top
    // left corner visible.
    left = std::max(std::min(left, room.right - width), room.left);
    top = std::max(std::min(top, room.bottom - height), room.top);
    return PixelRect{left, top, left + width, top + height};
  };
  const PixelRect middle = at(parent.center().x() - width / 2, parent.center().y() - height / 2);
  const bool isPlaced = widget->isVisible() || widget->testAttribute(Qt::WA_Moved);
  const PixelRect now = isPlaced ? at(widget->x(), widget->y()) : middle;
  const auto covered = [&part](const PixelRect& place) {
    const PixelRect both = place.intersected(part);
    return both.isEmpty() ? 0 : both.width() * both.height();
  };
  // Of equal places the first wins: a dialog that covers nothing where it is stays there, even if
  // the others are free too.
  const PixelRect best = std::ranges::min(
      {now, middle, at(part.right + gap, middle.top), at(part.left - gap - width, middle.top),
       at(middle.left, part.bottom + gap), at(middle.left, part.top - gap - height)},
      {}, covered);
  if (best != now) widget->move(best.left, best.top);
}
