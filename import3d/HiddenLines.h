// The lines of a model that are seen. For this folder's own .cpp files.
#pragma once

#include "import3d/LineDrawing.h"
#include "import3d/Model.h"
#include "import3d/View.h"

namespace import3d {

/// True curves. Slow where many rounded faces hide each other.
LineDrawing drawExactly(const Model& model, const View& view);
/// Always quick; curves are found again from many short lines.
LineDrawing drawOnMesh(const Model& model, const View& view);

using DrawLines = LineDrawing (*)(const Model& model, const View& view);
/// Each solid with the lines that others hide, the hindmost first.
LineDrawing drawWholeSolids(const Model& model, const View& view, DrawLines draw);

}  // namespace import3d
