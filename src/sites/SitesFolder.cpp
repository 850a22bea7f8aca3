/*
 * Shows the link files of one directory as a folder of sites. Listing reads the files and offers a
 * folder item for what ReadLinkFile accepts; rename and remove go back from an item's name to its
 * file through fileOf and leave the disk work to LocalFolder. Listing, watching, renaming and
 * removing share linksFolder() as their place, and nothing is cached between calls.
 */
#include "module/sites/SitesFolder.h"

#include "base/Strings.h"
#include "folders/LocalFolder.h"
#include "module/sites/LinkFiles.h"
#include "module/sites/SiteFolder.h"
#include "names/texts/sites.h"

namespace sites {

namespace fs = std::filesystem;
using folders::Item;

namespace {

/// The user may have called it something else.
fs::path fileOf(const Item& item) {
  return linkNamed(item.name);
}

}  // namespace

Item SitesFolder::asPlace() {
  return {.address = place,
          .name = loadString(texts::sitePlace),
          .isFolder = true,
          .icon = "folder-network"};
}

std::string SitesFolder::name() const {
  return loadString(texts::sitePlace);
}

std::string SitesFolder::wayToFill() const {
  return loadString(texts::siteNone);
}

std::string SitesFolder::addressFor(const std::string& typed) const {
  const std::string here = std::string(place) + "/";
  // Typed below this place, "sites:/ftp.example.org" is read as "ftp.example.org". Text without a
  // host, or that folders::open already knows, goes back as it was typed, prefix included.
  const std::string rest = typed.starts_with(here) ? typed.substr(here.size()) : typed;
  const std::string host = hostOf(rest);
  if (host.empty() || folders::open(rest)) return typed;
  const folders::FolderPtr site = SiteFolder::open("ftp://" + rest);
  return site ? site->address() : typed;
}

Result SitesFolder::list(const Take& take, Progress&) const {
  std::error_code none;
  std::vector<Item> items;
  // The error code keeps a directory that can't be opened from throwing: the list is then empty
  // and still succeeds.
  for (const auto& entry : fs::directory_iterator(linksFolder(), none)) {
    const auto link = ReadLinkFile(entry.path());
    if (!link) continue;
    // The address comes from the host inside the link and the name from the file's stem, so
    // renaming changes the name alone.
    items.push_back({.address = SiteFolder(link->host, "").address(),
                     .name = entry.path().stem().string(),
                     .isFolder = true,
                     .isLink = true,
                     .canRename = true,
                     .canRemove = true,
                     .icon = "folder-remote",
                     .kind = loadString(texts::siteKind)});
  }
  take(std::move(items));
  return {};
}

Subscription SitesFolder::watch(std::function<void()> changed) const {
  std::error_code none;
  // Made first so that there is something to watch even before the first link is saved.
  fs::create_directories(linksFolder(), none);
  return folders::watchFolder(linksFolder(), std::move(changed));
}

Outcome<Item> SitesFolder::rename(const Item& item, const std::string& name) const {
  const auto file = folders::itemAt(fileOf(item));
  if (!file) return Result::failure(texts::siteGone, ENOENT);
  // Items show the stem, so the old extension has to be put back, or the file would lose it.
  const auto renamed =
      folders::LocalFolder(linksFolder()).rename(*file, name + fileOf(item).extension().string());
  if (!renamed) return renamed.result();
  Item now = item;
  now.name = name;
  return now;
}

Result SitesFolder::remove(const std::vector<Item>& items, Progress& progress) const {
  std::vector<Item> files;
  for (const Item& item : items) {
    // Links whose files are gone already are passed over, and the others are still removed.
    if (auto file = folders::itemAt(fileOf(item))) files.push_back(*std::move(file));
  }
  return folders::LocalFolder(linksFolder()).remove(files, progress);
}

}  // namespace sites
