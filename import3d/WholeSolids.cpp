#include "import3d/Eye.h"
#include "import3d/HiddenLines.h"
#include "import3d/Mesh.h"
#include "import3d/Stacking.h"

namespace import3d {

LineDrawing drawWholeSolids(const Model& model, const View& view, DrawLines draw) {
  LineDrawing drawing;
  mesh(model);
  for (const Solid* const solid : stacked(model, eyeOf(view))) {
    const Model alone{*solid};
    LineDrawing::Solid drawn = draw(alone, view).solids.front();
    drawn.area = areaOnPage(*solid, view, mesh(alone));
    // Of the lines none takes a colour: an outline would cover what is seen through holes.
    for (geometry::Path* const lines : {&drawn.silhouettes, &drawn.edges})
      for (geometry::NodeType& type : lines->types) type.setClosed(false);
    drawing.solids.push_back(std::move(drawn));
  }
  return drawing;
}

}  // namespace import3d
