#include "src/recording/Comparison.h"

#include <algorithm>
#include <cmath>

#include "colour/Conversion.h"
#include "display/Play.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/TextFrames.h"
#include "document/operations/Properties.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/WebObjects.h"
#include "module/automation/FillSource.h"
#include "text/AlikeLetters.h"

using document::Node;
using document::Version;

namespace {

/// As it is seen: colours between two others come in the model in which those were mixed. Shades
/// and the size of pictures hang on a hair's breadth.
struct Look {
  std::string text;
  std::vector<int> numbers;

  void tell(const colour::Colour& colour) {
    const colour::Rgb seen = colour::Conversion::plain()->rgb(colour);
    numbers.insert(numbers.end(), {seen.red, seen.green, seen.blue});
  }
  std::string all() const {
    std::string all = text;
    for (const int part : numbers) all += " " + std::to_string(part);
    return all;
  }
  friend bool operator==(const Look& a, const Look& b) {
    return a.text == b.text && std::ranges::equal(a.numbers, b.numbers, [](int one, int other) {
             return std::abs(one - other) <= 1;
           });
  }
};

/// Where a fountain runs to, on the page.
void tellDirection(Look& look, const fills::Fill& fill, const fills::Frame& frame) {
  const auto* const fountain = fill.as<fills::Fountain>();
  if (!fountain || fountain->type != fills::FountainType::linear) return;
  const fills::FountainSpan arrow = fills::arrowOf(*fountain, frame);
  const RealPoint way = arrow.end - arrow.start;
  for (const double part : {way.x, way.y})
    look.numbers.push_back(int(std::lround(20 * part / std::max(length(way), 1.0))));
}

std::string paragraphText(const text::ParagraphFormat& format, bool isFramed) {
  std::string text =
      std::to_string(int(format.alignment)) + "/" + std::to_string(format.spacing.line);
  if (!isFramed) return text;
  if (format.bullet.isOn)
    text += " bullet " + std::to_string(format.bullet.character) + " " +
            std::to_string(format.bullet.size / 10);
  if (format.dropCap.isOn) text += " cap " + std::to_string(format.dropCap.lines);
  for (const text::TabStop& stop : format.tabs.stops)
    text += " tab " + std::to_string(stop.position / 100) + std::to_string(int(stop.alignment));
  for (const std::int32_t indent : {format.indents.first, format.indents.left})
    text += " " + std::to_string((indent + 50) / 100);
  return text;
}

/// What it runs along or fills, and its columns.
std::string frameText(const Node& text, std::vector<int>& numbers) {
  const text::Frame& frame = document::frameOf(text);
  std::string all =
      " frame " + std::to_string(int(frame.kind)) + std::to_string(text.details->frame);
  if (frame.kind != text::Frame::Kind::curve) {
    all += std::to_string(int(frame.verticalAlignment)) +
           std::to_string(std::max<std::size_t>(frame.columns.columns.size(), 1));
  } else {
    all += " fit " + std::to_string(int(frame.fit.orientation)) +
           std::to_string(int(frame.fit.vertical)) + std::to_string(frame.fit.placement) +
           std::to_string(frame.fit.isOnOtherSide);
    numbers.push_back(frame.fit.offset / 1000);
  }
  return all;
}

Look lookOf(const Version& version, const Node& node) {
  Look look{node.name(), {}};
  std::string& text = look.text;
  if (node.fill && node.fill->kind() != fills::FillKind::none) {
    text += " fill " + std::to_string(int(node.fill->kind()));
    for (const colour::Colour* const colour : node.fill->colours()) look.tell(*colour);
    tellDirection(look, *node.fill, frameOfFill(node));
    if (node.fill->overprints) text += " over";
    if (const auto* const texture = node.fill->as<fills::Texture>()) {
      text += texture->name;
      for (const auto& value : texture->values) text += " " + std::to_string(value[0]);
    }
    if (const auto* const hatch = node.fill->as<fills::Hatch>()) {
      for (const auto& lines : hatch->lines)
        text +=
            " " + std::to_string(lines.spacing / 100) + "c" + std::to_string(int(lines.pen.cap));
    }
  }
  if (node.outline && !node.outline->isNone() && document::showsOutline(node)) {
    const fills::Outline& pen = *node.outline;
    look.numbers.push_back(pen.width / 10);
    text += " pen " + std::to_string(int(pen.kind)) + " " + std::to_string(int(pen.cap)) +
            std::to_string(int(pen.join)) + std::to_string(pen.behindFill) +
            std::to_string(pen.scalesWithObject) + std::to_string(pen.overprints) +
            std::to_string(pen.dashes.sum());
    look.tell(pen.colour);
  }
  if (node.details && node.details->image) {
    const raster::Image& image = *node.details->image;
    text += " image " + std::to_string(int(image.kind()));
    look.numbers.insert(look.numbers.end(), {image.size().width, image.size().height});
  }
  if (node.details && node.details->transparency) {
    const fills::Transparency& clear = *node.details->transparency;
    text += " clear " + std::to_string(clear.levels ? 0 : int(clear.start));
    if (clear.levels) {
      for (const colour::Colour* const level : clear.levels->colours())
        look.tell(colour::Conversion::plain()->convert(*level, colour::Model::grey));
      tellDirection(look, *clear.levels, display::frameOf(version, node));
    }
  }
  if (isText(node)) {
    const text::Story& story = *node.details->story;
    text += " " + story.text();
    // Letters may look alike and yet have formats of their own.
    std::string last;
    for (const auto& [letters, format] : text::alikeLettersOf(story, {0, story.length()})) {
      const text::Type& type = format->types[0];
      std::string one =
          type.family + (type.style.italic ? "i" : "") + std::to_string(type.style.weight);
      const fills::FillPtr fill = format->fill ? format->fill : node.fill;
      for (const colour::Colour* const colour :
           fill ? fill->colours() : std::vector<const colour::Colour*>())
        one += "#" + std::to_string(colour::Conversion::plain()->rgb(*colour).red / 4);
      const std::string whole = one + " " + std::to_string(type.size);
      if (whole == last) continue;
      text += " " + std::to_string(letters.begin) + ":" + one;
      look.numbers.push_back(type.size / 10);
      last = whole;
    }
    for (int i = 0; i < story.paragraphCount(); ++i)
      text += " " + paragraphText(*story.paragraph(i).format,
                                  node.pathType == document::PathType::paragraphText);
    text += frameText(node, look.numbers);
    if (story.isVertical()) text += " upright";
  }
  const URLINFO link = document::webAddressOf(node);
  text += link.address + std::to_string(int(link.region)) + document::bookmarkOf(node) +
          document::targetFrameOf(node).comment;
  const document::NodeFlags& flags = node.flags;
  for (const bool flag :
       {flags.isVisibleItself, flags.isPrintableItself, flags.isLockedItself, flags.master})
    text += flag ? "1" : "0";
  return look;
}

std::vector<RealPoint> pointsOnPage(const Node& node) {
  std::vector<RealPoint> points;
  for (const Point point : node.path->points)
    points.push_back(node.transformation.map(RealPoint(point)));
  return points;
}

/// Whether each point has one of the others beside it.
bool isNear(const std::vector<RealPoint>& points, const std::vector<RealPoint>& others,
            double tolerance) {
  return std::ranges::all_of(points, [&](RealPoint point) {
    return std::ranges::any_of(others,
                               [&](RealPoint other) { return length(point - other) <= tolerance; });
  });
}

bool isInSamePlace(const Rect& here, const Rect& there, double tolerance) {
  return std::abs(here.left - there.left) <= tolerance &&
         std::abs(here.right - there.right) <= tolerance &&
         std::abs(here.bottom - there.bottom) <= tolerance &&
         std::abs(here.top - there.top) <= tolerance;
}

/// What an effect has made of nearly the same curve may have its nodes elsewhere, or some more.
bool isMadeAlike(const Version& a, const Node& first, const Version& b, const Node& second,
                 double tolerance) {
  const Node* const above = a.parent(first);
  return above && isEffectGroup(*above) && isInSamePlace(a.box(first), b.box(second), tolerance);
}

std::string difference(const Version& a, const Node& first, const Version& b, const Node& second,
                       double tolerance) {
  const std::string where = std::to_string(first.id) + ": ";
  if (first.treeNodeType != second.treeNodeType || first.pathType != second.pathType)
    return where + "is of another kind";
  if (const Look here = lookOf(a, first), there = lookOf(b, second); here != there)
    return where + here.all() + " | " + there.all();
  const bool isOtherNumber =
      first.path && second.path && first.path->points.size() != second.path->points.size();
  if (isOtherNumber && isMadeAlike(a, first, b, second, tolerance)) return {};
  if (first.path && second.path) {
    if (first.path->points.size() != second.path->points.size())
      return where + "type " + std::to_string(int(first.pathType)) +
             (first.details && first.details->recipe ? "R" : "") +
             (second.details && second.details->recipe ? "R" : "") + ", " +
             std::to_string(first.path->points.size()) + " nodes, not " +
             std::to_string(second.path->points.size());
    const std::vector<RealPoint> here = pointsOnPage(first), there = pointsOnPage(second);
    for (std::size_t i = 0; i < here.size(); ++i) {
      const double way = length(here[i] - there[i]);
      if (way <= tolerance) continue;
      // Where a computed outline begins may hang on a hair's breadth.
      if ((isNear(here, there, tolerance) && isNear(there, here, tolerance)) ||
          isMadeAlike(a, first, b, second, tolerance / 10))
        break;
      return where + "lies " + std::to_string(way) + " away";
    }
  } else if (bool(first.path) != bool(second.path)) {
    return where + "has no path";
  }
  if (first.children.size() != second.children.size()) {
    // A body may show a sliver more of a side that lies on another one.
    const bool isBody = isEffectGroup(first) && first.pathType == document::PathType::extrude;
    if (isBody && isInSamePlace(a.box(first), b.box(second), tolerance)) return {};
    return where + std::to_string(first.children.size()) + " children, not " +
           std::to_string(second.children.size());
  }
  for (std::size_t i = 0; i < first.children.size(); ++i) {
    const std::string inside =
        difference(a, *a.find(first.children.at(i)), b, *b.find(second.children.at(i)), tolerance);
    if (!inside.empty()) return inside;
  }
  return {};
}

}  // namespace

std::string difference(const Version& a, const Version& b, double tolerance) {
  for (const document::NodeId root : {document::masterRoot, document::pagesRoot}) {
    const std::string found = difference(a, *a.find(root), b, *b.find(root), tolerance);
    if (!found.empty()) return found;
  }
  return {};
}
