#include "tools/text/TextTargets.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/text/TextDrop.h"
#include "application/text/TextPreferences.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/FacingPages.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "fills/Relaying.h"
#include "geometry/Hits.h"
#include "text/Curve.h"

namespace tools {

namespace {

using document::Node;
using document::PathType;

/// How near to a line one has to point to mean it, and how far inside it one means the inside, in
/// pixels. Beside a line people write about it rather than along it.
constexpr double onLine = 2;
constexpr double insideLine = 12;
/// Smaller curves hold no text.
constexpr std::int64_t leastForText = 127'000;

bool canHoldText(const CZozivorDoc& document, const Node& node) {
  switch (node.pathType) {
    case PathType::rectangle:
    case PathType::ellipse:
    case PathType::polygon:
    case PathType::mesh:
      return true;
    case PathType::curve:
    case PathType::liveShape: {
      const Rect& box = document.version().box(node);
      return box.width() >= leastForText && box.height() >= leastForText &&
             canHoldText(document.handle(node));
    }
    default:
      return false;
  }
}

/// How far the ink of the outline is from a place on the page.
double distanceTo(const Node& node, Point place) {
  geometry::Path outline = *node.path;
  outline.transform(node.transformation);
  const auto nearest = geometry::nearestPlace(outline, RealPoint(place));
  const double ink = fills::widthOnPage(node.outline, node.transformation) / 2;
  return nearest ? std::max(nearest->distance - ink, 0.0) : HUGE_VAL;
}

bool isInside(const Node& node, Point place) {
  return node.transformation.isInvertible() &&
         geometry::isInFill(*node.path, node.transformation.inverted().map(RealPoint(place)));
}

/// Words on the top of a body belong to the shape from which that was pulled up. Null for the shape
/// itself, on which none stand.
const Node* shapeWrittenOn(const document::Version& version, const Node& seen) {
  const bool isTop = isLid(version, seen);
  const Node* const shape = isTop ? version.find(shapeOfBody(version, seen.id)) : &seen;
  const bool isPulledUp = !wayToSight(version, *shape).isIdentity();
  return isPulledUp == isTop ? shape : nullptr;
}

/// On the active page of a version.
TextTarget textTargetAt(const CZozivorView& view, const document::Version& version, Point place,
                        bool inFrame) {
  const CZozivorDoc& document = *view.GetDocument();
  const double line = view.zoom().pixelsInDrawing(onLine);
  const double edge = view.zoom().pixelsInDrawing(insideLine);
  // Shapes without a fill count as well: people write into drawn frames.
  for (const Node* const shown : shownAt(version, place, edge)) {
    const Node* const shape = shapeWrittenOn(version, *shown);
    if (shape && canCarryText(*shape) &&
        isFree(version, *shape, document::toClick | document::toMove)) {
      const double distance = distanceTo(*shown, place);
      if (!inFrame && distance <= line) return {TextTarget::Kind::along, document.handle(*shape)};
      const bool isWithin = (inFrame || distance <= edge) && isInside(*shown, place);
      if ((isWithin || distance <= line) && canHoldText(document, *shape))
        return {TextTarget::Kind::inside, document.handle(*shape)};
    }
    // Nobody means what is hidden there.
    if (!isText(*shown) && covers(version, *shown, place)) break;
  }
  return {};
}

}  // namespace

FITTEXTDATA fitFor(WNodeHandle text, WNodeHandle path) {
  FITTEXTDATA fit = fitOfText(text);
  const WNodeHandle before = pathOfText(text);
  if (before == path) return fit;
  if (before) fit.offset = 0;
  const document::Version& version = path.GetDocument()->version();
  const Node &words = *version.find(text.GetStaticID()), &line = *version.find(path.GetStaticID());
  geometry::Path onPage = *line.path;
  onPage.transform(line.transformation);
  const double width = length(words.transformation.mapVector(RealPoint{widthOfWords(words), 0}));
  return fitToRead(fit, onPage, {}, {}, width);
}

FITTEXTDATA fitToRead(FITTEXTDATA fit, const geometry::Path& line, const Matrix& toPage,
                      std::optional<RealPoint> place, double width) {
  const text::Curve curve(line, fit);
  width = place ? 0 : std::min(width, curve.length());
  const double begin = place ? curve.nearest(*place) : curve.startOf(width);
  const Matrix words = then(curve.letter(begin, width, 0), toPage);
  if (!curve.isClosed() && document::standsOnHead(words)) fit.isOnOtherSide ^= true;
  return fit;
}

bool canRunAlong(WNodeHandle text, WNodeHandle path) {
  const Node* const node = path ? path.GetDocument()->version().find(path.GetStaticID()) : nullptr;
  return node && canCarryText(*node) &&
         (text.GetPathType() != PathType::paragraphText || !canHoldText(path));
}

bool canCarryText(const Node& node) {
  switch (node.pathType) {
    case PathType::connector:
    case PathType::curve:
    case PathType::liveShape:
    case PathType::rectangle:
    case PathType::ellipse:
    case PathType::polygon:
    case PathType::mesh:
      return node.path != nullptr;
    default:
      return false;
  }
}

TextTarget textTargetAt(const CZozivorView& view, Point place, bool inFrame) {
  return textTargetAt(view, view.GetDocument()->version(), place, inFrame);
}

TextTarget textTargetIn(const CZozivorDoc& document, const Node& object) {
  if (!canHoldText(document, object)) return {};
  return {TextTarget::Kind::inside, document.handle(object)};
}

bool IsParagraphTextModifierDown(const Pointer& at) {
  return textPreferences().GetTraditionalTesmavoreKeys() ? at.shift : at.alt;
}

TextTarget DetectTextTarget(const CZozivorView& view, const Pointer& at) {
  // Not what the pointer has snapped to: just inside an outline is another place than on it.
  const Point seen = view.zoom().toDrawing(at.pixel);
  Point place = seen;
  const document::Version version = turnedTo(view.GetDocument()->version(), place);
  TextTarget target = textTargetAt(view, version, place, IsParagraphTextModifierDown(at));
  target.aside = {seen.x - place.x, seen.y - place.y};
  return target;
}

Cursor cursorInText(WNodeHandle frame) {
  return runsDown(frame) ? Cursor::verticalText : Cursor::text;
}

Cursor GetTextToolCursor(const CZozivorView& view, const Pointer& at) {
  Point place = view.zoom().toDrawing(at.pixel);
  if (const WNodeHandle text = textOnPapersAt(view, place)) return cursorInText(text);
  switch (DetectTextTarget(view, at).kind) {
    case TextTarget::Kind::inside:
      return Cursor::writingInside;
    case TextTarget::Kind::along:
      return Cursor::writingAlong;
    default:
      return cursorOfTextTool();
  }
}

Cursor cursorOfTextTool() {
  return textPreferences().GetUseTraditionalCursor() ? Cursor::cross : Cursor::writing;
}

}  // namespace tools
