#include <BRepBndLib.hxx>
#include <Bnd_Box.hxx>
#include <algorithm>

#include "import3d/Eye.h"
#include "import3d/HiddenLines.h"
#include "import3d/Mesh.h"

namespace import3d {

namespace {

/// Parts are pulled apart along the axis on which they sit, where the middles are in order.
double nearness(const Solid& solid, const gp_XYZ& eye) {
  Bnd_Box box;
  BRepBndLib::Add(solid.shape, box);
  return (box.CornerMin().XYZ() + box.CornerMax().XYZ()).Dot(eye) / 2;
}

}  // namespace

LineDrawing drawWholeSolids(const Model& model, const View& view, DrawLines draw) {
  std::vector<std::pair<double, const Solid*>> solids;
  for (const Solid& solid : model) solids.emplace_back(nearness(solid, eyeOf(view).XYZ()), &solid);
  std::ranges::stable_sort(solids, {}, &std::pair<double, const Solid*>::first);

  LineDrawing drawing;
  for (const auto& [near, solid] : solids) {
    const Model alone{*solid};
    LineDrawing::Solid drawn = draw(alone, view).solids.front();
    drawn.area = areaOnPage(*solid, view, mesh(alone));
    drawing.solids.push_back(std::move(drawn));
  }
  return drawing;
}

}  // namespace import3d
