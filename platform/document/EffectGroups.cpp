#include "document/EffectGroups.h"

#include <algorithm>
#include <unordered_set>

#include "document/KeyFrames.h"
#include "document/PointSharing.h"
#include "document/Reach.h"
#include "document/Symbols.h"
#include "document/TextShapes.h"
#include "fills/Fill.h"

namespace document {

namespace {

/// Whether the link leads to what an effect is made from, and not to one that it takes after.
bool isControl(const Link& link) {
  return link.role != LinkRole::master && link.role != LinkRole::sharedPoint;
}

/// In the order in which the top of a body shows them.
std::vector<NodeId> visibleMembers(const Version& version, const Node& group) {
  std::vector<NodeId> members;
  version.forEachChild(group, [&](const Node& member) {
    if (member.flags.isVisibleItself) members.push_back(member.id);
  });
  return members;
}

}  // namespace

const EffectRecipe* effectRecipeOf(const Node& node) {
  return node.details && node.details->recipe ? node.details->recipe->as<EffectRecipe>() : nullptr;
}

EffectPtr effectOf(const Node& node) {
  const EffectRecipe* const recipe = effectRecipeOf(node);
  return recipe ? recipe->effect : nullptr;
}

bool isEffectGroup(const Node& node) {
  return node.treeNodeType == TreeNodeType::linkGroup && effectAs<GroupEffect>(node);
}

bool isBody(const Node& node) {
  return node.pathType == PathType::extrude && isEffectGroup(node);
}

const Node* bodyAround(const Version& version, const Node& piece) {
  const Node* const group = version.parent(piece);
  return group && group->pathType == PathType::extrude ? group : nullptr;
}

const Node* bodyOf(const Version& version, const Node& object) {
  const NodeId made = effectFor(version, object, PathType::extrude);
  return made != noNode ? version.find(made) : bodyAround(version, object);
}

const Node& shapeMeantBy(const Version& version, const Node& object) {
  const bool isStroke = object.pathType == PathType::artisticMedia && isEffectGroup(object);
  // A damaged file may hold a body whose shape is lost.
  const std::vector<NodeId> shapes =
      isBody(object) || isStroke ? controlsOf(object) : std::vector<NodeId>();
  return shapes.empty() ? object : *version.find(shapes.front());
}

std::vector<NodeId> shapesMeantBy(const Version& version, const std::vector<NodeId>& objects) {
  std::vector<NodeId> shapes;
  std::unordered_set<NodeId> known;
  for (const NodeId id : objects)
    if (const NodeId shape = shapeMeantBy(version, *version.find(id)).id;
        known.insert(shape).second)
      shapes.push_back(shape);
  return shapes;
}

NodeId shapeOfBody(const Version& version, NodeId piece) {
  const Node* const node = version.find(piece);
  const Node* const body = node ? bodyAround(version, *node) : nullptr;
  return body ? controlsOf(*body).front() : piece;
}

const Node& shapeOfBody(const Version& version, const Node& piece) {
  return *version.find(shapeOfBody(version, piece.id));
}

NodeId modelOf(const Version& version, NodeId piece) {
  const NodeId shape = shapeOfBody(version, piece);
  const Node* const node = version.find(piece);
  const Node* const around = node ? version.parent(*node) : nullptr;
  if (around && around->pathType == PathType::artisticMedia && isEffectGroup(*around))
    return shapeMeantBy(version, *around).id;
  if (shape != piece || !around || isStructural(around->treeNodeType)) return shape;
  const NodeId shown = modelOf(version, around->id);
  if (shown == around->id) return piece;
  const Node& model = *version.find(shown);
  if (isLid(version, *around)) {
    const Node* const holder = groupInside(version, model);
    return holder ? holder->id : shown;
  }
  const std::vector<NodeId> members = visibleMembers(version, model);
  const std::size_t place = around->children.tree().indexOf(node->place);
  return place < members.size() ? members[place] : shown;
}

NodeId imageOnTop(const Version& version, const Node& object) {
  const Node* const around = version.parent(object);
  if (!around || isStructural(around->treeNodeType)) return noNode;
  const Node* image = version.find(imageOnTop(version, *around));
  const Node* const body =
      image || isEffectGroup(*around) ? nullptr : pulledUpFrom(version, *around);
  if (body) image = lidOf(version, *body);
  // In the top a group has one around those of its members.
  if (body && !groupInside(version, *around)) image = version.find(image->children.front());
  if (!image) return noNode;
  const std::vector<NodeId> members = visibleMembers(version, *around);
  const std::vector<NodeId> images = visibleMembers(version, *image);
  const auto place = std::size_t(std::ranges::find(members, object.id) - members.begin());
  return place < images.size() ? images[place] : noNode;
}

std::vector<NodeId> withSources(const Version& version, std::vector<NodeId> objects) {
  std::vector<NodeId> sources;
  std::erase_if(objects, [&](NodeId id) {
    const Node* const node = version.find(id);
    if (node && isBody(*node)) std::ranges::copy(controlsOf(*node), std::back_inserter(sources));
    if (!node || !isKeyFrameBlend(version, *node)) return false;
    std::ranges::copy(shownBetween(version, *node), std::back_inserter(sources));
    return true;
  });
  if (sources.empty()) return objects;
  // Thousands of bodies may be selected.
  const std::unordered_set<NodeId> chosen(objects.begin(), objects.end());
  std::ranges::copy_if(sources, std::back_inserter(objects),
                       [&](NodeId shape) { return !chosen.contains(shape); });
  return objects;
}

std::vector<NodeId> withBodies(const Version& version, std::vector<NodeId> objects) {
  for (std::size_t i = 0, count = objects.size(); i < count; ++i) {
    const NodeId body = effectFor(version, *version.find(objects[i]), PathType::extrude);
    if (body != noNode && body != objects[i]) objects.push_back(body);
  }
  return objects;
}

const Node* lidOf(const Version& version, const Node& body) {
  const Node* const end = version.find(body.children.front());
  // All else of it is painted below.
  return end && version.isBehind(*version.find(controlsOf(body).front()), *end) ? end : nullptr;
}

bool isLid(const Version& version, const Node& piece) {
  const Node* const body = bodyAround(version, piece);
  return body && lidOf(version, *body) == &piece;
}

Rect boxWithBody(const Version& version, const Node& shape) {
  const Node* const body = bodyOf(version, shape);
  return version.box(body ? *body : shape);
}

RealPoint wayToFarEnd(const Version& version, const Node& shape) {
  const Node* const body = bodyOf(version, shape);
  return body ? wayOf(effectOf(*body)) : RealPoint();
}

const Node* pulledUpFrom(const Version& version, const Node& shape) {
  const Node* const body = version.find(effectFor(version, shape, PathType::extrude));
  return body && !body->children.isEmpty() && lidOf(version, *body) ? body : nullptr;
}

bool isClearFoot(const Version& version, const Node& shape) {
  const bool isClear = shape.details && shape.details->transparency;
  const Node* const body = isClear ? pulledUpFrom(version, shape) : nullptr;
  const bool isBelow = body && body != &shape && version.isShown(*body);
  const auto lidFill = isBelow ? lidOf(version, *body)->fill : nullptr;
  return lidFill && !lidFill->isNone();
}

RealPoint wayToTop(const Version& version, const Node& shape) {
  const Node* const body = pulledUpFrom(version, shape);
  return body ? wayOf(effectOf(*body)) : RealPoint();
}

std::vector<Link> controlLinks(const Node& group) {
  std::vector<Link> links;
  if (!group.details) return links;
  std::ranges::copy_if(group.details->links.to, std::back_inserter(links), isControl);
  return links;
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

std::vector<NodeId> effectsOnAlone(const Version& version, const Node& control) {
  std::vector<NodeId> groups = effectsOn(version, control);
  std::erase_if(groups, [&](NodeId id) { return controlsOf(*version.find(id)).size() != 1; });
  return groups;
}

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
  const auto* const effect = effectAs<GroupEffect>(node);
  return effect && effect->seesOtherEffects();
}

bool areBodiesAtEnds(const Version& version, const std::vector<Link>& controls) {
  return std::ranges::count_if(controls, [&](const Link& link) {
           const Node* const end = link.role == LinkRole::path ? nullptr : version.find(link.node);
           return end && !isEffectGroup(*end) &&
                  effectFor(version, *end, PathType::extrude) != noNode;
         }) == 2;
}

bool isBlendOfBodies(const Version& version, const Node& node) {
  return node.pathType == PathType::blend && isEffectGroup(node) &&
         areBodiesAtEnds(version, controlLinks(node));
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

Spot spotOfEffect(const Version& version, const Node& group) {
  return effectAs<GroupEffect>(group)->spot({version, controlLinks(group)});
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

void handEffectOn(Draft& draft, NodeId group, NodeId control, NodeId heir) {
  std::vector<Link> links = draft.find(group)->details->links.to;
  for (Link& link : links)
    if (link.node == control) link.node = heir;
  draft.link(group, std::move(links));
  draft.move(group, spotOfEffect(draft.version(), *draft.find(group)));
}

void letPartGo(Draft& draft, NodeId part) {
  draft.change(part, [](Node& node) { node.flags.isLockedByProgram = false; });
  draft.link(part, {});
  const Children inside = draft.find(part)->children;
  inside.fromBack([&](NodeId id) { letPartGo(draft, id); });
}

void dissolveEffect(Draft& draft, NodeId group) {
  // Nobody has seen the foot of a clear body through that.
  for (const NodeId control : controlsOf(*draft.find(group))) {
    const Node* const foot = draft.find(control);
    const bool isOfBody = foot && bodyOf(draft.version(), *foot) == draft.find(group);
    if (!isOfBody || !isClearFoot(draft.version(), *foot)) continue;
    draft.changeDetails(control, [](Details& details) {
      details.transparency =
          std::make_shared<const fills::Transparency>(fills::Transparency{.start = 100});
    });
  }
  stayOnTop(draft, group);
  draft.link(group, {});
  std::vector<NodeId> parts;
  draft.find(group)->children.fromBack([&](NodeId part) { parts.push_back(part); });
  if (parts.empty()) return draft.remove(group);
  for (const NodeId part : parts) letPartGo(draft, part);
  draft.changeDetails(group, [](Details& details) { details.recipe = nullptr; });
  draft.change(group, [](Node& node) {
    node.flags.showsBody = node.pathType == PathType::extrude;
    node.treeNodeType = TreeNodeType::group;
    node.pathType = PathType::none;
  });
}

/// The shape that words fill, or the words in a shape.
static std::vector<NodeId> inOneWith(const Version& version, const Node& node, Partners partners) {
  std::vector<NodeId> others;
  const bool isTaken = partners != Partners::places;
  const Node* const shape = version.find(shapeFilledBy(node));
  // What all pages share isn't taken from the others.
  if (shape && isFree(version, *shape, toMove) &&
      (!isTaken || version.pageOf(*shape) == version.pageOf(node)))
    others.push_back(shape->id);
  for (const NodeId follower : node.details->links.followers) {
    const Node& words = *version.find(follower);
    // Those on a layer of their own stay there.
    if (shapeFilledBy(words) == node.id && (!isTaken || words.parent == node.parent))
      others.push_back(follower);
  }
  return others;
}

std::vector<NodeId> withPartners(const Version& version, const std::vector<NodeId>& nodes,
                                 Partners partners) {
  if (partners == Partners::none) return nodes;
  const bool onlyFollow = partners == Partners::controls || partners == Partners::places;
  std::vector<NodeId> result;
  std::unordered_set<NodeId> seen;
  const auto add = [&](const auto& add, NodeId id) -> void {
    const Node* node = version.find(id);
    if (!node || seen.contains(id)) return;
    const bool isGroup = isEffectGroup(*node);
    if (!isGroup && (!node->details || node->details->links.isEmpty())) {
      // Most objects have no partners and are asked for only once.
      result.push_back(id);
      return;
    }
    seen.insert(id);
    const auto addAll = [&](const std::vector<NodeId>& others) {
      for (const NodeId other : others) add(add, other);
    };
    if (!isGroup || !onlyFollow) result.push_back(id);
    if (isGroup) return addAll(controlsOf(*node));
    if (partners == Partners::whole) addAll(sequenceOf(version, *node));
    if (partners == Partners::together || partners == Partners::effects)
      addAll(effectsOn(version, *node));
    if (partners == Partners::together || partners == Partners::places)
      addAll(inOneWith(version, *node, partners));
  };
  for (const NodeId id : nodes) add(add, id);
  return result;
}

}  // namespace document
