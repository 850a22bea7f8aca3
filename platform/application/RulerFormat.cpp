#include "application/RulerFormat.h"

#include "document/preferences/WPrefsDoc.h"

Resolution rulerResolution(const WPrefsDoc& preferences, bool isUpright) {
  return Resolution::perKilometre(isUpright ? preferences.GetVPixelResolution()
                                            : preferences.GetHPixelResolution());
}

NumberFormat paperLength(const WPrefsDoc& preferences, units::Range range, bool isUpright) {
  return {.range = range,
          .unit = isUpright ? preferences.GetYRulerUnits() : preferences.GetXRulerUnits(),
          .resolution = rulerResolution(preferences, isUpright)};
}

NumberFormat drawnLength(const WPrefsDoc& preferences, units::Range range, bool isUpright) {
  NumberFormat format = paperLength(preferences, range, isUpright);
  format.scale = preferences.GetWorldScale();
  return format;
}
