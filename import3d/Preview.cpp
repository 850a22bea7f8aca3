/*
 * Reads a model once and then draws it from any side, either with hidden lines removed or as plain
 * polylines of all its edges. open() does the work that no view changes: it shrinks the model,
 * measures it and samples its edges. The drawing methods only project what is kept there.
 */
#include "import3d/Preview.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepBndLib.hxx>
#include <Bnd_Box.hxx>
#include <GCPnts_QuasiUniformDeflection.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>

#include "import3d/Curves.h"
#include "import3d/HiddenLines.h"

namespace import3d {

// In millimetres of the shrunk model. Copies of a Preview share one of these.
struct Preview::Content {
  Model model;
  std::vector<std::vector<gp_XYZ>> edges;
  double size = 0;
  gp_XYZ middle;
};

Outcome<Preview> Preview::open(const Request& request) {
  auto model = readModels(request);
  if (!model) return model.result();
  shrinkToPage(*model);
  auto content = std::make_shared<Content>();
  content->model = std::move(*model);
  Bnd_Box box;
  // An edge between two faces is met twice but kept once in this map, so it is drawn only once.
  TopTools_IndexedMapOfShape edges;
  for (const Solid& solid : content->model) {
    BRepBndLib::Add(solid.shape, box);
    TopExp::MapShapes(solid.shape, TopAbs_EDGE, edges);
  }
  content->size = std::sqrt(box.SquareExtent());
  content->middle = (box.CornerMin().XYZ() + box.CornerMax().XYZ()) / 2;
  for (int i = 1; i <= edges.Extent(); ++i) {
    const BRepAdaptor_Curve curve(TopoDS::Edge(edges(i)));
    // The points stray by a 500th of the model's size, 1 mm for 500 mm.
    const GCPnts_QuasiUniformDeflection places(curve, content->size / 500);
    if (!places.IsDone()) continue;
    std::vector<gp_XYZ>& edge = content->edges.emplace_back();
    for (int k = 1; k <= places.NbPoints(); ++k) edge.push_back(places.Value(k).XYZ());
  }
  return Preview(std::move(content));
}

LineDrawing Preview::seen(const View& view, bool keepsSolidsWhole) const {
  return keepsSolidsWhole ? drawWholeSolids(content_->model, view, &drawOnMesh)
                          : drawOnMesh(content_->model, view);
}

geometry::Path Preview::edges(const View& view) const {
  geometry::Path path;
  for (const std::vector<gp_XYZ>& edge : content_->edges) {
    // The address tells the first point, not its value: a closed edge comes back to the same place
    // and still needs a line to it.
    for (const gp_XYZ& place : edge) {
      const Point point = rounded(onPage(place, view));
      &place == &edge.front() ? path.moveTo(point) : path.lineTo(point);
    }
  }
  return path;
}

double Preview::size() const {
  return content_->size * unitsPerMillimetre;
}

RealPoint Preview::middle(const View& view) const {
  return onPage(content_->middle, view);
}

}  // namespace import3d
