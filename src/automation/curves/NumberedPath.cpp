#include "module/automation/curves/NumberedPath.h"

#include <algorithm>
#include <array>

int Numbering::count(int subpath) const {
  if (subpath == 0) return int(points_.size());
  const std::size_t end = subpath < subpaths() ? firsts_[std::size_t(subpath)] : points_.size();
  return int(end - firsts_[std::size_t(subpath - 1)]);
}

std::optional<std::size_t> Numbering::find(PartNumber number) const {
  if (number.subpath < 0 || number.subpath > subpaths()) return std::nullopt;
  if (number.index < 1 || number.index > count(number.subpath)) return std::nullopt;
  const std::size_t before = number.subpath == 0 ? 0 : firsts_[std::size_t(number.subpath - 1)];
  return points_[before + std::size_t(number.index - 1)];
}

int Numbering::placeOf(std::size_t point) const {
  return int(std::ranges::lower_bound(points_, point) - points_.begin()) + 1;
}

PartNumber Numbering::numberOf(std::size_t point) const {
  const auto place = std::size_t(placeOf(point));
  // The last subpath that begins before it; those without a segment begin where the next one does.
  const auto behind = std::ranges::lower_bound(firsts_, place);
  return {int(behind - firsts_.begin()), int(place - *(behind - 1))};
}

NumberedPath::NumberedPath(std::shared_ptr<const geometry::Path> path, const Matrix& toPage)
    : own_(std::move(path)), toPage_(toPage), subpaths_(geometry::subpathsOf(*own_)) {
  if (!toPage.isIdentity()) mapped_.emplace(*own_).transform(toPage);
  for (std::size_t i = 0; i < own_->types.size(); ++i) {
    const geometry::NodeType type = own_->types[i];
    if (type.isStart()) {
      nodes_.beginSubpath();
      segments_.beginSubpath();
    }
    if (type.isNode()) nodes_.add(i);
    if (type.isSegmentEnd()) segments_.add(i);
  }
}

std::shared_ptr<const NumberedPath> NumberedPath::of(std::shared_ptr<const geometry::Path> path,
                                                     const Matrix& toPage) {
  // A macro may go back and forth between some curves.
  static std::array<std::shared_ptr<const NumberedPath>, 4> known;
  static std::size_t oldest = 0;
  for (const auto& each : known) {
    if (each && each->own_ == path && each->toPage_ == toPage) return each;
  }
  auto numbered = std::make_shared<const NumberedPath>(std::move(path), toPage);
  known[oldest] = numbered;
  oldest = (oldest + 1) % known.size();
  return numbered;
}

const geometry::Ruler& NumberedPath::ruler() const {
  if (!ruler_) ruler_.emplace(onPage());
  return *ruler_;
}
