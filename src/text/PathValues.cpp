// How the current text sits on its curve.

#include "document/TUSR.h"
#include "module/text/Placements.h"
#include "module/text/TextAttributes.h"
#include "module/text/TextValues.h"
#include "tools/base/Creation.h"

namespace text_values {

namespace {

constexpr double farthest = 100 * unitsPerInch;

std::optional<text::Frame> fitted() {
  WVGDoc* const document = GetActiveVGDoc();
  return document ? TUSRGetFrameAttributes(currentText(*document).fitted) : std::nullopt;
}

template <class As, class Value>
std::optional<As> valueOf(Value FITTEXTDATA::*member) {
  const auto frame = fitted();
  return frame ? std::optional(As(frame->fit.*member)) : std::nullopt;
}

void refit(const std::function<void(FITTEXTDATA&)>& change) {
  if (WVGDoc* const document = GetActiveVGDoc()) tools::report(changeFit(*document, change));
}

template <class Value>
ChoiceField list(Value FITTEXTDATA::*member, std::vector<const char*> names) {
  return listOf(
      std::move(names), [=] { return valueOf<int>(member); },
      [=](int place) { refit([&](FITTEXTDATA& fit) { fit.*member = Value(place); }); });
}

NumberField length(std::int32_t FITTEXTDATA::*member) {
  return {.label = {},
          .format =
              [] {
                return lengthFormat({-farthest, farthest});
              },
          .value = [=] { return valueOf<double>(member); },
          .change =
              [=](double value) {
                refit([&](FITTEXTDATA& fit) {
                  fit.*member = toUnit(value);
                  if (member == &FITTEXTDATA::distance)
                    fit.vertical = FITTEXTDATA::Vertical::byDistance;
                });
              }};
}

ChoiceField placements() {
  const auto frame = fitted();
  return listOf(
      frame && isOnClosedCurve(*frame)
          ? std::vector{"text.top", "text.left", "text.bottom", "text.right"}
          : std::vector{"text.path.start", "text.path.end", "text.middle"},
      [frame] { return frame ? std::optional(frame->fit.placement - 1) : std::nullopt; },
      [](int place) {
        refit([&](FITTEXTDATA& fit) {
          fit.placement = place + 1;
          fit.offset = 0;
        });
      });
}

}  // namespace

ChoiceField sideOfPath() {
  return list(&FITTEXTDATA::vertical, {"text.path.byDistance", "text.path.above", "text.path.below",
                                       "text.path.through", "text.path.on"});
}

ChoiceField placement() {
  // Closed curves have other places than open ones.
  return {.label = {},
          .choices = [] { return placements().choices(); },
          .shown = [] { return placements().shown(); },
          .choose = [](std::size_t place) { placements().choose(place); }};
}

ChoiceField orientation() {
  return list(&FITTEXTDATA::orientation, {"text.path.rotated", "text.path.slanted",
                                          "text.path.stretched", "text.path.upright"});
}

NumberField distanceFromPath() {
  return length(&FITTEXTDATA::distance);
}

NumberField offsetAlongPath() {
  return length(&FITTEXTDATA::offset);
}

Switch otherSide() {
  return {[] { return valueOf<bool>(&FITTEXTDATA::isOnOtherSide); },
          [](bool on) {
            refit([&](FITTEXTDATA& fit) {
              // The curve is run through the other way, and the text is to stay where it is.
              if (fit.isOnOtherSide != on) fit.offset = -fit.offset;
              fit.isOnOtherSide = on;
            });
          }};
}

}  // namespace text_values
