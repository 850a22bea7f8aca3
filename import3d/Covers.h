// Lines that count as seen though something hides them: right where they lie on another solid, as
// the rim of a bore on the shaft that fills it, or exactly behind other edges. For this folder's
// own .cpp files.
#pragma once

#include <BRepClass3d_SolidClassifier.hxx>
#include <functional>
#include <gp_Dir.hxx>
#include <map>
#include <memory>
#include <set>
#include <utility>
#include <vector>

#include "geometry/BoxTree.h"
#include "import3d/Curves.h"
#include "import3d/Mesh.h"

namespace import3d {

/// Of a line between two parameters. What is shorter than a sixteenth may be overlooked.
std::vector<std::pair<double, double>> stretches(double from, double to,
                                                 const std::function<bool(double)>& isSeen);

class Covers {
 public:
  Covers(const Model& model, const View& view);

  /// What is left of a part of an edge that no solid farther to the front hides. Files of loose
  /// faces may have both in one solid, but an outline only nearly lies on its own.
  Parts seen(std::size_t solid, const Part& part, bool isOutline);
  /// The solids that lie between a place and the eye.
  std::set<std::size_t> coversOf(const gp_XYZ& place) const;

 private:
  struct Piece {
    std::size_t solid;
    Triangle corners;
  };

  /// Places on the page, and how near they are.
  gp_XYZ onPage(const gp_XYZ& place) const;
  /// Whether a place lies on the back of a solid.
  bool isBehind(const gp_XYZ& place, std::size_t solid);

  const Model& model_;
  gp_Dir eye_;
  double tolerance_;
  std::vector<Piece> pieces_;
  geometry::BoxTree tree_;
  std::map<std::size_t, std::unique_ptr<BRepClass3d_SolidClassifier>> classifiers_;
};

}  // namespace import3d
