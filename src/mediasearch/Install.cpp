// Pictures found by words, and in catalogues on the web. Both are pages of the scrapbook.
#include "folders/Places.h"
#include "module/app/WVGApp.h"
#include "module/mediasearch/CMedia_Search.h"
#include "module/mediasearch/CMedia_Web.h"
#include "module/mediasearch/MenuEntries.h"
#include "module/scrapbook/ScrapbookPages.h"
#include "webcatalogue/WebCatalogue.h"

namespace mediasearch {

namespace {

/// The web catalogue of the settings, if there is one.
std::vector<folders::Item> catalogues() {
  const std::string address =
      webcatalogue::MakeWebCatalogRoot(IniFile(g_pVGApp->settingsFile()), "Images");
  if (address.empty()) return {};
  const folders::FolderPtr root = folders::open(address);
  if (!root) return {};
  return {{.address = address, .name = root->name(), .isFolder = true, .icon = root->icon()}};
}

}  // namespace

void install() {
  webcatalogue::addToFolders();
  folders::addPlaces(&catalogues);
  scrapbook::registerPage(scrapbook::Page::search,
                          [] { return std::make_unique<CMedia_Search>(); });
  scrapbook::registerPage(scrapbook::Page::web, [] { return std::make_unique<CMedia_Web>(); });
  addMenuEntries();
}

}  // namespace mediasearch
