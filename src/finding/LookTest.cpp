/*
 * Decides whether the fill or the outline of an object answers to a search. Both questions go
 * through what `eachFill` and `eachOutline` report, so a text fits as soon as one stretch of its
 * letters does. Verdicts are remembered by the address of the shared fill or outline, so they hold
 * only while the version keeps these alive and the criteria stay the same. Outlines that scale
 * with their object are judged anew for each object, because the width shown depends on it.
 */
#include "module/finding/LookTest.h"

#include <algorithm>
#include <cmath>

#include "application/Measures.h"
#include "module/finding/ObjectTest.h"
#include "module/selection/NodeTests.h"

using document::Node;
using document::PathType;

namespace finding {

const Node* bearerOfOutline(const document::Version& version, const Node& node) {
  if (node.treeNodeType == document::TreeNodeType::object) return &node;
  if (node.pathType != PathType::dimension) return nullptr;
  // The second child is the line. With fewer than two children the result stays null, and the
  // dimension matches no search for outlines.
  const Node* line = nullptr;
  int place = 0;
  version.forEachChild(node, [&](const Node& member) {
    if (++place == 2) line = &member;
  });
  return line;
}

// A pen of width 100 on an object scaled by 2 shows as 200 if it scales along, otherwise as 100.
double shownWidth(const fills::Outline& outline, const Matrix& transformation) {
  return outline.scalesWithObject ? outline.width * transformation.meanScale() : outline.width;
}

double outlineTolerance(const document::Version& version) {
  // Pens differ by little: by the decimal places of the drawing alone, 0.35 and 0.5 mm would be the
  // same in inches. One point, as other programs write it, is still found as 0.35 mm.
  constexpr double widest = 0.005 * unitsPerMillimetre;
  // One point is 0.3528 mm and so 0.0028 from 0.35 mm, within the widest tolerance of 0.005. A
  // drawing with finer steps narrows it further.
  return std::min(Measures(version).smallestStep(), widest);
}

LookTest::LookTest(const CFindInfo& info, const document::Version& version)
    : info_(info), version_(version), tolerance_(outlineTolerance(version)) {}

// There are two ways to fit: by a chosen type with its conditions, or by any colour in
// `fillColours`, whatever the type. Uniform fills are held to `info_.uniform`, others to the
// sample of their type, of which only the content is compared. `count` is excluded first because
// it is no index into `samples`.
bool LookTest::suits(const fills::Fill& fill) const {
  const FillType type = fillTypeOf(fill.kind());
  if (type != FillType::count && has(info_.fills, type)) {
    const Condition<fills::FillPtr>& sample = info_.samples[std::size_t(type)];
    const auto* const uniform = fill.as<fills::Uniform>();
    const UniformTest& wanted = info_.uniform;
    const bool isMeant =
        uniform ? (!wanted.colour.isOn || colour::isSame(uniform->colour, wanted.colour.value)) &&
                      holds(wanted.overprints, fill.overprints)
                : !sample.isOn || sample.value->content == fill.content;
    if (isMeant) return true;
  }
  return std::ranges::any_of(fill.colours(), [this](const colour::Colour* colour) {
    return info_.fillColours.has(*colour);
  });
}

bool LookTest::matchesFill(const Node& object) {
  if (object.treeNodeType != document::TreeNodeType::object) return false;
  if (object.pathType == PathType::mesh && has(info_.fills, FillType::mesh)) return true;
  // Static, so that its address stays a valid key in `fills_`; the address of a temporary could
  // later belong to another fill.
  static const auto none = std::make_shared<const fills::Fill>();
  bool found = false;
  bool hasFill = false;
  const auto see = [&](const fills::FillPtr& fill) {
    // Noted before the early return, so that an object left out there is not judged again as one
    // without a fill.
    hasFill = true;
    // Photographs and foreign objects have no fill to miss.
    if (found || (fill->isNone() && !selection::showsOutline(object))) return;
    const auto [known, isNew] = fills_.try_emplace(fill.get());
    if (isNew) known->second = suits(*fill);
    found = known->second;
  };
  eachFill(object, see);
  // `eachFill` passes over null fills. Paths and texts for which it reported nothing are judged as
  // having an empty fill.
  if (!hasFill && (object.path || document::isText(object))) see(none);
  return found;
}

// An absent outline is decided by `noOutline` alone. For others a colour in `outlineColours` is
// enough, even if `anyOutline` is off. The width comes separately because a scaling outline shows
// another than its own.
bool LookTest::suits(const fills::Outline& outline, double width) const {
  if (outline.isNone()) return info_.noOutline;
  const OutlineTest& wanted = info_.outline;
  const bool isMeant =
      info_.anyOutline && (!wanted.width.isOn || compares(width, wanted.width, tolerance_)) &&
      (!wanted.colour.isOn || colour::isSame(outline.colour, wanted.colour.value)) &&
      holds(wanted.isBehindFill, outline.behindFill) &&
      holds(wanted.scalesWithObject, outline.scalesWithObject) &&
      holds(wanted.overprints, outline.overprints) && holds(wanted.cap, outline.cap);
  return isMeant || info_.outlineColours.has(outline.colour);
}

bool LookTest::matchesOutline(const Node& node) {
  const Node* const object = bearerOfOutline(version_, node);
  if (!object || !selection::showsOutline(*object)) return false;
  bool found = false;
  bool hasOutline = false;
  eachOutline(*object, [&](const fills::OutlinePtr& outline) {
    hasOutline = true;
    if (found) return;
    // Neighbouring objects often share an outline, and this saves the lookup in the map. Outlines
    // that scale are never put into `lastOutline_`, so a verdict for one object's width is not
    // used for another.
    if (outline.get() == lastOutline_) {
      found = lastSuits_;
    } else if (outline->scalesWithObject) {
      found = suits(*outline, shownWidth(*outline, object->transformation));
    } else {
      const auto [known, isNew] = outlines_.try_emplace(outline.get());
      if (isNew) known->second = suits(*outline, outline->width);
      lastOutline_ = outline.get();
      found = lastSuits_ = known->second;
    }
  });
  // When no outline was reported, only a path or a text counts as being without one.
  return hasOutline ? found : info_.noOutline && (object->path || document::isText(*object));
}

}  // namespace finding
