/*
 * Finds the folder that belongs to an address, and holds what a Folder does if its kind overrides
 * nothing. open() tells the places and local paths by how the address begins, and looks up the
 * rest in kinds(), which starts with "volume" and grows by addKind(). Changes are refused with
 * ENOTSUP by default, while fetch() works wherever pathOf() gives a path.
 */
#include "folders/Folder.h"

#include <QMimeDatabase>
#include <cerrno>
#include <mutex>
#include <unordered_map>

#include "base/Strings.h"
#include "base/Text.h"
#include "folders/LocalFolder.h"
#include "folders/Places.h"
#include "names/texts/folders.h"

namespace folders {
namespace {

using Open = std::function<FolderPtr(const std::string&)>;

std::unordered_map<std::string, Open>& kinds() {
  static std::unordered_map<std::string, Open> all{{"volume", &openOnVolume}};
  return all;
}

Result refused() {
  return Result::failure(texts::folderNotHere, ENOTSUP);
}

}  // namespace

Outcome<LocalFile> Folder::fetch(const Item& item, Progress&) const {
  const std::filesystem::path path = pathOf(item);
  return path.empty() ? Outcome<LocalFile>(refused()) : Outcome<LocalFile>(LocalFile{path});
}

Outcome<Item> Folder::rename(const Item&, const std::string&) const {
  return refused();
}

Result Folder::remove(const std::vector<Item>&, Progress&) const {
  return refused();
}

Result Folder::removeForGood(const std::vector<Item>&, Progress&) const {
  return refused();
}

Outcome<Item> Folder::makeFolder() const {
  return refused();
}

Result Folder::put(const std::vector<std::filesystem::path>&, bool, Progress&) const {
  return refused();
}

FolderPtr open(const std::string& address) {
  if (address.empty()) return places();
  if (address.front() == '/') return std::make_shared<LocalFolder>(address);
  const auto kind = kinds().find(address.substr(0, address.find(':')));
  return kind == kinds().end() ? nullptr : kind->second(address);
}

void addKind(const std::string& word, Open open) {
  // A word that is known already gets the new function.
  kinds().insert_or_assign(word, std::move(open));
}

Kind kindOf(const Item& item) {
  if (item.isFolder) return {loadString(texts::folderKind), "folder"};
  static std::mutex mutex;
  static std::unordered_map<std::string, Kind> known;
  // Kinds are kept by ending in lower case, so "A.SVG" and "b.svg" share ".svg" and Qt is asked
  // once for both.
  const std::string ending = toLower(std::filesystem::path(item.nameOfFile()).extension().string());
  const std::lock_guard lock(mutex);
  const auto found = known.find(ending);
  if (found != known.end()) return found->second;
  const QMimeType type = QMimeDatabase().mimeTypeForFile(QString::fromStdString("a" + ending),
                                                         QMimeDatabase::MatchExtension);
  // All types whose icon begins with "image-" share one icon.
  const QString icon = type.iconName().startsWith("image-") ? "image-x-generic" : type.iconName();
  return known[ending] = {type.comment().toStdString(), icon.toStdString()};
}

}  // namespace folders
