/*
 * Gathers the folders where browsing begins, and turns addresses on removable discs into ones that
 * do not depend on the mount path. When places() builds its folder, each function in sources()
 * hands over its items, ownPlaces() first; that list then stays as it is, so a change shows only
 * in a folder built anew. News of changes goes through the one event of placesChanged(), told by
 * the mount table or by whoever added a source. lastingAddress() and openOnVolume() are each
 * other's inverse, and both read the mount table afresh through volumes().
 */
#include "folders/Places.h"

#include <fcntl.h>
#include <mntent.h>
#include <unistd.h>

#include <QSocketNotifier>
#include <QStandardPaths>

#include "base/Folders.h"
#include "base/Strings.h"
#include "folders/LocalFolder.h"
#include "names/texts/folders.h"

namespace fs = std::filesystem;

namespace folders {
namespace {

constexpr std::string_view volumeWord = "volume:";

/// Tells when something has been mounted or taken out.
struct Mounts {
  // The kernel reports a changed mount table as an exceptional condition on this open file, hence
  // Exception below and not Read. When it cannot be opened, the notifier stays empty and only
  // other tellers of placesChanged() are heard.
  Mounts() : table(::open("/proc/self/mountinfo", O_RDONLY | O_CLOEXEC)) {
    if (table < 0) return;
    notifier.emplace(table, QSocketNotifier::Exception);
    QObject::connect(&*notifier, &QSocketNotifier::activated, [] { placesChanged().tell(); });
  }
  ~Mounts() {
    // Goes before the descriptor is closed, so that it never watches a number that is closed or
    // given to another file.
    notifier.reset();
    if (table >= 0) ::close(table);
  }
  Mounts(const Mounts&) = delete;
  Mounts& operator=(const Mounts&) = delete;

  int table;
  std::optional<QSocketNotifier> notifier;
};

Item place(const fs::path& path, std::string name, std::string icon, bool takesFiles = true) {
  return {.address = path.string(),
          .name = std::move(name),
          .isFolder = true,
          .takesFiles = takesFiles,
          .icon = std::move(icon)};
}

std::vector<Item> ownPlaces() {
  std::vector<Item> all;
  std::error_code none;
  const auto add = [&](const fs::path& path, TextId name, const char* icon) {
    // Two standard locations may be the same path: the first one added keeps its name and icon.
    const bool isNew = std::ranges::find(all, path.string(), &Item::address) == all.end();
    if (!path.empty() && fs::is_directory(path, none) && isNew)
      all.push_back(place(path, loadString(name), icon));
  };
  const auto standard = [](QStandardPaths::StandardLocation which) {
    return fs::path(QStandardPaths::writableLocation(which).toStdString());
  };
  add(home(), texts::folderHome, "user-home");
  add(standard(QStandardPaths::PicturesLocation), texts::folderPictures, "folder-pictures");
  add(standard(QStandardPaths::DocumentsLocation), texts::folderDocuments, "folder-documents");
  add(favourites(), texts::folderFavourites, "bookmarks");
  all.push_back(place("/", loadString(texts::folderComputer), "computer", false));
  // None is looked at: one of another machine may not answer.
  for (const Volume& volume : volumes())
    all.push_back(place(volume.path, volume.label, "drive-removable-media", !volume.isReadOnly));
  return all;
}

std::vector<std::function<std::vector<Item>()>>& sources() {
  static std::vector<std::function<std::vector<Item>()>> all{&ownPlaces};
  return all;
}

class Places : public Folder {
 public:
  /// Now, in the user's own thread.
  Places() {
    for (const auto& source : sources()) {
      for (Item& item : source()) items_.push_back(std::move(item));
    }
  }

  std::string address() const override { return {}; }
  std::string name() const override { return loadString(texts::folderPlaces); }
  std::string shownAddress() const override { return name(); }
  std::string icon() const override { return "computer"; }
  // Keeps the order of the sources; walk() would otherwise sort by name.
  bool isOrdered() const override { return true; }
  Result list(const Take& take, Progress&) const override {
    take(items_);
    return {};
  }
  Subscription watch(std::function<void()> changed) const override {
    // Watches that live at the same time share one open mount table. Each holds it beside its own
    // subscription, and the last to go closes it.
    static std::weak_ptr<Mounts> shared;
    std::shared_ptr<Mounts> mounts = shared.lock();
    if (!mounts) shared = mounts = std::make_shared<Mounts>();
    using Kept = std::pair<std::shared_ptr<Mounts>, Subscription>;
    return std::make_shared<Kept>(std::move(mounts), placesChanged().listen(std::move(changed)));
  }
  fs::path pathOf(const Item& item) const override {
    return item.address.starts_with('/') ? fs::path(item.address) : fs::path();
  }

 private:
  std::vector<Item> items_;
};

}  // namespace

std::vector<Volume> volumes(const fs::path& mounts) {
  std::vector<Volume> all;
  std::FILE* const table = ::setmntent(mounts.c_str(), "r");
  if (!table) return all;
  mntent room{};
  char text[4096];
  while (const mntent* entry = ::getmntent_r(table, &room, text, sizeof text)) {
    // Copied at once, since the next entry overwrites the text. "/run/media/user/Stick" gets the
    // label "Stick".
    const fs::path path = entry->mnt_dir;
    // The desktop names the folder after the disc.
    if (canBeTakenOut(path))
      all.push_back({path.filename().string(), path, ::hasmntopt(entry, MNTOPT_RO) != nullptr});
  }
  ::endmntent(table);
  return all;
}

bool canBeTakenOut(const fs::path& path) {
  const std::string text = path.string();
  return text.starts_with("/media/") || text.starts_with("/run/media/") ||
         text.starts_with("/mnt/");
}

bool isOnVolume(const std::string& address) {
  return lastingAddress(address) != address;
}

std::string lastingAddress(const std::string& address) {
  for (const Volume& volume : volumes()) {
    // With a volume at "/media/user/Stick", "/media/user/Stick/Photos" leaves "Photos" and becomes
    // "volume:Stick/Photos"; the volume itself leaves "." and becomes "volume:Stick". A path that
    // begins with ".." lies outside.
    const fs::path within = fs::path(address).lexically_relative(volume.path);
    if (!address.starts_with('/') || within.empty() || *within.begin() == "..") continue;
    return std::string(volumeWord) + volume.label + (within == "." ? "" : "/" + within.string());
  }
  return address;
}

FolderPtr openOnVolume(const std::string& address) {
  if (!address.starts_with(volumeWord)) return nullptr;
  const std::string rest = address.substr(volumeWord.size());
  // Without a slash this is the whole length, so that the label is all of the rest and nothing is
  // appended to the volume's path.
  const std::size_t end = std::min(rest.find('/'), rest.size());
  const std::vector<Volume> all = volumes();
  const auto found = std::ranges::find(all, rest.substr(0, end), &Volume::label);
  if (found == all.end()) return nullptr;
  const fs::path path = (found->path.string() + rest.substr(end));
  return std::make_shared<LocalFolder>(path.lexically_normal());
}

FolderPtr places() {
  return std::make_shared<Places>();
}

void addPlaces(std::function<std::vector<Item>()> some) {
  sources().push_back(std::move(some));
}

Event<>& placesChanged() {
  static Event<> event;
  return event;
}

fs::path home() {
  return QStandardPaths::writableLocation(QStandardPaths::HomeLocation).toStdString();
}

fs::path favourites() {
  return userData() / "Favourites";
}

}  // namespace folders
