// Pictures found by words, and in catalogues on the web. Both are pages of the scrapbook.
#include "module/mediasearch/CMedia_Search.h"
#include "module/mediasearch/CMedia_Web.h"
#include "module/mediasearch/MenuEntries.h"
#include "module/scrapbook/ScrapbookPages.h"
#include "webcatalogue/WebCatalogue.h"

namespace mediasearch {

void install() {
  webcatalogue::addToFolders();
  scrapbook::registerPage(scrapbook::Page::search,
                          [] { return std::make_unique<CMedia_Search>(); });
  scrapbook::registerPage(scrapbook::Page::web, [] { return std::make_unique<CMedia_Web>(); });
  addMenuEntries();
}

}  // namespace mediasearch
