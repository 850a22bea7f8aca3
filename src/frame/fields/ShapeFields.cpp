// The measures of rectangles, ellipses and polygons.

#include "application/Measures.h"
#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "document/Recipe.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/fields/Various.h"
#include "module/states/ToolMeasures.h"
#include "names/commands.h"
#include "names/texts/status.h"

namespace {

using document::EllipseRecipe;
using document::PolygonRecipe;
using document::RectangleRecipe;
using framework::Choice;
using framework::ChoiceField;
using framework::NumberField;

NumberFormat lengthFormat() {
  NumberFormat format{.range = {0, 1e9}};
  if (const WVGDoc* document = GetActiveVGDoc())
    format = drawnLength(document->version().preferences(), format.range);
  format.text.decimals = decimalsInFields(format.unit, format.scale);
  return format;
}

// Rectangle.

/// Nothing where the selected objects differ, or one of them has no such number.
template <class Measures>
std::optional<double> number(std::optional<double> (*of)(const Measures&)) {
  return inCommon<Measures>(of).value_or(std::nullopt);
}

/// One of these words, or that the selected objects differ.
template <class Measures, class Form>
Choice formInCommon(const std::vector<Choice>& forms, const Form& formOf) {
  if (const auto form = inCommon<Measures>(formOf)) return forms[std::size_t(*form)];
  return shownMeasures<Measures>() ? variousChoice() : Choice();
}

std::optional<double> radius() {
  if (areCornersOval()) return std::nullopt;
  return number<RectangleRecipe>([](const RectangleRecipe& rectangle) {
    const auto& corners = rectangle.corners;
    const bool areAlike = std::ranges::count(corners, corners[0]) == std::ssize(corners);
    return areAlike ? std::optional<double>(corners[0]) : std::nullopt;
  });
}

void setRadius(double value) {
  changeShownMeasures<RectangleRecipe>([value](RectangleRecipe& rectangle) {
    const std::int32_t greatest = std::min(rectangle.width, rectangle.height) / 2;
    rectangle.corners.fill(std::min(toUnit(value), greatest));
  });
}

// Ellipse.

constexpr TextId ellipseForms[] = {texts::ellipseWhole, texts::ellipsePie, texts::ellipseArc};

std::size_t formOf(const EllipseRecipe& ellipse) {
  return ellipse.start == ellipse.end ? 0 : ellipse.isPie ? 1 : 2;
}

void setForm(std::size_t form) {
  changeShownMeasures<EllipseRecipe>([form](EllipseRecipe& ellipse) {
    if (form == 0) {
      ellipse.end = ellipse.start;
    } else if (ellipse.start == ellipse.end) {
      ellipse.start = 0;
      ellipse.end = -90 * angleUnitsPerDegree;
    }
    ellipse.isPie = form == 1;
  });
}

/// Of a circle on the plane that it lies on, however that is projected.
std::optional<double> diameter() {
  return number<EllipseRecipe>([](const EllipseRecipe& ellipse) {
    const bool isCircle = ellipse.width > 0 && std::abs(ellipse.width - ellipse.height) <= 2;
    return isCircle ? std::optional<double>(ellipse.width) : std::nullopt;
  });
}

void setDiameter(double value) {
  if (value < 1) return;
  changeShownMeasures<EllipseRecipe>(
      [value](EllipseRecipe& ellipse) { ellipse.width = ellipse.height = toUnit(value); });
}

/// An arc stays one: where both ends would meet, the other one goes to where this one was.
template <Angle EllipseRecipe::*end, Angle EllipseRecipe::*other>
void setAngle(double degrees) {
  changeShownMeasures<EllipseRecipe>([angle = toAngle(degrees)](EllipseRecipe& ellipse) {
    const Angle before = std::exchange(ellipse.*end, angle);
    if (ellipse.*other == angle) ellipse.*other = before;
  });
}

template <Angle EllipseRecipe::*end, Angle EllipseRecipe::*other>
NumberField angleField(TextId label) {
  return {{loadString(label), ""},
          64,
          [] {
            return NumberFormat{.range = {-360, 360}, .unit = Unit::degree, .wraps = true};
          },
          [] {
            return number<EllipseRecipe>([](const EllipseRecipe& ellipse) -> std::optional<double> {
              if (formOf(ellipse) == 0) return std::nullopt;
              return std::fmod(toDegrees(ellipse.*end) + 360, 360);
            });
          },
          &setAngle<end, other>};
}

// Polygon.

constexpr TextId polygonForms[] = {texts::polygonPlain, texts::polygonStar};

int sharpestStep(const PolygonRecipe& polygon) {
  return std::max(1, (polygon.corners - 1) / 2);
}

void setStar(std::size_t isStar) {
  changeShownMeasures<PolygonRecipe>([isStar](PolygonRecipe& polygon) {
    if (bool(isStar) == document::isStar(polygon)) return;
    polygon.notch = 0;
    if (isStar) polygon.corners = std::max(polygon.corners, 5);
    polygon.step = isStar ? 2 : 1;
  });
}

std::optional<double> corners() {
  return number<PolygonRecipe>(
      [](const PolygonRecipe& polygon) { return std::optional<double>(polygon.corners); });
}

void setCorners(double value) {
  changeShownMeasures<PolygonRecipe>([value](PolygonRecipe& polygon) {
    polygon.corners = toUnit(value);
    polygon.step = std::min(polygon.step, sharpestStep(polygon));
  });
}

std::optional<double> sharpness() {
  return number<PolygonRecipe>([](const PolygonRecipe& polygon) {
    return polygon.step > 1 ? std::optional<double>(polygon.step - 1) : std::nullopt;
  });
}

void setSharpness(double value) {
  changeShownMeasures<PolygonRecipe>([value](PolygonRecipe& polygon) {
    polygon.step = std::clamp(toUnit(value) + 1, 1, sharpestStep(polygon));
  });
}

template <std::size_t count>
std::vector<Choice> named(const TextId (&names)[count]) {
  std::vector<Choice> choices;
  for (const TextId name : names) choices.push_back({loadString(name), ""});
  return choices;
}

NumberFormat wholeNumber(double lowest, double highest) {
  return {.range = {lowest, highest}, .unit = Unit::integer};
}

}  // namespace

void registerShapeFields(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(
      cmd::cornerRadius,
      {NumberField{{loadString(texts::fieldRadius), ""}, 76, &lengthFormat, &radius, &setRadius}});

  frame.registerFields(cmd::diameter,
                       {NumberField{{"⌀", ""}, 84, &lengthFormat, &diameter, &setDiameter}});
  frame.registerFields(
      cmd::ellipsePieOrArc,
      {ChoiceField{{},
                   84,
                   [] { return named(ellipseForms); },
                   [] { return formInCommon<EllipseRecipe>(named(ellipseForms), &formOf); },
                   &setForm}});
  frame.registerFields(
      cmd::startAndEndAngle,
      {angleField<&EllipseRecipe::start, &EllipseRecipe::end>(texts::fieldStartAngle),
       angleField<&EllipseRecipe::end, &EllipseRecipe::start>(texts::fieldEndAngle)});

  frame.registerFields(cmd::polygonOrStar, {ChoiceField{{},
                                                        84,
                                                        [] { return named(polygonForms); },
                                                        [] {
                                                          return formInCommon<PolygonRecipe>(
                                                              named(polygonForms),
                                                              [](const PolygonRecipe& polygon) {
                                                                return document::isStar(polygon);
                                                              });
                                                        },
                                                        &setStar}});
  frame.registerFields(cmd::numberOfPoints, {NumberField{{loadString(texts::fieldCorners), ""},
                                                         48,
                                                         [] { return wholeNumber(3, 500); },
                                                         &corners,
                                                         &setCorners}});
  frame.registerFields(cmd::sharpness, {NumberField{{loadString(texts::fieldSharpness), ""},
                                                    48,
                                                    [] { return wholeNumber(1, 248); },
                                                    &sharpness,
                                                    &setSharpness}});
}
