// STEP and IGES files.
#include <BRep_Builder.hxx>
#include <IGESControl_Reader.hxx>
#include <IGESData_GlobalSection.hxx>
#include <IGESData_IGESEntity.hxx>
#include <IGESData_IGESModel.hxx>
#include <Interface_Static.hxx>
#include <STEPControl_Reader.hxx>
#include <StepBasic_Product.hxx>
#include <StepBasic_ProductDefinition.hxx>
#include <StepBasic_ProductDefinitionFormation.hxx>
#include <StepBasic_ProductDefinitionRelationship.hxx>
#include <StepRepr_RepresentationItem.hxx>
#include <TColStd_SequenceOfAsciiString.hxx>
#include <TopoDS_Compound.hxx>
#include <TopoDS_Iterator.hxx>
#include <Transfer_TransientProcess.hxx>
#include <XSControl_TransferReader.hxx>
#include <XSControl_WorkSession.hxx>
#include <algorithm>
#include <iterator>
#include <optional>

#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "import3d/Model.h"

namespace import3d {

namespace {

Result failure(std::string_view reason, const std::filesystem::path& path) {
  return Result::failure(filled(loadString(reason), {path.filename().string()}));
}

double millimetresOf(const TCollection_AsciiString& unit) {
  constexpr std::pair<std::string_view, double> units[] = {
      {"inch", 25.4},      {"foot", 304.8},   {"feet", 304.8},   {"mile", 1609344},
      {"mil", 0.0254},     {"millimetre", 1}, {"millimeter", 1}, {"centimetre", 10},
      {"centimeter", 10},  {"metre", 1000},   {"meter", 1000},   {"kilometre", 1e6},
      {"micrometre", 1e-3}};
  for (const auto& [name, length] : units) {
    if (equalsIgnoringCase(name, unit.ToCString())) return length;
  }
  return 1;
}

/// Older programs write those of Windows, and don't say so.
const char* charactersOf(const std::filesystem::path& path) {
  const auto bytes = readFile(path, UINT64_MAX);
  return bytes && !isUtf8(*bytes) ? "CP1252" : "UTF8";
}

std::string textOf(const Handle(TCollection_HAsciiString) & name) {
  const std::string text = name.IsNull() ? std::string() : name->ToCString();
  // What a library writes that many programs use, when they tell it no name.
  return text.starts_with("Open CASCADE") ? std::string() : text;
}

std::string nameOf(const Handle(StepBasic_ProductDefinition) & part) {
  if (part.IsNull() || part->Formation().IsNull()) return {};
  const auto product = part->Formation()->OfProduct();
  return product.IsNull() ? std::string() : textOf(product->Name());
}

/// The name that the designer gave it. In an assembly a solid stands for its part.
std::string nameOf(const TopoDS_Shape& shape, const STEPControl_Reader& reader) {
  const Handle(Standard_Transient) entity =
      reader.WS()->TransferReader()->EntityFromShapeResult(shape, 1);
  if (const auto item = Handle(StepRepr_RepresentationItem)::DownCast(entity); !item.IsNull())
    return textOf(item->Name());
  const auto use = Handle(StepBasic_ProductDefinitionRelationship)::DownCast(entity);
  return nameOf(use.IsNull() ? Handle(StepBasic_ProductDefinition)::DownCast(entity)
                             : use->RelatedProductDefinition());
}

/// Assemblies hold others, and the file knows each thing by where it lies in the next one. What has
/// no name is called as the part that it belongs to, but not as the whole, which is nobody's part.
void addSolids(const TopoDS_Shape& shape, const TopLoc_Location& place,
               const std::optional<std::string>& part, const STEPControl_Reader& reader,
               Model& model) {
  std::string name = nameOf(shape, reader);
  if (name.empty()) name = part.value_or("");
  if (shape.ShapeType() == TopAbs_COMPOUND) {
    for (TopoDS_Iterator each(shape, true, false); each.More(); each.Next())
      addSolids(each.Value(), place * shape.Location(), part ? name : "", reader, model);
    return;
  }
  for (Solid& solid : solidsOf(shape.Moved(place))) {
    solid.name = name;
    model.push_back(std::move(solid));
  }
}

}  // namespace

Outcome<Model> readStep(const std::filesystem::path& path, Unit unit) {
  STEPControl_Reader reader;
  Interface_Static::SetCVal("read.step.codepage", charactersOf(path));
  if (reader.ReadFile(path.c_str()) != IFSelect_RetDone) return failure("model.damaged", path);
  reader.TransferRoots();
  const TopoDS_Shape shape = reader.OneShape();
  if (shape.IsNull()) return failure("model.no-faces", path);
  Model model;
  addSolids(shape, {}, {}, reader, model);
  if (model.empty()) return failure("model.no-faces", path);

  TColStd_SequenceOfAsciiString lengths, angles, solidAngles;
  reader.FileUnits(lengths, angles, solidAngles);
  scale(model, unit, lengths.IsEmpty() ? 1 : millimetresOf(lengths.First()));
  return model;
}

namespace {

class Shapes {
 public:
  Shapes() { BRep_Builder().MakeCompound(all_); }
  void add(const TopoDS_Shape& shape) { BRep_Builder().Add(all_, shape); }
  const TopoDS_Compound& all() const { return all_; }

 private:
  TopoDS_Compound all_;
};

/// The faces of an IGES file know nothing of each other, and each seam would be drawn.
class SewnParts {
 public:
  explicit SewnParts(const IGESControl_Reader& reader) : reader_(reader) {}

  /// Those of a part mostly stand in a group of their own, which has its name.
  void add(const TopoDS_Shape& group) {
    Shapes faces;
    for (TopoDS_Iterator each(group); each.More(); each.Next()) {
      const TopAbs_ShapeEnum type = each.Value().ShapeType();
      type == TopAbs_COMPOUND || type == TopAbs_SOLID ? add(each.Value()) : faces.add(each.Value());
    }
    Model parts;
    for (const Seams seams : {Seams::wholeEdges, Seams::partsOfEdges}) {
      Shapes open;
      for (Solid& part : sewn(faces.all(), seams)) {
        if (part.shape.ShapeType() == TopAbs_SOLID)
          parts.push_back(std::move(part));
        else
          open.add(part.shape);
      }
      faces = open;
    }
    if (parts.size() == 1) parts.front().name = nameOf(group);
    std::ranges::move(parts, std::back_inserter(closed_));
    open_.add(faces.all());
  }

  /// Groups may also be layers, or colours: what they leave open belongs together.
  Model finished() {
    std::ranges::move(sewn(open_.all(), Seams::partsOfEdges), std::back_inserter(closed_));
    return std::move(closed_);
  }

 private:
  std::string nameOf(const TopoDS_Shape& group) const {
    const auto entity = Handle(IGESData_IGESEntity)::DownCast(
        reader_.WS()->TransferReader()->EntityFromShapeResult(group, 1));
    return entity.IsNull() || !entity->HasName()
               ? std::string()
               : std::string(trimmed(textOf(entity->NameValue())));
  }

  const IGESControl_Reader& reader_;
  Model closed_;
  Shapes open_;
};

}  // namespace

Outcome<Model> readIges(const std::filesystem::path& path, Unit unit) {
  IGESControl_Reader reader;
  if (reader.ReadFile(path.c_str()) != IFSelect_RetDone) return failure("model.damaged", path);
  reader.TransferRoots();
  Shapes shapes;
  for (int i = 1; i <= reader.NbShapes(); ++i) shapes.add(reader.Shape(i));
  SewnParts parts(reader);
  parts.add(shapes.all());
  Model model = parts.finished();
  if (model.empty()) return failure("model.no-faces", path);
  const auto stored = Handle(IGESData_IGESModel)::DownCast(reader.Model());
  scale(model, unit, stored->GlobalSection().UnitValue());
  return model;
}

}  // namespace import3d
