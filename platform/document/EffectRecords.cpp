// What the records of live effects say: as the user has it, as a master has it, and after their
// objects were transformed.
#include <algorithm>
#include <unordered_set>

#include "document/Clones.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Masters.h"
#include "document/MeasuringPlane.h"
#include "document/PointSharing.h"
#include "document/SharedPlane.h"
#include "document/Standing.h"
#include "document/StandingBodies.h"
#include "document/Symbols.h"
#include "document/TakingAfter.h"
#include "document/Within.h"
#include "document/operations/shapes/Ties.h"
#include "document/snapping/ObjectPoints.h"

namespace document {

namespace {

void setRecipe(Draft& draft, NodeId group, EffectRecipe recipe) {
  draft.changeDetails(group, [&](Details& details) {
    details.recipe = std::make_shared<const Recipe>(std::move(recipe));
  });
}

/// From how the master's object lies to how its clone does. Other objects share the effect alone.
Matrix fromMaster(const Version& version, const Node& master, const Node& clone) {
  const std::vector<NodeId> theirs = controlsOf(master), ours = controlsOf(clone);
  if (theirs.size() != 1 || ours.size() != 1) return {};
  const Node &from = *version.find(theirs.front()), &to = *version.find(ours.front());
  const bool isClone = masterOf(to) == from.id && from.transformation.isInvertible();
  return isClone ? then(from.transformation.inverted(), to.transformation) : Matrix();
}

/// By how much a body turns and grows that led one way and leads another one now.
Matrix turnTo(RealPoint was, RealPoint is) {
  const double along = dot(was, is) / dot(was, was), aside = cross(was, is) / dot(was, was);
  return {along, -aside, 0, aside, along, 0};
}

/// Where a body leads whose shape was laid onto a plane or taken off one: out of where it lies now,
/// as far as before. On the page it is seen like one that was drawn by its front. None for what was
/// changed otherwise.
std::optional<RealPoint> wayOnceLaid(const Version& version, const Node& body, RealPoint way,
                                     const Matrix& change) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  const auto onto = planeLaidOnto(change, profile),
             off = onto ? std::nullopt : planeLaidOnto(change.inverted(), profile);
  if (!onto && !off) return std::nullopt;
  const auto outOf = [&](const std::optional<Matrix>& plane) {
    return plane ? wayOutOf(*plane, profile) : projectionOfPage(profile).wayToViewer();
  };
  const RealPoint out = outOf(off);
  const double depth = length(way) / (leadsAlong(way, out) ? length(out) : 1);
  return outOf(onto) * (lidOf(version, body) ? depth : -depth);
}

/// What an effect is once its objects were transformed. Bodies go on standing on the plane on which
/// their shapes were changed, and contours lie there.
EffectPtr takenAlong(const Version& version, const Node& group, const EffectPtr& effect,
                     const Matrix& change, const std::optional<Matrix>& plane) {
  const bool isOnPlane =
      effect->kind() == EffectKind::extrusion || effect->kind() == EffectKind::contour;
  if (const auto growth =
          isOnPlane ? growthOnPlane(change, version.data().drawingProfile, plane) : std::nullopt)
    return mapped(effect, Matrix::scaling(*growth, *growth));
  const RealPoint way = wayOf(effect);
  const auto laid = way == RealPoint() ? std::nullopt : wayOnceLaid(version, group, way, change);
  return mapped(effect, laid ? turnTo(way, *laid) : change);
}

/// Whether bodies that stand on slanting planes are stretched on the page: that is done to their
/// picture, and depths are a part of it. 80 % across and then 80 % up are 80 % of all. Where the
/// front lies as the page does, bodies that were all drawn there become wider and higher, and stay
/// as deep.
bool isPictureStretched(const Draft& draft, const std::unordered_map<NodeId, Matrix>& transformed) {
  if (draft.planeOfMoves()) return false;
  return std::ranges::any_of(transformed, [&](const auto& each) {
    const auto& [id, change] = each;
    const Node* const shape = draft.find(id);
    return shape && !isTurned(change, {}) && staysOnPlane({}, change) &&
           !staysOnPlane({}, shape->transformation) &&
           effectFor(draft.version(), *shape, PathType::extrude) != noNode;
  });
}

/// Where an object was changed, if that is known. Symbols and clones are made anew by one
/// transformation, whatever was done to them: their shapes tell on which plane they lie, but for
/// free lines and those on the page.
std::optional<Matrix> planeOfChange(const Draft& draft, const Node& object) {
  const bool isNewInSymbol =
      !draft.before().find(object.id) && symbolAround(draft.version(), object);
  const bool isMadeAnew = isNewInSymbol || masterOf(object) != noNode;
  const auto told =
      isMadeAnew ? planeUnder(object, draft.version().data().drawingProfile) : std::nullopt;
  return told ? told : draft.planeOfMoves();
}

/// The same for effects on an object that has been changed already.
EffectPtr takenAlong(const Draft& draft, const Node& object, const Node& group,
                     const EffectPtr& effect, const Matrix& change, bool isPicture) {
  const RealPoint way = wayOf(effect);
  return isPicture && way != RealPoint()
             ? mapped(effect, turnTo(way, change.mapVector(way)))
             : takenAlong(draft.version(), group, effect, change, planeOfChange(draft, object));
}

/// Whether an effect is cloned together with all that it is made from.
bool isClonedWhole(const Version& version, const Node& master, const Node& clone) {
  return std::ranges::equal(controlLinks(clone), controlLinks(master),
                            [&](const Link& own, const Link& theirs) {
                              const Node* const control = version.find(own.node);
                              return control && masterOf(*control) == theirs.node;
                            });
}

std::vector<std::pair<NodeId, EffectPtr>> bodiesIn(const Version& version,
                                                   const std::vector<NodeId>& nodes) {
  std::vector<std::pair<NodeId, EffectPtr>> bodies;
  for (const NodeId id : nodes) {
    const Node* const node = version.find(id);
    if (!node) continue;
    forEachWithin(version, *node, [&](const Node& each) {
      if (isBody(each)) bodies.emplace_back(each.id, effectOf(each));
    });
  }
  return bodies;
}

}  // namespace

BodyWays bodyWays(const Version& version, NodeId from, NodeId to) {
  const auto theirs = bodiesIn(version, {from}), ours = bodiesIn(version, {to});
  BodyWays ways;
  if (theirs.size() != ours.size()) return ways;
  for (std::size_t i = 0; i < ours.size(); ++i) {
    const RealPoint way = wayOf(theirs[i].second), here = wayOf(ours[i].second);
    if (way != RealPoint() && here != RealPoint()) ways.emplace_back(way, here);
  }
  return ways;
}

void rebuildWithTies(Draft& draft, NodeId group, bool isBody, const PlaceNow& placeNow) {
  const std::vector<NodeId> parts = partsOf(draft.version(), group);
  const Version before = draft.version();
  rebuildEffect(draft, group);
  takeTiesAlong(draft, before, parts, partsOf(draft.version(), group), placeNow, isBody);
}

/// What was tied to the body goes along with it when that is led elsewhere. Answers whether its
/// parts were made anew for that.
static bool setEffect(Draft& draft, NodeId group, EffectPtr effect, double tolerance) {
  const Version last = draft.version();
  const Spot before = spotOfEffect(last, *last.find(group));
  const RealPoint was = wayOf(effectOf(*draft.find(group))), is = wayOf(effect);
  setRecipe(draft, group, {std::move(effect), tolerance, effectRecipeOf(*draft.find(group))->made});
  const Spot now = spotOfEffect(draft.version(), *draft.find(group));
  if (now.side != before.side || now.sibling != before.sibling) draft.move(group, now);
  if (was == is || was == RealPoint() || is == RealPoint()) return false;
  rebuildWithTies(draft, group, true, [&](const Node& part, RealPoint place) {
    return place + wayInto(*draft.find(group), last, part, place);
  });
  return true;
}

void transformAgain(Draft& draft, const std::vector<NodeId>& nodes, const Matrix& matrix,
                    const BodyWays& ways) {
  if (nodes.empty()) return;
  const Version before = draft.version();
  const auto bodies = bodiesIn(before, nodes);
  // Labels come along upright, but on the page all is turned alike.
  const DrawnPlane plane = planeOfTurn(before, nodes.front(), matrix);
  const Matrix own = ofUpright(plane.matrix(), matrix);
  const bool isOfPage = isTurned(matrix, {}) || plane.matrix().isIdentity();
  for (const NodeId id : nodes)
    isOfPage ? draft.transform(id, matrix) : changeOn(plane, draft, id, matrix, own);
  if (bodies.empty()) return;
  const auto shapeOf = [&](NodeId body) -> const Node& {
    return shapeMeantBy(draft.version(), *draft.find(body));
  };
  std::unordered_map<NodeId, Matrix> shapes;
  for (const auto& [id, told] : bodies) shapes.emplace(shapeOf(id).id, matrix);
  const bool isPicture = isPictureStretched(draft, shapes);
  std::vector<std::pair<NodeId, EffectPtr>> known;
  BodyWays all;
  for (const auto& [id, told] : bodies) {
    const RealPoint way = wayOf(told);
    if (way == RealPoint()) continue;
    const auto same = std::ranges::find_if(ways, [&](const auto& each) {
      return std::abs(cross(each.first, way)) <= 1e-4 * length(each.first) * length(way);
    });
    const EffectPtr now = same == ways.end() ? takenAlong(draft, shapeOf(id), *draft.find(id), told,
                                                          matrix, isPicture)
                                             : mapped(told, turnTo(same->first, same->second));
    if (same != ways.end()) known.emplace_back(id, now);
    all.emplace_back(way, wayOf(now));
  }
  // What is tied to bodies asks where these lie.
  holdTogether(draft, before, nodes, matrix, all);
  draft.takeEffectsAlong();
  for (const auto& [id, effect] : known)
    setEffect(draft, id, effect, effectRecipeOf(*draft.find(id))->tolerance);
}

void changeEffect(Draft& draft, NodeId group, EffectPtr effect, double tolerance) {
  // In a clone, what holds on it goes along with it from now on.
  (void)tieToChanged(draft, group);
  leaveMaster(draft, group);
  if (!setEffect(draft, group, std::move(effect), tolerance)) rebuildEffect(draft, group);
}

Effects recoloured(const Version& version, const Node& control, const NextColour& next) {
  Effects all;
  for (const NodeId id : effectsOnAlone(version, control)) {
    const Node& group = *version.find(id);
    const auto* const effect = effectAs<GroupEffect>(group);
    EffectPtr now = effect ? effect->recoloured({version, controlLinks(group)}, next) : nullptr;
    if (now && !effect->isSameAs(*now)) all.emplace(id, std::move(now));
  }
  return all;
}

void setEffects(Draft& draft, const Effects& effects) {
  for (const auto& [group, effect] : effects)
    if (!effects.contains(masterOf(*draft.find(group))))
      changeEffect(draft, group, effect, effectRecipeOf(*draft.find(group))->tolerance);
}

/// The body on a clone stays so many times as deep as that of its master. How wide the clone is
/// doesn't tell: it may have got its width and its height one after the other. Null for other
/// effects, and for bodies that are new.
static EffectPtr bodyTakenAfter(const Draft& draft, const Node& master, const Node& clone,
                                const EffectPtr& asTold) {
  const Node* const theirs = draft.before().find(master.id);
  const Node* const own = draft.before().find(clone.id);
  if (!theirs || !own) {
    // Copies of clones, or of their masters, are as deep as these. A body is new where its shape
    // was there before.
    const bool isCopied = own || !draft.before().find(controlsOf(clone).front());
    return isCopied && isBody(clone) && isSame(effectOf(clone), asTold) ? asTold : nullptr;
  }
  const RealPoint was = wayOf(effectOf(*theirs)), is = wayOf(effectOf(*own));
  if (was == RealPoint() || is == RealPoint() || leadsElsewhere(was, is)) return nullptr;
  if (isSame(effectOf(*theirs), effectOf(master))) return effectOf(clone);
  const double growth = length(is) / length(was);
  return mapped(asTold, Matrix::scaling(growth, growth));
}

EffectPtr madeFor(const Version& version, const Node& object, const EffectPtr& effect,
                  EDrawingPlane inUse) {
  const RealPoint way = wayOf(effect);
  if (way == RealPoint()) return effect;
  const CDrawingProfile& profile = version.data().drawingProfile;
  const RealPoint out =
      wayOutOf(profile.matrixOf(planeOfAll(version, {object.id}, inUse)), profile);
  if (out == RealPoint() || leadsAlong(way, out)) return effect;
  for (const EDrawingPlane each : slantingPlanes) {
    const RealPoint axis = wayOutOf(profile.matrixOf(each), profile);
    if (leadsAlong(way, axis))
      return mapped(effect, turnTo(way, out * (dot(way, axis) / dot(axis, axis))));
  }
  return effect;
}

void followMaster(Draft& draft, NodeId group) {
  const Links& links = draft.find(group)->details->links;
  if (std::ranges::count(links.to, LinkRole::master, &Link::role) == 0) return;
  const Node* const master = draft.find(links.find(LinkRole::master));
  const EffectRecipe* const recipe = master ? effectRecipeOf(*master) : nullptr;
  if (!recipe) return leaveMaster(draft, group);
  const Matrix change = fromMaster(draft.version(), *master, *draft.find(group));
  const EffectRecipe& ours = *effectRecipeOf(*draft.find(group));
  const Node& control = *draft.find(controlsOf(*draft.find(group)).front());
  const EffectPtr asTold =
      isClonedWhole(draft.version(), *master, *draft.find(group))
          ? recipe->effect
          : madeFor(draft.version(), control, takenAfter(ours.effect, recipe->effect));
  const auto taken = [&] {
    if (const EffectPtr body = bodyTakenAfter(draft, *master, *draft.find(group), asTold))
      return body;
    return takenAlong(draft.version(), *draft.find(group), asTold, change,
                      planeOfChange(draft, control));
  };
  const bool isLaidAlike = isNearlyTurnedAlike(change, Matrix());
  const EffectRecipe theirs{isLaidAlike ? asTold : taken(), recipe->tolerance, nullptr};
  if (theirs == ours && theirs.tolerance == ours.tolerance) return;
  setEffect(draft, group, theirs.effect, theirs.tolerance);
}

void takeEffectsAlong(Draft& draft, const std::unordered_map<NodeId, Matrix>& transformed) {
  std::optional<bool> isPicture;
  std::unordered_set<NodeId> seen;
  // Bodies are made anew when all have learnt their depth: clones ask their masters for it.
  std::vector<std::function<void()>> rebuilding;
  for (const auto& [id, change] : transformed) {
    const Node* const control = draft.find(id);
    if (!control || change.isTranslation()) continue;
    for (const NodeId group : effectsOn(draft.version(), *control)) {
      const auto wentAlong = [&, &change = change](NodeId other) {
        const auto found = transformed.find(other);
        return found != transformed.end() && isTurnedAlike(found->second, change);
      };
      if (!seen.insert(group).second ||
          !std::ranges::all_of(controlsOf(*draft.find(group)), wentAlong)) {
        continue;
      }
      EffectRecipe recipe = *effectRecipeOf(*draft.find(group));
      const Making making{draft.version(), controlLinks(*draft.find(group))};
      const auto* const sharing = effectAs<PointSharing>(*draft.find(group));
      if (EffectPtr ready = sharing ? sharing->readyToTurn(making) : nullptr)
        recipe.effect = std::move(ready);
      const RealPoint way = wayOf(recipe.effect), depth = change.mapVector(way);
      const bool isBody = way != RealPoint();
      if (isBody && !isPicture) isPicture = isPictureStretched(draft, transformed);
      EffectPtr now = takenAlong(draft, *draft.find(id), *draft.find(group), recipe.effect, change,
                                 isPicture.value_or(false));
      const RealPoint further = wayOf(now) - depth;
      setRecipe(draft, group, {std::move(now), recipe.tolerance, recipe.made});
      const std::vector<NodeId> parts = partsOf(draft.version(), group);
      const auto tied = std::ranges::find_if(parts, [&](NodeId part) {
        const auto& details = draft.find(part)->details;
        return details && !details->links.followers.empty();
      });
      if (tied == parts.end()) continue;
      // Parts that are turned or mirrored begin at another corner. In a group they have gone along,
      // but for the way to the body on which theirs stands.
      const auto along = transformed.find(*tied);
      const Matrix gone =
          along == transformed.end() ? change : then(along->second.inverted(), change);
      const auto placeNow = [=, &draft](const Node& part, RealPoint place) {
        const RealPoint now = gone.map(place);
        const Node* const was = draft.before().find(part.id);
        const double deep =
            was ? partOfDepth(draft.before(), *was, change.inverted().map(now)).value_or(1) : 1;
        return now + further * deep;
      };
      const auto& plane = draft.planeOfMoves();
      if (isBody && (!plane || keepsLengths(*plane, change, draft.version().data().drawingProfile)))
        holdOnShape(draft, parts);
      rebuilding.push_back([=, &draft] { rebuildWithTies(draft, group, isBody, placeNow); });
    }
  }
  for (const auto& rebuild : rebuilding) rebuild();
}

}  // namespace document
