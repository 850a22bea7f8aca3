/*
 * Draws the seen edges of a model as true curves. The hidden-line algorithm takes all solids
 * together and finds which stretches of each edge are visible; its tables are then read solid by
 * solid. For each solid the faces along every edge are gathered first, since they decide whether a
 * stretch is a silhouette or an inner edge. The stretches pass through the covers, are sorted into
 * these two kinds and are joined into paths.
 */
#include <BRepLProp_SLProps.hxx>
#include <BRep_Tool.hxx>
#include <Geom2d_Curve.hxx>
#include <HLRAlgo_EdgeIterator.hxx>
#include <HLRBRep_Algo.hxx>
#include <HLRBRep_Data.hxx>
#include <HLRBRep_EdgeData.hxx>
#include <HLRBRep_FaceData.hxx>
#include <HLRBRep_FaceIterator.hxx>
#include <HLRBRep_ShapeBounds.hxx>
#include <TopoDS.hxx>

#include "import3d/Covers.h"
#include "import3d/Curves.h"
#include "import3d/Eye.h"
#include "import3d/HiddenLines.h"
#include "import3d/Strokes.h"

namespace import3d {

namespace {

struct Edge {
  // isBorder compares the first two; their orientation has to be the one that the algorithm knows,
  // as isSeen depends on it.
  std::vector<TopoDS_Face> faces;
  /// A rounded face turns away from the viewer here.
  bool isOutline = false;
  /// Drawn only to help the eye, or twice.
  bool isExtra = false;
};

class Lines {
 public:
  // The view is kept by reference and has to outlive this object. The data must come from an
  // algorithm that has already run Update and Hide.
  Lines(const Handle(HLRBRep_Data) & data, const Model& model, const View& view)
      : data_(data), view_(view), eye_(eyeOf(view)), covers_(model, view) {}

  LineDrawing::Solid of(std::size_t solid, const HLRBRep_ShapeBounds& bounds) {
    int v1 = 0, v2 = 0, firstEdge = 0, lastEdge = 0, firstFace = 0, lastFace = 0;
    bounds.Bounds(v1, v2, firstEdge, lastEdge, firstFace, lastFace);
    // The tables hold the edges of all solids, and this one owns a range with both ends in it:
    // edges 5 to 9 make 5 entries, and edge 5 is entry 0. A range without edges gives an empty
    // list.
    std::vector<Edge> edges(static_cast<std::size_t>(std::max(lastEdge - firstEdge + 1, 0)));
    for (int i = firstFace; i <= lastFace; ++i) {
      HLRBRep_FaceData& known = data_->FDataArray().ChangeValue(i);
      const TopoDS_Face face = TopoDS::Face(data_->FaceMap()(i).Oriented(known.Orientation()));
      HLRBRep_FaceIterator each;
      for (each.InitEdge(known); each.MoreEdge(); each.NextEdge()) {
        Edge& edge = edges[each.Edge() - firstEdge];
        edge.faces.push_back(face);
        // One face is enough to mark the edge, whatever its other faces say.
        edge.isOutline = edge.isOutline || each.OutLine() || each.Internal();
        edge.isExtra = edge.isExtra || each.IsoLine();
      }
    }
    Parts silhouettes, inner;
    for (std::size_t i = 0; i < edges.size(); ++i)
      find(solid, firstEdge + static_cast<int>(i), edges[i], silhouettes, inner);
    return {{}, joined(silhouettes), joined(inner)};
  }

 private:
  void find(std::size_t solid, int number, const Edge& edge, Parts& silhouettes, Parts& inner) {
    HLRBRep_EdgeData& seen = data_->EDataArray().ChangeValue(number);
    // An edge that runs along the line of sight is a mere point on the page.
    if (seen.Vertical() || edge.isExtra) return;
    const TopoDS_Edge& shape = TopoDS::Edge(data_->EdgeMap()(number));
    HLRAlgo_EdgeIterator part;
    for (part.InitVisible(seen.Status()); part.MoreVisible(); part.NextVisible()) {
      double from = 0, to = 0;
      float fromTolerance = 0, toTolerance = 0;
      part.Visible(from, fromTolerance, to, toTolerance);
      // The covers can leave less of a stretch, and each piece is judged by itself, at its middle:
      // a piece from 2 to 4 is tested at 3. An edge can thus be silhouette in one piece and inner
      // in another.
      for (const Part& each : covers_.seen(solid, {shape, from, to}, edge.isOutline)) {
        const bool isSilhouette =
            edge.isOutline || isBorder(shape, edge, (each.from + each.to) / 2);
        // Where faces go over into each other there is nothing to see.
        if (seen.Rg1Line() && !isSilhouette) continue;
        (isSilhouette ? silhouettes : inner).push_back(each);
      }
    }
  }

  geometry::Path joined(const Parts& parts) const {
    Strokes strokes;
    for (std::vector<geometry::Segment>& line : linesOnPage(parts, view_))
      strokes.add(std::move(line));
    return strokes.joined();
  }

  /// Only one of its faces is seen there, or there is only one.
  bool isBorder(const TopoDS_Edge& edge, const Edge& known, double parameter) const {
    if (known.faces.empty()) return false;
    if (known.faces.size() == 1) return true;
    return isSeen(edge, known.faces[0], parameter) != isSeen(edge, known.faces[1], parameter);
  }

  bool isSeen(const TopoDS_Edge& edge, const TopoDS_Face& face, double parameter) const {
    double first = 0, last = 0;
    const Handle(Geom2d_Curve) onFace = BRep_Tool::CurveOnSurface(edge, face, first, last);
    // Where the face has no curve for the edge, or below no normal, it counts as seen.
    if (onFace.IsNull()) return true;
    const gp_Pnt2d place = onFace->Value(parameter);
    BRepLProp_SLProps surface(BRepAdaptor_Surface(face, false), place.X(), place.Y(), 1, 1e-9);
    if (!surface.IsNormalDefined()) return true;
    // The normal belongs to the surface and knows nothing of the face's orientation, so the sign
    // is turned for a reversed face. With 0.3 a forward face is seen and a reversed one is not. A
    // face seen edge-on, within 1e-6, counts as unseen both ways, which makes its edge with a seen
    // face a silhouette.
    const double towardsEye = surface.Normal().Dot(eye_);
    constexpr double sideways = 1e-6;
    return face.Orientation() == TopAbs_REVERSED ? towardsEye < -sideways : towardsEye > sideways;
  }

  Handle(HLRBRep_Data) data_;
  const View& view_;
  gp_Dir eye_;
  Covers covers_;
};

}  // namespace

LineDrawing drawExactly(const Model& model, const View& view) {
  const Handle(HLRBRep_Algo) hiding = new HLRBRep_Algo;
  // All go into one algorithm, since solids also hide each other.
  for (const Solid& solid : model) hiding->Add(solid.shape);
  hiding->Projector(projectorOf(view));
  hiding->Update();
  hiding->Hide();

  LineDrawing drawing;
  Lines lines(hiding->DataStructure(), model, view);
  for (int i = 1; i <= hiding->NbShapes(); ++i) {
    // Shapes count from 1 and solids from 0, in the order in which they were added: shape 1 is
    // model[0].
    drawing.solids.push_back(lines.of(std::size_t(i - 1), hiding->ShapeBounds(i)));
    drawing.solids.back().name = model[i - 1].name;
  }
  return drawing;
}

}  // namespace import3d
