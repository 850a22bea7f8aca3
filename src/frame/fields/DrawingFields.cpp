// How a drawing is shown and measured, and the distances by which keys move and copy objects.

#include "application/RulerFormat.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/display/RulerUnits.h"
#include "module/docview/NudgeSettings.h"
#include "module/docview/WSmartDupMan.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/frame/PropertyFields.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "windows/CWinApp.h"

namespace {

using framework::Choice;
using framework::ChoiceField;
using framework::NumberField;

// Display quality.

constexpr int qualities = 5;

Choice qualityChoice(int quality) {
  const framework::Command* command = framework::Commands::all().find(cmd::firstQuality + quality);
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
  AfxGetMainWnd()->SendMessage(WM_COMMAND, cmd::firstQuality + UINT(place));
}

/// Without a drawing, those that new ones begin with.
const WPrefsDoc& shownPreferences() {
  const WVGDoc* document = GetActiveVGDoc();
  return document ? document->version().preferences() : g_pVGApp->GetDefaultDocPrefs();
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
  return unitChoice(shownPreferences().GetXRulerUnits());
}

void chooseUnit(std::size_t place) {
  const Unit unit = units::lengths()[place];
  WVGDoc* document = GetActiveVGDoc();
  WPrefsDoc& preferences = document ? *document->GetDocPrefs() : g_pVGApp->GetDefaultDocPrefs();
  document ? setRulerUnits(*document, unit, unit) : setRulerUnits(preferences, unit, unit);
}

// Nudging and duplicating.

constexpr double shortestNudge = 10;
constexpr double farthest = 152'400'000;

NUDGETRANS shownDistances() {
  if (const WVGDoc* document = GetActiveVGDoc()) return nudgeSettings(*document);
  const WPrefsDoc& defaults = shownPreferences();
  return {.duplicateOffset = {defaults.GetDupOffsetX(), defaults.GetDupOffsetY()},
          .distance = defaults.GetNudgeOffset(),
          .units = defaults.GetNudgeAndDuplicateUnits(),
          .isSameUnits = defaults.GetNudgeSameUnits()};
}

void setDistances(const NUDGETRANS& settings) {
  if (WVGDoc* document = GetActiveVGDoc()) {
    // The next copy goes by what was typed, not by where the last one was moved.
    document->GetSmartDupMan().OnUnselect();
    return tools::report(SetNudgeSettings(*document, settings));
  }
  WPrefsDoc& defaults = g_pVGApp->GetDefaultDocPrefs();
  defaults.SetDupOffsetX(settings.duplicateOffset.x);
  defaults.SetDupOffsetY(settings.duplicateOffset.y);
  defaults.SetNudgeOffset(settings.distance);
}

NumberFormat distanceFormat(double lowest, bool isUpright) {
  const WPrefsDoc& preferences = shownPreferences();
  const NUDGETRANS settings = shownDistances();
  NumberFormat format = drawnLength(preferences, {lowest, farthest}, isUpright);
  format.unit = settings.isSameUnits ? preferences.GetXRulerUnits() : settings.units;
  return format;
}

/// What is typed is compared with the very settings that are shown.
NumberField distanceField(const char* icon, double lowest, std::int32_t& (*part)(NUDGETRANS&),
                          bool isUpright = false) {
  return {{"", icon},
          84,
          [=] { return distanceFormat(lowest, isUpright); },
          [part]() -> std::optional<double> {
            NUDGETRANS settings = shownDistances();
            return part(settings);
          },
          [part](double value) {
            NUDGETRANS settings = shownDistances();
            part(settings) = toUnit(value);
            setDistances(settings);
          }};
}

}  // namespace

void registerDrawingFields(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(cmd::displayQuality,
                       {ChoiceField{{}, 128, &qualityChoices, &shownQuality, &chooseQuality}});
  frame.registerFields(cmd::drawingUnits,
                       {ChoiceField{{}, 104, &unitChoices, &shownUnit, &chooseUnit}});
  frame.registerFields(
      cmd::nudgeDistance,
      {distanceField(
          "transform-move", shortestNudge, [](NUDGETRANS & of) -> auto& { return of.distance; })});
  frame.registerFields(
      cmd::duplicateOffset,
      {distanceField(
           "edit-duplicate", -farthest,
           [](NUDGETRANS & of) -> auto& { return of.duplicateOffset.x; }),
       distanceField(
           "", -farthest, [](NUDGETRANS & of) -> auto& { return of.duplicateOffset.y; }, true)});
}
