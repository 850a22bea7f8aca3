#include "module/docview/PageSetup.h"

#include "document/DocumentData.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"

IDrawPageSetupData pageSetupOf(const WVGDoc& document) {
  const document::Version& version = document.version();
  const WPrefsDoc& preferences = version.preferences();
  const bool isForOne = g_pVGApp->GetAppPrefs().GetApplyToCurrentPage();
  const document::PageData& page = *version.find(version.data().activePage)->details->page;
  const document::PageData& size = isForOne || page.hasOwnSize ? page : version.data().newPage;
  const auto& background = (isForOne ? page : *version.masterPage().details->page).background;
  return {.paperType = size.paperType,
          .width = size.width,
          .height = size.height,
          .isBorderVisible = preferences.GetPageBorderVisible(),
          .layout = preferences.GetPageLayout(),
          .hasFacingPages = preferences.GetFacingPages(),
          .isLeftPageFirst = preferences.GetLeftPageFirst(),
          .horizontalUnits = preferences.GetXRulerUnits(),
          .verticalUnits = preferences.GetYRulerUnits(),
          .printsBackground = preferences.GetPrintAndExportPageBackground(),
          .bleed = preferences.GetBleed(),
          .background = background ? *background : document::PageBackground(),
          .forCurrentPage = isForOne};
}
