/*
 * Keeps bodies at their heights when objects are moved, turned, scaled, copied or laid on another
 * plane. Survey walks through the nodes, asks a Standing for the level of each outline, and keeps
 * how far it lies above the lowest one or above what holds it. heightsOf() must be asked before a
 * change, and the first holdTogether() then uses its answer to correct the draft after it. The
 * second one works from the ways of the bodies before and after a change, and furtherOnceLaid()
 * gives the shifts for laying objects on a plane or back on the page.
 */
#include "document/StandingBodies.h"

#include <ranges>

#include "base/Directions.h"
#include "document/DocumentData.h"
#include "document/MeasuringPlane.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/SharedPlane.h"
#include "document/Stacking.h"
#include "document/Standing.h"
#include "document/Symbols.h"
#include "document/Within.h"
#include "document/operations/Containers.h"
#include "document/operations/Rollovers.h"
#include "document/operations/Transforms.h"
#include "document/snapping/ObjectPoints.h"

namespace document {

namespace {

using Elevations = std::map<NodeId, double>;

/// How high the outlines lie from which all was made.
class Survey {
 public:
  Survey(const Version& version, const std::vector<NodeId>& nodes, Standing& standing)
      : version_(version), standing_(standing) {
    Elevations found;
    for (const NodeId id : inStackingOrder(version, nodes)) look(*version.find(id), found);
    // The lowest level is known only after all nodes were looked at. What lies inside others has
    // entered `levels_` by then, relative to its holder, and isn't lowered again.
    lowest_ = lowestOf(found);
    add(found, lowest_);
  }

  /// Above the lowest of them. What a symbol, a rollover or a container holds goes along with that:
  /// this is how much higher it lies there.
  const Elevations& levels() const { return levels_; }
  double lowest() const { return lowest_; }
  /// From a place as high as the lowest outline to where this one is seen.
  RealPoint wayTo(Point place) const {
    // The way is measured from the lowest outline, not from the ground, so it fits the differences
    // in `levels_`.
    return standing_.way(standing_.levelOf(standing_.at(RealPoint(place))) - lowest_);
  }

 private:
  static double lowestOf(const Elevations& found) {
    return found.empty() ? 0 : std::ranges::min(found | std::views::values);
  }
  void add(const Elevations& found, double ground) {
    for (const auto& [id, level] : found) levels_.emplace(id, level - ground);
  }
  void look(const Node& node, Elevations& found);

  const Version& version_;
  Standing& standing_;
  double lowest_ = 0;
  Elevations levels_;
};

/// What tells where a part lies and how it is built. Copies share it.
struct Build {
  // Weak pointers let the memory of the last build remain without keeping its paths and recipes in
  // use.
  std::weak_ptr<const geometry::Path> path;
  std::weak_ptr<const Recipe> recipe;
  Matrix place;

  explicit Build(const Node& node) : path(node.path), place(node.transformation) {
    if (node.details) recipe = node.details->recipe;
  }
  friend bool operator==(const Build& one, const Build& other) {
    const auto isSame = [](const auto& a, const auto& b) {
      // Compares owners instead of addresses. This also works once the objects are gone, and a new
      // path at an old address isn't taken for the former one; two empty pointers count as the
      // same.
      return !a.owner_before(b) && !b.owner_before(a);
    };
    return one.place == other.place && isSame(one.path, other.path) &&
           isSame(one.recipe, other.recipe);
  }
};

/// How high parts are that lie on no page, or aren't seen now: they stand on nothing else.
Elevations levelsApart(const Version& version, const std::vector<NodeId>& nodes,
                       const StandingGround& ground) {
  std::vector<NodeId> all;
  std::vector<Build> built;
  std::ptrdiff_t outlines = 0;
  for (const NodeId id : nodes)
    forEachWithin(version, *version.find(id), [&](const Node& each) {
      all.push_back(each.id);
      built.emplace_back(each);
      outlines += each.treeNodeType == TreeNodeType::object && !bodyAround(version, each);
    });
  // A single outline has nothing above which it could lie, so the copying below can be spared.
  if (outlines < 2) return {};

  // A symbol may be shown in a thousand places.
  struct Known {
    std::vector<Build> built;
    StandingGround ground;
    /// By their places among all parts.
    std::vector<std::pair<std::size_t, double>> levels;
  };
  // Remembers one set of parts only, which is enough when instances of the same symbol are asked
  // for one after the other.
  thread_local Known last;
  if (!(last.ground == ground) || last.built != built) {
    last = {std::move(built), ground, {}};
    // The parts are copied into an empty drawing, so that nothing else can carry them, and are
    // surveyed there as if they were on a page.
    Drawing drawing = newDrawing();
    Draft draft(drawing.version, drawing.lastId);
    draft.data().drawingProfile = version.data().drawingProfile;
    const Spot spot = Spot::frontOf(draft.version().data().activeLayer);
    const auto copies = draft.copyFrom(version, nodes, [&](const Node&) { return spot; });
    if (!draft.settle()) return {};
    Standing standing(draft.version(), ground);
    const Survey alone(draft.version(), copies, standing);
    for (const auto& [id, level] : alone.levels())
      if (const std::size_t place = id - copies.front(); place < all.size())
        last.levels.emplace_back(place, level);
  }
  Elevations levels;
  // Levels are kept by place, so they fit any other parts built alike; here they get the ids of
  // the nodes asked for.
  for (const auto& [place, level] : last.levels) levels.emplace(all[place], level);
  return levels;
}

void Survey::look(const Node& node, Elevations& found) {
  // A state that isn't shown has no part in the drawn page, so its members are measured apart and
  // only against each other.
  if (stateOfGroup(node) != MouseState::none && !node.flags.isVisibleItself) {
    std::vector<NodeId> members;
    node.children.fromBack([&](NodeId id) { members.push_back(id); });
    return levels_.merge(levelsApart(version_, members, standing_.ground()));
  }
  const bool isRollover = shownStateOf(node) != MouseState::none;
  const bool isOutline = node.treeNodeType == TreeNodeType::object && !isRollover;
  // The outline alone speaks for a body. Its other pieces, like those of a dimension, get no level
  // of their own.
  if (isOutline && (isPartOfDimension(version_, node) || bodyAround(version_, node))) return;
  const bool holds = isOutline || isRollover || node.treeNodeType == TreeNodeType::symbolInstance;
  Elevations inside;
  // Children of an outline, a rollover or an instance are gathered apart, while those of a plain
  // group join the level around it.
  if (takesChildrenAlong(node))
    version_.forEachChild(node, [&](const Node& child) { look(child, holds ? inside : found); });
  if (!holds || (!isOutline && inside.empty())) return;
  const double level = isOutline ? standing_.levelOf(standing_.of(node)) : lowestOf(inside);
  found.emplace(node.id, level);
  // Stores children relative to their holder, since they go along with its shift. With children at
  // 20 and 50 a symbol gets 20, and they get 0 and 30; if the lowest of all is at 5, the shifts of
  // 15 and 30 add up to the 45 by which the upper child lies higher.
  add(inside, level);
}

void shiftBy(Draft& draft, NodeId part, RealPoint way) {
  if (!isSamePlace(way, {})) draft.transform(part, Matrix::translation(way.x, way.y));
}

/// Whether the middle of a bore, a pin or a nut is seen there.
bool isMiddleOfRound(const Version& version, RealPoint place) {
  const auto drawn = drawnAt(version, *version.find(version.data().activePage), place);
  return std::ranges::any_of(drawn, [&](const Node* each) {
    const bool isRound = each->pathType == PathType::ellipse || isNut(version, *each);
    const auto middle = isRound ? objectPoint(version, *each, snapIndex::centre) : std::nullopt;
    return middle && isSamePlace(*middle, place);
  });
}

/// The corners and the middle of the box are those of the shapes. In isometry the pivot of a lever
/// may be seen right before a corner that it hides.
bool isOnBox(const Version& version, const std::vector<NodeId>& nodes,
             const MeasuringGround& ground, Point place) {
  const Rect box = ground.wholeBoxOf(version, nodes);
  // Tries the nine reference points of the box. One that coincides with the middle of something
  // round doesn't count, except for the centre of the box.
  return std::ranges::any_of(std::views::iota(1, 10), [&](int number) {
    constexpr double rounding = 2;
    const RealPoint known(referencePoint(box, number));
    return length(ground.plane().GetMatrix().map(known) - place) <= rounding &&
           (number == centreOfBox || !isMiddleOfRound(version, RealPoint(place)));
  });
}

}  // namespace

bool holdBodies(const Version& version, const std::vector<NodeId>& nodes) {
  const auto hasBody = [&](const Node& node) {
    return isBody(node) || (node.details && !node.details->links.followers.empty() &&
                            effectFor(version, node, PathType::extrude) != noNode);
  };
  bool isAnyBody = false;
  for (std::size_t i = 0; i < nodes.size() && !isAnyBody; ++i)
    forEachWithin(version, *version.find(nodes[i]), [&](const Node& each) {
      isAnyBody = isAnyBody || hasBody(each);
      return !isAnyBody;
    });
  return isAnyBody;
}

// The plain page never needs heights. A turned plane needs them whatever lies on it, an unturned
// one only if there are bodies.
bool goOnStanding(const Version& version, const std::vector<NodeId>& nodes,
                  const MeasuringGround& ground) {
  return !ground.isPage() && (!ground.plane().IsIdentity() || holdBodies(version, nodes));
}

RealPoint heightAt(const Version& version, const std::vector<NodeId>& nodes,
                   const MeasuringGround& ground, Point place) {
  if (!goOnStanding(version, nodes, ground)) return {};
  const auto standing = standingOn(version, ground.plane().GetMatrix());
  return Survey(version, nodes, *standing).wayTo(place);
}

Point onGround(const Version& version, const std::vector<NodeId>& nodes,
               const MeasuringGround& ground, Point place) {
  // Points of the box lie on the ground already, so taking a height off them would shift them
  // wrongly.
  if (isOnBox(version, nodes, ground, place)) return place;
  return rounded(place - heightAt(version, nodes, ground, place));
}

Heights heightsOf(const Draft& draft, const std::vector<NodeId>& nodes,
                  const MeasuringGround& ground) {
  // A picture stays together as it is.
  if (!draft.planeOfMoves()) return {};
  const Version& version = draft.version();
  const auto standing = standingOn(version, *draft.planeOfMoves());
  const Survey all(version, nodes, *standing);
  Heights heights;
  for (const auto& [id, level] : all.levels())
    if (level != 0) heights.parts[id] = standing->way(level);
  for (const NodeId id : nodes) {
    const auto& details = version.find(id)->details;
    if (!details || !details->centre || isOnBox(version, {id}, ground, *details->centre)) continue;
    const RealPoint height = all.wayTo(*details->centre);
    // The centre is split into its place on the ground and the way up from there, since a change
    // acts differently on the two.
    if (height != RealPoint()) heights.centres[id] = {*details->centre - height, height};
  }
  heights.order = SeenOrder(standing, version, nodes, all.lowest());
  return heights;
}

SeenOrder orderOfCopies(const Version& version, const std::vector<NodeId>& nodes,
                        const Matrix& plane, bool leadAway) {
  // Only the first node that holds a body is tested, by its first free outline. Unless this still
  // lies on its original, the copies get an empty order.
  const auto first =
      std::ranges::find_if(nodes, [&](NodeId id) { return holdBodies(version, {id}); });
  if (first == nodes.end()) return {};
  const std::vector<const Node*> pieces = piecesOf(version, {*first}, {});
  const auto shape = std::ranges::find_if(
      pieces, [&](const Node* piece) { return piece->path && !bodyAround(version, *piece); });
  if (shape == pieces.end() || !originalUnder(version, **shape)) return {};
  return SeenOrder(standingOn(version, plane), version, nodes, 0, leadAway);
}

void holdTogether(Draft& draft, const Heights& heights, const Matrix& change) {
  const CDrawingProfile& profile = draft.version().data().drawingProfile;
  const double growth = growthOnPlane(change, profile, draft.planeOfMoves()).value_or(1);
  // The change has already moved the part as if its height were a way on the plane, so that is
  // taken back and the upright one added. After a quarter turn that maps (0, -10) to (10, 0), with
  // a growth of 1, the shift is (-10, -10).
  for (const auto& [id, height] : heights.parts)
    shiftBy(draft, id, height * growth - change.mapVector(height));
  for (const auto& [id, centre] : heights.centres) {
    const auto& [below, height] = centre;
    // Only the place on the ground goes through the change; the height is added upright again,
    // scaled by the growth.
    const Point now = rounded(change.map(below) + height * growth);
    draft.changeDetails(id, [&](Details& details) { details.centre = now; });
  }
  heights.order.layAnew(draft, change, growth);
}

void holdTogether(Draft& draft, const Version& before, const std::vector<NodeId>& nodes,
                  const Matrix& change, const BodyWays& bodies) {
  // Moving shifts all parts by the same way, so their heights stay as they were.
  if (change.isTranslation()) return;
  const CDrawingProfile& profile = before.data().drawingProfile;
  const EDrawingPlane plane = planeOfAll(before, nodes, EDrawingPlane::xz);
  if (plane == EDrawingPlane::flat) return;
  const StandingGround ground = standingGround(profile.matrixOf(plane), profile);
  // The longest one tells it most exactly.
  std::pair<RealPoint, RealPoint> longest;
  for (const auto& body : bodies)
    if (isAlong(body.first, ground.out) && length(body.first) > length(longest.first))
      longest = body;
  const auto& [was, is] = longest;
  // Without a body along the way out, or if the change itself already gives the new way, nothing
  // needs to be corrected.
  if (was == RealPoint() || isSamePlace(is, change.mapVector(was))) return;
  // How one unit of height is seen after the change. With a way out of (0, -1) and a body that
  // went from (0, -50) to (0, -100), the factor is 50 / 2500 = 0.02 and the result (0, -2).
  const RealPoint out = is * (dot(ground.out, was) / dot(was, was));
  for (const auto& [id, level] : levelsApart(before, nodes, ground))
    shiftBy(draft, id, (out - change.mapVector(ground.out)) * level);
}

std::map<NodeId, RealPoint> furtherOnceLaid(const Version& version,
                                            const std::vector<NodeId>& nodes,
                                            const CDrawingPlane& plane, bool isBack) {
  std::map<NodeId, RealPoint> further;
  if (!holdBodies(version, nodes)) return further;
  const CDrawingProfile profile = version.data().drawingProfile, ofPage = projectionOfPage(profile);
  Draft seen(version);
  // The objects still lie flat on the page when they are to be laid on a plane, so their heights
  // are read in the page's projection. On the way back the drawing's own one fits.
  if (!isBack) seen.data().drawingProfile = ofPage;
  const auto standing = standingOn(seen.version(), isBack ? plane.GetMatrix() : Matrix());
  const RealPoint onPlane = wayOutOf(plane.GetMatrix(), profile), onPage = ofPage.wayToViewer();
  // For one unit of height, the difference between how it is to be seen afterwards and what
  // mapping the objects makes of it. Multiplied by a part's level this is its extra shift.
  const RealPoint way = isBack ? onPage - plane.GetInverseMatrix().mapVector(onPlane)
                               : onPlane - plane.GetMatrix().mapVector(onPage);
  const Survey all(seen.version(), nodes, *standing);
  for (const auto& [id, level] : all.levels())
    if (level != 0) further[id] = way * level;
  return further;
}

}  // namespace document
