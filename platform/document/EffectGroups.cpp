#include "document/EffectGroups.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "fills/Fill.h"
#include "fills/Outline.h"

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
  /// Of groups and containers, whose members may have changed in any way.
  bool isGroup = false;
  /// Of one of several controls: the steps between key frames are made for their frames.
  std::optional<TimeLine> timeLine = {};
  std::shared_ptr<const fills::Transparency> transparency = {};
};

struct MadeParts {
  EffectPtr effect;
  double tolerance = 0;
  std::vector<MadeFrom> from;
  std::vector<Node> parts;
};

namespace {

const EffectRecipe* recipeOf(const Node& node) {
  return node.details && node.details->recipe ? node.details->recipe->as<EffectRecipe>() : nullptr;
}

const GroupEffect* groupEffectOf(const Node& node) {
  const EffectRecipe* recipe = recipeOf(node);
  return recipe ? dynamic_cast<const GroupEffect*>(recipe->effect.get()) : nullptr;
}

/// Whether the link leads to what an effect is made from, and not to one that it takes after.
bool isControl(const Link& link) {
  return link.role != LinkRole::master && link.role != LinkRole::sharedPoint;
}

std::vector<Link> controlLinks(const Node& group) {
  std::vector<Link> links;
  std::ranges::copy_if(group.details->links.to, std::back_inserter(links), isControl);
  return links;
}

MadeFrom stateOf(const Node& control, LinkRole role) {
  MadeFrom from{control.id,
                role,
                control.path,
                {},
                {},
                control.fill,
                control.outline,
                control.transformation,
                control.treeNodeType != TreeNodeType::object || !control.children.isEmpty()};
  if (control.details) {
    from.layout = control.details->layout;
    from.image = control.details->image;
  }
  return from;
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
    if (a.id != b.id || a.role != b.role || b.isGroup || a.path != b.path || a.layout != b.layout ||
        a.image != b.image || a.timeLine != b.timeLine || a.transparency != b.transparency ||
        was.a != is.a || was.b != is.b || was.d != is.d || was.e != is.e ||
        (shift && *shift != way)) {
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

/// All that lies in a group, in the order of its parts. Empty when these are no longer as they were
/// made: another effect may have been put on one of them.
std::vector<NodeId> presentParts(const Version& version, const Node& group,
                                 const std::vector<Node>& parts) {
  std::vector<NodeId> nodes;
  bool isAsMade = true;
  const auto look = [&](const auto& self, const Node& holder, NodeId within) -> void {
    version.forEachChild(holder, [&](const Node& part) {
      const std::size_t place = nodes.size();
      isAsMade =
          isAsMade && (place < parts.size() ? parts[place].parent == within &&
                                                  parts[place].treeNodeType == part.treeNodeType
                                            : part.treeNodeType == TreeNodeType::object);
      nodes.push_back(part.id);
      self(self, part, nodes.size());
    });
  };
  look(look, group, noNode);
  return isAsMade ? nodes : std::vector<NodeId>();
}

/// Nodes that are there take over the parts in turn.
void showParts(Draft& draft, NodeId group, const std::vector<Node>& parts, Point shift) {
  std::vector<NodeId> nodes = presentParts(draft.version(), *draft.find(group), parts);
  if (nodes.empty()) {
    const Children present = draft.find(group)->children;
    present.fromBack([&](NodeId id) { draft.remove(id); });
  }
  for (std::size_t i = 0; i < parts.size(); ++i) {
    Node part = parts[i];
    part.transformation.c += shift.x;
    part.transformation.f += shift.y;
    if (i >= nodes.size()) {
      const NodeId within = part.parent == noNode ? group : nodes[std::size_t(part.parent) - 1];
      nodes.push_back(draft.add(std::move(part), Spot::frontOf(within)));
    } else if (!isSamePart(*draft.find(nodes[i]), part)) {
      const std::shared_ptr<const Details> old = draft.find(nodes[i])->details;
      draft.change(nodes[i], [&](Node& node) {
        node.pathType = part.pathType;
        node.transformation = part.transformation;
        node.path = part.path;
        node.fill = part.fill;
        node.outline = part.outline;
        node.details = part.details;
      });
      // What is tied to a part stays so.
      if (old && !old->links.isEmpty()) {
        draft.changeDetails(nodes[i], [&](Details& details) { details.links = old->links; });
      }
    }
  }
  for (std::size_t i = parts.size(); i < nodes.size(); ++i) draft.remove(nodes[i]);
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

void leaveMaster(Draft& draft, NodeId group) {
  std::vector<Link> links = draft.find(group)->details->links.to;
  std::erase_if(links, [](const Link& link) { return link.role == LinkRole::master; });
  draft.link(group, std::move(links));
}

/// The record of a clone is that of its master.
void followMaster(Draft& draft, NodeId group) {
  const Links& links = draft.find(group)->details->links;
  if (std::ranges::count(links.to, LinkRole::master, &Link::role) == 0) return;
  const Node* master = draft.find(links.find(LinkRole::master));
  const EffectRecipe* recipe = master ? recipeOf(*master) : nullptr;
  if (!recipe) return leaveMaster(draft, group);
  const EffectRecipe theirs{recipe->effect, recipe->tolerance, nullptr};
  const EffectRecipe& ours = *recipeOf(*draft.find(group));
  if (theirs == ours && theirs.tolerance == ours.tolerance) return;
  draft.changeDetails(
      group, [&](Details& details) { details.recipe = std::make_shared<const Recipe>(theirs); });
}

}  // namespace

EffectPtr effectOf(const Node& node) {
  const EffectRecipe* recipe = recipeOf(node);
  return recipe ? recipe->effect : nullptr;
}

bool isEffectGroup(const Node& node) {
  return node.treeNodeType == TreeNodeType::linkGroup && groupEffectOf(node);
}

std::vector<NodeId> controlsOf(const Node& group) {
  std::vector<NodeId> controls;
  for (const Link& link : controlLinks(group)) {
    if (link.node != noNode && std::ranges::count(controls, link.node) == 0) {
      controls.push_back(link.node);
    }
  }
  return controls;
}

std::vector<NodeId> effectsOn(const Version& version, const Node& control) {
  if (!control.details) return {};
  std::vector<NodeId> groups = control.details->links.followers;
  std::erase_if(groups, [&](NodeId id) {
    const Node& follower = *version.find(id);
    return !isEffectGroup(follower) || std::ranges::count(controlsOf(follower), control.id) == 0;
  });
  return groups;
}

namespace {

/// Those that are made from it and nothing else.
std::vector<NodeId> effectsOnAlone(const Version& version, const Node& control) {
  std::vector<NodeId> groups = effectsOn(version, control);
  std::erase_if(groups, [&](NodeId id) { return controlsOf(*version.find(id)).size() != 1; });
  return groups;
}

}  // namespace

std::vector<NodeId> effectsBeside(const Version& version, const Node& group) {
  if (!isEffectGroup(group)) return {};
  const std::vector<NodeId> controls = controlsOf(group);
  const Node* const control = controls.size() == 1 ? version.find(controls.front()) : nullptr;
  if (!control) return {};
  std::vector<NodeId> others = effectsOnAlone(version, *control);
  std::erase(others, group.id);
  return others;
}

bool seesOtherEffects(const Node& node) {
  const GroupEffect* effect = groupEffectOf(node);
  return effect && effect->seesOtherEffects();
}

NodeId effectFor(const Version& version, const Node& node, PathType groupType) {
  if (isEffectGroup(node)) return node.pathType == groupType ? node.id : noNode;
  for (const NodeId id : effectsOn(version, node)) {
    if (version.find(id)->pathType == groupType) return id;
  }
  return noNode;
}

NodeId effectMeantBy(const Version& version, const std::vector<NodeId>& nodes, PathType groupType) {
  NodeId meant = noNode;
  for (const NodeId id : nodes) {
    const Node* node = version.find(id);
    const NodeId found = node ? effectFor(version, *node, groupType) : noNode;
    if (found == noNode || (meant != noNode && found != meant)) return noNode;
    meant = found;
  }
  return meant;
}

NodeId addEffect(Draft& draft, EffectPtr effect, std::vector<Link> links, double tolerance) {
  const auto& group = dynamic_cast<const GroupEffect&>(*effect);
  Node node;
  node.treeNodeType = TreeNodeType::linkGroup;
  node.pathType = group.groupType();
  auto details = std::make_shared<Details>();
  details->recipe = std::make_shared<const Recipe>(EffectRecipe{effect, tolerance, nullptr});
  node.details = std::move(details);
  std::vector<Link> controls;
  std::ranges::copy_if(links, std::back_inserter(controls), isControl);
  const NodeId id = draft.add(std::move(node), group.spot({draft.version(), std::move(controls)}));
  draft.link(id, std::move(links));
  rebuildEffect(draft, id);
  return id;
}

void changeEffect(Draft& draft, NodeId group, EffectPtr effect, double tolerance) {
  const Spot before =
      groupEffectOf(*draft.find(group))->spot({draft.version(), controlLinks(*draft.find(group))});
  leaveMaster(draft, group);
  draft.changeDetails(group, [&](Details& details) {
    details.recipe = std::make_shared<const Recipe>(
        EffectRecipe{effect, tolerance, details.recipe->as<EffectRecipe>()->made});
  });
  const Spot now =
      groupEffectOf(*draft.find(group))->spot({draft.version(), controlLinks(*draft.find(group))});
  if (now.side != before.side || now.sibling != before.sibling) draft.move(group, now);
  rebuildEffect(draft, group);
}

void rebuildEffect(Draft& draft, NodeId id) {
  const std::vector<Link> links = controlLinks(*draft.find(id));
  if (links.empty() || std::ranges::count(links, noNode, &Link::node) > 0) {
    return dissolveEffect(draft, id);
  }
  followMaster(draft, id);
  followTimes(draft, id, links);
  const EffectRecipe recipe = *recipeOf(*draft.find(id));
  const auto* effect = dynamic_cast<const GroupEffect*>(recipe.effect.get());
  if (!effect) return;

  Making making{draft.version(), links};
  making.sharedPoint = draft.find(draft.find(id)->details->links.find(LinkRole::sharedPoint));
  if (recipe.tolerance > 0) making.tolerance = recipe.tolerance;
  std::vector<MadeFrom> from;
  for (const Link& link : links) {
    from.push_back(stateOf(*draft.find(link.node), link.role));
    const Node& control = *draft.find(link.node);
    if (links.size() == 1 || !control.details) continue;
    from.back().timeLine = timeLineOf(control);
    from.back().transparency = control.details->transparency;
  }
  if (effect->seesOtherEffects()) {
    making.beside = effectsBeside(draft.version(), *draft.find(id));
    std::erase_if(making.beside,
                  [&](NodeId other) { return seesOtherEffects(*draft.find(other)); });
    for (const NodeId other : making.beside) {
      from.push_back(stateOf(*draft.find(other), LinkRole::control));
    }
  }

  // Frames between show key frames with all their effects.
  if (isKeyFrameBlend(draft.version(), *draft.find(id))) {
    const Node& start = *making.control(LinkRole::start);
    for (const NodeId other : effectsOnAlone(draft.version(), start))
      from.push_back(stateOf(*draft.find(other), LinkRole::control));
  }

  const MadeParts* last = recipe.made.get();
  const bool isSameRecord =
      last && isSame(last->effect, recipe.effect) && last->tolerance == recipe.tolerance;
  auto shift = isSameRecord ? shiftSince(last->from, from) : std::nullopt;
  if (shift && *shift != Point() && !effect->movesWithControls(making)) shift.reset();
  if (making.sharedPoint) shift.reset();
  if (shift && hasSameLook(last->from, from)) return showParts(draft, id, last->parts, *shift);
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
  showParts(draft, id, made->parts, {});
  draft.changeDetails(id, [&](Details& details) {
    details.recipe =
        std::make_shared<const Recipe>(EffectRecipe{recipe.effect, recipe.tolerance, made});
  });
}

void removeEffect(Draft& draft, NodeId group) {
  draft.remove(group);
}

void dissolveEffect(Draft& draft, NodeId group) {
  draft.link(group, {});
  std::vector<NodeId> parts;
  draft.find(group)->children.fromBack([&](NodeId part) { parts.push_back(part); });
  if (parts.empty()) return draft.remove(group);
  const auto unlock = [&draft](const auto& self, NodeId part) -> void {
    draft.change(part, [](Node& node) { node.flags.internallyLocked = false; });
    // Those of a clone follow the parts of another effect, which come and go.
    draft.link(part, {});
    const Children inside = draft.find(part)->children;
    inside.fromBack([&](NodeId id) { self(self, id); });
  };
  for (const NodeId part : parts) unlock(unlock, part);
  draft.changeDetails(group, [](Details& details) { details.recipe = nullptr; });
  draft.change(group, [](Node& node) {
    node.treeNodeType = TreeNodeType::group;
    node.pathType = PathType::none;
  });
}

std::vector<NodeId> withPartners(const Version& version, const std::vector<NodeId>& nodes,
                                 Partners partners) {
  if (partners == Partners::none) return nodes;
  std::vector<NodeId> result;
  std::unordered_set<NodeId> seen;
  const auto add = [&](const auto& add, NodeId id) -> void {
    const Node* node = version.find(id);
    if (!node || seen.contains(id)) return;
    const bool isGroup = isEffectGroup(*node);
    if (!isGroup && (!node->details || node->details->links.followers.empty())) {
      // Most objects have no partners and are asked for only once.
      result.push_back(id);
      return;
    }
    seen.insert(id);
    if (partners == Partners::together || !isGroup) result.push_back(id);
    if (isGroup) {
      for (const NodeId control : controlsOf(*node)) add(add, control);
    } else if (partners == Partners::together) {
      for (const NodeId group : effectsOn(version, *node)) add(add, group);
    }
  };
  for (const NodeId id : nodes) add(add, id);
  return result;
}

}  // namespace document
