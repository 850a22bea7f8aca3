// Groups that knock out: what lies in front lets the page shine through, but nothing of the group
// that it covers. Here that is cut out behind it, since no drawing has such groups.
//
//   KnockOut parts;
//   // draw into it
//   parts.play(port);
#pragma once

#include <vector>

#include "filters/foreign/Recording.h"
#include "geometry/Segment.h"

namespace foreign {

class KnockOut : public Port {
 public:
  void beginGroup(const Group& group) override;
  void endGroup() override;
  void shape(const Shape& shape) override;
  void picture(const Picture& picture) override;
  void text(const Text& text) override;
  void lost(Loss loss) override { losses.push_back(loss); }

  /// The room that all of it takes.
  geometry::Box area() const;
  void play(Port& to) const;

  std::vector<Loss> losses;

 private:
  /// Each is drawn as a whole.
  struct Part {
    Recording drawing{Page()};
    /// Where it covers others.
    std::vector<geometry::Path> areas;
    bool isClear = false;
  };
  /// The one that is drawn now.
  Part& part();

  std::vector<Part> parts_;
  int depth_ = 0;
};

}  // namespace foreign
