/*
 * Seeks a spot on the active page where a box of a given size hits neither an object nor a box
 * handed out before. next starts at the wanted middle, asks obstacleIn what is in the way, and
 * queues the four sides of that obstacle, trying the nearest to the wanted point first. The box it
 * settles on goes into taken_, because version_ is set once, at construction, and later calls must
 * still see it.
 */
#include "module/links/FreePlace.h"

#include <algorithm>
#include <cmath>

#include "document/DocumentData.h"
#include "document/EmbeddedFiles.h"
#include "document/PageData.h"

namespace links {

namespace {

constexpr std::int32_t gap = 5 * unitsPerMillimetre;

Rect boxAround(Point middle, std::int32_t width, std::int32_t height) {
  // y grows upwards. Only the halves are rounded, so the size stays exact: a width of 5 around 0
  // reaches from -2 to 3.
  const std::int32_t left = middle.x - width / 2, bottom = middle.y - height / 2;
  return {left, bottom + height, left + width, bottom};
}

}  // namespace

Rect FreePlaces::obstacleIn(const Rect& box) const {
  for (const Rect& each : taken_) {
    if (each.touches(box)) return each;
  }
  const document::Node& page = *version_.find(version_.data().activePage);
  for (const document::Node* object : version_.objectsIn(page, box)) {
    const Rect& other = version_.box(*object);
    // Frames and backgrounds lie around everything.
    if (!other.contains(box) || document::isEmbeddedFile(*object)) return other;
  }
  return {};
}

Point FreePlaces::next(Point wanted, std::int32_t width, std::int32_t height) {
  const document::Node& page = *version_.find(version_.data().activePage);
  const Rect paper = page.details->page->area();
  const auto distance = [wanted](Point place) {
    return std::hypot(double(place.x) - wanted.x, double(place.y) - wanted.y);
  };
  // From each obstacle to all sides of it, the nearest places first.
  constexpr int mostTries = 100;
  std::vector<Point> places{wanted};
  for (std::size_t i = 0; i < places.size() && i < mostTries; ++i) {
    std::iter_swap(places.begin() + std::ptrdiff_t(i),
                   std::min_element(places.begin() + std::ptrdiff_t(i), places.end(),
                                    [&](Point a, Point b) { return distance(a) < distance(b); }));
    // A copy, because push_back below may move the vector's contents.
    const Point place = places[i];
    const Rect box = boxAround(place, width, height);
    const Rect obstacle = obstacleIn(box);
    if (obstacle.isEmpty()) {
      take(box);
      return place;
    }
    // Middles are compared, so half the size comes on top of the gap: beside a right edge at 50
    // mm, a box 20 mm wide gets its middle at 65 mm and begins at 55 mm.
    const std::int32_t toSide = width / 2 + gap, up = height / 2 + gap;
    for (const Point other :
         {Point{obstacle.right + toSide, place.y}, Point{place.x, obstacle.bottom - up},
          Point{obstacle.left - toSide, place.y}, Point{place.x, obstacle.top + up}}) {
      // Places already queued are left out, or two neighbouring obstacles would send the search
      // back and forth until the tries are used up.
      if (paper.contains(boxAround(other, width, height)) &&
          std::ranges::count(places, other) == 0) {
        places.push_back(other);
      }
    }
  }
  // The page is full: at least they don't lie exactly upon each other.
  const auto isTaken = [&](Point place) {
    const Rect box = boxAround(place, width, height);
    return std::ranges::count(taken_, box) > 0 ||
           std::ranges::any_of(version_.objectsIn(page, box), [&](const document::Node* each) {
             return rounded(version_.box(*each).centre()) == place;
           });
  };
  while (isTaken(wanted)) wanted = {wanted.x + gap, wanted.y - gap};
  take(boxAround(wanted, width, height));
  return wanted;
}

}  // namespace links
