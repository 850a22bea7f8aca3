// Reads a folder in a thread of its own and brings what is in it to a window, a part at a time
// where that takes long. Nobody waits for it: when this ends, the rest is dropped.
#pragma once

#include <mutex>

#include "folders/Errand.h"
#include "module/scrapbook/FolderModel.h"
#include "windows/Message.h"

namespace scrapbook {

class Listing {
 public:
  Listing() = default;
  /// The window gets `message` whenever there is something to take: with `inParts` also before all
  /// of it is there.
  Listing(folders::FolderPtr folder, HWND window, UINT message, bool inParts);

  struct Part {
    std::vector<ListedItem> items;
    /// With it comes the result.
    bool isLast = false;
    Result result = {};
    bool takesFiles = false;
  };
  /// What has come since the last time; none when nothing has.
  std::optional<Part> take();
  bool isOver() const { return !inbox_; }

 private:
  struct Inbox {
    std::mutex mutex;
    Part part;
  };
  std::shared_ptr<Inbox> inbox_;
  bool inParts_ = true;
  Errand errand_;
};

}  // namespace scrapbook
