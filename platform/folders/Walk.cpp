/*
 * Walks a folder tree depth first: through() lists a folder completely, sorts it if it has no
 * order of its own, then hands over items and calls itself for folders below. A false from any
 * depth ends the whole walk.
 */
#include "folders/Walk.h"

#include <algorithm>

namespace folders {
namespace {

struct Walker {
  const See& see;
  Progress& progress;
  const WalkOptions& options;
  /// The first thing that could not be read.
  Result failed = {};

  /// False when it is over.
  bool through(const FolderPtr& folder, int depth) {
    constexpr int deepest = 200;
    std::vector<Item> items;
    const Result listed = folder->list(
        [&items](std::vector<Item> some) { std::ranges::move(some, std::back_inserter(items)); },
        progress);
    if (progress.isCancelled()) return false;
    // Only the first failure is kept; the items that did arrive are still walked.
    if (!listed && failed) failed = listed;
    if (!folder->isOrdered()) std::ranges::sort(items, {}, &Item::name);
    for (const Item& item : items) {
      if (progress.isCancelled()) return false;
      if (item.isHidden && !options.hidden) continue;
      if ((!item.isFolder || options.withFolders) && !see(folder, item)) return false;
      // Tested after see(), so a link to a folder can be handed over though it is not entered.
      if (!item.isFolder || item.isLink || !options.goesDeeper || depth == deepest) continue;
      const FolderPtr below = open(item.address);
      if (below && !through(below, depth + 1)) return false;
    }
    return true;
  }
};

}  // namespace

Result walk(const FolderPtr& folder, const See& see, Progress& progress, WalkOptions options) {
  Walker walker{see, progress, options};
  walker.through(folder, 0);
  return walker.failed;
}

}  // namespace folders
