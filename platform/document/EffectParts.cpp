// How the parts of live effects are made anew, and as little of them as need be.
#include <algorithm>

#include "document/Clones.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/PointSharing.h"
#include "document/Reach.h"
#include "document/Within.h"
#include "document/operations/shapes/Ties.h"
#include "document/preferences/WPrefsDoc.h"
#include "document/snapping/ObjectPoints.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "fills/Relaying.h"

namespace document {

/// A control as it was when the parts were made.
struct MadeFrom {
  NodeId id = noNode;
  LinkRole role = LinkRole::control;
  std::shared_ptr<const geometry::Path> path;
  std::shared_ptr<const text::Layout> layout;
  std::shared_ptr<const raster::Image> image;
  std::shared_ptr<const fills::Fill> fill;
  std::shared_ptr<const fills::Outline> outline;
  Matrix transformation;
  /// Of a group or a container: itself and all that lies in it.
  std::vector<Node> members = {};
  std::shared_ptr<const fills::Transparency> transparency = {};
  /// Of one of several controls: the steps between key frames are made for their frames.
  std::optional<TimeLine> timeLine = {};
  /// Steps are stacked from the hindmost of several controls on.
  bool isBehindFirst = false;
  /// What open lines enclose is painted.
  bool fillsOpenLines = false;
};

struct MadeParts {
  EffectPtr effect;
  double tolerance = 0;
  std::vector<MadeFrom> from;
  std::vector<Node> parts;
};

namespace {

MadeFrom stateOf(const Version& version, const Node& control, LinkRole role) {
  MadeFrom from{control.id, role,         control.path,    {},
                {},         control.fill, control.outline, control.transformation};
  if (control.treeNodeType != TreeNodeType::object || !control.children.isEmpty())
    forEachWithin(version, control, [&](const Node& node) { from.members.emplace_back(node); });
  if (control.details) {
    from.layout = control.details->layout;
    from.image = control.details->image;
    from.transparency = control.details->transparency;
  }
  return from;
}

/// Whether nothing else has happened to a group and to what lies in it.
bool hasMoved(const std::vector<Node>& before, const std::vector<Node>& now, Point way) {
  // What a symbol shows may change without it.
  const auto looksAlwaysAlike = [](const Node& node) {
    return node.treeNodeType != TreeNodeType::symbolInstance && !timeLineOf(node);
  };
  return std::ranges::equal(before, now, [&](const Node& a, const Node& b) {
    const Matrix &was = a.transformation, &is = b.transformation;
    return a.id == b.id && a.parent == b.parent && a.flags == b.flags && a.path == b.path &&
           a.fill == b.fill && a.outline == b.outline && a.details == b.details &&
           looksAlwaysAlike(a) && looksAlwaysAlike(b) && isTurnedAlike(was, is) &&
           rounded({is.c - was.c, is.f - was.f}) == way;
  });
}

/// How far all controls were moved since the parts were made; none when more has happened.
std::optional<Point> shiftSince(const std::vector<MadeFrom>& before,
                                const std::vector<MadeFrom>& now) {
  if (before.size() != now.size()) return std::nullopt;
  std::optional<Point> shift;
  for (std::size_t i = 0; i < now.size(); ++i) {
    const MadeFrom &a = before[i], &b = now[i];
    const Matrix &was = a.transformation, &is = b.transformation;
    const Point way = rounded({is.c - was.c, is.f - was.f});
    // What surrounds a line surrounds all that its pen covers.
    const bool hasSameWidth = widthOnPage(a.outline, was) == widthOnPage(b.outline, is);
    if (a.id != b.id || a.role != b.role || !hasMoved(a.members, b.members, way) ||
        a.path != b.path || a.layout != b.layout || a.image != b.image || !hasSameWidth ||
        a.timeLine != b.timeLine || a.transparency != b.transparency ||
        a.isBehindFirst != b.isBehindFirst || a.fillsOpenLines != b.fillsOpenLines ||
        !isTurnedAlike(was, is) || (shift && *shift != way)) {
      return std::nullopt;
    }
    shift = way;
  }
  return shift;
}

bool hasSameLook(const std::vector<MadeFrom>& before, const std::vector<MadeFrom>& now) {
  return std::ranges::equal(before, now, [](const MadeFrom& a, const MadeFrom& b) {
    return a.fill == b.fill && a.outline == b.outline;
  });
}

template <class Value>
bool isSameValue(const std::shared_ptr<const Value>& a, const std::shared_ptr<const Value>& b) {
  return a == b || (a && b && *a == *b);
}

bool isSamePart(const Node& a, const Node& b) {
  return a.transformation == b.transformation && a.path == b.path && a.pathType == b.pathType &&
         a.details == b.details && isSameValue(a.fill, b.fill) && isSameValue(a.outline, b.outline);
}

/// All that lies in a group, in the order of its parts, with noNode for new ones before others.
/// Empty when these are no longer as they were made: another effect may have been put on one of
/// them.
std::vector<NodeId> presentParts(const Version& version, const Node& group,
                                 const std::vector<Node>& parts) {
  std::vector<NodeId> nodes;
  bool isAsMade = true;
  const auto look = [&](const auto& self, const Node& part, NodeId within) -> void {
    const std::size_t place = nodes.size();
    isAsMade =
        isAsMade && (place < parts.size() ? parts[place].parent == within &&
                                                parts[place].treeNodeType == part.treeNodeType
                                          : part.treeNodeType == TreeNodeType::object);
    nodes.push_back(part.id);
    version.forEachChild(part, [&](const Node& inside) { self(self, inside, place + 1); });
  };
  const Node* const lid =
      parts.empty() || group.children.isEmpty() || !isBody(group) ? nullptr : lidOf(version, group);
  if (!lid) {
    version.forEachChild(group, [&](const Node& part) { look(look, part, noNode); });
    return isAsMade ? nodes : std::vector<NodeId>();
  }

  // The lid of a body stays that, however many walls lie behind it now.
  std::vector<NodeId> walls = partsOf(version, group.id);
  walls.pop_back();
  const auto count = std::size_t(std::ranges::count(parts, noNode, &Node::parent)) - 1;
  const std::size_t kept = std::min(count, walls.size());
  for (std::size_t i = 0; i < kept; ++i) look(look, *version.find(walls[i]), noNode);
  nodes.resize(count, noNode);
  if (!isAsMade || lid->treeNodeType != TreeNodeType::object) return {};
  look(look, *lid, noNode);
  // So it does when the shape holds other things.
  std::vector<NodeId> others;
  if (!isAsMade || nodes.size() > parts.size()) {
    others.assign(nodes.begin() + std::ptrdiff_t(count) + 1, nodes.end());
    nodes.resize(count + 1);
    isAsMade = true;
  }
  nodes.resize(parts.size(), noNode);
  std::ranges::copy(others, std::back_inserter(nodes));
  for (std::size_t i = kept; i < walls.size(); ++i) look(look, *version.find(walls[i]), noNode);
  return isAsMade ? nodes : std::vector<NodeId>();
}

/// Nodes that are there take over the parts in turn.
void showParts(Draft& draft, NodeId group, const std::vector<Node>& parts, const Matrix& way) {
  std::vector<NodeId> nodes = presentParts(draft.version(), *draft.find(group), parts);
  if (nodes.empty()) {
    const Children present = draft.find(group)->children;
    present.fromBack([&](NodeId id) { draft.remove(id); });
  }
  // A body with one more hole has other sides in turn.
  std::vector<NodeId> tied;
  if (nodes.size() != parts.size() || std::ranges::count(nodes, noNode) > 0) tied = nodes;
  std::erase_if(tied, [&](NodeId id) {
    const Node* const node = draft.find(id);
    return !node || !node->details || node->details->links.followers.empty();
  });
  const std::optional<Version> others =
      tied.empty() ? std::nullopt : std::optional(draft.version());
  const auto isThere = [](NodeId id) { return id != noNode; };
  const auto next = std::find_if(std::ranges::find(nodes, noNode), nodes.end(), isThere);
  const NodeId inFront = next == nodes.end() ? noNode : *next;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    Node part = parts[i];
    part.transformation = then(part.transformation, way);
    if (i >= nodes.size()) nodes.push_back(noNode);
    if (nodes[i] == noNode) {
      const Spot spot = part.parent != noNode ? Spot::frontOf(nodes[std::size_t(part.parent) - 1])
                        : inFront != noNode   ? Spot::directlyBehind(*draft.find(inFront))
                                              : Spot::frontOf(group);
      nodes[i] = draft.add(std::move(part), spot);
    } else if (!isSamePart(*draft.find(nodes[i]), part)) {
      const std::shared_ptr<const Details> old = draft.find(nodes[i])->details;
      const bool isTied = old && !old->links.isEmpty();
      const std::optional<Version> before = isTied ? std::optional(draft.version()) : std::nullopt;
      draft.change(nodes[i], [&](Node& node) {
        node.pathType = part.pathType;
        node.transformation = part.transformation;
        node.path = part.path;
        node.fill = part.fill;
        node.outline = part.outline;
        node.details = part.details;
      });
      // What is tied to a part stays so.
      if (isTied) {
        draft.changeDetails(nodes[i], [&](Details& details) { details.links = old->links; });
        if (part.path && !others) keepTiesToNodes(draft, *before, nodes[i]);
      }
    }
  }
  if (others && !parts.empty())
    keepTiesToParts(draft, *others, tied, {nodes.begin(), nodes.begin() + parts.size()});
  for (std::size_t i = parts.size(); i < nodes.size(); ++i) draft.remove(nodes[i]);
}

/// Where the corners of a body lie once its shape has got another outline. None for places that are
/// no corners, and where the outline is the same.
PlaceNow movedCorners(const Draft& draft, const Node& group, const std::vector<MadeFrom>& from) {
  // When its parts were made last it may have lain elsewhere, and an opened drawing doesn't tell.
  const Node* const body = draft.before().find(group.id);
  const Node* const was = draft.before().find(from.front().id);
  const MadeFrom& is = from.front();
  const bool hasOther =
      from.size() == 1 && body && was && was->path && is.path && *was->path != *is.path;
  if (!hasOther) return {};
  // What runs backwards now has its corners where they were.
  if (!hasSameNodes(*was, *draft.find(is.id))) return stayThere;
  return [was, &is, back = wayOf(effectOf(*body)), backNow = wayOf(effectOf(group))](
             const Node&, RealPoint place) -> std::optional<RealPoint> {
    for (const auto& [way, wayNow] : {std::pair(back, backNow), {RealPoint(), RealPoint()}}) {
      for (std::size_t i = 0; i < was->path->points.size(); ++i) {
        const RealPoint corner = was->transformation.map(RealPoint(was->path->points[i])) + way;
        if (was->path->types[i].isNode() && isSamePlace(corner, place))
          return is.transformation.map(RealPoint(is.path->points[i])) + wayNow;
      }
    }
    return std::nullopt;
  };
}

/// An effect is seen together with all that it is made from; steps between key frames in the frames
/// between these.
void followTimes(Draft& draft, NodeId group, const std::vector<Link>& controls) {
  if (!draft.version().data().timeLineEnds && !timeLineOf(*draft.find(group)) &&
      std::ranges::none_of(controls, [&](const Link& link) {
        return timeLineOf(*draft.find(link.node)).has_value();
      }))
    return;
  std::optional<TimeLine> seen;
  const Node* start = nullptr;
  for (const Link& link : controls) {
    if (link.role == LinkRole::path) continue;
    const Node& control = *draft.find(link.node);
    const TimeLine other = timeLineOf(control).value_or(TimeLine());
    if (!seen) {
      seen = other;
      start = &control;
    } else if (link.role == LinkRole::end && areSeenApart(*start, control)) {
      const auto [first, last] = std::minmax(seen->start, other.start);
      seen = {first + 1, std::max(last - 1, first + 1), seen->loop};
    } else {
      seen->start = std::max(seen->start, other.start);
      seen->end = std::min(seen->end, other.end);
    }
  }
  setTimeLine(draft, group, seen);
}

Making makingOf(const Version& version, const Node& group, double tolerance) {
  Making making{version, controlLinks(group)};
  making.sharedPoint = version.find(group.details->links.find(LinkRole::sharedPoint));
  if (tolerance > 0) making.tolerance = tolerance;
  if (!seesOtherEffects(group)) return making;
  making.beside = effectsBeside(version, group);
  std::erase_if(making.beside,
                [&](NodeId other) { return seesOtherEffects(*version.find(other)); });
  return making;
}

std::optional<Matrix> wayToLid(const Version& version, const Node& body) {
  const auto* const effect = effectAs<PointSharing>(body);
  return effect ? effect->toOtherEnd(makingOf(version, body, 0)) : std::nullopt;
}

/// What an effect makes in front of a shape is seen on the body that was pulled up from that.
/// Answers the way there.
Matrix riseToLid(Draft& draft, NodeId group, const std::vector<Link>& controls) {
  const Node& control = *draft.find(controls.front().node);
  const Node* const body = pulledUpFrom(draft.version(), control);
  if (controls.size() > 1 || !body || body->id == group ||
      draft.version().isBehind(*draft.find(group), control))
    return {};
  const auto way = wayToLid(draft.version(), *body);
  if (way && draft.version().isBehind(*draft.find(group), *body))
    draft.move(group, Spot::directlyInFrontOf(*body));
  return way.value_or(Matrix());
}

/// Clones go where their masters go.
void takeLedAlong(Draft& draft, NodeId group) {
  const Node* const was = draft.before().find(group);
  const auto* const effect = effectAs<GroupEffect>(*draft.find(group));
  if (!was || !effect) return;
  const auto ways = effect->led({draft.before(), controlLinks(*was)},
                                {draft.version(), controlLinks(*draft.find(group))});
  for (const auto& [control, way] : ways) {
    const Node& node = *draft.find(control);
    if (masterOf(node) == noNode && isFree(draft.version(), node, toMove))
      draft.shift(control, way.x, way.y);
  }
}

/// An effect that shares the vanishing point of another one.
void followPoint(Draft& draft, NodeId group) {
  const Making making = makingOf(draft.version(), *draft.find(group), 0);
  const auto* const sharing =
      making.sharedPoint ? effectAs<PointSharing>(*draft.find(group)) : nullptr;
  if (!sharing) return;
  EffectPtr effect = sharing->withSharedPoint(making);
  EffectRecipe recipe = *effectRecipeOf(*draft.find(group));
  if (isSame(recipe.effect, effect)) return;
  recipe.effect = std::move(effect);
  draft.changeDetails(group, [&](Details& details) {
    details.recipe = std::make_shared<const Recipe>(std::move(recipe));
  });
}

/// Of all that the parts are made from.
std::vector<MadeFrom> stateOf(const Version& version, const Node& group, const Making& making) {
  std::vector<MadeFrom> from;
  for (const Link& link : making.controls) {
    const Node& control = *version.find(link.node);
    from.push_back(stateOf(version, control, link.role));
    from.back().fillsOpenLines = version.preferences().GetFillOpenCurve();
    if (making.controls.size() == 1) continue;
    from.back().isBehindFirst =
        version.isBehind(control, *version.find(making.controls.front().node));
    if (!control.details) continue;
    from.back().timeLine = timeLineOf(control);
  }
  std::vector<NodeId> others = making.beside;
  // Frames between show key frames with all their effects.
  if (isKeyFrameBlend(version, group)) {
    for (const LinkRole end : {LinkRole::start, LinkRole::end})
      std::ranges::copy(effectsOnAlone(version, *making.control(end)), std::back_inserter(others));
  } else if (isBlendOfBodies(version, group)) {
    for (const LinkRole end : {LinkRole::start, LinkRole::end})
      others.push_back(effectFor(version, *making.control(end), PathType::extrude));
  }
  for (const NodeId id : others)
    from.push_back(stateOf(version, *version.find(id), LinkRole::control));
  return from;
}

}  // namespace

Matrix wayToSight(const Version& version, const Node& shape) {
  const Node* const body = pulledUpFrom(version, shape);
  return body ? wayToLid(version, *body).value_or(Matrix()) : Matrix();
}

Matrix wayFromFoot(const Version& version, const Node* object) {
  while (object && !isStructural(object->treeNodeType) && !pulledUpFrom(version, *object))
    object = version.parent(*object);
  return object ? wayToSight(version, *object) : Matrix();
}

std::vector<NodeId> partsOf(const Version& version, NodeId group) {
  std::vector<NodeId> parts;
  version.forEachChild(*version.find(group), [&](const Node& part) { parts.push_back(part.id); });
  return parts;
}

void leavePage(Draft& draft, NodeId id) {
  if (const auto* const effect = effectAs<PointSharing>(*draft.find(id))) {
    const double tolerance = effectRecipeOf(*draft.find(id))->tolerance;
    const Making making = makingOf(draft.version(), *draft.find(id), tolerance);
    if (EffectPtr free = making.control() ? effect->withPointOnObject(making) : nullptr)
      changeEffect(draft, id, std::move(free), tolerance);
    return;
  }
  const Children members = draft.find(id)->children;
  members.fromBack([&](NodeId member) { leavePage(draft, member); });
}

void layWithControl(Draft& draft, NodeId group) {
  const Node* const control = draft.find(controlLinks(*draft.find(group)).front().node);
  if (!control || control->transformation == draft.find(group)->transformation) return;
  const Matrix place = control->transformation;
  draft.change(group, [&](Node& node) { node.transformation = place; });
}

void rebuildEffect(Draft& draft, NodeId id) {
  const std::vector<Link> links = controlLinks(*draft.find(id));
  if (links.empty() || std::ranges::count(links, noNode, &Link::node) > 0) {
    return dissolveEffect(draft, id);
  }
  takeLedAlong(draft, id);
  followMaster(draft, id);
  followTimes(draft, id, links);
  followPoint(draft, id);
  layWithControl(draft, id);
  const EffectRecipe recipe = *effectRecipeOf(*draft.find(id));
  const auto* const effect = effectAs<GroupEffect>(*draft.find(id));
  if (!effect) return;
  const Making making = makingOf(draft.version(), *draft.find(id), recipe.tolerance);
  const std::vector<MadeFrom> from = stateOf(draft.version(), *draft.find(id), making);
  const MadeParts* last = recipe.made.get();
  const bool isSameRecord =
      last && isSame(last->effect, recipe.effect) && last->tolerance == recipe.tolerance;
  auto shift = isSameRecord ? shiftSince(last->from, from) : std::nullopt;
  if (shift && *shift != Point() && !effect->movesWithControls(making)) shift.reset();
  // Between key frames lines follow their parts, which may fly at other times.
  const bool isTied = isKeyFrameBlend(draft.version(), *draft.find(id)) &&
                      isTiedLine(*making.control(LinkRole::start));
  if (making.sharedPoint || isTied) shift.reset();
  const Matrix toLid = riseToLid(draft, id, links);
  if (shift && hasSameLook(last->from, from))
    return showParts(draft, id, last->parts, then(Matrix::translation(shift->x, shift->y), toLid));
  if (!effect->paintsApart(making)) shift.reset();

  auto made = std::make_shared<MadeParts>(MadeParts{recipe.effect, recipe.tolerance, from, {}});
  if (shift) {
    made->parts = last->parts;
    for (Node& part : made->parts) {
      part.transformation.c += shift->x;
      part.transformation.f += shift->y;
    }
  } else {
    made->parts = effect->shapes(making);
  }
  effect->paint(making, made->parts);
  const auto placeNow = movedCorners(draft, *draft.find(id), from);
  const std::optional<Version> before = placeNow ? std::optional(draft.version()) : std::nullopt;
  showParts(draft, id, made->parts, toLid);
  // Other sides of the body may be seen now.
  if (before)
    takeTiesAlong(draft, *before, partsOf(*before, id), partsOf(draft.version(), id), placeNow,
                  false);
  draft.changeDetails(id, [&](Details& details) {
    details.transparency = effect->clearness(making, made->parts, details.transparency);
    details.recipe =
        std::make_shared<const Recipe>(EffectRecipe{recipe.effect, recipe.tolerance, made});
  });
}

}  // namespace document
