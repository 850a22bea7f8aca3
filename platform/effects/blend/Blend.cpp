#include "effects/blend/Blend.h"

#include <algorithm>

#include "document/Log.h"
#include "document/TimeLine.h"
#include "document/TransactionRow.h"
#include "document/operations/Properties.h"
#include "document/operations/shapes/PagePaths.h"
#include "effects/base/Looks.h"
#include "effects/blend/KeyFrames.h"
#include "effects/blend/Motion.h"
#include "effects/blend/Pairs.h"
#include "effects/blend/Passage.h"
#include "geometry/Blending.h"
#include "geometry/Ruler.h"
#include "names/texts/operations.h"

namespace effects {

using document::LinkRole;
using document::Making;
using document::Node;

namespace {

/// Lets the objects of a step be seen in its frames alone, as clear as those that they are made
/// from.
class SeenInFrames {
 public:
  SeenInFrames(const Making& making, std::pair<int, int> frames, double part) : part_(part) {
    const auto sequence = timeLineOf(*making.control(LinkRole::start));
    auto details = std::make_shared<document::Details>();
    setTimeLine(*details, document::TimeLine{frames.first, frames.second,
                                             sequence ? sequence->loop : std::nullopt});
    plain_ = std::move(details);
  }

  void giveTo(Node& step, const Pair& pair) const {
    step.details = plain_;
    const document::Details *from = pair.from->details.get(), *to = pair.to->details.get();
    const bool isPicture = step.pathType == document::PathType::bitmap;
    const bool isClear = (from && (from->transparency || from->lens)) || (to && to->transparency);
    if (!isPicture && !isClear) return;
    auto details = std::make_shared<document::Details>(*plain_);
    if (from) details->lens = from->lens;
    details->transparency = transparencyBetween(from ? from->transparency : nullptr,
                                                to ? to->transparency : nullptr, part_);
    if (isPicture) {
      details->image = from->image;
      details->imageBox = from->imageBox;
    }
    step.details = std::move(details);
  }

 private:
  double part_;
  /// Most objects share it.
  std::shared_ptr<const document::Details> plain_;
};

bool startsBehind(const Making& making) {
  return making.version.isBehind(*making.control(LinkRole::start), *making.control(LinkRole::end));
}

void paintSteps(const Making& making, const Blend& record, const std::vector<Pair>& pairs,
                std::vector<Node>& parts) {
  if (pairs.empty()) return;
  const std::size_t steps = parts.size() / pairs.size();
  const bool isUpwards = startsBehind(making);
  for (std::size_t pair = 0; pair < pairs.size(); ++pair) {
    const Looks from = looksOf(making.version, *pairs[pair].from);
    const Looks to = looksOf(making.version, *pairs[pair].to);
    for (std::size_t i = 0; i < steps; ++i) {
      const std::size_t step = isUpwards ? i : steps - 1 - i;
      const double part = accelerated((step + 1.0) / (steps + 1), record.colourAcceleration);
      between(from, to, part, record.colourWay).giveTo(parts[i * pairs.size() + pair]);
    }
  }
}

}  // namespace

Blend bounded(Blend blend) {
  blend.steps = std::clamp(blend.steps, 1, Blend::mostSteps);
  blend.spacing = std::clamp(blend.spacing, 100, 100'000'000);
  blend.spacingAcceleration = std::clamp(blend.spacingAcceleration, -100, 100);
  blend.colourAcceleration = std::clamp(blend.colourAcceleration, -100, 100);
  blend.startNode = std::max(blend.startNode, 0);
  blend.endNode = std::max(blend.endNode, 0);
  return blend;
}

document::Spot BlendEffect::spot(const Making& making) const {
  return document::Spot::directlyInFrontOf(
      *making.control(startsBehind(making) ? LinkRole::start : LinkRole::end));
}

std::vector<Node> BlendEffect::shapes(const Making& making) const {
  if (Passage passage(making, record()); passage.exists()) return passage.parts();
  const std::vector<Pair> pairs = pairsOf(making);
  const auto frames = framesBetween(making, pairs.size());
  const std::vector<Step> steps =
      stepsOf(making, record(), frames ? std::optional(frames->steps()) : std::nullopt);
  const auto placeOf = [&](std::size_t step) {
    return startsBehind(making) ? step : steps.size() - 1 - step;
  };
  // Step by step from the hindmost on, each with one part for every pair.
  std::vector<Node> parts(steps.size() * pairs.size());
  for (std::size_t pair = 0; pair < pairs.size(); ++pair) {
    const auto& [from, to] = pairs[pair];
    const auto change = frames ? changeBetween(*from, *to) : std::nullopt;
    if (change) {
      const Node like = partLike(making.version, *from);
      const Motion motion(*change, making.version.box(*from).centre());
      for (std::size_t i = 0; i < steps.size(); ++i) {
        Node& part = parts[placeOf(i) * pairs.size() + pair] = like;
        part.transformation =
            then(like.transformation, then(motion.at(steps[i].shape), steps[i].place));
      }
      continue;
    }
    const geometry::Blend blend(pathOnPage(making.version, *from), pathOnPage(making.version, *to),
                                {record().startNode, record().endNode});
    for (std::size_t i = 0; i < steps.size(); ++i) {
      geometry::Path path = blend.step(steps[i].shape);
      if (path.isEmpty()) return {};
      if (!steps[i].place.isIdentity()) path.transform(steps[i].place);
      parts[placeOf(i) * pairs.size() + pair] = document::effectPart(std::move(path));
    }
  }
  if (!frames) return parts;
  paintSteps(making, record(), pairs, parts);
  for (std::size_t i = 0; i < steps.size(); ++i) {
    const SeenInFrames seen(making, frames->framesOf(int(i)), steps[i].colours);
    for (std::size_t pair = 0; pair < pairs.size(); ++pair)
      seen.giveTo(parts[placeOf(i) * pairs.size() + pair], pairs[pair]);
  }
  return parts;
}

void BlendEffect::paint(const Making& making, std::vector<Node>& parts) const {
  if (paintsApart(making)) paintSteps(making, record(), pairsOf(making), parts);
}

bool BlendEffect::paintsApart(const Making& making) const {
  return !framesBetween(making, 1);
}

std::optional<Blend> blendOf(const document::Version& version, const Node& node) {
  const Node* group = version.find(effectFor(version, node, document::PathType::blend));
  const auto* effect = group ? document::effectAs<BlendEffect>(*group) : nullptr;
  return effect ? std::optional(effect->record()) : std::nullopt;
}

namespace {

using document::NodeId;
using document::refused;
using document::Work;

bool canBlend(const document::Version& version, const Node& node) {
  return document::operations::hasShape(version, node);
}

/// Then other ends take the place of its own.
bool isBlendAlone(const document::Version& version, const std::vector<NodeId>& nodes) {
  const Node* const node = nodes.size() == 1 ? version.find(nodes.front()) : nullptr;
  return node && document::effectAs<BlendEffect>(*node);
}

/// The blend that is meant by its own ends, or by any of its objects; noNode for a new one.
NodeId blendMeant(const Work& work, const Node* start, const Node* end) {
  if (isBlendAlone(work.version(), work.nodes)) return work.nodes.front();
  if (!start || !end) {
    return effectMeantBy(work.version(), work.nodes, document::PathType::blend);
  }
  for (const NodeId id : effectsOn(work.version(), *start)) {
    const document::Links& links = work.node(id).details->links;
    if (links.find(LinkRole::start) == start->id && links.find(LinkRole::end) == end->id) return id;
  }
  return document::noNode;
}

Result setBlend(Work& work, IDrawBlendData& data) {
  const Node* start = work.find(data.start);
  const Node* end = work.find(data.end);
  const Node* path = work.find(data.path);
  const auto effect = std::make_shared<const BlendEffect>(bounded(data.record));
  NodeId group = blendMeant(work, start, end);
  std::vector<document::Link> links;
  if (group != document::noNode) {
    links = work.node(group).details->links.to;
    if (start && end) {
      if (start == end || !canBlend(work.version(), *start) || !canBlend(work.version(), *end))
        return refused(texts::operationTwoToBlend);
      for (document::Link& link : links) {
        if (link.role == LinkRole::start) link.node = start->id;
        if (link.role == LinkRole::end) link.node = end->id;
      }
    }
  } else {
    if ((!start || !end) && work.nodes.size() == 2) {
      // The one selected last leads.
      start = &work.node(work.nodes.back());
      end = &work.node(work.nodes.front());
    }
    if (!start || !end || start == end || !canBlend(work.version(), *start) ||
        !canBlend(work.version(), *end)) {
      return refused(texts::operationTwoToBlend);
    }
    links = {{LinkRole::start, start->id}, {LinkRole::end, end->id}};
  }
  const auto isPath = [](const document::Link& link) { return link.role == LinkRole::path; };
  if (path || data.leavesPath) std::erase_if(links, isPath);
  if (path) {
    const bool isEnd = std::ranges::count(links, path->id, &document::Link::node) > 0;
    if (isEnd || !document::hasPath(*path)) return refused(texts::operationNoBlendPath);
    links.push_back({LinkRole::path, path->id});
  }
  if (group == document::noNode) {
    group = addEffect(work.draft, effect, std::move(links), data.tolerance);
  } else {
    work.draft.link(group, std::move(links));
    changeEffect(work.draft, group, effect, data.tolerance);
  }
  data.group = work.document.handle(group);
  return {};
}

const BlendEffect* blendIn(const Work& work, NodeId group) {
  return group == document::noNode ? nullptr : document::effectAs<BlendEffect>(work.node(group));
}

std::vector<document::Link> linksBetween(NodeId start, NodeId end, NodeId path) {
  std::vector<document::Link> links{{LinkRole::start, start}, {LinkRole::end, end}};
  if (path != document::noNode) links.push_back({LinkRole::path, path});
  return links;
}

/// Places on the part of a row of steps that is left of it.
document::EffectPtr withSteps(Blend blend, int steps) {
  blend.steps = std::max(steps, 1);
  blend.startNode = blend.endNode = 0;
  return std::make_shared<const BlendEffect>(blend);
}

Result splitBlend(Work& work, IDrawBlendSplitData& data) {
  const Node* step = work.find(data.step);
  const NodeId group = step ? step->parent : document::noNode;
  const BlendEffect* effect = blendIn(work, group);
  if (!effect) return refused(texts::operationNoBlendStep);
  std::vector<NodeId> steps;
  work.node(group).children.fromBack([&](NodeId id) { steps.push_back(id); });
  // A step at each side of it must be left.
  const auto place = std::ranges::find(steps, step->id);
  if (place == steps.begin() || place + 1 == steps.end())
    return refused(texts::operationNoBlendStep);

  const document::Links links = work.node(group).details->links;
  const NodeId start = links.find(LinkRole::start), end = links.find(LinkRole::end);
  // The steps of groups are several objects each.
  for (const NodeId control : {start, end}) {
    if (work.node(control).treeNodeType != document::TreeNodeType::object)
      return refused(texts::operationNoBlendStep);
  }
  const bool isUpwards = work.version().isBehind(work.node(start), work.node(end));
  const int below = int(place - steps.begin()), above = int(steps.end() - place) - 1;
  const Blend blend = effect->record();
  const NodeId middle = step->id;
  const Node& between = work.node(group);
  work.draft.move(middle, isUpwards ? document::Spot::directlyInFrontOf(between)
                                    : document::Spot::directlyBehind(between));
  work.draft.change(middle, [](Node& node) { node.flags.internallyLocked = false; });
  // The first half stays the blend that it was.
  const NodeId path = links.find(LinkRole::path);
  work.draft.link(group, linksBetween(start, middle, path));
  changeEffect(work.draft, group, withSteps(blend, isUpwards ? below : above));
  addEffect(work.draft, withSteps(blend, isUpwards ? above : below),
            linksBetween(middle, end, path));
  work.result = {middle};
  return {};
}

Result fuseBlend(Work& work, IDrawBlendFuseData& data) {
  const Node* shared = work.find(data.shared);
  if (!shared) return refused(texts::operationNoBlendsToFuse);
  NodeId before = document::noNode, after = document::noNode;
  for (const NodeId id : effectsOn(work.version(), *shared)) {
    const document::Links& links = work.node(id).details->links;
    if (links.find(LinkRole::end) == shared->id) before = id;
    if (links.find(LinkRole::start) == shared->id) after = id;
  }
  const BlendEffect *first = blendIn(work, before), *second = blendIn(work, after);
  if (!first || !second) return refused(texts::operationNoBlendsToFuse);
  const document::Links &from = work.node(before).details->links,
                        &to = work.node(after).details->links;
  const NodeId start = from.find(LinkRole::start), end = to.find(LinkRole::end);
  if (start == end) return refused(texts::operationNoBlendsToFuse);
  const NodeId path = from.find(LinkRole::path);
  const auto effect =
      withSteps(first->record(), first->record().steps + second->record().steps + 1);
  // The one that the others are joined to stays.
  const bool isSecondMeant = std::ranges::count(work.nodes, after) > 0;
  const NodeId kept = isSecondMeant ? after : before, middle = shared->id;
  work.draft.link(kept, linksBetween(start, end, path));
  for (const NodeId gone : {isSecondMeant ? before : after, middle}) work.draft.remove(gone);
  changeEffect(work.draft, kept, effect);
  work.result = {kept};
  return {};
}

Result slideControls(Work& work, IDrawMoveControlData& data) {
  const NodeId group = effectMeantBy(work.version(), work.nodes, document::PathType::blend);
  const document::Links links =
      group == document::noNode ? document::Links() : work.node(group).details->links;
  const Node* path = work.draft.find(links.find(LinkRole::path));
  if (!path) return refused(texts::operationNoBlendPath);
  const geometry::Ruler ruler(pathOnPage(work.version(), *path));
  const auto slide = [&](LinkRole role, std::optional<double> part) {
    if (!part) return;
    const NodeId control = links.find(role);
    const RealPoint centre = work.version().box(work.node(control)).centre();
    const Point way =
        rounded(ruler.at(std::clamp(*part, 0.0, 1.0) * ruler.length()).point - centre);
    work.draft.shift(control, way.x, way.y);
  };
  slide(LinkRole::start, data.start);
  slide(LinkRole::end, data.end);
  return {};
}

}  // namespace
}  // namespace effects

Outcome<WNodeHandle> LogBlend(const document::Subject& objects, const IDrawBlendData& blend) {
  IDrawBlendData data = blend;
  // Ends that are named need not be selected.
  std::vector<document::NodeId> nodes;
  for (const WNodeHandle& node : objects.nodes()) nodes.push_back(node.GetStaticID());
  const bool areNamed =
      data.start && data.end && !effects::isBlendAlone(objects.document().version(), nodes);
  const document::Subject subject =
      areNamed ? document::Subject(objects.document(), {data.end, data.start}) : objects;
  if (Result result = document::log(subject, 76, data); !result) return result;
  return data.group;
}

Result LogBlendSplit(const document::Subject& blend, WNodeHandle step) {
  IDrawBlendSplitData data{step};
  return document::log(blend, 80, data);
}

Result LogBlendFuse(const document::Subject& blend, WNodeHandle shared) {
  IDrawBlendFuseData data{shared};
  return document::log(blend, 81, data);
}

Result LogMoveBOPCtl(const document::Subject& blend, std::optional<double> start,
                     std::optional<double> end) {
  IDrawMoveControlData data{start, end};
  return document::log(blend, 240, data);
}

void InitializeBlendEffect() {
  using namespace document;
  registerEffect<effects::BlendEffect>();
  provide<&effects::setBlend>(76, onNodes, once);
  provide<&effects::splitBlend>(80, anywhere, once);
  provide<&effects::fuseBlend>(81, anywhere, once);
  provide<&effects::slideControls>(240, onNodes, once);
  effects::InitializeKeyFrames();
}
