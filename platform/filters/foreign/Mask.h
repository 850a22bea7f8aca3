// Masks are drawings themselves: where they are bright, what they are laid on is seen. Those that
// drawings really have become what a group can hold: areas cut it out, a gradient fades it, and a
// picture is its stencil. Of those with several levels a picture is made.
#pragma once

#include <functional>
#include <optional>

#include "filters/foreign/Port.h"
#include "geometry/Segment.h"

namespace foreign {

class Mask : public Port {
 public:
  /// Unless it goes by light, all that is drawn counts as white. What covers the whole page cuts
  /// nothing out.
  Mask(const Rect& page, bool isByLight) : page_(page), isByLight_(isByLight) {}

  void beginGroup(const Group& group) override;
  void endGroup() override { opacities_.pop_back(); }
  void shape(const Shape& shape) override;
  void picture(const Picture& picture) override;
  void text(const Text&) override { isUnderstood_ = false; }
  void lost(Loss loss) override { losses_.push_back(loss); }

  /// What becomes of a level from 0 to 1; none where they stay.
  using Transfer = std::function<double(double)>;

  /// A group that does what the mask does; none where that is too much for one.
  std::optional<Group> group(const Transfer& transfer = {}) const;
  /// What the drawing of the mask left out.
  const std::vector<Loss>& losses() const { return losses_; }

 private:
  double levelOf(const colour::Colour& colour) const;
  /// What areas and gradients can tell; none where it takes a picture.
  std::optional<Group> plainGroup(const Transfer& transfer) const;
  std::optional<Group> groupOf(const Picture& levels, const Transfer& transfer) const;

  geometry::Box page_;
  bool isByLight_;
  std::vector<double> opacities_{1};
  std::vector<Shape> shapes_;
  Picture picture_;
  bool isUnderstood_ = true;
  std::vector<Loss> losses_;
};

}  // namespace foreign
