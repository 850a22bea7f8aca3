/*
 * Builds small solids with Open CASCADE and writes them to STEP or IGES files. Simple plates go
 * straight to a writer, while models of several parts are mostly gathered in a list that
 * writeParts() puts into one compound. Where parts meet, their measures are chosen to touch
 * exactly or to leave a known gap, so a change to one number usually needs another in its
 * neighbour.
 */
#include "import3d/Models.h"

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepAlgoAPI_Fuse.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <BRep_Builder.hxx>
#include <IGESControl_Writer.hxx>
#include <IGESData_IGESEntity.hxx>
#include <IGESData_IGESModel.hxx>
#include <Interface_Static.hxx>
#include <Message.hxx>
#include <Message_Messenger.hxx>
#include <STEPControl_Writer.hxx>
#include <TCollection_HAsciiString.hxx>
#include <TopTools_ListOfShape.hxx>
#include <TopoDS_Compound.hxx>
#include <functional>
#include <numbers>
#include <vector>

namespace models {

namespace {

/// An upright one.
TopoDS_Shape cylinder(const gp_Pnt& foot, double radius, double height) {
  return BRepPrimAPI_MakeCylinder(gp_Ax2(foot, gp::DZ()), radius, height).Shape();
}

TopoDS_Shape plate(int holes, int rows) {
  // The default messenger belongs to the whole process: without printers it stays silent from here
  // on, for later calls too.
  Message::DefaultMessenger()->ChangePrinters().Clear();
  TopTools_ListOfShape whole, drills;
  // Three holes in two rows give a plate of 36 x 52 x 10, with centres at x 6, 18, 30 and y 20,
  // 32.
  whole.Append(BRepPrimAPI_MakeBox(12. * holes, 28 + 12. * rows, 10).Shape());
  for (int i = 0; i < holes; ++i) {
    for (int k = 0; k < rows; ++k) {
      // Drills reach from -1 to 19 and so stick out of both faces; ending level with a face would
      // give the cut coinciding surfaces.
      drills.Append(cylinder({6. + 12 * i, 20. + 12 * k, -1}, 3, 20));
    }
  }
  BRepAlgoAPI_Cut cut;
  cut.SetArguments(whole);
  cut.SetTools(drills);
  cut.Build();
  return cut.Shape();
}

void writeIges(const std::filesystem::path& path, const TopoDS_Shape& shape) {
  IGESControl_Writer writer("MM", 0);
  writer.AddShape(shape);
  writer.ComputeModel();
  constexpr int group = 402;
  // Entities are counted from 1. They exist only after ComputeModel(), and the labels must be set
  // before writing. All groups get the same one.
  for (int i = 1; i <= writer.Model()->NbEntities(); ++i) {
    const auto entity = writer.Model()->Entity(i);
    if (entity->TypeNumber() == group) entity->SetLabel(new TCollection_HAsciiString("PART"));
  }
  writer.Write(path.c_str());
}

/// The ending tells the format.
void writeParts(const std::filesystem::path& path, const std::vector<TopoDS_Shape>& parts) {
  TopoDS_Compound all;
  const BRep_Builder builder;
  builder.MakeCompound(all);
  for (const TopoDS_Shape& part : parts) builder.Add(all, part);
  // Only ".igs" gives IGES; all other endings, even ".iges", give STEP.
  if (path.extension() == ".igs") return writeIges(path, all);
  STEPControl_Writer writer;
  writer.Transfer(all, STEPControl_AsIs);
  writer.Write(path.c_str());
}

}  // namespace

void writeStep(const std::filesystem::path& path, int holes, int rows) {
  STEPControl_Writer writer;
  writer.Transfer(plate(holes, rows), STEPControl_AsIs);
  writer.Write(path.c_str());
}

void writeScrewedPlate(const std::filesystem::path& path) {
  // The shank of 2.9 leaves a gap of 0.1 in the hole of 3, and the head rests on the plate's top
  // at 10.
  writeParts(
      path,
      {plate(1, 1),
       BRepAlgoAPI_Fuse(cylinder({6, 20, -40}, 2.9, 50), cylinder({6, 20, 10}, 5, 4)).Shape()});
}

void writeBlocks(const std::filesystem::path& path) {
  // The blocks touch at height 20, on a square of 20 x 20.
  writeParts(path, {BRepPrimAPI_MakeBox(20, 60, 20).Shape(),
                    BRepPrimAPI_MakeBox(gp_Pnt(0, 0, 20), 40, 20, 20).Shape()});
}

void writeRingOnShaft(const std::filesystem::path& path) {
  const TopoDS_Shape shaft = cylinder({0, 0, 0}, 10, 60);
  // Cut with the shaft itself, so the bore fits it without a gap.
  writeParts(path, {shaft, BRepAlgoAPI_Cut(cylinder({0, 0, 25}, 20, 6), shaft).Shape()});
}

void writeFlanges(const std::filesystem::path& path) {
  std::vector<TopoDS_Shape> parts;
  // The discs fill 0 to 10 and -10 to 0, and so meet at height 0; the hubs point away from each
  // other.
  for (const int hub : {0, -40})
    parts.push_back(
        BRepAlgoAPI_Fuse(cylinder({0, 0, hub / 4.0}, 40, 10), cylinder({0, 0, double(hub)}, 20, 40))
            .Shape());
  for (int i = 0; i < 6; ++i) {
    // Half a step of turn puts the bolts at 30, 90, 150 degrees and so on.
    const double angle = (i + 0.5) * std::numbers::pi / 3;
    const double x = 30 * std::cos(angle), y = 30 * std::sin(angle);
    // References, so that the flanges in the list are changed and not copies. They are taken anew
    // in each round, because the push_back calls below may move the list's elements.
    for (TopoDS_Shape& flange : {std::ref(parts[0]), std::ref(parts[1])})
      flange = BRepAlgoAPI_Cut(flange, cylinder({x, y, -11}, 3.5, 22)).Shape();
    parts.push_back(
        BRepAlgoAPI_Fuse(cylinder({x, y, -16}, 3, 26), cylinder({x, y, 10}, 5, 4)).Shape());
    // A nut from -15 to -10, right under the lower disc, with the bore as wide as the bolt.
    parts.push_back(
        BRepAlgoAPI_Cut(cylinder({x, y, -15}, 5, 5), cylinder({x, y, -16}, 3, 10)).Shape());
  }
  writeParts(path, parts);
}

void writeGearbox(const std::filesystem::path& path) {
  const TopoDS_Shape shaft =
      BRepPrimAPI_MakeCylinder(gp_Ax2({-40, 30, 25}, gp::DX()), 10, 180).Shape();
  // Reaches up to 50 while the box ends at 40: the box is open at the top, with walls and floor 10
  // thick.
  const TopoDS_Shape inside = BRepPrimAPI_MakeBox(gp_Pnt(10, 10, 10), 80, 40, 40);
  TopoDS_Shape box =
      BRepAlgoAPI_Cut(BRepAlgoAPI_Cut(BRepPrimAPI_MakeBox(100, 60, 40).Shape(), inside), shaft);
  TopoDS_Shape cover = BRepPrimAPI_MakeBox(gp_Pnt(0, 0, 40), 100, 60, 5);
  std::vector<TopoDS_Shape> screws;
  for (const double x : {5, 95}) {
    for (const double y : {5, 55}) {
      // From 29 to 45: through the cover of 5 and 11 deep into the wall, in whose middle it
      // stands.
      const TopoDS_Shape shank = cylinder({x, y, 29}, 2, 16);
      for (TopoDS_Shape& part : {std::ref(box), std::ref(cover)})
        part = BRepAlgoAPI_Cut(part, shank);
      screws.push_back(BRepAlgoAPI_Fuse(shank, cylinder({x, y, 45}, 3.5, 3)));
    }
  }
  // Gathered only now, since box and cover were replaced with each screw hole.
  std::vector<TopoDS_Shape> parts{box, shaft, cover};
  parts.insert(parts.end(), screws.begin(), screws.end());
  writeParts(path, parts);
}

void writeAssembly(const std::filesystem::path& path) {
  const BRep_Builder builder;
  TopoDS_Compound all, inner;
  for (TopoDS_Compound* each : {&all, &inner}) builder.MakeCompound(*each);
  const auto above = [](const TopoDS_Shape& shape, double height) {
    gp_Trsf up;
    up.SetTranslation({0, 0, height});
    return shape.Moved(up);
  };
  const TopoDS_Shape block = BRepPrimAPI_MakeBox(20, 20, 5).Shape();
  // Moved() shares the geometry and changes only the place, so one block appears three times: at
  // 0, and in the raised inner compound at 15 and 20.
  for (const double height : {5, 10}) builder.Add(inner, above(block, height));
  builder.Add(all, block);
  builder.Add(all, above(inner, 10));
  STEPControl_Writer writer;
  // For all writers, from now on.
  const std::string before = Interface_Static::CVal("write.step.product.name");
  // The transfer reads these, so they are set before it and reset right after, or later STEP files
  // would be written as assemblies named "Block" too.
  Interface_Static::SetIVal("write.step.assembly", 1);
  Interface_Static::SetCVal("write.step.product.name", "Block");
  writer.Transfer(all, STEPControl_AsIs);
  Interface_Static::SetIVal("write.step.assembly", 0);
  Interface_Static::SetCVal("write.step.product.name", before.c_str());
  writer.Write(path.c_str());
}

void writeIges(const std::filesystem::path& path, int holes, int rows) {
  IGESControl_Writer writer("MM", 1);
  writer.AddShape(plate(holes, rows));
  writer.ComputeModel();
  writer.Write(path.c_str());
}

}  // namespace models
