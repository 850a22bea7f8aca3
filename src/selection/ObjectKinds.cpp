#include "module/selection/ObjectKinds.h"

#include <cmath>
#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/NumberedProperties.h"
#include "document/PictureLinks.h"
#include "document/Recipe.h"
#include "document/Symbols.h"
#include "document/TextFrames.h"
#include "document/operations/Bending.h"
#include "document/operations/Containers.h"
#include "document/operations/Rollovers.h"
#include "module/selection/NodeTests.h"
#include "module/selection/SelectionFacts.h"
#include "names/texts/status.h"
#include "names/texts/symbols.h"
#include "names/texts/text.h"
#include "names/texts/web.h"
#include "raster/Image.h"

using document::Node;
using document::PathType;
using document::TreeNodeType;
using document::Version;

namespace {

/// Kinds that are told by their name alone.
constexpr std::pair<PathType, TextId> plainKinds[] = {
    {PathType::rectangle, texts::rectangle},
    {PathType::curve, texts::curve},
    {PathType::guideline, texts::guide},
    {PathType::connector, texts::connector},
    {PathType::contour, texts::contour},
    {PathType::extrude, texts::extrusion},
    {PathType::bevel, texts::bevel},
    {PathType::dropShadow, texts::dropShadow},
    {PathType::artisticMedia, texts::brushStroke},
    {PathType::mesh, texts::mesh},
    {PathType::formObject, texts::formField},
    {PathType::filterObject, texts::foreignObject},
    {PathType::liveShape, texts::liveShape},
    {PathType::sound, texts::soundObject},
};

/// Effects of its objects are none themselves.
std::string groupText(const Version& version, const Node& group) {
  std::size_t objects = group.children.size();
  // Larger groups come from imports, which make no effects.
  constexpr std::size_t mostLookedAt = 10'000;
  if (objects <= mostLookedAt)
    version.forEachChild(group,
                         [&](const Node& child) { objects -= document::isEffectGroup(child); });
  return objects == 1 ? loadString(texts::statusGroupOfOne)
                      : filled(loadString(texts::groupOfObjects), {std::to_string(objects)});
}

/// One with a shape that also begins or ends another blend.
bool isCompoundBlend(const Version& version, const Node& blend) {
  return std::ranges::any_of(controlsOf(blend), [&](document::NodeId id) {
    const Node* const control = version.find(id);
    return control &&
           std::ranges::any_of(effectsOn(version, *control), [&](document::NodeId other) {
             return other != blend.id && version.find(other)->pathType == PathType::blend;
           });
  });
}

std::string ellipseText(const Node& node) {
  const auto* ellipse = selection::recipeOf<document::EllipseRecipe>(&node);
  if (!ellipse || ellipse->start == ellipse->end) return loadString(texts::ellipse);
  return loadString(ellipse->isPie ? texts::statusPie : texts::statusArc);
}

std::string polygonText(const Node& node) {
  const auto* polygon = selection::recipeOf<document::PolygonRecipe>(&node);
  if (!polygon) return loadString(texts::polygon);
  return filled(document::isStar(*polygon) ? loadString(texts::statusStar)
                                           : loadString(texts::polygonWithCorners),
                {std::to_string(polygon->corners)});
}

std::string textText(const Node& node) {
  return loadString(selection::isFittedText(node)             ? texts::textOnPath
                    : node.pathType == PathType::artisticText ? texts::freeText
                                                              : texts::framedText);
}

std::string bitmapText(const Node& node) {
  if (!node.details || !node.details->image) return loadString(texts::bitmap);
  const std::string kind =
      filled(loadString(texts::bitmapOfMode), {FormatBitmapColorModeText(*node.details->image)});
  const auto link = document::pictureLinkOf(node);
  if (!link) return kind;
  const std::string name = std::filesystem::path(link->file).filename().string();
  return filled(loadString(texts::linkedBitmap), {kind, name});
}

/// "blend, drop shadow"; empty for an object on which nothing hangs.
std::string madeFrom(const Version& version, const Node& node) {
  std::vector<std::string> kinds;
  for (const document::NodeId id : effectsOn(version, node)) {
    const Node& effect = *version.find(id);
    // Nobody who moves an object from frame to frame thinks of the blends between these.
    if (isKeyFrameBlend(version, effect)) continue;
    const std::string kind = kindText(version, effect);
    if (std::ranges::count(kinds, kind) == 0) kinds.push_back(kind);
  }
  if (selection::carriesText(version, node)) kinds.push_back(loadString(texts::carriedText));
  std::string all;
  for (const std::string& kind : kinds) all += (all.empty() ? "" : ", ") + kind;
  return all;
}

}  // namespace

std::string FormatBitmapColorModeText(const raster::Image& image) {
  switch (image.kind()) {
    case raster::Kind::rgb:
    case raster::Kind::rgb16:
      return loadString(texts::rgbMode);
    case raster::Kind::cmyk:
      return loadString(texts::cmykMode);
    case raster::Kind::grey:
    case raster::Kind::grey16:
      return loadString(texts::greyMode);
    case raster::Kind::blackWhite:
      return loadString(texts::blackAndWhiteMode);
    case raster::Kind::palette:
      return loadString(image.isDuotone() ? texts::duotoneMode : texts::paletteMode);
    case raster::Kind::lab:
      return loadString(texts::labMode);
    case raster::Kind::deviceN:
      return loadString(texts::multiInkMode);
    default:
      return filled(loadString(texts::bitsPerPixel), {std::to_string(image.bitsPerPixel())});
  }
}

std::string kindText(const Version& version, const Node& node) {
  for (const auto made : {document::componentShapeProperty, document::componentEffectProperty}) {
    if (const auto* const component = document::findProperty<std::string>(node, made))
      return *component;
  }
  if (node.treeNodeType == TreeNodeType::group) return groupText(version, node);
  if (const Node* definition = version.find(definitionOf(node))) {
    return filled(loadString(texts::symbolsKind), {definition->name()});
  }
  if (document::shownStateOf(node) != document::MouseState::none)
    return loadString(texts::rolloverKind);
  switch (node.pathType) {
    case PathType::ellipse:
      return ellipseText(node);
    case PathType::polygon:
      return polygonText(node);
    case PathType::blend:
      return loadString(isCompoundBlend(version, node) ? texts::compoundBlend : texts::blend);
    case PathType::artisticText:
    case PathType::paragraphText:
      return textText(node);
    case PathType::bitmap:
      return bitmapText(node);
    case PathType::object3D:
      return loadString(texts::status3d);
    case PathType::embedded:
      return loadString(document::fileLinkOf(node) ? texts::linkedFileObject
                                                   : texts::embeddedObject);
    case PathType::activeObject: {
      constexpr std::int64_t applet = 0;
      const bool isApplet =
          document::propertyOf<std::int64_t>(node, document::activeKindProperty) == applet;
      return loadString(isApplet ? texts::javaApplet : texts::fileOnWebPage);
    }
    case PathType::dimension:
      return loadString(selection::kindOf(node) == selection::Kind::callout ? texts::callout
                                                                            : texts::dimension);
    default: {
      const auto row =
          std::ranges::find(plainKinds, node.pathType, &std::pair<PathType, TextId>::first);
      return loadString(row == std::end(plainKinds) ? texts::anyObject : row->second);
    }
  }
}

std::string linkedKindText(const Version& version, const Node& node) {
  const std::string kind = kindText(version, node);
  if (selection::isClone(node)) return filled(loadString(texts::clonedKind), {kind});
  if (selection::isCloneMaster(version, node)) {
    return filled(loadString(texts::originalKind), {kind});
  }
  const std::string made = madeFrom(version, node);
  return made.empty() ? kind : filled(loadString(texts::controlKind), {kind, made});
}

std::string remarksOn(const Version& version, const Node& node) {
  const auto* guideline = selection::recipeOf<document::GuidelineRecipe>(&node);
  const std::pair<bool, TextId> remarks[] = {
      {node.details && node.details->lens,
       node.treeNodeType == TreeNodeType::group ? texts::lensGroupPart : texts::lensPart},
      {isBentBy(version, node, document::EffectKind::envelope), texts::envelopePart},
      {isBentBy(version, node, document::EffectKind::perspective), texts::perspectivePart},
      {isBentBy(version, node, document::EffectKind::distortion), texts::distortionPart},
      {document::contentsOf(version, node) != nullptr &&
           document::shownStateOf(node) == document::MouseState::none,
       texts::statusWithContents},
      {guideline && guideline->isPreset, texts::presetPart},
      {document::findProperty<std::string>(node, document::svgAttributesProperty) != nullptr,
       texts::svgPart},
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
  const std::string italic = loadString(texts::fontItalic);
  return style.weight == fonts::Style().weight ? italic : weight + " " + italic;
}

std::string FormatBitmapResolutionText(const Node& node) {
  if (!node.details || !node.details->image) return {};
  const Rect& box = node.details->imageBox;
  const auto dotsPerInch = [&node](int dots, RealPoint side) {
    const double inches = length(node.transformation.mapVector(side)) / unitsPerInch;
    return std::to_string(inches > 0 ? std::llround(dots / inches) : 0);
  };
  const PixelSize pixels = document::pixelsOf(node);
  const std::string across = dotsPerInch(pixels.width, {double(box.width()), 0});
  const std::string up = dotsPerInch(pixels.height, {0, double(box.height())});
  return filled(across == up ? loadString(texts::statusDpi) : loadString(texts::dpiAcrossAndUp),
                {across, up});
}

const char* kindIcon(selection::Kind kind) {
  using enum selection::Kind;
  switch (kind) {
    case nothing:
      return "page-setup";
    case curve:
      return "draw-bezier-curves";
    case rectangle:
      return "rectangle";
    case ellipse:
      return "ellipse";
    case polygon:
      return "polygon";
    case text:
      return "draw-text";
    case bitmap:
      return "insert-image";
    case guideline:
      return "guides";
    case dimension:
      return "dimension-slanted";
    case callout:
      return "callout";
    case connector:
      return "draw-connector";
    case blend:
      return "blend";
    case contour:
      return "path-outset";
    case extrusion:
      return "cube";
    case shadow:
      return "drop-shadow";
    case brushStroke:
      return "draw-brush";
    default:
      return "group";
  }
}

const char* kindIcon(const Node& node) {
  switch (node.pathType) {
    case PathType::dropShadow:
      return "drop-shadow";
    case PathType::embedded:
      return "link";
    default:
      return kindIcon(selection::kindOf(node));
  }
}

std::string withCapital(const std::string& text) {
  const std::u32string letters = toUtf32(text);
  return letters.empty() ? text : toUpper(toUtf8(letters.substr(0, 1))) + toUtf8(letters.substr(1));
}
