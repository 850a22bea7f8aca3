#include "tools/base/Ties.h"

#include <algorithm>
#include <limits>
#include <ranges>
#include <unordered_set>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/CoveredAreas.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/MeasuringPlane.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/snapping/MeasuredPoints.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Hits.h"
#include "tools/base/HeldPoints.h"
#include "tools/base/MeasuredParts.h"
#include "tools/base/Pointing.h"

namespace tools {

namespace {

/// Callouts and connectors end within all that is seen, also where nobody can give that another
/// outline: in a symbol, or on the side of a body.
constexpr document::Bars toEndWithin = document::toClick | document::Bars{document::Bar::figure};

/// What has its outline right under the pointer: a callout leads to that, and not to a part in
/// front that lies a few pixels beside it. Null for anything else.
const document::Node* outlineUnder(const CZozivorView& view, Point place) {
  constexpr double pixels = 1.5;
  const document::Node* const object = objectAt(view, place, pixels);
  const bool isMeant =
      object && object->path && !document::isText(*object) &&
      !document::isPartOfDimension(view.GetDocument()->version(), *object) &&
      geometry::nearestPlace(*object->path, place, view.zoom().pixelsInDrawing(pixels),
                             object->transformation);
  return isMeant ? object : nullptr;
}

/// Several parts can have a point there, as a pipe and the flange in its middle. A callout leads to
/// the one in front.
End onPartInFront(const CZozivorView& view, const End& end) {
  const document::Node* const part = end.isTied() ? outlineUnder(view, end.place) : nullptr;
  if (!part || part->id == end.object) return end;
  const End there = endOn(view.GetDocument()->version(), *part, end);
  return there.isTied() ? there : end;
}

bool isPart(const document::Version& version, const document::Node& object) {
  return !document::isText(object) && !document::isPartOfDimension(version, object) &&
         object.pathType != document::PathType::guideline;
}

/// What is meant by an end amid lines: the smallest closed one, or that of a smaller group which
/// lies nearest. Parts are drawn so, above all those of 3D models.
const document::Node* partAround(const CZozivorView& view, Point place) {
  const document::Version& version = view.GetDocument()->version();
  const document::Node* const page = activePage(version);
  const document::Node* found = outlineAround(view, place, toEndWithin);
  if (!page) return found;
  const auto sizeOf = [&](const document::Node& node) {
    const Rect& box = version.box(node);
    return double(box.width()) * double(box.height());
  };
  double smallest = found ? sizeOf(*found) : std::numeric_limits<double>::infinity();
  std::unordered_set<document::NodeId> known;
  const auto look = [&](const document::Node& part) {
    if (!known.insert(part.id).second || sizeOf(part) >= smallest) return;
    const auto lines = linesAround(version, part, place, toEndWithin);
    if (lines.empty()) return;
    smallest = sizeOf(part);
    double nearest = std::numeric_limits<double>::infinity();
    for (const document::Node* const line : lines) {
      const auto there = geometry::nearestPlace(*line->path, place, nearest, line->transformation);
      if (there) nearest = there->distance, found = line;
    }
  };
  // What surrounds the place has lines beside it.
  const Rect& all = version.paintedBox(*page);
  for (const document::Node* const line :
       version.drawn(*page, Rect::between({all.left, place.y}, {all.right, place.y})))
    look(*version.parent(*line));
  return found;
}

/// The frontmost object there. Lines of dimensions only run across it, but their words can be
/// meant.
const document::Node* objectFor(Purpose purpose, const CZozivorView& view, Point place,
                                document::NodeId pulled) {
  const document::Version& version = view.GetDocument()->version();
  const auto isPulled = [&](const document::Node* object) {
    return version.isWithin(*object, pulled);
  };
  const document::Node* first = purpose == Purpose::explains ? outlineUnder(view, place) : nullptr;
  if (!first) first = objectAt(view, place);
  std::vector<const document::Node*> all;
  if (first && isPulled(first)) {
    all = objectsAt(view, place);
    std::erase_if(all, isPulled);
    first = all.empty() ? nullptr : all.front();
  }
  const bool isMeant = purpose == Purpose::connects ||
                       (purpose == Purpose::explains && first && document::isText(*first));
  if (!first || isMeant || !document::isPartOfDimension(version, *first)) return first;
  if (all.empty()) all = objectsAt(view, place);
  for (const document::Node* object : all) {
    if (!document::isPartOfDimension(version, *object)) return object;
  }
  return purpose == Purpose::explains && !partAround(view, place) ? first : nullptr;
}

/// What is locked, or lies on another layer than the only one that is edited, can't be clicked. But
/// it is seen, and the pointer keeps to its edges.
bool isOutOfReach(const document::Version& version, const document::Node& object) {
  using document::Bar;
  return !isFree(version, object, {Bar::locked, Bar::lockedLayer, Bar::otherLayer}) &&
         isPart(version, object);
}

/// The part on whose edge the pointer has come to lie.
const document::Node* edgeAt(CZozivorView& view, Point place) {
  const document::Snapped* const snapped = view.GetSnappingMgr().last();
  if (!snapped || snapped->aside != 0 || rounded(snapped->place) != place) return nullptr;
  const document::Version& version = view.GetDocument()->version();
  const document::Node* const object = version.find(snapped->object);
  return object && isPart(version, *object) ? object : nullptr;
}

/// Where edges cross, that in front is seen to run on: it is measured, and not what it hides.
const document::Node* measuredEdgeAt(CZozivorView& view, Point place) {
  const document::Node* const edge = edgeAt(view, place);
  if (!edge) return nullptr;
  const document::Version& version = view.GetDocument()->version();
  const auto parts = partsAt(version, place);
  const auto runsThere = [&](const document::Node* part) {
    return isPart(version, *part) && document::runsThrough(*part, RealPoint(place));
  };
  const auto inFront = std::ranges::find_if(parts | std::views::reverse, runsThere);
  return inFront == parts.rend() ? edge : *inFront;
}

/// A callout leads to a part out of reach, and not to what that hides, nor to the line of another
/// one that runs across it: `found` can be clicked, or is null. Answers which is meant. A picture
/// below a tracing isn't.
const document::Node* partInFront(CZozivorView& view, Point place, const document::Node* found) {
  const document::Version& version = view.GetDocument()->version();
  std::vector<const document::Node*> parts = shownAt(version, place, 0);
  std::erase_if(parts, [&](const document::Node* part) {
    return part->pathType == document::PathType::bitmap || !isOutOfReach(version, *part) ||
           !covers(version, *part, place);
  });
  const document::Node* const edge = edgeAt(view, place);
  if (edge && isOutOfReach(version, *edge)) parts.push_back(edge);
  const auto isLine = [&](const document::Node& object) {
    return !document::isText(object) && document::isPartOfDimension(version, object);
  };
  for (const document::Node* const part : parts)
    if (!found || isLine(*found) || version.isBehind(*found, *part)) found = part;
  return found;
}

/// Where a connector ends that is tied itself, another one goes to the same object, and so does a
/// dimension: they would follow the line otherwise, which gets bends, and not the object.
End throughConnectors(const document::Version& version, End end) {
  constexpr double tolerance = 2;
  constexpr int longestRow = 32;
  for (int i = 0; i < longestRow; ++i) {
    const document::Node* const line = version.find(end.object);
    if (!line || line->pathType != document::PathType::connector || !line->details || !line->path ||
        line->path->points.empty()) {
      break;
    }
    const auto& points = line->path->points;
    const std::vector<document::Link>& ties = line->details->links.to;
    const auto tie = std::ranges::find_if(ties, [&](const document::Link& each) {
      const bool isStart = each.role == document::LinkRole::start;
      const RealPoint there(isStart ? points.front() : points.back());
      return length(line->transformation.map(there) - RealPoint(end.place)) <= tolerance;
    });
    if (tie == ties.end()) break;
    end.object = tie->node;
    end.point = tie->point;
  }
  return end;
}

/// Whether it is the middle or a corner of a part that another one hides there: nobody points at
/// that. Words in the middle of a device hide nothing.
bool isHiddenByPart(const CZozivorView& view, const End& end) {
  const document::Version& version = view.GetDocument()->version();
  const document::Node* const object = version.find(end.object);
  const document::Node* const seen = object ? objectAt(view, end.place) : nullptr;
  return object && !(seen && document::isText(*seen)) &&
         document::isPaintedOver(version, *activePage(version), *object, end.place);
}

/// A connector may run across a device as long as no line leads to that, or end on it right beside
/// the place. Who ends another one on its edge there means the device, and not the line.
End onDeviceUnderLine(const CZozivorView& view, const End& end, document::NodeId pulled) {
  const document::Version& version = view.GetDocument()->version();
  const document::Node* const line = version.find(end.object);
  if (!line || line->pathType != document::PathType::connector || !line->path ||
      line->path->points.empty())
    return end;
  const auto& points = line->path->points;
  const double within = view.zoom().pixelsInDrawing(4);
  const auto onLine = geometry::nearestPlace(*line->path, end.place, within, line->transformation);
  for (const document::Node* object : objectsAt(view, end.place)) {
    if (!object->path || object->pathType == document::PathType::connector ||
        document::isText(*object) || document::isPartOfDimension(version, *object) ||
        version.isWithin(*object, pulled))
      continue;
    const Rect& box = version.box(*object);
    const bool leadsThere = box.contains(line->transformation.map(points.front())) ||
                            box.contains(line->transformation.map(points.back()));
    const auto onEdge =
        geometry::nearestPlace(*object->path, end.place, within, object->transformation);
    const bool isMeant = onEdge && (!leadsThere || !onLine ||
                                    onEdge->distance + document::samePlace < onLine->distance);
    if (isMeant) return {end.place, object->id};
  }
  return end;
}

/// Words in a shape or along its line can be taken away and written anew: what ends on those in it,
/// or on the line below the others, means the shape.
End onShapeOfWords(const document::Version& version, const End& end) {
  const document::Node* const text = version.find(end.object);
  const document::Node* const shape = text ? version.find(document::shapeOf(*text)) : nullptr;
  if (!shape || !document::isText(*text)) return end;
  if (document::lineUnder(*text) && !document::runsThrough(*shape, RealPoint(end.place)))
    return end;
  const auto place = document::objectPoint(version, *shape, end.point);
  const bool isThere = place && length(*place - RealPoint(end.place)) <= 2;
  return {end.place, shape->id, isThere ? end.point : document::snapIndex::none};
}

}  // namespace

End endAt(CZozivorView& view, const Pointer& at) {
  const document::Snapped* snapped = view.GetSnappingMgr().last();
  // A line that keeps to steps ends beside what the pointer has snapped to.
  const bool isPoint =
      snapped && snapped->index != document::snapIndex::none && rounded(snapped->place) == at.place;
  if (!isPoint || snapped->aside != 0) return {at.place};
  return {at.place, snapped->object, snapped->index};
}

End endOnObjectAt(CZozivorView& view, const Pointer& at, Purpose purpose, document::NodeId pulled) {
  End end = endAt(view, at);
  if (purpose != Purpose::measures && isHiddenByPart(view, end)) end = {end.place};
  if (purpose == Purpose::explains) end = onPartInFront(view, end);
  if (!end.isTied()) {
    // Not what lies some pixels beside that, in front of it.
    const document::Node* object =
        purpose == Purpose::measures ? measuredEdgeAt(view, at.place) : nullptr;
    if (!object) object = objectFor(purpose, view, at.place, pulled);
    if (!object && purpose != Purpose::measures) object = partAround(view, at.place);
    if (purpose == Purpose::explains) object = partInFront(view, at.place, object);
    if (object) end.object = object->id;
    if (purpose == Purpose::measures) end = onHiddenPoint(view, end);
  }
  const document::Version& version = view.GetDocument()->version();
  end = throughConnectors(version, onShapeOfWords(version, end));
  end = purpose == Purpose::connects ? onDeviceUnderLine(view, end, pulled) : inHole(version, end);
  const document::Node* const object = version.find(end.object);
  return object && version.isWithin(*object, pulled) ? End{end.place} : end;
}

End onKeyFrame(const document::Version& version, End end) {
  const document::Node* const part = version.find(originalOf(version, end.object));
  if (!part) return end;
  const auto point = objectPoint(version, *part, end.point);
  const RealPoint way =
      point ? *point - end.place
            : version.box(*part).centre() - version.box(*version.find(end.object)).centre();
  end.place = rounded(end.place + way);
  if (end.pointed) end.pointed = rounded(*end.pointed + way);
  end.object = part->id;
  return end;
}

document::Version frameOf(const document::Version& version, std::span<const End> ends) {
  for (const End& end : ends) {
    const document::Node* const keyFrame = keyFrameAround(version, end.object);
    if (keyFrame && !version.isShown(*keyFrame))
      return version.atFrame(timeLineOf(*keyFrame).value_or(document::TimeLine()).start);
  }
  return version;
}

bool follows(const document::Version& version, const document::Node& node,
             const std::function<bool(const document::Node&)>& isMoved) {
  using document::LinkRole;
  constexpr LinkRole places[] = {LinkRole::control, LinkRole::start, LinkRole::end, LinkRole::path,
                                 LinkRole::vertex};
  // Connectors can be tied to each other: none is asked twice.
  std::vector<const document::Node*> asked{&node};
  for (std::size_t i = 0; i < asked.size(); ++i)
    for (const document::Node* at = asked[i]; at; at = version.parent(*at)) {
      if (!at->details) continue;
      for (const document::Link& link : at->details->links.to) {
        const document::Node* const other = version.find(link.node);
        if (!other || std::ranges::count(places, link.role) == 0) continue;
        if (isMoved(*other)) return true;
        if (std::ranges::count(asked, other) == 0) asked.push_back(other);
      }
    }
  return false;
}

bool isInReach(const document::Version& version, const document::Node& follower,
               const document::Link& tie) {
  const document::Node* const object = version.find(tie.node);
  if (!object) return false;
  const document::Node* const here = version.pageOf(follower);
  const document::Node* const there = version.pageOf(*object);
  return !here || !there || here == there || here->flags.master || there->flags.master;
}

std::optional<Matrix> planeUnderAll(const document::Version& version,
                                    const std::vector<document::NodeId>& parts) {
  if (!std::ranges::all_of(parts, [&](document::NodeId id) { return version.find(id); }))
    return std::nullopt;
  std::optional<Matrix> common;
  for (const document::Node* const piece : piecesOf(version, parts, {})) {
    const auto plane = planeUnder(*piece, version.data().drawingProfile);
    if (!plane || (common && common != plane)) return std::nullopt;
    common = plane;
  }
  return common;
}

bool lieOnPlanes(const document::Version& version, const std::vector<document::NodeId>& parts) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  // What was drawn on such a front doesn't tell that from the page. Only how deep its body is does.
  const bool isFrontFlat = document::isFrontFlat(profile);
  bool isAnySlanting = false;
  for (const document::Node* const piece : piecesOf(version, parts, {})) {
    // The sides of a body are free lines. Its shape tells.
    const document::Node& shape = *version.find(document::shapeOfBody(version, piece->id));
    const bool isSlanting =
        shape.flags.showsBody || planeUnder(shape, profile) || (isFrontFlat && &shape != piece);
    if (!isSlanting && !isFrontFlat && ownPlaneOf(shape, profile)) return false;
    isAnySlanting |= isSlanting;
  }
  return isAnySlanting;
}

}  // namespace tools
