/*
 * Carries links to colour styles over to a changed fill, looking for each linked colour at its old
 * place from the front, then from the back.
 */
#include "fills/StyledColours.h"

namespace fills {

void keepStyles(Fill& fill, const Fill& before) {
  const auto old = before.colours(), now = std::as_const(fill).colours();
  const std::vector<StyledColour> links = before.styledColours;
  fill.styledColours.clear();
  for (const StyledColour& link : links) {
    if (link.slot >= old.size()) continue;
    // With 3 colours before and 5 now, slot 1 is tried at 1, then at 1 + 5 - 3 = 3. A sum below
    // zero wraps to a huge number, which the range check skips.
    for (const std::size_t slot : {std::size_t(link.slot), link.slot + now.size() - old.size()}) {
      if (slot >= now.size() || fill.styleOf(slot) != 0 || *now[slot] != *old[link.slot]) continue;
      fill.setStyleOf(slot, link.style);
      break;
    }
  }
}

}  // namespace fills
