/*
 * Shows the outline dialog in the outline unit and ruler resolution of one drawing, and lets a
 * newly chosen unit be written back to that drawing's preferences.
 */
#include "module/frame/DrawingOutlineDialog.h"

#include "application/RulerFormat.h"
#include "document/DocumentData.h"
#include "module/docview/WVGDoc.h"

DrawingOutlineDialog::DrawingOutlineDialog(WVGDoc& document, fills::Outline outline)
    : OutlineDialog(std::move(outline),
                    document.version().preferences().GetOutlineThicknessUnits()),
      document_(document) {
  resolution = rulerResolution(document.version().preferences());
}

void DrawingOutlineDialog::keepUnit() const {
  // An unchanged unit leaves the preferences untouched.
  if (unit != document_.version().preferences().GetOutlineThicknessUnits())
    document_.GetDocPrefs()->SetOutlineThicknessUnits(unit);
}
