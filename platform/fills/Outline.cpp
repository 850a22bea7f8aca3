/*
 * Keeps dash patterns within their limits and compares outlines by value. Unused places of a
 * pattern are always 0, which both its comparison and the sum in set rely on.
 */
#include "fills/Outline.h"

#include <algorithm>
#include <numeric>
#include <tuple>

#include "fills/Arrowhead.h"
#include "fills/WideLine.h"

namespace fills {
namespace {

template <class Value>
bool isSame(const std::shared_ptr<const Value>& a, const std::shared_ptr<const Value>& b) {
  // Equal contents count as the same even in separate objects; null equals only null.
  return a == b || (a && b && *a == *b);
}

}  // namespace

DashPattern::DashPattern(std::initializer_list<int> elements) {
  // Sets the count before the lengths are copied over the ones; the list itself must keep within
  // mostElements and greatestSum.
  resize(static_cast<int>(elements.size()));
  std::ranges::copy(elements, elements_.begin());
}

int DashPattern::sum() const {
  return std::max(1, std::accumulate(elements_.begin(), elements_.begin() + count_, 0));
}

bool DashPattern::set(int i, int length) {
  if (i < 0 || i >= count_ || length < 0) return false;
  // Starting from minus the old length leaves it out: in {20, 30}, element 0 may become 30 but not
  // 31.
  const int others = std::accumulate(elements_.begin(), elements_.end(), -elements_[i]);
  if (others + length > greatestSum) return false;
  elements_[i] = static_cast<std::int16_t>(length);
  return true;
}

bool DashPattern::resize(int count) {
  if (count < 0 || count > mostElements) return false;
  // Clears what is cut off, or patterns that look alike would compare as different.
  std::fill(elements_.begin() + std::min<int>(count, count_), elements_.end(), std::int16_t(0));
  for (int i = count_; i < count; ++i) elements_[i] = 1;
  count_ = static_cast<std::uint8_t>(count);
  return true;
}

Outline Outline::none() {
  Outline outline;
  outline.kind = OutlineKind::none;
  return outline;
}

bool operator==(const Outline& a, const Outline& b) {
  const auto plain = [](const Outline& o) {
    // A new field of Outline has to be added here, or changes to it go unnoticed.
    return std::tie(o.kind, o.behindFill, o.scalesWithObject, o.overprints, o.cap, o.join, o.width,
                    o.colour, o.nibStretch, o.nibAngle, o.dashes, o.dotLength, o.dashOffset,
                    o.sharpestMitre, o.screen, o.colourStyle, o.unknown);
  };
  return plain(a) == plain(b) && isSame(a.startArrow, b.startArrow) &&
         isSame(a.endArrow, b.endArrow) && isSame(a.wideLine, b.wideLine);
}

}  // namespace fills
