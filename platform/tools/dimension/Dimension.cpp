#include "tools/dimension/Dimension.h"

#include "base/Directions.h"
#include "base/Text.h"
#include "document/Bends.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/Masters.h"
#include "document/MeasuringPlane.h"
#include "document/NumberedProperties.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/operations/Properties.h"
#include "document/preferences/WPrefsDoc.h"
#include "document/snapping/HiddenPoints.h"
#include "document/snapping/ObjectPoints.h"
#include "document/snapping/Rims.h"
#include "document/snapping/SnapPoint.h"
#include "fills/Fill.h"
#include "fills/NoteArrows.h"
#include "fills/Outline.h"
#include "fills/Relaying.h"
#include "geometry/Shapes.h"
#include "text/Layout.h"
#include "text/Sizes.h"
#include "tools/base/Ties.h"
#include "tools/dimension/DimensionLines.h"

namespace tools {

namespace {

using document::DimensionRecipe;
using document::Draft;
using document::LinkRole;
using document::Node;
using document::NodeId;
using Kind = DimensionRecipe::Kind;

constexpr std::int32_t lineWidth = 1800;
/// Capitals take about seven tenths of the type size.
constexpr double capitalHeight = 0.7;
constexpr std::int32_t textSize = text::fromPoints(14);
/// Between a text and the line that makes way for it.
constexpr double besidesText = 2 * unitsPerMillimetre;

std::shared_ptr<const text::Story> storyOf(const document::Version& version,
                                           const std::string& words, const Matrix& toPage) {
  text::CharacterFormat character =
      version.data().styles->defaultOf(styles::Kind::artisticText)->GetProperties().character;
  // On a projected plane too the bar tells the usual size.
  const std::int32_t size = sizeUnder(toPage, textSize, false);
  for (text::Type& type : character.types) type.size = size;
  text::ParagraphFormat paragraph;
  paragraph.alignment = text::Alignment::centre;
  return text::Story::of(words, character, paragraph);
}

/// Those of this program, where no other one has left some.
DimensionGaps gapsOf(const Node& dimension) {
  DimensionGaps gaps;
  const auto take = [&](document::PropertyNumber number, double& gap) {
    const auto* const own = document::findProperty<double>(dimension, number);
    if (!own) return;
    gap = *own;
    gaps.areOfOthers = true;
  };
  take(document::extensionGapProperty, gaps.extension);
  take(document::overshootProperty, gaps.overshoot);
  take(document::wordsGapProperty, gaps.words);
  take(document::outsideStartProperty, gaps.outside[0]);
  take(document::outsideEndProperty, gaps.outside[1]);
  return gaps;
}

/// From the place of the words to their middle. A style, or the user, may have their lines begin or
/// end there.
double middleOf(const text::Layout& words, const DimensionGaps& gaps) {
  const std::vector<text::Line> lines = words.lines(0);
  if (lines.empty()) return 0;
  double left = lines[0].start.x, right = lines[0].end.x;
  for (const text::Line& line : lines) {
    left = std::min(left, line.start.x);
    right = std::max(right, line.end.x);
  }
  // What only computing has added does not count.
  const double middle = std::round((left + right) / 2);
  // Other programs centre words without the room behind their last letter.
  const bool isTight = gaps.areOfOthers && lines.size() == 1;
  return isTight ? middle - (right - words.inkBox(0).right) / 2 : middle;
}

/// How far the last line of words stands below the first one, where they make way for a line
/// together. A callout without a circle leads to its first line.
double depthOf(const text::Layout& words, const DimensionRecipe& recipe,
               const DimensionGaps& gaps) {
  const bool isFree = recipe.kind == Kind::leader && !recipe.hasBalloon;
  const std::vector<text::Line> lines = words.lines(0);
  return isFree || gaps.areOfOthers || lines.empty() ? 0
                                                     : lines.front().start.y - lines.back().start.y;
}

struct Members {
  NodeId extensions = document::noNode;
  NodeId line = document::noNode;
  NodeId text = document::noNode;
};

Members membersOf(const document::Version& version, const Node& dimension) {
  Members members;
  dimension.children.fromBack([&](NodeId id) {
    const Node& member = *version.find(id);
    NodeId& place = member.details && member.details->layout ? members.text
                    : members.extensions == document::noNode ? members.extensions
                                                             : members.line;
    place = id;
  });
  return members;
}

/// `grows`: the line was scaled or turned as a part of the picture, and its pen goes along.
void setPath(Draft& draft, NodeId id, const geometry::Path& path, bool grows) {
  const Node* node = draft.find(id);
  if (!node || (node->path && *node->path == path && node->transformation.isIdentity())) return;
  draft.change(id, [&](Node& line) {
    line.path = std::make_shared<const geometry::Path>(path);
    if (grows) line.outline = fills::penOnPage(line.outline, line.transformation);
    line.transformation = {};
  });
}

/// What stays of the words keeps its look, such as a small tolerance behind the measure.
void setWords(Draft& draft, NodeId text, const std::string& words) {
  const text::Story& story = *draft.find(text)->details->story;
  const std::u32string before = toUtf32(story.text()), now = toUtf32(words);
  if (before == now) return;
  const auto begin = std::ranges::mismatch(before, now).in1 - before.begin();
  const auto last = std::min(before.size(), now.size()) - std::size_t(begin);
  std::size_t alike = 0;
  while (alike < last && before[before.size() - alike - 1] == now[now.size() - alike - 1]) ++alike;
  const text::Range changed{int(begin), int(before.size() - alike)};
  setStory(draft, text,
           story
               .replace(changed, toUtf8(now.substr(std::size_t(begin),
                                                   now.size() - alike - std::size_t(begin))))
               .story);
}

/// The user chooses the arrowhead at the end; the other one is like it.
void setArrows(Draft& draft, NodeId id, bool atStart, bool atEnd) {
  const Node* line = draft.find(id);
  if (!line || !line->outline) return;
  fills::Outline outline = *line->outline;
  if (!atEnd) outline.endArrow = nullptr;
  outline.startArrow = atStart ? outline.endArrow : nullptr;
  if (outline == *line->outline) return;
  draft.change(id, [&](Node& node) {
    node.outline = std::make_shared<const fills::Outline>(std::move(outline));
  });
}

const DimensionRecipe* recipeBefore(const Draft& draft, const Node& dimension) {
  const Node* before = draft.before().find(dimension.id);
  return before ? dimensionOf(*before) : nullptr;
}

Point& tiedPoint(DimensionRecipe& recipe, LinkRole role) {
  return role == LinkRole::start ? recipe.start
         : role == LinkRole::end ? recipe.end
                                 : recipe.vertex;
}

/// How much larger a text is drawn than its letters are; none where it was stretched to one side.
std::optional<double> scaleOf(const Node& text, const DimensionRecipe& recipe) {
  constexpr double tolerance = 1e-6;
  const bool isFlat = recipe.kind == Kind::leader;
  const Matrix way =
      isFlat ? text.transformation : then(text.transformation, recipe.plane.inverted());
  const RealPoint across = way.mapVector({1, 0}), up = way.mapVector({0, 1});
  const double size = length(across);
  const bool isAlike = std::abs(length(up) - size) <= tolerance * size &&
                       std::abs(dot(across, up)) <= tolerance * size * size;
  if (!isAlike || size < tolerance) return std::nullopt;
  // The same again when it is read from what was made of it.
  return std::round(size / tolerance) * tolerance;
}

/// The objects that an end is tied to have not gone where the dimension went.
bool isHeld(const DimensionRecipe& wanted, const DimensionRecipe& tied) {
  constexpr double reach = 0.1 * unitsPerMillimetre;
  const auto isAway = [&](Point DimensionRecipe::*end) {
    return length(RealPoint(wanted.*end) - RealPoint(tied.*end)) > reach;
  };
  return isAway(&DimensionRecipe::start) || isAway(&DimensionRecipe::end);
}

int endsOf(const DimensionRecipe& recipe) {
  return recipe.kind == Kind::angular ? 3 : 2;
}

std::vector<NodeId> partsOf(const std::vector<document::Link>& ties) {
  std::vector<NodeId> parts;
  for (const document::Link& tie : ties) parts.push_back(tie.node);
  return parts;
}

/// All that is drawn where an end lies.
std::vector<const Node*> drawnAt(const document::Version& version, const document::Link& tie,
                                 Point end) {
  const Node* const part = version.find(tie.node);
  const Node* const page = part ? version.pageOf(*part) : nullptr;
  if (!page) return {};
  return version.drawn(*page, Rect::between(end, end).grown(document::samePlace));
}

/// Where faces of a body meet, an end is tied to one of them alone: whether any lies on that plane.
bool hasFaceOn(const document::Version& version, const document::Link& tie, DimensionRecipe recipe,
               const Matrix& plane) {
  if (planeUnderAll(version, {tie.node}) == plane) return true;
  const Point end = tiedPoint(recipe, tie.role);
  return std::ranges::any_of(drawnAt(version, tie, end), [&](const Node* object) {
    return object->path && planeUnder(*object, version.data().drawingProfile) == plane &&
           runsThrough(*object, RealPoint(end));
  });
}

/// The slanting plane of faces that are there at all ends.
std::optional<Matrix> planeOfFaces(const document::Version& version,
                                   const std::vector<document::Link>& ties,
                                   const DimensionRecipe& recipe) {
  if (std::ssize(ties) != endsOf(recipe)) return std::nullopt;
  for (const EDrawingPlane each : slantingPlanes) {
    const Matrix plane = version.data().drawingProfile.matrixOf(each);
    if (std::ranges::all_of(ties, [&](const document::Link& tie) {
          return hasFaceOn(version, tie, recipe, plane);
        }))
      return plane;
  }
  return std::nullopt;
}

/// Whether a straight edge begins at this end and runs the way that is measured.
bool hasEdgeAlong(const document::Version& version, const document::Link& tie,
                  DimensionRecipe recipe) {
  const Point end = tiedPoint(recipe, tie.role);
  const RealPoint way = unitOrRight(RealPoint(recipe.end) - recipe.start);
  const auto runsAlong = [&](const Node* object) {
    if (!object->path || document::isPartOfDimension(version, *object)) return false;
    for (const geometry::SegmentPlace each : segmentsOf(*object->path)) {
      constexpr double leastAngle = 0.01;
      const geometry::Segment edge = each.segment().mapped(object->transformation);
      const RealPoint along = edge.end - edge.start;
      if (edge.isLine && std::abs(cross(along, way)) < leastAngle * length(along) &&
          (document::isSamePlace(edge.start, RealPoint(end)) ||
           document::isSamePlace(edge.end, RealPoint(end))))
        return true;
    }
    return false;
  };
  return std::ranges::any_of(drawnAt(version, tie, end), runsAlong);
}

/// Whether somebody measures between two places of a plane that lie as far apart along one of its
/// directions as along the other, and no part tells that it was drawn on another plane. Free lines
/// don't tell, unless edges run that way from both ends: so deep are boxes one behind the other.
bool measuresBetween(const document::Version& version, const std::vector<document::Link>& ties,
                     const DimensionRecipe& recipe) {
  if (recipe.kind == Kind::angular || ties.size() != 2) return false;
  const RealPoint flat =
      recipe.plane.inverted().mapVector(RealPoint(recipe.end) - RealPoint(recipe.start));
  if (std::abs(std::abs(flat.x) - std::abs(flat.y)) > 1e-3 * length(flat)) return false;
  const auto mayLieHere = [&](const document::Link& tie) {
    const auto own = planeUnderAll(version, {tie.node});
    return !own || document::isTurned(recipe.plane, *own) ||
           hasFaceOn(version, tie, recipe, recipe.plane);
  };
  const auto runsOn = [&](const document::Link& tie) { return hasEdgeAlong(version, tie, recipe); };
  return std::ranges::all_of(ties, mayLieHere) && !std::ranges::all_of(ties, runsOn);
}

/// Whether it is the face of an extruded body, or one of its sides.
bool isOfBody(const document::Version& version, const document::Link& tie) {
  const Node& shape = *version.find(document::shapeOfBody(version, tie.node));
  return effectFor(version, shape, document::PathType::extrude) != document::noNode;
}

/// As in cabinet projection, where the front is the page. Free lines don't tell.
bool lieOnFlatFront(const document::Version& version, const std::vector<document::Link>& ties) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  return document::isTurned(profile.matrixOf(EDrawingPlane::xy), {}) &&
         std::ranges::all_of(ties, [&](const document::Link& tie) {
           const Node* const part = version.find(tie.node);
           return part && document::isTurned(part->transformation, {}) &&
                  planeToldBy(*part, profile, EDrawingPlane::flat) == Matrix();
         });
}

/// Of those along whose axes it measures, the one on which its text stands more straight beside the
/// middle of its line.
std::optional<Matrix> planeBesideText(const CDrawingProfile& profile,
                                      const DimensionRecipe& recipe) {
  const RealPoint from(recipe.kind == Kind::angular ? recipe.vertex : recipe.start);
  const RealPoint way = RealPoint(recipe.end) - from;
  const RealPoint toText = RealPoint(recipe.text) - from - way * 0.5;
  double least = std::numeric_limits<double>::infinity();
  std::optional<Matrix> best;
  for (const EDrawingPlane each : slantingPlanes) {
    const Matrix plane = profile.matrixOf(each);
    if (!runsAlongAxes(recipe, plane)) continue;
    const RealPoint line = plane.inverted().mapVector(way);
    const RealPoint text = plane.inverted().mapVector(toText);
    const double astray = std::abs(std::abs(line.x) > std::abs(line.y) ? text.x : text.y);
    if (astray >= least) continue;
    least = astray;
    best = plane;
  }
  return best;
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

/// Whether all parts were turned or mirrored alike, and a corner of the boxes around them is
/// another one now.
bool hasTurnedParts(const Draft& draft, const std::vector<document::Link>& ties) {
  const auto whole = ties.size() > 1 ? moveOfObject(draft, ties.front().node) : std::nullopt;
  if (!whole) return false;
  const bool staysUpright = std::abs(whole->b) < 1e-9 && std::abs(whole->d) < 1e-9;
  if (staysUpright && whole->a > 0 && whole->e > 0) return false;
  bool isElsewhere = false;
  for (const document::Link& tie : ties) {
    const auto move = moveOfObject(draft, tie.node);
    const Node* const before = draft.before().find(tie.node);
    if (!move || !before) return false;
    const auto was = objectPoint(draft.before(), *before, tie.point);
    const auto is = objectPoint(draft.version(), *draft.find(tie.node), tie.point);
    if (!was || !is) continue;
    if (!document::isSamePlace(move->map(*was), whole->map(*was))) return false;
    isElsewhere |= !document::isSamePlace(move->map(*was), *is);
  }
  return isElsewhere;
}

/// From then on a dimension keeps its ends where they are on its parts.
void holdOnTurned(Draft& draft, NodeId id) {
  const Node& dimension = *draft.find(id);
  const Node* const before = draft.before().find(id);
  std::vector<document::Link> ties = dimension.details->links.to;
  const bool isHeld = before
                          ? isBesideItsTies(draft.before(), *before) || hasTurnedParts(draft, ties)
                          : isBesideItsTies(draft.version(), dimension);
  if (!isHeld) return;
  // All on the box: one that lies on a corner of the new one, too, leaves it with the next change.
  using namespace document::snapIndex;
  for (document::Link& tie : ties)
    if (tie.point <= centre && tie.point > firstMidpoint) tie.point = none;
  draft.link(id, std::move(ties));
}

/// Where the tied ends lie now.
void followTies(const Draft& draft, const Node& dimension, DimensionRecipe& recipe) {
  const DimensionRecipe* found = recipeBefore(draft, dimension);
  std::optional<DimensionRecipe> before = found ? std::optional(*found) : std::nullopt;
  for (const document::Link& tie : dimension.details->links.to) {
    Point& point = tiedPoint(recipe, tie.role);
    if (const auto place = placeOf(draft.version(), dimension, tie)) {
      point = rounded(*place);
    } else if (before && tie.point == document::snapIndex::none) {
      const Point last = tiedPoint(*before, tie.role);
      const bool isPulled = point != last && recipe.text == before->text;
      const auto move = isPulled ? std::nullopt : moveOf(draft, dimension, tie);
      if (move) point = rounded(move->map(RealPoint(last)));
    }
  }
  if (recipe.kind == DimensionRecipe::Kind::leader) recipe.end = recipe.start;
}

/// What has moved, turned or mirrored the parts at all ends alike, if anything has.
std::optional<Matrix> moveOfWhole(const Draft& draft, const Node& dimension,
                                  DimensionRecipe before) {
  const std::vector<document::Link>& ties = dimension.details->links.to;
  if (before.kind == Kind::leader || std::ssize(ties) != endsOf(before)) return std::nullopt;
  const auto whole = moveOfObject(draft, ties.front().node);
  const bool isAlike = whole && std::ranges::all_of(ties, [&](const document::Link& tie) {
                         const RealPoint last(tiedPoint(before, tie.role));
                         const auto move = moveOf(draft, dimension, tie);
                         return move && document::isSamePlace(move->map(last), whole->map(last));
                       });
  return isAlike ? whole : std::nullopt;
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
  const bool goBothAcross =
      std::abs(cross(along, toFlat.mapVector(ofEnd - ofStart))) <= 2 * std::sqrt(size);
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

/// A dimension that is moved without its parts goes on measuring the same: in its direction, on its
/// plane, and on its side of the legs. Only the figure of an angle, pulled alone, chooses another
/// one.
void keepMeasure(const DimensionRecipe& last, bool isTied, DimensionRecipe& recipe) {
  if (recipe.plane != last.plane) {
    recipe.plane = last.plane;
    recipe.kind = last.kind;
    if (isTied) recipe.text = last.text;
  }
  const auto isLarge = [](const DimensionRecipe& each) { return linesOf(each, 0).value > 180; };
  if (recipe.kind != Kind::angular || isLarge(recipe) == isLarge(last)) return;
  const RealPoint corner(recipe.vertex);
  recipe.text = rounded(corner + unitOrRight(textBetweenLegs(last, recipe, false) - corner) *
                                     length(RealPoint(recipe.text) - corner));
}

/// A part that is laid onto another plane takes the dimension along. What it measures is true again
/// when the others have followed.
bool followOntoPlane(const Draft& draft, const Node& dimension, const DimensionRecipe& before,
                     DimensionRecipe& recipe) {
  const CDrawingProfile& profile = draft.version().data().drawingProfile;
  return std::ranges::any_of(dimension.details->links.to, [&](const document::Link& tie) {
    const auto move = moveOfObject(draft, tie.node);
    DimensionRecipe moved = before;
    if (!move || !layAlong(moved, *move, profile) || document::isTurned(moved.plane, before.plane))
      return false;
    recipe.kind = moved.kind;
    recipe.plane = moved.plane;
    return true;
  });
}

/// What ran along an axis and has an end that moved along one, too, is measured on the plane of
/// both. So gears stay as far apart when one is pulled out of their face: it looks as if it had
/// moved there as far across as up.
bool followAlongAxes(const Draft& draft, const Node& dimension, const DimensionRecipe& before,
                     DimensionRecipe& recipe) {
  // A hole as far from one edge as from the other lies on an axis of another plane.
  if (before.kind == Kind::angular || !runsAlongAxes(before, before.plane)) return false;
  const bool isShifted =
      std::ranges::all_of(dimension.details->links.to, [&](const document::Link& tie) {
        const auto move = moveOfObject(draft, tie.node);
        return move && move->isTranslation();
      });
  if (!isShifted) return false;
  DimensionRecipe shift;
  shift.kind = Kind::slanted;
  shift.start = rounded(RealPoint(before.end) - before.start);
  shift.end = rounded(RealPoint(recipe.end) - recipe.start);
  const CDrawingProfile& profile = draft.version().data().drawingProfile;
  for (const Matrix& plane :
       {before.plane, profile.matrixOf(EDrawingPlane::xy), profile.matrixOf(EDrawingPlane::zy),
        profile.matrixOf(EDrawingPlane::xz)}) {
    if (!runsAlongAxes(before, plane) || !runsAlongAxes(shift, plane)) continue;
    DimensionRecipe moved = before;
    if (plane != before.plane) measureOn(plane, moved);
    recipe.kind = moved.kind;
    recipe.plane = moved.plane;
    return true;
  }
  return false;
}

/// Text and plane go with what is measured, unless the user changes them himself.
void followWhole(const Draft& draft, const Node& dimension, DimensionRecipe& recipe) {
  const DimensionRecipe* before = recipeBefore(draft, dimension);
  if (!before || before->text != recipe.text || before->plane != recipe.plane) return;
  if (recipe.kind == Kind::leader) return;
  const bool isPulled =
      before->start != recipe.start || before->end != recipe.end || before->vertex != recipe.vertex;
  if (!isPulled) return;
  const CDrawingProfile& profile = draft.version().data().drawingProfile;
  const auto whole = moveOfWhole(draft, dimension, *before);
  const auto isCarried = [&](Point was, Point is) {
    return document::isSamePlace(whole->map(RealPoint(was)), RealPoint(is));
  };
  if (whole && isCarried(before->start, recipe.start) && isCarried(before->end, recipe.end)) {
    DimensionRecipe moved = *before;
    const auto growth = document::layAlong(moved, *whole, profile);
    if (growth || recipe.kind == Kind::angular) {
      recipe.kind = moved.kind;
      recipe.plane = moved.plane;
      // What has grown has its text as far beside it as before.
      const RealPoint middle = (RealPoint(before->start) + before->end) * 0.5;
      const double size = recipe.kind == Kind::angular ? 1 : *growth;
      recipe.text = rounded(whole->map(middle) +
                            whole->mapVector(RealPoint(before->text) - middle) * (1 / size));
      return;
    }
  }
  // Ends that the user pulls leave the text where it is.
  DimensionRecipe carried = *before;
  for (const document::Link& tie : dimension.details->links.to) {
    Point& point = tiedPoint(carried, tie.role);
    if (const auto move = moveOf(draft, dimension, tie))
      point = rounded(move->map(RealPoint(point)));
  }
  if (carried != *before) {
    recipe.text =
        rounded(recipe.kind == Kind::angular
                    ? textBetweenLegs(*before, carried, turnsAboutCorner(draft, dimension, *before))
                    : RealPoint(recipe.text) + moveOfText(*before, carried));
  }
  if (followOntoPlane(draft, dimension, *before, recipe)) return;
  // What was measured on the page stays there, however its parts are stretched and skewed.
  if (document::isTurned(before->plane, {})) return;
  if (followAlongAxes(draft, dimension, *before, recipe)) return;
  // What led out of the plane of its parts, as from one height to another, goes on as it was
  // measured, and so does what runs across free lines: they don't tell where they lie.
  const std::vector<document::Link>& ties = dimension.details->links.to;
  const std::optional<Matrix> ofParts = planeUnderAll(draft.version(), partsOf(ties));
  if (runsAlongAxes(*before, ofParts.value_or(before->plane)))
    choosePlane(draft.version(), ties, recipe);
}

/// With the key frames of its objects it says the same in all of them, whichever the user has
/// changed.
void shareWords(Draft& draft, NodeId id) {
  const Node* const before = draft.before().find(id);
  const std::vector<NodeId> keyFrames = sequenceOf(draft.version(), *draft.find(id));
  if (!before || keyFrames.empty() || !isTiedLine(*draft.find(id))) return;
  const std::string words = wordsOf(draft.version(), *draft.find(id));
  if (words == wordsOf(draft.before(), *before)) return;
  for (const NodeId each : keyFrames) {
    const NodeId text = membersOf(draft.version(), *draft.find(each)).text;
    if (text != document::noNode) setWords(draft, text, words);
  }
}

/// Where a place on the rim of a part truly lies. The curve of a quarter strays from its circle by
/// 0.03 percent: a radius of 30 mm would read 30.01.
Point onTrueArc(const Node& part, Point place) {
  const auto rim = document::rimAt(part, RealPoint(place));
  return rim ? rounded(rim->towards(RealPoint(place) - rim->middle)) : place;
}

/// What it says when its text follows the measure.
std::string wordsToShow(const document::Version& version, const Node& dimension,
                        const DimensionRecipe& recipe) {
  const bool hasAllDecimals = dimension.details->properties.contains(document::allDecimalsProperty);
  std::string words = measuredText(version, recipe, dimension.details->links.to, hasAllDecimals);
  const auto sign = document::propertyOf<std::string>(dimension, document::decimalSignProperty);
  const std::size_t place = words.find_first_of(".,", recipe.prefix.size());
  // Units may end in a point.
  if (!sign.empty() && place < words.size() - recipe.suffix.size() &&
      std::isdigit(static_cast<unsigned char>(words[place + 1]))) {
    words.replace(place, 1, sign);
  }
  return words;
}

}  // namespace

fills::OutlinePtr lineOfNew(const document::Version& version, NoteLine kind) {
  if (const auto& chosen = version.data().styles->lineOfNew(kind)) return chosen;
  const auto usual = [](const std::shared_ptr<const fills::Arrowhead>& end) {
    fills::Outline line(lineWidth);
    line.endArrow = end;
    return std::make_shared<const fills::Outline>(std::move(line));
  };
  static const fills::OutlinePtr ofDimensions = usual(fills::dimensionArrow()),
                                 ofCallouts = usual(fills::calloutDot());
  return kind == NoteLine::callout ? ofCallouts : ofDimensions;
}

const DimensionRecipe* dimensionOf(const Node& node) {
  return node.details && node.details->recipe ? node.details->recipe->as<DimensionRecipe>()
                                              : nullptr;
}

NodeId textObjectOf(const document::Version& version, NodeId dimension) {
  return membersOf(version, *version.find(dimension)).text;
}

void choosePlane(const document::Version& version, const std::vector<document::Link>& ties,
                 DimensionRecipe& recipe) {
  if (recipe.kind == Kind::leader) return;
  const CDrawingProfile& profile = version.data().drawingProfile;
  const bool isFlat = document::isTurned(recipe.plane, {});
  const auto isBody = [&](const document::Link& tie) { return isOfBody(version, tie); };
  std::optional<Matrix> ofParts = planeUnderAll(version, partsOf(ties));
  if (isFlat) {
    if (!ofParts && !lieOnPlanes(version, partsOf(ties))) return;
    // The edges of bodies lead from one height to another, and so do steps between two.
    const bool isAlongEdges =
        (!ofParts || ties.front().node != ties.back().node) &&
        (std::ranges::all_of(
             ties, [&](const document::Link& tie) { return hasEdgeAlong(version, tie, recipe); }) ||
         (std::ranges::all_of(ties, isBody) && planeBesideText(profile, recipe)));
    if (isAlongEdges) {
      ofParts.reset();
    } else if (!ofParts) {
      ofParts = planeOfFaces(version, ties, recipe);
    }
  } else if (!ofParts && lieOnFlatFront(version, ties)) {
    ofParts.emplace();
  }
  if (ofParts && document::isTurned(recipe.plane, *ofParts)) return;

  // What runs across a part may look as if it ran along an axis of another plane. How far parts lie
  // behind one another, and how much higher bodies are than others, the user measures on a plane
  // that he has chosen for it.
  const bool isAcrossOne =
      std::ssize(ties) == endsOf(recipe) &&
      std::ranges::count(ties, ties.front().node, &document::Link::node) == endsOf(recipe);
  if (ofParts && !runsAlongAxes(recipe, *ofParts)) {
    if (isFlat || isAcrossOne ||
        (std::ranges::none_of(ties, isBody) && !runsAlongAxes(recipe, recipe.plane)))
      recipe.plane = *ofParts;
    return;
  }
  // What runs down a part may run across the plane in use.
  if (!isFlat && ofParts && runsAlongAxes(recipe, recipe.plane))
    return measureOn(recipe.plane, recipe);
  // Of a gusset drawn with free lines the angle of 45 degrees looks like a right one of a box.
  // Nobody writes that at one.
  const bool isFreeAngle = recipe.kind == Kind::angular && !ofParts;
  if (!isFlat && (isFreeAngle || runsAlongAxes(recipe, recipe.plane) ||
                  measuresBetween(version, ties, recipe)))
    return;
  // So it may where that was drawn on the chosen plane, stretched and turned there by 45 degrees:
  // it lies like one that was stretched on the page.
  const Node* const part = isAcrossOne ? version.find(ties.front().node) : nullptr;
  if (!isFlat && part && !document::isTurned(part->transformation, {}) &&
      planeToldBy(*part, profile, EDrawingPlane::flat) == Matrix())
    return;

  if (const auto plane = planeBesideText(profile, recipe)) measureOn(*plane, recipe);
}

std::string measuredText(const document::Version& version, DimensionRecipe recipe,
                         const std::vector<document::Link>& ties, bool hasAllDecimals) {
  for (const document::Link& tie : ties) {
    const Node* const part = version.find(tie.node);
    Point& end = tiedPoint(recipe, tie.role);
    if (part && tie.point == document::snapIndex::none) end = onTrueArc(*part, end);
  }
  const WPrefsDoc& rulers = version.preferences();
  return textOf(recipe, linesOf(recipe, 0).value, rulers.GetWorldScale(),
                Resolution::perKilometre(rulers.GetHPixelResolution()), hasAllDecimals);
}

std::string wordsOf(const document::Version& version, const Node& dimension) {
  const Node* text = version.find(membersOf(version, dimension).text);
  return text ? text->details->story->text() : std::string();
}

void changeDimension(Draft& draft, NodeId id, const DimensionRecipe& recipe,
                     const std::optional<std::string>& words) {
  const NodeId text = membersOf(draft.version(), *draft.find(id)).text;
  if (words && text != document::noNode) setWords(draft, text, *words);
  if (recipe != *dimensionOf(*draft.find(id))) setMeasures(draft, id, recipe);
}

void rebuildDimension(Draft& draft, NodeId id) {
  if (!dimensionOf(*draft.find(id))) return;
  holdOnTurned(draft, id);
  const Node& dimension = *draft.find(id);
  const DimensionRecipe* before = dimensionOf(dimension);
  DimensionRecipe recipe = *before;
  followTies(draft, dimension, recipe);
  const DimensionRecipe* const last = recipeBefore(draft, dimension);
  const bool staysBehind = isHeld(*before, recipe);
  const bool isMoved = last && (last->text != recipe.text || last->plane != recipe.plane);
  if (isMoved && staysBehind) {
    const bool isTied = std::ssize(dimension.details->links.to) == endsOf(recipe);
    keepMeasure(*last, isTied, recipe);
  }
  const Members members = membersOf(draft.version(), dimension);
  // It is as large as its text was made. What is stretched to one side keeps its letters.
  const Node* text = draft.find(members.text);
  const auto ownScale = text ? scaleOf(*text, *before) : std::nullopt;
  const bool grows = ownScale && !staysBehind;
  double scale = grows ? *ownScale : 1;
  if (last && !grows) {
    const Node* const lastText = draft.before().find(members.text);
    if (lastText) scale = scaleOf(*lastText, *last).value_or(1);
  }
  followWhole(draft, dimension, recipe);
  if (recipe != *before) {
    draft.changeDetails(id, [&](document::Details& details) {
      details.recipe = std::make_shared<const document::Recipe>(recipe);
    });
  }

  text = draft.find(members.text);
  if (text && recipe.isDynamic && recipe.kind != DimensionRecipe::Kind::leader) {
    setWords(draft, members.text, wordsToShow(draft.version(), *draft.find(id), recipe));
    text = draft.find(members.text);
  } else {
    shareWords(draft, id);
  }
  const double width =
      text ? double(text->details->layout->inkBox(text->details->frame).width()) + besidesText : 0;
  const double height =
      text ? text->details->story->typingFormat(0)->types[0].size * capitalHeight : usualTextHeight;
  const Node* const line = draft.find(members.line);
  const bool hasGrowingPen = line && line->outline && line->outline->scalesWithObject;
  const DimensionGaps gaps = gapsOf(*draft.find(id));
  const double depth = text ? depthOf(*text->details->layout, recipe, gaps) : 0;
  DimensionLines lines = linesOf(recipe, width * scale, (height + depth) * scale, gaps,
                                 {.text = scale, .arrows = hasGrowingPen ? scale : 1});
  lines.text = then(Matrix::translation(0, depth), lines.text);
  if (text)
    lines.text = then(Matrix::translation(-middleOf(*text->details->layout, gaps), 0), lines.text);
  setPath(draft, members.extensions, lines.extensions, grows);
  setPath(draft, members.line, lines.line, grows);
  setArrows(draft, members.extensions, false, false);
  setArrows(draft, members.line, lines.hasStartArrow, true);
  text = draft.find(members.text);
  if (text && text->transformation != lines.text) {
    draft.change(members.text, [&](Node& node) { node.transformation = lines.text; });
  }
}

NodeId addDimension(Draft& draft, const DimensionRecipe& recipe, const std::string& words,
                    std::vector<document::Link> ties, const document::Spot& spot) {
  Node group;
  group.treeNodeType = document::TreeNodeType::linkGroup;
  group.pathType = document::PathType::dimension;
  auto details = std::make_shared<document::Details>();
  details->recipe = std::make_shared<const document::Recipe>(recipe);
  group.details = std::move(details);
  const NodeId id = draft.add(std::move(group), spot);

  const DimensionLines lines = linesOf(recipe, 0);
  for (const geometry::Path* path : {&lines.extensions, &lines.line}) {
    Node line;
    line.pathType = document::PathType::curve;
    line.path = std::make_shared<const geometry::Path>(*path);
    line.outline = lineOfNew(draft.version(),
                             recipe.kind == Kind::leader ? NoteLine::callout : NoteLine::dimension);
    draft.add(std::move(line), document::Spot::frontOf(id));
  }
  const NodeId text = addText(draft, storyOf(draft.version(), words, lines.text), {}, lines.text,
                              document::Spot::frontOf(id));
  draft.change(text, [](Node& node) {
    node.fill = std::make_shared<const fills::Fill>(colour::Colour::black());
  });
  if (!ties.empty()) draft.link(id, std::move(ties));
  rebuildDimension(draft, id);
  return id;
}

}  // namespace tools
