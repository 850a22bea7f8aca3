#include "document/Measure.h"

#include <cmath>

#include "document/PixelAt.h"
#include "document/Recipe.h"
#include "fills/Ink.h"
#include "geometry/Bounds.h"
#include "geometry/Shapes.h"
#include "text/Layout.h"

namespace document {

namespace {

bool isInRange(const Rect& box, const Matrix& matrix) {
  if (box.isEmpty()) return true;
  constexpr double limit = std::numeric_limits<std::int32_t>::max();
  for (const Point corner : {Point{box.left, box.bottom}, Point{box.left, box.top},
                             Point{box.right, box.bottom}, Point{box.right, box.top}}) {
    const RealPoint p = matrix.map(RealPoint(corner));
    // Written so that what is not a number fails too.
    if (!(std::abs(p.x) <= limit && std::abs(p.y) <= limit)) return false;
  }
  return true;
}

/// Includes the shapes at the ends of lines.
void includeArrowheads(Rect& box, const Node& object) {
  if (!object.outline->startArrow && !object.outline->endArrow) return;
  fills::Outline outline = *object.outline;
  outline.kind = fills::OutlineKind::solid;  // without the areas of its lines
  for (const geometry::Path& arrowhead :
       fills::inkOf(outline, *object.path, object.transformation).areas)
    box.include(geometry::bounds(arrowhead));
}

/// Includes the points of mitred corners, which reach further out than the pen is wide.
void includeMitres(Rect& box, const Node& object, double half) {
  const double sharpest = std::sin(fills::penOf(*object.outline).sharpestMitre / 2 * M_PI / 180);
  RealPoint arrival;
  RealPoint firstDeparture;
  bool isFirst = true;
  const auto corner = [&](RealPoint at, RealPoint in, RealPoint out) {
    // The half angle between the two lines: 1 when they go straight on.
    const RealPoint inward = out - in;
    const double sine = length(inward) > 0 ? std::sqrt(std::max(0.0, (1 + dot(in, out)) / 2)) : 1;
    if (sine < 0.999 && sine >= sharpest) {
      box.include(rounded(at - inward * (half / sine / length(inward))));
    }
  };
  for (const auto place : geometry::segmentsOf(*object.path)) {
    const geometry::Segment segment = place.segment().mapped(object.transformation);
    const RealPoint departure = segment.tangent(0);
    if (isFirst) {
      firstDeparture = departure;
    } else {
      corner(segment.start, arrival, departure);
    }
    arrival = segment.tangent(1);
    isFirst = place.endsSubpath();
    if (isFirst && object.path->types[place.last()].isClosed()) {
      corner(segment.end, arrival, firstDeparture);
    }
  }
}

/// How far the outlines of the letters reach that the object shows.
double outlineReach(const Node& object) {
  double reach = 0;
  const auto include = [&](const fills::OutlinePtr& outline) {
    if (outline) reach = std::max(reach, fills::reachOf(*outline, object.transformation));
  };
  include(object.outline);
  const text::Layout& layout = *object.details->layout;
  const text::Story& story = *layout.story();
  const text::Range shown = layout.shown(object.details->frame);
  for (int i = story.place(shown.begin).paragraph; i <= story.place(shown.end).paragraph; ++i) {
    for (const text::Run& run : story.paragraph(i).runs) include(run.format->outline);
  }
  return reach;
}

/// The room of letters on the page, of which `ink` is that without their outlines.
Rect paintedLetters(const Node& text, const Rect& ink) {
  const double reach = outlineReach(text);
  if (reach == 0) return ink;
  constexpr std::size_t most = 2000;
  const text::Contents contents = text.details->layout->contents(text.details->frame);
  // Few of them have corners as sharp as can be.
  if (contents.glyphs.size() > most) return ink.grown(reach);
  Rect painted;
  for (const text::PlacedGlyph& glyph : contents.glyphs) {
    geometry::Path path = glyph.face->outline(glyph.glyph).path;
    if (path.isEmpty()) continue;
    path.transform(glyph.matrix);
    Node letter;
    letter.path = std::make_shared<geometry::Path>(std::move(path));
    letter.transformation = text.transformation;
    letter.outline = glyph.format && glyph.format->outline ? glyph.format->outline : text.outline;
    Extent own;
    if (measure(letter, own)) painted.include(own.painted);
  }
  for (const text::Decoration& bar : contents.decorations)
    painted.include(text.transformation.mapBox(bar.outline.pointBox()));
  return painted;
}

bool measureText(const Node& object, Extent& extent) {
  const text::Layout& layout = *object.details->layout;
  const int index = object.details->frame;
  const Matrix& toPage = object.transformation;
  const text::Frame& frame = layout.frames()[index];
  const Rect ink = layout.roughBox(index);
  Rect shape = ink;
  if (frame.kind == text::Frame::Kind::box) {
    shape = Rect::between({0, 0}, {frame.width, -frame.height});
    shape.include(Rect::between({frame.slant, 0}, {frame.width + frame.slant, -frame.height}));
  } else if (frame.kind == text::Frame::Kind::shape && frame.path) {
    shape = geometry::bounds(*frame.path);
  }
  if (shape.isEmpty()) shape = Rect::between({0, 0}, {0, 0});
  if (!isInRange(shape, toPage) || !isInRange(ink, toPage)) return false;
  extent.shape = toPage.mapBox(shape);
  extent.painted = extent.shape;
  if (!ink.isEmpty()) extent.painted.include(paintedLetters(object, toPage.mapBox(ink)));
  return true;
}

}  // namespace

Rect roomOfLetters(const Node& text) {
  const Rect ink = text.details->layout->inkBox(text.details->frame);
  return ink.isEmpty() ? Rect() : paintedLetters(text, text.transformation.mapBox(ink));
}

/// Of a whole ellipse; null for others.
static const EllipseRecipe* ellipseOf(const Node& object) {
  const Recipe* const recipe =
      object.details && !object.details->bends ? object.details->recipe.get() : nullptr;
  const auto* const ellipse = recipe ? recipe->as<EllipseRecipe>() : nullptr;
  return ellipse && ellipse->start == ellipse->end ? ellipse : nullptr;
}

// The curves drawn for an ellipse stray from it between its nodes: a disc of 100 mm that was turned
// would be 100.03 mm wide.
geometry::Box outlineBox(const Node& object, const Matrix& place) {
  const EllipseRecipe* const ellipse = ellipseOf(object);
  if (!ellipse) return geometry::exactBounds(*object.path, place);
  const RealPoint corner{ellipse->width / 2.0, ellipse->height / 2.0}, middle = place.map(corner);
  const double across = std::hypot(place.a * corner.x, place.b * corner.y),
               up = std::hypot(place.d * corner.x, place.e * corner.y);
  return {middle.x - across, middle.y - up, middle.x + across, middle.y + up};
}

bool measure(const Node& object, Extent& extent) {
  extent = {};
  if (object.details && object.details->layout && !object.details->bends)
    return measureText(object, extent);
  if (!object.path) {
    if (!object.details || !object.details->image) return true;
    if (!isInRange(object.details->imageBox, object.transformation)) return false;
    extent.shape = extent.painted = object.transformation.mapBox(object.details->imageBox);
    return true;
  }
  if (!isInRange(object.path->pointBox(), object.transformation)) return false;
  extent.shape = outlineBox(object, object.transformation).outer();
  extent.painted = extent.shape;
  if (ellipseOf(object))
    extent.painted.include(geometry::bounds(*object.path, object.transformation));

  const fills::Outline* outline = object.outline.get();
  // That of a scan colours its dots.
  if (!outline || outline->isNone() || dotColoursOf(object)) return true;
  double half = outline->width / 2.0;
  if (outline->scalesWithObject) {
    half *= std::max(object.transformation.xScale(), object.transformation.yScale());
  }
  const double reach = outline->cap == geometry::Cap::square ? half * M_SQRT2 : half;
  extent.painted = extent.painted.grown(std::ceil(reach));
  includeArrowheads(extent.painted, object);
  if (outline->join == geometry::Join::mitred) includeMitres(extent.painted, object, half);
  return true;
}

geometry::Path roomOf(const Node& text) {
  Node upright = text;
  upright.transformation = {};
  Extent extent;
  return measure(upright, extent) ? geometry::rectangle(extent.shape) : geometry::Path();
}

bool countsAmongOthers(const Node& part) {
  return part.path && !part.path->isEmpty() && !part.path->types.back().isClosed();
}

Rect boxAmongOthers(const Version& version, const Node& node) {
  if (node.pathType != PathType::dimension) return version.box(node);
  Rect lines;
  version.forEachChild(node, [&](const Node& part) {
    if (countsAmongOthers(part)) lines.include(version.box(part));
  });
  return lines.isEmpty() ? version.box(node) : lines;
}

}  // namespace document
