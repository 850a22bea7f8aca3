/*
 * Builds the fields that panels bind to their controls, for lengths, angles, texts to choose from
 * and switches. A field is a bundle of functions that give its format or choices and read and
 * write its value, so neither is fixed when the field is bound.
 */
#include "module/technical/MeasureFields.h"

#include <numbers>

#include "application/Measures.h"
#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"

namespace technical {

using framework::Choice;
using framework::ChoiceField;
using framework::NumberField;

namespace {

NumberField fieldAlong(bool isUpright, std::function<double()> value,
                       std::function<void(double)> change, double least) {
  return {{},
          84,
          [isUpright, least] {
            // Looked up at each call, since unit and scale go with the active drawing. Without one
            // the default preferences serve.
            const WVGDoc* document = GetActiveVGDoc();
            const WPrefsDoc& preferences =
                document ? document->version().preferences() : g_pVGApp->GetDefaultDocPrefs();
            NumberFormat format = drawnLength(preferences, {least, farthestPlace}, isUpright);
            format.text.decimals = decimalsInFields(format.unit, format.scale);
            return format;
          },
          [value = std::move(value)] { return std::optional(value()); },
          std::move(change)};
}

}  // namespace

NumberField lengthField(std::function<double()> value, std::function<void(double)> change,
                        double least) {
  return fieldAlong(false, std::move(value), std::move(change), least);
}

NumberField heightField(std::function<double()> value, std::function<void(double)> change) {
  return fieldAlong(true, std::move(value), std::move(change), -farthestPlace);
}

// atan2 gives -180 to 180 degrees, so the lower half is moved up: the way (0, -5) gives -90 and
// becomes 270. A way of no length gives 0.
double directionOf(RealPoint way) {
  const double degrees = std::atan2(way.y, way.x) * 180 / std::numbers::pi;
  return degrees < 0 ? degrees + 360 : degrees;
}

NumberField angleField(std::function<double()> value, std::function<void(double)> change,
                       double most) {
  return {
      {},
      84,
      [most] {
        // Both signs can be typed: with 360 as the most, -90 is accepted as well as 270.
        return NumberFormat{.range = {-most, most}, .unit = Unit::degree, .text = {.decimals = 2}};
      },
      [value = std::move(value)] { return std::optional(value()); },
      std::move(change)};
}

// The value has to be a place in names beforehand, as it is used as an index without a check.
ChoiceField listField(std::vector<TextId> names, std::size_t& value) {
  return {{},
          120,
          [names] {
            std::vector<Choice> choices;
            for (const TextId name : names) choices.push_back({loadString(name), ""});
            return choices;
          },
          [names, &value] {
            return Choice{loadString(names[value]), ""};
          },
          [&value](std::size_t place) { value = place; }};
}

panels::SwitchField switchField(bool& value) {
  return {[&value] { return std::optional(value); }, [&value](bool on) { value = on; }};
}

}  // namespace technical
