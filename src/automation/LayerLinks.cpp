// Lines between shapes, and dimensions: both follow what they are tied to.
#include "base/Text.h"
#include "document/PageTree.h"
#include "document/TextFrames.h"
#include "document/operations/Properties.h"
#include "module/automation/LineStyles.h"
#include "module/automation/coVGLayer.h"
#include "module/automation/coVGSnapPoint.h"
#include "module/automation/text/TextAttributes.h"
#include "module/docview/ViewInUse.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "names/texts/macros.h"
#include "tools/base/ExactEnds.h"
#include "tools/connector/ConnectorTool.h"
#include "tools/dimension/Dimension.h"
#include "tools/dimension/DimensionEnds.h"
#include "tools/dimension/DimensionPlane.h"
#include "tools/dimension/DimensionTool.h"

using document::DimensionRecipe;
using document::LinkRole;

namespace {

// Has to run before the points are used, as the callers dereference them without a further test. A
// point without a shape is free and fits any drawing; one on a shape must belong to this drawing.
void needPoints(std::initializer_list<const coVGSnapPoint*> points, const BoundDrawing* drawing) {
  for (const coVGSnapPoint* const point : points) {
    if (!point) com::fail(E_INVALIDARG, texts::automationNoPoint);
    if (point->shape() && point->drawing().get() != drawing)
      com::fail(E_INVALIDARG, texts::automationOtherDrawing);
  }
}
/// Where nobody says where the text stands, the line lies above what is measured, or on its right
/// where that is steep.
Point besideMiddle(Point from, Point to, DimensionRecipe::Kind kind) {
  // Ten millimetres in document units. In millimetres, from (0, 0) to (100, 20): horizontal gives
  // (50, 30), vertical (110, 10) and slanted (50, 20). From (0, 0) to (20, 100), slanted is steep
  // and gives (20, 50).
  constexpr double gap = 10 * unitsPerMillimetre;
  const RealPoint middle = (RealPoint(from) + RealPoint(to)) * 0.5;
  const double right = std::max(from.x, to.x) + gap, above = std::max(from.y, to.y) + gap;
  if (kind == DimensionRecipe::Kind::vertical) return rounded({right, middle.y});
  // Equal spans count as not steep, so the text of a line at 45 degrees goes above it.
  const bool isSteep = std::abs(to.y - from.y) > std::abs(to.x - from.x);
  if (kind == DimensionRecipe::Kind::slanted && isSteep) return rounded({middle.x + gap, middle.y});
  return rounded({middle.x, kind == DimensionRecipe::Kind::horizontal ? above : middle.y + gap});
}
template <class Value>
void take(Value& value, const std::optional<Value>& given) {
  // An argument left out keeps what the recipe has, which here comes from the document's
  // preferences.
  if (given) value = *given;
}

}  // namespace

// Shared by tied and free connectors. Only the places are compared, so two ends on different
// shapes are refused as well if they lie on the same spot.
ComPtr<coVGShape> coVGLayer::connect(const tools::End& from, const tools::End& to) {
  if (from.place == to.place) com::fail(E_INVALIDARG, texts::automationTooSmall);
  return create([&](document::Draft& draft, const document::Spot& spot) {
    return tools::addConnector(draft, from, to, false, spot);
  });
}
ComPtr<coVGShape> coVGLayer::connector(ComPtr<coVGSnapPoint> start, ComPtr<coVGSnapPoint> end) {
  // Comes first because start and end may be null, and the next line uses both.
  needPoints({start.get(), end.get()}, drawing().get());
  return connect(start->endFor(units()), end->endFor(units()));
}
ComPtr<coVGShape> coVGLayer::freeConnector(com::X x1, com::Y y1, com::X x2, com::Y y2) {
  // Each end has a place only and is left without a tie, so it follows no shape.
  return connect({{x1, y1}}, {{x2, y2}});
}

// ---- Dimensions

ComPtr<coVGShape> coVGLayer::measure(DimensionRecipe recipe, const DimensionEnds& ends,
                                     const DimensionLook& look) {
  constexpr std::size_t longestPrefix = 31, longestSuffix = 16;
  // A prefix that is too long is cut to 31 letters, but a suffix of more than 16 is refused. The
  // suffix is counted after conversion to UTF-32, so a letter of several bytes counts once.
  if (look.prefix) recipe.prefix = firstLetters(*look.prefix, longestPrefix);
  if (look.suffix) needWithin("Suffix", int(toUtf32(*look.suffix).size()), 0, longestSuffix);
  take(recipe.suffix, look.suffix);

  std::vector<tools::End> places;
  // Keeps the order of ends, as measured() below matches places[i] with the role in ends[i].
  for (const auto& [role, point] : ends) places.push_back(point->endFor(units()));
  // Compares each place with the next and the last with the first. For three ends that covers
  // every pair; for two it looks at the same pair twice.
  for (std::size_t i = 0; i < places.size(); ++i)
    if (places[i].place == places[(i + 1) % places.size()].place)
      com::fail(E_INVALIDARG, texts::automationTooSmall);
  std::vector<document::Link> ties;
  recipe.plane = matrixOfPlaneInUse(document());
  // Builds a recipe from the places as they are at the moment of the call, since it captures them
  // by reference. It also refills ties, so the two always belong together.
  const auto measured = [&] {
    DimensionRecipe between = recipe;
    // The function can run more than once, and without this the ties of earlier runs would pile
    // up.
    ties.clear();
    for (std::size_t i = 0; i < places.size(); ++i) {
      const LinkRole role = ends[i].first;
      tools::tiedPoint(between, role) = places[i].place;
      // Only an end that sits on a shape gives a tie; a free one gives just its place.
      if (places[i].isTied()) ties.push_back(places[i].as(role));
    }
    // A linear dimension has no corner among its ends, so the vertex is set to the end point.
    if (places.size() == 2) between.vertex = between.end;
    tools::choosePlane(document().version(), ties, between, planeInUse(document()));
    return between;
  };
  // Gets measured() itself and not a finished recipe, so it can ask again for the recipe that
  // belongs to the places.
  tools::layOnMeasured(document().version(), 0, places, places, measured);
  // Asked once more after the places are settled, so that the recipe and the ties used in add()
  // match them.
  recipe = measured();
  const auto add = [&](document::Draft& draft, const document::Spot& spot) {
    const document::NodeId made = tools::addDimension(
        draft, recipe, tools::measuredText(draft.version(), recipe, ties), ties, spot);
    // The text exists only once the dimension has been added. Changing it in the same draft makes
    // font and size part of the creation.
    look.applyTo(draft, tools::textObjectOf(draft.version(), made));
    return made;
  };
  ComPtr<coVGShape> dimension = create(add, document::Operation::createDimension);
  // Works on the finished shape through its outline and the text's handle, so it has to come after
  // create().
  dress(*dimension, look);
  return dimension;
}

void coVGLayer::DimensionLook::applyTo(document::Draft& draft, document::NodeId text) const {
  using text::Field;
  constexpr double largest = 3000;  // points
  // An empty name isn't looked up. If no installed family is found, the text keeps the one it has
  // and no error is raised.
  const auto family = font.empty() ? std::nullopt : installedFamily(font);
  TXT_Attributes change;
  // Every script's type gets the values, so mixed text looks alike. The size is written even if it
  // is not wanted, because only the fields named in change.set count.
  for (text::Type& type : change.character.types) {
    if (family) type.family = *family;
    type.size = text::fromPoints(fontSize);
  }
  if (family) change.set = change.set | text::Fields::ofAllScripts(Field::family);
  // The default 0 and anything above 3000 points leave the size as it is.
  if (fontSize > 0 && fontSize <= largest)
    change.set = change.set | text::Fields::ofAllScripts(Field::size);
  // With nothing to change, the story isn't written back.
  if (change.set.isEmpty()) return;
  const text::Story& story = *draft.find(text)->details->story;
  // The change covers the story from its first letter to its last, and the result replaces the old
  // story in the draft.
  setStory(draft, text, story.apply({0, story.length()}, change).story);
}

void coVGLayer::dress(coVGShape& dimension, const DimensionLook& look) {
  const auto lines = makeCom<coVGOutline>(outlineOf(ComPtr<coVGShape>(&dimension)));
  // The default of -1 leaves the line's width alone, and so does 0.
  if (look.outlineWidth > 0) lines->setWidth(look.outlineWidth);
  if (look.outlineColour) lines->setColor(look.outlineColour);
  // An arrow with index 0 changes nothing. Any other is set at both ends, once for each value of
  // the template argument.
  if (look.arrows && look.arrows->index() > 0) {
    lines->setArrow<true>(look.arrows);
    lines->setArrow<false>(look.arrows);
  }
  if (!look.textColour) return;
  // The colour goes to the text object, which is a node of its own beside the dimension's, so it
  // has to be looked up from the dimension's id.
  const document::NodeId text =
      tools::textObjectOf(document().version(), dimension.node().GetStaticID());
  need(LogLook({document(), {document().handle(text)}},
               fills::alike(fills::Fill(needColour(look.textColour)))));
}

ComPtr<coVGShape> coVGLayer::linearDimension(
    int type, ComPtr<coVGSnapPoint> first, ComPtr<coVGSnapPoint> second,
    std::optional<bool> isTextCentred, std::optional<com::X> textX, std::optional<com::Y> textY,
    std::optional<int> style, std::optional<int> precision, std::optional<bool> showsUnits,
    std::optional<int> units, std::optional<int> textPlace, std::optional<bool> isTextHorizontal,
    std::optional<bool> isDynamic, std::optional<bool> showsLeadingZero,
    std::optional<std::string> prefix, std::optional<std::string> suffix, com::Width outlineWidth,
    ComPtr<coVGArrowHead> arrows, ComPtr<coVGColor> outlineColour, const std::string& font,
    double fontSize, ComPtr<coVGColor> textColour) {
  using enum DimensionRecipe::Kind;
  // The macro's number is an index into this list: 0 is horizontal, 1 vertical and 2 slanted. The
  // order is thus part of what macros rely on.
  constexpr DimensionRecipe::Kind kinds[] = {horizontal, vertical, slanted};
  needWithin("Type", type, 0, int(std::size(kinds)) - 1);
  needPoints({first.get(), second.get()}, drawing().get());
  // Starts from the preferences, so every argument left out keeps the setting of the document.
  DimensionRecipe recipe = tools::newDimension(kinds[type], document().version().preferences());
  // The parameter units hides the method of the same name, hence this->.
  const com::Units own = this->units();
  // The reckoned place comes first and the given coordinates go over it one by one: with only
  // TextX given, the height is still the reckoned one.
  recipe.text = besideMiddle(first->placeFor(own), second->placeFor(own), recipe.kind);
  if (textX) recipe.text.x = *textX;
  if (textY) recipe.text.y = *textY;
  take(recipe.isTextCentred, isTextCentred);
  take(recipe.style, style);
  take(recipe.precision, precision);
  take(recipe.showsUnits, showsUnits);
  take(recipe.units, units);
  if (textPlace) {
    // Checked before the cast, with below as the highest value allowed.
    needWithin("Placement", *textPlace, 0, int(DimensionRecipe::TextPlace::below));
    recipe.textPlace = DimensionRecipe::TextPlace(*textPlace);
  }
  take(recipe.isTextHorizontal, isTextHorizontal);
  take(recipe.isDynamic, isDynamic);
  take(recipe.showsLeadingZero, showsLeadingZero);
  // Two ends and no vertex: measure() sets that itself.
  return measure(recipe, {{LinkRole::start, first}, {LinkRole::end, second}},
                 {prefix, suffix, outlineWidth, arrows, outlineColour, font, fontSize, textColour});
}

ComPtr<coVGShape> coVGLayer::angularDimension(
    ComPtr<coVGSnapPoint> corner, ComPtr<coVGSnapPoint> first, ComPtr<coVGSnapPoint> second,
    com::X textX, com::Y textY, std::optional<int> precision, std::optional<bool> showsUnits,
    std::optional<int> units, std::optional<bool> isDynamic, std::optional<bool> showsLeadingZero,
    std::optional<std::string> prefix, std::optional<std::string> suffix, com::Width outlineWidth,
    ComPtr<coVGArrowHead> arrows, ComPtr<coVGColor> outlineColour, const std::string& font,
    double fontSize, ComPtr<coVGColor> textColour) {
  // All three points are needed, and all are used without a further test later on.
  needPoints({corner.get(), first.get(), second.get()}, drawing().get());
  DimensionRecipe recipe =
      tools::newDimension(DimensionRecipe::Kind::angular, document().version().preferences());
  // An angular dimension has no reckoned place for its text, so both coordinates are required.
  // Style, centring and placement aren't offered and stay as the preferences have them.
  recipe.text = {textX, textY};
  take(recipe.precision, precision);
  take(recipe.showsUnits, showsUnits);
  take(recipe.units, units);
  take(recipe.isDynamic, isDynamic);
  take(recipe.showsLeadingZero, showsLeadingZero);
  // The corner comes as the vertex. With three ends, measure() keeps it and doesn't put the end
  // point in its place.
  return measure(recipe,
                 {{LinkRole::vertex, corner}, {LinkRole::start, first}, {LinkRole::end, second}},
                 {prefix, suffix, outlineWidth, arrows, outlineColour, font, fontSize, textColour});
}

std::vector<com::Row> coVGLayer::linkRows() {
  using L = coVGLayer;
  using com::method;
  // Parameters such as "Precision" have no default in these texts; the methods take them as
  // optional, so leaving one out differs from giving 0. "OutlineWidth=-1" and "TextSize=0" are
  // defaults that change nothing.
  return {
      method("CreateConnector", &L::connector, "Start, End"),
      method("CreateFreeConnector", &L::freeConnector, "X1, Y1, X2, Y2"),
      method("CreateLinearDimension", &L::linearDimension,
             "Type, Point1, Point2, TextCentered, TextX, TextY, Style, Precision, ShowUnits, "
             "Units, Placement, HorizontalText, DynamicText, LeadingZero, Prefix, Suffix, "
             "OutlineWidth=-1, Arrows=Nothing, OutlineColor=Nothing, TextFont=\"\", TextSize=0, "
             "TextColor=Nothing"),
      method("CreateAngularDimension", &L::angularDimension,
             "Center, Point1, Point2, TextX, TextY, Precision, ShowUnits, Units, DynamicText, "
             "LeadingZero, Prefix, Suffix, OutlineWidth=-1, Arrows=Nothing, OutlineColor=Nothing, "
             "TextFont=\"\", TextSize=0, TextColor=Nothing"),
  };
}
