/*
 * Passes what a folder holds from an errand to the window through an inbox guarded by a mutex. The
 * errand adds items and posts the message, upon which take() empties the inbox. The last part
 * carries the result; then the inbox is given up, and isOver() turns true. The errand owns a share
 * of the inbox, so it can still write after the listing has let go.
 */
#include "module/scrapbook/Listing.h"

namespace scrapbook {

using Clock = std::chrono::steady_clock;

Listing::Listing(folders::FolderPtr folder, HWND window, UINT message, bool inParts)
    : inbox_(std::make_shared<Inbox>()), inParts_(inParts) {
  errand_ = Errand([=, inbox = inbox_](Progress& progress) {
    constexpr auto patience = std::chrono::milliseconds(100);
    Clock::time_point told = Clock::now();
    const auto take = [&](std::vector<folders::Item> some) {
      std::vector<ListedItem> ready(some.size());
      constexpr std::size_t atATime = 1000;
      // 2500 items make three pieces, the last from 2000 to 2500. Each piece fills its own places
      // in `ready`, so no lock is needed yet.
      parallelFor((some.size() + atATime - 1) / atATime, [&](std::size_t piece) {
        const std::size_t end = std::min((piece + 1) * atATime, some.size());
        for (std::size_t i = piece * atATime; i < end; ++i)
          ready[i] = ListedItem(std::move(some[i]));
      });
      {
        const std::lock_guard lock(inbox->mutex);
        std::vector<ListedItem>& all = inbox->part.items;
        if (all.empty()) {
          all = std::move(ready);
        } else {
          std::ranges::move(ready, std::back_inserter(all));
        }
      }
      if (!inParts || Clock::now() - told < patience) return;
      PostMessage(window, message);
      told = Clock::now();
    };
    Result result = folder->list(take, progress);
    const bool takesFiles = folder->takesFiles();
    {
      const std::lock_guard lock(inbox->mutex);
      inbox->part.takesFiles = takesFiles;
      inbox->part.isLast = true;
      inbox->part.result = std::move(result);
    }
    PostMessage(window, message);
  });
}

std::optional<Listing::Part> Listing::take() {
  if (!inbox_) return std::nullopt;
  Part part;
  {
    const std::lock_guard lock(inbox_->mutex);
    // Who is called for another listing looks here too.
    if (!inParts_ && !inbox_->part.isLast) return std::nullopt;
    // One call may fetch what several messages announced; the later ones then find nothing and get
    // none.
    part = std::exchange(inbox_->part, {});
  }
  if (part.isLast) {
    inbox_.reset();
  } else if (part.items.empty()) {
    return std::nullopt;
  }
  return part;
}

}  // namespace scrapbook
