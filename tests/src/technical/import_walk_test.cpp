// Whatever program a part comes from, and whatever is made of it here, it is as large as it says.
#include "base/Files.h"
#include "document/DocumentData.h"
#include "document/Pick.h"
#include "document/operations/Arranging.h"
#include "document/operations/Objects.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Shaping.h"
#include "geometry/Segment.h"
#include "harness/OpenDrawing.h"
#include "module/display/RulerUnits.h"
#include "module/filters/Importing.h"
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
    RealPoint middle() const { return {from.x, to.y}; }
    bool isCircle() const { return radius > 0 && length(to - from) == 0; }
  };
  /// A plate with a round corner and one cut off, and with holes.
  struct Plate {
    std::vector<Stroke> outline;
    std::vector<RealPoint> holes;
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

  int between(int least, int most) { return least + hand.number(most - least + 1); }

  Plate plateAt(double left) {
    const double right = left + between(35, 80), top = between(35, 60);
    const double across = between(5, 12), up = between(5, 12);
    const double round = hand.oneOf(std::vector{0, 0, 0, 3, 5, 8});
    const std::vector<RealPoint> ends{{left, 0},         {right - round, 0},    {right, round},
                                      {right, top - up}, {right - across, top}, {left, top}};
    Plate plate{.radius = between(4, 10) / 2.0, .corners = ends};
    for (std::size_t i = 0; i < ends.size(); ++i)
      if (i != 1 || round > 0)
        plate.outline.push_back({ends[i], ends[(i + 1) % ends.size()], i == 1 ? round : 0, true});
    plate.corners.erase(plate.corners.begin() + 1);
    plate.corners[1].y = 0;
    const double level = between(12, int(top - up) - 6);
    plate.holes = {{left + 9, level}, {right - 12, between(0, 1) ? level : 12}};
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
    const auto lineTo = [&](const Stroke& side) {
      return (side.radius > 0 ? "A" + numbers({side.radius, side.radius}) + "0 0 0 " : "L") +
             numbers({side.to.x, -side.to.y});
    };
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
    const auto place = [&](int code, RealPoint point) {
      return pair(code, point.x * scale_) + pair(code + 10, point.y * scale_);
    };
    std::string parts;
    for (const Plate& plate : plates_) {
      if (!isWhole) continue;
      parts += "0\nLWPOLYLINE\n8\n0\n90\n" + std::to_string(plate.outline.size()) + "\n70\n1\n";
      for (const Stroke& side : plate.outline)
        parts += place(10, side.from) + (side.radius > 0 ? pair(42, std::sqrt(2) - 1) : "");
    }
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

  void build() {
    plates_ = {plateAt(0)};
    if (between(0, 1)) plates_.push_back(plateAt(plates_[0].corners[1].x + between(0, 1) * 12));
    hasAxes_ = between(0, 1);
    const int form = between(0, 4);
    hasFaces_ = form < 2 && between(0, 1);
    form_ = std::vector{"SVG lines", "SVG outline", "DXF lines", "DXF outline", "DXF block"}[form];
    if (hasFaces_) form_ += " on faces";
    if (hasAxes_) form_ += " with axes";
    const std::string path = program->home() / (form < 2 ? "part.svg" : "part.dxf");
    ASSERT_TRUE(replaceFile(path, form < 2 ? svg(form) : dxf(form == 3, form == 4)));
    const auto imported =
        ImportFileIntoDocument(&drawing(), path, {.asksForPages = false}, Point());
    ASSERT_TRUE(imported) << imported.reason();
    ASSERT_FALSE(imported->objects.empty());
    // The middle came to the middle of the page.
    RealPoint most;
    for (const Stroke& each : strokes())
      most = {std::max(most.x, each.to.x), std::max(most.y, each.to.y)};
    middle_ = most * 0.5;
    prepare(imported->objects);
  }

  /// What is made of it here.
  void prepare(document::Nodes objects) {
    part_ = 0;
    const int what = between(0, 5);
    form_ += std::vector{"", "", " in groups", " as symbol", " cloned", " combined"}[what];
    if (what == 2 || objects.size() > 1) objects = {*LogGroup({drawing(), objects})};
    if (what == 2) objects = {*LogGroup({drawing(), objects})};
    if (what == 3) EXPECT_TRUE(LogSymbolCreate({drawing(), objects}, "Part"));
    if (what == 4) {
      EXPECT_TRUE(LogClone({drawing(), objects}, {200 * mm, 0}));
      part_ = 1;
      middle_.x -= 200;
    }
    if (what == 5) {
      const auto lines = LogUngroupAll({drawing(), objects});
      EXPECT_TRUE(lines && LogCombine({drawing(), *lines}));
    }
    program->settle();
  }

  RealPoint onPage(RealPoint place) const { return (place - middle_) * mm; }

  /// Whoever draws comes so near that he can tell apart what he sees.
  bool isClear(RealPoint place) const {
    const double least = 8 * hand.pixel() / mm;
    const auto isNear = [&](double distance) { return distance > 0.01 && distance < least; };
    const auto isFar = [&](const Stroke& each) {
      if (each.radius > 0 && isNear(std::abs(length(each.middle() - place) - each.radius)))
        return false;
      const double beside =
          each.radius > 0
              ? 0
              : length(geometry::Segment::line(each.from, each.to).nearest(place).point - place);
      return !isNear(beside) && !isNear(length(each.from - place)) &&
             !isNear(length(each.to - place));
    };
    return std::ranges::all_of(strokes(), isFar);
  }

  Measure choose(const Plate& plate) {
    constexpr UINT tools[] = {cmd::horizontalDimensionTool, cmd::verticalDimensionTool,
                              cmd::slantedDimensionTool};
    const UINT tool = tools[between(0, 2)];
    const bool isRound = plate.outline[1].radius > 0;
    // Where a round one would be, nothing is seen.
    const std::size_t first = std::size_t(isRound ? between(2, 4) : between(0, 4));
    const std::size_t next = std::size_t(isRound ? between(1, 5 - int(first)) : between(1, 4));
    const RealPoint corner = plate.corners[first], other = plate.corners[(first + next) % 5];
    const RealPoint hole = hand.oneOf(plate.holes);
    const double left = plate.corners[0].x, right = plate.corners[1].x, top = plate.corners[4].y;
    const RealPoint cut = plate.corners[2];
    switch (between(0, 8)) {
      case 0:
      case 1:
        return {"corners", tool, {corner, other}};
      case 2: {
        const RealPoint way =
            between(0, 1) ? RealPoint{plate.radius, 0} : RealPoint{0, plate.radius};
        return {"diameter", cmd::slantedDimensionTool, {hole - way, hole + way}};
      }
      case 3:
        return {"holes", tool, {plate.holes[0], hand.oneOf(plates_).holes[1]}};
      case 4:
        return {"hole to corner", tool, {corner, hole}};
      case 5: {
        const double from = between(10, int(top) - 5), to = between(10, int(cut.y) - 2);
        return {"side to side", cmd::horizontalDimensionTool, {{left, from}, {right, to}}};
      }
      case 6:
        return {"hole to side", cmd::slantedDimensionTool, {hole, {left, hole.y}}};
      case 7: {
        if (!isRound) return {"nothing", tool, {hole, hole}};
        const Stroke& round = plate.outline[1];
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
    if (wanted.tool == cmd::angularDimensionTool)
      return std::acos(dot(to, way(2)) / length(to) / length(way(2))) * 180 / std::numbers::pi;
    const double size = wanted.tool == cmd::horizontalDimensionTool ? std::abs(to.x)
                        : wanted.tool == cmd::verticalDimensionTool ? std::abs(to.y)
                                                                    : length(to);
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
    geometry::Box seen;
    seen.include(words);
    for (const RealPoint place : places) seen.include(place);
    hand.look({seen.left, seen.bottom}, {seen.right, seen.top});
    const auto clear = [this](RealPoint place) { return isClear(place); };
    if (!std::ranges::all_of(wanted.places, clear)) return document::noNode;
    return measure(wanted.tool, places, words);
  }

  void check(const char* when, double across = 1, double up = 1) {
    std::erase_if(measured_, [&](const auto& each) {
      const auto& [dimension, wanted] = each;
      if (wanted.what == "radius" && across != up) return true;
      const std::string figure = figureOf(dimension);
      const double size = sizeOf(wanted, across, up);
      // Files and drawings round their places.
      const double slack = 0.0051 + 0.0002 * scale_;
      const bool isTrue = !figure.empty() && std::abs(std::stod(figure) - size) < slack;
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

  void reopen() {
    const std::string path = program->home() / "own.plx";
    const auto numbers = [this] {
      std::vector<document::NodeId> all;
      for (const auto* each : document::editableObjects(drawing().version()))
        all.push_back(each->id);
      return all;
    };
    const std::vector<document::NodeId> before = numbers();
    ASSERT_TRUE(drawing().DoSave(path));
    drawing().OnCloseDocument();
    ASSERT_TRUE(openDrawing(*program, path));
    const std::vector<document::NodeId> after = numbers();
    ASSERT_EQ(before.size(), after.size());
    for (auto& each : measured_)
      each.first = after[std::size_t(std::ranges::find(before, each.first) - before.begin())];
  }

  std::vector<Plate> plates_;
  /// By its place among all that lie on the page.
  int part_ = 0;
  RealPoint middle_;
  double scale_ = 1, perUnit_ = 1;
  bool hasAxes_ = false, hasFaces_ = false;
  std::vector<std::pair<document::NodeId, Measure>> measured_;
  std::string form_;
  int round_ = 0;
};

}  // namespace

TEST_P(ImportWalk, TellsHowLargePartsFromElsewhereAre) {
  for (round_ = 0; round_ < 20; ++round_) {
    drawing().GetDocPrefs()->SetSnapToGrid(false);
    const bool isInInches = between(0, 3) == 0;
    const Unit unit = isInInches ? Unit::inch : Unit::millimetre;
    perUnit_ = isInInches ? 25.4 : 1;
    scale_ = hand.oneOf(std::vector{1.0, 50.0, 0.5});
    ASSERT_TRUE(setDrawingScale(drawing(), scale_));
    setRulerUnits(drawing(), unit, unit);
    build();
    ASSERT_FALSE(HasFatalFailure());
    measured_.clear();
    for (int i = 0; i < 5; ++i) {
      const Measure wanted = choose(hand.oneOf(plates_));
      if (sizeOf(wanted, 1, 1) < 0.01) continue;
      const document::NodeId dimension = draw(wanted);
      if (dimension) measured_.emplace_back(dimension, wanted);
    }
    check("drawn");
    if (between(0, 2) == 0) reopen();
    ASSERT_FALSE(HasFatalFailure());
    EXPECT_TRUE(LogDistortMove(part(), {30 * mm, 20 * mm}));
    check("moved");
    EXPECT_TRUE(LogDistortStretch(part(), 1.5, 1.5));
    check("grown", 1.5, 1.5);
    EXPECT_TRUE(LogDistortStretch(part(), 2, 1));
    check("stretched", 3, 1.5);
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, ImportWalk, seeds(2));
