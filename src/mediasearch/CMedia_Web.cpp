#include "module/mediasearch/CMedia_Web.h"

#include "base/Log.h"
#include "base/Strings.h"
#include "module/app/WVGApp.h"
#include "names/texts/media-search.h"
#include "webcatalogue/WebCatalogue.h"

CMedia_Web::CMedia_Web()
    : FolderView({.canShowTree = false,
                  .hasPlaces = false,
                  .settings = "Web",
                  .wayToBegin = loadString(texts::mediaNoCatalogue)}) {}

bool CMedia_Web::OnInitDialog() {
  const bool focusToFirst = FolderView::OnInitDialog();
  const IniFile profile(g_pVGApp->settingsFile());
  if (auto catalogue = folders::open(webcatalogue::MakeWebCatalogRoot(profile, "Images"));
      catalogue && !catalogue->address().empty()) {
    Navigate(std::move(catalogue));
  }
  folderRead = [this] { keepCatalogue(); };
  return focusToFirst;
}

void CMedia_Web::keepCatalogue() {
  IniFile profile(g_pVGApp->settingsFile());
  if (!webcatalogue::MakeWebCatalogRoot(profile, "Images").empty() ||
      !webcatalogue::KeepWebCatalogRoot(profile, "Images", folder()->address())) {
    return;
  }
  if (const Result saved = profile.save(); !saved) logWarning(saved.reason());
}
