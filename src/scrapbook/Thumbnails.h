// Thumbnails for a list of files. They are made by threads while the user goes on, those that he
// looks at first, and arrive one after the other. Nobody waits for a file that takes long, or for a
// disc that does not answer.
#pragma once

#include <deque>
#include <mutex>
#include <unordered_map>
#include <unordered_set>

#include "filters/Thumbnail.h"
#include "folders/Errand.h"
#include "folders/Folder.h"
#include "surface/Bitmap.h"
#include "windows/Message.h"

namespace scrapbook {

/// Files of other machines can be slow to read: thumbnails of them are made only for who wants
/// them, in lists that he opens from then on.
bool GetNoThumbnailsForNetworkedFiles();
Result SetNoThumbnailsForNetworkedFiles(bool on);

class Thumbnails {
 public:
  /// The window gets `message` when some have arrived: then collect() is due.
  Thumbnails(HWND window, UINT message);
  ~Thumbnails();
  Thumbnails(const Thumbnails&) = delete;
  Thumbnails& operator=(const Thumbnails&) = delete;

  /// `scale` is how many pixels of the screen make one of the desktop.
  void setSize(int side, double scale);
  /// For what is being painted. None while it is made, and for files that show nothing.
  CBitmap of(const folders::FolderPtr& folder, const folders::Item& item);
  /// The same as small as an icon.
  CBitmap iconOf(const folders::FolderPtr& folder, const folders::Item& item);
  /// Answers whether any are new.
  bool collect();
  /// The user looks at something else: what nobody has begun yet is not made.
  void forgetWanted();
  /// Whether all that was asked for has arrived.
  bool isFinished() const;

 private:
  struct Request {
    folders::FolderPtr folder;
    folders::Item item;
    int side;
    bool asIcon;
  };
  struct Made {
    folders::Item item;
    int side;
    bool asIcon;
    raster::Picture picture;
  };
  /// What the threads share with this.
  struct Work {
    std::mutex mutex;
    std::deque<Request> wanted;
    /// How many at the front belong to the picture of the list that is painted now.
    std::size_t fresh = 0;
    std::vector<Made> made;
    int workers = 0;
    bool isTold = false;
    HWND window;
    UINT message = 0;
    bool readsFromOtherMachines = false;
  };
  struct Thumbnail {
    folders::Item item;
    CBitmap picture;
    std::uint64_t lastUse = 0;
  };
  /// By their addresses.
  using Kept = std::unordered_map<std::string, Thumbnail>;

  CBitmap find(Kept& kept, const folders::FolderPtr& folder, const folders::Item& item);
  bool showsPicture(const folders::Item& item);
  void ask(const folders::FolderPtr& folder, const folders::Item& item, bool asIcon);
  void dropOld(Kept& kept) const;
  static void work(Work& work, Progress& progress);

  std::shared_ptr<Work> work_;
  std::vector<Errand> workers_;
  int side_ = 64;
  double scale_ = 1;
  Kept pictures_, icons_;
  /// Endings of names whose files may have any.
  std::unordered_map<std::string, bool> showing_;
  std::unordered_set<std::string> asked_;
  std::uint64_t uses_ = 0;
  std::chrono::steady_clock::time_point lastAsked_;
};

}  // namespace scrapbook
