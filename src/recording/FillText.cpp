#include <cmath>
#include <map>

#include "colour/Conversion.h"
#include "document/Reach.h"
#include "document/operations/Properties.h"
#include "fills/Halftone.h"
#include "fills/Placement.h"
#include "fills/PrinterTextures.h"
#include "fills/TextureCatalogue.h"
#include "module/automation/CanvasText.h"
#include "module/automation/coVGHatchFill.h"
#include "module/recording/LookTexts.h"
#include "module/recording/Statements.h"

using fills::Fill;
using fills::FillKind;
using fills::Fountain;
using fills::Hatch;
using fills::Texture;

namespace {

/// What is filled: the first object, or the first one in its group.
fills::Frame frameOf(const VBARecord& macro, const Objects& objects) {
  const document::Node* const first = firstPart(macro.version(), objects.front());
  return first ? frameOfFill(*first) : fills::Frame();
}

}  // namespace

int greyLevel(const colour::Colour& colour) {
  return colour::Conversion::plain()->convert(colour, colour::Model::grey)[0];
}

std::string angleText(const Fountain& fountain, const fills::Frame& frame) {
  return numberText(toDegrees(fills::angleOnPage(fountain.angle, frame.toPage)));
}

void writeFountainDetails(VBARecord& macro, const Fountain& fountain, const fills::Frame& frame,
                          bool isGrey) {
  if (fountain.stops.size() > 2) {
    macro.BeginWith(".Colors");
    for (std::size_t i = 1; i + 1 < fountain.stops.size(); ++i) {
      const fills::Stop& stop = fountain.stops[i];
      macro.WriteLine(isGrey ? ".AddGrayLevel " : ".Add ",
                      isGrey ? std::to_string(greyLevel(stop.colour)) : macro.Colour(stop.colour),
                      ", ", std::to_string(stop.position));
    }
    macro.EndWith();
  }
  if (!fountain.span) return;
  const fills::FountainSpan arrow = fills::arrowOf(fountain, frame);
  macro.WriteLine(".StartX = ", macro.X(arrow.start.x));
  macro.WriteLine(".StartY = ", macro.Y(arrow.start.y));
  macro.WriteLine(".EndX = ", macro.X(arrow.end.x));
  macro.WriteLine(".EndY = ", macro.Y(arrow.end.y));
}

namespace {

/// On objects that are turned alike.
void writeFountain(VBARecord& macro, const Painted& painted, const Fountain& fountain) {
  std::string list = joined(
      macro.Colour(fountain.stops.front().colour), ", ", macro.Colour(fountain.stops.back().colour),
      ", ", macro.Constant("kvtFountainFillType", int(fountain.type)), ", ",
      angleText(fountain, frameOf(macro, painted.objects)), ", ",
      std::to_string(std::min(fountain.steps, mostFountainSteps)), ", ",
      std::to_string(fountain.edgePad), ", ", std::to_string(fountain.midPoint), ", ",
      macro.Constant("kvtFountainFillBlendType", int(fountain.blend)));
  if (fountain.type != fills::FountainType::linear)
    list += joined(", ", std::to_string(fountain.centreX), ", ", std::to_string(fountain.centreY));
  if (fountain.stops.size() <= 2 && !fountain.span) {
    painted.call(macro, "Fill.ApplyFountainFill " + list, "ApplyFountainFill " + list);
    return;
  }
  const VBARecord::Named filled = painted.named(macro, VBARecord::noRange);
  macro.BeginWith(joined(filled.text, ".Fill.ApplyFountainFill(", list, ")"));
  writeFountainDetails(macro, fountain, frameOf(macro, filled.order), false);
  macro.EndWith();
}

/// Macros let a fountain run in one direction on the page, and users give it to all objects as it
/// is: those that are turned in different ways need a statement each.
class TurnedObjects {
 public:
  TurnedObjects(const document::Version& version, const Objects& objects) : version_(version) {
    for (const document::NodeId id : objects) add(*version.find(id));
  }
  const std::map<std::pair<Angle, Angle>, Objects>& alike() const { return alike_; }

 private:
  void add(const document::Node& node) {
    const Objects below = objectsMeant(version_, {node.id}, {});
    const auto turn = [&](document::NodeId id) {
      return turnOf(version_.find(id)->transformation);
    };
    const auto first = below.empty() ? turnOf({}) : turn(below.front());
    const bool isPlainGroup = node.treeNodeType == document::TreeNodeType::group;
    if (isPlainGroup && !std::ranges::all_of(below, [&](auto id) { return turn(id) == first; }))
      return version_.forEachChild(node, [&](const document::Node& child) { add(child); });
    alike_[first].push_back(node.id);
  }

  const document::Version& version_;
  std::map<std::pair<Angle, Angle>, Objects> alike_;
};

std::string valueOf(const VBARecord& macro, const fills::TextureValue& value,
                    fills::TextureParameter::Kind kind) {
  using Kind = fills::TextureParameter::Kind;
  const auto percent = [](int part) { return (part * 255 + 50) / 100; };
  switch (kind) {
    case Kind::rgb:
      return macro.Colour(
          colour::Colour::rgb(percent(value[0]), percent(value[1]), percent(value[2])));
    case Kind::hsb:
      return macro.Colour({colour::Model::hsb, {value[0], value[1], value[2], 0}});
    case Kind::cmyk:
      return macro.Colour(colour::Colour::cmyk(value[0], value[1], value[2], value[3]));
    default:
      return std::to_string(value[0]);
  }
}

}  // namespace

void writeTiles(VBARecord& macro, const Fill& fill, const fills::Frame& frame) {
  const fills::Tiling& tiling = *fill.tiling();
  const auto place = fills::tilePlace(fill, frame);
  macro.WriteLine(".MirrorFill = ", boolText(tiling.mirrored));
  macro.WriteLine(".TileOffsetType = ", macro.Constant("kvtTileOffsetType", tiling.shiftsColumns));
  macro.WriteLine(".TileOffset = ", std::to_string(tiling.shift));
  if (!place) return;
  macro.WriteLine(".RotationAngle = ", numberText(toDegrees(place->rotation)));
  macro.WriteLine(".SkewAngle = ", numberText(toDegrees(place->skew)));
  macro.WriteLine(".TileWidth = ", macro.Width(place->width));
  macro.WriteLine(".TileHeight = ", macro.Height(place->height));
  macro.WriteLine(".OriginX = ", macro.Width(place->originX));
  macro.WriteLine(".OriginY = ", macro.Height(place->originY));
}

std::string canvasText(VBARecord& macro, const fills::DotPattern& pattern) {
  constexpr std::size_t longestPiece = 800;
  const std::string data = textOfCanvas(pattern.dots);
  if (data.size() <= longestPiece) return textLiteral(data);
  macro.DeclareVariable("strCanvasData", "String");
  macro.WriteLine("strCanvasData = ", textLiteral(data));
  return "strCanvasData";
}

void writeTextureDetails(VBARecord& macro, const Fill& fill, const fills::Frame& frame) {
  const Texture& texture = *fill.as<Texture>();
  const auto parameters = fills::parametersOf(texture.style);
  std::string values;
  for (std::size_t i = 0; i < parameters.size(); ++i)
    values += joined(i > 0 ? ", " : "", valueOf(macro, texture.values[i], parameters[i].kind));
  macro.WriteLine(".SetProperties ", values);
  macro.WriteLine(".TransformWithShape = ", boolText(texture.tiling.followsObject));
  writeTiles(macro, fill, frame);
  macro.WriteLine(".MaximumTileWidth = ", std::to_string(texture.greatestTileWidth));
  macro.WriteLine(".Resolution = ", std::to_string(texture.resolution));
}

namespace {

void writeDots(VBARecord& macro, const Painted& painted, const Fill& fill) {
  const fills::DotPattern& pattern = *fill.as<fills::DotPattern>();
  const VBARecord::Named filled = painted.named(macro, VBARecord::noRange);
  macro.BeginWith(joined(filled.text, ".Fill.ApplyPatternFill(kvtTwoColorPattern, ",
                         canvasText(macro, pattern), ", 0, ", macro.Colour(pattern.foreground),
                         ", ", macro.Colour(pattern.background), ", ",
                         boolText(pattern.tiling.followsObject), ")"));
  writeTiles(macro, fill, frameOf(macro, filled.order));
  macro.EndWith();
}

/// Macros load the tile from the file that it came from.
template <class Pattern>
void writePicture(VBARecord& macro, const Painted& painted, const Fill& fill, const char* type) {
  const Pattern& pattern = *fill.as<Pattern>();
  if (!std::filesystem::path(pattern.name).is_absolute()) throw Unrecordable();
  const VBARecord::Named filled = painted.named(macro, VBARecord::noRange);
  macro.BeginWith(joined(filled.text, ".Fill.ApplyPatternFill(", type, ", ",
                         textLiteral(pattern.name), ", , , , ",
                         boolText(pattern.tiling.followsObject), ")"));
  writeTiles(macro, fill, frameOf(macro, filled.order));
  macro.EndWith();
}

void writeTexture(VBARecord& macro, const Painted& painted, const Fill& fill) {
  const Texture& texture = *fill.as<Texture>();
  const VBARecord::Named filled = painted.named(macro, VBARecord::noRange);
  macro.BeginWith(joined(filled.text, ".Fill.ApplyTextureFill(", textLiteral(texture.name), ", ",
                         textLiteral(texture.library), ")"));
  writeTextureDetails(macro, fill, frameOf(macro, filled.order));
  macro.EndWith();
}

/// With the first lines of a hatch the arguments of the whole follow at their places.
std::string linesText(const VBARecord& macro, const fills::HatchLines& lines, bool isFirst) {
  constexpr int penArguments = 5;
  const fills::Outline& pen = lines.pen;
  std::string text = joined(numberText(toDegrees(lines.angle)), ", ", macro.Height(lines.spacing),
                            ", ", macro.Width(lines.shift), ", ", macro.Width(lines.origin.x), ", ",
                            macro.Height(lines.origin.y));
  int written = 1;
  if (pen.isNone()) {
    text += ", 0";
  } else {
    text += joined(", ", macro.Width(pen.width), ", ", macro.Colour(pen.colour));
    written = 2;
    if (pen.kind != fills::OutlineKind::solid) {
      text += ", " + outlineStyleText(pen);
      written = 3;
    }
    if (pen.kind == fills::OutlineKind::dashed) {
      const auto dot = pen.dotLength ? pen.dotLength : pen.width;
      text += ", " + macro.Width(double(dot) * pen.dashes.sum());
      written = 4;
    }
  }
  for (; isFirst && written < penArguments; ++written) text += ", ";
  return text;
}

/// What their arguments don't tell: ends, corners, nib and screen.
std::vector<std::string> restOfPen(const VBARecord& macro, const fills::Outline& pen) {
  WOutlineFlags parts;
  if (pen.cap != geometry::Cap::flat) parts.add(WOutlineFlags::caps);
  if (pen.join != geometry::Join::mitred) parts.add(WOutlineFlags::join);
  if (pen.nibStretch != 100) parts.add(WOutlineFlags::nibAngle | WOutlineFlags::nibStretch);
  std::vector<std::string> members;
  if (parts.isDirty() && !pen.isNone())
    members.push_back("Outline.SetProperties " + outlineArguments(macro, pen, parts));
  if (pen.colour.isSpot() && fills::shapeOf(pen.screen))
    members.push_back("Outline.PSScreen." + screenText(pen.screen));
  return members;
}

/// How the whole is laid on an object, as arguments that follow others.
std::string hatchPlaceText(const VBARecord& macro, const Fill& fill, const fills::Frame& frame) {
  const Hatch& hatch = *fill.as<Hatch>();
  Fill onPage = fill;
  fills::setFollowsObject(onPage, false, frame);
  const fills::Stretching place = fills::Stretching::of(onPage.placement);
  std::string text =
      joined(", ", hatch.background.isNone() ? "Nothing" : macro.Colour(hatch.background), ", ",
             boolText(hatch.followsObject), ", ", boolText(hatch.linesFollowObject), ", ",
             boolText(hatch.scalesLineWidths));
  const double values[] = {hatch.scale * (place.x + place.y) / 2,
                           hatch.lineWidthScale * scaleOfPens(hatch, frame), place.rotationDegrees,
                           place.skewDegrees};
  constexpr double usual[] = {1, 1, 0, 0};
  int last = 4;
  while (last > 0 && numberText(values[last - 1]) == numberText(usual[last - 1])) --last;
  for (int i = 0; i < last; ++i) text += ", " + numberText(values[i]);
  return text;
}

void writeHatch(VBARecord& macro, const Painted& painted, const Fill& fill) {
  const Hatch& hatch = *fill.as<Hatch>();
  const bool isFromLibrary = hatch.isFromLibrary && !hatch.library.empty() && !hatch.name.empty();
  const std::vector<std::string> restOfFirst = restOfPen(macro, hatch.lines.front().pen);
  if (isFromLibrary || (hatch.lines.size() == 1 && restOfFirst.empty())) {
    const VBARecord::Named filled = painted.named(macro);
    const std::string place = hatchPlaceText(macro, fill, frameOf(macro, filled.order));
    const bool isRange = filled.kind == VBARecord::Named::range;
    macro.WriteLine(
        filled.text, isRange ? ".Apply" : ".Fill.Apply",
        isFromLibrary
            ? joined("HatchFill ", textLiteral(hatch.library), ", ", textLiteral(hatch.name))
            : "CustomHatchFill " + linesText(macro, hatch.lines.front(), true),
        place);
    return;
  }
  macro.Need(painted.objects);
  macro.DeclareVariable("f", "Fill");
  macro.WriteLine("Set f = ActiveDocument.CreateFill()");
  // It lies on no object yet.
  macro.BeginWith(joined("f.ApplyCustomHatchFill(", linesText(macro, hatch.lines.front(), true),
                         hatchPlaceText(macro, fill, {}), ")"));
  macro.WriteMembers(".Patterns(1)", restOfFirst);
  for (std::size_t i = 1; i < hatch.lines.size(); ++i) {
    macro.WriteLine(".AddPattern ", linesText(macro, hatch.lines[i], false));
    macro.WriteMembers(joined(".Patterns(", std::to_string(i + 1), ")"),
                       restOfPen(macro, hatch.lines[i].pen));
  }
  macro.EndWith();
  painted.call(macro, "Fill.CopyAssign f", "ApplyFill f");
}

}  // namespace

void RecordFill(VBARecord& macro, const Painted& painted, const Fill& fill) {
  switch (fill.kind()) {
    case FillKind::none:
      painted.call(macro, "Fill.ApplyNoFill", "ApplyNoFill");
      break;
    case FillKind::uniform: {
      const colour::Colour& colour = fill.as<fills::Uniform>()->colour;
      painted.call(macro, "Fill.UniformColor" + macro.ColourAssign(colour),
                   "ApplyUniformFill " + macro.Colour(colour));
      break;
    }
    case FillKind::fountain: {
      macro.Need(painted.objects);
      const TurnedObjects turned(macro.version(), painted.objects);
      for (const auto& [turn, alike] : turned.alike())
        writeFountain(macro, turned.alike().size() > 1 ? Painted{alike} : painted,
                      *fill.as<Fountain>());
      break;
    }
    case FillKind::printerTexture: {
      const auto& texture = *fill.as<fills::PrinterTexture>();
      const std::string text = painted.named(macro, VBARecord::noRange).text;
      std::string values;
      for (const int value : texture.values)
        values += joined(values.empty() ? "" : ", ", std::to_string(value));
      macro.WriteLine(text, ".Fill.ApplyPostScriptFill(", textLiteral(fills::nameOf(texture)),
                      ").SetProperties ", values);
      break;
    }
    case FillKind::dotPattern:
      writeDots(macro, painted, fill);
      break;
    case FillKind::imagePattern:
      writePicture<fills::ImagePattern>(macro, painted, fill, "kvtBitmapPattern");
      break;
    case FillKind::drawingPattern:
      writePicture<fills::DrawingPattern>(macro, painted, fill, "kvtFullColorPattern");
      break;
    case FillKind::texture:
      writeTexture(macro, painted, fill);
      break;
    case FillKind::hatch:
      writeHatch(macro, painted, fill);
      break;
    default:
      // Meshes.
      throw Unrecordable();
  }
  if (fills::canBeScreened(fill))
    painted.call(macro, "Fill.PSScreen." + screenText(*fill.screen()), {}, VBARecord::noRange);
}
