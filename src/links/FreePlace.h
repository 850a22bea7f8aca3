#pragma once

#include <vector>

#include "document/Version.h"

namespace links {

/// Where new objects hide nothing of others: files that come into a drawing all want to its middle.
class FreePlaces {
 public:
  explicit FreePlaces(document::Version version) : version_(std::move(version)) {}

  /// The middle for an object of such a size, as near to the wanted one as can be. No other object
  /// gets the place then.
  Point next(Point wanted, std::int32_t width, std::int32_t height);
  /// The same without a choice.
  void take(const Rect& box) { taken_.push_back(box); }

 private:
  /// Empty when nothing stands there.
  Rect obstacleIn(const Rect& box) const;

  document::Version version_;
  std::vector<Rect> taken_;
};

}  // namespace links
