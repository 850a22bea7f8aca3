// Parts that cross, touch or run on into one another keep their dimensions, whatever becomes of
// them and of the others.
#include "document/operations/Effects.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "effects/extrusion/Extrusion.h"
#include "src/technical/MeasuringHand.h"

namespace seams {

using document::NodeId;
using document::PathType;

/// A place of a part on its plane, a corner or on a side. From that only one tool measures.
struct Spot {
  // An index into parts_ and outlines_, not the id of a node. So it still holds after a change has
  // put another node in that place of the list.
  std::size_t part;
  // In flat coordinates of the plane, in the units of the drawing. measureAny() maps it to the
  // page before it clicks.
  RealPoint place;
  // The command of that tool. 0 stands for a corner or the centre of a disc, from which each of
  // the three tools may measure.
  UINT across = 0;
  /// Of an extruded part.
  bool isBehind = false;
};

// Draws random parts, measures between two of their spots and then changes the parts. The expected
// size comes from truth(), which reads only ends_, and change() moves those by the same rule as
// the part. So the figure in the drawing is compared with a reckoning of its own. build() has to
// run before measureAny(), which takes back its own steps at the end.
class SeamWalk : public MeasuringHand {
 protected:
  static constexpr double same = 0.02 * mm;

  // Takes millimetres, with the corners relative to the first one. The id is read from the
  // selection, so the new part has to be the first one selected after it was created.
  void add(PathType type, const document::Recipe& recipe, RealPoint corner,
           const std::vector<RealPoint>& corners) {
    const Matrix place = onPage(Matrix::translation(corner.x * mm, corner.y * mm));
    EXPECT_TRUE(tools::create(program->view(), tools::shapeOf(type, recipe, place)));
    // The part is not in the list yet, so the size of the list is the index it is about to get.
    for (const RealPoint each : corners) spots_.push_back({parts_.size(), (corner + each) * mm});
    parts_.push_back(drawing().selection().first());
    const document::Node& part = node(parts_.back());
    see(part);
    // Taken back from the page to the flat plane, where the spots lie too. Otherwise runsThrough()
    // would compare foreshortened lines with flat places.
    outlines_.push_back(linesOf(*part.path, then(part.transformation, plane_.GetInverseMatrix()),
                                type == PathType::ellipse));
  }
  void addPlate(int x, int y, int width, int height) {
    drawn_ += ", " + testing::PrintToString(std::array{x, y, width, height});
    const double w = width, h = height;
    add(PathType::rectangle, document::Recipe(document::RectangleRecipe{width * mm, height * mm}),
        {double(x), double(y)}, {{0, 0}, {w, 0}, {w, h}, {0, h}});
    // Where others cross it, too.
    const double right = 5 * hand.between(1, (width - 1) / 5),
                 up = 5 * hand.between(1, (height - 1) / 5);
    // Both offsets are multiples of 5 inside the side: for a width of 15 that is 5 or 10. So
    // side.x equals right only on the lower and upper sides, where just the height is certain and
    // the vertical tool has to measure. Sides must be longer than 5, or no multiple is left
    // between their ends.
    for (const RealPoint side : {RealPoint{right, 0}, {w, up}, {right, h}, {0, up}})
      spots_.push_back(
          {parts_.size() - 1, (RealPoint{double(x), double(y)} + side) * mm,
           side.x == right ? cmd::verticalDimensionTool : cmd::horizontalDimensionTool});
  }
  void addDisc(int x, int y, int size) {
    drawn_ += ", disc " + testing::PrintToString(std::array{x, y, size});
    const double r = size / 2.;
    add(PathType::ellipse, document::Recipe(document::EllipseRecipe{size * mm, size * mm}),
        {double(x), double(y)}, {{r, r}});
    // On a slanting plane sides of others can lie near to its centre.
    const RealPoint centre = plane_.GetMatrix().map(RealPoint{x + r, y + r} * mm);
    // A line without length counts as a corner at both its ends, so isClear() keeps clicks away
    // from the centre as it does from other corners.
    if (hand.knowsAllProjections) seen.push_back({geometry::Segment::line(centre, centre)});
  }

  /// Foreshortened, a click on a side comes so near to a corner in line with it that this is meant.
  bool isClear(RealPoint place) const override {
    // A click may hit a corner exactly or stay more than 12 pixels away from it. Only what lies
    // between could be taken for either.
    const auto isApart = [&](RealPoint corner) {
      const double distance = length(corner - place);
      return distance < same || distance > 12 * hand.pixel();
    };
    return MeasuringHand::isClear(place) &&
           (!hand.knowsAllProjections || std::ranges::all_of(seen, [&](const SeenLine& line) {
             return isApart(line.front().start) && isApart(line.back().end);
           }));
  }

  Matrix onPage(const Matrix& place) const { return then(place, plane_.GetMatrix()); }

  /// The lower left of what lies behind is hidden.
  void extrudeLast() {
    // The spots of a plate end with those on its sides, those of a disc with its centre, whose
    // tool is 0. So this lets only a plate become the body.
    if (spots_.back().part + 1 != parts_.size() || !spots_.back().across) return;
    // Some projections show their depth along such edges.
    if (hand.knowsAllProjections) return;
    body_ = parts_.size() - 1;
    setDepth();
    const RealPoint from = node(parts_[body_]).transformation.map(RealPoint());
    std::vector<RealPoint> corners;
    // Walks over a copy, since the loop itself appends to spots_. The lower left corner lies at
    // the origin of the part and is left out, which leaves three corners, running from the lower
    // right to the upper left.
    for (const Spot& each : std::vector(spots_))
      if (each.part == body_ && !each.across && length(each.place - from) > same) {
        corners.push_back(each.place + depth_);
        spots_.push_back({body_, corners.back(), 0, true});
        outlines_[body_].push_back({geometry::Segment::line(each.place, corners.back())});
      }
    // Two edges join the three corners behind. A plate of 15 by 10 at the origin with a depth of 5
    // and 10 has them at (20, 10), (20, 20) and (5, 20).
    for (const std::size_t i : {0, 1})
      outlines_[body_].push_back({geometry::Segment::line(corners[i], corners[i + 1])});
    std::ranges::copy(outlines_[body_], std::back_inserter(seen));
  }
  // Needs body_ to be set. It also gives an existing body another depth, and then whoever calls it
  // has to move the ends that lie behind.
  void setDepth() {
    depth_ = RealPoint{5. * hand.between(1, 4) * mm, 0};
    depth_.y = 5. * hand.between(1, 4) * mm;
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = rounded(depth_)};
    EXPECT_TRUE(LogExtrude({drawing(), drawing().handles({parts_[body_]})},
                           Each<effects::Extrusion>::alike(body)));
  }

  // The number picks the command and is cast to the plane as well, so the table has to keep the
  // order of EDrawingPlane. This begins the text in drawn_ anew, and the parts are appended later.
  void choosePlane() {
    hand.chooseAnyProjection();
    constexpr UINT planes[] = {cmd::flatPlane, cmd::planeXY, cmd::planeZY, cmd::planeXZ};
    const int plane = hand.number(4);
    ASSERT_TRUE(program->command(planes[plane]));
    plane_ = planeOf(EDrawingPlane(plane));
    drawn_ = " on plane " + std::to_string(plane) + ", " + profile().GetName();
  }

  void build() {
    body_ = none;
    parts_.clear();
    spots_.clear();
    outlines_.clear();
    drawn_.clear();
    if (hand.knowsAllProjections) choosePlane();
    // Sizes are multiples of 5 mm: the first plate is 50 to 80 wide and 30 to 50 high, so the
    // smaller ones fit into its corner.
    const auto size = [&](int least, int most) { return 5 * hand.between(least, most); };
    const int width = size(10, 16), height = size(6, 10), w = size(3, 5), h = size(2, 5);
    addPlate(0, 0, width, height);
    switch (hand.number(7)) {
      case 0:  // across a corner
        addPlate(width - 10, height - 10, w + 5, h + 5);
        break;
      case 1:  // runs on
        addPlate(width, 0, w, height);
        break;
      case 2:  // touches a side
        addPlate(width, size(0, 2), w, h);
        break;
      case 3:  // across the whole
        addPlate(size(2, 4), -15, w, height + 30);
        break;
      case 4:  // across a side
        // The centre lies 3 mm inside the right side and the disc reaches 7 mm beyond it. As
        // plates keep to multiples of 5, no corner of theirs is in line with that centre.
        addDisc(width - 13, 6, 20);
        break;
      case 5:  // between walls
        addPlate(-10, -10, 10, height + 10);
        addPlate(width, -10, 10, height + 10);
        addPlate(0, 0, w, h);
        break;
      default:  // a room with cabinets in a corner and on a wall
        addPlate(0, 0, w, h);
        addPlate(w + size(1, 3), 0, 10, 15);
    }
    if (hand.number(2)) addDisc(11, height - 17, size(2, 3));
    // It ends at -15 at the latest, as w is at most 25, so it stays clear even of the wall that
    // begins at -10.
    if (hand.number(3) == 0) addPlate(-40, size(-3, 3), w, h);
    // Has to come last, because the part added last is the one that gets extruded.
    if (hand.number(3) == 0) extrudeLast();
  }

  bool runsThrough(std::size_t part, RealPoint place) const {
    return std::ranges::any_of(outlines_[part], [&](const SeenLine& line) {
      return length(nearestOn(line, place) - place) < same;
    });
  }
  /// Whether a part can be meant there: sides along the measure run on.
  bool endsAt(std::size_t part, RealPoint place) const {
    // Depends on tool_ and ends_ through way(). Measured horizontally, an upright side ends here,
    // since 1 mm to the left or right the outline is gone. A level side goes on there and gives no
    // end, unless one of its corners lies at the place.
    return std::ranges::any_of(spots_,
                               [&](const Spot& each) {
                                 return !each.across && each.part == part &&
                                        length(each.place - place) < same;
                               }) ||
           (runsThrough(part, place) && !runsThrough(part, place + way()) &&
            !runsThrough(part, place - way()));
  }
  /// One part has a size, and only what none has alone is a distance. Of several that end in the
  /// same place that is meant which leads to the other one. To the far corner of a body none does:
  /// that is only seen there.
  bool isMeant() const {
    // With a plate from 0 to 50 and one from 50 to 65 beside it, 0 to 50 is the size of the first.
    // So the spot at 50 has to be that of the first plate, though the second has a corner there
    // too. From 0 to 65 no part has both ends, and it is a distance.
    std::vector<std::size_t> wholes;
    std::array<std::vector<std::size_t>, 2> parts;
    for (std::size_t i = 0; i < parts_.size(); ++i) {
      const std::array isThere{endsAt(i, ends_[0].place), endsAt(i, ends_[1].place)};
      if (isThere[0] && isThere[1]) wholes.push_back(i);
      for (std::size_t end = 0; end < 2; ++end)
        if (isThere[end]) parts[end].push_back(i);
    }
    if (!wholes.empty())
      return wholes == std::vector{ends_[0].part} && wholes == std::vector{ends_[1].part};
    for (std::size_t end = 0; end < 2; ++end) {
      const Spot& other = ends_[1 - end];
      if (parts[end].size() > 1)
        std::erase_if(parts[end], [&](std::size_t each) {
          return other.isBehind || !runsThrough(each, other.place);
        });
      if (parts[end] != std::vector{ends_[end].part}) return false;
    }
    return true;
  }

  void measureAny() {
    ends_ = {hand.oneOf(spots_), hand.oneOf(spots_)};
    const auto [from, to] = ends_;
    if (from.across && to.across && from.across != to.across) return;
    tool_ = hand.oneOf(std::vector{cmd::horizontalDimensionTool, cmd::verticalDimensionTool,
                                   cmd::slantedDimensionTool});
    if (const UINT across = from.across ? from.across : to.across) tool_ = across;
    // The order matters: the same spot may have been drawn twice, and way() divides by the
    // distance for the slanted tool. truth() is 0 then and ends it before isMeant() is asked.
    if (truth() < 4 || !isMeant()) return;

    const RealPoint along = to.place - from.place;
    const std::size_t steps = hand.steps();
    // The words go to one side of the middle, by 0.3 of the distance: for (0, 0) to (50, 0) they
    // stand at (25, 15).
    const RealPoint words = (from.place + to.place) * 0.5 + RealPoint{-along.y, along.x} * 0.3;
    const Matrix& page = plane_.GetMatrix();
    const NodeId dimension =
        measure(tool_, {page.map(from.place), page.map(to.place)}, page.map(words));
    if (!dimension) return;
    ++measured_;
    done_ = "measured";
    // Undo brings back the drawing but not these lists, so they are put back by hand. spots_ and
    // outlines_ need no copy, as no change touches them, and ends_ is chosen anew each time.
    const std::vector<NodeId> before = parts_;
    const RealPoint depth = depth_;
    for (int i = 0; i < 4; ++i) {
      const double figure = figureOf(dimension);
      if (std::abs(figure - truth()) > 0.015) {
        const auto show = [&](const Spot& end) {
          return "part " + std::to_string(end.part) + " at " + std::to_string(end.place.x / mm) +
                 ", " + std::to_string(end.place.y / mm);
        };
        // Does not leave the method, so the steps are still undone below and the next measurement
        // begins with the parts as they were built. The places shown are those first clicked, as
        // from and to are copies.
        ADD_FAILURE() << figure << " for " << truth() << " with tool " << tool_ << " from "
                      << show(from) << " to " << show(to) << " when " << done_ << drawn_;
        break;
      }
      change();
    }
    while (hand.steps() > steps) ASSERT_TRUE(program->command(cmd::undo));
    parts_ = before;
    depth_ = depth;
  }
  RealPoint way() const {
    const RealPoint way = ends_[1].place - ends_[0].place;
    return tool_ == cmd::horizontalDimensionTool ? RealPoint{1.0 * mm, 0}
           : tool_ == cmd::verticalDimensionTool ? RealPoint{0, 1.0 * mm}
                                                 : way * (mm / length(way));
  }
  double truth() const {
    const RealPoint way = (ends_[1].place - ends_[0].place) * (1. / mm);
    return tool_ == cmd::horizontalDimensionTool ? std::abs(way.x)
           : tool_ == cmd::verticalDimensionTool ? std::abs(way.y)
                                                 : length(way);
  }

  // Makes one random change and keeps parts_, ends_ and depth_ in step with it. A kind that does
  // not suit the parts changes nothing, and then the figure has to stay as it was.
  void change() {
    const NodeId part = hand.oneOf(parts_), other = hand.oneOf(parts_);
    const document::Subject subject(drawing(), drawing().handles({part}));
    const bool isBody = body_ != none && part == parts_[body_];
    const bool touches =
        part != other &&
        drawing().version().box(node(part)).touches(drawing().version().box(node(other)));
    const bool isShaped = touches && (body_ == none || (!isBody && other != parts_[body_]));
    // Every index of a consumed part then leads to the new node. After a weld of parts 0 and 1
    // both entries hold the same id, so a later move of it takes the ends of both along.
    const auto becomes = [&](NodeId whole, std::initializer_list<NodeId> parts) {
      for (const NodeId each : parts) std::ranges::replace(parts_, each, whole);
    };
    const int kind = hand.number(12);
    done_ += ", " + std::to_string(kind) + " of " +
             std::to_string(std::ranges::find(parts_, part) - parts_.begin());
    if (kind < 4) {
      // As far across as up looks on a plane as if it had been pulled out of that.
      const double aside = plane_.IsIdentity() ? 0 : 1;
      Matrix way = Matrix::scaling(1.5, 1.2);
      if (kind < 3 || isBody)
        way = Matrix::translation(hand.between(-4, 6) * 5 * mm, (kind * 5 + aside) * mm);
      done_ += " by " + std::to_string(way.c / mm) + ", " + std::to_string(way.f / mm);
      // Goes from the page to the flat plane, changes the part there and returns to the page. So
      // the same matrix can be applied to the flat ends below.
      EXPECT_TRUE(LogDistortMatrix(subject, then(plane_.GetInverseMatrix(), onPage(way))));
      for (Spot& end : ends_)
        if (parts_[end.part] == part) end.place = way.map(end.place);
    } else if (kind < 6 && isShaped) {
      using Shaping = IDrawShapingData;
      const bool isTrimmed = kind == 5;
      Shaping data{.kind = isTrimmed ? Shaping::Kind::trim : Shaping::Kind::weld,
                   .keepsSources = isTrimmed};
      if (!LogWeld({drawing(), drawing().handles({part, other})}, data)) return;
      // A trim replaces only the first part, as the other one is kept. A weld consumes both.
      becomes(data.result.GetStaticID(), {part, isTrimmed ? part : other});
    } else if (kind == 6 && isShaped) {
      if (const auto made = LogCombine({drawing(), drawing().handles({part, other})}))
        becomes(made->front().GetStaticID(), {part, other});
    } else if (kind == 7) {
      if (const auto made = LogConvertToCurves(subject))
        becomes(made->front().GetStaticID(), {part});
    } else if (kind == 8 && !isBody) {
      (void)LogFillet(subject, 2 * mm);
    } else if (kind == 9 && !isBody) {
      (void)LogChamfer(subject, 2 * mm, 2 * mm);
    } else if (kind == 10 && body_ != none) {
      const RealPoint before = depth_;
      setDepth();
      // Only the far corners follow the depth. From (5, 10) to (15, 5) they move by 10 and -5,
      // while those in front stay.
      for (Spot& end : ends_)
        if (end.isBehind) end.place = end.place + depth_ - before;
    } else if (kind == 11) {
      EXPECT_TRUE(LogObjectDelete(subject));
      ASSERT_TRUE(program->command(cmd::undo));
    }
  }

  /// On which all lies.
  CDrawingPlane plane_;
  std::vector<NodeId> parts_;
  /// The one that was extruded.
  static constexpr std::size_t none = std::size_t(-1);
  std::size_t body_ = none;
  RealPoint depth_;
  std::vector<Spot> spots_;
  std::vector<std::vector<SeenLine>> outlines_;
  /// What is measured at the moment.
  std::array<Spot, 2> ends_;
  UINT tool_ = 0;
  int measured_ = 0;
  /// For whoever looks for a fault.
  std::string drawn_, done_;
};

}  // namespace seams

using seams::SeamWalk;

TEST_P(SeamWalk, DimensionsFollowTheirParts) {
  // The spots include places off any round grid, such as the centre of a disc at 18.5 mm, and have
  // to be clicked exactly.
  drawing().GetDocPrefs()->SetSnapToGrid(false);
  for (int round = 0; round < 20; ++round) {
    build();
    for (int i = 0; i < 15; ++i) measureAny();
    clear();
  }
  // Many tries end before anything is measured, so the count tells how much a run has really
  // compared.
  RecordProperty("measured", measured_);
}

INSTANTIATE_TEST_SUITE_P(Seeds, SeamWalk, seeds(2));
INSTANTIATE_TEST_SUITE_P(AllProjections, SeamWalk, testing::Values(1001));
