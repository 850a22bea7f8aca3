// Bodies made of flat polygons. For this folder's own .cpp files.
#pragma once

#include <TopoDS_Shape.hxx>
#include <gp_Pnt.hxx>
#include <map>
#include <tuple>
#include <vector>

namespace import3d {

class Facets {
 public:
  /// Corners at one place are the same corner.
  void add(const std::vector<gp_Pnt>& corners);

  /// Neighbours share their edges. Those that lie in one plane become one face, and edges that only
  /// follow a rounded surface are marked as smooth.
  TopoDS_Shape shape() const;

 private:
  int cornerAt(const gp_Pnt& place);

  std::vector<gp_Pnt> corners_;
  std::map<std::tuple<double, double, double>, int> numbers_;
  std::vector<std::vector<int>> polygons_;
};

}  // namespace import3d
