#include "module/display/RulerUnits.h"

#include "document/preferences/WPrefsDoc.h"
#include "module/docview/PresetGuidelines.h"
#include "module/docview/WVGDoc.h"
#include "tools/base/Creation.h"

void setRulerUnits(WVGDoc& document, Unit across, Unit down) {
  setRulerUnits(*document.GetDocPrefs(), across, down);
  // Margins of an inch are others than those of 25 mm.
  tools::report(ApplyPresetGuidelines(document));
}

void setRulerUnits(WPrefsDoc& preferences, Unit across, Unit down) {
  // Told in lines to a unit.
  const double linesAcross =
      preferences.GetXGridFreq() * units::convert(1, across, preferences.GetXRulerUnits());
  const double linesDown =
      preferences.GetYGridFreq() * units::convert(1, down, preferences.GetYRulerUnits());
  preferences.SetHFrequencyForGuidelines(preferences.GetHFrequencyForGuidelines() *
                                         units::convert(1, across, preferences.GetXRulerUnits()));
  preferences.SetVFrequencyForGuidelines(preferences.GetVFrequencyForGuidelines() *
                                         units::convert(1, down, preferences.GetYRulerUnits()));
  preferences.SetXRulerUnits(across);
  preferences.SetYRulerUnits(down);
  preferences.SetXGridFreq(linesAcross);
  preferences.SetYGridFreq(linesDown);
}
