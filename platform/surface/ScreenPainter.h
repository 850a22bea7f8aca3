// Smooth lines and areas, text and scaled pictures: what Qt draws for us on a context's picture.
// Only for source files of this room.
#pragma once

#include <QImage>
#include <QPainter>

#include "surface/Context.h"
#include "surface/Shapes.h"

namespace surface {

/// A painter that works below the feedback, keeps to the clip and reports what it touched.
class ScreenPainter {
 public:
  /// `touched` holds all that will be drawn, in pixels of the screen.
  ScreenPainter(const Context& context, const PixelRect& touched);
  ~ScreenPainter();

  QPainter* operator->() { return &painter_; }

 private:
  Target& target_;
  PixelRect touched_;
  QImage image_;
  QPainter painter_;
};

/// Makes the points of a font as large as pixels.
QImage withPixelFonts(QImage image);
/// A picture's pixels as Qt sees them, not copied.
QImage toImage(Target& target);
QColor toColor(COLORREF colour);

void fillSmoothly(const Context& context, const Outline& outline, Overlap overlap, COLORREF colour);

/// A line of some width; `shift` leads from the points to its middle.
struct Stroke {
  double width;
  double shift;
  bool closed;
};
void strokeSmoothly(const Context& context, const Outline& outline, Stroke stroke, COLORREF colour);
/// The outline of a wide line.
Outline strokeOutline(const Context& context, const Outline& outline, Stroke stroke);

}  // namespace surface
