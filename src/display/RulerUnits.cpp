#include "module/display/RulerUnits.h"

#include "base/Strings.h"
#include "document/OneStep.h"
#include "document/operations/DocumentPreferences.h"
#include "module/docview/PresetGuidelines.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/rulers.h"
#include "tools/base/Creation.h"

void setRulerUnits(WVGDoc& document, Unit across, Unit down) {
  WPrefsDoc preferences = document.version().preferences();
  setRulerUnits(preferences, across, down);
  // Margins of an inch are others than those of 25 mm.
  tools::report(SetMeasures(document, preferences));
}

void setRulerUnits(WPrefsDoc& preferences, Unit across, Unit down) {
  // Lines are told by how many there are to a unit.
  const auto growth = [](Unit now, Unit before, double dots) {
    return units::convert(1, now, before, Resolution::perKilometre(dots));
  };
  const double x = growth(across, preferences.GetXRulerUnits(), preferences.GetHPixelResolution());
  const double y = growth(down, preferences.GetYRulerUnits(), preferences.GetVPixelResolution());
  preferences.SetXGridFreq(preferences.GetXGridFreq() * x);
  preferences.SetYGridFreq(preferences.GetYGridFreq() * y);
  preferences.SetHFrequencyForGuidelines(preferences.GetHFrequencyForGuidelines() * x);
  preferences.SetVFrequencyForGuidelines(preferences.GetVFrequencyForGuidelines() * y);
  preferences.SetXRulerUnits(across);
  preferences.SetYRulerUnits(down);
  // Only a drawing with a scale has things in one unit and its paper in another.
  if (preferences.GetWorldScale() == 1) preferences.SetWorldPageUnits(across);
}

Result setDrawingScale(WVGDoc& document, double scale) {
  if (document.version().preferences().GetWorldScale() == scale) return {};
  return document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(loadString(texts::rulerScaleStep));
    return LogPreferences(document,
                          [&](WPrefsDoc& preferences) { preferences.SetWorldScale(scale); });
  });
}
