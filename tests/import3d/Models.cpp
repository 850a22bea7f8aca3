#include "import3d/Models.h"

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepAlgoAPI_Fuse.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <BRep_Builder.hxx>
#include <IGESControl_Writer.hxx>
#include <Message.hxx>
#include <Message_Messenger.hxx>
#include <STEPControl_Writer.hxx>
#include <TopTools_ListOfShape.hxx>
#include <TopoDS_Compound.hxx>

namespace models {

namespace {

TopoDS_Shape plate(int holes, int rows) {
  Message::DefaultMessenger()->ChangePrinters().Clear();
  TopTools_ListOfShape whole, drills;
  whole.Append(BRepPrimAPI_MakeBox(12. * holes, 28 + 12. * rows, 10).Shape());
  for (int i = 0; i < holes; ++i) {
    for (int k = 0; k < rows; ++k) {
      const gp_Ax2 axis(gp_Pnt(6 + 12 * i, 20 + 12 * k, -1), gp::DZ());
      drills.Append(BRepPrimAPI_MakeCylinder(axis, 3, 20).Shape());
    }
  }
  BRepAlgoAPI_Cut cut;
  cut.SetArguments(whole);
  cut.SetTools(drills);
  cut.Build();
  return cut.Shape();
}

}  // namespace

void writeStep(const std::filesystem::path& path, int holes, int rows) {
  STEPControl_Writer writer;
  writer.Transfer(plate(holes, rows), STEPControl_AsIs);
  writer.Write(path.c_str());
}

void writeScrewedPlate(const std::filesystem::path& path) {
  const auto cylinder = [](double radius, double from, double to) {
    return BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(6, 20, from), gp::DZ()), radius, to - from)
        .Shape();
  };
  TopoDS_Compound all;
  const BRep_Builder builder;
  builder.MakeCompound(all);
  builder.Add(all, plate(1, 1));
  builder.Add(all, BRepAlgoAPI_Fuse(cylinder(2.9, -40, 10), cylinder(5, 10, 14)).Shape());
  STEPControl_Writer writer;
  writer.Transfer(all, STEPControl_AsIs);
  writer.Write(path.c_str());
}

void writeIges(const std::filesystem::path& path, int holes, int rows) {
  IGESControl_Writer writer("MM", 1);
  writer.AddShape(plate(holes, rows));
  writer.ComputeModel();
  writer.Write(path.c_str());
}

}  // namespace models
