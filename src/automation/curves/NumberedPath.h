// A path as macros ask about it: its nodes and segments by their numbers, and all of it as it lies
// on the page. It is made once for each path, so that a macro may ask for one node after the other.
#pragma once

#include <compare>
#include <memory>
#include <optional>

#include "geometry/Ruler.h"
#include "geometry/Subpaths.h"

/// Counted from 1. In subpath 0 those of the whole path are counted.
struct PartNumber {
  int subpath = 0;
  int index = 0;

  friend auto operator<=>(const PartNumber&, const PartNumber&) = default;
};

/// The nodes of a path, or its segments. Each is told by a point: a segment by its last.
class Numbering {
 public:
  void beginSubpath() { firsts_.push_back(points_.size()); }
  void add(std::size_t point) { points_.push_back(point); }

  int subpaths() const { return int(firsts_.size()); }
  /// Of one subpath, which is there, or of all.
  int count(int subpath = 0) const;
  std::optional<std::size_t> find(PartNumber number) const;
  /// Within its subpath.
  PartNumber numberOf(std::size_t point) const;
  /// Among those of the whole path.
  int placeOf(std::size_t point) const;

 private:
  std::vector<std::size_t> points_;
  /// For each subpath, how many come before it.
  std::vector<std::size_t> firsts_;
};

class NumberedPath {
 public:
  NumberedPath(std::shared_ptr<const geometry::Path> path, const Matrix& toPage);
  /// The same one as long as path and matrix are the same.
  static std::shared_ptr<const NumberedPath> of(std::shared_ptr<const geometry::Path> path,
                                                const Matrix& toPage);

  /// In the coordinates of the object that has it.
  const geometry::Path& own() const { return *own_; }
  /// Points have the same places in both.
  const geometry::Path& onPage() const { return mapped_ ? *mapped_ : *own_; }
  const Matrix& toPage() const { return toPage_; }
  const Numbering& nodes() const { return nodes_; }
  const Numbering& segments() const { return segments_; }
  const std::vector<geometry::Subpath>& subpaths() const { return subpaths_; }
  /// Measures on the page.
  const geometry::Ruler& ruler() const;

 private:
  std::shared_ptr<const geometry::Path> own_;
  Matrix toPage_;
  std::optional<geometry::Path> mapped_;
  std::vector<geometry::Subpath> subpaths_;
  Numbering nodes_;
  Numbering segments_;
  mutable std::optional<geometry::Ruler> ruler_;
};
