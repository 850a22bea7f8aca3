// Angles between two parts stay true, whatever becomes of either: they are moved apart, turned,
// mirrored and stretched, with their angle or without it. Some are extruded.
#include "base/Directions.h"
#include "document/MeasuringGround.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Curves.h"
#include "src/technical/MeasuredLines.h"
#include "src/technical/MeasuringHand.h"

namespace {

using document::NodeId;

/// Places and sizes are told in millimetres on the plane.
class AngleWalk : public MeasuringHand {
 protected:
  /// A side that leads away from the corner of the angle, by the numbers of its nodes.
  struct Leg {
    // Nodes are kept by number, not by place, since changes move and mirror the parts; wayOf looks
    // the places up anew at each call.
    NodeId part;
    std::size_t from, to;
  };

  RealPoint onPage(RealPoint place) const { return plane_.GetMatrix().map(place * mm); }

  /// Its lower side is the leg.
  Leg addBar(double size, double thick, double degrees, RealPoint corner, bool isAbove) {
    const Matrix turn = Matrix::rotation(degrees);
    // The bar spans 0 to thick across its leg. With isAbove it starts at the corner; otherwise it
    // is set back by its thickness, so a beam 7 thick reaches from -7 to 0 and its upper side is
    // the leg.
    const RealPoint low = corner - turn.mapVector({0.0, isAbove ? 0 : thick});
    const Matrix place =
        then(then(turn, Matrix::translation(low.x * mm, low.y * mm)), plane_.GetMatrix());
    const document::Recipe bar(document::RectangleRecipe{toUnit(size * mm), toUnit(thick * mm)});
    EXPECT_TRUE(
        tools::create(program->view(), tools::shapeOf(document::PathType::rectangle, bar, place)));
    const NodeId part = drawing().selection().first();
    see(node(part));
    if (hand.number(3) == 0) extrude(part, at(12, 9));
    // Nothing marks its middle, but the pointer keeps to that.
    const RealPoint middle = place.map(RealPoint{size, thick} * (mm / 2));
    seen.push_back({geometry::Segment::line(middle, middle)});
    // Finds the node that lies nearest to a place on the page, after the part's own
    // transformation, so nothing depends on the order in which a rectangle stores its nodes.
    const auto numberOf = [&](RealPoint there) {
      const std::vector<Point>& points = node(part).path->points;
      const auto away = [&](Point each) {
        return length(node(part).transformation.map(RealPoint(each)) - onPage(there));
      };
      return std::size_t(std::ranges::min_element(points, {}, away) - points.begin());
    };
    return {part, numberOf(corner), numberOf(corner + turn.mapVector({size, 0.0}))};
  }

  // Takes the projection out again, so that directions are compared as they lie on the plane and
  // not as they are seen on the page.
  RealPoint wayOf(const Leg& leg) {
    const document::Node& part = node(leg.part);
    const auto placeOf = [&](std::size_t number) {
      return part.transformation.map(RealPoint(part.path->points[number]));
    };
    return plane_.GetInverseMatrix().mapVector(placeOf(leg.to) - placeOf(leg.from));
  }
  // Worked out from the nodes alone, without asking the dimension: a beam at 0 and a strut at 60
  // degrees give 60. The absolute value keeps this right when both are mirrored.
  double truth() {
    const RealPoint one = wayOf(legs_[0]), other = wayOf(legs_[1]);
    return std::abs(degreesOf(one) - degreesOf(other));
  }

  /// A strut on a beam, or in its corner.
  NodeId build() {
    const double size = hand.between(40, 60), beam = hand.between(70, 100),
                 thick = hand.between(5, 9), angle = 5 * hand.between(5, 15);
    // At 0 the strut stands at the beam's end, otherwise further along it.
    const RealPoint corner{5. * hand.number(6), 0};
    const RealPoint ends[] = {{beam, 0}, corner + Matrix::rotation(angle).mapVector({size, 0.0})};
    legs_ = {addBar(beam, thick, 0, {}, false), addBar(size, thick, angle, corner, true)};
    std::vector<RealPoint> places{onPage(corner)};
    // The shares are taken from the corner on: with the corner at 20 and a beam of 80, one half is
    // at 50.
    for (const RealPoint end : ends)
      places.push_back(onPage(corner + (end - corner) * hand.oneOf(std::vector{0.5, 0.7, 1.0})));
    // The sum of both unit vectors halves the angle, so the dimension is laid between the legs. At
    // 60 degrees the sum is 1.73 long, which puts it about 14 mm from the corner.
    const RealPoint between = unit(ends[0] - corner) + unit(ends[1] - corner);
    done_ = "measured";
    return measure(cmd::angularDimensionTool, places, onPage(corner + between * 8));
  }

  // It has to return void, because ASSERT_TRUE leaves with a bare return.
  void change(NodeId angle) {
    const int which = hand.number(3), kind = hand.number(6);
    std::vector<NodeId> chosen{legs_[0].part, legs_[1].part};
    if (which < 2) chosen = {legs_[std::size_t(which)].part};
    if (hand.number(2)) chosen.push_back(angle);
    done_ += ", " + std::to_string(kind) + " of " + testing::PrintToString(chosen);
    const document::Subject objects(drawing(), drawing().handles(chosen));
    const document::MeasuringGround ground(plane_);
    const RealPoint way{1. * hand.between(-9, 9), 3.5};
    switch (kind) {
      case 0:
      case 1:
        // The difference of two mapped places drops the origin of the plane and leaves the mere
        // way.
        EXPECT_TRUE(LogDistortMove(objects, rounded(onPage(way) - onPage({}))));
        break;
      case 2:
        EXPECT_TRUE(LogDistortProjectedRotate(objects, ground, 8 * angleUnitsPerDegree,
                                              rounded(onPage(way))));
        break;
      case 3:
        // One alone would lead away from the angle.
        if (which == 2) EXPECT_TRUE(LogDistortProjectedStretch(objects, ground, 1, -1));
        break;
      case 4:
        if (which < 2) EXPECT_TRUE(LogDistortProjectedStretch(objects, ground, 1.2, 1));
        break;
      default:
        EXPECT_TRUE(LogObjectDelete(objects));
        // The parts have to come back under their old ids, since legs_ and the caller go on using
        // them.
        ASSERT_TRUE(program->command(cmd::undo));
    }
  }

  // Must be set before build, as onPage, addBar and wayOf all map through it.
  CDrawingPlane plane_;
  std::array<Leg, 2> legs_;
  /// For whoever looks for a fault.
  std::string done_;
};

}  // namespace

TEST_P(AngleWalk, TellsHowPartsLieToOneAnother) {
  drawing().GetDocPrefs()->SetSnapToGrid(false);
  for (int round = 0; round < 20; ++round) {
    if (hand.knowsAllProjections) hand.chooseAnyProjection();
    constexpr UINT planes[] = {cmd::flatPlane, cmd::planeXY, cmd::planeZY, cmd::planeXZ};
    // Negative numbers become 0, which makes the flat plane more frequent. The number serves as
    // index and as EDrawingPlane, so both have to keep the same order.
    const int plane = std::max(0, hand.between(-2, 3));
    ASSERT_TRUE(program->command(planes[plane]));
    plane_ = planeOf(EDrawingPlane(plane));
    const NodeId angle = build();
    for (int i = 0; i < 6 && angle; ++i) {
      // Checked before each change, so the first look is at the untouched angle. The truth is
      // taken anew, as a stretched part may really change its direction.
      ASSERT_NEAR(figureOf(angle), truth(), 0.03)
          << done_ << " on plane " << plane << ", " << profile().GetName();
      change(angle);
    }
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, AngleWalk, seeds(2));
INSTANTIATE_TEST_SUITE_P(AllProjections, AngleWalk, testing::Values(1001));
