// The places that text fills: boxes, shapes, curves, and the open plane.
//
// A frame has coordinates of its own, in document units: its top edge lies at y = 0, its first
// column begins at x = 0, and y grows upwards, so that the text has negative y. Whoever owns the
// frame maps them onto the page.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "geometry/Path.h"
#include "text/Attributes.h"

/// How text sits on a curve.
struct FITTEXTDATA {
  enum class Orientation : std::int32_t { rotated, slanted, stretched, upright };
  /// Relative to the curve: by `distance`, or with the text's lower edge, its upper edge, its
  /// middle or its baseline on it.
  enum class Vertical : std::int32_t { byDistance, above, below, middle, baseline };
  /// On an open curve its start, end or middle.
  enum class OpenPlacement : std::int32_t { start = 1, end, middle };
  /// On a closed curve the side on which the text is centred.
  enum class ClosedPlacement : std::int32_t { top = 1, left, bottom, right };

  bool isOnOtherSide = false;
  Orientation orientation = Orientation::rotated;
  std::int32_t kept1 = 0;
  std::int32_t kept2 = 0;
  std::int32_t offset = 0;  ///< along the curve
  Vertical vertical = Vertical::baseline;
  std::int32_t distance = 0;   ///< from the curve
  std::int32_t placement = 1;  ///< OpenPlacement or ClosedPlacement
  /// On an open line with corners a short text keeps to one of the straight pieces, if there is
  /// room for it nearby.
  bool avoidsCorners = false;

  friend bool operator==(const FITTEXTDATA&, const FITTEXTDATA&) = default;
};

namespace text {

/// How text makes way for an object: along its outline or its box; on its left, on its right, on
/// both sides, or only above and below.
enum class Wrap : std::uint8_t {
  contourLeft,
  contourRight,
  contourBoth,
  boxLeft,
  boxRight,
  boxBoth,
  boxAboveAndBelow
};

/// A path that frames share; equal paths count as one.
class SharedPath {
 public:
  SharedPath() = default;
  template <class Path>
  SharedPath(std::shared_ptr<Path> path) : path_(std::move(path)) {}

  explicit operator bool() const { return path_ != nullptr; }
  const geometry::Path& operator*() const { return *path_; }
  const geometry::Path* operator->() const { return path_.get(); }

  friend bool operator==(const SharedPath& a, const SharedPath& b) {
    return a.path_ == b.path_ || (a.path_ && b.path_ && *a.path_ == *b.path_);
  }

 private:
  std::shared_ptr<const geometry::Path> path_;
};

struct Obstacle {
  SharedPath outline;  ///< in the frame's coordinates
  Wrap wrap = Wrap::contourBoth;
  std::int32_t distance = 0;  ///< kept free around it
  /// A line beside it has at least so many, unless its text is shorter.
  std::int32_t fewestLetters = 3;

  friend bool operator==(const Obstacle&, const Obstacle&) = default;
};

struct Frame {
  enum class Kind : std::uint8_t {
    free,  ///< lines as long as they are typed, aligned at x = 0; the first baseline is y = 0
    box,
    shape,  ///< inside `path`
    curve   ///< along `path`
  };

  Kind kind = Kind::free;
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::int32_t slant = 0;  ///< how far the bottom edge of a box is shifted to the right
  SharedPath path;
  FITTEXTDATA fit;
  /// On a curve: all the text, as long as it may be, instead of one line that fits.
  bool isEndless = false;
  Columns columns;
  VerticalAlignment verticalAlignment = VerticalAlignment::top;
  std::vector<Obstacle> obstacles;

  std::string unknown;  ///< what a newer version has stored with it

  friend bool operator==(const Frame&, const Frame&) = default;
};

}  // namespace text
