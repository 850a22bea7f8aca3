#include "module/selection/ObjectKinds.h"

#include <cmath>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/Recipe.h"
#include "document/TextFrames.h"
#include "document/operations/Containers.h"
#include "module/selection/NodeTests.h"
#include "module/selection/SelectionFacts.h"
#include "raster/Image.h"

using document::Node;
using document::PathType;
using document::TreeNodeType;
using document::Version;

namespace {

/// Kinds that are told by their name alone.
constexpr std::pair<PathType, int> plainKinds[] = {
    {PathType::rectangle, 28907},  {PathType::curve, 28909},
    {PathType::guideline, 29091},  {PathType::connector, 29072},
    {PathType::blend, 28994},      {PathType::contour, 29035},
    {PathType::extrude, 28995},    {PathType::bevel, 29065},
    {PathType::dropShadow, 29094}, {PathType::artisticMedia, 29084},
    {PathType::mesh, 29118},       {PathType::embedded, 28988},
    {PathType::formObject, 29110}, {PathType::filterObject, 31957},
    {PathType::liveShape, 30156},  {PathType::activeObject, 29111},
};

std::size_t objectsIn(const Version& version, const Node& group) {
  std::size_t objects = 0;
  version.forEachChild(group, [&](const Node& member) {
    objects += member.treeNodeType == TreeNodeType::group ? objectsIn(version, member) : 1;
  });
  return objects;
}

std::string groupText(const Version& version, const Node& group) {
  const std::size_t objects = objectsIn(version, group);
  return objects == 1 ? loadString("status.group-of-one")
                      : filled(loadString(28906), {std::to_string(objects)});
}

std::string ellipseText(const Node& node) {
  const auto* ellipse = selection::recipeOf<document::EllipseRecipe>(&node);
  if (!ellipse || ellipse->start == ellipse->end) return loadString(28908);
  return loadString(ellipse->isPie ? "status.pie" : "status.arc");
}

std::string polygonText(const Node& node) {
  const auto* polygon = selection::recipeOf<document::PolygonRecipe>(&node);
  if (!polygon) return loadString(29000);
  return filled(polygon->step > 1 ? loadString("status.star") : loadString(29005),
                {std::to_string(polygon->corners)});
}

std::string textText(const Node& node) {
  return loadString(selection::isFittedText(node)             ? 28997
                    : node.pathType == PathType::artisticText ? 29055
                                                              : 29054);
}

std::string FormatBitmapColorModeText(const raster::Image& image) {
  switch (image.kind()) {
    case raster::Kind::rgb:
    case raster::Kind::rgb16:
      return loadString(31216);
    case raster::Kind::cmyk:
      return loadString(31215);
    case raster::Kind::grey:
    case raster::Kind::grey16:
      return loadString(31214);
    case raster::Kind::blackWhite:
      return loadString(28912);
    case raster::Kind::palette:
      return loadString(image.isDuotone() ? 31218 : 31219);
    case raster::Kind::lab:
      return loadString(31217);
    case raster::Kind::deviceN:
      return loadString(32108);
    default:
      return filled(loadString(31220), {std::to_string(image.bitsPerPixel())});
  }
}

std::string bitmapText(const Node& node) {
  if (!node.details || !node.details->image) return loadString(28911);
  return filled(loadString(31221), {FormatBitmapColorModeText(*node.details->image)});
}

}  // namespace

std::string kindText(const Version& version, const Node& node) {
  if (node.treeNodeType == TreeNodeType::group) return groupText(version, node);
  switch (node.pathType) {
    case PathType::ellipse:
      return ellipseText(node);
    case PathType::polygon:
      return polygonText(node);
    case PathType::artisticText:
    case PathType::paragraphText:
      return textText(node);
    case PathType::bitmap:
      return bitmapText(node);
    case PathType::object3D:
      return loadString("status.3d");
    case PathType::dimension:
      return loadString(selection::kindOf(node) == selection::Kind::callout ? 29046 : 29053);
    default: {
      const auto row =
          std::ranges::find(plainKinds, node.pathType, &std::pair<PathType, int>::first);
      return loadString(row == std::end(plainKinds) ? 31487 : row->second);
    }
  }
}

std::string linkedKindText(const Version& version, const Node& node) {
  const std::string kind = kindText(version, node);
  const int part = selection::isClone(node)                  ? 29048
                   : selection::isCloneMaster(version, node) ? 29049
                   : selection::isControl(version, node)     ? 29028
                                                             : 0;
  return part == 0 ? kind : filled(loadString(part), {kind});
}

std::string remarksOn(const Version& version, const Node& node) {
  const auto* guideline = selection::recipeOf<document::GuidelineRecipe>(&node);
  const std::pair<bool, const char*> remarks[] = {
      {node.details && node.details->lens, "29045"},
      {document::contentsOf(version, node) != nullptr, "status.with-contents"},
      {guideline && guideline->isPreset, "30429"},
  };
  std::string text;
  for (const auto& [holds, remark] : remarks) {
    if (holds) text += (text.empty() ? "" : ", ") + loadString(remark);
  }
  return text;
}

std::string fontStyleName(fonts::Style style) {
  const std::string weight = loadString("font.weight" + std::to_string(style.weight));
  if (!style.italic) return weight;
  const std::string italic = loadString("font.italic");
  return style.weight == fonts::Style().weight ? italic : weight + " " + italic;
}

std::string FormatBitmapResolutionText(const Node& node) {
  if (!node.details || !node.details->image) return {};
  const Rect& box = node.details->imageBox;
  const auto dotsPerInch = [&node](int dots, RealPoint side) {
    const double inches = length(node.transformation.mapVector(side)) / unitsPerInch;
    return std::to_string(inches > 0 ? std::llround(dots / inches) : 0);
  };
  const std::string across = dotsPerInch(node.details->image->width(), {double(box.width()), 0});
  const std::string up = dotsPerInch(node.details->image->height(), {0, double(box.height())});
  return filled(across == up ? loadString("status.dpi") : loadString(29642), {across, up});
}

std::string withCapital(const std::string& text) {
  const std::u32string letters = toUtf32(text);
  return letters.empty() ? text : toUpper(toUtf8(letters.substr(0, 1))) + toUtf8(letters.substr(1));
}
