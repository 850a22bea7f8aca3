/*
 * Finds the visible lines of a model on its triangles and sorts them by solid, into silhouettes
 * and inner edges. The hiding algorithm gives back short pieces together with the edge or face
 * they come from; that source decides both the owner and how a piece is joined again. Pieces of
 * circles and ellipses go back to their exact curve, straight ones stay exact, and the rest is
 * smoothed within the tolerance of the mesh. Visible pieces of straight edges are checked a second
 * time against the solids that cover them.
 */
#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <ElCLib.hxx>
#include <HLRAlgo_EdgeIterator.hxx>
#include <HLRBRep_PolyAlgo.hxx>
#include <TopExp.hxx>
#include <TopTools_DataMapOfShapeInteger.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <gp_Circ.hxx>
#include <gp_Elips.hxx>
#include <numbers>
#include <optional>

#include "import3d/Covers.h"
#include "import3d/Curves.h"
#include "import3d/Eye.h"
#include "import3d/HiddenLines.h"
#include "import3d/Mesh.h"
#include "import3d/Strokes.h"

namespace import3d {

using geometry::Segment;

namespace {

bool isStraightEdge(const TopoDS_Shape& source) {
  return source.ShapeType() == TopAbs_EDGE &&
         BRepAdaptor_Curve(TopoDS::Edge(source)).GetType() == GeomAbs_Line;
}

/// Also where a cylinder turns away from the viewer.
bool isStraight(const TopoDS_Shape& source) {
  // The face is asked without its bounds, as only the kind of surface matters here.
  return isStraightEdge(source) ||
         (source.ShapeType() == TopAbs_FACE &&
          BRepAdaptor_Surface(TopoDS::Face(source), false).GetType() == GeomAbs_Cylinder);
}

/// What is seen of a solid. Corners, holes and the sides of shafts lie where the model has them,
/// and not only near that: people measure them.
class Pieces {
 public:
  /// A piece of the mesh, and the edge or the face that it belongs to.
  void add(const TopoDS_Shape& source, const gp_XYZ& from, const gp_XYZ& to, const View& view) {
    if (const auto arc = arcBetween(source, from, to)) return arcs_.push_back(*arc);
    (isStraight(source) ? straight_ : curved_)
        .add({Segment::line(onPage(from, view), onPage(to, view))});
  }

  geometry::Path joined(const View& view, double tolerance) const {
    // Arcs join the straight lines before anything is connected, so that a line and the arc it
    // runs into can become one stroke. Only the curved rest gets a tolerance.
    Strokes exact = straight_;
    for (std::vector<Segment>& line : linesOnPage(arcs_, view)) exact.add(std::move(line));
    geometry::Path path = exact.joined();
    path.append(curved_.joinedToCurves(tolerance));
    return path;
  }

 private:
  /// None but for circles and ellipses.
  static std::optional<Part> arcBetween(const TopoDS_Shape& source, const gp_XYZ& from,
                                        const gp_XYZ& to) {
    if (source.ShapeType() != TopAbs_EDGE) return std::nullopt;
    const TopoDS_Edge& edge = TopoDS::Edge(source);
    const BRepAdaptor_Curve curve(edge);
    const bool isCircle = curve.GetType() == GeomAbs_Circle;
    if (!isCircle && curve.GetType() != GeomAbs_Ellipse) return std::nullopt;
    const auto placeOf = [&](const gp_XYZ& end) {
      return isCircle ? ElCLib::Parameter(curve.Circle(), end)
                      : ElCLib::Parameter(curve.Ellipse(), end);
    };
    const double start = placeOf(from);
    // Takes the short way round, also across the place where the parameter starts again: from 6.2
    // to 0.1 the difference of -6.1 becomes about 0.18, and the part ends near 6.38 instead of
    // running back round the whole circle. This holds while a piece is shorter than half a turn.
    const double end = start + std::remainder(placeOf(to) - start, 2 * std::numbers::pi);
    return Part{edge, std::min(start, end), std::max(start, end)};
  }

  Parts arcs_;
  Strokes straight_, curved_;
};

}  // namespace

LineDrawing drawOnMesh(const Model& model, const View& view) {
  // The hiding below works on the triangles that this leaves in the shapes, so it must come before
  // them being loaded.
  const double tolerance = mesh(model) * unitsPerMillimetre;
  const Handle(HLRBRep_PolyAlgo) hiding = new HLRBRep_PolyAlgo;
  TopTools_DataMapOfShapeInteger owners;
  for (std::size_t i = 0; i < model.size(); ++i) {
    hiding->Load(model[i].shape);
    TopTools_IndexedMapOfShape parts;
    TopExp::MapShapes(model[i].shape, parts);
    // Edges and faces are bound alike, since a piece can come from either. A part that several
    // solids share goes to the last of them.
    for (int k = 1; k <= parts.Extent(); ++k) owners.Bind(parts(k), static_cast<int>(i));
  }
  hiding->Projector(projectorOf(view));
  hiding->Update();

  const Covers covering(model, view);
  std::vector<Pieces> silhouettes(model.size()), inner(model.size());
  HLRAlgo_EdgeStatus status;
  for (hiding->InitHide(); hiding->MoreHide(); hiding->NextHide()) {
    TopoDS_Shape part;
    bool isSmooth = false, isSewn = false, isOutline = false, isInside = false;
    const HLRAlgo_BiPoint::PointsT& line =
        hiding->Hide(status, part, isSmooth, isSewn, isOutline, isInside);
    const int owner = owners.IsBound(part) ? owners(part) : 0;
    // Faces that go over smoothly into each other show no line there, unless the solid turns away
    // at that place.
    if (isSmooth && !isOutline) continue;
    // Visible stretches are shares of the piece: from 0.25 to 0.5 on one of 8 mm means from 2 to 4
    // mm after Pnt1.
    const gp_XYZ way = line.Pnt2 - line.Pnt1;
    HLRAlgo_EdgeIterator seen;
    for (seen.InitVisible(status); seen.MoreVisible(); seen.NextVisible()) {
      double from = 0, to = 0;
      float fromTolerance = 0, toTolerance = 0;
      seen.Visible(from, fromTolerance, to, toTolerance);
      const auto add = [&](double start, double end) {
        (isOutline ? silhouettes : inner)[owner].add(part, line.Pnt1 + way * start,
                                                     line.Pnt1 + way * end, view);
      };
      if (!isStraightEdge(part)) {
        add(from, to);
        continue;
      }
      // Where hidden edges run exactly behind others, as in isometry, some count as seen.
      const auto isSeen = [&](double where) {
        std::set<std::size_t> covers = covering.coversOf(line.Pnt1 + way * where);
        // A silhouette borders on its own solid, which therefore must not count as hiding it. For
        // an inner edge the own solid does count.
        if (isOutline) covers.erase(std::size_t(owner));
        return covers.empty();
      };
      for (const auto& [start, end] : stretches(from, to, isSeen)) add(start, end);
    }
  }
  LineDrawing drawing;
  // The solids keep the order of the model, and their areas stay empty: hidden lines are gone
  // already.
  for (std::size_t i = 0; i < model.size(); ++i)
    drawing.solids.push_back(
        {model[i].name, silhouettes[i].joined(view, tolerance), inner[i].joined(view, tolerance)});
  return drawing;
}

}  // namespace import3d
