#include "document/SharedPlane.h"

#include <algorithm>
#include <cmath>

#include "base/Directions.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Masters.h"
#include "document/MeasuringPlane.h"
#include "document/PointSharing.h"
#include "document/Reach.h"
#include "document/ShownBody.h"
#include "document/Standing.h"
#include "document/Symbols.h"
#include "document/TextFrames.h"
#include "document/Within.h"
#include "document/preferences/WPrefsDoc.h"
#include "document/snapping/ObjectPoints.h"

namespace document {

namespace {

/// Once they were changed on the page, the lines of a body run along other ways. But they led out
/// of each plane when they were drawn.
bool haveShownBody(const std::vector<const Node*>& lines, const CDrawingProfile& profile) {
  if (lines.empty()) return false;
  const Matrix& change = lines.front()->transformation;
  if (change.isTranslation() || !change.isInvertible()) return false;
  return std::ranges::all_of(slantingPlanes, [&](EDrawingPlane each) {
    return showBody(lines, profile, profile.matrixOf(each), change.inverted());
  });
}

/// How far the body leads that was extruded from a face; none where there is none.
RealPoint depthOf(const Version& version, const Node& face) {
  const Node* const body = version.find(effectFor(version, face, PathType::extrude));
  return body ? wayOf(effectOf(*body)) : RealPoint();
}

/// The plane of a face from which a body was extruded along an axis: that leads out of it.
std::optional<Matrix> planeOutOf(RealPoint way, const CDrawingProfile& profile) {
  if (way == RealPoint()) return std::nullopt;
  const auto [across, up, toViewer] = profile.axes();
  if (isAlong(way, up)) return profile.matrixOf(EDrawingPlane::xz);
  if (isAlong(way, across)) return profile.matrixOf(EDrawingPlane::zy);
  if (isAlong(way, toViewer)) return profile.matrixOf(EDrawingPlane::xy);
  return std::nullopt;
}

/// Whether the face of a body has left the plane on which it was drawn, as the front of something
/// that was mirrored on the page: the body led along an axis, and leads along none now.
bool hasLeftPlane(const Node& face, RealPoint way, const CDrawingProfile& profile) {
  if (way == RealPoint() || !face.transformation.isInvertible()) return false;
  return std::ranges::any_of(slantingPlanes, [&](EDrawingPlane each) {
    const Matrix plane = profile.matrixOf(each);
    const auto ledOut = [&](const Matrix& change) {
      return isTurned(change, {}) &&
             isAlong(change.inverted().mapVector(way), wayOutOf(plane, profile));
    };
    // What was drawn flat was laid there first.
    return ledOut(face.transformation) || ledOut(then(plane.inverted(), face.transformation));
  });
}

/// Whether a symbol is a window, a sign or the like of free lines, which was drawn on a face. Once
/// it was turned, only its definition tells.
bool liesOnFace(const Version& version, const Node& symbol, const CDrawingProfile& profile) {
  std::optional<Matrix> face;
  const auto isThere = [&](const Node* piece) {
    const auto own = faceUnder(*piece, profile);
    if (!face) face = own;
    return own && own == face;
  };
  return std::ranges::all_of(piecesOf(version, {definitionOf(symbol)}, {}), isThere) && face;
}

/// What several things say about where they lie, each piece for itself.
struct Lying {
  /// That of the plates and other faces.
  std::optional<Matrix> plane;
  /// There are faces on another plane, too.
  bool isOnSeveral = false;
  /// Words, photographs, arrows and the like lie on the page.
  bool hasUpright = false;
  bool hasDimensions = false;
  /// From a drawing with another projection, or a picture: that lies on none of the planes.
  bool hasForeignBody = false;
  /// Something was turned or mirrored on the page, as the walls of a box.
  bool hasPartOfPicture = false;
  std::vector<const Node*> faces;
  /// These don't tell.
  std::vector<const Node*> freeLines;
  std::vector<const Node*> sidesOfExtruded;

  /// Together, though the floor of a mirrored box still looks as if it lay on one.
  bool liesOnNoPlane() const {
    return isOnSeveral || hasForeignBody || (plane && hasPartOfPicture);
  }
};
Lying lyingOf(const Version& version, const std::vector<NodeId>& objects,
              const CDrawingProfile& profile, EDrawingPlane inUse) {
  const bool isFrontFlat = profile.matrixOf(EDrawingPlane::xy).isIdentity();
  Lying all;
  const auto ask = [&](const auto& self, const Node& object, const Node* around,
                       bool isInSymbol) -> void {
    if (const Node* const whole = wholeShownBy(version, object)) {
      if (object.treeNodeType == TreeNodeType::symbolInstance)
        isInSymbol = !liesOnFace(version, object, profile);
      return version.forEachChild(*whole,
                                  [&](const Node& part) { self(self, part, whole, isInSymbol); });
    }
    if (isPartOfDimension(version, object)) {
      all.hasDimensions = true;
      return;
    }
    if (bodyAround(version, object)) return all.sidesOfExtruded.push_back(&object);
    std::optional<Matrix> told = ownPlaneOf(object, profile);
    // In cabinet projection a shape on the page is the front of something.
    const bool isKnown = told && object.details && object.details->plane == told;
    bool isShape = !isText(object) && object.details && object.details->recipe;
    if (!told && inUse != EDrawingPlane::flat) {
      const RealPoint depth = depthOf(version, object);
      told = planeOutOf(depth, profile);
      isShape = told.has_value();
      all.hasForeignBody |= !told && hasLeftPlane(object, depth, profile);
    }
    all.hasForeignBody |= told && told->isIdentity() && !isKnown &&
                          isSkewed(object.transformation) && bodyOf(version, object);
    if (told && (!told->isIdentity() || (isFrontFlat && isShape))) {
      all.isOnSeveral |= all.plane && all.plane != told;
      all.plane = told;
      all.faces.push_back(&object);
    } else if (told || isInSymbol) {
      all.hasUpright = true;
      all.hasPartOfPicture |=
          told && !isKnown && !isText(object) && isSkewedOffPage(object.transformation);
    } else {
      all.hasPartOfPicture |= inUse != EDrawingPlane::flat && bodyOf(version, object);
      all.freeLines.push_back(&object);
      // By itself a line of a model may be measured on its face.
      const bool isInGroup = around && around->treeNodeType == TreeNodeType::group;
      all.hasForeignBody |= isInGroup && (around->flags.showsBody || object.flags.showsBody);
    }
  };
  for (const NodeId id : withSources(version, objects))
    if (const Node* const object = version.find(id))
      ask(ask, *object, nullptr, isShownBySymbol(version, *object));
  return all;
}

}  // namespace

EDrawingPlane planeInUse(const Version& version) {
  return EDrawingPlane(version.preferences().GetDrawingPlane());
}

Version asDrawn(const Version& version, const std::vector<NodeId>& parts, const Matrix& inUse) {
  std::optional<CDrawingProfile> other;
  // What was turned on the page and then stretched looks like a floor. Bodies lead out of one.
  bool isTold = !isTurned(inUse, {});
  for (const NodeId id : parts) {
    const Node* const part = version.find(id);
    if (!part) return version;
    const Node& shape = shapeOfBody(version, *part);
    if (!other) other = otherProjectionUnder(shape, version.data().drawingProfile);
    const auto plane = other ? planeUnder(shape, *other) : std::nullopt;
    if (!plane) return version;
    const RealPoint depth = wayToFarEnd(version, shape);
    isTold |= depth == RealPoint() ? isSkewedOffPage(shape.transformation)
                                   : leadsAlong(depth, wayOutOf(*plane, *other));
  }
  if (!other || !isTold) return version;
  Draft drawn(version);
  drawn.data().drawingProfile = *other;
  return drawn.version();
}

void seeAsDrawn(const Draft& draft, const std::vector<NodeId>& parts, const Matrix& inUse,
                const std::function<void(const Draft&)>& look) {
  const Version before = asDrawn(draft.before(), parts, inUse);
  const CDrawingProfile &own = before.data().drawingProfile,
                        &now = draft.version().data().drawingProfile;
  if (own == draft.before().data().drawingProfile) return look(draft);
  Draft drawn(draft.version());
  drawn.data().drawingProfile = own;
  drawn.doSince(before, [&] {
    if (draft.planeOfMoves()) drawn.moveOn(planeIn(own, *draft.planeOfMoves(), now));
    look(drawn);
  });
}

Matrix planeIn(const CDrawingProfile& profile, const Matrix& plane, const CDrawingProfile& other) {
  for (const EDrawingPlane each : slantingPlanes)
    if (plane == other.matrixOf(each)) return profile.matrixOf(each);
  return plane;
}

EDrawingPlane planeOfAll(const Version& version, const std::vector<NodeId>& objects,
                         EDrawingPlane inUse) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  // A body by itself is no picture, but lies as its shape does.
  const Lying all = inUse == EDrawingPlane::flat
                        ? lyingOf(version, shapesMeantBy(version, objects), profile, inUse)
                        : lyingOf(version, objects, profile, inUse);
  // Who draws flat fits whole pictures to the page, and only plates by themselves to their plane.
  const bool isPicture =
      all.hasUpright || all.hasDimensions || !all.freeLines.empty() || !all.sidesOfExtruded.empty();
  if (inUse == EDrawingPlane::flat && isPicture) return EDrawingPlane::flat;

  // A body is changed as it is seen. Free lines may be sides behind its front.
  const Matrix plane = all.plane.value_or(profile.matrixOf(inUse));
  std::vector<const Node*> edges = all.freeLines;
  if (!edges.empty()) edges.insert(edges.end(), all.faces.begin(), all.faces.end());
  const auto isElsewhere = [&](const Node* line) {
    return all.plane && !mayLieOn(plane, *line, profile);
  };
  if (all.liesOnNoPlane() || std::ranges::any_of(all.freeLines, isElsewhere) ||
      showBody(edges, profile, plane) || haveShownBody(all.freeLines, profile))
    return EDrawingPlane::flat;

  // All else goes along with plates, and free lines by themselves lie where the user works.
  if (!all.plane && (all.hasUpright || !all.sidesOfExtruded.empty())) return EDrawingPlane::flat;
  if (plane == profile.matrixOf(inUse)) return inUse;
  return *std::ranges::find(slantingPlanes, plane,
                            [&](EDrawingPlane each) { return profile.matrixOf(each); });
}

namespace {

/// Where a change only turns an object, or at least stretches it along its sides: on its own plane
/// rather than on others. `changeOn` shows what it is on one.
template <class See>
PlaneChange simplest(const CDrawingProfile& profile, EDrawingPlane own, const See& changeOn) {
  std::vector planes{own, EDrawingPlane::flat};
  planes.insert(planes.end(), slantingPlanes.begin(), slantingPlanes.end());
  for (const bool mayBeStretched : {false, true})
    for (const EDrawingPlane each : planes)
      if (const Matrix change = changeOn(profile.matrixOf(each));
          mayBeStretched ? !isSkewedOffPage(change) : isTurned(change, {}))
        return {isNearlyTurnedAlike(change, {}) ? Matrix() : change, each};
  return {changeOn(profile.matrixOf(own)), own};
}

PlaneChange simplest(const CDrawingProfile& profile, EDrawingPlane own, const Matrix& onPage) {
  return simplest(profile, own,
                  [&](const Matrix& plane) { return then(then(plane, onPage), plane.inverted()); });
}

}  // namespace

std::optional<PlaneChange> changeSinceDrawn(const Version& version,
                                            const std::vector<NodeId>& objects) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  if (objects.size() == 1)
    return simplest(profile, planeOfAll(version, objects, planeInUse(version)),
                    [&](const Matrix& plane) {
                      return changeSinceDrawn(*version.find(objects.front()), plane, profile);
                    });
  std::vector<const Node*> parts;
  for (const NodeId id : objects)
    // Bodies and dimensions go along with their shapes.
    if (const Node* const part = version.find(id); part->treeNodeType != TreeNodeType::linkGroup)
      parts.push_back(part);
  const auto liesLikeFirst = [&](const Node* part) {
    return isNearlyTurnedAlike(part->transformation, parts.front()->transformation);
  };
  if (std::ranges::all_of(parts, liesLikeFirst)) return std::nullopt;
  std::vector<Matrix> planes{{}};
  for (const EDrawingPlane each : slantingPlanes) planes.push_back(profile.matrixOf(each));
  for (const Matrix& plane : planes) {
    const Matrix change = then(plane.inverted(), parts.front()->transformation);
    const auto isChangedSo = [&](const Node* part) {
      return std::ranges::any_of(planes, [&](const Matrix& drawnOn) {
        // Groups, symbols and free lines are in themselves as they lay where they were made.
        return (isFlatInItself(*part) || drawnOn.isIdentity()) &&
               isNearlyTurnedAlike(then(drawnOn, change), part->transformation);
      });
    };
    if (!std::ranges::all_of(parts, isChangedSo)) continue;
    const PlaneChange shared = simplest(profile, EDrawingPlane::flat, change);
    if (shared.plane == EDrawingPlane::flat) return shared;
  }
  return std::nullopt;
}

bool areFreeLines(const Version& version, const std::vector<NodeId>& objects, EDrawingPlane inUse) {
  return std::ranges::all_of(objects, [&](NodeId id) {
    const Lying own = lyingOf(version, {id}, version.data().drawingProfile, inUse);
    return !own.plane && !own.hasUpright && own.sidesOfExtruded.empty();
  });
}

std::optional<DrawnPlane> sharedPlane(const Version& version, const std::vector<NodeId>& objects,
                                      EDrawingPlane inUse) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  const Matrix plane = profile.matrixOf(inUse);
  const Lying all = lyingOf(version, objects, profile, inUse);
  const bool isElsewhere = all.plane && all.plane != plane;
  const bool isExtruded = inUse == EDrawingPlane::flat
                              ? showBody(all.sidesOfExtruded, profile, plane)
                              : !all.sidesOfExtruded.empty();
  const bool isBody = all.liesOnNoPlane() || isExtruded ||
                      showBody(all.freeLines, profile, plane) ||
                      haveShownBody(all.freeLines, profile);
  // Labels stay upright beside plates. Free lines can belong to either.
  const bool isUpright =
      all.hasUpright && !plane.isIdentity() && (!all.plane || !all.freeLines.empty());
  if (isElsewhere || isBody || isUpright) return std::nullopt;
  return DrawnPlane{profile, inUse};
}

DrawnPlane planeOfTurn(const Version& version, NodeId object, const Matrix& change) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  if (change.isTranslation()) return {profile};
  const EDrawingPlane own = planeOfAll(version, {object}, EDrawingPlane::flat);
  return {profile, simplest(profile, own, change).plane};
}

bool haveUpright(const Version& version, const std::vector<NodeId>& objects,
                 const DrawnPlane& plane) {
  return !plane.matrix().isIdentity() &&
         lyingOf(version, objects, plane.profile, plane.plane).hasUpright;
}

std::vector<NodeId> uprightIn(const Version& version, NodeId object, const DrawnPlane& plane) {
  const Node& node = *version.find(object);
  const auto isUpright = [&] {
    const Lying all = lyingOf(version, {object}, plane.profile, plane.plane);
    return all.hasUpright && !all.plane && !all.hasDimensions && all.freeLines.empty() &&
           all.sidesOfExtruded.empty();
  };
  const bool isSymbol = node.treeNodeType == TreeNodeType::symbolInstance;
  if (node.treeNodeType == TreeNodeType::group || (isSymbol && !isUpright())) {
    std::vector<NodeId> found;
    bool areAll = true;
    version.forEachChild(node, [&](const Node& part) {
      const std::vector<NodeId> upright = uprightIn(version, part.id, plane);
      areAll &= upright == std::vector{part.id};
      found.insert(found.end(), upright.begin(), upright.end());
    });
    return areAll && !found.empty() ? std::vector{object} : found;
  }
  // Parts that were turned and then stretched on a plane don't tell that any more. They are no
  // labels.
  if (isSkewedOffPage(node.transformation)) return {};
  return isUpright() ? std::vector{object} : std::vector<NodeId>();
}

Matrix ofUpright(const Matrix& plane, const Matrix& change) {
  const Matrix flat = then(then(plane, change), plane.inverted());
  // On a plane that is seen from behind all turns the other way.
  const Matrix side = Matrix::scaling(plane.determinant() < 0 ? -1 : 1, 1);
  return then(then(side, flat), side);
}

Matrix comingAlong(const Version& version, NodeId upright, const Matrix& change,
                   const Matrix& own) {
  const RealPoint centre = version.box(*version.find(upright)).centre();
  const RealPoint way = change.map(centre) - own.map(centre);
  return then(own, Matrix::translation(way.x, way.y));
}

void changeOn(const DrawnPlane& plane, Draft& draft, NodeId object, const Matrix& change,
              const Matrix& own) {
  const Version before = draft.version();
  std::vector<std::pair<NodeId, Matrix>> others;
  for (const NodeId each : uprightIn(before, object, plane))
    others.emplace_back(each, then(change.inverted(), comingAlong(before, each, change, own)));
  draft.transform(object, change);
  const auto planeKnown = [](const Node& node) {
    return node.details ? node.details->plane : std::nullopt;
  };
  for (const auto& [each, rest] : others) {
    draft.transform(each, rest);
    // Half-way they lay askew, as if on a plane.
    forEachWithin(before, *before.find(each), [&](const Node& was) {
      if (planeKnown(was) != planeKnown(*draft.find(was.id)))
        draft.changeDetails(was.id, [&](Details& details) { details.plane = planeKnown(was); });
    });
  }
}

bool isSeenInProjection(const Version& version, const std::vector<NodeId>& objects,
                        const CDrawingProfile& profile) {
  return showBody(piecesOf(version, objects, {}), profile, {});
}

}  // namespace document
