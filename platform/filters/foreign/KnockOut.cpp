/*
 * Records a drawing as parts, one for each call made outside a group and one for each outermost
 * group with all that is inside it. Besides its recording, a part keeps the filled areas that it
 * covers and whether it is clear. Playing goes from back to front and clips each part by the clear
 * ones that come after it.
 */
#include "filters/foreign/KnockOut.h"

#include <algorithm>

#include "filters/foreign/Mapping.h"
#include "geometry/Areas.h"

namespace foreign {

using geometry::Box;
using geometry::Path;

/// Each is compared with all in front of it.
constexpr std::size_t mostParts = 200;

static Box boxOf(const std::vector<Path>& areas) {
  Rect box;
  for (const Path& area : areas) box.include(area.pointBox());
  return Box(box);
}

KnockOut::Part& KnockOut::part() {
  if (depth_ == 0) parts_.emplace_back();
  return parts_.back();
}

void KnockOut::beginGroup(const Group& group) {
  Part& now = part();
  now.drawing.beginGroup(group);
  now.isClear = now.isClear || group.isTransparent();
  ++depth_;
}

void KnockOut::endGroup() {
  // The part is taken from the list directly: with the depth back at 0, part() would start a new
  // one.
  --depth_;
  parts_.back().drawing.endGroup();
}

void KnockOut::shape(const Shape& shape) {
  Part& now = part();
  now.drawing.shape(shape);
  if (shape.fill.isNone()) return;
  now.isClear = now.isClear || shape.fill.opacity < 1;
  now.areas.push_back(*shape.path);
  now.areas.back().transform(shape.matrix);
}

void KnockOut::picture(const Picture& picture) {
  Part& now = part();
  now.drawing.picture(picture);
  now.areas.push_back(pathOf({0, 0, 1, 1}, picture.matrix));
}

void KnockOut::text(const Text& text) {
  part().drawing.text(text);
}

Box KnockOut::area() const {
  Rect all;
  for (const Part& part : parts_)
    for (const Path& area : part.areas) all.include(area.pointBox());
  return Box(all);
}

void KnockOut::play(Port& to) const {
  std::vector<Path> covered;
  // Opaque parts hide what is behind them without a cut, so their entry stays empty. With more
  // than 200 parts all entries do, and everything plays uncut.
  for (const Part& part : parts_)
    covered.push_back(part.isClear && parts_.size() <= mostParts ? geometry::weld(part.areas)
                                                                 : Path());
  const Path around = pathOf(area().grown(unitsPerMillimetre));
  for (std::size_t i = 0; i < parts_.size(); ++i) {
    int cuts = 0;
    for (std::size_t k = i + 1; k < parts_.size(); ++k) {
      if (covered[k].isEmpty() || !boxOf(parts_[i].areas).touches(Box(covered[k].pointBox())))
        continue;
      auto rest = std::make_shared<Path>(around);
      rest->append(covered[k]);
      Group group;
      group.clip = std::move(rest);
      // Clips add up: a part behind two clear ones sits in two groups and shows only outside both.
      to.beginGroup(group);
      ++cuts;
    }
    parts_[i].drawing.play(to);
    for (; cuts > 0; --cuts) to.endGroup();
  }
}

}  // namespace foreign
