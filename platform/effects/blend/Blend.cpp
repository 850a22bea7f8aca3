#include "effects/blend/Blend.h"

#include <algorithm>
#include <limits>
#include <numbers>

#include "document/Clones.h"
#include "document/Log.h"
#include "document/NodeIds.h"
#include "document/Reach.h"
#include "document/SharedPlane.h"
#include "document/Stacking.h"
#include "document/TimeLine.h"
#include "document/TransactionRow.h"
#include "document/operations/Properties.h"
#include "document/operations/TimeLines.h"
#include "document/operations/shapes/PagePaths.h"
#include "effects/base/Likeness.h"
#include "effects/base/Looks.h"
#include "effects/blend/KeyFrames.h"
#include "effects/blend/Motion.h"
#include "effects/blend/Pairs.h"
#include "effects/blend/Passage.h"
#include "geometry/Blending.h"
#include "geometry/Bounds.h"
#include "geometry/Regions.h"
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

/// Shapes that are the same keep their own coordinates between key frames, and their looks do.
bool keepsCoordinates(const Making& making, const Pair& pair) {
  return framesBetween(making, 1) && changeBetween(*pair.from, *pair.to) && !isText(*pair.from);
}

std::shared_ptr<const fills::Transparency> transparencyOf(const Node& node) {
  return node.details ? node.details->transparency : nullptr;
}

void paintSteps(const Making& making, const Blend& record, const std::vector<Pair>& pairs,
                std::vector<Node>& parts) {
  if (pairs.empty()) return;
  const std::size_t steps = parts.size() / pairs.size();
  const bool isUpwards = startsBehind(making);
  for (std::size_t pair = 0; pair < pairs.size(); ++pair) {
    const auto& [start, end] = pairs[pair];
    const bool isKept = keepsCoordinates(making, pairs[pair]);
    const Looks from =
        isKept ? Looks{start->fill, start->outline} : looksOf(making.version, *start);
    const Looks to = isKept ? Looks{end->fill, end->outline} : looksOf(making.version, *end);
    for (std::size_t i = 0; i < steps; ++i) {
      const std::size_t step = isUpwards ? i : steps - 1 - i;
      const double part = progress(record, (step + 1.0) / (steps + 1), record.colourAcceleration);
      Node& shown = parts[i * pairs.size() + pair];
      between(from, to, part, record.colourWay).giveTo(shown);
      const auto clear = transparencyBetween(transparencyOf(*start), transparencyOf(*end), part);
      if (!clear) continue;
      auto details = std::make_shared<document::Details>();
      details->transparency = clear;
      shown.details = std::move(details);
    }
  }
}

Matrix withoutMove(Matrix matrix) {
  matrix.c = matrix.f = 0;
  return matrix;
}

/// What lies between two shapes that are seen together. One that is turned turns step by step.
class Between {
 public:
  Between(const Making& making, const Pair& pair, const Blend& record)
      : first_(attitudeOf(making.version, *pair.from)),
        last_(attitudeOf(making.version, *pair.to)),
        start_(pathOnPage(making.version, *pair.from)) {
    geometry::Path end = pathOnPage(making.version, *pair.to);
    const auto [startBack, endBack] = turnsBack(making, record);
    turn(startBack, start_, first_);
    turn(endBack, end, last_);
    const bool isFree = record.startNode == 0 && record.endNode == 0;
    const auto change =
        record.half.isOfOneShape ? changeBetween(start_, end) : changeBetween(*pair.from, *pair.to);
    if (isFree && change && first_ != last_ && change->determinant() > 0) {
      // The box of a step that is turned has another middle than its shape.
      const RealPoint centre =
          record.half.start.isWithin
              ? startBack.map(pair.from->transformation.map(bounds(pathOf(*pair.from)).centre()))
              : making.version.box(*pair.from).centre();
      plane_ = planeOfTurn(making.version, pair.from->id, *change).matrix();
      motion_.emplace(*change, centre, plane_);
    } else {
      outline_.emplace(start_, end, geometry::Blend::Starts{record.startNode, record.endNode});
    }
  }

  /// Whether it is the same shape all the way, which turns.
  bool isOfOneShape() const { return motion_.has_value(); }

  /// Without a path where there is nothing between both.
  Node at(const Step& step) const {
    geometry::Path path = motion_ ? start_ : outline_->step(step.shape);
    if (path.isEmpty()) return {};
    if (motion_) path.transform(motion_->at(step.shape));
    if (!step.place.isIdentity()) path.transform(step.place);
    return partLying(std::move(path), then(attitudeAt(step.shape), withoutMove(step.place)));
  }

 private:
  static void turn(const Matrix& turn, geometry::Path& path, Matrix& attitude) {
    if (turn.isIdentity()) return;
    path.transform(turn);
    attitude = then(attitude, withoutMove(turn));
  }

  Matrix attitudeAt(double part) const {
    if (first_ == last_) return first_;
    const Matrix change = then(first_.inverted(), last_);
    if (change.determinant() < 0) return part < 0.5 ? first_ : last_;
    return then(first_, Motion(change, {}, plane_).at(part));
  }

  Matrix first_, last_;
  /// On which a shape turns that is the same all the way.
  Matrix plane_;
  geometry::Path start_;
  std::optional<Motion> motion_;
  std::optional<geometry::Blend> outline_;
};

/// The body of an end of a blend; null where one of both is flat.
const Node* bodyOfEnd(const Making& making, LinkRole role) {
  return areBodiesAtEnds(making.version, making.controls)
             ? making.version.find(
                   effectFor(making.version, *making.control(role), document::PathType::extrude))
             : nullptr;
}

/// The end, or its body where that lies further on this side.
const Node& outermostOfEnd(const Making& making, LinkRole role, bool isFront) {
  const Node& end = *making.control(role);
  const Node* const body = bodyOfEnd(making, role);
  return body && making.version.isBehind(end, *body) == isFront ? *body : end;
}

/// How deep a step is that has come so far between two bodies.
document::EffectPtr bodyBetween(const Making& making, double part) {
  return document::between(effectOf(*bodyOfEnd(making, LinkRole::start)),
                           effectOf(*bodyOfEnd(making, LinkRole::end)), part);
}

/// Steps that have their shapes and looks become as deep as lies between the bodies at both ends.
/// Each is a group.
std::vector<Node> deepened(const Making& making, std::vector<Node> shapes,
                           const std::vector<Step>& steps) {
  const auto spot = document::Spot::directlyInFrontOf(*making.control(LinkRole::start));
  const std::size_t piecesOfStep = shapes.size() / steps.size();
  Likeness likeness;
  std::vector<Node> parts;
  for (std::size_t i = 0; i < steps.size(); ++i) {
    document::Draft draft(making.version);
    std::vector<document::NodeId> pieces;
    for (std::size_t piece = 0; piece < piecesOfStep; ++piece)
      pieces.push_back(draft.add(std::move(shapes[i * piecesOfStep + piece]), spot));
    const document::NodeId shape = asOne(draft, pieces);
    const Step& step = steps[startsBehind(making) ? i : steps.size() - 1 - i];
    const document::NodeId body = addEffect(draft, bodyBetween(making, step.shape),
                                            {{LinkRole::control, shape}}, making.tolerance);
    Node group;
    group.treeNodeType = document::TreeNodeType::group;
    group.flags.isLockedByProgram = true;
    parts.push_back(std::move(group));
    const document::NodeId within = parts.size();
    for (const document::NodeId each : inStackingOrder(draft.version(), {shape, body})) {
      if (!isClearFoot(draft.version(), *draft.find(each)))
        likeness.add(draft.version(), *draft.find(each), parts, within);
    }
  }
  return parts;
}

}  // namespace

Blend Blend::mapped(const Matrix& change) const {
  Blend now = *this;
  visitFields(now, document::FieldMapper{change});
  const bool isMirrored = change.determinant() < 0;
  if (isMirrored) {
    now.angle = -angle;
    now.half.firstTurn = -half.firstTurn;
  }
  const RealPoint way =
      change.mapVector(Matrix::rotation(toDegrees(pathTurn)).mapVector(RealPoint{1, 0}));
  now.pathTurn = toAngle(std::atan2(way.y, way.x) * 180 / std::numbers::pi);
  return now;
}

Blend bounded(Blend blend) {
  blend.steps = std::clamp(blend.steps, 1, Blend::mostSteps);
  blend.spacing = std::clamp(blend.spacing, 100, 100'000'000);
  blend.spacingAcceleration = std::clamp(blend.spacingAcceleration, -100, 100);
  blend.colourAcceleration = std::clamp(blend.colourAcceleration, -100, 100);
  blend.startNode = std::max(blend.startNode, 0);
  blend.endNode = std::max(blend.endNode, 0);
  Blend::Half& half = blend.half;
  if (!(half.begun > 0 && half.begun < 1)) half.begun = 0;
  constexpr double farthest = std::numeric_limits<std::int32_t>::max();
  for (RealPoint* const way :
       {&half.start.middle, &half.start.beside, &half.end.middle, &half.end.beside}) {
    if (length(*way) > farthest) *way = {};
  }
  return blend;
}

document::Spot BlendEffect::spot(const Making& making) const {
  const bool isUpwards = startsBehind(making);
  const Node& behind = outermostOfEnd(making, isUpwards ? LinkRole::start : LinkRole::end, true);
  const Node& front = outermostOfEnd(making, isUpwards ? LinkRole::end : LinkRole::start, false);
  return document::placeOfWhole(making.version, {front.id, behind.id}) == behind.id
             ? document::Spot::directlyInFrontOf(behind)
             : document::Spot::directlyBehind(front);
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
      const Motion motion(*change, making.version.box(*from).centre(),
                          planeOfTurn(making.version, from->id, *change).matrix());
      for (std::size_t i = 0; i < steps.size(); ++i) {
        Node& part = parts[placeOf(i) * pairs.size() + pair] = like;
        part.transformation =
            then(like.transformation, then(motion.at(steps[i].shape), steps[i].place));
      }
      continue;
    }
    const Between between(making, pairs[pair], record());
    for (std::size_t i = 0; i < steps.size(); ++i) {
      Node part = between.at(steps[i]);
      if (!part.path) return {};
      parts[placeOf(i) * pairs.size() + pair] = std::move(part);
    }
  }
  if (paintsApart(making)) return parts;
  paintSteps(making, record(), pairs, parts);
  if (!frames) return parts.empty() ? parts : deepened(making, std::move(parts), steps);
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
  return !framesBetween(making, 1) && !bodyOfEnd(making, LinkRole::start);
}

std::vector<std::pair<document::NodeId, Point>> BlendEffect::led(const Making& before,
                                                                 const Making& now) const {
  const Node *const was = before.control(LinkRole::path), *const path = now.control(LinkRole::path);
  if (!was || !path || was->id != path->id ||
      (was->path == path->path && was->transformation == path->transformation))
    return {};
  const Matrix &from = was->transformation, &to = path->transformation;
  const bool isShifted = was->path == path->path && document::isTurnedAlike(from, to);
  const geometry::Ruler old = rulerAlong(before.version, *was),
                        ruler = rulerAlong(now.version, *path);
  std::vector<std::pair<document::NodeId, Point>> ways;
  for (const LinkRole role : {LinkRole::start, LinkRole::end}) {
    const Node *const first = before.control(role), *const end = now.control(role);
    // One that was moved itself lies where it is to lie.
    if (!first || first->id != end->id || before.version.box(*first) != now.version.box(*end))
      continue;
    const Point way = rounded(isShifted ? RealPoint{to.c - from.c, to.f - from.f}
                                        : wayAlong(old, ruler, now.version.box(*end).centre()));
    if (way != Point()) ways.emplace_back(end->id, way);
  }
  return ways;
}

document::EffectPtr BlendEffect::withSettingsOf(const document::Effect& other) const {
  Blend own = record();
  takeSettings(own, static_cast<const BlendEffect&>(other).record());
  return std::make_shared<const BlendEffect>(own);
}

void takeSettings(Blend& own, const Blend& other) {
  const Blend before = own;
  own = other;
  own.half = before.half;
  own.pathTurn = before.pathTurn;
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
  return node.pathType != document::PathType::bitmap &&
         document::operations::hasShape(version, node);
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

const BlendEffect* blendIn(const Work& work, NodeId group) {
  return group == document::noNode ? nullptr : document::effectAs<BlendEffect>(work.node(group));
}

bool canMove(const Work& work, const document::Links& links, LinkRole end) {
  return isFree(work.version(), work.node(links.find(end)), document::toMove);
}

/// To places in parts of the length of the path.
void slideEnds(Work& work, const document::Links& links, std::optional<double> start,
               std::optional<double> end) {
  const geometry::Ruler ruler = rulerAlong(work.version(), work.node(links.find(LinkRole::path)));
  const auto slide = [&](LinkRole role, std::optional<double> part) {
    if (!part) return;
    const NodeId control = links.find(role);
    const RealPoint centre = work.version().box(work.node(control)).centre();
    const Point way =
        rounded(ruler.at(std::clamp(*part, 0.0, 1.0) * ruler.length()).point - centre);
    work.draft.shift(control, way.x, way.y);
    // What begins or ends there does so on the path itself now.
    for (const NodeId id : effectsOn(work.version(), work.node(control))) {
      const BlendEffect* const effect = blendIn(work, id);
      const document::Links& ends = work.node(id).details->links;
      if (!effect || ends.find(LinkRole::path) != links.find(LinkRole::path)) continue;
      Blend record = effect->record();
      if (ends.find(LinkRole::start) == control) record.half.start.beside = {};
      if (ends.find(LinkRole::end) == control) record.half.end.beside = {};
      if (record != effect->record())
        changeEffect(work.draft, id, std::make_shared<const BlendEffect>(record));
    }
  };
  slide(LinkRole::start, start);
  slide(LinkRole::end, end);
}

/// Where a ring runs to the right: steps that turn with it stand upright there, as its ends do.
double levelPlace(const geometry::Path& ring, const geometry::Ruler& ruler) {
  const Rect box = bounds(ring);
  const double far = 1000.0 * double(box.width() + box.height() + 1);
  return ruler.nearestDistance(
      {box.centre().x, geometry::areaOf(ring) < 0 ? box.top + far : box.bottom - far});
}

/// Unless they lie there already: to both ends of the path, or to one place of a ring.
void bringEnds(Work& work, NodeId group) {
  const document::Links links = work.node(group).details->links;
  if (!canMove(work, links, LinkRole::start) || !canMove(work, links, LinkRole::end)) return;
  const Node &start = work.node(links.find(LinkRole::start)),
             &end = work.node(links.find(LinkRole::end));
  const Node& along = work.node(links.find(LinkRole::path));
  const geometry::Path path = pathOnPage(work.version(), along);
  const geometry::Ruler ruler = rulerAlong(work.version(), along);
  const double whole = ruler.length();
  if (whole == 0) return;
  const RealPoint from = work.version().box(start).centre(), to = work.version().box(end).centre();
  const double first = ruler.nearestDistance(from), last = ruler.nearestDistance(to);
  const auto isOnPath = [&](RealPoint middle, double nearest) {
    return length(ruler.at(nearest).point - middle) <= unitsPerMillimetre;
  };
  if (isOnPath(from, first) && isOnPath(to, last)) return;
  if (isRing(ruler)) {
    const double place = levelPlace(path, ruler) / whole;
    return slideEnds(work, links, place, place);
  }
  const bool isBackwards = last < first;
  slideEnds(work, links, isBackwards ? 1 : 0, isBackwards ? 0 : 1);
}

/// One end can't lie in the other, nor be made from the blend: each step would change it again.
bool canEnd(const document::Version& version, const Node& start, const Node& end, NodeId blend) {
  const auto isOfBlend = [&](const Node& shape) {
    return blend != document::noNode &&
           (version.isWithin(shape, blend) || isMadeFrom(version, shape.id, blend));
  };
  return canBlend(version, start) && canBlend(version, end) && !version.isWithin(start, end.id) &&
         !version.isWithin(end, start.id) && !isOfBlend(start) && !isOfBlend(end);
}

/// Gives all blends that the objects show or control their own record anew.
Result changeBlends(Work& work, IDrawBlendData& data) {
  std::vector<NodeId> groups;
  for (const NodeId id : work.nodes) {
    const NodeId group = effectFor(work.version(), work.node(id), document::PathType::blend);
    if (blendIn(work, group) && std::ranges::count(groups, group) == 0) groups.push_back(group);
  }
  if (groups.empty()) return refused(texts::operationNoEffectHere);
  for (const NodeId group : groups) {
    const Blend own = blendIn(work, group)->record();
    const Blend now = bounded(data.each.of(&own).value_or(own));
    if (now != own || data.tolerance != document::effectRecipeOf(work.node(group))->tolerance)
      changeEffect(work.draft, group, std::make_shared<const BlendEffect>(now), data.tolerance);
  }
  data.groups = work.document.handles(groups);
  return {};
}

Result setBlend(Work& work, IDrawBlendData& data) {
  const Node* start = work.find(data.start);
  const Node* end = work.find(data.end);
  const Node* path = work.find(data.path);
  const bool getsOthers = start || end || path || data.leavesPath;
  if (!getsOthers && !data.each.of(nullptr)) return changeBlends(work, data);
  NodeId group = blendMeant(work, start, end);
  const BlendEffect* const own = blendIn(work, group);
  const auto asked = data.each.of(own ? &own->record() : nullptr);
  if (!asked) return refused(texts::operationNoEffect);
  Blend record = bounded(*asked);
  // Only splitting and fusing make halves.
  record.half = {};
  std::vector<document::Link> links;
  if (group != document::noNode) {
    links = work.node(group).details->links.to;
    const auto keeps = [&](LinkRole role, const Node* other) {
      return !start || !end || work.node(group).details->links.find(role) == other->id;
    };
    if (const BlendEffect* const present = blendIn(work, group)) {
      Blend::Half& half = record.half = present->record().half;
      if (!keeps(LinkRole::start, start)) half.start = {};
      if (!keeps(LinkRole::end, end)) half.end = {};
      if (!half.start.isWithin) {
        half.firstTurn = 0;
        half.begun = 0;
      }
      if (path || data.leavesPath) {
        half.ringTurn = 0;
        half.start.beside = half.end.beside = {};
      }
    }
    if (start && end) {
      if (!canEnd(work.version(), *start, *end, group)) return refused(texts::operationTwoToBlend);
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
    if (!start || !end || !canEnd(work.version(), *start, *end, group))
      return refused(texts::operationTwoToBlend);
    links = {{LinkRole::start, start->id}, {LinkRole::end, end->id}};
  }
  const auto effect = std::make_shared<const BlendEffect>(record);
  const auto isPath = [](const document::Link& link) { return link.role == LinkRole::path; };
  if (path || data.leavesPath) std::erase_if(links, isPath);
  if (path) {
    const bool isEnd = std::ranges::count(links, path->id, &document::Link::node) > 0;
    const bool isOfBlend =
        group != document::noNode &&
        (work.version().isWithin(*path, group) || isMadeFrom(work.version(), path->id, group));
    if (isEnd || isOfBlend || !document::hasPath(*path))
      return refused(texts::operationNoBlendPath);
    links.push_back({LinkRole::path, path->id});
  }
  if (group == document::noNode) {
    group = addEffect(work.draft, effect, std::move(links), data.tolerance);
  } else {
    work.draft.link(group, std::move(links));
    changeEffect(work.draft, group, effect, data.tolerance);
  }
  if (path && data.bringsEnds) bringEnds(work, group);
  data.groups = {work.document.handle(group)};
  return {};
}

std::vector<document::Link> linksBetween(NodeId start, NodeId end, NodeId path) {
  std::vector<document::Link> links{{LinkRole::start, start}, {LinkRole::end, end}};
  if (path != document::noNode) links.push_back({LinkRole::path, path});
  return links;
}

Result splitBlend(Work& work, IDrawBlendSplitData& data) {
  const Node* step = work.find(data.step);
  const NodeId group = step ? step->parent : document::noNode;
  const BlendEffect* effect = blendIn(work, group);
  if (!effect) return refused(texts::operationNoBlendStep);
  std::vector<NodeId> steps;
  work.node(group).children.fromBack([&](NodeId id) { steps.push_back(id); });
  const auto place = std::ranges::find(steps, step->id);

  const document::Links links = work.node(group).details->links;
  const NodeId start = links.find(LinkRole::start), end = links.find(LinkRole::end);
  // The steps of groups are several objects each.
  for (const NodeId control : {start, end}) {
    if (work.node(control).treeNodeType != document::TreeNodeType::object)
      return refused(texts::operationNoBlendStep);
  }
  const bool isUpwards = work.version().isBehind(work.node(start), work.node(end));
  const int below = int(place - steps.begin()), above = int(steps.end() - place) - 1;
  const Making making{work.version(), links.to};
  Blend whole = effect->record();
  const Pair pair{&work.node(start), &work.node(end)};
  const Between shapes(making, pair, whole);
  whole.half.isOfOneShape = shapes.isOfOneShape();
  const int before = isUpwards ? below : above;
  NodeId middle = step->id;
  document::EffectPtr body;
  if (isBlendOfBodies(work.version(), work.node(group))) {
    // It is made anew: what is seen of it may not tell its shape.
    const Step now = stepsOf(making, whole).at(std::size_t(before));
    body = bodyBetween(making, now.shape);
    std::vector<Node> all(steps.size());
    Node& shape = all[std::size_t(below)] = shapes.at(now);
    paintSteps(making, whole, {pair}, all);
    middle = work.draft.add(std::move(shape), document::Spot::directlyInFrontOf(*step));
  }
  const auto [first, second] =
      halvesAt(making, whole, work.node(middle), before, isUpwards ? above : below);
  work.draft.change(middle, [](Node& node) { node.flags.isLockedByProgram = false; });
  document::takeTimesAlong(work.draft, middle, group);
  const Node& between = work.node(group);
  work.draft.move(middle, isUpwards ? document::Spot::directlyInFrontOf(between)
                                    : document::Spot::directlyBehind(between));
  if (body) {
    work.draft.remove(*place);
    addEffect(work.draft, body, {{LinkRole::control, middle}}, making.tolerance);
  }
  // Where nothing lies between them, two objects are no blend.
  const bool hasFirst = (isUpwards ? below : above) > 0,
             hasSecond = (isUpwards ? above : below) > 0;
  const NodeId path = links.find(LinkRole::path);
  if (hasFirst && hasSecond)
    addEffect(work.draft, std::make_shared<const BlendEffect>(second),
              linksBetween(middle, end, path));
  // The first half stays the blend that it was.
  if (hasFirst || hasSecond) {
    work.draft.link(group,
                    hasFirst ? linksBetween(start, middle, path) : linksBetween(middle, end, path));
    changeEffect(work.draft, group, std::make_shared<const BlendEffect>(hasFirst ? first : second));
  } else {
    work.draft.remove(group);
  }
  work.result = {middle};
  return {};
}

/// Whether one of the objects is an effect, or made from it.
bool areMadeFrom(const document::Version& version, std::vector<NodeId> objects, NodeId effect) {
  for (std::size_t i = 0; i < objects.size(); ++i) {
    if (objects[i] == effect) return true;
    for (const NodeId id : controlsOf(*version.find(objects[i])))
      if (version.find(id) && std::ranges::count(objects, id) == 0) objects.push_back(id);
  }
  return false;
}

Result fuseBlend(Work& work, IDrawBlendFuseData& data) {
  const Node* shared = work.find(data.shared);
  if (!shared) return refused(texts::operationNoBlendsToFuse);
  std::vector<NodeId> arriving, leaving, others;
  for (const NodeId id : effectsOn(work.version(), *shared)) {
    const document::Links& links = work.node(id).details->links;
    const bool arrives = links.find(LinkRole::end) == shared->id;
    const bool leaves = links.find(LinkRole::start) == shared->id;
    (arrives ? arriving : leaves ? leaving : others).push_back(id);
  }
  // Others that lead there, or along it, would lose what they are made from.
  const bool isFree =
      std::ranges::all_of(others, [&](NodeId id) { return controlsOf(work.node(id)).size() == 1; });
  if (arriving.size() != 1 || leaving.size() != 1 || !isFree)
    return refused(texts::operationNoBlendsToFuse);
  const NodeId before = arriving.front(), after = leaving.front();
  const BlendEffect *first = blendIn(work, before), *second = blendIn(work, after);
  if (!first || !second) return refused(texts::operationNoBlendsToFuse);
  const document::Links &from = work.node(before).details->links,
                        &to = work.node(after).details->links;
  const NodeId start = from.find(LinkRole::start), end = to.find(LinkRole::end);
  const NodeId path = from.find(LinkRole::path);
  // Nor can one end at itself.
  if (start == end || path != to.find(LinkRole::path) ||
      areMadeFrom(work.version(), {start, end}, before) ||
      areMadeFrom(work.version(), {start, end}, after))
    return refused(texts::operationNoBlendsToFuse);
  Blend whole = first->record();
  const Blend& rest = second->record();
  whole.steps += rest.steps + 1;
  whole.startNode = whole.endNode = 0;
  whole.angle = toUnit(double(whole.angle) + rest.angle);
  whole.half.end = rest.half.end;
  whole.half.begun *= rest.half.begun;
  if (!whole.half.start.isWithin && !whole.half.end.isWithin)
    whole.half = {.ringTurn = whole.half.ringTurn};
  const auto effect = std::make_shared<const BlendEffect>(bounded(whole));
  // The one that the others are joined to stays.
  const bool isSecondMeant = std::ranges::count(work.given, after) > 0;
  const NodeId kept = isSecondMeant ? after : before, middle = shared->id;
  work.draft.link(kept, linksBetween(start, end, path));
  // With the other blend, its shadow and all that is made from it.
  work.draft.remove(middle);
  // An end may have been made from it, or lain in it.
  if (!work.draft.find(kept)) return refused(texts::operationNoBlendsToFuse);
  changeEffect(work.draft, kept, effect);
  work.result = {kept};
  return {};
}

Result slideControls(Work& work, IDrawMoveControlData& data) {
  const NodeId group = effectMeantBy(work.version(), work.nodes, document::PathType::blend);
  const document::Links links =
      group == document::noNode ? document::Links() : work.node(group).details->links;
  if (!work.draft.find(links.find(LinkRole::path))) return refused(texts::operationNoBlendPath);
  if ((data.start && !canMove(work, links, LinkRole::start)) ||
      (data.end && !canMove(work, links, LinkRole::end)))
    return refused(texts::operationNoObject);
  slideEnds(work, links, data.start, data.end);
  return {};
}

}  // namespace
}  // namespace effects

Outcome<WNodeHandle> LogBlend(const document::Subject& objects, const IDrawBlendData& blend) {
  IDrawBlendData data = blend;
  // Ends that are named need not be selected.
  std::vector<document::NodeId> nodes = document::idsOf(objects.nodes());
  const bool areNamed =
      data.start && data.end && !effects::isBlendAlone(objects.document().version(), nodes);
  const document::Subject subject =
      areNamed ? document::Subject(objects.document(), {data.end, data.start}) : objects;
  if (Result result = document::log(subject, document::Operation::blend, data); !result)
    return result;
  return data.groups.front();
}

Result LogBlendSplit(const document::Subject& blend, WNodeHandle step) {
  IDrawBlendSplitData data{step};
  return document::log(blend, document::Operation::splitBlend, data);
}

Result LogBlendFuse(const document::Subject& blend, WNodeHandle shared) {
  IDrawBlendFuseData data{shared};
  return document::log(blend, document::Operation::fuseBlend, data);
}

Result LogMoveBOPCtl(const document::Subject& blend, std::optional<double> start,
                     std::optional<double> end) {
  IDrawMoveControlData data{start, end};
  return document::log(blend, document::Operation::moveBlendEnds, data);
}

void InitializeBlendEffect() {
  using namespace document;
  registerEffect<effects::BlendEffect>();
  provide<&effects::setBlend>(Operation::blend, onObjects, once);
  provide<&effects::splitBlend>(Operation::splitBlend, anywhere, once);
  provide<&effects::fuseBlend>(Operation::fuseBlend, anywhere, once);
  provide<&effects::slideControls>(Operation::moveBlendEnds, onObjects, once);
  effects::InitializeKeyFrames();
}
