// What drawings of machines need: objects on planes, symbols, regions and divided outlines.
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Paper.h"
#include "document/operations/Projection.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Boundary.h"
#include "document/operations/shapes/Division.h"
#include "module/recording/Statements.h"
#include "module/symbols/ISymbolManager.h"

using document::NodeId;

namespace {

/// What effects have made follows their objects, not the macro.
void needPlainObjects(const Done& done) {
  // One effect group among the objects is enough to give up the statement. The version before the
  // operation is asked, since that is what the macro will find.
  for (const NodeId id : done.objects)
    if (document::isEffectGroup(*done.before.find(id))) throw Unrecordable();
}

}  // namespace

// Taking objects off a plane is written as a plain transformation by the inverse matrix about the
// chosen origin. Putting them on one is written as ProjectToPlane with the number of the plane,
// followed by a move where macros would leave the objects elsewhere.
void writeProjection(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawProjectData>();
  if (data.isBack) {
    needPlainObjects(done);
    const Matrix offPlane = data.plane.ComposeInverseMatrix({}, data.origin);
    const Objects objects = copied(macro, done, data.copies);
    return data.originInBox ? transformInPlace(macro, done, objects, offPlane)
                            : transformBy(macro, objects, offPlane);
  }
  const CDrawingProfile& profile = done.after.data().drawingProfile;
  const Matrix matrix = data.plane.GetMatrix();
  // The macro names a plane by its place in slantingPlanes, counted from 0, so the second one
  // gives "ProjectToPlane 1". The matrix must therefore equal one that the drawing's profile has
  // for these planes.
  const auto* const plane = std::ranges::find_if(
      slantingPlanes, [&](EDrawingPlane each) { return profile.matrixOf(each) == matrix; });
  // Without a match the number below would be the length of the list, which stands for no plane.
  if (plane == slantingPlanes.end() || data.copies.size() > 1) throw Unrecordable();
  needPlainObjects(done);
  const Objects objects = copied(macro, done, data.copies);
  const std::string call = "ProjectToPlane " + std::to_string(int(plane - slantingPlanes.begin()));
  // Unless the user has told a place of the page, others stay where they lie, too.
  if (data.originInBox) {
    // The centre of the box around all objects together, not of each one, as the macro moves them
    // as one selection.
    const auto middleOf = [&](const document::Version& version) {
      Rect box;
      for (const NodeId id : objects) box.include(version.box(*version.find(id)));
      return document::referencePoint(box, document::centreOfBox);
    };
    const Point before = middleOf(done.before), after = middleOf(done.after);
    // The positions that the macro reads and sets must mean the same point that middleOf measures,
    // so this comes before them.
    macro.RecordReferencePoint(document::centreOfBox);
    const std::string text = macro.RecordSelectionChange(objects).text;
    // The macro reads the position when it runs, before the projection shifts it, and puts it back
    // afterwards. Numbers written here would fit only the objects as they lay while recording.
    const std::string x = macro.DeclareNumber("x"), y = macro.DeclareNumber("y");
    macro.WriteLine(x, " = ", text, ".PositionX");
    macro.WriteLine(y, " = ", text, ".PositionY");
    macro.WriteLine(text, ".", call);
    macro.WriteLine(text, ".SetPosition ", x, ", ", y);
    // What the operation itself moved is added last: a centre that went from (10, 10) to (12, 10)
    // gives a move of 2 across and 0 up.
    if (after != before)
      macro.WriteLine(text, ".Move ", macro.Width(after.x - before.x), ", ",
                      macro.Height(after.y - before.y));
    macro.SetCurrentSelection({});
    return;
  }
  macro.RecordSelectionCall(objects, call);
  macro.SetCurrentSelection({});
  // Macros leave the drawing's origin where it is, and the user may have chosen another point.
  const RealPoint way = RealPoint(data.origin) - RealPoint(zeroOf(done.before));
  // Mapping about the origin instead of the drawing's zero differs by the same vector for all
  // points: way less its image. If way is (10, 0) and the matrix makes (8, 3) of it, the rest is
  // (2, -3).
  const RealPoint rest = way - matrix.mapVector(way);
  // Rounding keeps tiny remainders of the calculation from becoming a move of nothing.
  if (rounded(rest) != Point())
    macro.RecordSelectionCall(objects,
                              joined("Move ", macro.Width(rest.x), ", ", macro.Height(rest.y)));
}

void writeDivision(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawDivisionData>();
  const auto& pieces = done.operation.result();
  // Macros know no plane in use.
  const CDrawingProfile& profile = done.before.data().drawingProfile;
  // An object is refused if the plane in use makes its division differ from that on the flat
  // plane, which is what the macro would get.
  for (const NodeId id : done.objects) {
    const document::Node& shape = *done.before.find(id);
    if (planeOfDivision(shape, profile, data.planeInUse) !=
        planeOfDivision(shape, profile, EDrawingPlane::flat))
      throw Unrecordable();
  }
  const VBARecord::Named whole = macro.RecordSelectionChange(done.objects);
  // Pieces of several objects come in an order of their own.
  const bool isKnown = pieces && done.objects.size() == 1;
  // The ids of the pieces are tied to the range only for a single object. Otherwise the range is
  // declared with no ids, so that no later statement takes the wrong piece by its place.
  const std::string name = macro.DeclareRange("div", isKnown ? *pieces : Objects());
  macro.WriteLine("Set ", name, " = ", whole.text, ".DividePath(", std::to_string(data.count), ", ",
                  macro.Width(data.gap), ", ", boolText(data.groups), ", ", boolText(data.combines),
                  ", ", boolText(data.deletesSources), ")");
  macro.SetCurrentSelection({});
}

void writeBoundary(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawBoundaryData>();
  if (data.hasLockedSources) throw Unrecordable();
  const std::string sources = macro.RecordSelectionChange(idsOf(data.sources)).text;
  const std::string name = macro.DeclareShapeVariable(data.result.GetStaticID());
  // The place goes through X and Y as a position on the page, unlike the gap of a division, which
  // is a length and goes through Width.
  macro.WriteLine("Set ", name, " = ", sources, ".CreateBoundary(", macro.X(data.place.x), ", ",
                  macro.Y(data.place.y), ", ", boolText(data.isInFront), ", ",
                  boolText(data.deletesSources), ")");
  macro.SetCurrentSelection({});
}

namespace {

// Looks up the instance in the version after the operation, as it may not exist before, and
// follows it to its definition. The definition must be in that version, too.
const document::Node& symbolOf(const Done& done, const WNodeHandle& instance) {
  const document::Node* const node = done.after.find(instance.GetStaticID());
  if (!node) throw Unrecordable();
  return *done.after.find(document::definitionOf(*node));
}

}  // namespace

void writeSymbolCreation(VBARecord& macro, const Done& done, const char*) {
  const WNodeHandle& instance = done.as<IDrawSymbolCreateData>().instance;
  const document::Node& symbol = symbolOf(done, instance);
  const std::string objects = macro.RecordSelectionChange(done.objects, VBARecord::noRange).text;
  const std::string name = macro.DeclareShapeVariable(instance.GetStaticID());
  macro.WriteLine("Set ", name, " = ", objects, ".ConvertToSymbol(", textLiteral(symbol.name()),
                  ")");
  // This reads the variable set by the line above, so the order matters. With a variable of its
  // own, the definition can be named by writeSymbolPlacing later in the same macro.
  macro.WriteLine("Set ", macro.DeclareSymbolVariable(symbol.id), " = ", name,
                  ".Symbol.Definition");
  macro.SetCurrentSelection({});
}

void writeSymbolPlacing(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawSymbolPlaceData>();
  const document::Node& definition = symbolOf(done, data.instance);
  // Other drawings get it from its library, too.
  const SYMBOLDEFPROP properties = document::propertiesOf(definition);
  const std::string listed = ISymbolManager::instance().GetNameInLibrary(properties);
  // Without a library the definition must already be in the drawing that the macro runs on.
  if (listed.empty()) macro.Need({definition.id});
  // A variable from earlier in the macro comes first, as its name is read at run time. Otherwise
  // the library's name is written, or the definition's own if no library lists it.
  const std::string symbol = macro.HasVariable(definition.id)
                                 ? macro.VariableOf(definition.id) + ".Name"
                                 : textLiteral(listed.empty() ? definition.name() : listed);
  const NodeId instance = data.instance.GetStaticID();
  const NodeId layer = done.after.layerOf(*done.after.find(instance))->id;
  macro.RecordActivateLayer(layer);
  const std::string path = macro.GetLayerPath(layer);
  macro.WriteLine(
      "Set ", macro.DeclareShapeVariable(instance), " = ", path, ".CreateSymbol(",
      macro.X(data.place.x), ", ", macro.Y(data.place.y), ", ", symbol,
      listed.empty() ? "" : ", SymbolLibraries.Add(" + textLiteral(properties.link) + ")", ")");
  // The new instance stays selected, so statements that follow can go on with it.
  macro.SetCurrentSelection(Objects{instance});
}
