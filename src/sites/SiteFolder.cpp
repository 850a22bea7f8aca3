/*
 * Presents a folder on an FTP server as one of the program's folders, with listing, fetching and
 * uploading. It consists of a host and a path: open() makes it from an address, and address()
 * gives that address back. Work on the server goes through speak(), where speakTo() settles logins
 * and consent and may run the work more than once. After an upload tellOfChange() raises an event
 * in the user's thread, and watch() passes on those with the folder's own address.
 */
#include "module/sites/SiteFolder.h"

#include <algorithm>
#include <cerrno>
#include <set>

#include "base/Log.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "folders/LocalFolder.h"
#include "module/app/Messages.h"
#include "module/sites/LinkFiles.h"
#include "module/sites/SiteAccess.h"
#include "module/sites/SitesFolder.h"
#include "module/sites/UserQuestion.h"
#include "names/texts/sites.h"
#include "names/texts/transfer.h"
#include "transfer/FtpFolder.h"
#include "transfer/FtpUpload.h"

namespace sites {

namespace fs = std::filesystem;
using folders::Item;

namespace {

constexpr std::string_view scheme = "ftp://";

/// The user finds the site again, until the program ends or for ever.
void keepTemporaryLink(const std::string& host, bool isAnonymous) {
  const fs::path file = linkPathOf(host);
  const SiteLink link = ReadLinkFile(file).value_or(SiteLink{host, isAnonymous});
  // A lasting link needs nothing, and one that already bears this process is not written again at
  // every listing.
  if (!link.isTemporary || isVisited(file)) return;
  if (const Result written = WriteLinkFile(file, link); !written) logWarning(written.reason());
}

// Number 1 is the plain name; "notes.txt" with 2 becomes "notes (2).txt".
std::string numbered(const fs::path& name, int number) {
  if (number < 2) return name.string();
  return name.stem().string() + " (" + std::to_string(number) + ")" + name.extension().string();
}

std::string freeName(const std::string& wanted, std::set<std::string>& names) {
  for (int number = 1;; ++number) {
    std::string name = numbered(wanted, number);
    // The insertion both tests the name and reserves it, so two files called "a.txt" from
    // different folders go out as "a.txt" and "a (2).txt".
    if (names.insert(name).second) return name;
  }
}

/// What goes to a server: folders before what is in them.
struct Load {
  std::vector<std::string> folders = {};
  std::vector<transfer::FileToSend> files = {};

  /// A link to a folder could lead round in circles: who sends one is told.
  Result add(const fs::path& file, const std::string& name) {
    std::error_code error;
    if (!fs::is_directory(file, error)) {
      files.push_back({file, name});
      return {};
    }
    // is_directory() follows links, so a link to a folder gets this far, while a link to a file
    // was added as a file above.
    if (fs::is_symlink(fs::symlink_status(file, error)))
      return Result::failure(filled(loadString(texts::siteLink), {file.string()}), ELOOP);
    folders.push_back(name);
    fs::directory_iterator entry(file, error);
    // A range-based loop would throw if the walk failed midway; increment() leaves the error for
    // the return below.
    for (; !error && entry != fs::directory_iterator(); entry.increment(error)) {
      const fs::path& path = entry->path();
      if (Result added = add(path, name + "/" + path.filename().string()); !added) return added;
    }
    return error ? Result::failure(file.string() + ": " + error.message(), error.value())
                 : Result();
  }
};

/// In the user's own thread.
Event<const std::string&>& folderChanged() {
  static Event<const std::string&> event;
  return event;
}

void tellOfChange(const std::string& address) {
  inUserThread([address] { folderChanged().tell(address); });
}

Outcome<std::set<std::string>> namesIn(const transfer::FtpServer& server, Progress& progress) {
  const auto entries = transfer::listFolder(server, progress);
  if (!entries) return entries.result();
  std::set<std::string> names;
  for (const transfer::FtpEntry& entry : *entries) names.insert(entry.name);
  return names;
}

/// Nobody sees there which names are taken.
bool mayReplaceUnseen(const std::string& host, const Progress& progress) {
  // It starts as 0, which is not IDYES. The question holds it through a copied pointer and so
  // doesn't refer to this stack frame.
  const auto answer = std::make_shared<int>();
  const auto question = [=] {
    *answer = AppMessageBox({.text = filled(loadString(texts::transferReplaceUnseen), {host}),
                             .type = MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2});
  };
  return askUser(question, progress) && *answer == IDYES;
}

// This failure is treated apart from others: the site was reached, but its names can't be known.
bool isUnseen(const Result& listed) {
  return listed.systemError() == transfer::notListed;
}

}  // namespace

folders::FolderPtr SiteFolder::open(const std::string& address) {
  const std::string host = hostOf(address);
  // hostOf() also accepts a bare host, so the scheme has to be checked on its own.
  if (host.empty() || !startsWithIgnoringCase(address, scheme)) return nullptr;
  const std::size_t slash = address.find('/', scheme.size());
  std::string path;
  // What leads upwards would name a folder in two ways.
  for (const std::string& part : split(slash == address.npos ? "" : address.substr(slash), '/')) {
    if (part == "." || part.empty()) continue;
    if (!transfer::isPlainName(part)) return nullptr;
    path += (path.empty() ? "" : "/") + part;
  }
  return std::make_shared<SiteFolder>(host, path);
}

std::string SiteFolder::address() const {
  return std::string(scheme) + host_ + (path_.empty() ? "" : "/" + path_);
}

std::string SiteFolder::name() const {
  // The shown name goes through UTF-32 and back, while path_ keeps its bytes as they are for the
  // server.
  return path_.empty() ? host_ : toUtf8(toUtf32(path_.substr(path_.rfind('/') + 1)));
}

std::string SiteFolder::icon() const {
  return path_.empty() ? "folder-remote" : "folder";
}

// Leads from "parts/new" to "parts", from there to the root of the site, and from the root to the
// list of sites.
std::string SiteFolder::parent() const {
  if (path_.empty()) return SitesFolder::place;
  const std::size_t slash = path_.rfind('/');
  return SiteFolder(host_, slash == path_.npos ? "" : path_.substr(0, slash)).address();
}

std::string SiteFolder::addressOf(const std::string& name) const {
  return address() + "/" + name;
}

std::string SiteFolder::nameThere(const Item& item) const {
  // Cuts this folder's address and one slash off the item's address. The item's own name was
  // converted for display and may differ from what the server knows. The minimum keeps substr()
  // from throwing when the address is too short.
  return item.address.substr(std::min(item.address.size(), address().size() + 1));
}

Result SiteFolder::speak(Progress& progress,
                         const std::function<Result(const transfer::FtpServer&)>& work) const {
  return speakTo(host_, path_, progress, work);
}

Result SiteFolder::list(const Take& take, Progress& progress) const {
  const Result listed = speak(progress, [&](const transfer::FtpServer& server) {
    auto entries = transfer::listFolder(server, progress);
    // The link is written once the server has answered, even if the answer is that it can't list
    // the folder.
    if (entries || isUnseen(entries.result())) keepTemporaryLink(host_, server.user.empty());
    if (!entries) return entries.result();
    std::vector<Item> items;
    int tries = 0;
    for (transfer::FtpEntry& entry : *entries) {
      // Old servers don't say what a link leads to.
      constexpr int mostTries = 16;
      // A link that can be listed is a folder. Each test costs another request, so 16 are made at
      // most, and further links stay as the server described them.
      if (entry.isLink && !entry.isFolder && ++tries <= mostTries) {
        transfer::FtpServer inside = server;
        inside.folder = (path_.empty() ? "" : path_ + "/") + entry.name;
        entry.isFolder = transfer::listFolder(inside, progress).ok();
      }
      items.push_back({.address = addressOf(entry.name),
                       .name = toUtf8(toUtf32(entry.name)),
                       .isFolder = entry.isFolder,
                       .isLink = entry.isLink,
                       .isHidden = entry.name.starts_with('.'),
                       .size = entry.size,
                       .changed = entry.changed,
                       .takesFiles = entry.isFolder});
    }
    take(std::move(items));
    return Result();
  });
  // A folder that can't be listed still proves that the site was reached, so a newly named site
  // keeps its link. Other failures, a cancelled login among them, count as not reached.
  siteWasReached(host_, listed || isUnseen(listed));
  return listed;
}

Subscription SiteFolder::watch(std::function<void()> changed) const {
  // The address is copied into the listener, which therefore doesn't need this folder to stay
  // alive.
  return folderChanged().listen(
      [own = address(), changed = std::move(changed)](const std::string& which) {
        if (which == own) changed();
      });
}

Outcome<folders::LocalFile> SiteFolder::fetch(const Item& item, Progress& progress) const {
  if (item.isFolder) return Result::failure(texts::siteNoFolder, EISDIR);
  auto folder = TemporaryFile::createFolder();
  if (!folder) return folder.result();
  // In a temporary folder of its own the copy can bear the file's name without meeting another of
  // that name.
  const fs::path target = folder->path() / transfer::localNameOf(nameThere(item));
  if (Result fetched = fetchTo(item, target, progress); !fetched) return fetched;
  // The handle on the temporary folder goes along with the path, so the receiver decides how long
  // it is held.
  return folders::LocalFile{target, *std::move(folder)};
}

Outcome<folders::LocalFile> SiteFolder::fetchPreview(const Item&, Progress&) const {
  return Result::failure("", ENOTSUP);
}

Result SiteFolder::fetchTo(const Item& item, const fs::path& target, Progress& progress) const {
  return speak(progress, [&](const transfer::FtpServer& server) {
    return transfer::fetchFile(server, nameThere(item), target, progress);
  });
}

// Uploads under free names: a name that the server lists is not reused but gets a number. Where
// the server can't list its names, the user must first agree to replace files unseen.
Result SiteFolder::put(const std::vector<fs::path>& files, bool moves, Progress& progress) const {
  const Result sent = speak(progress, [&](const transfer::FtpServer& server) {
    auto names = namesIn(server, progress);
    const bool goesUnseen = isUnseen(names.result());
    if (goesUnseen) {
      if (!mayReplaceUnseen(host_, progress)) return Result::cancelled();
      // The empty set lets the upload go on, and freeName() still keeps the files that are sent
      // together apart.
      names = std::set<std::string>();
    }
    if (!names) return names.result();
    // Built inside the work, so that another round after a question starts with an empty load and
    // newly read names.
    Load load;
    for (const fs::path& file : files) {
      if (Result added = load.add(file, freeName(file.filename().string(), *names)); !added)
        return added;
    }
    return transfer::uploadFiles(
        server, load.files, progress, load.folders,
        goesUnseen ? transfer::Unseen::isReplaced : transfer::Unseen::stays);
  });
  // Told after a failure too, since some files may have arrived before it.
  tellOfChange(address());
  if (!sent || !moves) return sent;
  // Into the trash, since nobody has looked at the copies yet.
  for (const fs::path& file : files) {
    const auto item = folders::itemAt(file);
    if (!item) continue;
    // The first failure ends the loop: the files before it have been removed by then, and the
    // later ones stay where they are.
    if (Result removed = folders::LocalFolder(file.parent_path()).remove({*item}, progress);
        !removed) {
      return removed;
    }
  }
  return {};
}

Outcome<std::vector<std::string>> SiteFolder::taken(const std::vector<std::string>& wanted,
                                                    Progress& progress) const {
  std::vector<std::string> taken;
  const Result asked = speak(progress, [&](const transfer::FtpServer& server) {
    const auto names = namesIn(server, progress);
    // When the work runs again, the names of the round before must not stay in the list.
    taken.clear();
    // Then replace() asks.
    if (isUnseen(names.result())) return Result();
    if (!names) return names.result();
    std::ranges::copy_if(wanted, std::back_inserter(taken),
                         [&](const std::string& name) { return names->contains(name); });
    return Result();
  });
  return asked ? Outcome<std::vector<std::string>>(std::move(taken)) : asked;
}

Result SiteFolder::replace(const std::vector<fs::path>& files, Progress& progress) const {
  std::vector<transfer::FileToSend> all;
  for (const fs::path& file : files) all.push_back({file, file.filename().string()});
  const Result sent = speak(progress, [&](const transfer::FtpServer& server) {
    // The files go out under their own names. If the server can't list what it has, the user is
    // asked, and a yes sends the whole set again with leave to replace unseen.
    Result done = transfer::uploadFiles(server, all, progress);
    if (!isUnseen(done)) return done;
    return mayReplaceUnseen(host_, progress)
               ? transfer::uploadFiles(server, all, progress, {}, transfer::Unseen::isReplaced)
               : Result::cancelled();
  });
  tellOfChange(address());
  return sent;
}

}  // namespace sites
