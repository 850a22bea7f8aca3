/*
 * Translates the addresses of links in a drawing into those for the published pages. The
 * constructor indexes named objects by the file of their page, and resolve() tries a page number
 * first, then a bookmark, then any other address. The file names are held by reference, so the
 * publication has to outlive this object.
 */
#include "module/web/PageLinks.h"

#include <algorithm>

#include "base/Text.h"
#include "document/PageData.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/WebObjects.h"
#include "module/web/Markup.h"

namespace web {

PageLinks::PageLinks(const Publication& publication) : fileNames_(publication.fileNames) {
  const document::Version& version = publication.seen.version();
  const auto pages = version.pages();
  for (const document::Node* object : document::anchorsOf(version)) {
    const auto page = std::ranges::find(pages, version.pageOf(*object));
    const std::size_t place = std::size_t(page - pages.begin());
    // What all pages share may lie beside their paper, where nobody comes to.
    const bool isSeen = page != pages.end() || std::ranges::any_of(pages, [&](const auto* each) {
                          return version.box(*object).touches(each->details->page->area());
                        });
    if (!isSeen) continue;
    // The first object of a name wins, as emplace() leaves an existing entry alone. An empty file
    // name makes resolve() answer just "#name", which leads to a place on the current page.
    anchors_.emplace(document::bookmarkOf(*object),
                     place < fileNames_.size() ? fileNames_[place] : std::string());
  }
}

std::string PageLinks::resolve(const std::string& address) const {
  const std::string wanted(trimmed(address));
  if (wanted.empty()) return {};
  if (const auto page = document::pageIn(wanted)) {
    // Pages count from 1: with two file names, page 2 takes the entry at index 1 and page 3
    // resolves to nothing.
    return std::size_t(*page) <= fileNames_.size() ? encodedPath(fileNames_[std::size_t(*page) - 1])
                                                   : std::string();
  }
  if (wanted.starts_with(document::bookmarkSign)) {
    const auto anchor = anchors_.find(std::string_view(wanted).substr(1));
    if (anchor == anchors_.end()) return {};
    return encodedPath(anchor->second) + '#' + encodedPath(anchor->first);
  }
  return document::addressBeside(wanted);
}

}  // namespace web
