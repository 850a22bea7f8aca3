// Pictures found by words, and in catalogues on the web. Both are pages of the scrapbook.
#include "base/Text.h"
#include "module/mediasearch/CMedia_Search.h"
#include "module/mediasearch/CMedia_Web.h"
#include "module/mediasearch/MediaLibraries.h"
#include "module/scrapbook/ScrapbookPages.h"
#include "names/texts/media-search.h"
#include "webcatalogue/WebCatalogue.h"

namespace mediasearch {

namespace {

/// The chosen folder, or that in which nothing is chosen; empty for what is no folder of this
/// machine.
std::filesystem::path folderOf(const scrapbook::FolderChoice& choice) {
  if (choice.items.size() > 1) return {};
  const bool isOutside = choice.items.empty();
  if (!isOutside && !choice.items.front().isFolder) return {};
  const std::string address = isOutside ? choice.folder->address() : choice.items.front().address;
  return address.starts_with('/') ? address : std::string();
}

/// The address of the web catalogue that the chosen file names; empty for other files.
std::string catalogueOf(const scrapbook::FolderChoice& choice) {
  if (choice.items.size() != 1 || choice.items.front().isFolder) return {};
  const std::filesystem::path path = choice.folder->pathOf(choice.items.front());
  return endsWithIgnoringCase(path.native(), ".webcat") ? webcatalogue::rootFrom(path)
                                                        : std::string();
}

}  // namespace

void install() {
  webcatalogue::addToFolders();
  scrapbook::registerPage(scrapbook::Page::search,
                          [] { return std::make_unique<CMedia_Search>(); });
  scrapbook::registerPage(scrapbook::Page::web, [] { return std::make_unique<CMedia_Web>(); });
  scrapbook::addFolderCommand(
      {.caption = texts::mediaMakeLibrary,
       .icon = "edit-find",
       .isOffered = [](const auto& choice) { return !folderOf(choice).empty(); },
       .run = [](CWnd&, const auto& choice) { makeLibraryOf(folderOf(choice)); }});
  scrapbook::addFolderCommand(
      {.caption = texts::mediaOpenCatalogue,
       .icon = "internet-services",
       .isOffered = [](const auto& choice) { return !catalogueOf(choice).empty(); },
       .run =
           [](CWnd&, const auto& choice) {
             auto* page = dynamic_cast<CMedia_Web*>(scrapbook::showPage(scrapbook::Page::web));
             if (page) page->Navigate(catalogueOf(choice));
           }});
}

}  // namespace mediasearch
