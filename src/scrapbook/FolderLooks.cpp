/*
 * Remembers how single folders were set up, one entry for each address with the latest in front.
 * Settings hold them as texts numbered from 0, in the same order.
 */
#include "module/scrapbook/FolderLooks.h"

#include <algorithm>
#include <sstream>

#include "base/Settings.h"

namespace scrapbook {

void FolderLooks::read(const Settings& settings, const std::string& key) {
  all_.clear();
  for (int i = 0;; ++i) {
    const auto text = settings.text(key, std::to_string(i));
    // The first missing number ends the list, as write() leaves no gaps.
    if (!text) return;
    std::istringstream parts(*text);
    Kept kept;
    int look = 0, column = 0;
    parts >> look >> column >> kept.look.order.isDescending;
    for (int& width : kept.look.widths) parts >> width;
    // The address stands last because it may contain spaces. After an unreadable number the stream
    // gives nothing more, so the address stays empty and the entry is skipped.
    std::getline(parts >> std::ws, kept.address);
    const bool isSound = look >= 0 && look <= int(Look::details) && column >= 0 &&
                         column < int(kept.look.widths.size()) && !kept.address.empty();
    if (!isSound) continue;
    kept.look.look = Look(look);
    kept.look.order.column = Column(column);
    // A width of 5 becomes 20, one of 9000 becomes 2000.
    for (int& width : kept.look.widths) width = std::clamp(width, 20, 2000);
    all_.push_back(std::move(kept));
  }
}

void FolderLooks::write(Settings& settings, const std::string& key) const {
  // Otherwise texts of a longer earlier list would remain behind the new ones.
  settings.removeKey(key);
  int number = 0;
  for (const auto& [address, look] : all_) {
    std::ostringstream text;
    text << int(look.look) << ' ' << int(look.order.column.value_or(Column::name)) << ' '
         << look.order.isDescending;
    for (const int width : look.widths) text << ' ' << width;
    text << ' ' << address;
    settings.set(key, std::to_string(number++), text.str());
  }
}

const FolderLook* FolderLooks::of(const std::string& address) const {
  const auto found = std::ranges::find(all_, address, &Kept::address);
  return found == all_.end() ? nullptr : &found->look;
}

void FolderLooks::keep(const std::string& address, const FolderLook& look) {
  constexpr std::size_t most = 100;
  std::erase_if(all_, [&](const Kept& each) { return each.address == address; });
  all_.push_front({address, look});
  // The 101st folder pushes out the one set up longest ago.
  if (all_.size() > most) all_.pop_back();
}

}  // namespace scrapbook
