// How the current text sits on its curve.

#include "application/text/OnscreenText.h"
#include "document/OneStep.h"
#include "document/TUSR.h"
#include "document/operations/text/TextLog.h"
#include "module/selection/SelectionRecords.h"
#include "module/selection/text/EditedText.h"
#include "module/selection/text/TextAttributes.h"
#include "module/text/TextAndPath.h"
#include "module/text/TextValues.h"
#include "names/texts/text.h"
#include "tools/base/Creation.h"
#include "tools/text/FitDragging.h"

namespace text_values {

namespace {

// Counts both ways, as a text can lie on either side of its curve and be moved back or forth along
// it.
constexpr double farthest = 900 * unitsPerInch;

using Change = WPropFittedText::Change;

/// That of a text that is to be laid along the selected curve with the first choice.
std::optional<WPropFittedText> wanted(const WVGDoc& document) {
  // While a text is being edited there is no offer to join it with a curve, even if a pair is
  // selected.
  const auto pair = selectedTextAndPath(document);
  if (!pair || OnscreenText::of(document)) return std::nullopt;
  return WPropFittedText{.fit = fitOfText(pair->text), .isPathClosed = canHoldText(pair->path)};
}
std::optional<WPropFittedText> fitted() {
  WVGDoc* const document = GetActiveVGDoc();
  if (!document) return std::nullopt;
  // Either the fit that the text has, or the one it would get. Through the second, the fields work
  // on a text and curve that are not joined yet.
  if (!currentText(*document).fitted) return wanted(*document);
  return document->GetSelectionInfo().GetPropFittedText();
}

template <class As, class Value>
std::optional<As> valueOf(Value FITTEXTDATA::*member) {
  // A drag under way goes before the document, so the fields follow the pointer.
  if (const FITTEXTDATA* const dragged = tools::draggedFit()) return As(dragged->*member);
  return fitted() ? std::optional(As(fitted()->fit.*member)) : std::nullopt;
}

template <class Value>
void refit(Change change, Value FITTEXTDATA::*member, Value value) {
  const auto now = fitted();
  if (!now) return;
  // Just one member of the fit is filled in, and `changed` tells which. The rest keeps its
  // defaults and is not meant to be applied.
  WPropFittedText record{.changed = change, .fit = {}, .isPathClosed = now->isPathClosed};
  record.fit.*member = value;
  WVGDoc& document = *GetActiveVGDoc();
  const auto fit = [&] {
    // Changing a field on a text and curve that are only selected joins them first, with the fit
    // that fitOfText() gives, and then applies the change as usual.
    if (!currentText(document).fitted) {
      const TextAndPath pair = *selectedTextAndPath(document);
      const Result joined = LogTextFitToPath(pair.text, pair.path, fitOfText(pair.text));
      // Without the join there is no fit to change.
      if (!joined) return joined;
    }
    return ApplyPropFittedText(document, record);
  };
  // Both steps run inside allOrNothing, so if the second one fails, the text doesn't stay on the
  // curve half done.
  tools::report(withEditedText(document, [&] { return document::allOrNothing(document, fit); }));
}

// A place in the list is cast straight to the value and back, so `names` has to follow the order
// of the values, starting at 0.
template <class Value>
ChoiceField list(Change change, Value FITTEXTDATA::*member, std::vector<TextId> names) {
  return listOf(
      std::move(names), [=] { return valueOf<int>(member); },
      [=](int place) { refit(change, member, Value(place)); });
}

NumberField length(Change change, std::int32_t FITTEXTDATA::*member) {
  return {.label = {},
          .format =
              [] {
                return lengthFormat({-farthest, farthest});
              },
          .value = [=] { return valueOf<double>(member); },
          .change = [=](double value) { refit(change, member, toUnit(value)); }};
}

// Placements count from 1 and places in the list from 0. On a closed curve the second line, left,
// is stored as 2; on an open one the same 2 means the end.
ChoiceField placements() {
  return listOf(
      fitted() && fitted()->isPathClosed
          ? std::vector<TextId>{texts::textTop, texts::textLeft, texts::textBottom,
                                texts::textRight}
          : std::vector<TextId>{texts::textPathStart, texts::textPathEnd, texts::textMiddle},
      [] { return fitted() ? std::optional(fitted()->fit.placement - 1) : std::nullopt; },
      [](int place) { refit(Change::placement, &FITTEXTDATA::placement, place + 1); });
}

}  // namespace

ChoiceField sideOfPath() {
  const ChoiceField all = list(Change::vertical, &FITTEXTDATA::vertical,
                               {texts::textPathByDistance, texts::textPathAbove,
                                texts::textPathBelow, texts::textPathThrough, texts::textPathOn});
  // Letters are bent about their baseline, so that has to lie on the path or at a distance.
  const auto areBent = [] {
    using enum FITTEXTDATA::Orientation;
    // Has no value when nothing is fitted, which equals neither of the two, so the full list is
    // offered then.
    const auto now = valueOf<FITTEXTDATA::Orientation>(&FITTEXTDATA::orientation);
    return now == slanted || now == stretched;
  };
  ChoiceField field = all;
  field.choices = [=] {
    std::vector<framework::Choice> choices = all.choices();
    // Keeps the first and the last of the five choices: by distance, and on the path.
    if (areBent()) choices.erase(choices.begin() + 1, choices.end() - 1);
    return choices;
  };
  field.choose = [=](std::size_t place) {
    // In the short list, place 1 is the last choice, which is place 4 in the full one. Place 0 is
    // the same in both.
    all.choose(areBent() && place == 1 ? all.choices().size() - 1 : place);
  };
  return field;
}

// The list is made anew at each call, because the selected curve can change while the field lives.
ChoiceField placement() {
  // Closed curves have other places than open ones.
  return {.label = {},
          .choices = [] { return placements().choices(); },
          .shown = [] { return placements().shown(); },
          .choose = [](std::size_t place) { placements().choose(place); }};
}

ChoiceField orientation() {
  ChoiceField field = list(Change::orientation, &FITTEXTDATA::orientation,
                           {texts::textPathRotated, texts::textPathSlanted,
                            texts::textPathStretched, texts::textPathUpright});
  field.width = 150;
  return field;
}

NumberField distanceFromPath() {
  return length(Change::distance, &FITTEXTDATA::distance);
}

NumberField offsetAlongPath() {
  return length(Change::offset, &FITTEXTDATA::offset);
}

Switch otherSide() {
  return {[] { return valueOf<bool>(&FITTEXTDATA::isOnOtherSide); },
          [](bool on) { refit(Change::side, &FITTEXTDATA::isOnOtherSide, on); }};
}

}  // namespace text_values
