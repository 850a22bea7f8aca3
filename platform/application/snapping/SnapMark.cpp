/*
 * Shows in the view what the pointer has snapped to: a small sign at the place, guide lines, and
 * tips with a name and measures. show() stores the result, fills the tips and places them before
 * it announces the change; Draw() later paints from that stored state. Measures that would cover
 * other tips are chained into one column that ends at lastTip_. Names and hints come from one
 * table. LastingGuides keeps and paints lines of its own, independent of the mark.
 */
#include "application/snapping/SnapMark.h"

#include <algorithm>
#include <array>
#include <numbers>
#include <span>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/Measures.h"
#include "base/Strings.h"
#include "base/Units.h"
#include "names/texts/tools.h"

namespace Tarmis {

namespace {

using document::SnapKind;
using document::SnapLine;
using Strokes = std::vector<std::vector<PixelPoint>>;

/// In pixels around the place, y down.
const Strokes& strokesOf(SnapKind kind) {
  // Each inner list becomes one polyline, so a closed shape repeats its first point and a cross
  // needs two lists.
  static const Strokes square{{{-4, -4}, {4, -4}, {4, 4}, {-4, 4}, {-4, -4}}};
  static const Strokes diamond{{{0, -5}, {5, 0}, {0, 5}, {-5, 0}, {0, -5}}};
  static const Strokes triangle{{{0, -5}, {5, 4}, {-5, 4}, {0, -5}}};
  static const Strokes cross{{{-4, -4}, {4, 4}}, {{-4, 4}, {4, -4}}};
  static const Strokes plus{{{-5, 0}, {5, 0}}, {{0, -5}, {0, 5}}};
  static const Strokes hourglass{{{-4, -4}, {4, -4}, {-4, 4}, {4, 4}, {-4, -4}}};
  static const Strokes corner{{{-4, -5}, {-4, 4}, {5, 4}}, {{-4, 0}, {0, 0}, {0, 4}}};
  static const Strokes touch{
      {{-5, -5}, {5, -5}}, {{0, -5}, {4, -3}, {5, 1}, {2, 5}, {-2, 5}, {-5, 1}, {-4, -3}, {0, -5}}};
  static const Strokes none;
  switch (kind) {
    case SnapKind::node:
    case SnapKind::lineEnd:
      return square;
    case SnapKind::quadrant:
      return diamond;
    case SnapKind::midpoint:
      return triangle;
    case SnapKind::crossing:
      return cross;
    case SnapKind::centre:
    case SnapKind::grid:
      return plus;
    case SnapKind::perpendicular:
      return corner;
    case SnapKind::tangent:
      return touch;
    case SnapKind::guidelineCorner:
    case SnapKind::guidelineSide:
      return none;
    default:
      return hourglass;
  }
}

/// None for what speaks for itself.
struct Texts {
  SnapKind kind;
  std::optional<TextId> name;
  TextId hint;
};

// A kind without a row, such as the two of guidelines, gets neither name nor hint; a baseline has
// a hint alone.
constexpr Texts allTexts[] = {
    {SnapKind::quadrant, texts::snapQuadrant, texts::onQuadrant},
    {SnapKind::node, texts::snapNode, texts::onNode},
    {SnapKind::centre, texts::snapCentre, texts::onCentre},
    {SnapKind::lineEnd, texts::snapLineEnd, texts::onLineOfText},
    {SnapKind::crossing, texts::snapIntersection, texts::onIntersection},
    {SnapKind::midpoint, texts::snapMidpoint, texts::onMidpoint},
    {SnapKind::tangent, texts::snapTangent, texts::onTangentPoint},
    {SnapKind::perpendicular, texts::snapPerpendicular, texts::atRightAngles},
    {SnapKind::baseline, {}, texts::onLineOfText},
    {SnapKind::edge, texts::snapEdge, texts::onEdgeOrGuide},
    {SnapKind::guideTick, texts::snapEdge, texts::onEdgeOrGuide},
    {SnapKind::guide, texts::snapEdge, texts::onEdgeOrGuide},
    {SnapKind::grid, texts::snapGrid, texts::onGrid},
};

const Texts* textsOf(SnapKind kind) {
  const auto row = std::ranges::find(allTexts, kind, &Texts::kind);
  return row == std::end(allTexts) ? nullptr : row;
}

}  // namespace

std::array<Point, 2> acrossView(const IDrawingSurface& surface, RealPoint place, RealPoint way) {
  const Rect seen = surface.GetVisibleBounds();
  // The way is divided by its length, so it must not be zero. The middle is the point of the line
  // nearest the centre of the view, and half a diagonal to both sides spans the view at any angle.
  // Where 400 by 300 units are seen from (0, 0), a level line through (0, 100) runs from (-50,
  // 100) to (450, 100).
  const RealPoint along = way * (1 / length(way));
  const RealPoint middle = place + along * dot(RealPoint(seen.centre()) - place, along);
  const RealPoint half = along * (std::hypot(seen.width(), seen.height()) / 2);
  return {rounded(middle - half), rounded(middle + half)};
}

void DrawSnapLine(IDrawingSurface& surface, RealPoint place, RealPoint way) {
  surface.PushPenStyle({.dotted = true});
  surface.DrawPolyline(acrossView(surface, place, way));
  surface.PopPenStyle();
}

std::string nameOf(SnapKind kind) {
  const Texts* row = textsOf(kind);
  return row && row->name ? loadString(*row->name) : "";
}

std::string hintOf(SnapKind kind) {
  const Texts* row = textsOf(kind);
  return row ? loadString(row->hint) : "";
}

SnapMark::SnapMark(const CZozivorView& view) : view_(view) {}

void SnapMark::show(const document::Snapped& snapped, Seen seen) {
  snapped_ = snapped;
  hasMark_ = seen.mark;
  tips_[0].SetText(seen.mark && seen.name ? nameOf(snapped.kind) : "");
  // Tip i belongs to line i - 1. Tips left over are emptied, or they would keep the words of an
  // earlier snap.
  for (std::size_t i = 1; i < tips_.size(); ++i) {
    tips_[i].SetText(i <= snapped.shown.size() ? measures(snapped.shown[i - 1], seen) : "");
  }
  placeTips();
  changed();
}

/// Measures stand where their guide begins, unless that is so near that they would cover other
/// words.
void SnapMark::placeTips() {
  const WZoomManager& zoom = view_.zoom();
  lastTip_ = &tips_.front();
  anchors_.fill(rounded(snapped_.place));
  for (std::size_t i = 1; i < tips_.size() && i <= snapped_.shown.size(); ++i) {
    const Point start = rounded(snapped_.shown[i - 1].segment.start);
    // Undoes the chain of an earlier call, so that the tip is tried alone at the start of its
    // guide.
    tips_[i].SetPosition(nullptr);
    const PixelRect there = tips_[i].GetBounds(zoom, start);
    // The tips before this one already have their final anchors. One without text has empty
    // bounds, so it counts as free and stays out of the column.
    const bool isFree = std::ranges::all_of(std::span(tips_).first(i), [&](const CSnapTip& tip) {
      return tip.GetBounds(zoom, anchors_[&tip - tips_.data()]).intersected(there).isEmpty();
    });
    if (isFree) {
      anchors_[i] = start;
    } else {
      tips_[i].SetPosition(std::exchange(lastTip_, &tips_[i]));
    }
  }
}

void SnapMark::dropTips() {
  for (CSnapTip& tip : tips_) tip.SetText({});
}

std::string SnapMark::measures(const SnapLine& guide, Seen wanted) const {
  // Brought back into the coordinates of the drawing plane, so that length and angle are those
  // within it.
  const RealPoint flat =
      view_.drawingPlane().inverted().mapVector(snapped_.place - guide.segment.start);
  if (guide.kind != SnapKind::guide || length(flat) < 1) return {};
  std::string text;
  if (wanted.distance) {
    text = Measures(view_.GetDocument()->version()).inWorld(length(flat));
  }
  if (wanted.angle) {
    // That of the guide, which has no direction.
    const double turned = std::atan2(flat.y, flat.x) * 180 / std::numbers::pi;
    // Adding 360 keeps fmod from a negative result: -30 becomes 330 and then 150. Rounding can
    // reach 180, as from 179.996, and that is shown as 0.
    const double degrees = std::round(std::fmod(turned + 360, 180) * 100) / 100;
    text += (text.empty() ? "" : "   ") +
            units::format(degrees == 180 ? 0 : degrees, Unit::degree, {.decimals = 2});
  }
  return text;
}

void SnapMark::drawGuide(IDrawingSurface& surface, const SnapLine& line) const {
  const std::array ends = {rounded(line.segment.start), rounded(line.segment.end)};
  if (line.kind != SnapKind::guide) return surface.DrawPolyline(ends);
  DrawSnapLine(surface, snapped_.place, line.segment.end - line.segment.start);
  if (ends[0] != rounded(snapped_.place)) surface.DrawEllipseOnPoint(ends[0], {4, 4});
}

void SnapMark::drawMark(IDrawingSurface& surface) const {
  const Point place = rounded(snapped_.place);
  const double pixel = view_.zoom().pixelsInDrawing(1);
  for (const std::vector<PixelPoint>& stroke : strokesOf(snapped_.kind)) {
    std::vector<Point> line;
    for (const PixelPoint at : stroke) {
      // Strokes count in pixels and downwards, the drawing in units and upwards. At two units to a
      // pixel the diamond's top (0, -5) lies 10 units above the place, so the sign looks equally
      // large at any zoom.
      line.push_back(rounded(RealPoint(place) + RealPoint{at.x * pixel, -at.y * pixel}));
    }
    surface.DrawPolyline(line);
  }
}

void SnapMark::Draw(IDrawingSurface& surface) {
  // Without the mark only the sides of guidelines are left out; other lines still show.
  for (const SnapLine& line : snapped_.shown)
    if (hasMark_ || line.kind != SnapKind::guidelineSide) drawGuide(surface, line);
  if (hasMark_) drawMark(surface);
  for (std::size_t i = 0; i < tips_.size(); ++i) tips_[i].Draw(surface, view_.zoom(), anchors_[i]);
}

void LastingGuides::add(RealPoint place, RealPoint way) {
  // At the limit the oldest guide goes, which is the first, as new ones are added at the end.
  if (lines_.size() == document::CDynamicGuideManager::mostPlaces) lines_.erase(lines_.begin());
  lines_.push_back({place, way});
  changed();
}

void LastingGuides::Draw(IDrawingSurface& surface) {
  for (const Line& line : lines_) DrawSnapLine(surface, line.place, line.way);
}

}  // namespace Tarmis
