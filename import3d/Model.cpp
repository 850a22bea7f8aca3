/*
 * Reads model files by their ending, takes shapes apart into solids and brings these to the size
 * and place a page can hold. The readers for the single formats can use solidsOf(), sewn() and
 * scale(); readModels() then puts the files together, names what has no name and moves everything
 * to the origin. Sizes are measured on bounding boxes, from corner to corner.
 */
#include "import3d/Model.h"

#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_MakeSolid.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <BRepLib.hxx>
#include <BRep_Tool.hxx>
#include <Bnd_Box.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Solid.hxx>
#include <cmath>

#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "filters/foreign/dxf/Texts.h"

namespace import3d {

namespace {

/// Closed shells become solids, whose faces know which side is out.
TopoDS_Shape solidOf(const TopoDS_Shape& shell) {
  // Open shells, and closed ones that cannot be oriented, stay shells.
  if (shell.ShapeType() != TopAbs_SHELL || !BRep_Tool::IsClosed(shell)) return shell;
  TopoDS_Solid solid = BRepBuilderAPI_MakeSolid(TopoDS::Shell(shell)).Solid();
  return BRepLib::OrientClosedSolid(solid) ? TopoDS_Shape(solid) : shell;
}

/// Plants and ships count from a place far off, where no page has room.
void moveToOrigin(Model& model) {
  Bnd_Box box;
  for (const Solid& solid : model) BRepBndLib::Add(solid.shape, box);
  gp_Trsf shift;
  // A box from 1000 to 1200 moves by -1100 and then reaches from -100 to 100. One shift for all
  // solids keeps them in place among each other.
  shift.SetTranslation((box.CornerMin().XYZ() + box.CornerMax().XYZ()) / -2);
  for (Solid& solid : model) solid.shape.Move(shift);
}

}  // namespace

Outcome<Model> readModel(const std::filesystem::path& path, Unit unit) {
  const auto file = InputFile::open(path);
  if (!file) return file.result();
  const std::string ending = toLower(path.extension().string());
  if (ending == ".step" || ending == ".stp") return readStep(path, unit);
  if (ending == ".iges" || ending == ".igs") return readIges(path, unit);
  if (ending == ".dxf") return readDxf(path, unit);
  return Result::failure(filled(loadString("model.unknown-format"), {path.filename().string()}));
}

Outcome<Model> readModels(const Request& request) {
  Model all;
  for (const std::filesystem::path& file : request.files) {
    auto model = readModel(file, request.unit);
    if (!model) return model;
    const bool isAlone = model->size() == 1;
    for (Solid& solid : *model) {
      // Numbers run on through all files, and named solids count too: after a file with three
      // solids, the first nameless one of a larger file is part 4.
      if (solid.name.empty())
        solid.name = isAlone ? file.filename().string()
                             : filled(loadString("model.part"), {std::to_string(all.size() + 1)});
      all.push_back(std::move(solid));
    }
  }
  // Those of older files need not be UTF-8.
  for (Solid& solid : all) solid.name = foreign::dxf::utf8(solid.name);
  moveToOrigin(all);
  return all;
}

Model solidsOf(const TopoDS_Shape& shape) {
  Model model;
  // The explorer skips what lies inside the second kind. Without that, the shells of a solid and
  // the faces of a shell would come again as pieces of their own.
  const auto add = [&](TopAbs_ShapeEnum wanted, TopAbs_ShapeEnum outside) {
    for (TopExp_Explorer each(shape, wanted, outside); each.More(); each.Next())
      model.push_back({{}, each.Current()});
  };
  add(TopAbs_SOLID, TopAbs_SHAPE);
  add(TopAbs_SHELL, TopAbs_SOLID);
  add(TopAbs_FACE, TopAbs_SHELL);
  for (Solid& solid : model) solid.shape = solidOf(solid.shape);
  return model;
}

Model sewn(const TopoDS_Shape& faces, Seams seams) {
  constexpr double closeness = 0.01, smoothTurn = 0.01;
  BRepBuilderAPI_Sewing sewing(closeness, true, true, seams == Seams::partsOfEdges);
  sewing.Add(faces);
  sewing.Perform();
  const TopoDS_Shape& shape = sewing.SewedShape();
  if (shape.IsNull()) return {};
  // Where they go over into each other there is nothing to see.
  BRepLib::EncodeRegularity(shape, smoothTurn);
  return solidsOf(shape);
}

void scale(Model& model, Unit unit, double stored) {
  if (unit == Unit::asStored || !(stored > 0)) return;
  // If a file says metres, stored is 1000. Where its numbers mean inches, a length of 5 has been
  // read as 5000 mm and becomes 5000 * 25.4 / 1000 = 127 mm.
  const double factor = (unit == Unit::inches ? 25.4 : 1) / stored;
  if (std::abs(factor - 1) < 1e-9) return;
  gp_Trsf growth;
  growth.SetScaleFactor(factor);
  for (Solid& solid : model)
    solid.shape = BRepBuilderAPI_Transform(solid.shape, growth, true).Shape();
}

double sizeOf(const Model& model) {
  Bnd_Box box;
  for (const Solid& solid : model) BRepBndLib::Add(solid.shape, box);
  return box.IsVoid() ? 0 : std::sqrt(box.SquareExtent());
}

double shrinkToPage(Model& model) {
  double times = 1;
  // 3,000,000 mm is too long, 300,000 is not, so times ends at 10. Passing it to scale() as the
  // stored unit divides by it; with 1 nothing changes. An empty model has size 0 and also gives 1.
  for (const double size = sizeOf(model); size / times > longestOnPage;) times *= 10;
  scale(model, Unit::millimetres, times);
  return times;
}

}  // namespace import3d
