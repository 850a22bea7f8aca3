/*
 * Gives a widget the pointer that belongs to a Cursor value. showCursor finds the value in a
 * table: rows without an icon use a shape of Qt, the others a picture that withIcon composes from
 * the figures drawn by figure. With classic cursors on, every row uses its shape. What a widget
 * shows already is remembered on the widget itself, so repeated calls draw nothing anew.
 */
#include "windows/native/Cursors.h"

#include <QCursor>
#include <QPainter>
#include <QWidget>
#include <algorithm>

#include "windows/ClassicCursors.h"
#include "windows/native/ThemeIcon.h"

namespace native {

namespace {

// The shape also serves rows that have an icon: it is what they show when classic cursors are on.
struct Look {
  Cursor cursor;
  Qt::CursorShape shape;
  /// Stands beside a fine cross, in place of the shape.
  const char* icon = nullptr;
  /// A plus sign tells that one more is taken with each click.
  bool takesSeveral = false;
};

/// No desktop has this one, and it is no icon: it takes the place of the cross.
constexpr char lyingBeam[] = "";

// showCursor takes the first row that fits, so a second row for the same cursor would have no
// effect. A value without a row leaves the pointer as it is.
constexpr Look looks[] = {
    {Cursor::arrow, Qt::ArrowCursor},
    {Cursor::cross, Qt::CrossCursor},
    {Cursor::text, Qt::IBeamCursor},
    {Cursor::wait, Qt::WaitCursor},
    {Cursor::busy, Qt::BusyCursor},
    {Cursor::hand, Qt::PointingHandCursor},
    {Cursor::move, Qt::SizeAllCursor},
    {Cursor::horizontal, Qt::SizeHorCursor},
    {Cursor::vertical, Qt::SizeVerCursor},
    {Cursor::diagonalUp, Qt::SizeBDiagCursor},
    {Cursor::diagonalDown, Qt::SizeFDiagCursor},
    {Cursor::forbidden, Qt::ForbiddenCursor},
    {Cursor::blank, Qt::BlankCursor},
    {Cursor::splitHorizontal, Qt::SplitHCursor},
    {Cursor::splitVertical, Qt::SplitVCursor},
    {Cursor::grab, Qt::OpenHandCursor},
    {Cursor::grabbing, Qt::ClosedHandCursor},
    {Cursor::turn, Qt::CrossCursor, "rotate"},
    {Cursor::zoomIn, Qt::CrossCursor, "zoom-in"},
    {Cursor::zoomOut, Qt::CrossCursor, "zoom-out"},
    {Cursor::nodes, Qt::CrossCursor, "tool-node-editor"},
    {Cursor::pencil, Qt::CrossCursor, "draw-freehand"},
    {Cursor::pen, Qt::CrossCursor, "draw-bezier-curves"},
    {Cursor::rectangle, Qt::CrossCursor, "rectangle"},
    {Cursor::ellipse, Qt::CrossCursor, "ellipse"},
    {Cursor::polygon, Qt::CrossCursor, "polygon"},
    {Cursor::spiral, Qt::CrossCursor, "draw-spiral"},
    {Cursor::cells, Qt::CrossCursor, "table"},
    {Cursor::dimension, Qt::CrossCursor, "dimension-horizontal"},
    {Cursor::callout, Qt::CrossCursor, "callout"},
    {Cursor::connector, Qt::CrossCursor, "draw-connector"},
    {Cursor::writing, Qt::CrossCursor, "draw-text"},
    {Cursor::writingInFrame, Qt::CrossCursor, "text-field-framed"},
    {Cursor::writingInside, Qt::CrossCursor, "text-flow-into-frame"},
    {Cursor::writingAlong, Qt::CrossCursor, "text-put-on-path"},
    {Cursor::linking, Qt::CrossCursor, "text-frame-link"},
    {Cursor::verticalText, Qt::IBeamCursor, lyingBeam},
    {Cursor::joining, Qt::CrossCursor, "node-join"},
    {Cursor::knife, Qt::CrossCursor, "path-cut"},
    {Cursor::eraser, Qt::CrossCursor, "draw-eraser"},
    {Cursor::eyedropper, Qt::CrossCursor, "color-picker"},
    {Cursor::bucket, Qt::CrossCursor, "fill-color"},
    {Cursor::gradient, Qt::CrossCursor, "fill-color"},
    {Cursor::welding, Qt::CrossCursor, "path-union"},
    {Cursor::weldingSeveral, Qt::CrossCursor, "path-union", true},
    {Cursor::intersecting, Qt::CrossCursor, "path-intersection"},
    {Cursor::intersectingSeveral, Qt::CrossCursor, "path-intersection", true},
    {Cursor::trimming, Qt::CrossCursor, "path-difference"},
    {Cursor::trimmingSeveral, Qt::CrossCursor, "path-difference", true},
    {Cursor::outlining, Qt::CrossCursor, "boundary"},
};

bool areClassic = false;

// Measures are in units independent of the screen's scale; clearPicture multiplies the size.
constexpr int side = 32;
constexpr int iconSide = 16;
/// Where it points. The icon stands above, since tips appear below.
constexpr QPoint spot{8, 23};
// From the spot at 8, 23 the cross covers columns 1 to 15 and rows 16 to 30, which leaves one
// pixel at the left and the bottom for the white rim.
constexpr int arm = 7;
/// The middle of the cross stays open, so that one sees what one points at.
constexpr int opening = 2;

QPixmap clearPicture(double scale) {
  // At a scale of 1.5 this makes 48 pixels a side, while painting still counts to 32. A new
  // QPixmap has undefined content, hence the filling.
  QPixmap picture(QSize(side, side) * scale);
  picture.setDevicePixelRatio(scale);
  picture.fill(Qt::transparent);
  return picture;
}

// Draws cross and icon, or the lying beam, in a single colour. The look must have an icon.
QPixmap figure(const Look& look, QColor colour, double scale) {
  QPixmap picture = clearPicture(scale);
  QPainter painter(&picture);
  // Compares addresses, not characters: only the row that holds this very array gets the beam.
  if (look.icon == lyingBeam) {
    painter.fillRect(spot.x() - arm, spot.y(), 2 * arm, 1, colour);
    for (const int end : {-arm, arm}) painter.fillRect(spot.x() + end, spot.y() - 3, 1, 7, colour);
    return picture;
  }
  // 7 - 2 + 1 gives arms of 6 pixels, at offsets -7 to -2 and 2 to 7, so the 3 pixels in the
  // middle stay open on both axes.
  const int length = arm - opening + 1;
  for (const int from : {-arm, opening}) {
    painter.fillRect(spot.x() + from, spot.y(), length, 1, colour);
    painter.fillRect(spot.x(), spot.y() + from, 1, length, colour);
  }
  themeIcon(look.icon).paint(&painter, side - iconSide - 1, 1, iconSide, iconSide);
  if (look.takesSeveral) {
    constexpr QPoint plus{24, 24};
    painter.fillRect(plus.x() - 3, plus.y(), 7, 1, colour);
    painter.fillRect(plus.x(), plus.y() - 3, 1, 7, colour);
  }
  // SourceIn keeps the opacity of what is drawn and replaces its colour, so icons of any colours
  // become plain figures.
  painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
  painter.fillRect(0, 0, side, side, colour);
  return picture;
}

/// Black with a white rim: it is seen on every colour.
QCursor withIcon(const Look& look, double scale) {
  QPixmap picture = clearPicture(scale);
  QPainter painter(&picture);
  const QPixmap rim = figure(look, Qt::white, scale);
  // Nine white copies, shifted by up to one pixel each way, stick out around the black figure that
  // is drawn over them.
  for (int x = -1; x <= 1; ++x) {
    for (int y = -1; y <= 1; ++y) painter.drawPixmap(x, y, rim);
  }
  painter.drawPixmap(0, 0, figure(look, Qt::black, scale));
  painter.end();
  return QCursor(picture, spot.x(), spot.y());
}

}  // namespace

void showCursor(QWidget& widget, Cursor cursor) {
  constexpr const char* shown = "shownCursor";
  const auto look = std::ranges::find(looks, cursor, &Look::cursor);
  if (look == std::end(looks)) return;
  // The widget's cursor is set only if the shape differs, which also covers the way back from a
  // picture.
  if (!look->icon || areClassic) {
    if (widget.cursor().shape() != look->shape) widget.setCursor(look->shape);
  } else if (widget.cursor().shape() != Qt::BitmapCursor || widget.property(shown) != int(cursor)) {
    // All pictures report the same shape, so the property tells them apart, as when a pen follows
    // a pencil. It goes stale once a plain shape is shown, which is why the shape is tested as
    // well.
    widget.setCursor(withIcon(*look, widget.devicePixelRatio()));
    widget.setProperty(shown, int(cursor));
  }
}

}  // namespace native

void useClassicCursors(bool on) {
  // Widgets change their pointer only at their next showCursor.
  native::areClassic = on;
}
