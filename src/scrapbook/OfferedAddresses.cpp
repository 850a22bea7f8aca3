/*
 * Turns the places, the way to the folder and what lies in it into one flat list in the order of
 * display, with the depth as the only trace of the tree.
 */
#include "module/scrapbook/OfferedAddresses.h"

#include "folders/Places.h"

namespace scrapbook {

std::vector<OfferedAddress> addressesAround(const folders::FolderPtr& folder,
                                            const std::vector<folders::Item>& inside) {
  std::vector<folders::Item> places;
  Progress progress;
  (void)folders::places()->list([&](std::vector<folders::Item> some) { places = std::move(some); },
                                progress);
  // From the folder upwards.
  std::vector<folders::FolderPtr> way;
  std::string nearest;
  // Climbs until a place is met, which stays out of `way` because it is listed anyway.
  for (auto each = folder; each && !each->address().empty(); each = folders::open(each->parent())) {
    if (std::ranges::find(places, each->address(), &folders::Item::address) != places.end()) {
      nearest = each->address();
      break;
    }
    way.push_back(each);
  }
  std::vector<OfferedAddress> offered;
  for (const folders::Item& place : places) {
    offered.push_back({place.name, place.icon, place.address});
    if (place.address != nearest) continue;
    int depth = 0;
    // The way was gathered upwards and is read backwards. For the place /home and the folder
    // /home/a/b, a gets depth 1, b gets 2 and what lies in b gets 3.
    for (auto each = way.rbegin(); each != way.rend(); ++each)
      offered.push_back({(*each)->name(), (*each)->icon(), (*each)->address(), ++depth});
    ++depth;
    for (const folders::Item& below : inside)
      offered.push_back(
          {below.name, below.icon.empty() ? "folder" : below.icon, below.address, depth});
  }
  return offered;
}

}  // namespace scrapbook
