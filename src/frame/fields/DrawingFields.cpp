// How a drawing is shown and measured, and the distances by which keys move and copy objects.

#include "framework/Commands.h"
#include "module/docview/NudgeSettings.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/frame/PropertyFields.h"
#include "module/guides/RulerUnits.h"
#include "tools/base/Creation.h"
#include "windows/CWinApp.h"

namespace {

using framework::Choice;
using framework::ChoiceField;
using framework::NumberField;

// Display quality.

constexpr UINT firstQuality = 34565;
constexpr int qualities = 5;

Choice qualityChoice(int quality) {
  const framework::Command* command = framework::Commands::all().find(firstQuality + quality);
  return {command ? command->caption : "", ""};
}

std::vector<Choice> qualityChoices() {
  std::vector<Choice> choices;
  for (int quality = 0; quality < qualities; ++quality) choices.push_back(qualityChoice(quality));
  return choices;
}

Choice shownQuality() {
  const WVGView* view = GetActiveVGView();
  return view ? qualityChoice(view->GetViewPrefs().GetViewQuality()) : Choice();
}

void chooseQuality(std::size_t place) {
  AfxGetMainWnd()->SendMessage(WM_COMMAND, firstQuality + UINT(place));
}

// Units.

Choice unitChoice(Unit unit) {
  return {units::name(unit, units::Form::full), ""};
}

std::vector<Choice> unitChoices() {
  std::vector<Choice> choices;
  for (const Unit unit : units::lengths()) choices.push_back(unitChoice(unit));
  return choices;
}

Choice shownUnit() {
  const WVGDoc* document = GetActiveVGDoc();
  return document ? unitChoice(document->version().preferences().GetXRulerUnits()) : Choice();
}

void chooseUnit(std::size_t place) {
  WVGDoc* document = GetActiveVGDoc();
  if (!document) return;
  const Unit unit = units::lengths()[place];
  setRulerUnits(*document, unit, unit);
  WPrefsDoc& preferences = *document->GetDocPrefs();
  if (preferences.GetWorldScale() == 1) preferences.SetWorldPageUnits(unit);
}

// Nudging and duplicating.

constexpr double shortestNudge = 10;
constexpr double farthest = 152'400'000;

NumberFormat distanceFormat(double lowest, bool isUpright) {
  NumberFormat format{.range = {lowest, farthest}};
  if (const WVGDoc* document = GetActiveVGDoc()) {
    const WPrefsDoc& preferences = document->version().preferences();
    const NUDGETRANS settings = PAGE_GetCurrentNudgeSettings(*document);
    format.unit = settings.isSameUnits ? preferences.GetXRulerUnits() : settings.units;
    format.resolution = Resolution::perKilometre(isUpright ? preferences.GetVPixelResolution()
                                                           : preferences.GetHPixelResolution());
    format.scale = preferences.GetWorldScale();
  }
  return format;
}

/// What is typed is compared with the very settings that are shown.
NumberField distanceField(const char* icon, double lowest, std::int32_t& (*part)(NUDGETRANS&),
                          bool isUpright = false) {
  return {{"", icon},
          84,
          [=] { return distanceFormat(lowest, isUpright); },
          [part]() -> std::optional<double> {
            const WVGDoc* document = GetActiveVGDoc();
            if (!document) return std::nullopt;
            NUDGETRANS settings = PAGE_GetCurrentNudgeSettings(*document);
            return part(settings);
          },
          [part](double value) {
            WVGDoc* document = GetActiveVGDoc();
            if (!document) return;
            NUDGETRANS settings = PAGE_GetCurrentNudgeSettings(*document);
            part(settings) = toUnit(value);
            tools::report(SetNudgeSettings(*document, settings));
          }};
}

}  // namespace

void registerDrawingFields(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(35814,
                       {ChoiceField{{}, 128, &qualityChoices, &shownQuality, &chooseQuality}});
  frame.registerFields(35839, {ChoiceField{{}, 104, &unitChoices, &shownUnit, &chooseUnit}});
  frame.registerFields(35824, {distanceField(
                                  "transform-move", shortestNudge,
                                  [](NUDGETRANS & of) -> auto& { return of.distance; })});
  frame.registerFields(
      35826,
      {distanceField(
           "edit-duplicate", -farthest,
           [](NUDGETRANS & of) -> auto& { return of.duplicateOffset.x; }),
       distanceField(
           "", -farthest, [](NUDGETRANS & of) -> auto& { return of.duplicateOffset.y; }, true)});
}
