#include "display/Scene.h"

#include "display/Canvas.h"

namespace display {

void Scene::decorate(Canvas& canvas, const Matrix& toPixels, bool isInFront) const {
  for (const Decoration& decoration : decorations) {
    if (decoration.layer == document::noNode && decoration.isInFront == isInFront) {
      decoration.draw(canvas, toPixels);
    }
  }
}

void Scene::drawPaper(Canvas& canvas, const Matrix& toPixels) const {
  canvas.fill(canvas.area(), background);
  decorate(canvas, toPixels, false);
}

}  // namespace display
