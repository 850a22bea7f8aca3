// A machine is written on: callouts, wires, words on its faces, and arrows that show ways. Whatever
// becomes of its parts, all of that stays where it was on them.
#include "document/KeyFrames.h"
#include "document/Stacking.h"
#include "document/TUSR.h"
#include "document/operations/Arranging.h"
#include "document/operations/Objects.h"
#include "document/operations/Projection.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Ties.h"
#include "module/technical/PlaneTransforms.h"
#include "src/technical/BuildingHand.h"
#include "tools/base/Pointing.h"

namespace {

using document::LinkRole;
using document::Node;
using document::NodeId;
using Places = std::vector<RealPoint>;
using Numbers = std::vector<std::size_t>;

// The largest number there is, so it never matches the number of a part in standingOn.
constexpr std::size_t nothing = std::size_t(-1);

class LetteredWalk : public BuildingHand {
 protected:
  struct Part {
    NodeId shape;
    /// The middle of its foot.
    Place foot;
    // As built, except for the height, which raise changes. Turning doesn't swap width and depth
    // here: after build only the height and, for discs, the width are still read.
    Place size;
    bool isRound = false;
    /// On which it was drawn.
    std::size_t below = nothing;
    /// It doesn't stand on that any more.
    bool isApart = false;

    double top() const { return foot[2] + size[2]; }
  };
  struct Spot {
    // The number in parts_. It stays valid because within a round parts are only added, never
    // taken out or reordered.
    std::size_t part;
    Place place;
  };
  struct Note {
    enum Kind { callout, wire, words, arrow } kind;
    NodeId id;
    std::vector<Spot> spots;

    // Callouts and wires are expected to go along with their parts on their own. Words and arrows
    // aren't, so select always adds them when their part is selected.
    bool follows() const { return kind == callout || kind == wire; }
  };

  // foot is the middle of the underside, while addBlock wants opposite corners: a foot of (75, 45,
  // 0) under 150 by 90 begins at (0, 0, 0). A part has to be added after the one below it, since
  // standingOn looks only at later numbers.
  std::size_t addPart(Place foot, Place size, bool isRound, std::size_t below) {
    const Place low{foot[0] - size[0] / 2, foot[1] - size[1] / 2, foot[2]};
    const Place high{low[0] + size[0], low[1] + size[1], low[2] + size[2]};
    parts_.push_back({addBlock(low, high, isRound), foot, size, isRound, below});
    return parts_.size() - 1;
  }
  /// On a base stand blocks and discs, some of them with a bolt, a hole or a lid. Something else
  /// stands beside it.
  void build() {
    parts_.clear();
    notes_.clear();
    done_.clear();
    hand.chooseProjection(3);
    const double thick = hand.between(4, 12);
    const std::size_t base = addPart({75, 45, 0}, {150, 90, thick}, false, nothing);
    // The back row comes first, so that the blocks in front are drawn over it. The base always
    // gets number 0, on which changeAsPicture relies; the block added last stands on nothing and
    // isn't part of the machine.
    for (const double back : {66., 24.})
      for (const double left : {27., 75., 123.}) {
        if (hand.number(5) == 0) continue;
        const bool isRound = hand.number(3) == 0;
        const double width = hand.between(20, 34), depth = isRound ? width : hand.between(16, 28);
        Place foot{left + hand.number(5), back + hand.number(4), thick};
        const Place size{width, depth, double(hand.between(8, 30))};
        const std::size_t block = addPart(foot, size, isRound, base);
        foot[2] += size[2];
        const double bore = hand.between(6, 12);
        const int kind = hand.number(4);
        if (kind == 0) addPart(foot, {bore, bore, double(hand.between(3, 8))}, true, block);
        if (kind == 1) addPart(foot, {bore, bore, 0}, true, block);
        if (kind == 2 && !isRound) addPart(foot, {width, depth, 3}, false, block);
      }
    addPart({190, 35, 0}, {30, 30, double(hand.between(10, 40))}, false, nothing);
    for (int i = 0; i < 12; ++i) callOut();
    for (int i = 0; i < 8; ++i) connect();
    for (int i = 0; i < 4; ++i) write();
    if (hand.number(2)) pointAlong();
  }

  /// On the top of a part, on a corner or on its front, if that is seen.
  std::optional<Place> anyPlace() {
    const Part& part = hand.oneOf(parts_);
    // 0 is the top, 1 a front corner of the top, 2 the front between 0.2 and 0.8 of the height. A
    // hole has only a top, and a disc has no corners. At across 0.3 a top of 30 by 20 gives a
    // place 9 to the right of its middle and 5.4 behind it.
    const int kind = part.size[2] == 0 ? 0 : hand.number(3);
    const double across = part.isRound ? 0 : hand.between(-3, 3) * 0.1, deep = across * 0.9;
    const double side = hand.number(2) - 0.5, up = hand.between(2, 8) * 0.1;
    if (kind == 1 && part.isRound) return std::nullopt;
    const Place place{part.foot[0] + part.size[0] * (kind == 1 ? side : across),
                      part.foot[1] + part.size[1] * (kind == 0 ? deep : -0.5),
                      part.foot[2] + part.size[2] * (kind == 2 ? up : 1)};
    return isHidden(part.shape, place) ? std::nullopt : std::optional(place);
  }
  /// Whether nothing that is seen runs so near to a place that somebody could mean that. Nobody
  /// ends a line where another one does.
  bool isClear(RealPoint place) const override {
    // What can cover a line comes after it in pieces_. A line within 16 pixels rules the place
    // out, unless it bounds a filled shape and the hand can tell the two apart, or a later filled
    // shape covers its nearest point. callOut and connect fill pieces_ anew before they look for
    // places.
    for (auto piece = pieces_.begin(); piece != pieces_.end(); ++piece) {
      if (!(*piece)->path) continue;
      const Matrix& lies = (*piece)->transformation;
      const bool isCircle = (*piece)->pathType == document::PathType::ellipse;
      for (const SeenLine& line : linesOf(*(*piece)->path, lies, isCircle)) {
        const RealPoint there = nearestOn(line, place);
        const bool isApart = length(there - place) > 16 * hand.pixel();
        if (isApart || ((*piece)->fill && hand.tells(place, line))) continue;
        const bool isSeen = std::none_of(piece + 1, pieces_.end(), [&](const Node* each) {
          return each->path && each->fill &&
                 geometry::isInFill(*each->path, each->transformation.inverted().map(there));
        });
        if (isSeen) return false;
      }
    }
    return true;
  }

  void callOut() {
    pieces_ = hand.objects();
    const auto tip = anyPlace();
    if (!tip) return;
    const RealPoint start = onPage(*tip);
    const double aside = hand.between(-30, 30), above = hand.between(5, 50);
    // The words go above everything: 90 is the back of the base, and 12 for the base, 30 for a
    // block and 8 for a bolt make 50, the highest that anything is built.
    const RealPoint words{start.x + aside * mm, onPage({0, 90, 50}).y + above * mm};
    // Ten millimetres from the words towards the side of the tip, so the last stretch runs level
    // into them. Without a bend the words' own place is given instead.
    const RealPoint bend = words - RealPoint(at(aside < 0 ? -10 : 10, 0));
    const bool isNumbered = hand.number(2), bends = hand.number(2);
    program->app().GetAppPrefs().SetCalloutBalloon(isNumbered);
    if (!measure(cmd::calloutTool, {start, bends ? bend : words}, words)) return;
    if (!isNumbered) test_input::type(program->view(), "Bolt");
    EXPECT_TRUE(program->command(cmd::pickTool));
    keep({Note::callout, drawing().selection().first(), {}});
  }
  void connect() {
    pieces_ = hand.objects();
    const auto from = anyPlace(), to = anyPlace();
    if (!from || !to) return;
    const RealPoint start = onPage(*from), end = onPage(*to);
    // Both ends must be told from other lines and lie more than 5 mm apart. If no view allows
    // that, no wire is drawn.
    const bool seesThem = hand.look({start, end}, [&] {
      return length(end - start) > 5 * mm && isClear(start) && isClear(end);
    });
    if (!seesThem) return;
    EXPECT_TRUE(program->command(hand.number(2) ? cmd::connectorTool : cmd::angledConnectorTool));
    hand.dragNear(start, end);
    EXPECT_TRUE(program->command(cmd::pickTool));
    keep({Note::wire, hand.objects().back()->id, {}});
  }
  /// Where its ends are seen to lie.
  void keep(Note line) {
    const document::Version& version = drawing().version();
    for (const LinkRole role : {LinkRole::start, LinkRole::end}) {
      if (line.kind == Note::callout && role == LinkRole::end) break;
      const RealPoint end = *document::endOf(node(line.id), role);
      std::optional<Spot> spot;
      // From the last part to the first, as later ones lie over earlier ones, so the first that
      // has the place is taken. Another one replaces it only if the line is linked to its body and
      // the heights agree within 0.1, as at the foot of a block on the base.
      for (std::size_t i = parts_.size(); i-- > 0;) {
        const auto place = surfaceAt(parts_[i], end);
        if (!place) continue;
        // On an edge that two parts share, either can be meant.
        const NodeId held = node(line.id).details->links.find(role);
        const bool isHeld =
            version.find(held) && document::shapeOfBody(version, held) == parts_[i].shape;
        if (!spot || (isHeld && std::abs((*place)[2] - spot->place[2]) < 0.1))
          spot = Spot{i, *place};
      }
      if (!spot) return;
      // Right below the edge of a top nobody can tell whether it is meant to lie on that.
      const double below = parts_[spot->part].top() - spot->place[2];
      // Up to 0.05 below the top counts as lying on it. Further down but less than 4 pixels away
      // the line stays in the drawing, yet isn't kept as a note and so isn't checked.
      if (below > 0.05 && length(onPage({0, 0, below})) < 4 * hand.pixel()) return;
      line.spots.push_back(*spot);
    }
    notes_.push_back(line);
  }
  /// What is seen of a part at a place of the page lies there.
  std::optional<Place> surfaceAt(const Part& part, RealPoint place) {
    constexpr double step = 0.01, slack = 0.02;
    // Goes down from the top and asks at each height where on the ground plan the place would lie.
    // The first height at which that is within the part is the one seen: the top itself, or else
    // the side towards the viewer. A hole has no height, but as the bound lies one step below its
    // foot the loop still runs once.
    for (double height = part.top(); height > part.foot[2] - step; height -= step) {
      const RealPoint there = onGround(place - onPage({0, 0, height}));
      const double x = std::abs(there.x - part.foot[0]), y = std::abs(there.y - part.foot[1]);
      const double width = part.size[0] / 2 + slack, depth = part.size[1] / 2 + slack;
      if (part.isRound ? std::hypot(x, y) <= width : x <= width && y <= depth)
        return Place{there.x, there.y, height};
    }
    return std::nullopt;
  }
  RealPoint onGround(RealPoint place) {
    // Holds only for what lies at height 0. Callers first take away the rise of the height in
    // question, or pass the difference of two places at the same height.
    return planeOf(EDrawingPlane::xz).GetInverseMatrix().map(place) * (1.0 / mm);
  }

  /// On the top or on the front of a block.
  void write() {
    const std::size_t number = std::size_t(hand.number(int(parts_.size())));
    const Part& part = parts_[number];
    const bool isOnTop = hand.number(2);
    if (part.isRound || part.size[2] < 5 || standingOn(number).size() > 1) return;
    // The axis along which the letters stand upright: to the back on a top, upwards on a front.
    const int up = isOnTop ? 1 : 2;
    Place place{part.foot[0] - part.size[0] / 2 + 2, part.foot[1] - part.size[1] / 2, part.foot[2]};
    if (isOnTop) place[2] = part.top();
    const CDrawingPlane plane = planeOf(isOnTop ? EDrawingPlane::xz : EDrawingPlane::xy);
    // On the page itself a frame becomes smaller without its letters.
    const bool isFramed = hand.number(3) == 0 && !plane.IsIdentity();
    // A frame reaches down from where it begins.
    place[std::size_t(up)] += isFramed ? 9 : 2;
    const Point start = rounded(onPage(place));
    // 7 high, and it begins 9 from the edge instead of 2, so its lower side also keeps 2 from the
    // edge. This is still in the plain page; the projection comes after, around the same start.
    const Rect frame = Rect::between(start, {start.x + 14 * mm, start.y - 7 * mm});
    const WNodeHandle text =
        isFramed ? createFramedText(drawing(), frame) : createArtisticText(drawing(), start, "Oil");
    if (isFramed) EXPECT_TRUE(setWords(text, "Keep dry"));
    EXPECT_TRUE(LogDistortProject({drawing(), {text}}, plane, start));
    Place right = place, above = place;
    right[0] += 10;
    above[std::size_t(up)] += 10;
    // The start and the ends of ten millimetres along and up the letters. Together they show if
    // the words are moved, turned, skewed or resized, and drawn gives the same three.
    notes_.push_back(
        {Note::words, text.GetStaticID(), {{number, place}, {number, right}, {number, above}}});
  }
  /// From the top of a part along one of the axes.
  void pointAlong() {
    const std::size_t number = std::size_t(hand.number(int(parts_.size())));
    Place from = parts_[number].foot;
    from[2] = parts_[number].top();
    Place to = from;
    to[std::size_t(hand.number(3))] += 25;
    geometry::Path line;
    line.moveTo(rounded(onPage(from)));
    line.lineTo(rounded(onPage(to)));
    EXPECT_TRUE(tools::createCurve(program->view(), std::move(line)));
    notes_.push_back({Note::arrow, drawing().selection().first(), {{number, from}, {number, to}}});
  }

  /// Where the spots of a note are drawn.
  Places drawn(const Note& note) {
    const Node& line = node(note.id);
    Places places;
    if (note.follows()) {
      places = {*document::endOf(line, LinkRole::start), *document::endOf(line, LinkRole::end)};
    } else if (note.kind == Note::arrow) {
      for (const Point each : line.path->points) places.push_back(line.transformation.map(each));
    } else {
      for (const Point each : {at(0, 0), at(10, 0), at(0, 10)})
        places.push_back(line.transformation.map(RealPoint(each)));
    }
    // A callout has a spot only for its tip, so the end at the words is dropped here.
    places.resize(note.spots.size());
    return places;
  }
  RealPoint footOf(const Part& part) {
    const Node& shape = node(part.shape);
    return shape.transformation.map(RealPoint(shape.path->pointBox().centre()));
  }
  /// None where they are turned, mirrored or distorted.
  double sizeOfLetters(const Note& callout) {
    const Matrix& letters =
        node(tools::textObjectOf(drawing().version(), callout.id)).transformation;
    // Letters drawn in their own size give 1. A mirror makes a and e differ and a quarter turn
    // fills b and d, so both give 0; half a turn gives -1, which isn't taken for upright either.
    const bool isEven =
        std::abs(letters.b) + std::abs(letters.d) + std::abs(letters.a - letters.e) < 1e-6;
    return isEven ? letters.a : 0;
  }
  /// In millimetres.
  double missed(const Spot& spot, RealPoint drawn) {
    const Part& part = parts_[spot.part];
    const auto fromAxis = [&](double x, double y) {
      return std::hypot(x - part.foot[0], y - part.foot[1]);
    };
    // On the rim of a disc only the distance from the axis counts: with a width of 30, an end 15
    // from the axis misses by 0 on whichever side it lies. The foot must already be the new one,
    // as both distances start from it.
    const double away = fromAxis(spot.place[0], spot.place[1]);
    if (!part.isRound || std::abs(away - part.size[0] / 2) > 0.1)
      return length(drawn - onPage(spot.place)) / mm;
    // A disc looks alike from all sides.
    const RealPoint there = onGround(drawn - onPage({0, 0, spot.place[2]}));
    return std::abs(fromAxis(there.x, there.y) - away);
  }

  /// That part is the first of them.
  Numbers standingOn(std::size_t part) {
    // One pass is enough, since a part always comes after the one below it: base 0, block 1 on it
    // and bolt 2 on that are found in turn. The numbers come out rising, and copies keep that
    // order too.
    Numbers all{part};
    for (std::size_t i = part + 1; i < parts_.size(); ++i)
      if (std::ranges::count(all, parts_[i].below)) all.push_back(i);
    return all;
  }
  static bool isOn(const Note& note, const Numbers& parts) {
    return std::ranges::all_of(
        note.spots, [&](const Spot& spot) { return std::ranges::count(parts, spot.part) > 0; });
  }
  /// Callouts and wires follow their parts also when they aren't selected.
  std::vector<NodeId> select(const Numbers& parts, bool withLines) {
    std::vector<NodeId> ids;
    // The shapes go first, so the front of the result is the part that was chosen; raise is given
    // that one.
    for (const std::size_t each : parts) ids.push_back(parts_[each].shape);
    for (const Note& note : notes_)
      if ((withLines || !note.follows()) && isOn(note, parts)) ids.push_back(note.id);
    tools::selectOnly(drawing(), ids);
    program->settle();
    return ids;
  }

  using Change = std::function<Place(Place)>;
  void expect(const std::string& what, const Numbers& moved, const Change& change) {
    done_ += "\n" + what;
    SCOPED_TRACE(profile().GetName() + done_);
    program->settle();
    // The change is first made to what is remembered, feet before spots, and then the drawing is
    // held against it. Parts and notes that weren't moved are checked as well. An empty change may
    // be passed only with an empty moved, because then it is never called.
    for (const std::size_t each : moved) parts_[each].foot = change(parts_[each].foot);
    for (const Part& part : parts_)
      EXPECT_LT(length(footOf(part) - onPage(part.foot)) / mm, 0.05) << &part - &parts_[0];
    for (Note& note : notes_) {
      const Places places = drawn(note);
      for (std::size_t i = 0; i < places.size(); ++i) {
        Spot& spot = note.spots[i];
        if (std::ranges::count(moved, spot.part)) spot.place = change(spot.place);
        EXPECT_LT(missed(spot, places[i]), 0.05)
            << "note of kind " << note.kind << " on part " << spot.part << " at "
            << testing::PrintToString(spot.place);
      }
      if (note.kind == Note::callout) EXPECT_EQ(sizeOfLetters(note), 1);
    }
  }

  void change() {
    const std::size_t part = std::size_t(hand.number(int(parts_.size())));
    // A hole stays in its block.
    if (parts_[part].size[2] == 0) return;
    const Numbers moved = standingOn(part);
    EXPECT_TRUE(program->command(cmd::planeXZ));
    const bool withLines = hand.number(2);
    const std::vector<NodeId> ids = select(moved, withLines);
    const std::string who = std::to_string(part) + (withLines ? " with its lines" : "");
    // Four of the seven numbers lead to move. turn and raise may leave without doing anything, and
    // then nothing is noted or checked.
    switch (hand.number(7)) {
      case 0:
        return turn(who, moved);
      case 1:
        return raise(who, moved, ids.front());
      case 2: {
        const std::size_t other = std::size_t(hand.number(int(parts_.size())));
        // Nobody puts it behind what it stands on.
        if (std::ranges::count(moved, other) || other == parts_[part].below) return;
        if (parts_[other].below != parts_[part].below) return;
        EXPECT_TRUE(LogArrangeAfterObject(drawing(), drawing().handle(parts_[other].shape)));
        parts_[part].isApart = true;
        return expect(who + " put behind " + std::to_string(other), {}, {});
      }
      default:
        return move(who, moved, ids);
    }
  }
  /// Or copies it.
  void move(const std::string& who, const Numbers& moved, const std::vector<NodeId>& ids) {
    const std::size_t axis = std::size_t(hand.number(3));
    const double way = hand.between(-20, 40);
    const bool isCopied = hand.number(3) == 0;
    const auto shift = [&](Place place) {
      place[axis] += way;
      return place;
    };
    // Zero shifted along the axis and put on the page gives the step, so moving up or to the back
    // becomes a plain move on the paper.
    const Point step = rounded(onPage(shift({})));
    const std::string told = " along " + std::to_string(axis) + " by " + std::to_string(way);
    if (!isCopied) {
      EXPECT_TRUE(LogDistortMove(drawing(), step));
      parts_[moved.front()].isApart = true;
      return expect(who + " moved" + told, moved, shift);
    }
    // Originals and copies are matched by their place in the stacking order. ids names only shapes
    // and notes, so effect groups among the copies are left out; if the counts still differ no
    // pair could be relied on, and the test stops.
    const std::vector<NodeId> originals = inStackingOrder(drawing().version(), ids);
    ASSERT_TRUE(LogObjectDuplicate(drawing(), step));
    std::vector<NodeId> copies =
        inStackingOrder(drawing().version(), document::selectedNow(drawing()));
    std::erase_if(copies, [&](NodeId each) { return document::isEffectGroup(node(each)); });
    ASSERT_EQ(copies.size(), originals.size());
    const std::size_t first = parts_.size();
    // With moved 1, 4, 5 and eight parts so far, 4 becomes 9 and 5 becomes 10. What isn't in moved
    // gives nothing, so the copy of the lowest part stands on nothing.
    const auto numberOf = [&](std::size_t original) {
      const auto place = std::ranges::find(moved, original);
      return place == moved.end() ? nothing : first + std::size_t(place - moved.begin());
    };
    const auto copyOf = [&](NodeId id) {
      return copies[std::size_t(std::ranges::find(originals, id) - originals.begin())];
    };
    for (const std::size_t each : moved) {
      Part copy = parts_[each];
      copy.shape = copyOf(copy.shape);
      copy.below = numberOf(copy.below);
      copy.foot = shift(copy.foot);
      parts_.push_back(copy);
    }
    // Runs over a copy of the list because notes are added to the list itself meanwhile. Lines
    // that weren't selected have no copy and are passed over.
    for (Note copy : std::vector(notes_)) {
      if (!std::ranges::count(originals, copy.id)) continue;
      copy.id = copyOf(copy.id);
      for (Spot& spot : copy.spots) spot = {numberOf(spot.part), shift(spot.place)};
      notes_.push_back(copy);
    }
    expect(who + " copied" + told, {}, {});
  }
  void raise(const std::string& who, const Numbers& moved, NodeId shape) {
    Part& part = parts_[moved.front()];
    const double height = part.size[2], now = height + hand.between(-2, 12), foot = part.foot[2];
    // What lies on its top is moved by hand then.
    const bool isCovered = moved.size() > 1 || std::ranges::any_of(notes_, [&](const Note& note) {
                             return !note.follows() && isOn(note, moved);
                           });
    if (isCovered || now < 2) return;
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelFront,
                                  .point = rounded(onPage({0, 0, now}))};
    EXPECT_TRUE(
        LogExtrude({drawing(), drawing().handles({shape})}, Each<effects::Extrusion>::alike(body)));
    part.size[2] = now;
    // Each spot keeps its share of the height: with the foot at 10 and a height of 20 made 30, a
    // callout at 20 goes to 25, while the foot stays. The old height is never 0, as change has
    // turned holes away.
    expect(who + " made as high as " + std::to_string(now), moved, [&](Place place) {
      place[2] = foot + (place[2] - foot) * now / height;
      return place;
    });
  }
  /// On the ground, by an angle or over.
  void turn(const std::string& who, const Numbers& moved) {
    // What hangs in the air is taken for standing on the ground, as are arrows over it, and what is
    // painted over others for standing on these. With words on several sides all is turned as a
    // picture.
    const bool isPicture =
        std::ranges::any_of(
            moved,
            [&](std::size_t each) { return each != moved.front() && parts_[each].isApart; }) ||
        std::ranges::any_of(notes_, [&](const Note& note) {
          const bool isOnFront =
              note.kind == Note::words && note.spots[0].place[2] != note.spots[2].place[2];
          return (note.kind == Note::arrow || isOnFront) && isOn(note, moved);
        });
    if (isPicture) return;
    const int angle = hand.oneOf(std::vector{0, 30, 90, 180, 270});
    const auto field = std::get<framework::NumberField>(frame().fieldsOf(cmd::rotationAngle)[0]);
    // The field takes the whole angle, so the turn is added to what it already holds. An angle of
    // 0 stands for mirroring.
    if (angle > 0)
      field.change(field.value().value_or(0) + angle);
    else
      EXPECT_TRUE(program->command(cmd::mirrorLeftToRight));
    program->settle();
    const Matrix flat = angle > 0 ? Matrix::rotation(angle) : Matrix::scaling(-1, 1);
    const auto turned = [&](Place place) {
      const RealPoint there = flat.map(RealPoint{place[0], place[1]});
      return Place{there.x, there.y, place[2]};
    };
    // About the middle of all feet.
    const Part& first = parts_[moved.front()];
    // The turn is reckoned about the origin, and the shift that remains is read off the drawing at
    // the first part. That part therefore fits in any case; what the check tells is whether the
    // others and the notes kept their places towards it.
    const RealPoint way = onGround(footOf(first) - onPage(turned(first.foot)));
    expect(who + " turned by " + std::to_string(angle), moved, [&](Place place) {
      place = turned(place);
      return Place{place[0] + way.x, place[1] + way.y, place[2]};
    });
    // What was in front is painted over what comes there now, and looks as if it stood on that.
    if (moved.size() > 2)
      for (const std::size_t each : moved) parts_[each].isApart |= each != moved.front();
    // Where a side comes to lie behind its part, nobody leaves a line on it.
    std::erase_if(notes_, [&](const Note& note) {
      return note.follows() && std::ranges::any_of(note.spots, [&](const Spot& spot) {
               return std::ranges::count(moved, spot.part) &&
                      spot.place[2] < parts_[spot.part].top() - 0.1;
             });
    });
  }

  /// The machine with all that is written on it is turned, mirrored or made smaller on the page.
  void changeAsPicture() {
    const Numbers all = standingOn(0);
    EXPECT_TRUE(program->command(cmd::flatPlane));
    (void)select(all, true);
    const auto places = [&] {
      Places found;
      for (const std::size_t each : all) found.push_back(footOf(parts_[each]));
      for (const Note& note : notes_)
        if (isOn(note, all)) std::ranges::copy(drawn(note), std::back_inserter(found));
      return found;
    };
    // Places are read from the drawing rather than from parts_, and in the same order both times,
    // so that each can be compared with itself. The foot of the base is the first of them.
    const Places before = places();
    const int angle = hand.oneOf(std::vector{0, 15, 90, 180});
    const double size = angle == 0 && hand.number(2) ? 0.8 : 1;
    Matrix change = Matrix::rotation(angle);
    if (angle > 0) {
      EXPECT_TRUE(technical::rotateExactly(drawing(), {}, toAngle(angle), {}, false, 0));
    } else {
      change = Matrix::scaling(size < 1 ? size : -1, size);
      const int middle = document::centreOfBox;
      EXPECT_TRUE(technical::scaleExactly(drawing(), {}, change.a, change.e, middle, 0));
    }
    SCOPED_TRACE(testing::Message() << profile().GetName() << " on the page " << angle << size);
    const Places after = places();
    // Measured from the foot of the base, so it doesn't matter about which middle the picture was
    // changed.
    for (std::size_t i = 1; i < after.size(); ++i)
      EXPECT_LT(length(after[i] - after[0] - change.mapVector(before[i] - before[0])) / mm, 0.05);
    for (const Note& note : notes_)
      if (note.kind == Note::callout && isOn(note, all))
        EXPECT_NEAR(sizeOfLetters(note), size, 1e-3);
    // parts_ and notes_ aren't told of this change, and the checks that follow go by them, so it
    // has to be taken back.
    EXPECT_TRUE(program->command(cmd::undo));
  }

  std::vector<Part> parts_;
  std::vector<Note> notes_;
  /// All that was drawn before the next line, the hindmost first.
  std::vector<const Node*> pieces_;
  /// For whoever looks for a fault.
  std::string done_;
};

}  // namespace

TEST_P(LetteredWalk, KeepsWhatIsWrittenOnItsPart) {
  for (int round = 0; round < 3 && !HasFailure(); ++round) {
    SCOPED_TRACE(round);
    build();
    // Nothing has been moved yet: this checks that everything was drawn where it is remembered,
    // before later changes are blamed.
    expect("", {}, {});
    changeAsPicture();
    // Each change starts from what the one before left, so after a failure the later ones would
    // only tell the same fault again.
    for (int i = 0; i < 8 && !HasFailure(); ++i) change();
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, LetteredWalk, seeds(2));
