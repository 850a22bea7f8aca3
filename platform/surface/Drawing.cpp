/*
 * Turns outlines, boxes and ellipses into pixels with the pen, brush and operation selected in a
 * context. Under R2_COPYPEN, solid areas and wide or slanting lines are painted smoothly. Other
 * operations, patterned areas and thin lines that are dashed or upright go through stencils, which
 * collect whole pixels before the context fills them. Round boxes become outlines for
 * drawPolygons, and so do ellipses that are copied or dashed. The stencils are shared within a
 * thread, so each use has to begin them, fill them and clear them before another starts.
 */
#include "surface/Drawing.h"

#include "surface/ScreenPainter.h"
#include "surface/Stencil.h"

namespace surface {
namespace {

/// How far the control points of a quarter of a circle lie from its ends, for a radius of 1.
constexpr double quarterControl = 0.5522847498;

/// The pen in pixels of the screen.
struct Line {
  // Refers to the pen of the context and must not outlive it. Pens of up to 1 pixel are as wide as
  // the hairline; others follow the scale, so 3 at 1.5 is 4.5, rounded to 5. The width is worked
  // out from pen and hairline, which therefore have to be declared before it.
  explicit Line(const Context& context)
      : pen(context.state.pen),
        hairline(context.hairline()),
        width(pen.width <= 1 ? hairline : int(pen.width * context.scale() + 0.5)),
        copies(context.state.operation == R2_COPYPEN) {}

  bool isDrawn() const { return pen.style != PS_NULL; }
  bool isThin() const { return width <= hairline; }
  // Wide pens are solid whatever their style. A thin PS_NULL counts as dashed too, so isDrawn has
  // to be asked as well.
  bool isDashed() const { return isThin() && pen.style != PS_SOLID; }
  CBrush brush() const { return CBrush(pen.colour); }
  Dashes dashes() const {
    if (!isDashed()) return {};
    return pen.style == PS_DOT ? Dashes{2, 4} : Dashes{6, 9};
  }
  // The shift puts both sides of the stroke on whole pixels. With a hairline of 1, a width of 3
  // gives -1 + 1.5 = 0.5 and covers -1 to 2; a width of 2 gives -1 + 1 = 0 and covers -1 to 1.
  Stroke stroke(bool closed) const {
    return {double(width), std::floor((hairline - width) / 2.0) + width / 2.0, closed};
  }

  const CPen& pen;
  int hairline;
  int width;
  bool copies;
};

/// The memory of shapes is kept from one to the next. They are empty between two shapes.
struct Stencils {
  Stencil inside;
  Stencil edge;

  static Stencils& shared() {
    thread_local Stencils stencils;
    return stencils;
  }
  void begin(const Context& context) {
    inside.begin(context.visible());
    edge.begin(context.visible());
  }
  /// Paints each pixel once: where the pen draws, the brush does not.
  void paint(const Context& context) {
    const Line line(context);
    // Has to come before both fills: under R2_XORPEN a pixel in both stencils would be changed
    // twice.
    if (line.isDrawn()) inside.remove(edge);
    context.fill(inside, context.state.brush, context.state.operation);
    if (line.isDrawn()) context.fill(edge, line.brush(), context.state.operation);
    inside.clear();
    edge.clear();
  }
};

void addLines(Stencil& stencil, const Context& context, const Outline& outline, bool closed) {
  const Line line(context);
  if (!line.isThin()) {
    // A wide line may cross itself; Overlap::filled keeps the crossing from becoming a hole.
    const Outline wide = strokeOutline(context, outline, line.stroke(closed));
    return addInside(stencil, wide, Overlap::filled);
  }
  for (std::size_t i = 0; i < outline.runCount(); ++i) {
    const auto run = outline.run(i);
    LineDrawer drawer(stencil, line.width, line.dashes());
    for (std::size_t k = 1; k < run.size(); ++k) drawer.line(run[k - 1], run[k]);
    if (closed) drawer.line(run.back(), run.front());
  }
}

void drawLines(const Context& context, const Outline& outline, bool closed) {
  const Line line(context);
  if (!line.isDrawn() || context.visible().isEmpty()) return;
  const bool sharp = line.isThin() && (line.isDashed() || outline.isUpright(closed));
  // Smoothing blends pixels that are partly covered, which suits copying only. Bitwise operations
  // need whole pixels.
  if (line.copies && !sharp) {
    return strokeSmoothly(context, outline, line.stroke(closed), line.pen.colour);
  }
  Stencil& stencil = Stencils::shared().edge;
  stencil.begin(context.visible());
  addLines(stencil, context, outline, closed);
  context.fill(stencil, line.brush(), context.state.operation);
  stencil.clear();
}

}  // namespace

void drawLines(const Context& context, const Outline& outline) {
  drawLines(context, outline, false);
}

void drawPolygons(const Context& context, const Outline& outline, Overlap overlap) {
  if (context.visible().isEmpty()) return;
  const Line line(context);
  const CBrush& brush = context.state.brush;
  Outline area = outline;
  // Brings the brush's area to the middle of a hairline. The lines below get the outline unmoved.
  area.move(line.hairline / 2.0);
  if (line.copies) {
    if (brush.kind() == CBrush::Kind::solid) {
      fillSmoothly(context, area, overlap, brush.colour());
    } else if (brush.kind() != CBrush::Kind::hollow) {
      Stencil& stencil = Stencils::shared().inside;
      stencil.begin(context.visible());
      addInside(stencil, area, overlap);
      context.fill(stencil, brush, R2_COPYPEN);
      stencil.clear();
    }
    // Drawn after the area, so that the pen covers the brush where they meet. Only copying allows
    // this overlap.
    return drawLines(context, outline, true);
  }
  Stencils& stencils = Stencils::shared();
  stencils.begin(context);
  if (brush.kind() != CBrush::Kind::hollow) addInside(stencils.inside, area, overlap);
  if (line.isDrawn()) addLines(stencils.edge, context, outline, true);
  stencils.paint(context);
}

void drawBox(const Context& context, const RealRect& box) {
  const Line line(context);
  const CBrush& brush = context.state.brush;
  const RasterOp operation = context.state.operation;
  const PixelRect visible = context.visible();
  if (visible.isEmpty()) return;
  const auto fill = [&](RealRect part, const CBrush& with) {
    context.fill(part.within(visible), with, operation);
  };
  if (!line.isDrawn()) return fill(box, brush);

  const CBrush ink = line.brush();
  const RealRect inner = box.grown(-line.width);
  // Nothing is left inside: a box 4 wide with a pen of 2 is all ink.
  if (inner.left >= inner.right || inner.top >= inner.bottom) return fill(box, ink);
  // Between dashes a copying brush shows; another would meet the pen's pixels.
  fill(line.copies && line.isDashed() ? box : inner, brush);
  if (line.isDashed()) {
    Outline outline(visible);
    outline.moveTo({box.left, box.top});
    outline.lineTo({box.right - line.width, box.top});
    outline.lineTo({box.right - line.width, box.bottom - line.width});
    outline.lineTo({box.left, box.bottom - line.width});
    return drawLines(context, outline, true);
  }
  // The strips do not overlap: top and bottom take the corners, the sides only what lies between.
  // So no pixel is changed twice under an XOR.
  fill({box.left, box.top, box.right, inner.top}, ink);
  fill({box.left, inner.top, inner.left, inner.bottom}, ink);
  fill({inner.right, inner.top, box.right, inner.bottom}, ink);
  fill({box.left, inner.bottom, box.right, box.bottom}, ink);
}

void drawEllipse(const Context& context, const RealRect& box) {
  const Line line(context);
  // Half the longer side, which drawRoundBox limits on each axis: without a pen a box of 100 by 40
  // gets 50 and 20, an ellipse.
  const double radius = std::max(box.right - box.left, box.bottom - box.top) / 2;
  if (line.copies || line.isDashed()) return drawRoundBox(context, box, radius);
  if (context.visible().isEmpty()) return;
  Stencils& stencils = Stencils::shared();
  stencils.begin(context);
  addEllipse(stencils.inside, box);
  if (line.isDrawn()) addEllipseEdge(stencils.edge, box, line.width);
  stencils.paint(context);
}

void drawRoundBox(const Context& context, const RealRect& box, double radius) {
  const Line line(context);
  // The outline runs through the middle of the edge, half a line inside the box.
  const double inset = line.isDrawn() ? line.width / 2.0 : 0;
  // Takes off beforehand the shift that drawing will add. With a pen of 3 and a hairline of 1, a
  // box from 10 on has left = 10 + 1.5 - 0.5 = 11; the line's middle is then drawn at 11.5 and
  // covers 10 to 13.
  const double toCorner = line.isDrawn() ? line.stroke(true).shift : line.hairline / 2.0;
  const double left = box.left + inset - toCorner, right = box.right - inset - toCorner;
  const double top = box.top + inset - toCorner, bottom = box.bottom - inset - toCorner;
  // The inner max keeps the upper limit from falling below 0 in a box narrower than the pen, as
  // std::clamp demands.
  const double x = std::clamp(radius - inset, 0.0, std::max(0.0, (right - left) / 2));
  const double y = std::clamp(radius - inset, 0.0, std::max(0.0, (bottom - top) / 2));
  // How far the control points lie from the corner: for x = 10 that is 4.48, or 5.52 from the end
  // of the curve.
  const double u = x * (1 - quarterControl), v = y * (1 - quarterControl);

  Outline outline(context.visible().grown(line.width));
  outline.moveTo({left + x, top});
  outline.lineTo({right - x, top});
  outline.curveTo({right - u, top}, {right, top + v}, {right, top + y});
  outline.lineTo({right, bottom - y});
  outline.curveTo({right, bottom - v}, {right - u, bottom}, {right - x, bottom});
  outline.lineTo({left + x, bottom});
  outline.curveTo({left + u, bottom}, {left, bottom - v}, {left, bottom - y});
  outline.lineTo({left, top + y});
  outline.curveTo({left, top + v}, {left + u, top}, {left + x, top});
  drawPolygons(context, outline, Overlap::hole);
}

}  // namespace surface
