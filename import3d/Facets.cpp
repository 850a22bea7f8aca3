/*
 * Builds shapes from loose polygons. Facets first gives corners at one place a common number and
 * keeps count of the edges that still lack a neighbour. When the shape is asked for, Shell makes
 * one vertex for each number and one edge for each pair, so that neighbouring faces truly share
 * them. The faces are then turned to agree, those in one plane are merged, and last the edges with
 * a slight turn are marked as smooth.
 */
#include "import3d/Facets.h"

#include <BRepAdaptor_Surface.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRep_Builder.hxx>
#include <ShapeFix_Shell.hxx>
#include <ShapeUpgrade_UnifySameDomain.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Shell.hxx>
#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

namespace import3d {

namespace {

/// Places closer together than this are one, in millimetres.
constexpr double closeness = 1e-3;
/// Rounded surfaces come as facets that turn by less.
constexpr double smoothTurn = 25 * std::numbers::pi / 180;

/// Around a polygon, also a slightly bent one.
gp_XYZ normalOf(const std::vector<gp_Pnt>& corners) {
  // The sum of cross products is as long as twice the area: a square with sides of 1 gives 2.
  // Measuring from the first corner keeps the numbers small for polygons far from the origin.
  gp_XYZ normal;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const gp_XYZ a = corners[i].XYZ() - corners[0].XYZ();
    normal += a.Crossed(corners[(i + 1) % corners.size()].XYZ() - corners[0].XYZ());
  }
  return normal;
}

/// None where they lie on one line.
std::optional<gp_Pln> planeOf(const std::vector<gp_Pnt>& corners) {
  const gp_XYZ normal = normalOf(corners);
  // Compares twice the area with 1e-6 square millimetres. Without this test gp_Dir would be given
  // a vector without length.
  if (normal.Modulus() < closeness * closeness) return std::nullopt;
  return gp_Pln(corners[0], gp_Dir(normal));
}

// Keeps the corners by reference, so they have to outlive it. Polygons are added first, and
// finished() comes last.
class Shell {
 public:
  explicit Shell(const std::vector<gp_Pnt>& corners) : corners_(corners) {
    builder_.MakeShell(shell_);
    for (const gp_Pnt& corner : corners) vertices_.push_back(BRepBuilderAPI_MakeVertex(corner));
  }

  void add(const std::vector<int>& polygon) {
    std::vector<gp_Pnt> places;
    for (const int corner : polygon) places.push_back(corners_[corner]);
    const auto plane = planeOf(places);
    if (!plane) return;
    const bool isFlat = std::ranges::all_of(
        places, [&](const gp_Pnt& place) { return plane->Distance(place) < closeness; });
    if (!isFlat) {
      // A bent polygon becomes a fan around its first corner: a, b, c, d gives a, b, c and a, c,
      // d. Three corners lie in their own plane, so the triangles are not split again.
      for (std::size_t i = 2; i < polygon.size(); ++i)
        add({polygon[0], polygon[i - 1], polygon[i]});
      return;
    }
    BRepBuilderAPI_MakeWire wire;
    for (std::size_t i = 0; i < polygon.size(); ++i)
      wire.Add(edge(polygon[i], polygon[(i + 1) % polygon.size()]));
    // A polygon whose edges make no wire is left out, and the others still go in.
    if (!wire.IsDone()) return;
    BRepBuilderAPI_MakeFace face(*plane, wire.Wire());
    if (face.IsDone()) builder_.Add(shell_, face.Face());
  }

  /// Pieces that don't touch each other are shells of their own.
  TopoDS_Shape finished() {
    shell_.Closed(BRep_Tool::IsClosed(shell_));
    ShapeFix_Shell fix;
    // Polygons may run round either way; markSmoothEdges needs neighbours that agree, or a flat
    // joint would seem to turn by 180 degrees.
    fix.FixFaceOrientation(shell_);
    return fix.Shape();
  }

 private:
  TopoDS_Edge edge(int from, int to) {
    // The smaller number comes first in the key, so both neighbours find the same edge. It is made
    // from 3 to 7, and whoever asks for 7 to 3 gets it reversed.
    const auto [place, isNew] = edges_.try_emplace(std::minmax(from, to));
    if (isNew) {
      place->second =
          BRepBuilderAPI_MakeEdge(vertices_[place->first.first], vertices_[place->first.second]);
    }
    return from < to ? place->second : TopoDS::Edge(place->second.Reversed());
  }

  const std::vector<gp_Pnt>& corners_;
  std::vector<TopoDS_Vertex> vertices_;
  std::map<std::pair<int, int>, TopoDS_Edge> edges_;
  TopoDS_Shell shell_;
  BRep_Builder builder_;
};

gp_Dir outwards(const TopoDS_Shape& face) {
  // Works for plane faces, which are the kind that Shell makes.
  const gp_Dir normal = BRepAdaptor_Surface(TopoDS::Face(face)).Plane().Axis().Direction();
  return face.Orientation() == TopAbs_REVERSED ? normal.Reversed() : normal;
}

void markSmoothEdges(const TopoDS_Shape& shape) {
  TopTools_IndexedDataMapOfShapeListOfShape faces;
  TopExp::MapShapesAndAncestors(shape, TopAbs_EDGE, TopAbs_FACE, faces);
  for (int i = 1; i <= faces.Extent(); ++i) {
    // An edge at an open border, or where three faces meet, has no single turn to measure and
    // stays sharp.
    if (faces(i).Extent() != 2) continue;
    const TopoDS_Shape &a = faces(i).First(), &b = faces(i).Last();
    // A cylinder of 24 facets turns by 15 degrees at each edge and is marked; one of 12 turns by
    // 30 and keeps its lines.
    if (outwards(a).Angle(outwards(b)) > smoothTurn) continue;
    BRep_Builder().Continuity(TopoDS::Edge(faces.FindKey(i)), TopoDS::Face(a), TopoDS::Face(b),
                              GeomAbs_G1);
  }
}

}  // namespace

void Facets::add(const std::vector<gp_Pnt>& corners) {
  std::vector<int> polygon;
  for (const gp_Pnt& corner : corners) {
    const int number = cornerAt(corner);
    if (std::ranges::find(polygon, number) == polygon.end()) polygon.push_back(number);
  }
  // Some programs write each face once for each of its sides.
  const bool isKnown = !polygons_.empty() && std::ranges::is_permutation(polygons_.back(), polygon);
  // Only the polygon just before is compared, with its corners in any order. A repeated triangle
  // would otherwise close its own three edges and pass for a finished body.
  if (polygon.size() < 3 || isKnown) return;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const std::pair<int, int> edge = std::minmax(polygon[i], polygon[(i + 1) % polygon.size()]);
    // An edge met once is open, and met again it is closed. For a cube all 12 edges are gone after
    // the sixth face.
    if (openEdges_.erase(edge) == 0) openEdges_.insert(edge);
  }
  polygons_.push_back(std::move(polygon));
}

int Facets::cornerAt(const gp_Pnt& place) {
  // Rounding gives nearby places the same key: 0.9996 and 1.0004 both fall into cell 1000. The
  // first of them lends its exact coordinates to all that follow.
  const auto cell = [](double x) { return std::round(x / closeness); };
  const auto [known, isNew] = numbers_.try_emplace(
      {cell(place.X()), cell(place.Y()), cell(place.Z())}, static_cast<int>(corners_.size()));
  if (isNew) corners_.push_back(place);
  return known->second;
}

TopoDS_Shape Facets::shape() const {
  Shell shell(corners_);
  for (const std::vector<int>& polygon : polygons_) shell.add(polygon);
  ShapeUpgrade_UnifySameDomain flat(shell.finished(), true, true, false);
  flat.Build();
  // Marked after the merging, so that the marks are on the edges of the final faces.
  markSmoothEdges(flat.Shape());
  return flat.Shape();
}

}  // namespace import3d
