#include "fonts/Style.h"

#include <cstdlib>

namespace fonts {

Style StyleSet::nearest(Style wanted) const {
  Style best;
  int smallest = 1 << 20;
  for (int weight = 100; weight <= 900; weight += 100) {
    for (const bool italic : {false, true}) {
      const Style style{weight, italic};
      if (!has(style)) continue;
      // Of two weights equally far away bold text takes the heavier, other text the lighter.
      const int distance = std::abs(weight - wanted.weight) * 2 +
                           ((weight > wanted.weight) != (wanted.weight > 500) ? 1 : 0) +
                           (italic != wanted.italic ? 10000 : 0);
      if (distance < smallest) {
        smallest = distance;
        best = style;
      }
    }
  }
  return best;
}

}  // namespace fonts
