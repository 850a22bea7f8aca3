// The fills of a body's faces, by how bright they are.
#pragma once

#include <map>

#include "effects/base/Looks.h"
#include "effects/extrusion/Extrusion.h"

namespace effects {

/// Equally bright faces share theirs.
class Shades {
 public:
  Shades(const Extrusion& record, const Looks& looks, bool isLit);
  void setBase(const colour::Colour& colour) { base_ = colour; }

  /// Null for a body that has none.
  fills::FillPtr at(double shade);

 private:
  colour::Colour shaded(double light) const;

  const Extrusion& record_;
  bool isLit_;
  bool hasFill_ = true;
  colour::Colour base_;
  std::map<int, fills::FillPtr> made_;
};

}  // namespace effects
