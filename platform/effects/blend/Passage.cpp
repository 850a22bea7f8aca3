/*
 * Works out what is shown at each step between two key frames, by moving, reshaping and
 * recolouring a copy of the first one. The constructor pairs the members of both in members_, a
 * depth-first list, and decides whether each moves with all that lies in it, moves alone or
 * changes its outline; then it lays out steps_ and way_. parts() asks picture() for each step,
 * which either moves a kept likeness of the first key frame or lets apply() change a copy in a
 * draft. apply() counts on membersIn() listing that copy in the order of members_.
 */
#include "effects/blend/Passage.h"

#include <algorithm>
#include <cmath>

#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/LinkPlaces.h"
#include "document/NumberedProperties.h"
#include "document/SharedPlane.h"
#include "document/Within.h"
#include "document/operations/Properties.h"
#include "document/snapping/ObjectPoints.h"
#include "effects/base/Looks.h"
#include "effects/blend/FlyingConnectors.h"
#include "effects/blend/TiedWay.h"
#include "text/Layout.h"

namespace effects {

using document::DimensionRecipe;
using document::Draft;
using document::LinkRole;
using document::Making;
using document::Node;
using document::NodeId;
using document::TreeNodeType;
using document::Version;

namespace {

// Compares by what is left when a is undone before b: turn and size must agree to a millionth, the
// place to less than one unit, since places are rounded. A way that can't be undone equals
// nothing, not even itself.
bool isSameWay(const Matrix& a, const Matrix& b) {
  if (!a.isInvertible()) return false;
  const Matrix rest = then(a.inverted(), b);
  constexpr double tiny = 1e-6;
  return std::abs(rest.a - 1) < tiny && std::abs(rest.b) < tiny && std::abs(rest.d) < tiny &&
         std::abs(rest.e - 1) < tiny && std::abs(rest.c) < 1 && std::abs(rest.f) < 1;
}

bool isShift(const Matrix& m) {
  return isSameWay(Matrix::translation(m.c, m.f), m);
}

/// Nothing gets another size.
bool isTurn(const Matrix& m) {
  // The turn is undone first; a size, slant or mirroring that is left keeps the rest from being a
  // shift.
  return isShift(then(Matrix::rotation(-m.rotationDegrees()), m));
}

// add() and membersIn() both walk by this list, so that hidden children and effect groups are
// skipped in the same places and the numbers of members agree. A change here has to suit both.
std::vector<const Node*> membersBelow(const Version& version, const Node& node) {
  std::vector<const Node*> members;
  version.forEachChild(node, [&](const Node& child) {
    if (child.flags.isVisibleItself && !document::isEffectGroup(child)) members.push_back(&child);
  });
  return members;
}

struct Contents {
  std::size_t nodes = 0;
  bool haveEffects = false;
  /// They look the same wherever all of it lies: no perspective draws them.
  bool canShift = true;
  /// And in whatever way it is turned: no light falls on them.
  bool canTurn = true;
  /// Something in it has key frames of its own.
  bool areAnimated = false;

  // Unlike membersBelow(), this leaves out neither hidden children nor effect groups. canShift and
  // canTurn can be lost on the way but not won back, so one effect that can't follow settles it
  // for the whole.
  void add(const Version& version, const Node& node) {
    ++nodes;
    if (const auto effect = document::effectOf(node); document::isEffectGroup(node)) {
      haveEffects = true;
      const Making making{version, node.details->links.to};
      canShift =
          canShift && dynamic_cast<const document::GroupEffect&>(*effect).movesWithControls(making);
      canTurn = canTurn && (node.pathType == document::PathType::contour ||
                            node.pathType == document::PathType::artisticMedia);
    }
    areAnimated = areAnimated || isKeyFrameBlend(version, node);
    version.forEachChild(node, [&](const Node& child) { add(version, child); });
  }
};

int startOf(const Node& keyFrame) {
  return timeLineOf(keyFrame).value_or(document::TimeLine()).start;
}

/// Whether a line is tied to anything but what flies as a whole with it.
bool leadsOut(const Version& version, const Node& line, const Node& keyFrame) {
  return std::ranges::any_of(line.details->links.to, [&](const document::Link& tie) {
    return tie.node != document::noNode && keyFrameAround(version, tie.node) != &keyFrame;
  });
}

/// What leads from an object to the other; pictures are stretched where they are not the same, and
/// other words come with the later key frame.
std::optional<Matrix> wayBetween(const Version& version, const Node& from, const Node& to) {
  if (const auto change = changeBetween(from, to)) return change;
  if (isText(from) && isText(to) && from.transformation.isInvertible() &&
      from.details->layout->story()->text() != to.details->layout->story()->text())
    return then(from.transformation.inverted(), to.transformation);
  const Rect a = version.box(from), b = version.box(to);
  const auto isPicture = [](const Node& node) { return node.details && node.details->image; };
  if (!isPicture(from) || !isPicture(to) || a.width() <= 0 || a.height() <= 0) return std::nullopt;
  // The box of the first picture is laid onto that of the second: from left 10, width 100 to left
  // 50, width 200, x is 2 and the shift 50 - 10 * 2 = 30, which takes 10 to 50 and 110 to 250.
  // Boxes without width or height are turned away above, as they would divide by zero.
  const double x = double(b.width()) / a.width(), y = double(b.height()) / a.height();
  return Matrix{x, 0, b.left - a.left * x, 0, y, b.bottom - a.bottom * y};
}

/// Whether two nodes probably are states of the same thing.
bool isSameThing(const Version& version, const Node& a, const Node& b) {
  if (a.treeNodeType != b.treeNodeType) return false;
  if (a.treeNodeType == TreeNodeType::object) return changeBetween(a, b).has_value();
  // For groups, the same number of members and a like first one are enough; the others are not
  // looked at. This serves to find partners, and add() still compares what lies in them.
  const auto inA = membersBelow(version, a), inB = membersBelow(version, b);
  return inA.size() == inB.size() &&
         (inA.empty() || isSameThing(version, *inA.front(), *inB.front()));
}

/// What each of the members becomes: the one in its place or, where some have come or gone, the
/// next that is the same thing; null for those that go. Nothing where hardly any are found again.
std::optional<std::vector<const Node*>> partnersOf(const Version& version,
                                                   const std::vector<const Node*>& members,
                                                   const std::vector<const Node*>& later) {
  if (members.size() == later.size()) return later;
  std::vector<const Node*> partners;
  std::size_t found = 0;
  auto next = later.begin();
  // The search goes on behind the last one found, so partners keep their order. Where A, B, C
  // become A, C, nothing is found for B and next stays where it is, so that C is still found. With
  // 2 found, 4 is not less than the shorter length of 2, and the list is good enough.
  for (const Node* const member : members) {
    const auto same = std::find_if(next, later.end(), [&](const Node* other) {
      return isSameThing(version, *member, *other);
    });
    partners.push_back(same == later.end() ? nullptr : *same);
    if (same == later.end()) continue;
    ++found;
    next = same + 1;
  }
  if (2 * found < std::min(members.size(), later.size())) return std::nullopt;
  return partners;
}

/// Also of connectors, which keep the shape that they have.
geometry::Path outlineOnPage(const Node& object) {
  geometry::Path path = isText(object) ? document::pathOf(object)
                        : object.path  ? *object.path
                                       : geometry::Path();
  path.transform(object.transformation);
  return path;
}

/// Dimensions are drawn anew: they say in each frame what they measure there.
std::optional<DimensionRecipe> dimensionBetween(const Version& version, const Node& from,
                                                const Node& to, double frame, double part) {
  const auto recipeOf = [](const Node& node) {
    return node.details && node.details->recipe ? node.details->recipe->as<DimensionRecipe>()
                                                : nullptr;
  };
  const DimensionRecipe *const start = recipeOf(from), *const end = recipeOf(to);
  if (!start || !end || start->kind != end->kind) return std::nullopt;
  const TiedWay way(version, from, to);
  DimensionRecipe between = *start;
  const std::pair<LinkRole, Point DimensionRecipe::*> places[] = {
      {LinkRole::start, &DimensionRecipe::start},
      {LinkRole::end, &DimensionRecipe::end},
      {LinkRole::vertex, &DimensionRecipe::vertex},
      {LinkRole::control, &DimensionRecipe::text}};
  for (const auto& [role, place] : places) {
    between.*place =
        rounded(way.placeIn(frame, part, role, RealPoint(start->*place), RealPoint(end->*place)));
  }
  return between;
}

/// Connectors in a copy lead those aside that lie beneath it, and so change what flies there: its
/// steps would be made anew, each with such a copy.
class Picturing {
 public:
  Picturing() { isUnderWay() = true; }
  ~Picturing() { isUnderWay() = false; }
  // One flag for each thread, set as long as a Picturing lives; parts() answers with nothing
  // meanwhile. The destructor clears it without regard to an outer one, so two must not be nested.
  static bool& isUnderWay() {
    thread_local bool isUnderWay = false;
    return isUnderWay;
  }
};

bool isOtherLook(const Node& from, const Node& to) {
  const auto transparencyOf = [](const Node& node) {
    return node.details ? node.details->transparency : nullptr;
  };
  const auto isSame = [](const auto& a, const auto& b) { return a == b || (a && b && *a == *b); };
  return !isSame(from.fill, to.fill) || !isSame(from.outline, to.outline) ||
         !isSame(transparencyOf(from), transparencyOf(to));
}

/// Those on two key frames that aren't the same. What turns or grows takes its own along.
std::vector<std::pair<document::EffectPtr, document::EffectPtr>> changingEffects(
    const Version& version, const Node& from, const Node& to) {
  std::vector<std::pair<document::EffectPtr, document::EffectPtr>> effects;
  for (const NodeId id : effectsOnAlone(version, from)) {
    const Node& group = *version.find(id);
    const Node* const later = version.find(effectFor(version, to, group.pathType));
    if (later && !isSame(effectOf(group), effectOf(*later)))
      effects.emplace_back(effectOf(group), effectOf(*later));
  }
  return effects;
}

}  // namespace

/// Lines in a group go on leading to what lies outside, as long as that stands still.
static void keepTies(Draft& draft, NodeId group, NodeId copy) {
  const Version version = draft.version();
  document::forEachWithin(version, *version.find(group), [&](const Node& line) {
    if (line.id == group || !document::isTiedLine(line)) return;
    const NodeId there = inPlaceOf(version, line.id, group, copy);
    if (there == document::noNode) return;
    std::vector<document::Link> ties = version.find(there)->details->links.to;
    // Ties are matched by their place in the list. One is filled in where the copy has none and
    // the original leads to something that lies in no key frame.
    for (std::size_t i = 0; i < std::min(ties.size(), line.details->links.to.size()); ++i) {
      const NodeId other = line.details->links.to[i].node;
      if (ties[i].node == document::noNode && other != document::noNode &&
          !keyFrameAround(version, other))
        ties[i].node = other;
    }
    draft.link(there, std::move(ties));
  });
}

NodeId copyBeside(Draft& draft, NodeId original) {
  // The original goes first, its effects along with it in the same call, since copies.front() is
  // taken as its copy afterwards.
  std::vector<NodeId> all = effectsOnAlone(draft.version(), *draft.find(original));
  all.insert(all.begin(), original);
  const std::vector<NodeId> copies =
      draft.copy(all, [](const Node& node) { return document::Spot::directlyInFrontOf(node); });
  document::forgetBookmarks(draft, copies);
  keepTies(draft, original, copies.front());
  return copies.front();
}

/// The same outside of all groups: effects on these would be made anew for a picture of this alone.
static NodeId copyApart(Draft& draft, NodeId original) {
  const Version& version = draft.version();
  // Climbs until the parent is structural, and so out of all groups. In a symbol the copy goes
  // inside it, elsewhere beside the outermost node.
  const Node* outermost = version.find(original);
  while (!isStructural(version.parent(*outermost)->treeNodeType))
    outermost = version.parent(*outermost);
  const bool isSymbol = outermost->parent == document::symbolRoot;
  const auto spot = document::Spot::frontOf(isSymbol ? outermost->id : outermost->parent);
  std::vector<NodeId> all = effectsOnAlone(version, *version.find(original));
  all.push_back(original);
  // All copies go to one spot, so the list itself has to run from the back to the front. The
  // original may then lie anywhere among its effects, hence its place is looked up again.
  std::ranges::sort(all, [&](NodeId a, NodeId b) {
    return version.isBehind(*version.find(a), *version.find(b));
  });
  const auto place = std::ranges::find(all, original) - all.begin();
  return draft.copy(all, [&](const Node&) { return spot; }).at(std::size_t(place));
}

Passage::Passage(const Making& making, const Blend& record) : making_(making), record_(record) {
  // One object is enough to learn whether there is a way through frames at all; without one, way_
  // stays empty and exists() is false.
  if (!framesBetween(making, 1)) return;
  const Node& start = *making.control(LinkRole::start);
  add(start, *making.control(LinkRole::end));
  if (!isAlike_) return;
  Contents contents;
  contents.add(making.version, start);
  for (const NodeId id : effectsOnAlone(making.version, start))
    contents.add(making.version, *making.version.find(id));
  // Steps within steps would be made again for each of these.
  hasEffects_ = contents.haveEffects && !contents.areAnimated;
  canShift_ = contents.canShift;
  canTurn_ = contents.canShift && contents.canTurn;
  // carries() needs steps to look at, so they are made twice: first for the plain number of nodes,
  // then for the effort that came out of it. 3 members that must be made anew count as 150
  // objects, and over 1000 frames that gives 2 frames to a step, where 10 nodes would give 1.
  steps_ = stepsOf(making, record, framesBetween(making, contents.nodes)->steps());
  const bool isCarried =
      std::ranges::all_of(steps_, [this](const Step& step) { return carries(step); });
  // An effect that is made anew takes as long as many objects.
  constexpr std::size_t effort = 50;
  const std::size_t anew = hasEffects_ && !isCarried ? members_.size() * effort : 0;
  way_ = framesBetween(making, std::max(contents.nodes, anew));
  steps_ = stepsOf(making, record, way_->steps());
}

std::optional<Matrix> Passage::add(const Node& from, const Node& to) {
  // The place is kept as a number, not as a reference: the recursion appends to members_, which
  // may move its storage. What lies in this member follows directly behind it, up to end.
  const std::size_t place = members_.size();
  members_.push_back({&from, &to});
  const auto inside = membersBelow(making_.version, from);
  const auto later = partnersOf(making_.version, inside, membersBelow(making_.version, to));
  isAlike_ = isAlike_ && later && from.treeNodeType == to.treeNodeType;
  if (!isAlike_) return std::nullopt;
  const bool isObject = from.treeNodeType == TreeNodeType::object;
  std::optional<Matrix> way = isObject ? wayBetween(making_.version, from, to) : std::nullopt;
  // One end of a line may go another way than the other, or at another time.
  const Node &start = *members_[0].from, &end = *members_[0].to;
  // Such a line can't fly as a whole, unless it is merely shifted at the same times. Without a way
  // it gets an outline that is blended, and the group around it can't move as one either.
  const bool isLed =
      document::isTiedLine(from) && leadsOut(making_.version, from, start) &&
      ((way && !isShift(*way)) ||
       TiedWay(making_.version, from, to).hasOtherTimes({startOf(start), startOf(end)}));
  if (isLed) way.reset();
  const std::optional<Matrix> own = way;
  bool isOne = !isLed && (!isObject || way);
  // They go with the others as long as they are there.
  std::vector<std::size_t> leaving;
  for (std::size_t i = 0; i < inside.size(); ++i) {
    // One without a partner is paired with itself, so that members_ still has a place for it and
    // matches what membersIn() finds in a copy.
    if (!(*later)[i]) {
      leaving.push_back(members_.size());
      add(*inside[i], *inside[i]);
      continue;
    }
    const auto next = add(*inside[i], *(*later)[i]);
    if (!isAlike_) return std::nullopt;
    isOne = isOne && next && (!way || isSameWay(*way, *next));
    if (!way) way = next;
  }
  // A container may leave behind what lies in it.
  const bool leaves = from.details && !inside.empty() &&
                      from.details->properties.contains(document::contentsStayProperty);
  Member& member = members_[place];
  member.end = members_.size();
  if (!way || isShift(*way)) member.effects = changingEffects(making_.version, from, to);
  member.changesLook = isOtherLook(from, to) || !member.effects.empty();
  changesLook_ = changesLook_ || member.changesLook;
  const auto motion = [this](const Member& each, const Matrix& change) {
    return motionBetween(making_.version, *each.from, *each.to, change);
  };
  // Moving as a whole covers everything up to end, the leaving ones included. Otherwise the
  // leaving ones follow the way that was found, an object gets alone or outline, and a group
  // itself gets nothing, as its members are moved one by one.
  if (isOne && way && !leaves) {
    member.whole = motion(member, *way);
    return way;
  }
  for (const std::size_t each : leaving)
    members_[each].whole = motion(members_[each], way.value_or(Matrix()));
  if (own) {
    member.alone = motion(member, *own);
  } else if (isObject) {
    member.outline.emplace(outlineOnPage(from), outlineOnPage(to),
                           geometry::Blend::Starts{record_.startNode, record_.endNode});
  }
  return std::nullopt;
}

std::vector<NodeId> Passage::membersIn(const Version& version, NodeId object) const {
  std::vector<NodeId> ids;
  const auto look = [&](const auto& self, const Node& node) -> void {
    ids.push_back(node.id);
    for (const Node* const member : membersBelow(version, node)) self(self, *member);
  };
  look(look, *version.find(object));
  return ids;
}

const Step* Passage::stepAt(int frame) const {
  const int step = way_ ? way_->stepAt(frame) : -1;
  return step < 0 ? nullptr : &steps_[std::size_t(step)];
}

double Passage::frameOf(const Step& step) const {
  const int first = startOf(*members_[0].from), last = startOf(*members_[0].to);
  // This also runs backwards: from 20 to 10, a time of 0.3 is frame 17.
  return first + (last - first) * step.time;
}

bool Passage::measuresAnew(Draft& draft, NodeId id, const Member& member, const Step& step) const {
  const auto dimension =
      dimensionBetween(making_.version, *member.from, *member.to, frameOf(step), step.shape);
  if (!dimension) return false;
  draft.changeDetails(id, [&](document::Details& details) {
    details.recipe = std::make_shared<const document::Recipe>(*dimension);
  });
  rebuild(draft, id);
  return true;
}

void Passage::apply(Draft& draft, NodeId object, const Step& step) const {
  if (measuresAnew(draft, object, members_[0], step)) return;
  const std::vector<NodeId> ids = membersIn(draft.version(), object);
  // Members are matched by number alone, so a copy that holds more or fewer is left as it is.
  if (ids.size() != members_.size()) return;
  for (std::size_t i = 0; i < members_.size();) {
    const Member& member = members_[i];
    if (!member.whole && measuresAnew(draft, ids[i], member, step)) {
      i = member.end;
      continue;
    }
    if (member.whole) {
      // What lies in the member is moved along with it, so the loop jumps to end; going on inside
      // would move it twice.
      draft.transform(ids[i], then(member.whole->at(step.shape), step.place));
      i = member.end;
      continue;
    }
    if (member.alone) {
      // Here just the object's own transformation is changed, and what lies in it gets its turn in
      // the next rounds.
      const Matrix way = then(member.alone->at(step.shape), step.place);
      draft.change(ids[i],
                   [&](Node& node) { node.transformation = then(node.transformation, way); });
    } else if (member.outline) {
      geometry::Path path = document::isTiedLine(*member.from)
                                ? connectorBetween(making_.version, *member.from, *member.to,
                                                   *member.outline, frameOf(step), step.shape)
                                : member.outline->step(step.shape);
      path.transform(step.place);
      if (!path.isEmpty()) setPathOnPage(draft, ids[i], std::move(path));
    }
    ++i;
  }
  for (std::size_t i = 0; i < members_.size(); ++i) {
    // What a dimension drew before it measured anew may be gone.
    if (members_[i].changesLook && draft.find(ids[i])) setLook(draft, ids[i], members_[i], step);
  }
}

void Passage::setLook(Draft& draft, NodeId id, const Member& member, const Step& step) const {
  const auto lookOf = [](const Node& node) { return Looks{node.fill, node.outline}; };
  const auto transparencyOf = [](const Node& node) {
    return node.details ? node.details->transparency : nullptr;
  };
  const Looks look =
      between(lookOf(*member.from), lookOf(*member.to), step.colours, record_.colourWay);
  const auto transparency =
      transparencyBetween(transparencyOf(*member.from), transparencyOf(*member.to), step.colours);
  draft.change(id, [&](Node& node) { look.giveTo(node); });
  for (const auto& [was, will] : member.effects) {
    const auto type = dynamic_cast<const document::GroupEffect&>(*was).groupType();
    // The group is looked up by its type in the draft, since the copy has effects with ids of
    // their own; where there is none, nothing is changed.
    const NodeId group = effectFor(draft.version(), *draft.find(id), type);
    if (group != document::noNode) changeEffect(draft, group, between(was, will, step.shape));
  }
  if (transparencyOf(*draft.find(id)) == transparency) return;
  draft.changeDetails(id, [&](document::Details& details) { details.transparency = transparency; });
}

void Passage::addAll(const Version& version, NodeId object, std::vector<Node>& parts) {
  std::vector<const Node*> all{version.find(object)};
  // Effects may lie behind the object as well as in front of it, so all are sorted from the back
  // before their likeness is added.
  for (const NodeId id : effectsOnAlone(version, *all.front())) all.push_back(version.find(id));
  std::ranges::sort(all, [&](const Node* a, const Node* b) { return version.isBehind(*a, *b); });
  for (const Node* const each : all) likeness_.add(version, *each, parts);
}

bool Passage::carries(const Step& step) const {
  // A step is carried if everything moves as one and keeps its look. Without effects to make anew
  // any motion will do, also one that grows; otherwise the effects must bear the shift or turn in
  // question.
  if (!members_.front().whole || changesLook_) return false;
  const Matrix way = then(members_.front().whole->at(step.shape), step.place);
  return !hasEffects_ || (canShift_ && isShift(way)) || (canTurn_ && isTurn(way));
}

std::vector<Node> Passage::picture(const Step& step) {
  const NodeId start = making_.control(LinkRole::start)->id;
  std::vector<Node> parts;
  if (carries(step)) {
    Matrix way = then(members_.front().whole->at(step.shape), step.place);
    // By whole units, all of it stays the same thing that moves, as movies want it.
    if (isShift(way)) way = Matrix::translation(std::round(way.c), std::round(way.f));
    // The likeness is made at the first carried step and kept; each such step moves copies of it.
    if (first_.empty()) addAll(making_.version, start, first_);
    parts = first_;
    for (Node& part : parts) {
      if (part.treeNodeType == TreeNodeType::object)
        part.transformation = then(part.transformation, way);
    }
    return parts;
  }
  // The long way: a copy apart is changed, settle() brings its effects up to date, and the
  // likeness is taken from the result. picturing has to live until then, so that other passages
  // asked for their parts meanwhile answer with none.
  Draft draft(making_.version);
  const NodeId object = copyApart(draft, start);
  apply(draft, object, step);
  const Picturing picturing;
  if (hasEffects_) (void)draft.settle();
  addAll(draft.version(), object, parts);
  return parts;
}

std::vector<Node> Passage::parts() {
  if (Picturing::isUnderWay()) return {};
  const Node& start = *making_.control(LinkRole::start);
  // Steps are stacked in the order of the two key frames: if the start is not behind the end, the
  // list runs from the last step to the first, so that with 3 steps place 0 is step 2.
  const bool isUpwards = making_.version.isBehind(start, *making_.control(LinkRole::end));
  const auto sequence = timeLineOf(start);
  const int count = int(steps_.size());
  std::vector<Node> all;
  for (int place = 0; place < count; ++place) {
    const int step = isUpwards ? place : count - 1 - place;
    const auto [first, last] = way_->framesOf(step);
    const document::TimeLine seen{first, last, sequence ? sequence->loop : std::nullopt};
    const NodeId before = all.size();
    std::vector<Node> now = picture(steps_[std::size_t(step)]);
    if (place == 0) all.reserve(now.size() * std::size_t(count));
    for (Node& part : now) {
      if (part.parent != document::noNode) {
        // Parents are places in the list, counted from the start of each picture: behind 5 parts,
        // parent 1 becomes 6. Parts without a parent are the outermost ones, and these get the
        // frames in which the step is seen.
        part.parent += before;
      } else {
        // Details may be shared with first_ and so with other steps. They are copied before the
        // time line is set, or one step would change the frames of another.
        auto details = part.details ? std::make_shared<document::Details>(*part.details)
                                    : std::make_shared<document::Details>();
        setTimeLine(*details, seen);
        part.details = std::move(details);
      }
      all.push_back(std::move(part));
    }
  }
  return all;
}

}  // namespace effects
