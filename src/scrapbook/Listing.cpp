#include "module/scrapbook/Listing.h"

namespace scrapbook {

using Clock = std::chrono::steady_clock;

Listing::Listing(folders::FolderPtr folder, HWND window, UINT message, bool inParts)
    : inbox_(std::make_shared<Inbox>()) {
  errand_ = Errand([=, inbox = inbox_](Progress& progress) {
    constexpr auto patience = std::chrono::milliseconds(100);
    Clock::time_point told = Clock::now();
    const auto take = [&](std::vector<folders::Item> some) {
      std::vector<ListedItem> ready;
      ready.reserve(some.size());
      for (folders::Item& item : some) ready.emplace_back(std::move(item));
      {
        const std::lock_guard lock(inbox->mutex);
        std::ranges::move(ready, std::back_inserter(inbox->part.items));
      }
      if (!inParts || Clock::now() - told < patience) return;
      PostMessage(window, message);
      told = Clock::now();
    };
    Result result = folder->list(take, progress);
    {
      const std::lock_guard lock(inbox->mutex);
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
