/*
 * Turns one page of search results into folder items and hands out the files behind them. list()
 * takes the slice given by first_ and count_ from the shared results; the other methods work later
 * from a single item, above all from the address that list() stored in it. An address that starts
 * with '/' counts as a path on this machine, any other as a place on a disc that has to be
 * inserted.
 */
#include "module/mediasearch/FoundFiles.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "folders/LocalFolder.h"
#include "medialibrary/FolderTitles.h"
#include "names/texts/media-search.h"

namespace mediasearch {

// Same order as item.details in list(). The relevance must stay first, since beginsWithLargest()
// refers to detail 0.
std::vector<std::string> FoundFiles::detailTitles() const {
  return {loadString(texts::mediaRelevance), loadString(texts::mediaLibrary),
          loadString(texts::mediaDisc), loadString(texts::mediaFolder),
          loadString(texts::mediaPath)};
}

namespace {

std::string signOf(medialibrary::MediaGroup group) {
  using enum medialibrary::MediaGroup;
  switch (group) {
    case clipArt:
      return "x-office-drawing";
    case photos:
      return "image-x-generic";
    case objects:
      return "symbols";
    case borders:
      return "view-fullscreen";
    case backdrops:
      return "viewimage";
    case samples:
      return "document-multiple";
    case webArt:
      return "internet-services";
    default:
      return {};
  }
}

}  // namespace

Result FoundFiles::list(const Take& take, Progress& progress) const {
  std::vector<folders::Item> items;
  for (const medialibrary::WSearchResult& each : results_->GetResults(first_, count_, progress)) {
    folders::Item item;
    // A result that counts as available may still yield no item; it then gets the icon
    // image-missing, while media-optical marks one whose disc is out.
    if (const auto there = each.isAvailable ? folders::itemAt(each.path) : std::nullopt) {
      item = *there;
    } else {
      item.icon = each.isAvailable ? "image-missing" : "media-optical";
    }
    // Set after the copy above, so that these values replace those that itemAt() filled in.
    item.address = each.path.string();
    item.sign = signOf(each.group);
    item.name = each.isAvailable ? each.label()
                                 : filled(loadString(texts::mediaOnDisc),
                                          {each.label(), std::to_string(each.volume)});
    item.fileName = each.path.filename().string();
    item.details = {std::to_string(each.relevance) + '%', each.libraryShortTitle,
                    each.volume == 0 ? std::string() : std::to_string(each.volume),
                    each.relativeFolder, each.path.string()};
    // Names belong to the library, and files to their folders.
    item.canRename = item.canRemove = false;
    items.push_back(std::move(item));
  }
  take(std::move(items));
  return {};
}

std::filesystem::path FoundFiles::pathOf(const folders::Item& item) const {
  // An empty path tells fetch() that there is nothing to open here.
  return item.address.starts_with('/') ? item.address : std::string();
}

Outcome<folders::LocalFile> FoundFiles::fetch(const folders::Item& item, Progress&) const {
  if (const std::filesystem::path path = pathOf(item); !path.empty())
    return folders::LocalFile{path};
  // From "12:art/rose.wmf" this takes "12"; without a colon, find() gives npos and the whole
  // address is taken.
  const std::string volume = item.address.substr(0, item.address.find(':'));
  return Result::failure(filled(loadString(texts::mediaNoDisc), {item.name, volume}));
}

Outcome<folders::LocalFile> FoundFiles::fetchPreview(const folders::Item& item,
                                                     Progress& progress) const {
  // Where no preview turns up, fetch() gives the file itself or the failure that names the disc.
  const std::filesystem::path preview = medialibrary::LookupPreviewFile(pathOf(item));
  return preview.empty() ? fetch(item, progress) : folders::LocalFile{preview};
}

}  // namespace mediasearch
