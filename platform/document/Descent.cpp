/*
 * Finds out how high a part lies and what carries it, by letting it down over what was drawn
 * behind it. The constructor does all the work, and end() and alsoOn() only hand out the result.
 * It shows each candidate to endsOnSheet() or endsOnBody(), which either settle the matter or
 * raise `end_` and `highest_` and collect tops, sides, posts and supports on the way. Only when
 * nothing has settled it are these collections weighed, since they have to be complete by then.
 * How the other parts stand is asked of Standing throughout.
 */
#include "document/Descent.h"

#include <algorithm>
#include <utility>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/Stacking.h"
#include "document/TubeFrames.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Subpaths.h"

namespace document {

// `end_` starts at level 0 with the part as its own base, which means that no base is known yet;
// isHeldBy() and endsOnSheet() test for just that.
Descent::Descent(Standing& standing, const Version& version, const Node& part,
                 const std::vector<const Node*>& whole)
    : standing_(standing),
      version_(version),
      part_(part),
      own_(standing.built(part)),
      isFloor_(standing.ground().isFloor),
      isOutline_(own_.blocks().empty() && part.path && !isFilled(part)),
      isTube_(isTube(part, version, standing.ground().plane)),
      end_{.base = &part} {
  // Few draw walls: without one only what was pulled out of it is known to lie there.
  if (!own_.wasDrawnByFoot() && !isFloor_) end_.hanging = &part;
  // Without a direction out of the plane there is nothing to be let down along: the starting
  // values stay, and alsoOn() is empty.
  if (standing.ground().out == RealPoint()) return;
  // Covers the foot and the same box moved up by the height of the part, so that what lies behind
  // its raised end is found too.
  Rect around = own_.foot().pointBox();
  const RealPoint up = standing.way(own_.height());
  around.include(Matrix::translation(up.x, up.y).mapBox(around));
  if (isTube_) around.include(version.box(part));
  const auto endsOn = [&](const Node* each) {
    if (std::ranges::find(whole, each) != whole.end()) return false;
    if (bodyOf(version, *each)) return endsOnBody(*each);
    // What the top of a body shows is no sheet of its own.
    return modelOf(version, each->id) == each->id && endsOnSheet(*each);
  };
  // Stops at the first candidate that settles the matter; the others aren't looked at any more.
  const bool isSettled = std::ranges::any_of(partsBehind(version, part, around), endsOn);
  // Has to come before the tests below, as it may still raise `end_` and add to the collections
  // they read.
  if (!isSettled) lieOnWhatIsInTheWay();
  // Posts are tried first, then tops, then sides, each only if the one before held nothing.
  // Without any, or when the matter was settled earlier, nothing but the carrier itself is sure,
  // and alsoOn() is left empty.
  if (isSettled ||
      (!liesBetweenPosts() && !isHeldBy(highestTops_, false) && !isHeldBy(highestSides_, true)))
    highestTops_.shapes.clear();
}

bool Descent::isGround(const Node& sheet) const {
  const StandingGround& ground = standing_.ground();
  // What was pulled out of it surely lies there.
  const bool wasPulledOut = !own_.blocks().empty() && own_.wasDrawnByFoot();
  return (ground.hasSheets || wasPulledOut) &&
         surelyLiesOn(ground.plane, sheet, version_.data().drawingProfile);
}

bool Descent::endsOnSheet(const Node& sheet) {
  const bool hangs = end_.hanging;
  // Once a body has raised the part, no sheet matters. While it hangs, only a filled sheet that is
  // known to be the ground counts.
  if (end_.level > 0 || (hangs && !(isFilled(sheet) && isGround(sheet)))) return false;
  if (endsOnSlope(sheet)) return true;
  if (!isOn(sheet)) return false;
  const Height same = standing_.below(sheet);
  const bool isRaised = same.level > 0;
  // The part now hangs or stands as the sheet does, still at level 0.
  if (hangs) end_ = {.hanging = same.hanging, .base = same.base};
  // All that stands on one floor, or on zones of it, is known to do so.
  if (end_.base == &part_ && isGround(sheet) && !isTopOfBox()) {
    // Only the base is taken over here. The sheet also becomes the first of the tops, at level 0,
    // and any body that is clearly higher replaces it there.
    end_.base = same.base;
    highestTops_ = {.level = 0, .shapes = {&sheet}};
  }
  // What lies on a body is as high as that, also where the sheet juts out.
  if (isRaised) end_ = {same.level, same.hanging, same.carrier, end_.base};
  // A sheet at level 0 doesn't end the search, since a body may still be found that reaches
  // higher.
  return isRaised;
}

bool Descent::endsOnSlope(const Node& sheet) {
  if (!isFloor_ || !sheet.path || !geometry::hasClosedSubpath(*sheet.path) ||
      !version_.box(sheet).touches(own_.foot().pointBox()))
    return false;
  const auto& under = standing_.slopeUnder(sheet);
  // Counted from the foot of the slope, so the level of that foot is added: a foot at 10 and 4 up
  // the slope make 14. Without a level the sheet is treated as any other.
  const auto level = under ? under->slope.levelOfFoot(own_.foot()) : std::nullopt;
  if (level) end_ = under->at(under->foot.level + *level);
  return level.has_value();
}

bool Descent::endsOnBody(const Node& shape) {
  // Nothing stands on the edge of a sheet that was made from a line.
  if (&shape == &part_ || (shape.path && !geometry::hasClosedSubpath(*shape.path))) return false;
  // The order counts: a hole or bore that takes the part ends the search. A hub, a shaft or a
  // meshing body only keeps the shape from being met as an ordinary support, and the search goes
  // on.
  if (endsIn(shape)) return true;
  if (!endsOnHub(shape) && !liesAbout(shape) && !own_.meshesWith(standing_.built(shape)))
    meet(shape);
  return false;
}

bool Descent::endsIn(const Node& shape) {
  const BuiltBody& other = standing_.built(shape);
  // A hole is asked first and wins over higher carriers too, as `highest_` is only compared for a
  // bore.
  const auto inHole = other.levelOfHole(own_);
  const auto level = inHole ? inHole : other.levelInBore(own_);
  if (!level) return false;
  const Height there = standing_.on(shape, *level);
  // What carries the part before the bore closes that, as a cover does on which a screw is seen.
  if (!inHole && there.level < highest_ - touching) return false;
  end_ = there;
  return true;
}

bool Descent::liesAbout(const Node& shape) {
  const BuiltBody& other = standing_.built(shape);
  const auto inside = own_.levelInBore(other), along = other.levelOnShaft(own_);
  if (!inside && !along) return false;
  // `inside` is measured from the foot of the part, so its sign turns to measure from the shape:
  // where the shape begins 3 above the foot of the part, that foot lies 3 below the shape's.
  const Height there = standing_.on(shape, inside ? -*inside : *along);
  if (there.level > highest_ - touching) {
    end_ = there;
    highest_ = there.level;
  }
  // True even if something else reaches higher, since the shape is never to be met as a support.
  return true;
}

bool Descent::endsOnHub(const Node& shape) {
  const BuiltBody& hub = standing_.built(shape);
  if (!isTube_ || !hasEndOn(hub.end(), part_, version_)) return false;
  const Height ground = standing_.below(shape);
  const double level = ground.level + hub.height();
  // Raises `highest_` in the same step. The base stays the part itself, so it counts as not known
  // yet.
  if (level > highest_) end_ = {highest_ = level, ground.hanging, &shape, &part_};
  return true;
}

void Descent::meet(const Node& shape) {
  // Spares comparing all blocks with a shape that couldn't change the result.
  if (standing_.isKnownToEndBelow(shape, highest_ - touching)) return;
  // A part without blocks is met as a single flat one, made of its foot.
  const std::vector<BuiltBody::Block> flat{{own_.foot()}};
  for (const BuiltBody::Block& own : own_.blocks().empty() ? flat : own_.blocks())
    for (const BuiltBody::Block& under : standing_.built(shape).blocks()) meet(under, own, shape);
}

void Descent::meet(const BuiltBody::Block& under, const BuiltBody::Block& own, const Node& shape) {
  const auto touch = standing_.built(shape).touchOf(own_, own, under);
  if (!touch || !mayCarry(shape, under)) return;
  const Height ground = standing_.below(shape);
  const double level = ground.level + touch->above;
  // Posts are noted before the level is compared, since liesBetweenPosts() looks for places lower
  // than what the part has reached so far.
  if (isFloor_ && !touch->isOnTop)
    for (const auto& [above, side] : standing_.built(shape).asPostOf(own, under)) {
      Tops& posts = topsAt(posts_, ground.level + above);
      posts.sides |= side;
      if (std::ranges::find(posts.shapes, &shape) == posts.shapes.end())
        posts.shapes.push_back(&shape);
    }
  // What ends within the tolerance goes on, as it may carry the part together with the others.
  if (level <= highest_ - touching) return;
  const geometry::Box top = standing_.ground().boxAround(under.foot, touch->above);
  // What the part only stands behind is passed over for now; standsBehind() keeps it in
  // `supports_` if it may count later.
  if (touch->isOnTop && standsBehind(shape, top, *touch)) return;
  if (touch->isOnTop || isFloor_) {
    Tops& all = touch->isOnTop ? highestTops_ : highestSides_;
    // A clearly higher level starts the collection anew, while the same one adds to it, so all
    // shapes in it end equally high.
    if (level > all.level + touching) all = {.level = level};
    all.around.include(top);
    if (std::ranges::find(all.shapes, &shape) == all.shapes.end()) all.shapes.push_back(&shape);
  }
  const bool isBeside = touch->above < under.high - touching;
  // As a handle before its plate, also where it juts out beside that.
  const bool isWithinHeight = isBeside && touch->above > under.low - touching &&
                              touch->above + own_.height() < under.high + touching;
  // A handle 10 high that touches a plate from 0 to 50 at 20 is sure, since it ends at 30.
  // Otherwise the area touched has to be enough to carry the part.
  const bool isSure = isWithinHeight || own_.isCarriedBy(top, isBeside);
  settle(shape, level, touch->isOnTop, isSure);
}

bool Descent::mayCarry(const Node& shape, const BuiltBody::Block& block) {
  const BuiltBody& other = standing_.built(shape);
  if (isOutline_ && !other.hasFront() && !other.holdsOnTop(block, areaOf(part_))) return false;
  const Node* const carrier = standing_.below(shape).carrier;
  // Needs a filled carrier below: an unfilled shape without one is an ordinary body and may carry
  // the part.
  const bool isHole = !isFilled(shape) && other.endsWithShape() && carrier && isFilled(*carrier);
  return !isHole;
}

void Descent::settle(const Node& shape, double level, bool isOnTop, bool isSure) {
  // The next one in its row a cupboard only touches.
  const double reached = isOnTop ? level : level - 2 * touching;
  if (reached <= highest_) return;
  highest_ = reached;
  const Height ground = standing_.below(shape);
  // What surely touches the side of another body hangs there above the floor, as a shelf between
  // its posts. Others may only be seen before that since what carried them has gone, or as they
  // stand beside it; and boards with gaps only seem to lie before each other on a wall.
  const bool isKnown = isFloor_ ? isOnTop || isSure : isOnTop && isSure;
  // What isn't known names the part itself. isHeldBy() may fill that in later, once all that ends
  // as high is taken together.
  end_ = {level, isKnown ? ground.hanging : &part_, &shape, isSure ? ground.base : &part_};
}

bool Descent::isHeldBy(const Tops& all, bool isBeside) {
  // Also keeps empty collections out: their level is minus infinity, so front() below finds a
  // shape.
  if (!all.areAt(end_.level)) return false;
  if (end_.base == &part_) {
    // Each shape alone may have been too little, as one foot of a machine is. Here the box around
    // all of them has to carry the part.
    if (!own_.isCarriedBy(all.around, isBeside)) return false;
    const Node* const first = all.shapes.front();
    const Height ground = standing_.below(*first);
    end_ = {end_.level, ground.hanging, first, ground.base};
  }
  // Sides may take the place of tops here, as alsoOn() reads only this collection.
  highestTops_ = all;
  return true;
}

bool Descent::liesBetweenPosts() {
  using enum BuiltBody::Post::Side;
  const Tops* highest = nullptr;
  // Posts that end lower than the highest top, or below the ground, are left out, as the part
  // would run into that top.
  double least = std::max(highestTops_.level, 0.0) - touching;
  for (const Tops& each : posts_) {
    const bool isLeft = each.sides & left, isRight = each.sides & right,
               isFront = each.sides & front, isRear = each.sides & rear;
    const auto isCarried = [&] {
      return commonLevel(*each.shapes.front(), each.level - touching).has_value();
    };
    // A rail of a sash may fit between the posts of its frame where others would run into that.
    const auto clashes = [&](const Node* post) {
      // The level is turned into one above the foot of the post, as its blocks are measured from
      // there.
      return standing_.built(*post).clashesWith(own_, each.level - standing_.below(*post).level);
    };
    if (each.level >= least &&
        ((isLeft && isRight) || (isFront && isRear) ||
         ((isLeft || isRight) && (isFront || isRear) && isCarried())) &&
        std::ranges::none_of(each.shapes, clashes)) {
      highest = &each;
      // Raises the bar, so the highest fitting place remains at the end.
      least = each.level;
    }
  }
  // Only a clearly lower place is of use: a part that seemed to lie before its posts at 30 sinks
  // to 10 between them.
  if (!highest || highest->level > end_.level - touching) return false;
  highestTops_ = *highest;
  const Node* const post = highestTops_.shapes.front();
  const Height ground = standing_.below(*post);
  end_ = {highestTops_.level, ground.hanging, post, ground.base};
  return true;
}

// The reference holds only until the next entry is added to the same vector, which may move the
// others.
Descent::Tops& Descent::topsAt(std::vector<Tops>& all, double level) {
  const auto known = std::ranges::find_if(all, [&](const Tops& each) { return each.areAt(level); });
  return known == all.end() ? all.emplace_back(level) : *known;
}

std::optional<double> Descent::commonLevel(const Node& shape, double least) {
  const Node* carrier = &shape;
  // Goes down from carrier to carrier until one has a block with room for the foot of the part.
  // For a bolt on a washer on a plate whose top is at 12 that is 12, if the washer is too small.
  while (const Node* const next = standing_.below(*carrier).carrier) {
    carrier = next;
    const BuiltBody& body = standing_.built(*carrier);
    const double foot = standing_.below(*carrier).level;
    if (foot + body.height() < least) return std::nullopt;
    for (const BuiltBody::Block& block : body.blocks())
      if (body.holdsOnTop(block, own_.foot())) return foot + block.high;
  }
  // Here the chain has reached the ground, which counts as level 0.
  return least <= 0 ? std::optional(0.0) : std::nullopt;
}

bool Descent::isLidBelow(const Node& shape) {
  constexpr double leastShare = 0.5;
  const StandingGround& ground = standing_.ground();
  const geometry::Box own = ground.boxAround(own_.foot()), around = own.grown(touching);
  const auto sizeOf = [](const geometry::Box& box) {
    return (box.right - box.left) * (box.top - box.bottom);
  };
  const auto isLidOn = [&](const BuiltBody::Block& block) {
    const geometry::Box top = ground.boxAround(block.foot, block.high);
    // A top of 60 by 40 that lies within a part of 70 by 50 passes, as 2400 is more than half of
    // 3500. Much smaller ones don't, so a large board isn't taken for the lid of a bolt.
    return around.contains({top.left, top.bottom}) && around.contains({top.right, top.top}) &&
           sizeOf(top) >= leastShare * sizeOf(own);
  };
  const Node* carrier = standing_.below(shape).carrier;
  // Looks at the carriers of the shape, never at the shape itself, and ends with null if none of
  // them has such a top.
  while (carrier && std::ranges::none_of(standing_.built(*carrier).blocks(), isLidOn))
    carrier = standing_.below(*carrier).carrier;
  return carrier;
}

bool Descent::standsBehind(const Node& shape, const geometry::Box& top,
                           const BuiltBody::Touch& touch) {
  const double foot = standing_.below(shape).level, level = foot + touch.above;
  const geometry::Box own = standing_.ground().boxAround(own_.foot());
  const RealPoint middle = middleOf(own);
  if (top.contains(middle)) return false;
  // A lid stays on its box, also when that was turned or has grown over the handle on its front.
  if (isLidBelow(shape)) return true;
  Tops& support = topsAt(supports_, level);
  support.around.include(top);
  // Behind the front feet of a sideboard it hides the rear ones.
  const auto& [left, bottom, right, rear] = support.around;
  // The supports are hidden if the part covers all of them and its middle lies between them in at
  // least one direction.
  const bool isAmid =
                 (middle.x > left && middle.x < right) || (middle.y > bottom && middle.y < rear),
             hidesOthers = isAmid && own.grown(touching).contains({left, bottom}) &&
                           own.grown(touching).contains({right, rear});
  if (hidesOthers || support.around.contains(middle)) {
    // The list is emptied first. Each meet() comes back here for the same level, and would go on
    // without end if it found the same shapes again.
    for (const Node* const each : std::exchange(support.shapes, {})) meet(*each);
    return false;
  }
  // Much lower, the other one would hide too much of it.
  const auto common = commonLevel(shape, level - own_.height() / 2);
  // With a height of 10 and a top at 20 the common carrier has to reach 15 at least. The shape
  // also mustn't begin below that carrier's top, or it would be in the way there.
  if (!common || foot + touch.least < *common - touching) return false;
  support.least = std::min(support.least, foot + touch.least);
  support.shapes.push_back(&shape);
  return true;
}

void Descent::lieOnWhatIsInTheWay() {
  // Goes by index, and `support` isn't used after the first meet(), because that may add to
  // `supports_` and move its entries.
  for (std::size_t i = 0; i < supports_.size(); ++i) {
    Tops& support = supports_[i];
    // Only those count into which the part would reach: with `least` 10 and `level` 20 an end at
    // 15 lies in them, one at 20 on them.
    if (end_.level < support.least + touching || end_.level > support.level - touching) continue;
    // With the middle of the part inside this box, standsBehind() no longer passes these shapes
    // over when they are met again.
    support.around.include(middleOf(standing_.ground().boxAround(own_.foot())));
    for (const Node* const each : std::exchange(support.shapes, {})) meet(*each);
  }
}

bool Descent::isOn(const Node& sheet) const {
  // The boxes are compared first, with some tolerance; only then does covers() look at the
  // outlines themselves.
  return sheet.path && geometry::hasClosedSubpath(*sheet.path) &&
         version_.box(sheet).grown(touching).contains(own_.foot().pointBox()) &&
         mayLieOn(standing_.ground().plane, sheet, version_.data().drawingProfile) &&
         covers(areaOf(sheet), own_.foot());
}

bool Descent::isTopOfBox() const {
  const StandingGround& ground = standing_.ground();
  const auto leadsDown = [&](const Node* side) {
    if (!side->path || bodyOf(version_, *side) ||
        mayLieOn(ground.plane, *side, version_.data().drawingProfile))
      return false;
    const RealPoint middle = version_.box(*side).centre();
    return std::ranges::any_of(sidesOf(*side), [&](const geometry::Segment& edge) {
      const RealPoint along = edge.end - edge.start;
      // The quotient is the way from the edge to the middle of the side, measured along
      // `ground.out`. Dividing makes it independent of the direction in which the edge was drawn;
      // a negative one means that the side leads down.
      return cross(along, middle - edge.start) / cross(along, ground.out) < -touching &&
             runsThrough(part_, edge.start) && runsThrough(part_, edge.end);
    });
  };
  return !bodyOf(version_, part_) &&
         std::ranges::any_of(version_.drawn(*version_.pageShowing(part_), version_.box(part_)),
                             leadsDown);
}

}  // namespace document
