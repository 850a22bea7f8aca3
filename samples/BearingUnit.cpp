/*
 * Draws a bearing unit in exploded isometric view, with centre lines, dimensions, numbered
 * callouts and a title block. There is no model in space: inSpace() turns places into points of
 * the page, and the parts are painted from the farthest to the nearest, each over those before.
 * Circle and hull() supply the contours that cylinder() and hole() fill and outline, and the
 * methods for the parts stack these. parts() has to run before the other steps of draw(), because
 * it fills parts_, where partsList() looks for objects to describe and tie() for nodes to hold on
 * to.
 */
#include "BearingUnit.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <stdexcept>

#include "Drafter.h"
#include "document/DataFields.h"
#include "document/DocumentData.h"
#include "fills/Fill.h"
#include "geometry/Areas.h"
#include "geometry/Bounds.h"
#include "tools/dimension/Dimension.h"

namespace samples {
namespace {

using document::DimensionRecipe;
using document::LinkRole;
using document::Node;
using document::NodeId;
using geometry::Path;

// The axes of the isometric view. The parts stand on the y axis, which comes towards the eye.
const double cos30 = std::sqrt(3.0) / 2;
// Each axis has length 1 on the page (0.75 + 0.25 = 1 for x and y), so a millimetre along any of
// them is drawn as a millimetre.
const RealPoint xAxis{cos30, -0.5};
const RealPoint yAxis{-cos30, -0.5};
const RealPoint zAxis{0, 1};

/// Where the contour of a cylinder leaves its circles.
constexpr double upperLeft = 0.75 * std::numbers::pi;

// Takes millimetres and answers document units. For example, (0, 10, 0) lies at 63.5 - 8.66 =
// 54.84 and 26 - 5 = 21 millimetres before the last factor.
RealPoint inSpace(double x, double y, double z) {
  constexpr RealPoint origin{63.5, 26};
  return (origin + xAxis * x + yAxis * y + zAxis * z) * unitsPerMillimetre;
}

/// A circle around an axis parallel to y.
struct Circle {
  double y = 0;
  double radius = 0;
  double x = 0;
  double z = 0;

  // Angle 0 points along x and a quarter turn along z. On the page the circle is an ellipse.
  RealPoint at(double angle) const {
    return inSpace(x + radius * std::cos(angle), y, z + radius * std::sin(angle));
  }
  RealPoint centre() const { return inSpace(x, y, z); }

  /// From one angle to another, in degrees; the path must stand at its start.
  void arc(Path& path, double from, double to) const {
    // One curve for each quarter turn or part of one: 135 to 315 makes two. The small amount taken
    // off keeps a rounding error from adding another piece.
    const int pieces = int(std::ceil(std::abs(to - from) / 90 - 1e-9));
    const double step = (to - from) / pieces * std::numbers::pi / 180;
    // The distance of the controls that makes a curve a part of a circle.
    const double reach = 4.0 / 3 * std::tan(step / 4);
    double angle = from * std::numbers::pi / 180;
    for (int i = 0; i < pieces; ++i, angle += step) {
      // The tangent at an angle is the radius a quarter turn further on. inSpace() keeps straight
      // lines and proportions, so controls that suit the circle suit its ellipse too. For a step
      // of 90 degrees `reach` is 4/3 · tan(22.5°) = 0.5523, and the negative value leads back from
      // the end of the curve.
      const auto away = [&](double at, double by) {
        return rounded(this->at(at) + (this->at(at + std::numbers::pi / 2) - centre()) * by);
      };
      path.curveTo(away(angle, reach), away(angle + step, -reach), rounded(at(angle + step)));
    }
  }
  Path arc(double from, double to) const {
    Path path;
    path.moveTo(rounded(at(from * std::numbers::pi / 180)));
    arc(path, from, to);
    return path;
  }
  Path path() const {
    Path path = arc(0, 360);
    path.close();
    return path;
  }
};

/// The contour of a cylinder between two circles of the same size.
Path hull(const Circle& back, const Circle& front) {
  // At 135 and 315 degrees the radius stands at right angles to the y axis on the page too, so
  // lines along y touch both circles there. The path goes round the near half of the front circle,
  // along one such line to the back circle at -45, which is 315, and round its far half to 495,
  // which is 135 again. Closing it draws the other line.
  Path path = front.arc(135, 315);
  path.lineTo(rounded(back.at(-std::numbers::pi / 4)));
  back.arc(path, 315, 495);
  path.close();
  return path;
}

/// Colours along a way that is given on the page.
fills::FillPtr fountain(const Path& path, RealPoint from, RealPoint to,
                        std::vector<fills::Stop> stops) {
  const Rect box = geometry::bounds(path);
  // The span is given in parts of the path's bounding box: in a box from 10 to 30, 15 becomes
  // 0.25. The path needs some width and height, since both are divisors.
  const auto part = [&](RealPoint p) {
    return RealPoint{(p.x - box.left) / box.width(), (p.y - box.bottom) / box.height()};
  };
  fills::Fountain fountain;
  if (stops.size() > 2) fountain.blend = fills::FountainBlend::stops;
  fountain.span = fills::FountainSpan{part(from), part(to)};
  fountain.stops = std::move(stops);
  fills::Fill fill;
  fill.content = std::move(fountain);
  return std::make_shared<fills::Fill>(std::move(fill));
}

class BearingUnit : Drafter {
 public:
  BearingUnit() : Drafter(297, 210) {}

  document::Drawing draw() {
    // Lengths along the axes are shown as they are.
    CDrawingProfile& profile = draft().data().drawingProfile;
    profile.xScale = profile.yScale = profile.zScale = 1;
    parts();
    partsList();
    centreLines();
    dimensions();
    callouts();
    titleBlock();
    return finish();
  }

 private:
  // The bearing reaches from y 64 to 77. The centre lines and its callout are worked out from
  // these two values as well, so they follow a change.
  static constexpr double bearingAt = 64;
  static constexpr double bearingWidth = 13;

  /// Only what lies in the area that is clipped to, if there is one.
  void add(const Path& path, fills::FillPtr fill, fills::OutlinePtr outline) {
    // The shape itself is cut, so its outline also runs along the edge of the area.
    Drafter::add(clip_ ? geometry::intersect(path, *clip_) : path, std::move(fill),
                 std::move(outline));
  }

  template <class Draw>
  void clipped(const Path& area, Draw draw) {
    // The old area comes back afterwards, so calls can be nested. An inner area replaces the outer
    // one instead of narrowing it; hole() therefore intersects the two itself.
    const std::optional<Path> around = std::exchange(clip_, area);
    draw();
    clip_ = around;
  }

  // ---- Parts

  static Circle disc(double y, double radius, RealPoint centre = {}) {
    // `centre` is a place in the plane across the axis: its y is the z of space.
    return {y, radius, centre.x, centre.y};
  }

  /// `see` is where one can look through the part.
  void cylinder(double back, double front, double radius, RealPoint centre = {},
                double contourWidth = contour, double edgeWidth = edge, const Path* see = nullptr) {
    const Circle face = disc(front, radius, centre);
    const Path wall = hull(disc(back, radius, centre), face);
    const Path faceOnly = face.path();
    const double reach = radius * 0.7;
    // Light from the upper left: the tone runs across the wall.
    const auto tones = fountain(
        wall, inSpace(centre.x + reach, front, centre.y + reach),
        inSpace(centre.x - reach, front, centre.y - reach),
        {{rgb(0xfbfbfb), 0}, {rgb(0xebeeef), 45}, {rgb(0xcdd5db), 80}, {rgb(0xdbe1e5), 100}});
    // Only the fills are cut out around `see`. The outlines below come from the whole shapes, so
    // the cut gets no line here; hole() draws that one.
    add(see ? geometry::trim(wall, *see) : wall, tones, nullptr);
    add(see ? geometry::trim(faceOnly, *see) : faceOnly, plain(0xffffff), nullptr);
    add(faceOnly, nullptr, pen(edgeWidth));
    add(wall, nullptr, pen(contourWidth));
  }

  // There are three cases. With `see` the opening stays unpainted there and its edge is outlined.
  // Without it, a hole that goes through shows white within its back rim. Otherwise only the
  // shaded opening is drawn, and the caller paints what lies inside.
  void hole(double back, double front, double radius, RealPoint centre = {}, bool isThrough = true,
            const Path* see = nullptr) {
    const Circle opening = disc(front, radius, centre);
    const Path path = opening.path();
    const auto tones = fountain(path, inSpace(centre.x - radius, front, centre.y),
                                inSpace(centre.x + radius, front, centre.y),
                                {{rgb(0xe9ecef), 0}, {rgb(0xc3c9cf), 100}});
    add(see ? geometry::trim(path, *see) : path, tones, nullptr);
    if (see) {
      add(*see, nullptr, pen(edge));
    } else if (isThrough) {
      // Along the axis a circle looks only 1.41 radii wide, so the back rim shows only in holes
      // less deep than that. The bore of the flange, 8 deep with radius 13, does show it (8 <
      // 18.4); the small holes around it, 10 deep with radius 4, do not (10 > 5.7).
      clipped(clip_ ? geometry::intersect(path, *clip_) : path,
              [&] { add(disc(back, radius, centre).path(), plain(0xffffff), pen(thin * 1.2)); });
    }
    add(path, nullptr, pen(edge));
  }

  // The overlap of both rims on the page. In the cover they look 12.7 wide along the axis and lie
  // 9 apart, which leaves a lens 3.7 wide.
  static Path throughHole(double back, double front, double radius) {
    return geometry::intersect(disc(back, radius).path(), disc(front, radius).path());
  }

  void flange() {
    cylinder(0, 10, 46);
    for (int i = 0; i < 6; ++i) {
      // The six holes stand at 30, 90 and so on up to 330 degrees.
      const double angle = (60 * i + 30) * std::numbers::pi / 180;
      hole(0, 10, 4, {37 * std::cos(angle), 37 * std::sin(angle)});
    }
    // Drawn before the next cylinder, which hides part of this line.
    add(disc(10, 28.5).path(), nullptr, pen(thin));
    cylinder(10, 25, 27);
    add(disc(25, 25.6).path(), nullptr, pen(thin));
    const Path seat = disc(25, 20).path();
    hole(6, 25, 20, {}, false);
    // The floor at y 8 and the bore in it lie deep inside, so only what falls within the opening
    // at y 25 may be painted.
    clipped(seat, [&] {
      add(disc(8, 20).path(), plain(0xf4f5f6), pen(thin));
      hole(0, 8, 13);
    });
    // The floor reaches the edge of the opening in places and covers part of the line that hole()
    // drew there, so the line is drawn again.
    add(seat, nullptr, pen(edge));
  }

  void bearing() {
    const double front = bearingAt + bearingWidth;
    cylinder(bearingAt, front, 20);
    const Path raceway = disc(front, 17).path();
    hole(bearingAt, front, 17, {}, false);
    // Keeps the balls, which lie 3 behind the front face, from being painted over the outer ring.
    clipped(raceway, [&] {
      for (int i = 0; i < 10; ++i) {
        const double angle = (36 * i + 12) * std::numbers::pi / 180;
        ball(inSpace(14 * std::cos(angle), front - 3, 14 * std::sin(angle)), 3.55);
      }
    });
    // Comes after the balls, so that it covers what reaches under it; its own bore follows last.
    cylinder(front - 2.5, front, 11.6, {}, edge);
    hole(bearingAt, front, 8);
  }

  // A ball looks round from everywhere, so its contour is a circle of the page and not one of
  // inSpace().
  void ball(RealPoint centre, double radius) {
    const Path path = circle(centre, radius);
    fills::Fountain light;
    light.type = fills::FountainType::radial;
    light.centreX = -14;
    light.centreY = 17;
    light.stops = {{rgb(0xc9cfd5), 0}, {rgb(0xffffff), 100}};
    fills::Fill fill;
    fill.content = light;
    add(path, std::make_shared<fills::Fill>(fill), pen(edge * 0.8));
  }

  /// On the page, not in space.
  static Path circle(RealPoint centre, double millimetres) {
    const double r = millimetres * unitsPerMillimetre;
    // The same value as `reach` in Circle::arc() for a quarter turn: 4/3 · (√2 - 1).
    const double c = r * 0.5522847498;
    const auto at = [&](double x, double y) { return rounded(centre + RealPoint{x, y}); };
    Path path;
    path.moveTo(at(r, 0));
    path.curveTo(at(r, c), at(c, r), at(0, r));
    path.curveTo(at(-c, r), at(-r, c), at(-r, 0));
    path.curveTo(at(-r, -c), at(-c, -r), at(0, -r));
    path.curveTo(at(c, -r), at(r, -c), at(r, 0));
    path.close();
    return path;
  }

  void ring() {
    // These numbers must be those of the hole() below, or the gap in the fills and the drawn rim
    // come apart. Through the gap one sees what was painted before.
    const Path see = throughHole(98, 100, 16.6);
    cylinder(98, 100, 20, {}, contour * 0.8, edge, &see);
    hole(98, 100, 16.6, {}, true, &see);
  }

  void cover() {
    // Reaches through both cylinders, from y 122 to 131, because they share one opening.
    const Path see = throughHole(122, 131, 9);
    cylinder(122, 127, 27, {}, contour, edge, &see);
    cylinder(127, 131, 15, {}, edge * 1.3, edge, &see);
    hole(122, 131, 9, {}, true, &see);
    // At 22.5 from the axis the holes cover 20.2 to 24.8, clear of the raised middle with radius
    // 15 and inside the rim at 27.
    for (const RealPoint screw : screws()) hole(122, 127, 2.3, screw);
  }

  /// Their places around the axis, the farthest first.
  static std::vector<RealPoint> screws() {
    std::vector<RealPoint> places;
    for (const double degrees : {153.43, 243.43, 63.43, 333.43}) {
      const double angle = degrees * std::numbers::pi / 180;
      places.push_back({22.5 * std::cos(angle), 22.5 * std::sin(angle)});
    }
    // The y of these points is z in space, and x + z grows towards the eye. The sums are about
    // -30, -10, 10 and 30, for 243, 153, 333 and 63 degrees, so the nearest screw is painted last.
    std::ranges::stable_sort(places, {}, [](RealPoint p) { return std::lround(p.x + p.y); });
    return places;
  }

  void screw(RealPoint place) {
    cylinder(164, 179, 1.9, place, edge * 1.2, thin);
    // Of each turn of the thread the half that can be seen.
    for (int i = 0; i < 9; ++i) {
      // The nine arcs stand from y 165.4 to 175, before the head begins at 179.
      add(disc(165.4 + i * 1.2, 1.9, place).arc(-45, 135), nullptr, pen(thin));
    }
    cylinder(179, 184, 3.7, place, contour * 0.7);
    Path socket;
    for (int i = 0; i < 6; ++i) {
      const Point corner = rounded(disc(184, 2, place).at(i * std::numbers::pi / 3));
      // The corners are 60 degrees apart, on a circle of radius 2 on the front of the head.
      i == 0 ? socket.moveTo(corner) : socket.lineTo(corner);
    }
    socket.close();
    add(socket, plain(0xb9c0c7), pen(thin * 1.3));
  }

  void parts() {
    firstLayer("Parts");
    // A braced list is evaluated from left to right, and the painting depends on it: the flange
    // starts at y 0, the bearing at 64, the ring at 98 and the cover at 122. The screws at 164
    // follow.
    parts_ = {group("Flange", [&] { flange(); }), group("Bearing", [&] { bearing(); }),
              group("Retaining ring", [&] { ring(); }), group("Cover", [&] { cover(); })};
    for (const RealPoint place : screws()) parts_.push_back(group("Screw", [&] { screw(place); }));
  }

  /// What the user reads in the panel and in the table of object data.
  void partsList() {
    using document::DataField;
    draft().data().dataFields = std::make_shared<const document::DataFields>(document::DataFields{
        {.name = "Part number", .isForAll = true},
        {.name = "Name", .isForAll = true},
        {.name = "Quantity", .format = "0", .isForAll = true, .hasTotal = true, .width = 10},
        {.name = "Material", .isForAll = true, .width = 20},
        {.name = "Mass", .format = "0.00 \"kg\"", .isForAll = true, .hasTotal = true, .width = 12},
        {.name = "Price", .format = "0.00 €", .isForAll = true, .hasTotal = true, .width = 12},
        {.name = "Supplier", .isForAll = true},
        {.name = "Callout", .isForAll = true, .width = 10}});
    // The rows are found by name, and the one found is used at once: each name given to group() in
    // parts() needs a row spelt the same.
    constexpr struct {
      const char* name;
      const char* number;
      const char* material;
      double mass, price;
      const char* callout;
    } parts[] = {{"Flange", "BU-204-01", "Cast iron", 0.94, 18.5, "1"},
                 {"Bearing", "BU-204-02", "Chrome steel", 0.11, 6.9, "2"},
                 {"Retaining ring", "DIN 472-40", "Spring steel", 0.01, 0.35, "3"},
                 {"Cover", "BU-204-04", "Aluminium", 0.06, 4.2, "4"},
                 {"Screw", "ISO 4762 M4×15", "Steel 8.8", 0.002, 0.08, "5"}};
    const auto number = [](double value) {
      return document::DataValue{document::DataValue::Kind::number, value};
    };
    // The four screws are objects of their own that share one row. Quantity, mass and price are
    // therefore those of a single piece: four times 0.002 kg make 0.008.
    for (const NodeId id : parts_) {
      const auto part = std::ranges::find(parts, draft().find(id)->name(),
                                          [](const auto& each) { return std::string(each.name); });
      draft().changeDetails(id, [&](document::Details& details) {
        details.data = std::make_shared<const document::ObjectData>(
            document::ObjectData{{"Part number", {.text = part->number}},
                                 {"Quantity", number(1)},
                                 {"Material", {.text = part->material}},
                                 {"Mass", number(part->mass)},
                                 {"Price", number(part->price)},
                                 {"Callout", {.text = part->callout}}});
      });
    }
  }

  // ---- What explains them

  void centreLines() {
    layer("Centre lines", 0x5b636b);
    fills::Outline dashed(std::int32_t(thin * unitsPerMillimetre), rgb(0x5b636b));
    dashed.kind = fills::OutlineKind::dashed;
    dashed.dashes = {36, 8, 6, 8};
    const auto outline = std::make_shared<fills::Outline>(dashed);
    // Only the stretches that no part hides.
    const auto axis = [&](double from, double to, RealPoint place = {}) {
      add(line(inSpace(place.x, from, place.y), inSpace(place.x, to, place.y)), nullptr, outline);
    };
    // On the page a circle reaches 0.71 radii along the axis from its centre. The bearing, with
    // radius 20 at y 64, thus hides the axis from 64 - 14.1 = 49.9 on.
    const double hidden = std::numbers::sqrt2 / 2;
    axis(20, bearingAt - 20 * hidden);
    axis(bearingAt + bearingWidth, 98 - 20 * hidden);
    // The ring hides the axis from 98 - 14.1 = 83.9 to 100 - 11.7 = 88.3. From there it is seen
    // through the opening, until the cover hides it at 122 - 19.1 = 102.9.
    axis(100 - 16.6 * hidden, 122 - 27 * hidden);
    axis(131, 196);
    for (const RealPoint place : screws()) axis(127, 164 - 1.9 * hidden, place);
  }

  /// To the node of a part that lies at the place.
  document::Link tie(LinkRole role, Point place) {
    // In document units, not millimetres: just enough to forgive rounding.
    constexpr double near = 10;
    const document::Version& version = draft().version();
    document::Link found{role};
    for (const NodeId part : parts_) {
      version.forEachChild(*version.find(part), [&](const Node& curve) {
        const auto& points = curve.path->points;
        const auto point = std::ranges::find_if(
            points, [&](Point each) { return length(RealPoint(each) - RealPoint(place)) < near; });
        // The search goes on after a hit and a later one replaces it, so of several parts the one
        // painted last wins.
        if (point != points.end()) found = {role, curve.id, std::int32_t(point - points.begin())};
      });
    }
    // Places must be chosen where curves have nodes: the circle of a face has them at 0, 90, 180
    // and 270 degrees, and a wall has them at 135 and 315 on both rims.
    if (found.node == document::noNode) throw std::logic_error("no part has a node there");
    return found;
  }

  void explain(const std::string& name, const DimensionRecipe& recipe, const std::string& words) {
    // A leader is tied at its start alone, other dimensions at both ends.
    std::vector ties{tie(LinkRole::start, recipe.start)};
    if (recipe.kind != DimensionRecipe::Kind::leader)
      ties.push_back(tie(LinkRole::end, recipe.end));
    const NodeId id = tools::addDimension(draft(), recipe, words, std::move(ties), front());
    draft().changeDetails(id, [&](document::Details& details) { details.name = name; });
  }

  /// On the plane of two directions in space.
  static DimensionRecipe dimension(RealPoint right, RealPoint up, RealPoint start, RealPoint end,
                                   RealPoint text) {
    DimensionRecipe recipe;
    // The two directions are the columns of the matrix: (1, 0) becomes `right` and (0, 1) becomes
    // `up`. A distance is thus measured along the axes of the part and not across the slanted
    // page.
    recipe.plane = {right.x, up.x, 0, right.y, up.y, 0};
    recipe.start = rounded(start);
    recipe.end = rounded(end);
    recipe.text = rounded(text);
    recipe.units = int(Unit::millimetre);
    recipe.showsUnits = false;
    recipe.precision = 0;
    return recipe;
  }

  void dimensions() {
    layer("Dimensions", 0x0b7285);
    // The ends lie at 90 and 270 degrees of the front face, 92 millimetres apart along z.
    DimensionRecipe diameter =
        dimension(xAxis, zAxis, inSpace(0, 10, 46), inSpace(0, 10, -46), inSpace(70, 10, 0));
    diameter.prefix = "⌀ ";
    diameter.textPlace = DimensionRecipe::TextPlace::within;
    explain("Diameter", diameter, {});

    // The direction of 135 degrees, away from the axis of the parts.
    const RealPoint outwards = (zAxis - xAxis) * (std::numbers::sqrt2 / 2);
    // Measures from the front rim at y 10 to the back rim at 0, hence the reversed y axis. The
    // text stands at radius 55, 9 outside the rim.
    explain("Thickness",
            dimension(yAxis * -1, outwards, disc(10, 46).at(upperLeft), disc(0, 46).at(upperLeft),
                      disc(5, 55).at(upperLeft)),
            {});
  }

  void callouts() {
    layer("Callouts", ink);
    const std::vector<RealPoint> all = screws();
    // All screws have the same y, so the smallest x is also the leftmost on the page.
    const RealPoint screw = *std::ranges::min_element(all, {}, &RealPoint::x);
    // The order gives the numbers, which must agree with the callouts in partsList(). The flange
    // is taken at 180 degrees; at 135 its rim already holds the start of the thickness.
    const RealPoint spots[] = {disc(10, 46).at(std::numbers::pi),
                               disc(bearingAt + bearingWidth, 20).at(upperLeft),
                               disc(100, 20).at(upperLeft), disc(127, 27).at(upperLeft),
                               disc(184, 3.7, screw).at(upperLeft)};
    int number = 0;
    for (const RealPoint spot : spots) {
      DimensionRecipe callout;
      callout.kind = DimensionRecipe::Kind::leader;
      callout.hasBalloon = true;
      callout.start = callout.end = rounded(spot);
      // The balloon sits 13 millimetres to the left of its spot and 22.5 above, the same for each,
      // so the leaders run parallel.
      callout.text = callout.vertex = rounded(spot + RealPoint{-13, 22.5} * unitsPerMillimetre);
      const std::string words = std::to_string(++number);
      explain("Callout " + words, callout, words);
    }
  }

  void titleBlock() {
    layer("Title block", faintInk);
    // Millimetres with y growing downwards, unlike inSpace(). The block ends 10 short of the right
    // and lower edges of the page of 297 by 210.
    constexpr double left = 187, top = 178, right = 287, bottom = 200;
    box(left, top, right, bottom, edge);
    rule(left, top + 11, right, top + 11);
    for (const double x : {left + 34, left + 67}) rule(x, top + 11, x, bottom);

    Lettering small{.size = 2.1, .alignment = text::Alignment::left};
    letter(left + 3, top + 5.5, "Bearing unit, exploded view",
           {.size = 2.8, .isBold = true, .alignment = text::Alignment::left});
    const struct {
      double x;
      const char* label;
      const char* value;
    } cells[] = {
        {left, "Scale", "1 : 1"}, {left + 34, "Sheet", "1 of 1"}, {left + 67, "Units", "mm"}};
    // One Lettering serves both texts, so its colour is set anew before each.
    for (const auto& [x, label, value] : cells) {
      small.colour = faintInk;
      letter(x + 3, top + 16.5, label, small);
      small.colour = ink;
      letter(x + 14.5, top + 16.5, value, small);
    }
  }

  // In the order of painting, the farthest first.
  std::vector<NodeId> parts_;
  // Empty except while clipped() draws.
  std::optional<Path> clip_;
};

}  // namespace

document::Drawing bearingUnit() {
  return BearingUnit().draw();
}

}  // namespace samples
