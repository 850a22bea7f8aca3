/*
 * Gives solids their triangles, hands these out in the model's coordinates, and joins their
 * projections into the outline of what a solid covers. mesh() has to come first: it leaves the
 * triangles in the shapes themselves, where the other two functions read them. For an outline,
 * corners are rounded on the page before they are compared, so that neighbours agree on a shared
 * edge. The edges that do not cancel are chained into closed rounds, which then become curves.
 */
#include "import3d/Mesh.h"

#include <BRepBndLib.hxx>
#include <BRepMesh_IncrementalMesh.hxx>
#include <BRep_Tool.hxx>
#include <Bnd_Box.hxx>
#include <IMeshData_Status.hxx>
#include <Poly_Triangulation.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <array>
#include <map>

#include "geometry/Areas.h"
#include "geometry/Subpaths.h"
#include "import3d/Curves.h"
#include "import3d/Strokes.h"

namespace import3d {

namespace {

/// What triangles cover together. Edges that two of them share go away as they are added: what
/// stays runs round the whole once for each layer of triangles.
class Cover {
 public:
  void add(std::array<Point, 3> corners) {
    const RealPoint a = RealPoint(corners[1]) - corners[0], b = RealPoint(corners[2]) - corners[0];
    // A shared edge cancels only when its two triangles run along it in opposite directions, so
    // all must turn the same way. (0,0), (0,2), (2,0) gives 0 < 4 and becomes (0,0), (2,0), (0,2);
    // its neighbour (2,0), (2,2), (0,2) stays as it is, and the edge between (2,0) and (0,2) goes.
    if (a.x * b.y < a.y * b.x) std::swap(corners[1], corners[2]);
    for (std::size_t i = 0; i < 3; ++i) addEdge(corners[i], corners[(i + 1) % 3]);
  }

  geometry::Path outline() && {
    geometry::Path rounds;
    while (!leaving_.empty()) {
      const Point start = leaving_.begin()->first;
      rounds.moveTo(start);
      // As many edges arrive as leave, so the walk can run out of them only back at its start.
      for (Point place = takeFrom(start); place != start; place = takeFrom(place))
        rounds.lineTo(place);
      rounds.lineTo(start);
      rounds.close();
    }
    // Front and back of a solid lie over each other and wind the same way; nonZero keeps such
    // double layers filled.
    return cleaned(rounds, geometry::FillRule::nonZero);
  }

 private:
  struct Before {
    bool operator()(Point a, Point b) const { return std::pair(a.x, a.y) < std::pair(b.x, b.y); }
  };

  void addEdge(Point from, Point to) {
    // Rounding can bring two corners together.
    if (from == to) return;
    const auto back = leaving_.find(to);
    if (back != leaving_.end()) {
      const auto same = std::ranges::find(back->second, from);
      if (same != back->second.end()) {
        back->second.erase(same);
        // No empty list may stay: takeFrom() reads the last entry unchecked, and outline() goes on
        // until the map is empty.
        if (back->second.empty()) leaving_.erase(back);
        return;
      }
    }
    leaving_[from].push_back(to);
  }

  /// As many edges arrive at each place as leave it.
  Point takeFrom(Point place) {
    const auto edges = leaving_.find(place);
    const Point next = edges->second.back();
    edges->second.pop_back();
    if (edges->second.empty()) leaving_.erase(edges);
    return next;
  }

  std::map<Point, std::vector<Point>, Before> leaving_;
};

}  // namespace

double mesh(const Model& model) {
  Bnd_Box box;
  for (const Solid& solid : model) BRepBndLib::Add(solid.shape, box);
  // For a model of 400 mm from corner to corner this is 0.1 mm.
  const double tolerance = std::sqrt(box.SquareExtent()) / 4000;
  IMeshTools_Parameters how;
  how.Deflection = tolerance;
  how.Angle = 0.15;
  how.InParallel = true;
  for (const Solid& solid : model) {
    // Where faces have many holes it takes a tenth of the other one's time. That one stands by.
    how.MeshAlgo = IMeshTools_MeshAlgoType_Delabella;
    const BRepMesh_IncrementalMesh quick(solid.shape, how);
    how.MeshAlgo = IMeshTools_MeshAlgoType_Watson;
    if (quick.GetStatusFlags() & IMeshData_Failure) BRepMesh_IncrementalMesh(solid.shape, how);
  }
  return tolerance;
}

void forEachTriangle(const Solid& solid, const std::function<void(const Triangle&)>& visit) {
  for (TopExp_Explorer face(solid.shape, TopAbs_FACE); face.More(); face.Next()) {
    TopLoc_Location place;
    const Handle(Poly_Triangulation) triangles =
        BRep_Tool::Triangulation(TopoDS::Face(face.Current()), place);
    if (triangles.IsNull()) continue;
    // Nodes are stored in the face's own frame, and its location brings them to where the solid
    // stands.
    const auto corner = [&](int number) {
      return triangles->Node(number).Transformed(place.Transformation()).XYZ();
    };
    for (int i = 1; i <= triangles->NbTriangles(); ++i) {
      int a = 0, b = 0, c = 0;
      triangles->Triangle(i).Get(a, b, c);
      visit({corner(a), corner(b), corner(c)});
    }
  }
}

geometry::Path areaOnPage(const Solid& solid, const View& view, double tolerance) {
  Cover cover;
  forEachTriangle(solid, [&](const Triangle& triangle) {
    const auto corner = [&](int i) { return rounded(onPage(triangle[i], view)); };
    cover.add({corner(0), corner(1), corner(2)});
  });
  const geometry::Path outline = std::move(cover).outline();
  geometry::Path area;
  for (const geometry::Subpath& round : subpathsOf(outline)) {
    const auto begin = outline.points.begin();
    area.append(curvesThrough({begin + round.first, begin + round.last + 1}, true,
                              tolerance * unitsPerMillimetre));
  }
  return area;
}

}  // namespace import3d
