#include "effects/blend/TiedKeyFrames.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/snapping/SnapPoint.h"
#include "effects/blend/Blend.h"
#include "effects/blend/KeyFrames.h"

namespace effects {

using document::DimensionRecipe;
using document::Draft;
using document::Link;
using document::LinkRole;
using document::Node;
using document::NodeId;
using document::noNode;
using document::TimeLine;
using document::Version;

namespace {

TimeLine timesOf(const Version& version, NodeId id) {
  return timeLineOf(*version.find(id)).value_or(TimeLine());
}

/// What stands in another key frame where `node` stands in this one; noNode when nothing does.
NodeId counterpart(const Version& version, const Node& keyFrame, NodeId node, NodeId other) {
  if (const NodeId shape = shapeOfBody(version, node); shape != node) {
    const Node* const there = version.find(counterpart(version, keyFrame, shape, other));
    const Node* const body =
        there ? version.find(effectFor(version, *there, document::PathType::extrude)) : nullptr;
    const Node& side = *version.find(node);
    const std::size_t place = version.parent(side)->children.indexOf(side.place);
    return body && place < body->children.size() ? body->children.at(place) : noNode;
  }
  return inPlaceOf(version, node, keyFrame.id, other);
}

/// A line as it has to be in one frame.
struct Wanted {
  std::vector<Link> ties;
  TimeLine seen;
};

/// None where an object that it is tied to is between two key frames, or is not seen.
std::optional<Wanted> wantedIn(const Version& version, const std::vector<Link>& ties, int frame) {
  Wanted wanted{ties, {.start = frame}};
  bool isFirst = true;
  for (Link& tie : wanted.ties) {
    const Node* const keyFrame = keyFrameAround(version, tie.node);
    if (!keyFrame) continue;
    const std::vector<NodeId> sequence = sequenceOf(version, *keyFrame);
    const auto there = std::ranges::find_if(sequence, [&](NodeId id) {
      const TimeLine times = timesOf(version, id);
      return times.start <= frame && frame <= times.end;
    });
    if (there == sequence.end()) return std::nullopt;
    tie.node = counterpart(version, *keyFrame, tie.node, *there);
    if (tie.node == noNode) return std::nullopt;
    const TimeLine times = timesOf(version, *there);
    wanted.seen.end = std::min(wanted.seen.end, times.end);
    if (std::exchange(isFirst, false)) wanted.seen.loop = times.loop;
  }
  return wanted;
}

/// By the frames in which one of its objects comes to a key frame while the others stand in theirs.
/// Nothing for a line whose objects stay as they are.
std::map<int, Wanted> wantedFor(const Version& version, const std::vector<Link>& ties) {
  std::map<int, Wanted> wanted;
  for (const Link& tie : ties) {
    const Node* const keyFrame = keyFrameAround(version, tie.node);
    if (!keyFrame) continue;
    for (const NodeId id : sequenceOf(version, *keyFrame)) {
      const int frame = timesOf(version, id).start;
      if (auto there = wantedIn(version, ties, frame)) wanted.try_emplace(frame, std::move(*there));
    }
  }
  return wanted;
}

/// A body that was changed in one frame may show other sides there than in the next.
bool isTiedLike(const Version& version, const std::vector<Link>& ties,
                const std::vector<Link>& others) {
  return std::ranges::equal(ties, others, [&](const Link& one, const Link& other) {
    const NodeId shape = shapeOfBody(version, one.node);
    return one == other || (shape != one.node && shape == shapeOfBody(version, other.node));
  });
}

/// An object at the other end may have been deleted.
std::ptrdiff_t tiesOf(const Node& line) {
  return std::ranges::count_if(line.details->links.to,
                               [](const Link& tie) { return tie.node != noNode; });
}

/// Ends that lie anywhere on an object keep their place on it.
void moveFreeEnds(Draft& draft, NodeId line, const std::vector<Link>& from,
                  const std::vector<Link>& to) {
  const Version version = draft.version();
  const Node& node = *version.find(line);
  const auto* const recipe =
      node.details->recipe ? node.details->recipe->as<DimensionRecipe>() : nullptr;
  DimensionRecipe dimension = recipe ? *recipe : DimensionRecipe();
  // Connectors are drawn anew between their ends.
  geometry::Path path = node.path ? *node.path : geometry::Path();
  if (!recipe && path.points.empty()) return;
  for (std::size_t i = 0; i < to.size(); ++i) {
    if (to[i].point != document::snapIndex::none || to[i].node == noNode) continue;
    const Point way = rounded(version.box(*version.find(to[i].node)).centre() -
                              version.box(*version.find(from[i].node)).centre());
    const bool isStart = to[i].role == LinkRole::start, isEnd = to[i].role == LinkRole::end;
    Point& end = !recipe   ? (isStart ? path.points.front() : path.points.back())
                 : isStart ? dimension.start
                 : isEnd   ? dimension.end
                           : dimension.vertex;
    end = {end.x + way.x, end.y + way.y};
  }
  if (!recipe) {
    return draft.change(line, [&](Node& changed) {
      changed.path = std::make_shared<const geometry::Path>(std::move(path));
    });
  }
  draft.changeDetails(line, [&](document::Details& details) {
    details.recipe = std::make_shared<const document::Recipe>(dimension);
  });
}

/// Ties a line to other key frames than before. Its figure goes with the ends, as when the parts
/// are moved.
void tieTo(Draft& draft, NodeId line, const std::vector<Link>& before,
           const std::vector<Link>& ties) {
  draft.doSince(draft.version(), [&] {
    moveFreeEnds(draft, line, before, ties);
    draft.link(line, ties);
    rebuild(draft, line);
  });
}

/// What is there already stays as it is where it is tied like that.
void tieAnew(Draft& draft, NodeId line, const std::vector<Link>& ties) {
  const std::vector<Link> before = draft.find(line)->details->links.to;
  if (!isTiedLike(draft.version(), before, ties)) tieTo(draft, line, before, ties);
}

/// As fast as what the line is tied to.
Blend recordLike(const Version& version, const std::vector<Link>& ties) {
  for (const Link& tie : ties) {
    const Node* const keyFrame = keyFrameAround(version, tie.node);
    if (!keyFrame) continue;
    for (const NodeId id : effectsOn(version, *keyFrame)) {
      const auto* const effect = document::effectAs<BlendEffect>(*version.find(id));
      if (effect && version.find(id)->details->links.find(LinkRole::start) == keyFrame->id) {
        return {.spacingAcceleration = effect->record().spacingAcceleration,
                .colourAcceleration = effect->record().colourAcceleration,
                .acceleratesShapes = true};
      }
    }
  }
  return {};
}

/// `begin` is the frame in which the line comes: what is drawn for a later step isn't seen before.
void follow(Draft& draft, const std::vector<NodeId>& present, int begin) {
  const auto lead =
      std::ranges::max_element(present, {}, [&](NodeId id) { return tiesOf(*draft.find(id)); });
  if (tiesOf(*draft.find(*lead)) == 0) return;
  std::map<int, Wanted> wanted = wantedFor(draft.version(), draft.find(*lead)->details->links.to);
  if (const auto next = wanted.upper_bound(begin); next != wanted.begin())
    wanted.erase(wanted.begin(), std::prev(next));
  const int end = timesOf(draft.version(), present.back()).end;
  if (present.size() > 1 && !wanted.empty() && wanted.rbegin()->second.seen.staysToEnd()) {
    // Whoever has let a callout go while its part stays doesn't want it back, whatever way that
    // takes now.
    while (wanted.size() > 2 && end < wanted.rbegin()->first) wanted.erase(std::prev(wanted.end()));
    auto& [frame, last] = *wanted.rbegin();
    last.seen.end = std::min(last.seen.end, std::max(end, frame));
  }
  if (present.size() == 1) {
    // What goes earlier than its object goes its own way.
    if (wanted.empty() || end < wanted.rbegin()->first) return;
    const auto& [first, one] = *wanted.begin();
    if (wanted.size() > 1 || first <= begin) tieAnew(draft, *lead, one.ties);
    if (wanted.size() == 1) return;
  }
  std::vector<NodeId> blends, row;
  for (const NodeId id : present) {
    for (const NodeId blend : effectsOn(draft.version(), *draft.find(id)))
      if (isKeyFrameBlend(draft.version(), *draft.find(blend)) &&
          std::ranges::count(blends, blend) == 0)
        blends.push_back(blend);
  }
  int passed = 0;
  for (const auto& [frame, one] : wanted) {
    const auto known = std::ranges::find_if(present, [&](NodeId id) {
      return isTiedLike(draft.version(), draft.find(id)->details->links.to, one.ties);
    });
    NodeId id = known == present.end() ? noNode : *known;
    if (id == noNode) {
      // One alone has nothing to fly to.
      if (wanted.size() < 2) break;
      // The key frame, too, has come from the one before, also where that goes.
      NodeId last = row.empty() ? *lead : row.back();
      for (const NodeId other : present) {
        const int start = timesOf(draft.version(), other).start;
        const bool isWhole = tiesOf(*draft.find(other)) == tiesOf(*draft.find(*lead));
        if (isWhole && passed < start && start <= frame) last = other;
      }
      const Node& like = *draft.find(last);
      const std::vector<Link> before = like.details->links.to;
      const std::map<int, Wanted> next = wantedFor(draft.version(), before);
      const auto here = next.find(frame);
      const std::vector<Link>& ties = here == next.end() ? one.ties : here->second.ties;
      id = draft.copy(like.id, document::Spot::directlyInFrontOf(like));
      tieTo(draft, id, before, ties);
    }
    row.push_back(id);
    passed = frame;
  }
  // Where one object is left to which it is tied, it comes when that does.
  const bool comesInTime = std::ranges::equal(
      row, wanted, {}, [&](NodeId id) { return timesOf(draft.version(), id).start; },
      [](const auto& each) { return each.first; });
  if (row == present && comesInTime && end <= wanted.rbegin()->second.seen.end) return;
  if (row.size() < 2) {
    row = {*lead};
    const TimeLine first = timesOf(draft.version(), present.front());
    setTimeLine(draft, *lead, TimeLine{first.start, timesOf(draft.version(), present.back()).end});
  }
  for (const NodeId blend : blends) draft.remove(blend);
  for (const NodeId id : present) {
    if (std::ranges::count(row, id) == 0) draft.remove(id);
  }
  if (row.size() < 2) return;
  std::size_t place = 0;
  for (const auto& [frame, one] : wanted) setTimeLine(draft, row[place++], one.seen);
  for (std::size_t i = 1; i < row.size(); ++i) {
    joinKeyFrames(draft, row[i - 1], row[i],
                  recordLike(draft.version(), draft.find(row[i - 1])->details->links.to));
  }
}

}  // namespace

std::vector<NodeId> linesTiedTo(const Version& version, const std::vector<NodeId>& objects) {
  std::set<NodeId> found;
  const auto look = [&](const auto& self, const Node& node) -> void {
    if (node.details) {
      for (const NodeId id : node.details->links.followers) {
        const Node& line = *version.find(id);
        // Within something that flies it goes with that.
        if (isTiedLine(line) && !keyFrameAround(version, line.parent)) found.insert(id);
      }
    }
    version.forEachChild(node, [&](const Node& child) { self(self, child); });
  };
  for (const NodeId object : objects) {
    const Node* const node = version.find(object);
    if (!node) continue;
    std::vector<NodeId> all = sequenceOf(version, *node);
    all.push_back(object);
    for (const NodeId id : withBodies(version, std::move(all))) look(look, *version.find(id));
  }
  return {found.begin(), found.end()};
}

void followKeyFrames(Draft& draft, const std::vector<NodeId>& lines) {
  std::set<NodeId> seen;
  for (const NodeId id : lines) {
    if (!draft.find(id) || seen.contains(id)) continue;
    std::vector<NodeId> all = sequenceOf(draft.version(), *draft.find(id));
    if (all.empty()) all.push_back(id);
    seen.insert(all.begin(), all.end());
    follow(draft, all, timesOf(draft.version(), all.front()).start);
  }
}

void handTiesOn(Draft& draft, NodeId keyFrame, NodeId heir) {
  for (const NodeId line : linesTiedTo(draft.version(), {keyFrame})) {
    const Version& version = draft.version();
    const std::vector<Link> before = version.find(line)->details->links.to;
    const std::vector<NodeId> frames = sequenceOf(version, *version.find(line));
    std::vector<Link> ties = before;
    for (Link& tie : ties) {
      const Node* const around = keyFrameAround(version, tie.node);
      if (!around || around->id != keyFrame) continue;
      const NodeId there = counterpart(version, *around, tie.node, heir);
      const bool isHeld = std::ranges::any_of(frames, [&](NodeId frame) {
        return std::ranges::count(version.find(frame)->details->links.to, there, &Link::node) > 0;
      });
      if (there != noNode && !isHeld) tie.node = there;
    }
    if (ties != before) tieTo(draft, line, before, ties);
  }
}

void followWhenDrawn(Draft& draft, const std::vector<NodeId>& lines) {
  const int now = draft.version().data().shownFrames.active;
  for (const NodeId id : lines) {
    // Clones and symbols are no lines, though they follow others, too.
    if (!draft.find(id) || !isTiedLine(*draft.find(id))) continue;
    const Node& line = *draft.find(id);
    if (isKeyFrame(draft.version(), line)) {
      followKeyFrames(draft, {id});
      continue;
    }
    if (keyFrameAround(draft.version(), line.parent)) continue;
    // Where one object comes while another flies, the line stays where it was drawn.
    const std::map<int, Wanted> wanted = wantedFor(draft.version(), line.details->links.to);
    if (!wanted.empty() && wanted.begin()->first <= now) follow(draft, {id}, now);
  }
}

}  // namespace effects
