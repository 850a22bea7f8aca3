// Folders that can be browsed: those of this machine, and what features add, such as folders on
// servers or what a search has found. Each is known by its address: a path, or a word with a colon
// before the rest, as in "ftp://example.com/parts".
//
//   const folders::FolderPtr parts = folders::open("/home/anna/Parts");
//   const Result listed = parts->list([&](std::vector<folders::Item> some) { ... }, progress);
//
// A new kind derives from Folder and joins by addKind(), and by addPlaces() (Places.h) if the user
// begins there.
#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/Files.h"
#include "base/Result.h"
#include "base/Threads.h"

namespace folders {

struct Item {
  /// Names it wherever it is shown, and opens it if it is a folder.
  std::string address;
  /// For the user.
  std::string name;
  bool isFolder = false;
  /// Stands for another file or folder. Nobody walks through it, and what is done to it leaves the
  /// other one alone.
  bool isLink = false;
  bool isHidden = false;
  /// None where nobody knows it.
  std::optional<std::uint64_t> size = {};
  std::optional<std::chrono::system_clock::time_point> changed = {};

  bool canRename = false;
  bool canRemove = false;
  /// Files can be put into it.
  bool takesFiles = false;

  /// In place of those of its kind.
  std::string icon = {};
  std::string kind = {};
  /// A further one in the corner of large pictures, for what the file is meant to be.
  std::string sign = {};
  /// That of the file, where the user is shown a title instead.
  std::string fileName = {};
  /// What else the folder tells of it: see Folder::detailTitles().
  std::vector<std::string> details = {};

  /// By which its kind is known.
  const std::string& nameOfFile() const { return fileName.empty() ? name : fileName; }

  friend bool operator==(const Item&, const Item&) = default;
};

/// On this machine, for reading. A copy is there as long as this is.
struct LocalFile {
  std::filesystem::path path;
  std::optional<TemporaryFile> copy = {};
};

/// Never changes itself, so any thread may use it. What takes its time is asked in a thread that
/// nobody waits for: see Errand.h.
class Folder {
 public:
  virtual ~Folder() = default;

  virtual std::string address() const = 0;
  virtual std::string name() const = 0;
  virtual std::string icon() const { return "folder"; }
  /// The address of the folder that it stands in; empty for the places where the user begins.
  virtual std::string parent() const { return {}; }

  /// As the user would type it, or a name where he would not.
  virtual std::string shownAddress() const { return address(); }
  /// What the user means who types this while he looks at the folder.
  virtual std::string addressFor(const std::string& typed) const { return typed; }

  /// Hands over what is in it, some items at a time, in any order.
  using Take = std::function<void(std::vector<Item> some)>;
  virtual Result list(const Take& take, Progress& progress) const = 0;
  /// The items come in an order that means something, such as the best first.
  virtual bool isOrdered() const { return false; }
  /// Titles of further columns, for the details of its items.
  virtual std::vector<std::string> detailTitles() const { return {}; }
  /// Whether who orders the items by such a detail begins with the largest; without one, by size.
  virtual bool beginsWithLargest(std::optional<std::size_t> /*detail*/) const { return false; }
  /// The same for who orders them by the time of their last change.
  virtual bool beginsWithNewest() const { return false; }
  /// How something gets into it, for who finds it empty.
  virtual std::string wayToFill() const { return {}; }
  /// Calls back in the thread that has asked, soon after something in it has come, gone or got
  /// another name, for as long as the answer is kept. Null where nobody can tell.
  virtual Subscription watch(std::function<void()> /*changed*/) const { return {}; }

  /// Where an item lies on this machine; empty for what has to be fetched first.
  virtual std::filesystem::path pathOf(const Item&) const { return {}; }
  /// Fetches it if it must.
  virtual Outcome<LocalFile> fetch(const Item& item, Progress& progress) const;
  /// What shows how an item looks: the file itself, or a smaller one that stands for it.
  virtual Outcome<LocalFile> fetchPreview(const Item& item, Progress& progress) const {
    return fetch(item, progress);
  }

  // Changes. None replaces anything that is there.
  /// Answers the item under its new name.
  virtual Outcome<Item> rename(const Item& item, const std::string& name) const;
  /// To where the user can get it back from, if there is such a place: he is asked accordingly.
  virtual bool hasTrash() const { return false; }
  /// EXDEV when there is none for some of them, as on many discs and shares. They stay.
  virtual Result remove(const std::vector<Item>& items, Progress& progress) const;
  /// Past the trash: nobody gets them back.
  virtual Result removeForGood(const std::vector<Item>& items, Progress& progress) const;
  virtual bool takesFiles() const { return false; }
  /// Where files are taken, the user can make folders too.
  virtual bool makesFolders() const { return true; }
  virtual Outcome<Item> makeFolder() const;
  /// Files and folders of this machine. A name that is taken already gets a number. With `moves`
  /// they vanish from where they were, each when it has arrived.
  virtual Result put(const std::vector<std::filesystem::path>& files, bool moves,
                     Progress& progress) const;
};

using FolderPtr = std::shared_ptr<const Folder>;

/// Null for an address that nobody knows; whether anything is there shows when it is listed. The
/// empty one opens the places where the user begins.
FolderPtr open(const std::string& address);

/// From now on opens all addresses that begin with `word` and a colon.
void addKind(const std::string& word, std::function<FolderPtr(const std::string& address)> open);

/// What the user calls such files, as in "SVG image", and their icon.
struct Kind {
  std::string name;
  std::string icon;
};
/// By its name alone.
Kind kindOf(const Item& item);

}  // namespace folders
