// Bodies made of flat polygons. For this folder's own .cpp files.
#pragma once

#include <TopoDS_Shape.hxx>
#include <gp_Pnt.hxx>
#include <map>
#include <set>
#include <tuple>
#include <utility>
#include <vector>

namespace import3d {

class Facets {
 public:
  /// Corners at one place are the same corner.
  void add(const std::vector<gp_Pnt>& corners);
  /// Each edge has as many neighbours as it needs, so that what comes next is another body.
  bool areClosed() const { return openEdges_.empty() && !polygons_.empty(); }

  /// Neighbours share their edges. Those that lie in one plane become one face, and edges that only
  /// follow a rounded surface are marked as smooth.
  TopoDS_Shape shape() const;

 private:
  int cornerAt(const gp_Pnt& place);

  std::vector<gp_Pnt> corners_;
  std::map<std::tuple<double, double, double>, int> numbers_;
  std::vector<std::vector<int>> polygons_;
  std::set<std::pair<int, int>> openEdges_;
};

}  // namespace import3d
