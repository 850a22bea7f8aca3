// Solids read from files of CAD programs. For this folder's own .cpp files.
#pragma once

#include <TopoDS_Shape.hxx>
#include <filesystem>
#include <string>
#include <vector>

#include "base/Result.h"
#include "import3d/Request.h"

namespace import3d {

struct Solid {
  std::string name;
  TopoDS_Shape shape;
};

/// In millimetres.
using Model = std::vector<Solid>;

Outcome<Model> readModel(const std::filesystem::path& path, Unit unit);
/// Pages count their places from the middle.
constexpr double longestOnPage = 400'000;

/// All files of a request as one model.
Outcome<Model> readModels(const Request& request);

Outcome<Model> readStep(const std::filesystem::path& path, Unit unit);
Outcome<Model> readIges(const std::filesystem::path& path, Unit unit);
Outcome<Model> readDxf(const std::filesystem::path& path, Unit unit);

/// Takes a shape apart. What belongs to no solid comes last, each connected piece by itself.
Model solidsOf(const TopoDS_Shape& shape);
/// What loose faces must have in common to belong together.
enum class Seams { wholeEdges, partsOfEdges };
/// Solids made of such faces.
Model sewn(const TopoDS_Shape& faces, Seams seams);
/// For numbers that count something else than the file says. `stored` is the length of the file's
/// own unit, in millimetres.
void scale(Model& model, Unit unit, double stored);
/// From corner to corner, in millimetres.
double sizeOf(const Model& model);
/// Lines are found in the units of a page, which has no room for plants and landscapes: these get
/// smaller by the number that comes back.
double shrinkToPage(Model& model);

}  // namespace import3d
