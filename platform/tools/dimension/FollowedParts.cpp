#include "tools/dimension/FollowedParts.h"

#include "base/Directions.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/MeasuringPlane.h"
#include "document/SharedPlane.h"
#include "document/Standing.h"
#include "document/snapping/ObjectPoints.h"
#include "document/snapping/SnapPoint.h"
#include "tools/base/ExactEnds.h"
#include "tools/base/MovedTies.h"
#include "tools/base/Ties.h"
#include "tools/dimension/Dimension.h"
#include "tools/dimension/DimensionEnds.h"
#include "tools/dimension/DimensionLines.h"
#include "tools/dimension/DimensionPlane.h"
#include "tools/dimension/LeftPlane.h"

namespace tools {

namespace {

using document::DimensionRecipe;
using document::Draft;
using document::LinkRole;
using document::Node;
using document::NodeId;
using Kind = DimensionRecipe::Kind;

/// The objects that an end is tied to have not gone where the dimension went.
bool isHeld(const DimensionRecipe& wanted, const DimensionRecipe& tied) {
  const auto isAway = [&](Point DimensionRecipe::*end) {
    return !document::isSamePlace(RealPoint(wanted.*end), RealPoint(tied.*end));
  };
  return isAway(&DimensionRecipe::start) || isAway(&DimensionRecipe::end);
}

/// Whether all parts were turned or mirrored alike, and a corner of the boxes around them is
/// another one now.
bool hasTurnedParts(const Draft& draft, const Node& dimension) {
  const std::vector<document::Link>& ties = dimension.details->links.to;
  const bool isAnyGone = std::ranges::count(ties, document::noNode, &document::Link::node) > 0;
  const auto whole = ties.size() > 1 && !isAnyGone ? moveOfAll(draft, dimension) : std::nullopt;
  if (!whole) return false;
  const bool staysUpright = std::abs(whole->b) < 1e-9 && std::abs(whole->d) < 1e-9;
  if (staysUpright && whole->a > 0 && whole->e > 0) return false;
  return std::ranges::any_of(ties, [&](const document::Link& tie) {
    const auto move = moveOfObject(draft, tie.node);
    const Node* const before = draft.before().find(tie.node);
    const auto was = before ? objectPoint(draft.before(), *before, tie.point) : std::nullopt;
    const auto is = objectPoint(draft.version(), *draft.find(tie.node), tie.point);
    return move && was && is && !document::isSamePlace(move->map(*was), *is);
  });
}

/// Whether an end lies elsewhere than the point that it is tied to: a new copy was turned or
/// mirrored together with its parts, or since then the drawing has other planes, on which the boxes
/// around them lie. That of a key frame follows its parts.
bool isBesideItsTies(const document::Version& version, const Node& dimension) {
  if (isKeyFrame(version, dimension)) return false;
  DimensionRecipe recipe = *dimensionOf(dimension);
  return std::ranges::any_of(dimension.details->links.to, [&](const document::Link& tie) {
    const auto place = placeOf(version, dimension, tie);
    return place && !document::isSamePlace(*place, RealPoint(tiedPoint(recipe, tie.role)));
  });
}

/// Whether an end lies in the air.
bool isFree(const Node& dimension, LinkRole end) {
  return dimension.details->links.find(end) == document::noNode;
}

/// Whether parts tell all that is measured. Where the sides of one would meet, nothing holds the
/// corner of their angle.
bool isTiedWhole(const Node& dimension, const DimensionRecipe& recipe) {
  const int held =
      recipe.kind == Kind::angular && isFree(dimension, LinkRole::vertex) ? 2 : endsOf(recipe);
  return std::ssize(dimension.details->links.to) == held;
}

/// What has carried all ends as it did a part, if anything has. Only one of the parts need have
/// turned, about the end on the other one.
std::optional<Matrix> moveOfEnds(const Draft& draft, const Node& dimension,
                                 DimensionRecipe before) {
  const std::vector<document::Link>& ties = dimension.details->links.to;
  if (!isTiedWhole(dimension, before)) return std::nullopt;
  std::vector<std::pair<RealPoint, RealPoint>> ends;
  for (const document::Link& tie : ties) {
    const auto there = placeOfEnd(draft, dimension, tie);
    if (!there) return std::nullopt;
    ends.emplace_back(tiedPoint(before, tie.role), *there);
  }
  return moveOfPlaces(draft, partsOf(ties), ends);
}

/// How the text of a length moves when its ends do: along the line, so that it keeps its place
/// between them, and across it where both go there alike.
RealPoint moveOfText(const DimensionRecipe& before, const DimensionRecipe& now) {
  const RealPoint ofStart = RealPoint(now.start) - before.start;
  const RealPoint ofEnd = RealPoint(now.end) - before.end;
  const Matrix toFlat = before.plane.inverted();
  const RealPoint along = before.kind == Kind::horizontal ? RealPoint{1, 0}
                          : before.kind == Kind::vertical
                              ? RealPoint{0, 1}
                              : toFlat.mapVector(RealPoint(before.end) - RealPoint(before.start));
  const RealPoint mean = toFlat.mapVector(ofStart + ofEnd) * 0.5;
  const double size = dot(along, along);
  const bool goBothAcross = std::abs(cross(along, toFlat.mapVector(ofEnd - ofStart))) <=
                            document::samePlace * std::sqrt(size);
  return before.plane.mapVector(goBothAcross ? mean : along * (dot(mean, along) / size));
}

/// Whether what has changed at the ends of an angle turned about its corner, or was only bent.
bool turnsAboutCorner(const Draft& draft, const Node& dimension, const DimensionRecipe& before) {
  const RealPoint corner(before.vertex);
  return std::ranges::all_of(dimension.details->links.to, [&](const document::Link& tie) {
    const auto move = moveOfObject(draft, tie.node);
    return move && document::isSamePlace(move->map(corner), corner);
  });
}

/// The text of an angle says which side is meant, so it stays between the legs. One that `opens`
/// may become larger than half a turn. Parts that go elsewhere one by one cross each other's way.
RealPoint textBetweenLegs(const DimensionRecipe& before, const DimensionRecipe& now, bool opens) {
  constexpr double turn = 2 * std::numbers::pi;
  const auto wayOf = [](const DimensionRecipe& recipe, Point place) {
    return recipe.plane.inverted().mapVector(RealPoint(place) - recipe.vertex);
  };
  const auto turned = [&](const DimensionRecipe& recipe, Point place) {
    const RealPoint from = wayOf(recipe, recipe.start), to = wayOf(recipe, place);
    const double angle = std::atan2(to.y, to.x) - std::atan2(from.y, from.x);
    return angle - turn * std::floor(angle / turn);
  };
  double span = turned(before, before.end), text = turned(before, before.text);
  if (text > span) {
    span -= turn;
    text -= turn;
  }
  double spanNow = turned(now, now.end);
  const bool isNearer = std::abs(spanNow - turn - span) < std::abs(spanNow - span);
  const bool isLarge = std::abs(span) > turn / 2, wouldBeLarge = spanNow > turn / 2;
  if (opens ? isNearer : wouldBeLarge != isLarge) spanNow -= turn;
  const RealPoint from = wayOf(now, now.start);
  const double angle = std::atan2(from.y, from.x) + (span == 0 ? 0.5 : text / span) * spanNow;
  const double radius = length(wayOf(before, before.text));
  return RealPoint(now.vertex) +
         now.plane.mapVector(RealPoint{std::cos(angle), std::sin(angle)} * radius);
}

/// The end that was led to where both lie level goes where the other one leads to.
void leadTo(RealPoint way, std::vector<document::Link>& ties, DimensionRecipe& recipe) {
  const auto led = std::ranges::find_if(ties, &document::Link::isApart);
  if (led != ties.end())
    leadAway(*led, recipe, led->role == LinkRole::end ? recipe.start + way : recipe.end - way);
}

/// A part that is laid onto another plane takes the dimension along. What it measures is true again
/// when the others have followed. One that is changed on a plane doesn't.
bool followOntoPlane(const Draft& draft, const Node& dimension, const DimensionRecipe& before,
                     std::vector<document::Link>& held, DimensionRecipe& recipe) {
  const CDrawingProfile& profile = draft.version().data().drawingProfile;
  const std::optional<Matrix>& changedOn = draft.planeOfMoves();
  return std::ranges::any_of(dimension.details->links.to, [&](const document::Link& tie) {
    const auto move = changedOn ? std::nullopt : moveOfObject(draft, tie.node);
    if (!move) return false;
    DimensionRecipe moved = before;
    if (!layAlong(moved, *move, profile) || document::isTurned(moved.plane, before.plane))
      return false;
    recipe.kind = moved.kind;
    recipe.plane = moved.plane;
    if (moveOfAll(draft, dimension) && recipe.kind != Kind::angular)
      leadTo(move->mapVector(RealPoint(before.end) - before.start), held, recipe);
    return true;
  });
}

/// What has turned or mirrored all parts alike on a plane, if anything has.
std::optional<Matrix> turnOn(const Matrix& plane, const Draft& draft, const Node& dimension) {
  const CDrawingProfile& profile = draft.version().data().drawingProfile;
  const auto turn = moveOfAll(draft, dimension);
  const bool isTurn =
      turn && !turn->isTranslation() && document::keepsLengths(plane, *turn, profile);
  return isTurn ? turn : std::nullopt;
}

/// Who turns or mirrors a machine on its floor does that to the planes that stand there, too: what
/// leads on them from one height to another has ends that go different ways, and half a turn, which
/// looks like one on the page, leaves above it what stands there. So does who turns what hangs on a
/// wall. One that was led to where both lie level still does. Tells whether all was turned so.
bool turnWithGround(const Draft& draft, const Node& dimension, const DimensionRecipe& before,
                    std::vector<document::Link>& held, DimensionRecipe& recipe) {
  if (!draft.planeOfMoves()) return false;
  const Matrix& ground = *draft.planeOfMoves();
  const RealPoint out = document::wayOutOf(ground, draft.version().data().drawingProfile);
  const RealPoint x = before.plane.mapVector({1, 0}), y = before.plane.mapVector({0, 1});
  const std::vector<document::Link>& ties = dimension.details->links.to;
  const auto leadsOut = [&](RealPoint direction) {
    return std::min(length(direction - out), length(direction + out)) <= 1e-6;
  };
  // On the ground itself only ends that were led there from other heights go different ways.
  const bool isUpright = leadsOut(x) || leadsOut(y);
  if (before.kind == Kind::angular || !isTiedWhole(dimension, before) ||
      (!isUpright && std::ranges::none_of(ties, &document::Link::isApart)))
    return false;
  const auto turn = turnOn(ground, draft, dimension);
  if (!turn) return false;
  const RealPoint across = leadsOut(x) ? x : turn->mapVector(x),
                  other = leadsOut(y) ? y : turn->mapVector(y);
  const bool isMirrored =
      isAlong(across, x) && isAlong(other, y) && (dot(across, x) < 0 || dot(other, y) < 0);
  const RealPoint way = RealPoint(before.end) - before.start;
  const RealPoint measured = before.kind == Kind::slanted    ? way
                             : before.kind == Kind::vertical ? y
                                                             : x;
  // Heights are told on whichever plane is seen best, and what goes as one on its own.
  if (!isMirrored && (isAlong(measured, out) || moveOfEnds(draft, dimension, before))) return false;
  const Matrix plane{across.x, other.x, 0, across.y, other.y, 0};
  const Matrix change = then(before.plane.inverted(), plane);
  leadTo(change.mapVector(way), held, recipe);
  const auto middleOf = [](const DimensionRecipe& each) {
    return (RealPoint(each.start) + each.end) * 0.5;
  };
  if (!isMirrored) recipe.plane = plane;
  recipe.text = rounded(middleOf(recipe) + change.mapVector(before.text - middleOf(before)));
  return true;
}

/// Whether the user has led an end to another place himself, and not its part.
bool isEndPulled(const Draft& draft, const Node& dimension, DimensionRecipe last) {
  DimensionRecipe own = *dimensionOf(dimension);
  const std::vector<document::Link>& ties = dimension.details->links.to;
  const auto isPulled = [&](LinkRole end) {
    if (tiedPoint(own, end) == tiedPoint(last, end)) return false;
    const auto tie = std::ranges::find(ties, end, &document::Link::role);
    return tie == ties.end() || !hasChanged(draft, tie->node);
  };
  return own.text == last.text && (isPulled(LinkRole::start) || isPulled(LinkRole::end));
}

/// From then on a dimension keeps its ends where they are on its parts.
void holdOnTurned(Draft& draft, NodeId id) {
  const Node& dimension = *draft.find(id);
  const Node* const before = draft.before().find(id);
  std::vector<document::Link> ties = dimension.details->links.to;
  const bool isTurned =
      before ? isBesideItsTies(draft.before(), *before) || hasTurnedParts(draft, dimension)
             : isBesideItsTies(draft.version(), dimension);
  if (!isTurned) return;
  // All on the box: one that lies on a corner of the new one, too, leaves it with the next change.
  using namespace document::snapIndex;
  for (document::Link& tie : ties)
    if (tie.point <= centre && tie.point > firstMidpoint) tie.point = none;
  draft.link(id, std::move(ties));
}

/// How a leg of an angle leads from its corner now that runs along a side of a part, or ends amid
/// that. None where it only ends at a side.
std::optional<RealPoint> wayOnPart(const Draft& draft, NodeId part, RealPoint end, RealPoint way) {
  const Node *const was = draft.before().find(part), *const is = draft.find(part);
  if (!was || !is) return std::nullopt;
  if (!runsThrough(*was, end)) {
    const auto move = moveOfObject(draft, part);
    return move ? std::optional(move->mapVector(way)) : std::nullopt;
  }
  const std::vector<geometry::Segment> before = sidesOf(*was), now = sidesOf(*is);
  if (before.size() != now.size()) return std::nullopt;
  std::optional<RealPoint> found;
  double least = HUGE_VAL;
  for (std::size_t i = 0; i < before.size(); ++i) {
    const RealPoint along = before[i].end - before[i].start;
    const double size = length(along), away = length(before[i].nearest(end).point - end);
    const bool runsAlong =
        before[i].isLine && size > 0 && std::abs(cross(way, along)) <= document::samePlace * size;
    if (!runsAlong || away >= least) continue;
    found = (now[i].end - now[i].start) * (dot(way, along) / (size * size));
    least = away;
  }
  return found;
}

/// A leg of an angle is meant as a direction from the corner where it ends in the air, or runs
/// along a side of another part or amid that. So it goes along with the corner, and turns with its
/// part.
void carryDirections(const Draft& draft, const Node& dimension, DimensionRecipe last,
                     DimensionRecipe& recipe) {
  const std::vector<document::Link>& ties = dimension.details->links.to;
  const NodeId corner = dimension.details->links.find(LinkRole::vertex);
  for (const LinkRole leg : {LinkRole::start, LinkRole::end}) {
    const RealPoint end(tiedPoint(last, leg));
    std::optional<RealPoint> way = end - last.vertex;
    const auto tie = std::ranges::find(ties, leg, &document::Link::role);
    if (tie != ties.end()) {
      const bool isOnOther = tie->point == document::snapIndex::none &&
                             corner != document::noNode && corner != tie->node;
      way = isOnOther ? wayOnPart(draft, tie->node, end, *way) : std::nullopt;
    }
    if (way) tiedPoint(recipe, leg) = rounded(RealPoint(recipe.vertex) + *way);
  }
}

/// Where the ends lie now.
void followTies(const Draft& draft, const Node& dimension, std::vector<document::Link>& ties,
                DimensionRecipe& recipe) {
  const DimensionRecipe* found = recipeBefore(draft, dimension);
  std::optional<DimensionRecipe> before = found ? std::optional(*found) : std::nullopt;
  for (document::Link& tie : ties) {
    Point& point = tiedPoint(recipe, tie.role);
    const bool isPulled = before && !tie.isOnPoint() && recipe.text == before->text &&
                          point != tiedPoint(*before, tie.role);
    const auto there = isPulled ? std::nullopt : placeOfEnd(draft, dimension, tie);
    if (!there) continue;
    point = rounded(*there);
    if (tie.isApart) tie.away = rounded(*there - *placeHeldBy(draft, dimension, tie));
  }
  if (recipe.kind == DimensionRecipe::Kind::leader) recipe.end = recipe.start;
  if (recipe.kind != Kind::angular) return;
  const bool isPulled = !before || (recipe.vertex != before->vertex && recipe.text == before->text);
  const auto whole = isPulled || !isFree(dimension, LinkRole::vertex)
                         ? std::nullopt
                         : moveOfEnds(draft, dimension, *before);
  if (whole) recipe.vertex = rounded(whole->map(RealPoint(before->vertex)));
  // What was moved, turned or mirrored together with its parts isn't once more.
  const DimensionRecipe& own = *dimensionOf(dimension);
  const bool isMoved = before && before->text != own.text;
  carryDirections(draft, dimension, isMoved ? *before : own, recipe);
}

/// What was changed together with its parts goes where these do: a body that is turned on the
/// ground stays as high as it was, and what measures its top would come to lie beside that. One of
/// them may stay behind, as the pipe does on which a valve is moved with its figures. Tells whether
/// they were changed.
bool goWithParts(const Draft& draft, const Node& dimension, const DimensionRecipe& last,
                 DimensionRecipe& recipe) {
  const std::vector<document::Link>& ties = dimension.details->links.to;
  const auto hasMoved = [&](const document::Link& tie) { return hasChanged(draft, tie.node); };
  if (isTiedWhole(dimension, recipe)) {
    if (std::ranges::none_of(ties, hasMoved)) return false;
    recipe.plane = last.plane;
    recipe.kind = last.kind;
    recipe.text = last.text;
    return true;
  }
  if (!std::ranges::all_of(ties, hasMoved)) return false;
  // Where ends in the air go, only the change itself tells.
  DimensionRecipe own = *dimensionOf(dimension);
  RealPoint further;
  for (const document::Link& tie : ties)
    further = RealPoint(tiedPoint(recipe, tie.role)) - tiedPoint(own, tie.role);
  for (const LinkRole end : {LinkRole::start, LinkRole::end, LinkRole::vertex})
    if (isFree(dimension, end))
      tiedPoint(recipe, end) = rounded(RealPoint(tiedPoint(own, end)) + further);
  recipe.text = rounded(RealPoint(own.text) + further);
  return true;
}

/// Whether a part lies flat on the floor, as the plates of a plan do.
bool liesOnFloor(const document::Version& version, const Node& part, RealPoint place) {
  const Matrix floor = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  return !document::bodyOf(version, document::shapeOfBody(version, part)) &&
         standingOn(version, floor)->at(part, place).level == 0;
}

/// The words of a callout don't lie on the floor on which its machine is turned or mirrored. They
/// stay as far above what they tell about, and as far beside it: on the other side where that goes
/// there. Those of flat plates go round with these.
void keepWordsAbove(const Draft& draft, const Node& callout, const DimensionRecipe& last,
                    DimensionRecipe& recipe) {
  const document::Version& version = draft.version();
  const std::vector<document::Link>& ties = callout.details->links.to;
  if (draft.planeOfMoves() != version.data().drawingProfile.matrixOf(EDrawingPlane::xz) ||
      ties.empty())
    return;
  const auto move = moveOfObject(draft, ties.front().node);
  const bool isUpright = move && move->a > 0 && document::isTurned(*move, {});
  if (!move || isUpright ||
      liesOnFloor(version, *draft.find(ties.front().node), RealPoint(recipe.start)))
    return;
  const double side = move->a < -1e-6 ? -1 : 1;
  const auto stay = [&](Point DimensionRecipe::*place) {
    const RealPoint way = RealPoint(last.*place) - last.start;
    recipe.*place = rounded(RealPoint(recipe.start) + RealPoint{side * way.x, way.y});
  };
  stay(&DimensionRecipe::vertex);
  stay(&DimensionRecipe::text);
}

/// A dimension that is moved without its parts goes on measuring the same: in its direction, on its
/// plane, and on its side of the legs. Only the figure of an angle, pulled alone, chooses another
/// one.
void keepMeasure(const DimensionRecipe& last, bool isTied, DimensionRecipe& recipe) {
  if (recipe.plane != last.plane) {
    recipe.plane = last.plane;
    recipe.kind = last.kind;
    if (isTied) recipe.text = last.text;
  }
  if (recipe.kind == Kind::angular) keepSideOfLegs(last, recipe);
}

/// Text and plane go with parts that were moved, turned or mirrored alike. Tells whether they were.
bool goWithWhole(const Draft& draft, const Node& dimension, const DimensionRecipe& before,
                 DimensionRecipe& recipe) {
  const auto whole = moveOfEnds(draft, dimension, before);
  if (!whole) return false;
  DimensionRecipe moved = before;
  const auto growth = document::layAlong(moved, *whole, draft.version().data().drawingProfile);
  if (!growth && recipe.kind != Kind::angular) return false;
  recipe.kind = moved.kind;
  recipe.plane = moved.plane;
  // What has grown has its text as far beside it as before.
  const RealPoint middle = (RealPoint(before.start) + before.end) * 0.5;
  const double size = recipe.kind == Kind::angular ? 1 : *growth;
  recipe.text =
      rounded(whole->map(middle) + whole->mapVector(RealPoint(moved.text) - middle) * (1 / size));
  return true;
}

/// Finds the plane anew on which that is told which ran along the axes of its parts. What led out
/// of their plane, as from one height to another, goes on as it was measured, and so does what runs
/// across free lines: they don't tell where they lie.
void choosePlaneAgain(const Draft& draft, const Node& dimension, const DimensionRecipe& before,
                      DimensionRecipe& recipe) {
  std::vector<document::Link> ties = dimension.details->links.to;
  // The other part may be gone.
  std::erase_if(ties, [](const document::Link& tie) { return tie.node == document::noNode; });
  const Matrix plane = planeUnderAll(draft.version(), partsOf(ties)).value_or(before.plane);
  if (!runsAlongAxes(before, plane)) return;
  recipe.plane = plane;
  choosePlane(draft.version(), ties, recipe);
  // What is measured along an axis runs along it on each of its planes.
  if (!runsAlongAxes(before, recipe.plane)) return;
  DimensionRecipe there = before;
  if (recipe.plane != before.plane) measureOn(recipe.plane, there);
  recipe.kind = there.kind;
}

/// Whether all ends went along with something that was stretched on the page like a picture: it
/// lies on no plane now, until it is stretched back.
bool isStretchedOffPlane(const Draft& draft, const Node& dimension, const DimensionRecipe& before) {
  const auto whole = moveOfEnds(draft, dimension, before);
  return whole && !document::isTurned(*whole, {}) &&
         std::ranges::none_of(slantingPlanes, [&](EDrawingPlane each) {
           return document::staysOnPlane(draft.version().data().drawingProfile.matrixOf(each),
                                         *whole);
         });
}

/// On which plane is measured what went different ways, and how.
void measureAgain(const Draft& draft, const Node& dimension, const DimensionRecipe& before,
                  bool isPulled, std::vector<document::Link>& held, DimensionRecipe& recipe) {
  if (followOntoPlane(draft, dimension, before, held, recipe) ||
      isStretchedOffPlane(draft, dimension, before) ||
      (!isPulled && stayLevel(draft, before, held, recipe)) || document::measuresNothing(before))
    return;
  if (isPulled || !measureInSpace(draft, before, held, recipe))
    choosePlaneAgain(draft, dimension, before, recipe);
}

/// Text and plane go with what is measured, unless the user changes them himself. Ends that he
/// pulls leave the text where it is.
void followWhole(const Draft& draft, const Node& dimension, std::vector<document::Link>& held,
                 DimensionRecipe& recipe) {
  const DimensionRecipe* const last = recipeBefore(draft, dimension);
  if (!last || last->text != recipe.text || last->plane != recipe.plane ||
      recipe.kind == Kind::leader)
    return;
  if (isDepthHalfSet(draft, held)) return;
  const DimensionRecipe before = beforeDepthWasSet(draft, held, *last, recipe);
  const bool haveEndsMoved =
      before.start != recipe.start || before.end != recipe.end || before.vertex != recipe.vertex;
  if (!haveEndsMoved || turnWithGround(draft, dimension, before, held, recipe) ||
      goWithWhole(draft, dimension, before, recipe))
    return;
  const bool isPulled = isEndPulled(draft, dimension, before);
  measureAgain(draft, dimension, before, isPulled, held, recipe);
  if (isPulled) return;
  recipe.text =
      rounded(recipe.kind == Kind::angular
                  ? textBetweenLegs(before, recipe, turnsAboutCorner(draft, dimension, before))
                  : RealPoint(before.text) + moveOfText(before, recipe));
}

/// What was measured at right angles to a side still is when a part moves along that: a gap of 30
/// mm would become wider.
void stayAtRightAngles(const Draft& draft, const Node& dimension, DimensionRecipe& recipe) {
  const DimensionRecipe* const last = recipeBefore(draft, dimension);
  if (!last || recipe.kind != Kind::slanted) return;
  if (isEndPulled(draft, dimension, *last)) return;
  for (const document::Link& tie : dimension.details->links.to) {
    const auto footOn = [&](const document::Version& version, const DimensionRecipe& there) {
      const Node* const part = version.find(tie.node);
      const bool isStart = tie.role == LinkRole::start;
      return part ? footOnSide(*part, there.plane, isStart ? there.start : there.end,
                               isStart ? there.end : there.start)
                  : std::nullopt;
    };
    if (tie.point != document::snapIndex::none) continue;
    DimensionRecipe before = *last;
    // Along an axis it may have been measured on another plane than that of the side.
    if (runsAlongAxes(before, before.plane) && runsAlongAxes(before, recipe.plane))
      before.plane = recipe.plane;
    const auto was = footOn(draft.before(), before);
    if (!was || !document::isSamePlace(*was, RealPoint(tiedPoint(before, tie.role)))) continue;
    const auto is = footOn(draft.version(), recipe);
    if (!is) continue;
    tiedPoint(recipe, tie.role) = rounded(*is);
    return;
  }
}

Followed follow(const Draft& draft, const Node& dimension, std::vector<document::Link>& ties) {
  const DimensionRecipe& before = *dimensionOf(dimension);
  Followed followed{before};
  DimensionRecipe& recipe = followed.recipe;
  followTies(draft, dimension, ties, recipe);
  followed.staysBehind = isHeld(before, recipe);
  const DimensionRecipe* const last = recipeBefore(draft, dimension);
  const bool isMoved = last && (last->text != recipe.text || last->plane != recipe.plane);
  if (isMoved && followed.staysBehind && !goWithParts(draft, dimension, *last, recipe))
    keepMeasure(*last, isTiedWhole(dimension, recipe), recipe);
  if (isMoved && recipe.kind == Kind::leader) keepWordsAbove(draft, dimension, *last, recipe);
  followWhole(draft, dimension, ties, recipe);
  stayAtRightAngles(draft, dimension, recipe);
  return followed;
}

}  // namespace

void keepSideOfLegs(const DimensionRecipe& last, DimensionRecipe& recipe) {
  const auto isLarge = [](const DimensionRecipe& each) { return linesOf(each, 0).value > 180; };
  if (isLarge(recipe) == isLarge(last)) return;
  const RealPoint corner(recipe.vertex);
  recipe.text = rounded(corner + unitOrRight(textBetweenLegs(last, recipe, false) - corner) *
                                     length(RealPoint(recipe.text) - corner));
}

const DimensionRecipe* recipeBefore(const Draft& draft, const Node& dimension) {
  const Node* before = draft.before().find(dimension.id);
  return before ? dimensionOf(*before) : nullptr;
}

Followed followParts(Draft& draft, NodeId id) {
  holdOnTurned(draft, id);
  const Node& dimension = *draft.find(id);
  const Matrix& plane = dimensionOf(dimension)->plane;
  std::vector<document::Link> ties = dimension.details->links.to;
  Followed followed;
  document::seeAsDrawn(draft, partsOf(ties), plane,
                       [&](const Draft& drawn) { followed = follow(drawn, dimension, ties); });
  if (ties != dimension.details->links.to) draft.link(id, std::move(ties));
  return followed;
}

}  // namespace tools
