#include "module/finding/LikeSelected.h"

#include <algorithm>
#include <cmath>

#include "document/EffectGroups.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "fills/Relaying.h"
#include "module/docview/WVGDoc.h"
#include "module/finding/LookTest.h"
#include "module/finding/ObjectTest.h"
#include "module/selection/NodeTests.h"
#include "module/selection/text/TextAttributes.h"
#include "raster/Image.h"
#include "tools/dimension/Dimension.h"
#include "tools/dimension/DimensionLines.h"

using document::Node;
using document::Version;
using selection::recipeOf;

namespace finding {

namespace {

template <class Value>
void ask(Condition<Value>& condition, Value value) {
  condition.value = std::move(value);
  condition.isOn = true;
}

/// The object that the selection is about: what an effect is made from, the text that runs along
/// another object, the dimension beside what it measures. Null for several.
const Node* described(const Version& version, const document::Selection& selection) {
  constexpr std::size_t most = 4;
  if (selection.size() > most) return nullptr;
  const std::vector<document::NodeId> ids =
      nodesMeant(version, selection.ids(), {}, document::Partners::controls);
  std::vector<const Node*> objects;
  for (const document::NodeId id : ids) {
    const Node* const node = version.find(id);
    if (!node) return nullptr;
    if (tools::dimensionOf(*node)) return node;
    if (ids.size() == 1 || !selection::carriesText(version, *node)) objects.push_back(node);
  }
  const bool isBlend =
      document::effectMeantBy(version, ids, document::PathType::blend) != document::noNode;
  return objects.size() == 1 || (isBlend && !objects.empty()) ? objects.front() : nullptr;
}

void takeSize(const Version& version, const Node& node, SizeTest& size) {
  const RealPoint present = sizeOf(version, node);
  ask(size.width, present.x);
  ask(size.height, present.y);
}

void take(const Node& node, RectangleTest& test) {
  const auto* const recipe = recipeOf<document::RectangleRecipe>(&node);
  if (!recipe) return;
  const double half = std::min(recipe->width, recipe->height) / 2.0;
  const auto percent = [&](std::int32_t radius) {
    return half > 0 ? int(std::round(radius * 100 / half)) : 0;
  };
  const auto [least, greatest] = std::ranges::minmax(recipe->corners);
  test.isForAllCorners = least == greatest;
  if (test.isForAllCorners) return ask<int>(test.roundness, percent(greatest));
  // Sharp corners and whole arcs are nothing special.
  int smallest = 100;
  for (const std::int32_t radius : recipe->corners)
    if (const int own = percent(radius); own > 0) smallest = std::min(smallest, own);
  ask(test.roundness, smallest);
}

void take(const Node& node, EllipseTest& test) {
  const auto* const recipe = recipeOf<document::EllipseRecipe>(&node);
  const bool isWhole = !recipe || recipe->start == recipe->end;
  ask(test.shape, isWhole         ? EllipseTest::Shape::whole
                  : recipe->isPie ? EllipseTest::Shape::pie
                                  : EllipseTest::Shape::arc);
  if (isWhole) return;
  test.hasAngles = true;
  test.start = recipe->start;
  test.end = recipe->end;
}

void take(const Node& node, PolygonTest& test) {
  const auto* const recipe = recipeOf<document::PolygonRecipe>(&node);
  if (!recipe) return;
  ask<int>(test.corners, recipe->corners);
  ask(test.shape,
      document::isStar(*recipe) ? PolygonTest::Shape::star : PolygonTest::Shape::polygon);
  if (document::isStar(*recipe)) ask<int>(test.sharpness, recipe->step - 1);
}

void take(const WVGDoc& document, const Node& node, LetterTest& test) {
  const WNodeHandle text = document.handle(node);
  const TXT_Attributes look = asShown(attributesOf(text), text);
  const text::ScriptGroup script = text::scriptGroup(look.character.language);
  const text::Type& type = look.character.type(script);
  const auto take = [&](text::Field field, auto& condition, const auto& value) {
    if (look.has(text::of(field, script))) ask(condition, value);
  };
  using text::Field;
  if (!type.family.empty()) take(Field::family, test.family, type.family);
  take(Field::size, test.size, type.size);
  if (look.has(text::of(Field::slant, script))) take(Field::weight, test.style, type.style);
  take(Field::underline, test.underline, type.underline);
  take(Field::overline, test.overline, type.overline);
  take(Field::strikeout, test.strikeout, type.strikeout);
  take(Field::capitals, test.capitals, type.capitals);
  take(Field::elevation, test.elevation, type.elevation);
  const text::Story& story = *node.details->story;
  const int first = story.place(document::rangeOfFrame(node).begin).paragraph;
  if (look.has(Field::alignment)) ask(test.alignment, alignmentOf(node, story.paragraph(first)));
}

void takeDimension(const Version& version, const Node& node, CFindInfo& info) {
  const document::DimensionRecipe& dimension = *tools::dimensionOf(node);
  const auto takeWriting = [&](auto& test) {
    ask<int>(test.precision, dimension.precision);
    ask(test.prefix, dimension.prefix);
    ask(test.suffix, dimension.suffix);
  };
  const double value = std::abs(tools::linesOf(dimension, 0).value);
  switch (*kindOf(node)) {
    case Kind::angularDimension:
      ask(info.angularDimension.angle, value);
      return takeWriting(info.angularDimension);
    case Kind::callout:
      if (std::string words = tools::wordsOf(version, node); !words.empty())
        ask(info.callout.words, std::move(words));
      return;
    default:
      ask(info.linearDimension.distance, value);
      ask<int>(info.linearDimension.style, dimension.style);
      return takeWriting(info.linearDimension);
  }
}

bool takeKind(const WVGDoc& document, const Node& node, CFindInfo& info) {
  const Version& version = document.version();
  const std::optional<Kind> kind = kindOf(node);
  if (!kind) return false;
  info.kinds.set(std::size_t(*kind));
  switch (*kind) {
    case Kind::curve:
      ask(info.curve.nodes, CountCurveNodes(node));
      break;
    case Kind::rectangle:
      take(node, info.rectangle);
      takeSize(version, node, info.rectangle.size);
      break;
    case Kind::ellipse:
      take(node, info.ellipse);
      takeSize(version, node, info.ellipse.size);
      break;
    case Kind::polygon:
      take(node, info.polygon);
      takeSize(version, node, info.polygon.size);
      break;
    case Kind::artisticText:
      take(document, node, info.artisticText);
      break;
    case Kind::paragraphText:
      take(document, node, info.paragraphText);
      break;
    case Kind::textOnPath:
      take(document, node, info.textOnPath);
      break;
    case Kind::linearDimension:
    case Kind::angularDimension:
    case Kind::callout:
      takeDimension(version, node, info);
      break;
    case Kind::bitmap:
      if (node.details && node.details->image) ask(info.bitmap, modeOf(*node.details->image));
      break;
    case Kind::embedded:
      ask(info.embedded, typeOfEmbedded(node));
      break;
    default:
      break;
  }
  return true;
}

void takeFill(const Node& node, CFindInfo& info) {
  fills::FillPtr fill;
  eachFill(node, [&](const fills::FillPtr& each) {
    if (!fill) fill = each;
  });
  const FillType type = fill ? fillTypeOf(fill->kind()) : FillType::none;
  if (type == FillType::count) return;
  info.fills.set(std::size_t(type));
  if (type == FillType::uniform) {
    ask(info.uniform.colour, fill->as<fills::Uniform>()->colour);
    ask(info.uniform.overprints, fill->overprints);
  } else if (type != FillType::none && type != FillType::mesh) {
    ask(info.samples[std::size_t(type)], fill);
  }
}

void takeOutline(const Version& version, const Node& node, CFindInfo& info) {
  const Node* const bearer = bearerOfOutline(version, node);
  if (!bearer) return;
  fills::OutlinePtr outline;
  eachOutline(*bearer, [&](const fills::OutlinePtr& each) {
    if (!outline) outline = each;
  });
  info.noOutline = !outline || outline->isNone();
  info.anyOutline = !info.noOutline;
  if (info.noOutline) return;
  OutlineTest& test = info.outline;
  ask<std::int32_t>(test.width, toUnit(fills::widthOnPage(outline, bearer->transformation)));
  ask(test.colour, outline->colour);
  ask<bool>(test.isBehindFill, outline->behindFill);
  ask<bool>(test.scalesWithObject, outline->scalesWithObject);
  ask<bool>(test.overprints, outline->overprints);
  ask(test.cap, outline->cap);
}

bool isClosed(const Node& node) {
  return node.path && std::ranges::all_of(node.path->types, [](geometry::NodeType type) {
           return !type.isStart() || type.isClosed();
         });
}

}  // namespace

std::optional<CFindInfo> TakeCriteriaFromSelection(const WVGDoc& document) {
  const Version& version = document.version();
  const Node* const selected = described(version, document.selection());
  if (!selected) return std::nullopt;
  const Node& node = ResolveLensObject(version, *selected);
  CFindInfo info = CFindInfo::fresh(&document);
  if (!takeKind(document, node, info)) return std::nullopt;
  takeEffects(version, *selected, info);
  const bool isPicture = has(info.kinds, Kind::bitmap) || has(info.kinds, Kind::embedded);
  const bool isDimension = node.treeNodeType != document::TreeNodeType::object;
  const bool isOpen = has(info.kinds, Kind::curve) && !isClosed(node);
  if (!isPicture && !isDimension && !isOpen) takeFill(node, info);
  if (!isPicture) takeOutline(version, node, info);
  return info;
}

}  // namespace finding
