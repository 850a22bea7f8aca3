// What spirals, grids of cells and dimensions are drawn with, and what the eraser is like.

#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/preferences/WPrefsApp.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/fields/Various.h"
#include "module/states/ToolMeasures.h"
#include "names/commands.h"
#include "names/texts/tools.h"
#include "tools/base/Creation.h"
#include "tools/dimension/DimensionLines.h"

namespace {

using document::DimensionRecipe;
using framework::Choice;
using framework::ChoiceField;
using framework::NumberField;
using tools::preferences;

// Builds the fields for spirals, cell grids, eraser and dimensions. Those of the first three read
// and write program preferences, mostly through this helper, which looks the preferences up at
// each use and rounds for whole-number settings, so that 2.6 is stored as 3 and not cut to 2.
// Dimension fields instead read the shown measures and change them through changeDimension. They
// show nothing where there are no measures, and the text for various values where the objects
// differ.
template <class Number>
NumberField preferenceField(TextId label, int width, std::function<NumberFormat()> format,
                            Number (WPrefsApp0::*get)() const,
                            bool (WPrefsApp0::*set)(const Number&)) {
  return {{loadString(label), ""},
          width,
          std::move(format),
          [get] { return std::optional<double>((preferences().*get)()); },
          [set](double value) {
            (preferences().*set)(Number(std::is_integral_v<Number> ? std::round(value) : value));
          }};
}

// The eraser.

NumberFormat eraserFormat() {
  constexpr units::Range widths{100, 25'400'000};
  const WVGDoc* const document = GetActiveVGDoc();
  // The range is the same either way; only with a document can its preferences decide how the
  // width is written.
  return document ? paperLength(document->version().preferences(), widths)
                  : NumberFormat{.range = widths, .unit = Unit::millimetre};
}

// The order matters: the eraser field uses the square flag as the index, false for 0 and true for
// 1, and stores place 1 as square.
std::vector<Choice> nibs() {
  return {{loadString(texts::eraserRound), "ellipse"},
          {loadString(texts::eraserSquare), "rectangle"}};
}

// Dimensions.

constexpr auto changeDimension = &changeShownMeasures<DimensionRecipe>;

// One entry of the units list, joining two settings of a dimension that are chosen together.
struct UnitsStyle {
  TextId name;
  int style;
  bool showsUnits;
};

// shownStyle() computes a row's index from its contents, so the order is fixed: decimal before
// fraction, and in each pair the row without units first.
constexpr UnitsStyle unitsStyles[] = {
    {texts::dimensionDecimal, tools::decimalStyle, false},
    {texts::dimensionDecimalUnit, tools::decimalStyle, true},
    {texts::dimensionFraction, tools::fractionStyle, false},
    {texts::dimensionFractionUnit, tools::fractionStyle, true},
};

std::vector<Choice> styleChoices() {
  std::vector<Choice> choices;
  for (const UnitsStyle& row : unitsStyles) choices.push_back({loadString(row.name), ""});
  return choices;
}

Choice shownStyle() {
  const auto dimension = shownMeasures<DimensionRecipe>();
  // Angular dimensions show no entry, since the rows are about decimals and fractions of lengths.
  if (!dimension || dimension->kind == DimensionRecipe::Kind::angular) return {};
  // Compares the row index, not the settings one by one: a fraction with units gives 2 * 1 + 1 =
  // 3, the last row. Objects on different rows have no index in common.
  const auto style = inCommon<DimensionRecipe>([](const DimensionRecipe& each) {
    return std::size_t(2 * (each.style == tools::fractionStyle) + each.showsUnits);
  });
  return style ? styleChoices()[*style] : variousChoice();
}

/// Up to 1/64 or 0.000001.
constexpr int finest = 6;

/// The same number means far coarser steps in fractions: 1/4 would follow 0.01.
int precisionIn(int style, const DimensionRecipe& dimension) {
  const bool isFraction = style == tools::fractionStyle;
  // Within the same way of writing the number keeps its meaning, and angles are not written in
  // fractions, so both keep their precision.
  if (isFraction == (dimension.style == tools::fractionStyle) ||
      dimension.kind == DimensionRecipe::Kind::angular) {
    return dimension.precision;
  }
  // From decimals, 1 (0.1) becomes 3 (1/8) and 2 (0.01) becomes 6 (1/64), where it is capped. From
  // fractions, 4 (1/16) becomes 3 (0.001). Going there and back may thus not restore the old
  // precision: 2 becomes 6 and then 3.
  return isFraction ? std::min(3 * dimension.precision, finest) : std::min(dimension.precision, 3);
}

void chooseStyle(std::size_t place) {
  changeDimension([&row = unitsStyles[place]](DimensionRecipe& dimension) {
    // Must come before the style is overwritten: precisionIn() compares the old style with the new
    // one and would otherwise find them equal and convert nothing.
    dimension.precision = precisionIn(row.style, dimension);
    dimension.style = row.style;
    dimension.showsUnits = row.showsUnits;
  });
}

/// The smallest step that is written.
Choice precisionChoice(int precision) {
  // Whether the list is in fractions follows the shown dimension, so the same precision 3 reads
  // 1/8 or 0.001.
  const auto dimension = shownMeasures<DimensionRecipe>();
  const bool isFraction = dimension && dimension->style == tools::fractionStyle &&
                          dimension->kind != DimensionRecipe::Kind::angular;
  // Precision 0 is left to the decimal branch, which writes a plain 1 where this one would give
  // 1/1.
  if (isFraction && precision > 0) return {"1/" + std::to_string(1 << precision), ""};
  return {units::format(std::pow(10.0, -precision), Unit::plain, {.decimals = precision}), ""};
}

std::vector<Choice> precisionChoices() {
  std::vector<Choice> choices;
  // Starts at 0 without gaps, so that the place of an entry is its precision; choosePrecision()
  // relies on this.
  for (int precision = 0; precision <= finest; ++precision)
    choices.push_back(precisionChoice(precision));
  return choices;
}

Choice shownPrecision() {
  if (!shownMeasures<DimensionRecipe>()) return {};
  // Clamped to the entries of the list, and before comparing: dimensions with 7 and 9 both count
  // as 6 and so do not show as various.
  const auto precision = inCommon<DimensionRecipe>(
      [](const DimensionRecipe& each) { return std::clamp(each.precision, 0, finest); });
  return precision ? precisionChoice(*precision) : variousChoice();
}

void choosePrecision(std::size_t place) {
  changeDimension([place](DimensionRecipe& dimension) { dimension.precision = int(place); });
}

/// Signs that no keyboard has can be chosen; anything else is typed.
ChoiceField affixField(TextId label, std::string DimensionRecipe::*affix,
                       std::vector<std::string> usual) {
  // Serves chosen and typed text alike. Any text is accepted, so the result is always success.
  const auto set = [affix](const std::string& text) {
    changeDimension([&](DimensionRecipe& dimension) { dimension.*affix = text; });
    return Result();
  };
  // The functions below hold copies of the list and of the member pointer, since they run long
  // after this call has returned.
  return {{loadString(label), ""},
          72,
          [usual] {
            std::vector<Choice> choices;
            for (const std::string& text : usual) choices.push_back({text, ""});
            return choices;
          },
          [affix] {
            if (!shownMeasures<DimensionRecipe>()) return Choice();
            const auto text = inCommon<DimensionRecipe>(
                [affix](const DimensionRecipe& each) { return each.*affix; });
            // A common affix that is empty is shown as empty, which is not the same case as
            // differing affixes.
            return text ? Choice{*text, ""} : variousChoice();
          },
          [set, usual](std::size_t place) { (void)set(usual[place]); },
          set};
}

}  // namespace

void registerToolFields(WCmnUI_FrameWrkMgr& frame) {
  const auto turns = [] {
    return NumberFormat{.range = {0.25, 100}, .increment = 0.5, .text = {.decimals = 2}};
  };
  const auto growth = [] {
    return NumberFormat{.range = {0, 100}, .increment = 5, .text = {.decimals = 0}};
  };
  frame.registerFields(cmd::spiralTurns,
                       {preferenceField(texts::fieldTurns, 56, turns, &WPrefsApp0::GetSpiralTurns,
                                        &WPrefsApp0::SetSpiralTurns)});
  frame.registerFields(cmd::spiralGrowth, {preferenceField(texts::fieldGrowth, 56, growth,
                                                           &WPrefsApp0::GetSpiralGrowth,
                                                           &WPrefsApp0::SetSpiralGrowth)});

  // One format for both counts, each from 1 to 5000 and whole.
  const auto cells = [] { return NumberFormat{.range = {1, 5000}, .unit = Unit::integer}; };
  frame.registerFields(
      cmd::columnsAndRows,
      {preferenceField(texts::fieldColumns, 56, cells, &WPrefsApp0::GetGraphPaperColumns,
                       &WPrefsApp0::SetGraphPaperColumns),
       preferenceField(texts::fieldRows, 56, cells, &WPrefsApp0::GetGraphPaperRows,
                       &WPrefsApp0::SetGraphPaperRows)});

  frame.registerFields(
      cmd::eraserSize,
      {preferenceField(texts::fieldEraser, 84, &eraserFormat, &WPrefsApp0::GetEraserWidth,
                       &WPrefsApp0::SetEraserWidth),
       ChoiceField{{},
                   96,
                   &nibs,
                   [] { return nibs()[preferences().GetEraserIsSquare()]; },
                   [](std::size_t place) { preferences().SetEraserIsSquare(place == 1); }}});

  frame.registerFields(cmd::dimensionUnits,
                       {ChoiceField{{}, 136, &styleChoices, &shownStyle, &chooseStyle}});
  frame.registerFields(cmd::dimensionPrecision,
                       {ChoiceField{{loadString(texts::fieldPrecision), ""},
                                    76,
                                    &precisionChoices,
                                    &shownPrecision,
                                    &choosePrecision}});
  // Each list starts with an empty text, by which an affix can be removed. The blank before the
  // suffixes is part of the text that is stored.
  frame.registerFields(
      cmd::dimensionAffixes,
      {affixField(texts::fieldPrefix, &DimensionRecipe::prefix, {"", "⌀", "R", "M", "□", "≈"}),
       affixField(texts::fieldSuffix, &DimensionRecipe::suffix,
                  {"", " ±0.1", " H7", " h6", " × 45°"})});
}
