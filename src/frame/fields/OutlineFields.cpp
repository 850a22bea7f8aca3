// Width, style and ends of the outline.

#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/WTBItemsMgr.h"
#include "module/frame/fields/Remembered.h"
#include "module/frame/fields/Various.h"
#include "names/commands.h"
#include "names/texts/status.h"
#include "panels/OutlineSamples.h"
#include "panels/Swatch.h"

namespace {

using fills::Outline;
using framework::Choice;
using framework::ChoiceField;
using outline_samples::Arrow;

/// The series of technical pens.
constexpr double millimetres[] = {0.13, 0.18, 0.25, 0.35, 0.5, 0.7, 1, 1.4, 2};
constexpr double widest = 10 * unitsPerInch;
constexpr PixelSize sampleSize{48, 16};
constexpr int lineListWidth = 80;

// Width.

Unit unitOfWidths() {
  const WVGDoc* document = GetActiveVGDoc();
  return document ? document->version().preferences().GetOutlineThicknessUnits() : Unit::millimetre;
}

Resolution resolutionOfWidths() {
  const WVGDoc* document = GetActiveVGDoc();
  return document ? rulerResolution(document->version().preferences()) : Resolution();
}

std::string widthText(std::int32_t width) {
  if (width == 0) return loadString(texts::statusNoOutline);
  if (width == Outline::hairline) return loadString(texts::outlineHairline);
  const int decimals = unitOfWidths() == Unit::inch ? 3 : 2;
  return units::format(width, unitOfWidths(), {.decimals = decimals, .padded = true},
                       resolutionOfWidths());
}

std::vector<std::int32_t> widths() {
  std::vector<std::int32_t> all{0, Outline::hairline};
  for (const double width : millimetres) all.push_back(toUnit(width * unitsPerMillimetre));
  return all;
}

std::vector<Choice> widthChoices() {
  std::vector<Choice> choices;
  for (const std::int32_t width : widths()) {
    choices.push_back({widthText(width), "", swatches::ofWidth(width)});
  }
  return choices;
}

Choice shownWidth() {
  const fills::OutlinePtr outline = WTBItemsMgr().outline(WOutlineFlags::width);
  if (!outline) return variousChoice();
  return {widthText(outline->isNone() ? 0 : std::max(outline->width, 1)), ""};
}

void setWidth(std::int32_t width) {
  if (width == 0) return WTBItemsMgr().apply(Each<Outline>::gone());
  WTBItemsMgr().changeLines([](Outline& own, std::int32_t wanted) { own.width = wanted; }, width);
}

Result typeWidth(const std::string& text) {
  const auto width = units::parse(text, unitOfWidths(), resolutionOfWidths(), {0, widest});
  if (width) setWidth(toUnit(*width));
  return width.result();
}

// Style and arrowheads.

/// Shows these parts of the outline alone.
template <std::uint32_t parts>
Choice shownParts() {
  const fills::OutlinePtr outline = WTBItemsMgr().outline(parts);
  if (!outline) return variousChoice();
  if (outline->isNone()) return {};
  static Remembered<Outline> remembered;
  return remembered.get(outline, [](const Outline& shown) {
    Outline sample(shown.width);
    fills::update(sample, shown, parts);
    return Choice{"", "", swatches::ofLineStyle(sample, sampleSize)};
  });
}

ChoiceField styleField() {
  const auto choices = [] {
    std::vector<Choice> all;
    for (const auto& style : outline_samples::styles()) {
      all.push_back({"", "", outline_samples::of(style)});
    }
    return all;
  };
  const auto choose = [](std::size_t place) {
    const auto set = [](Outline& own, const fills::LineStyle& style) { style.applyTo(own); };
    WTBItemsMgr().changeLines(set, outline_samples::styles()[place]);
  };
  return {{}, lineListWidth, choices, &shownParts<outline_samples::partsOfStyle>, choose};
}

template <Arrow end, WOutlineFlags::Part part>
ChoiceField arrowField() {
  const fills::Library& library = fills::Library::ofProgram();
  const auto choices = [&library] {
    std::vector<Choice> all;
    for (int number = 0; number <= library.arrowheadCount(); ++number) {
      all.push_back({"", "", outline_samples::of(end, library.arrowhead(number))});
    }
    return all;
  };
  const auto choose = [&library](std::size_t number) {
    WTBItemsMgr().changeLines([](Outline& own, const auto& head) { own.*end = head; },
                              library.arrowhead(int(number)));
  };
  return {{}, lineListWidth, choices, &shownParts<part>, choose};
}

}  // namespace

void registerOutlineFields(WCmnUI_FrameWrkMgr& frame) {
  const auto chooseWidth = [](std::size_t place) { setWidth(widths()[place]); };
  frame.registerFields(
      cmd::outlineWidth,
      {ChoiceField{{"", "line-width"}, 96, &widthChoices, &shownWidth, chooseWidth, &typeWidth}});
  frame.registerFields(cmd::lineStyle, {styleField()});
  frame.registerFields(cmd::startOfLine,
                       {arrowField<&Outline::startArrow, WOutlineFlags::startArrow>()});
  frame.registerFields(cmd::endOfLine, {arrowField<&Outline::endArrow, WOutlineFlags::endArrow>()});
}
