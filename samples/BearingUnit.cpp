#include "BearingUnit.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

#include "document/DocumentData.h"
#include "document/LayerData.h"
#include "document/PageTree.h"
#include "document/TextFrames.h"
#include "fills/Library.h"
#include "fills/Outline.h"
#include "geometry/Areas.h"
#include "geometry/Bounds.h"
#include "text/Story.h"

namespace samples {
namespace {

using colour::Colour;
using document::Draft;
using document::Node;
using document::NodeId;
using document::Spot;
using geometry::Path;

// Millimetres.
constexpr double contour = 0.70;
constexpr double edge = 0.35;
constexpr double thin = 0.18;
constexpr double pageWidth = 297;
constexpr double pageHeight = 210;

constexpr std::uint32_t ink = 0x16181b;

/// Rulers begin at the lower left corner of the page.
WPrefsDoc countedFromCorner() {
  WPrefsDoc preferences;
  document::setOriginToCorner(
      preferences, {.width = preferences.GetPaperWidth(), .height = preferences.GetPaperHeight()});
  return preferences;
}

Colour rgb(std::uint32_t hex) {
  return Colour::rgb(hex >> 16 & 0xFF, hex >> 8 & 0xFF, hex & 0xFF);
}

/// A place on the page in millimetres from its upper left corner, as the drawing's coordinates.
RealPoint onPage(double x, double y) {
  return RealPoint{x - pageWidth / 2, pageHeight / 2 - y} * unitsPerMillimetre;
}

// The axes of the isometric view. The parts stand on the y axis, which comes towards the eye.
const double cos30 = std::sqrt(3.0) / 2;
const RealPoint xAxis{cos30, -0.5};
const RealPoint yAxis{-cos30, -0.5};
const RealPoint zAxis{0, 1};

RealPoint inSpace(double x, double y, double z) {
  return onPage(212, 75) + (xAxis * x + yAxis * y + zAxis * z) * unitsPerMillimetre;
}

/// A circle around an axis parallel to y.
struct Circle {
  double y = 0;
  double radius = 0;
  double x = 0;
  double z = 0;

  RealPoint at(double angle) const {
    return inSpace(x + radius * std::cos(angle), y, z + radius * std::sin(angle));
  }
  RealPoint centre() const { return inSpace(x, y, z); }

  /// From one angle to another, in degrees; the path must stand at its start.
  void arc(Path& path, double from, double to) const {
    const int pieces = int(std::ceil(std::abs(to - from) / 90 - 1e-9));
    const double step = (to - from) / pieces * std::numbers::pi / 180;
    // The distance of the controls that makes a curve a part of a circle.
    const double reach = 4.0 / 3 * std::tan(step / 4);
    double angle = from * std::numbers::pi / 180;
    for (int i = 0; i < pieces; ++i, angle += step) {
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
  Path path = front.arc(135, 315);
  path.lineTo(rounded(back.at(-std::numbers::pi / 4)));
  back.arc(path, 315, 495);
  path.close();
  return path;
}

Path line(RealPoint from, RealPoint to) {
  Path path;
  path.moveTo(rounded(from));
  path.lineTo(rounded(to));
  return path;
}

/// Colours along a way that is given on the page.
fills::FillPtr fountain(const Path& path, RealPoint from, RealPoint to,
                        std::vector<fills::Stop> stops) {
  const Rect box = geometry::bounds(path);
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

fills::FillPtr plain(std::uint32_t hex) {
  return std::make_shared<fills::Fill>(rgb(hex));
}

struct Lettering {
  double size = 3.6;  // of capitals
  RealPoint along{1, 0};
  RealPoint up{0, 1};
  bool isBold = false;
  text::Alignment alignment = text::Alignment::centre;
  std::uint32_t colour = ink;
};

class BearingUnit {
 public:
  document::Drawing draw() {
    parts();
    centreLines();
    dimensions();
    callouts();
    titleBlock();
    (void)draft_.settle();
    drawing_.version = draft_.version();
    return std::move(drawing_);
  }

 private:
  static constexpr double bearingAt = 64;
  static constexpr double bearingWidth = 13;

  // ---- Objects

  /// A layer of the page, in front of those before.
  NodeId layer(const char* name, std::uint32_t colour) {
    const NodeId all = document::addLayer(draft_, {name, rgb(colour), {}});
    const Node& page = *draft_.version().pages().front();
    return document::layerOnPage(draft_.version(), page, all)->id;
  }

  /// Whatever `draw` adds becomes a group.
  template <class Draw>
  void group(const char* name, Draw draw) {
    Node node;
    node.treeNodeType = document::TreeNodeType::group;
    auto details = std::make_shared<document::Details>();
    details->name = name;
    node.details = std::move(details);
    const NodeId around =
        std::exchange(parent_, draft_.add(std::move(node), Spot::frontOf(parent_)));
    draw();
    parent_ = around;
  }

  fills::OutlinePtr pen(double width) {
    auto& pen = pens_[width];
    if (!pen) {
      fills::Outline outline(std::int32_t(std::lround(width * unitsPerMillimetre)), rgb(ink));
      outline.cap = geometry::Cap::round;
      outline.join = geometry::Join::round;
      pen = std::make_shared<fills::Outline>(outline);
    }
    return pen;
  }

  /// Only what lies in the area that is clipped to, if there is one.
  void add(Path path, fills::FillPtr fill, fills::OutlinePtr outline) {
    if (clip_) path = geometry::intersect(path, *clip_);
    if (path.isEmpty()) return;
    Node node;
    node.pathType = document::PathType::curve;
    node.path = std::make_shared<const Path>(std::move(path));
    node.fill = std::move(fill);
    node.outline = std::move(outline);
    draft_.add(std::move(node), Spot::frontOf(parent_));
  }

  template <class Draw>
  void clipped(const Path& area, Draw draw) {
    const std::optional<Path> around = std::exchange(clip_, area);
    draw();
    clip_ = around;
  }

  /// Text around a place, or beginning there, in any plane.
  void letter(RealPoint at, std::string_view text, const Lettering& look = {}) {
    text::CharacterFormat format;
    for (text::Type& type : format.types) {
      type.family = "Noto Sans";
      // Capitals are 72 % as high as the type.
      type.size = std::int32_t(look.size / 0.72 * unitsPerMillimetre);
      type.style.weight = look.isBold ? 600 : 400;
    }
    format.fill = plain(look.colour);
    text::ParagraphFormat paragraph;
    paragraph.alignment = look.alignment;
    const RealPoint base = at - look.up * (look.size / 2 * unitsPerMillimetre);
    document::addText(draft_, text::Story::of(text, format, paragraph), {},
                      {look.along.x, look.up.x, base.x, look.along.y, look.up.y, base.y},
                      Spot::frontOf(parent_));
  }

  // ---- Parts

  static Circle disc(double y, double radius, RealPoint centre = {}) {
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
    add(see ? geometry::trim(wall, *see) : wall, tones, nullptr);
    add(see ? geometry::trim(faceOnly, *see) : faceOnly, plain(0xffffff), nullptr);
    add(faceOnly, nullptr, pen(edgeWidth));
    add(wall, nullptr, pen(contourWidth));
  }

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
      clipped(clip_ ? geometry::intersect(path, *clip_) : path,
              [&] { add(disc(back, radius, centre).path(), plain(0xffffff), pen(thin * 1.2)); });
    }
    add(path, nullptr, pen(edge));
  }

  static Path throughHole(double back, double front, double radius) {
    return geometry::intersect(disc(back, radius).path(), disc(front, radius).path());
  }

  void flange() {
    cylinder(0, 10, 46);
    for (int i = 0; i < 6; ++i) {
      const double angle = (60 * i + 30) * std::numbers::pi / 180;
      hole(0, 10, 4, {37 * std::cos(angle), 37 * std::sin(angle)});
    }
    add(disc(10, 28.5).path(), nullptr, pen(thin));
    cylinder(10, 25, 27);
    add(disc(25, 25.6).path(), nullptr, pen(thin));
    const Path seat = disc(25, 20).path();
    hole(6, 25, 20, {}, false);
    clipped(seat, [&] {
      add(disc(8, 20).path(), plain(0xf4f5f6), pen(thin));
      hole(0, 8, 13);
    });
    add(seat, nullptr, pen(edge));
  }

  void bearing() {
    const double front = bearingAt + bearingWidth;
    cylinder(bearingAt, front, 20);
    const Path raceway = disc(front, 17).path();
    hole(bearingAt, front, 17, {}, false);
    clipped(raceway, [&] {
      for (int i = 0; i < 10; ++i) {
        const double angle = (36 * i + 12) * std::numbers::pi / 180;
        ball(inSpace(14 * std::cos(angle), front - 3, 14 * std::sin(angle)), 3.55);
      }
    });
    cylinder(front - 2.5, front, 11.6, {}, edge);
    hole(bearingAt, front, 8);
  }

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
    const Path see = throughHole(98, 100, 16.6);
    cylinder(98, 100, 20, {}, contour * 0.8, edge, &see);
    hole(98, 100, 16.6, {}, true, &see);
  }

  void cover() {
    const Path see = throughHole(122, 131, 9);
    cylinder(122, 127, 27, {}, contour, edge, &see);
    cylinder(127, 131, 15, {}, edge * 1.3, edge, &see);
    hole(122, 131, 9, {}, true, &see);
    for (const RealPoint screw : screws()) hole(122, 127, 2.3, screw);
  }

  /// Their places around the axis, the farthest first.
  static std::vector<RealPoint> screws() {
    std::vector<RealPoint> places;
    for (const double degrees : {153.43, 243.43, 63.43, 333.43}) {
      const double angle = degrees * std::numbers::pi / 180;
      places.push_back({22.5 * std::cos(angle), 22.5 * std::sin(angle)});
    }
    std::ranges::stable_sort(places, {}, [](RealPoint p) { return std::lround(p.x + p.y); });
    return places;
  }

  void screw(RealPoint place) {
    cylinder(164, 179, 1.9, place, edge * 1.2, thin);
    // Of each turn of the thread the half that can be seen.
    for (int i = 0; i < 9; ++i) {
      add(disc(165.4 + i * 1.2, 1.9, place).arc(-45, 135), nullptr, pen(thin));
    }
    cylinder(179, 184, 3.7, place, contour * 0.7);
    Path socket;
    for (int i = 0; i < 6; ++i) {
      const Point corner = rounded(disc(184, 2, place).at(i * std::numbers::pi / 3));
      i == 0 ? socket.moveTo(corner) : socket.lineTo(corner);
    }
    socket.close();
    add(socket, plain(0xb9c0c7), pen(thin * 1.3));
  }

  void parts() {
    parent_ = draft_.version().data().activeLayer;
    const NodeId all = draft_.find(parent_)->details->layer->onMasterPage;
    for (const NodeId id : document::nodesOfLayer(draft_.version(), *draft_.find(all))) {
      draft_.changeDetails(id, [](document::Details& details) { details.name = "Parts"; });
    }
    group("Flange", [&] { flange(); });
    group("Bearing", [&] { bearing(); });
    group("Retaining ring", [&] { ring(); });
    group("Cover", [&] { cover(); });
    for (const RealPoint place : screws()) group("Screw", [&] { screw(place); });
  }

  // ---- What explains them

  void centreLines() {
    parent_ = layer("Centre lines", 0x5b636b);
    fills::Outline dashed(std::int32_t(thin * unitsPerMillimetre), rgb(0x5b636b));
    dashed.kind = fills::OutlineKind::dashed;
    dashed.dashes = {36, 8, 6, 8};
    const auto outline = std::make_shared<fills::Outline>(dashed);
    // Only the stretches that no part hides.
    const auto axis = [&](double from, double to, RealPoint place = {}) {
      add(line(inSpace(place.x, from, place.y), inSpace(place.x, to, place.y)), nullptr, outline);
    };
    const double hidden = std::numbers::sqrt2 / 2;
    axis(20, bearingAt - 20 * hidden);
    axis(bearingAt + bearingWidth, 98 - 20 * hidden);
    axis(100 - 16.6 * hidden, 122 - 27 * hidden);
    axis(131, 196);
    for (const RealPoint place : screws()) axis(127, 164 - 1.9 * hidden, place);
  }

  void measure(RealPoint from, RealPoint to, bool isOutside) {
    fills::Outline outline = *pen(thin);
    outline.cap = geometry::Cap::flat;
    outline.endArrow = fills::Library::ofProgram().arrowhead(1);
    if (!isOutside) outline.startArrow = outline.endArrow;
    add(line(from, to), nullptr, std::make_shared<fills::Outline>(outline));
  }

  void dimensions() {
    parent_ = layer("Dimensions", 0x0b7285);
    group("Diameter", [&] {
      constexpr double away = 57;
      for (const double z : {46.0, -46.0}) {
        add(line(inSpace(14, 0, z), inSpace(away + 2, 0, z)), nullptr, pen(thin));
      }
      measure(inSpace(away, 0, 46), inSpace(away, 0, -46), false);
      const RealPoint middle = inSpace(away, 0, 0);
      const RealPoint half{3 * unitsPerMillimetre, 9 * unitsPerMillimetre};
      Path gap = line(middle - half, middle + RealPoint{half.x, -half.y});
      gap.lineTo(rounded(middle + half));
      gap.lineTo(rounded(middle + RealPoint{-half.x, half.y}));
      gap.close();
      add(gap, plain(0xffffff), nullptr);
      letter(middle, "⌀ 92", {.along = zAxis, .up = xAxis * -1});
    });
    group("Thickness", [&] {
      constexpr double below = -68;
      for (const double y : {0.0, 10.0}) {
        add(line(inSpace(0, y, -47.5), inSpace(0, y, below - 2)), nullptr, pen(thin));
      }
      measure(inSpace(0, -8, below), inSpace(0, 0, below), true);
      measure(inSpace(0, 24, below), inSpace(0, 10, below), true);
      add(line(inSpace(0, 0, below), inSpace(0, 10, below)), nullptr, pen(thin));
      letter(inSpace(0, 18.5, below + 3.2), "10", {.along = yAxis * -1});
    });
  }

  void callouts() {
    parent_ = layer("Callouts", 0x16181b);
    const std::vector<RealPoint> all = screws();
    const RealPoint screw = *std::ranges::min_element(all, {}, &RealPoint::x);
    const RealPoint spots[] = {inSpace(-33, 10, 33), inSpace(-13, bearingAt + bearingWidth - 6, 13),
                               inSpace(-12.9, 100, 12.9), inSpace(-17.4, 127, 17.4),
                               inSpace(screw.x - 2.4, 181, screw.y + 2.4)};
    int number = 0;
    for (const RealPoint spot : spots) {
      const std::string text = std::to_string(++number);
      group(("Callout " + text).c_str(), [&] {
        const RealPoint way{-13 * unitsPerMillimetre, 22.5 * unitsPerMillimetre};
        const RealPoint centre = spot + way;
        add(line(spot, centre - way * (4.4 * unitsPerMillimetre / length(way))), nullptr,
            pen(thin * 1.2));
        add(circle(spot, 0.75), plain(ink), nullptr);
        add(circle(centre, 4.4), plain(0xffffff), pen(edge));
        letter(centre, text, {.size = 3.3, .isBold = true});
      });
    }
  }

  void titleBlock() {
    parent_ = layer("Title block", 0x68707a);
    constexpr double left = 187, top = 178, right = 287, bottom = 200;
    const auto ruled = [&](double x0, double y0, double x1, double y1) {
      add(line(onPage(x0, y0), onPage(x1, y1)), nullptr, pen(thin));
    };
    Path frame = line(onPage(left, top), onPage(right, top));
    frame.lineTo(rounded(onPage(right, bottom)));
    frame.lineTo(rounded(onPage(left, bottom)));
    frame.close();
    add(frame, nullptr, pen(edge));
    ruled(left, top + 11, right, top + 11);
    for (const double x : {left + 34, left + 67}) ruled(x, top + 11, x, bottom);

    Lettering small{.size = 2.1, .alignment = text::Alignment::left, .colour = 0x68707a};
    letter(onPage(left + 3, top + 5.5), "Bearing unit, exploded view",
           {.size = 2.8, .isBold = true, .alignment = text::Alignment::left});
    const struct {
      double x;
      const char* label;
      const char* value;
    } cells[] = {
        {left, "Scale", "1 : 1"}, {left + 34, "Sheet", "1 of 1"}, {left + 67, "Units", "mm"}};
    for (const auto& [x, label, value] : cells) {
      small.colour = 0x68707a;
      letter(onPage(x + 3, top + 16.5), label, small);
      small.colour = ink;
      letter(onPage(x + 14.5, top + 16.5), value, small);
    }
  }

  document::Drawing drawing_ = document::newDrawing(countedFromCorner());
  Draft draft_{drawing_.version, drawing_.lastId};
  NodeId parent_ = document::noNode;
  std::optional<Path> clip_;
  std::map<double, fills::OutlinePtr> pens_;
};

}  // namespace

document::Drawing bearingUnit() {
  return BearingUnit().draw();
}

}  // namespace samples
