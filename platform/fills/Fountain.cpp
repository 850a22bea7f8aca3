/*
 * Edits the stops of a fountain and checks its numbers. Both ways of editing keep the stops in
 * rising order, which `setColour` needs for its binary search and `isValid` tests.
 */
#include "fills/Fountain.h"

#include <algorithm>

namespace fills {

bool Fountain::setColour(int position, const colour::Colour& colour) {
  if (position < 0 || position > 100) return false;
  const auto place = std::ranges::lower_bound(stops, position, {}, &Stop::position);
  if (place != stops.end() && place->position == position) {
    place->colour = colour;
  } else {
    stops.insert(place, {colour, position});
    blend = FountainBlend::stops;
  }
  return true;
}

bool Fountain::removeStop(int position) {
  if (position <= 0 || position >= 100) return false;
  return std::erase_if(stops, [&](const Stop& s) { return s.position == position; }) > 0;
}

bool Fountain::isValid() const {
  const auto isWithin = [](int value, int least, int most) {
    return value >= least && value <= most;
  };
  // The size is tested first, so that an empty list never reaches `front`. Two stops at one place
  // fail as well as falling ones.
  return stops.size() >= 2 && stops.front().position == 0 && stops.back().position == 100 &&
         std::ranges::adjacent_find(stops, std::greater_equal(), &Stop::position) == stops.end() &&
         isWithin(centreX, -100, 100) && isWithin(centreY, -100, 100) &&
         isWithin(edgePad, 0, greatestEdgePad) && isWithin(midPoint, 0, 100) &&
         isWithin(steps, 0, mostSteps) && steps != 1;
}

}  // namespace fills
