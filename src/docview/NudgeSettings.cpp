/*
 * Reads and changes the distances for nudging and duplicating, which come from two places: the
 * drawing's own preferences and the defaults of the program. keepsItsOwn decides where the shared
 * part is read. SetNudgeSettings first copies the shared values into the drawing and then logs the
 * step; shareNudgeSettings copies them back to the defaults afterwards.
 */
#include "module/docview/NudgeSettings.h"

#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"

namespace {

bool keepsItsOwn(const WVGDoc& document) {
  return document.version().preferences().GetSaveDuplicatePlacementAndNudge();
}

// These four values are the ones that nudgeSettings reads from the shared preferences; the two
// lists have to match. The nudge distance and its multiples stay with the drawing.
void copyShared(const WPrefsDoc& from, WPrefsDoc& to) {
  to.SetDupOffsetX(from.GetDupOffsetX());
  to.SetDupOffsetY(from.GetDupOffsetY());
  to.SetNudgeAndDuplicateUnits(from.GetNudgeAndDuplicateUnits());
  to.SetNudgeSameUnits(from.GetNudgeSameUnits());
}

}  // namespace

NUDGETRANS nudgeSettings(const WVGDoc& document) {
  const WPrefsDoc& own = document.version().preferences();
  const WPrefsDoc& shared = keepsItsOwn(document) ? own : g_pVGApp->GetDefaultDocPrefs();
  return {.duplicateOffset = {shared.GetDupOffsetX(), shared.GetDupOffsetY()},
          .distance = own.GetNudgeOffset(),
          .superMultiple = own.GetSuperNudgeMultiple(),
          .microDivisor = own.GetMicroNudgeDivisor(),
          .units = shared.GetNudgeAndDuplicateUnits(),
          .isSameUnits = shared.GetNudgeSameUnits()};
}

Result SetNudgeSettings(WVGDoc& document, const NUDGETRANS& settings) {
  // The comparison covers the fields named here. A field left out could change alone without
  // making a step.
  const auto tied = [](const NUDGETRANS& of) {
    return std::tuple(of.duplicateOffset, of.distance, of.superMultiple, of.microDivisor, of.units,
                      of.isSameUnits);
  };
  if (tied(settings) == tied(nudgeSettings(document))) return {};
  // So that undo comes back to what the user saw.
  takeSharedNudgeSettings(document, *document.GetDocPrefs());
  return LogNudgeSettings(document, settings);
}

void takeSharedNudgeSettings(const WVGDoc& document, WPrefsDoc& preferences) {
  if (!keepsItsOwn(document)) copyShared(g_pVGApp->GetDefaultDocPrefs(), preferences);
}

void shareNudgeSettings(const WVGDoc& document) {
  if (keepsItsOwn(document)) return;
  copyShared(document.version().preferences(), g_pVGApp->GetDefaultDocPrefs());
}
