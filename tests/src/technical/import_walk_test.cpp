// Whatever program a part comes from, and whatever is made of it here, it is as large as it says.
#include <bit>
#include <numbers>

#include "base/Files.h"
#include "document/DocumentData.h"
#include "document/Pick.h"
#include "document/operations/Arranging.h"
#include "document/operations/Objects.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Shaping.h"
#include "geometry/Arcs.h"
#include "module/display/RulerUnits.h"
#include "module/filters/Importing.h"
#include "module/technical/W3DImport.h"
#include "src/technical/MeasuringHand.h"

namespace {

/// Places and sizes are told in millimetres on the paper, with up upwards.
class ImportWalk : public MeasuringHand {
 protected:
  /// A line, or a quarter of a circle to the left; a whole one has its ends in its middle.
  struct Stroke {
    RealPoint from, to;
    double radius = 0;
    bool isSide = false;
    // Holds only for a quarter that runs from the lowest point to the rightmost one: from (45, 0)
    // to (50, 5) it gives (45, 5). With both ends alike it gives that same place, the middle of a
    // whole circle.
    RealPoint middle() const { return {from.x, to.y}; }
    bool isCircle() const { return radius > 0 && length(to - from) == 0; }
  };
  /// A plate with a round corner and one cut off, and with holes.
  struct Plate {
    // Runs counterclockwise from the lower left. With a round corner the second stroke is its arc;
    // without one the arc is left out and the second stroke is the right side with radius 0. By
    // that choose tells the two kinds of plate apart.
    std::vector<Stroke> outline;
    std::vector<RealPoint> holes;
    // Of the holes. The round corner keeps its own radius in its stroke.
    double radius;
    /// Also those that the round corner would have.
    std::vector<RealPoint> corners;
  };
  /// What is clicked.
  struct Measure {
    std::string what;
    UINT tool;
    std::vector<RealPoint> places;
  };

  Plate plateAt(double left) {
    const double right = left + hand.between(35, 80), top = hand.between(35, 60);
    const double across = hand.between(5, 12), up = hand.between(5, 12);
    const double round = hand.oneOf(std::vector{0, 0, 0, 3, 5, 8});
    // With left 0, right 50, top 40, round 5, across 6 and up 8 these are (0, 0), (45, 0), (50,
    // 5), (50, 32), (44, 40) and (0, 40). With round 0 the second and third are one place, so no
    // stroke is made between them.
    const std::vector<RealPoint> ends{{left, 0},         {right - round, 0},    {right, round},
                                      {right, top - up}, {right - across, top}, {left, top}};
    Plate plate{.radius = hand.between(4, 10) / 2.0, .corners = ends};
    for (std::size_t i = 0; i < ends.size(); ++i)
      if (i != 1 || round > 0)
        plate.outline.push_back({ends[i], ends[(i + 1) % ends.size()], i == 1 ? round : 0, true});
    // Six ends become five corners: the start of the arc goes, and its end is pulled down to y =
    // 0, which makes the sharp corner. From then on 0 is lower left, 1 lower right, 2 and 3 are
    // the ends of the cut, and 4 is upper left. choose relies on these numbers.
    plate.corners.erase(plate.corners.begin() + 1);
    plate.corners[1].y = 0;
    const double level = hand.between(12, int(top - up) - 6);
    plate.holes = {{left + 9, level}, {right - 12, hand.between(0, 1) ? level : 12}};
    return plate;
  }

  /// All that is seen.
  std::vector<Stroke> strokes() const {
    std::vector<Stroke> all;
    for (const Plate& plate : plates_) {
      all.insert(all.end(), plate.outline.begin(), plate.outline.end());
      for (const RealPoint hole : plate.holes) {
        all.push_back({hole, hole, plate.radius});
        if (!hasAxes_) continue;
        // A cross that reaches 1.5 beyond the rim. At the largest radius of 5 that makes 6.5, less
        // than the 9 and 12 from the holes to the sides, so the box of the part stays that of its
        // outlines, as build expects.
        for (const RealPoint way : {RealPoint{plate.radius + 1.5, 0}, {0, plate.radius + 1.5}})
          all.push_back({hole - way, hole + way});
      }
    }
    return all;
  }

  /// Each line on its own, or outlines as a whole.
  std::string svg(bool isWhole) const {
    const auto numbers = [](std::initializer_list<double> all) {
      std::string text;
      for (const double each : all) text += std::to_string(each) + " ";
      return text;
    };
    // SVG counts y downwards, so each y is negated. The last of the three zeros is the sweep flag,
    // which then asks for the arc that looks counterclockwise on the page.
    const auto lineTo = [&](const Stroke& side) {
      return (side.radius > 0 ? "A" + numbers({side.radius, side.radius}) + "0 0 0 " : "L") +
             numbers({side.to.x, -side.to.y});
    };
    // The view box of 400 units fills 400 mm, so one unit is one millimetre on the paper. Unlike
    // in dxf, nothing is multiplied by the scale.
    std::string text =
        "<svg xmlns='http://www.w3.org/2000/svg' width='400mm' height='400mm' "
        "viewBox='0 -400 400 400' fill='none' stroke='black' stroke-width='0.2'>";
    for (const Plate& plate : plates_) {
      std::string outline = "M" + numbers({plate.outline[0].from.x, 0});
      for (const Stroke& side : plate.outline) outline += lineTo(side);
      if (hasFaces_) text += "<path stroke='none' fill='#cde' d='" + outline + "z'/>";
      if (isWhole) text += "<path d='" + outline + "z'/>";
    }
    for (const Stroke& each : strokes()) {
      if (each.isCircle())
        text += "<circle cx='" + std::to_string(each.from.x) + "' cy='" +
                std::to_string(-each.from.y) + "' r='" + std::to_string(each.radius) + "'/>";
      else if (!isWhole || !each.isSide)
        text += "<path d='M" + numbers({each.from.x, -each.from.y}) + lineTo(each) + "'/>";
    }
    return text + "</svg>";
  }

  /// In true size. As a block it is inserted.
  std::string dxf(bool isWhole, bool isBlock) const {
    const auto pair = [](int code, double value) {
      return std::to_string(code) + "\n" + std::to_string(value) + "\n";
    };
    // The codes for x and y of a point lie 10 apart: 10 and 20, or 11 and 21 for the other end of
    // a line. Places are kept in millimetres on the paper, so at 1:50 a width of 40 is written as
    // 2000.
    const auto place = [&](int code, RealPoint point) {
      return pair(code, point.x * scale_) + pair(code + 10, point.y * scale_);
    };
    std::string parts;
    for (const Plate& plate : plates_) {
      if (!isWhole) continue;
      parts += "0\nLWPOLYLINE\n8\n0\n90\n" + std::to_string(plate.outline.size()) + "\n70\n1\n";
      // A vertex carries the bulge of the side that begins there, the tangent of a quarter of its
      // angle. For 90 degrees that is tan 22.5 = 0.414, and above zero it means counterclockwise.
      for (const Stroke& side : plate.outline)
        parts += place(10, side.from) + (side.radius > 0 ? pair(42, std::sqrt(2) - 1) : "");
    }
    // An ARC runs counterclockwise from its first angle to its second. From 270 to 0 degrees it
    // goes from right below the middle to the right of it, the same quarter that the bulge gives
    // in an outline.
    for (const Stroke& each : strokes()) {
      if (each.isCircle())
        parts += "0\nCIRCLE\n8\n0\n" + place(10, each.from) + pair(40, each.radius * scale_);
      else if (isWhole && each.isSide)
        continue;
      else if (each.radius > 0)
        parts += "0\nARC\n8\n0\n" + place(10, each.middle()) + pair(40, each.radius * scale_) +
                 pair(50, 270) + pair(51, 0);
      else
        parts += "0\nLINE\n8\n0\n" + place(10, each.from) + place(11, each.to);
    }
    const std::string header = "0\nSECTION\n2\nHEADER\n9\n$INSUNITS\n70\n4\n0\nENDSEC\n";
    const std::string blocks = "0\nSECTION\n2\nBLOCKS\n0\nBLOCK\n2\nPlate\n10\n0\n20\n0\n" + parts +
                               "0\nENDBLK\n0\nENDSEC\n";
    return header + (isBlock ? blocks : "") + "0\nSECTION\n2\nENTITIES\n" +
           (isBlock ? "0\nINSERT\n8\n0\n2\nPlate\n10\n0\n20\n0\n" : parts) + "0\nENDSEC\n0\nEOF\n";
  }

  // The choices come before the file is written, since svg and dxf read plates_, hasAxes_ and
  // hasFaces_. A failed ASSERT leaves only this method, so the test has to ask for fatal failures
  // after the call.
  void build() {
    plates_ = {plateAt(0)};
    if (hand.between(0, 1))
      plates_.push_back(plateAt(plates_[0].corners[1].x + hand.between(0, 1) * 12));
    hasAxes_ = hand.between(0, 1);
    // Of the six numbers -2, -1 and 0 all give the flat plane. The result picks the command, the
    // value of EDrawingPlane and the words in form_, so these must keep the same order.
    const int plane = std::max(0, hand.between(-2, 3));
    constexpr UINT planes[] = {cmd::flatPlane, cmd::planeXY, cmd::planeZY, cmd::planeXZ};
    ASSERT_TRUE(program->command(planes[plane]));
    plane_ = planeOf(EDrawingPlane(plane));
    // 0 and 1 are SVG, the others DXF, and only SVG gets faces. For SVG the number itself is
    // handed on as isWhole.
    const int form = hand.between(0, 4);
    hasFaces_ = form < 2 && hand.between(0, 1);
    form_ = std::vector{"SVG lines", "SVG outline", "DXF lines", "DXF outline", "DXF block"}[form];
    if (hasFaces_) form_ += " on faces";
    if (hasAxes_) form_ += " with axes";
    form_ += std::vector{"", " on the front", " on the side", " on the top"}[plane];
    const std::string path = program->home() / (form < 2 ? "part.svg" : "part.dxf");
    ASSERT_TRUE(replaceFile(path, form < 2 ? svg(form) : dxf(form == 3, form == 4)));
    const auto imported =
        ImportFileIntoDocument(&drawing(), path, {.asksForPages = false}, Point());
    ASSERT_TRUE(imported) << imported.reason();
    ASSERT_FALSE(imported->objects.empty());
    // The middle came to the middle of the page.
    RealPoint most;
    // The part begins at (0, 0) and its outlines end once in each of their corners, so the largest
    // ends give its box. If they are (80, 60), the middle is (40, 30).
    for (const Stroke& each : strokes())
      most = {std::max(most.x, each.to.x), std::max(most.y, each.to.y)};
    middle_ = most * 0.5;
    prepare(imported->objects);
  }

  /// What is made of it here.
  void prepare(document::Nodes objects) {
    part_ = 0;
    const int what = hand.between(0, 5);
    form_ += std::vector{"", "", " in groups", " as symbol", " cloned", " combined"}[what];
    const auto group = [&] {
      if (const auto whole = LogGroup({drawing(), objects})) objects = {*whole};
    };
    // Later part() hands on a single object, so several are grouped whatever is made of them. In
    // groups it happens twice, which puts one group into another.
    if (what == 2 || objects.size() > 1) group();
    if (what == 2) group();
    if (what == 3) EXPECT_TRUE(LogSymbolCreate({drawing(), objects}, "Part"));
    if (what == 4) {
      // The clone is what is measured and changed from here on. Two plates are at most 80 + 12 +
      // 80 = 172 wide, so 200 sets it clear of the original. Taking 200 from middle_.x makes
      // onPage aim at the clone.
      EXPECT_TRUE(
          LogClone({drawing(), objects}, rounded(plane_.GetMatrix().mapVector({200.0 * mm, 0.0}))));
      part_ = 1;
      middle_.x -= 200;
    }
    if (what == 5) {
      const auto lines = LogUngroupAll({drawing(), objects});
      EXPECT_TRUE(lines && LogCombine({drawing(), *lines}));
    }
    program->settle();
    // Comes last because cloning shifts middle_, from which the seen lines get their places.
    seeStrokes();
  }

  // The middle goes to the origin, millimetres become units of the page, and then the plane is
  // applied. seeStrokes chains its matrices in the same order; if the two differed, the places to
  // click would lie off the lines that are said to be seen.
  RealPoint onPage(RealPoint place) const { return plane_.GetMatrix().map((place - middle_) * mm); }

  void seeStrokes() {
    const Matrix place =
        then(then(Matrix::translation(-middle_.x, -middle_.y), Matrix::scaling(mm, mm)),
             plane_.GetMatrix());
    for (const Stroke& each : strokes()) {
      SeenLine line;
      if (each.isCircle())
        geometry::appendArc(line, each.from + RealPoint{each.radius, 0}, each.from,
                            2 * std::numbers::pi);
      else if (each.radius > 0)
        geometry::appendArc(line, each.from, each.middle(), std::numbers::pi / 2);
      else
        line.push_back(geometry::Segment::line(each.from, each.to));
      for (geometry::Segment& part : line) part = part.mapped(place);
      seen.push_back(std::move(line));
    }
  }

  Measure choose(const Plate& plate) {
    constexpr UINT tools[] = {cmd::horizontalDimensionTool, cmd::verticalDimensionTool,
                              cmd::slantedDimensionTool};
    const UINT tool = tools[hand.between(0, 2)];
    const bool isRound = plate.outline[1].radius > 0;
    // Where a round one would be, nothing is seen.
    const std::size_t first = std::size_t(isRound ? hand.between(2, 4) : hand.between(0, 4));
    // With a round corner first is 2 to 4 and the sum reaches at most 5, which wraps to 0, so
    // corner 1 is never chosen: from 3 it goes to 4 or 0. Otherwise 1 to 4 steps lead to any
    // corner but the same one.
    const std::size_t next =
        std::size_t(isRound ? hand.between(1, 5 - int(first)) : hand.between(1, 4));
    const RealPoint corner = plate.corners[first], other = plate.corners[(first + next) % 5];
    const RealPoint hole = hand.oneOf(plate.holes);
    const double left = plate.corners[0].x, right = plate.corners[1].x, top = plate.corners[4].y;
    const RealPoint cut = plate.corners[2];
    switch (hand.between(0, 8)) {
      case 0:
      case 1:
        return {"corners", tool, {corner, other}};
      case 2: {
        const RealPoint way =
            hand.between(0, 1) ? RealPoint{plate.radius, 0} : RealPoint{0, plate.radius};
        return {"diameter", cmd::slantedDimensionTool, {hole - way, hole + way}};
      }
      case 3:
        return {"holes", tool, {plate.holes[0], hand.oneOf(plates_).holes[1]}};
      case 4:
        return {"hole to corner", tool, {corner, hole}};
      case 5: {
        // The largest rounding is 8 and cut.y is the lower end of the cut, so from 10 up both
        // places lie on straight sides. Though their heights differ, the horizontal tool has to
        // tell the plain width.
        const double from = hand.between(10, int(top) - 5), to = hand.between(10, int(cut.y) - 2);
        return {"side to side", cmd::horizontalDimensionTool, {{left, from}, {right, to}}};
      }
      case 6:
        return {"hole to side", cmd::slantedDimensionTool, {hole, {left, hole.y}}};
      case 7: {
        // Both places alike make a size of 0, which the test passes over before anything is drawn.
        if (!isRound) return {"nothing", tool, {hole, hole}};
        const Stroke& round = plate.outline[1];
        // The point halfway along the arc, at 315 degrees. For a radius of 5 it lies 3.54 to the
        // right of the middle and 3.54 below it.
        const RealPoint way{round.radius * std::sqrt(0.5), -round.radius * std::sqrt(0.5)};
        return {"radius", cmd::slantedDimensionTool, {round.middle() + way, round.middle()}};
      }
      default:
        if (isRound) return {"nothing", tool, {hole, hole}};
        return {"angle",
                cmd::angularDimensionTool,
                {corner, plate.corners[(first + 4) % 5], plate.corners[(first + 1) % 5]}};
    }
  }

  /// What it says once the part has been stretched.
  double sizeOf(const Measure& wanted, double across, double up) const {
    const auto way = [&](std::size_t place) {
      const RealPoint all = wanted.places[place] - wanted.places[0];
      return RealPoint{all.x * across, all.y * up};
    };
    const RealPoint to = way(1);
    // The apex comes first, and the legs are stretched before the angle is taken. Legs (10, 0) and
    // (10, 10) enclose 45 degrees, but 3 across and 1.5 up leave 26.57. Scale and unit don't
    // matter to an angle.
    if (wanted.tool == cmd::angularDimensionTool)
      return std::acos(dot(to, way(2)) / length(to) / length(way(2))) * 180 / std::numbers::pi;
    const double size = wanted.tool == cmd::horizontalDimensionTool ? std::abs(to.x)
                        : wanted.tool == cmd::verticalDimensionTool ? std::abs(to.y)
                                                                    : length(to);
    // Millimetres on the paper become true ones and then the unit of the rulers: 40 at 1:50 is
    // 2000, or 78.74 in inches.
    return size * scale_ / perUnit_;
  }

  /// Nothing where he can't come near enough to tell apart what he sees.
  document::NodeId draw(const Measure& wanted) {
    std::vector<RealPoint> places;
    for (const RealPoint place : wanted.places) places.push_back(onPage(place));
    RealPoint words = onPage((wanted.places[0] + wanted.places[1]) * 0.5 + RealPoint{3, 4});
    if (places.size() > 2) {
      words = places[0];
      for (const std::size_t leg : {1, 2}) {
        const RealPoint way = places[leg] - places[0];
        words = words + way * (8.0 * mm / length(way));
      }
    }
    // No stroke passes through the middle of a round corner, so measure is told of that place
    // separately.
    const auto unmarked = wanted.what == "radius" ? std::optional(places[1]) : std::nullopt;
    return measure(wanted.tool, places, words, unmarked);
  }

  // across and up count from when the dimensions were drawn, not from the last change. A dimension
  // that tells a wrong size is dropped after its report, so that later checks don't repeat the
  // same fault.
  void check(const char* when, double across = 1, double up = 1) {
    std::erase_if(measured_, [&](const auto& each) {
      const auto& [dimension, wanted] = each;
      // Stretched unevenly, the corner is no longer part of a circle and has no single radius.
      if (wanted.what == "radius" && across != up) return true;
      const double figure = figureOf(dimension);
      const double size = sizeOf(wanted, across, up);
      // Files and drawings round their places.
      const double slack = 0.0051 + 0.0015 * scale_;
      const bool isTrue = std::abs(figure - size) < slack;
      std::ostringstream told;
      told << wanted.what << "; " << when << "; " << form_ << "; " << figure << " for " << size
           << "; 1:" << scale_ << " in round " << round_ << "; pixel " << hand.pixel() / mm
           << " at";
      for (const RealPoint place : wanted.places) told << " " << place.x << "," << place.y;
      EXPECT_TRUE(isTrue) << told.str();
      return !isTrue;
    });
  }

  document::Subject part() {
    const auto all = document::editableObjects(drawing().version());
    return {drawing(), {drawing().handle(all[std::size_t(part_)]->id)}};
  }

  void openAgain() {
    const auto numbers = reopen();
    // reopen gives the new number for each old one. Without this the next check would ask for
    // dimensions by numbers from before.
    for (auto& each : measured_) each.first = numbers.at(each.first);
  }

  std::vector<Plate> plates_;
  /// By its place among all that lie on the page.
  int part_ = 0;
  RealPoint middle_;
  CDrawingPlane plane_;
  double scale_ = 1, perUnit_ = 1;
  bool hasAxes_ = false, hasFaces_ = false;
  std::vector<std::pair<document::NodeId, Measure>> measured_;
  std::string form_;
  int round_ = 0;
};

/// Blocks on one another, as CAD programs write them, drawn in the projection of the drawing. From
/// below they hang from one another.
class ModelWalk : public MeasuringHand {
 protected:
  /// To the side that is seen, to the back, and up or down to the end that is seen, in millimetres
  /// on the paper.
  using Place = std::array<double, 3>;
  struct Block {
    Place from, to;
    // Each bit picks an end on one axis: 1 for the side, 2 for the depth, 4 for the height. Corner
    // 5 is thus at the far side, in front and at the far height. An edge joins two corners exactly
    // when they differ in one bit.
    Place corner(int number) const {
      return {(number & 1 ? to : from)[0], (number & 2 ? to : from)[1],
              (number & 4 ? to : from)[2]};
    }
  };

  std::string dxf() const {
    constexpr int faces[6][4] = {{0, 2, 3, 1}, {4, 5, 7, 6}, {0, 1, 5, 4},
                                 {1, 3, 7, 5}, {3, 2, 6, 7}, {2, 0, 4, 6}};
    std::string dxf = "0\nSECTION\n2\nENTITIES\n";
    const auto pair = [&](int code, auto value) {
      dxf += std::to_string(code) + "\n" + std::to_string(value) + "\n";
    };
    for (const Block& block : blocks_) {
      dxf += "0\nMESH\n8\n0\n92\n8\n";
      for (int i = 0; i < 8; ++i)
        for (int axis = 0; axis < 3; ++axis)
          pair(10 + 10 * axis, block.corner(i)[axis] * ways_[axis] * scale_);
      // The length of the list of faces: six of them, each with its count and four corners, make 6
      // * 5 = 30.
      pair(93, 30);
      for (const auto& face : faces) {
        pair(90, 4);
        for (const int corner : face) pair(90, corner);
      }
    }
    return dxf + "0\nENDSEC\n0\nEOF\n";
  }

  RealPoint onPage(const Place& place) const {
    return (right_ * place[0] + back_ * place[1] + up_ * place[2]) * mm + zero_;
  }

  void build() {
    if (hand.knowsAllProjections) hand.chooseAnyProjection();
    const RealPoint near = profile().wayToViewer();
    ways_ = {near.x > 0 ? -1.0 : 1, 1, near.y > 0 ? -1.0 : 1};
    const double width = hand.between(40, 80), depth = hand.between(40, 80),
                 height = hand.between(8, 25);
    const double left = hand.between(6, 15), front = hand.between(6, 15);
    // The second block stands on the first and keeps at least 6 from its sides. At the narrowest
    // it is still 40 - 12 - 15 = 13 wide.
    blocks_ = {
        {{0, 0, 0}, {width, depth, height}},
        {{left, front, height},
         {width - hand.between(6, 12), depth - hand.between(6, 12), height + hand.between(8, 30)}}};
    const std::string path = program->home() / "model.dxf";
    ASSERT_TRUE(replaceFile(path, dxf()));
    technical::ImportModels({.files = {path}, .profile = profile(), .scale = scale_});
    program->view().ZoomMgr()->ZoomToRect(Rect::between(at(-90, -90), at(90, 90)));
    hand.click({0, 0});
    ASSERT_EQ(drawing().TreeMgr()->NumSelected(), 1u);
    const Matrix plane = planeOf(EDrawingPlane::xy).GetMatrix();
    right_ = plane.mapVector({ways_[0], 0});
    up_ = plane.mapVector({0, ways_[2]});
    back_ = near * -1;
    // onPage is used below to find the box, so the shift of the round before must be gone by then.
    zero_ = {};
    geometry::Box all;
    for (const Block& block : blocks_)
      for (int i = 0; i < 8; ++i) all.include(onPage(block.corner(i)));
    // The middle of the model as it lies on the page, less the middle worked out without a shift,
    // is where its zero has come to lie.
    zero_ = RealPoint(drawing().GetSelectionInfo().facts().box.centre()) -
            RealPoint{all.left + all.right, all.bottom + all.top} * 0.5;
    // Only the end with the bit set draws an edge, towards the one without it, so each of the 12
    // edges of a block is entered once.
    for (const Block& block : blocks_)
      for (int i = 0; i < 8; ++i)
        for (const int axis : {1, 2, 4})
          if (i & axis)
            seen.push_back(
                {geometry::Segment::line(onPage(block.corner(i)), onPage(block.corner(i ^ axis)))});
  }

  /// From corner to corner of a face that is seen.
  void measureFace() {
    struct Face {
      UINT plane;
      std::vector<int> corners;
      /// By which bit corners differ that lie beside one another.
      int across;
    };
    const Face face = hand.oneOf(std::vector<Face>{{cmd::planeXY, {0, 1, 4, 5}, 1},
                                                   {cmd::planeZY, {1, 3, 5, 7}, 2},
                                                   {cmd::planeXZ, {4, 5, 7}, 1}});
    ASSERT_TRUE(program->command(face.plane));
    const Block& block = hand.oneOf(blocks_);
    // The bits in which the corners differ. 1 and 3 give 2, an edge along the depth; 1 and 7 give
    // 6, a diagonal, for which the slanted tool is taken; the same corner twice gives 0 and
    // nothing is measured.
    const int from = hand.oneOf(face.corners), to = hand.oneOf(face.corners), way = from ^ to;
    if (way == 0) return;
    const Place start = block.corner(from), end = block.corner(to);
    const bool isEdge = std::has_single_bit(unsigned(way));
    // Also by who has chosen no plane.
    const bool isFlat = hand.knowsAllProjections && isEdge && hand.number(3) == 0;
    if (isFlat) ASSERT_TRUE(program->command(cmd::flatPlane));
    const UINT tool = !isEdge || isFlat    ? cmd::slantedDimensionTool
                      : way == face.across ? cmd::horizontalDimensionTool
                                           : cmd::verticalDimensionTool;
    const document::NodeId dimension =
        measure(tool, {onPage(start), onPage(end)},
                (onPage(start) + onPage(end)) * 0.5 + RealPoint{3.0 * mm, -4.0 * mm});
    if (!dimension) return;
    // Reckoned in the model rather than on the page, where the depth can be drawn shorter than it
    // is.
    const double size =
        std::hypot(end[0] - start[0], end[1] - start[1], end[2] - start[2]) * scale_;
    // The shorter depth is shown, the more rounding tells there.
    EXPECT_NEAR(figureOf(dimension), size, 0.0051 + 0.0015 * scale_ / profile().zScale)
        << "from corner " << from << " to " << to << " of block " << &block - &blocks_[0] << ", "
        << profile().GetName() << (isFlat ? " while drawing flat" : "");
  }

  std::vector<Block> blocks_;
  /// -1 where they run to the left or down.
  Place ways_{1, 1, 1};
  RealPoint right_, back_, up_, zero_;
  double scale_ = 1;
};

}  // namespace

TEST_P(ImportWalk, TellsHowLargePartsFromElsewhereAre) {
  for (round_ = 0; round_ < 20; ++round_) {
    drawing().GetDocPrefs()->SetSnapToGrid(false);
    const bool isInInches = hand.between(0, 3) == 0;
    const Unit unit = isInInches ? Unit::inch : Unit::millimetre;
    perUnit_ = isInInches ? 25.4 : 1;
    scale_ = hand.oneOf(std::vector{1.0, 50.0, 0.5});
    // Scale and units are set before build because dxf multiplies by the scale, and sizeOf reckons
    // with both.
    ASSERT_TRUE(setDrawingScale(drawing(), scale_));
    setRulerUnits(drawing(), unit, unit);
    build();
    ASSERT_FALSE(HasFatalFailure());
    measured_.clear();
    for (int i = 0; i < 5; ++i) {
      const Measure wanted = choose(hand.oneOf(plates_));
      // Leaves out what has no extent for its tool, such as two holes at the same level measured
      // vertically.
      if (sizeOf(wanted, 1, 1) < 0.01) continue;
      const document::NodeId dimension = draw(wanted);
      if (dimension) measured_.emplace_back(dimension, wanted);
    }
    check("drawn");
    if (hand.between(0, 2) == 0) openAgain();
    ASSERT_FALSE(HasFatalFailure());
    // Only the part is handed to each change; the dimensions have to follow by themselves.
    EXPECT_TRUE(LogDistortMove(part(), {30 * mm, 20 * mm}));
    check("moved");
    EXPECT_TRUE(LogDistortProjectedStretch(part(), plane_, 1.5, 1.5));
    check("grown", 1.5, 1.5);
    EXPECT_TRUE(LogDistortProjectedStretch(part(), plane_, 2, 1));
    // Twice across on top of the earlier 1.5 makes 3, while upwards 1.5 remains.
    check("stretched", 3, 1.5);
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, ImportWalk, seeds(2));

TEST_P(ModelWalk, TellsHowLargeTheBlocksOfAModelAre) {
  program->app().GetAppPrefs().SetMultiThreading(false);
  drawing().GetDocPrefs()->SetSnapToGrid(false);
  for (int round = 0; round < 6; ++round) {
    scale_ = hand.oneOf(std::vector{1.0, 50.0, 0.5});
    ASSERT_TRUE(setDrawingScale(drawing(), scale_));
    build();
    ASSERT_FALSE(HasFatalFailure());
    for (int i = 0; i < 10; ++i) measureFace();
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, ModelWalk, seeds(1));
INSTANTIATE_TEST_SUITE_P(AllProjections, ModelWalk, testing::Values(1001));
