// The walls of a group's body: each takes the colour of the object that ends there.
#pragma once

#include <vector>

#include "effects/base/Looks.h"
#include "geometry/Ruler.h"

namespace effects {

class GroupWalls {
 public:
  /// The hindmost first, in the coordinates in which places are asked for.
  void add(fills::FillPtr fill, const geometry::Path& area);

  bool isEmpty() const { return objects_.empty(); }
  /// Of the object whose edge lies there, the foremost of several; -1 for none.
  int at(RealPoint place) const;
  const fills::FillPtr& fill(int object) const { return objects_[std::size_t(object)].fill; }

 private:
  struct Object {
    fills::FillPtr fill;
    Rect box;
    geometry::Ruler edge;
  };
  std::vector<Object> objects_;
};

}  // namespace effects
