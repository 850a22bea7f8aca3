// Plates on slanting planes tell how large they truly are, whichever plane is in use.
#include <numbers>

#include "document/MeasuringGround.h"
#include "document/operations/Objects.h"
#include "document/operations/Projection.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "fills/Fill.h"
#include "module/technical/Profiles.h"
#include "src/technical/MeasuringHand.h"

namespace {

using document::NodeId;
using document::PathType;

/// They lie beside each other, or are the faces of a box. All places and lengths are those on their
/// plane, in millimetres.
class PlaneWalk : public MeasuringHand {
 protected:
  // Both ends are counted from the corner of the plate. The sides made here run along the axes of
  // the plane, so one that isn't upright is level.
  struct Side {
    RealPoint from, to;
    RealPoint at(double part) const { return from + (to - from) * part; }
    // An exact comparison will do: upright sides are built from the same whole number twice, and
    // shortening them for a round corner adds 0 to x.
    bool isUpright() const { return from.x == to.x; }
  };
  struct Circle {
    RealPoint middle;
    double radius;
  };
  struct Plate {
    // Never flat: build() takes that value as the sign for a box and gives its plates the other
    // three planes.
    EDrawingPlane lies;
    /// All else is counted from there.
    RealPoint corner;
    // Set by addLines(). measureOnPlane() asks for it before it puts another plane in use.
    bool isOfFreeLines = false;
    std::vector<NodeId> parts{};
    /// Corners, and middles of holes and of the ends of slots.
    std::vector<RealPoint> points{};
    // Straight parts only: those of the outline without its round corners, and the two long sides
    // of the slot.
    std::vector<Side> sides{};
    std::vector<Circle> holes{}, roundCorners{};
  };
  // The plate is told by its number and the place from its corner, so shifting the corner of a
  // plate shifts what truthOf() expects of the spots on it.
  struct Spot {
    std::size_t plate;
    RealPoint at;
  };
  // Without ends it stands for a choice that can't be measured, and the test passes it over.
  struct Figure {
    UINT tool;
    /// Of an angle its corner comes first.
    std::vector<Spot> ends;
    /// Nothing is seen in the middle of a round corner.
    bool isUnseen = false;
    NodeId dimension = document::noNode;
  };

  RealPoint onPlane(const Spot& spot) { return plates_[spot.plate].corner + spot.at; }
  RealPoint onPage(const Spot& spot) {
    return planeOf(plates_[spot.plate].lies).GetMatrix().map(onPlane(spot) * mm);
  }

  // Either way the drawing has its profile before a plate is laid out. A walk that doesn't know
  // all projections picks one of four by name from the known profiles.
  void useProjection() {
    if (hand.knowsAllProjections) return hand.chooseAnyProjection();
    const std::vector<std::string> names{"Isometric", "Dimetric", "Trimetric", "Cabinet"};
    const std::string name = hand.oneOf(names);
    for (const technical::KnownProfile& each : technical::knownProfiles())
      if (each.profile.name == name) (void)technical::useProfile(drawing(), each.profile);
  }

  // The projection comes first, as the description and the visible faces of a box are read from
  // it. A box gets three plates on three planes, anything else two plates on one plane.
  void build() {
    plates_.clear();
    useProjection();
    const int width = hand.between(44, 90), height = hand.between(30, 60),
              depth = hand.between(44, 60);
    const auto lies = EDrawingPlane(hand.number(4));
    isBox_ = lies == EDrawingPlane::flat;
    // Without a gap the second plate begins where the first ends and their corners fall together,
    // which the test heeds when it picks figures to follow.
    areApart_ = hand.number(2);
    const int gap = areApart_ ? hand.between(4, 20) : 0;
    drawn_ = drawing().version().data().drawingProfile.GetName() +
             (isBox_ ? ", a box" : ", on plane " + std::to_string(int(lies)));
    if (isBox_) {
      const Matrix front = planeOf(EDrawingPlane::xy).GetMatrix();
      // Takes a place on the front to the page and from there to the coordinates of the upper
      // plane. The same is done for the side, so that the faces meet on the page though each
      // counts along its own axes.
      const Matrix toTop = then(front, planeOf(EDrawingPlane::xz).GetInverseMatrix());
      const Matrix toSide = then(front, planeOf(EDrawingPlane::zy).GetInverseMatrix());
      add(EDrawingPlane::xy, {}, width, height);
      // Or its lower and its left side, where those are seen. They run to the front.
      const RealPoint near = profile().wayToViewer();
      // With a depth of 50 the lower face runs from -50 to 0 and so ends at the lower edge of the
      // front. The upper one begins where the front has its upper left corner.
      const RealPoint top =
          near.y > 0 ? RealPoint{0, double(-depth)} : toTop.map(RealPoint{0, double(height)});
      const RealPoint side =
          near.x > 0 ? RealPoint{double(-depth), 0} : toSide.map(RealPoint{double(width), 0});
      add(EDrawingPlane::xz, top, width, depth);
      add(EDrawingPlane::zy, side, depth, height);
    } else {
      add(lies, {}, width, height);
      // A first plate 60 wide and a gap of 10 put this corner at 70. Both lie on one plane, so
      // distances between them have a true size too.
      add(lies, {double(width + gap), 0}, depth, height);
    }
  }

  /// With sharp or round corners or a notch, and with a hole and a slot.
  void add(EDrawingPlane lies, RealPoint corner, int width, int height) {
    // The reference holds only as long as no other plate is added, and nothing called from here
    // does so. This plate is also the last one, which the places seen below count on.
    Plate& plate = plates_.emplace_back(lies, corner);
    isProjected_ = hand.number(2);
    const double w = width, h = height;
    std::vector<RealPoint> corners{{0, 0}, {w, 0}, {w, h}, {0, h}};
    const int shape = hand.number(3);
    const double rounding = shape == 1 ? hand.between(4, 9) : 0;
    if (shape == 2) {
      // The bounds leave at least 4 for the left part of the rim and 12 for the right one, and
      // keep the floor of the notch above the hole. At a height of 30 the floor is at 19 or
      // higher, while a hole reaches up to 18 at most.
      const double left = hand.between(8, width / 2 - 4),
                   right = left + hand.between(6, width / 2 - 8);
      const double floor = height - hand.between(5, height / 2 - 4);
      // Put in before the upper left corner, which keeps the outline running counterclockwise. The
      // inward direction below depends on that.
      corners.insert(corners.end() - 1, {{right, h}, {right, floor}, {left, floor}, {left, h}});
      addLines(plate, corners);
    } else {
      addBox(plate, {}, w, h, rounding);
    }
    // A side gives up the rounding at both ends: 60 long with a rounding of 5, the lower one goes
    // from 5 to 55. The middle of its first round corner is then at 5, 5, found by turning the way
    // a quarter to the left, which is inwards.
    for (std::size_t i = 0; i < corners.size(); ++i) {
      const RealPoint from = corners[i], to = corners[(i + 1) % corners.size()];
      const RealPoint way = (to - from) * (rounding / length(to - from));
      plate.sides.push_back({from + way, to - way});
      const RealPoint inwards{-way.y, way.x};
      if (rounding > 0) plate.roundCorners.push_back({from + way + inwards, rounding});
    }
    // A rounded outline has no corner that could be pointed at, so only the middles added below
    // remain to choose from.
    if (rounding == 0) plate.points = corners;

    // Hole and slot share this height. Three of their middles lie on one line and make no angle
    // that measureOnPlane() would accept.
    const double radius = hand.between(5, 10) / 2.0, up = hand.between(9, height / 2 - 2);
    const RealPoint hole{double(hand.between(10, width / 2 - 7)), up};
    const auto size = std::int32_t(2 * radius * mm);
    // Shapes are placed by the corner of their box, hence the step back by the radius.
    draw(plate, PathType::ellipse, document::Recipe(document::EllipseRecipe{size, size}),
         hole - RealPoint{radius, radius});
    plate.holes.push_back({hole, radius});
    const double end = hand.between(5, 8) / 2.0, straight = hand.between(4, 8);
    // The random number is the left rim of the slot. Adding the radius of its end gives the middle
    // of that end. The slot reaches at most to 2 before the right side of the plate.
    const double from = hand.between(width / 2 + 3, width - 18) + end, to = from + straight;
    // A rounding of half the height turns the short sides into half circles. With ends of 3 and a
    // straight part of 6 the box is 12 by 6.
    addBox(plate, {from - end, up - end}, straight + 2 * end, 2 * end, end);
    for (const double y : {up - end, up + end}) plate.sides.push_back({{from, y}, {to, y}});
    plate.points.insert(plate.points.end(), {hole, {from, up}, {to, up}});
    // Middles have no line of their own, so each is noted as a segment without length. That of the
    // whole slot is among them, though it is never chosen as an end.
    for (const RealPoint middle : {hole, {from, up}, {to, up}, {(from + to) / 2, up}}) {
      const RealPoint there = onPage({plates_.size() - 1, middle});
      seen.push_back({geometry::Segment::line(there, there)});
    }
  }
  void addBox(Plate& plate, RealPoint at, double width, double height, double rounding) {
    const auto round = std::int32_t(rounding * mm);
    document::RectangleRecipe box{std::int32_t(width * mm), std::int32_t(height * mm)};
    box.corners = {round, round, round, round};
    draw(plate, PathType::rectangle, document::Recipe(box), at);
  }
  // The path carries its place itself, so the corner of the plate is added to each point, where
  // draw() puts it into a matrix. At least one corner is needed.
  void addLines(Plate& plate, const std::vector<RealPoint>& corners) {
    geometry::Path outline;
    outline.moveTo(rounded((plate.corner + corners.front()) * mm));
    for (const RealPoint each : std::span(corners).subspan(1))
      outline.lineTo(rounded((plate.corner + each) * mm));
    outline.close();
    EXPECT_TRUE(tools::createCurve(program->view(), std::move(outline)));
    plate.isOfFreeLines = true;
    // The path is flat whatever isProjected_ says, so it has to be laid onto the plane here.
    keep(plate, true);
  }
  /// On the plane, or flat and laid onto it.
  void draw(Plate& plate, PathType type, const document::Recipe& recipe, RealPoint at) {
    const RealPoint place = (plate.corner + at) * mm;
    const Matrix flat = Matrix::translation(place.x, place.y);
    // Just one of two ways brings the shape onto its plane: this matrix, or the projecting in
    // keep(). Both at once would slant it twice.
    const Matrix onto = isProjected_ ? Matrix() : planeOf(plate.lies).GetMatrix();
    EXPECT_TRUE(tools::create(program->view(), tools::shapeOf(type, recipe, then(flat, onto))));
    keep(plate, isProjected_);
  }
  // Has to follow directly on creating the object, which is found through the selection. It is
  // seen last, when it has the shape that stays.
  void keep(Plate& plate, bool isFlat) {
    if (isFilled_)
      EXPECT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::white()))));
    if (isFlat) EXPECT_TRUE(LogDistortProject(drawing(), planeOf(plate.lies), {}));
    plate.parts.push_back(drawing().selection().first());
    see(node(plate.parts.back()));
  }

  /// No ends where nothing can be measured.
  Figure choose() {
    const auto one = std::size_t(hand.number(int(plates_.size())));
    // The faces of a box lie on different planes, and no single plane would give a true length
    // from one to another. So both ends stay on one plate there.
    const std::size_t other = isBox_ ? one : std::size_t(hand.number(int(plates_.size())));
    const Plate& plate = plates_[one];
    const UINT axis = hand.number(2) ? cmd::horizontalDimensionTool : cmd::verticalDimensionTool;
    const UINT slanted = cmd::slantedDimensionTool;
    switch (hand.number(6)) {
      case 0: {  // from point to point
        const RealPoint from = hand.oneOf(plate.points), to = hand.oneOf(plates_[other].points);
        return {hand.number(2) ? slanted : axis, {{one, from}, {other, to}}};
      }
      // Only the distance across counts, so the two ends may sit at different shares of their
      // sides. For uprights at 0 and 60 it is 60, wherever they are touched.
      case 1: {  // from side to side
        const Side from = hand.oneOf(plate.sides), to = hand.oneOf(plates_[other].sides);
        const double start = hand.between(2, 8) / 10.0, end = hand.between(2, 8) / 10.0;
        if (from.isUpright() != to.isUpright()) return {};
        return {from.isUpright() ? cmd::horizontalDimensionTool : cmd::verticalDimensionTool,
                {{one, from.at(start)}, {other, to.at(end)}}};
      }
      case 2:
      case 3: {  // a radius or a diameter
        const Circle hole = plate.holes.front();
        // Steps of 10 degrees around the hole.
        const double angle = hand.between(0, 35) * std::numbers::pi / 18;
        const RealPoint rim = RealPoint{std::cos(angle), std::sin(angle)} * hole.radius;
        // Starting from the middle gives the radius, from the opposite rim the diameter: 4 or 8
        // for a radius of 4.
        const RealPoint from = hand.number(2) ? hole.middle : hole.middle - rim;
        return {slanted, {{one, from}, {one, hole.middle + rim}}};
      }
      case 4: {  // the radius of a corner
        if (plate.roundCorners.empty()) return {};
        const auto& [middle, radius] = hand.oneOf(plate.roundCorners);
        // The diagonal pointing out of the plate. Middles on the left or below lie at the radius
        // itself, and the 1 added keeps rounding errors from taking them for the other side.
        const RealPoint way{middle.x > radius + 1 ? 1.0 : -1.0, middle.y > radius + 1 ? 1.0 : -1.0};
        // A step of 1, 1 is longer than 1 by the root of 2. With the root of a half the end comes
        // to lie on the arc, for a radius of 5 about 3.54 along each axis.
        return {slanted, {{one, middle}, {one, middle + way * (radius * std::sqrt(0.5))}}, true};
      }
      // The same point can come up twice. The angle is then 0, and measureOnPlane() turns it down.
      default: {
        const RealPoint corner = hand.oneOf(plate.points), from = hand.oneOf(plate.points),
                        to = hand.oneOf(plate.points);
        return {cmd::angularDimensionTool, {{one, corner}, {one, from}, {one, to}}};
      }
    }
  }

  // Worked out from the plates alone, without asking the drawing. Lengths are in millimetres,
  // angles in degrees.
  double truthOf(const Figure& figure) {
    const RealPoint from = onPlane(figure.ends[0]), way = onPlane(figure.ends[1]) - from;
    if (figure.tool == cmd::horizontalDimensionTool) return std::abs(way.x);
    if (figure.tool == cmd::verticalDimensionTool) return std::abs(way.y);
    if (figure.tool == cmd::slantedDimensionTool) return length(way);
    const RealPoint other = onPlane(figure.ends[2]) - from;
    // Gives the smaller angle between the two ways, from 0 to 180, whichever comes first. For 10,
    // 0 and 0, 5 the cross product is 50 and the dot product 0, which makes 90.
    return std::abs(std::atan2(cross(way, other), dot(way, other))) * 180 / std::numbers::pi;
  }

  /// Whether somebody could see and would measure that.
  bool measureOnPlane(Figure& figure) {
    const double truth = truthOf(figure);
    const bool isAngle = figure.tool == cmd::angularDimensionTool;
    // This also keeps out ways without length, by which aside() would divide.
    if (isAngle ? !(truth > 10 && truth < 170) : truth < 2) return false;
    // One end is enough to ask, since the plates of a figure share their plane.
    const EDrawingPlane lies = plates_[figure.ends.front().plate].lies;
    // On a front that lies as the page does, free lines can't tell where they were drawn, and what
    // runs across looks like depth.
    const auto runsAcross = [&](const Spot& end) {
      const RealPoint way = onPlane(end) - onPlane(figure.ends[0]);
      // A slope within 0.01 of 1 or -1 counts. The first end compared with itself has no way
      // across and drops out before the division.
      return way.x != 0 && std::abs(std::abs(way.y / way.x) - 1) < 0.01;
    };
    const bool tells =
        !planeOf(lies).IsIdentity() || (std::ranges::none_of(plates_, &Plate::isOfFreeLines) &&
                                        std::ranges::none_of(figure.ends, runsAcross));
    const bool isAnyInUse = hand.number(2);
    const int any = hand.number(4);
    // Where the drawing can't tell, the plane of the plate itself is used. The value is an index
    // into the commands below, whose order has to be that of EDrawingPlane.
    const int inUse = isAnyInUse && tells ? any : int(lies);
    constexpr UINT planes[] = {cmd::flatPlane, cmd::planeXY, cmd::planeZY, cmd::planeXZ};
    EXPECT_TRUE(program->command(planes[inUse]));

    const RealPoint from = onPlane(figure.ends[0]), way = onPlane(figure.ends[1]) - from;
    const auto aside = [](RealPoint way) { return way * (15 / length(way)); };
    // The words of an angle go 15 along both of its sides, and so between them. Those of a length
    // go 15 off its middle at right angles: from 0, 0 to 60, 0 they are put at 30, -15.
    const RealPoint words = isAngle ? from + aside(way) + aside(onPlane(figure.ends[2]) - from)
                                    : from + way * 0.5 + aside({way.y, -way.x});
    std::vector<RealPoint> places;
    for (const Spot& each : figure.ends) places.push_back(onPage(each));
    const RealPoint wordsOnPage = planeOf(lies).GetMatrix().map(words * mm);
    const auto unmarked = figure.isUnseen ? std::optional(places[0]) : std::nullopt;
    figure.dimension = measure(figure.tool, places, wordsOnPage, unmarked);
    if (!figure.dimension) return false;
    expectTrue(figure, "with plane " + std::to_string(inUse));
    return true;
  }

  // Works out the truth anew at each call, so a plate's corner must be where its parts are at that
  // moment.
  void expectTrue(const Figure& figure, const std::string& when) {
    const RealPoint from = onPlane(figure.ends[0]), to = onPlane(figure.ends[1]);
    EXPECT_NEAR(figureOf(figure.dimension), truthOf(figure), 0.011)
        << drawn_ << ", tool " << figure.tool << " from " << from.x << ", " << from.y << " to "
        << to.x << ", " << to.y << " " << when << ", pixels of " << hand.pixel() / mm;
  }

  void moveAndTurn(Plate& plate, const std::vector<Figure>& figures) {
    // The way down is at least 13 and the way across at most 12, so the move never runs at 45
    // degrees.
    const double right = hand.between(1, 12), up = -hand.between(13, 20);
    const RealPoint way{right, up};
    const CDrawingPlane plane = planeOf(plate.lies);
    // With that plane in use: on the page it can look like a way up.
    EXPECT_TRUE(LogDistortMove({drawing(), drawing().handles(plate.parts)},
                               rounded(plane.GetMatrix().map(way * mm)), false, plane.GetMatrix()));
    // The expected sizes follow the move. A second plate moved 5 to the right makes a level
    // distance of 70 from the first one 75, while figures within a plate stay. The corner and the
    // drawing are both put back before the turn.
    plate.corner = plate.corner + way;
    for (const Figure& each : figures) expectTrue(each, "moved");
    plate.corner = plate.corner - way;
    (void)drawing().GetTransactionMgr()->Undo();

    // Plates on one plane turn together, which keeps the distances between them. The figures are
    // held against the sizes from before the turn, level and upright ones included.
    std::vector<NodeId> all;
    for (const Plate& each : plates_)
      if (each.lies == plate.lies) all.insert(all.end(), each.parts.begin(), each.parts.end());
    const int angle = hand.oneOf(std::vector{15, 30, 45, 90, 180});
    EXPECT_TRUE(LogDistortProjectedRotate({drawing(), drawing().handles(all)},
                                          document::MeasuringGround(plane),
                                          angle * angleUnitsPerDegree, {}));
    for (const Figure& each : figures) expectTrue(each, "turned by " + std::to_string(angle));
    (void)drawing().GetTransactionMgr()->Undo();
  }

  std::vector<Plate> plates_;
  std::string drawn_;
  // isProjected_ is chosen anew for each plate, the others hold for a whole round.
  bool isBox_ = false, areApart_ = false, isProjected_ = false, isFilled_ = false;
};

}  // namespace

// Each round builds plates, tries twenty figures, then moves and turns each plate with the figures
// in place. Tries that can't be measured are passed over, so a round may follow fewer than twenty.
TEST_P(PlaneWalk, TellsTrueSizes) {
  drawing().GetDocPrefs()->SetSnapToGrid(false);
  for (int round = 0; round < 10; ++round) {
    isFilled_ = round % 2;
    build();
    std::vector<Figure> figures;
    for (int i = 0; i < 20; ++i) {
      Figure figure = choose();
      if (figure.ends.empty() || !measureOnPlane(figure)) continue;
      // Where plates touch, a corner can be that of either.
      if (areApart_ || figure.ends[0].plate == figure.ends[1].plate) figures.push_back(figure);
    }
    for (Plate& each : plates_) moveAndTurn(each, figures);
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, PlaneWalk, seeds(2));
INSTANTIATE_TEST_SUITE_P(AllProjections, PlaneWalk, testing::Values(1001));
