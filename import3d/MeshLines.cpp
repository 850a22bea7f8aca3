#include <HLRAlgo_EdgeIterator.hxx>
#include <HLRBRep_PolyAlgo.hxx>
#include <TopExp.hxx>
#include <TopTools_DataMapOfShapeInteger.hxx>
#include <TopTools_IndexedMapOfShape.hxx>

#include "import3d/Curves.h"
#include "import3d/Eye.h"
#include "import3d/HiddenLines.h"
#include "import3d/Mesh.h"
#include "import3d/Strokes.h"

namespace import3d {

using geometry::Segment;

LineDrawing drawOnMesh(const Model& model, const View& view) {
  const double tolerance = mesh(model) * unitsPerMillimetre;
  const Handle(HLRBRep_PolyAlgo) hiding = new HLRBRep_PolyAlgo;
  TopTools_DataMapOfShapeInteger owners;
  for (std::size_t i = 0; i < model.size(); ++i) {
    hiding->Load(model[i].shape);
    TopTools_IndexedMapOfShape parts;
    TopExp::MapShapes(model[i].shape, parts);
    for (int k = 1; k <= parts.Extent(); ++k) owners.Bind(parts(k), static_cast<int>(i));
  }
  hiding->Projector(projectorOf(view));
  hiding->Update();

  std::vector<Strokes> silhouettes(model.size()), inner(model.size());
  HLRAlgo_EdgeStatus status;
  for (hiding->InitHide(); hiding->MoreHide(); hiding->NextHide()) {
    TopoDS_Shape part;
    bool isSmooth = false, isSewn = false, isOutline = false, isInside = false;
    const HLRAlgo_BiPoint::PointsT& line =
        hiding->Hide(status, part, isSmooth, isSewn, isOutline, isInside);
    const int owner = owners.IsBound(part) ? owners(part) : 0;
    if (isSmooth && !isOutline) continue;
    const RealPoint a = onPage(line.Pnt1, view), b = onPage(line.Pnt2, view);
    HLRAlgo_EdgeIterator seen;
    for (seen.InitVisible(status); seen.MoreVisible(); seen.NextVisible()) {
      double from = 0, to = 0;
      float fromTolerance = 0, toTolerance = 0;
      seen.Visible(from, fromTolerance, to, toTolerance);
      (isOutline ? silhouettes : inner)[owner].add(
          {Segment::line(a + (b - a) * from, a + (b - a) * to)});
    }
  }
  LineDrawing drawing;
  for (std::size_t i = 0; i < model.size(); ++i)
    drawing.solids.push_back({model[i].name, silhouettes[i].joinedToCurves(tolerance),
                              inner[i].joinedToCurves(tolerance)});
  return drawing;
}

}  // namespace import3d
