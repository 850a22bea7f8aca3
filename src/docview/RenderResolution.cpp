#include "module/docview/RenderResolution.h"

#include <cmath>

#include "base/Resolution.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"

void takeRenderResolution(WVGDoc& document) {
  const double wanted =
      std::round(Resolution::perInch(g_pVGApp->GetAppPrefs().GetRenderResolution()).perKilometre());
  WPrefsDoc& preferences = *document.GetDocPrefs();
  if (preferences.GetSMHPixelResolution() == wanted &&
      preferences.GetSMVPixelResolution() == wanted) {
    return;
  }
  const bool wasModified = document.IsModified();
  preferences.SetSMHPixelResolution(wanted);
  preferences.SetSMVPixelResolution(wanted);
  if (!wasModified) document.markAsGoodAsSaved();
}
