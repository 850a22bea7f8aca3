#include "module/web/PageLinks.h"

#include <algorithm>

#include "base/Text.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/WebObjects.h"
#include "module/links/Links.h"
#include "module/web/Markup.h"

namespace web {

PageLinks::PageLinks(const Publication& publication) : fileNames_(publication.fileNames) {
  const document::Version& version = publication.version;
  const auto pages = version.pages();
  for (const document::Node* object : document::anchorsOf(version)) {
    const auto page = std::ranges::find(pages, version.pageOf(*object));
    const std::size_t place = std::size_t(page - pages.begin());
    anchors_.emplace(document::bookmarkOf(*object),
                     place < fileNames_.size() ? fileNames_[place] : std::string());
  }
}

std::string PageLinks::resolve(const std::string& address) const {
  const std::string wanted(trimmed(address));
  if (wanted.empty()) return {};
  if (const auto page = document::pageIn(wanted)) {
    return std::size_t(*page) <= fileNames_.size() ? addressOf(fileNames_[std::size_t(*page) - 1])
                                                   : std::string();
  }
  if (wanted.starts_with(document::bookmarkSign)) {
    const auto anchor = anchors_.find(std::string_view(wanted).substr(1));
    if (anchor == anchors_.end()) return {};
    return addressOf(anchor->second) + '#' + addressOf(anchor->first);
  }
  return links::fullAddress(links::ClassifyAddress(wanted));
}

}  // namespace web
