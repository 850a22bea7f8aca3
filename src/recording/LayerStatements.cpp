// Layers: made, named, shown, put in another order, and filled with objects from others.
#include "document/DocumentData.h"
#include "document/LayerData.h"
#include "document/PageTree.h"
#include "document/operations/Arranging.h"
#include "document/operations/Layers.h"
#include "module/recording/Statements.h"

using document::Node;
using document::NodeId;
using Named = VBARecord::Named;

// What is done to a layer names it: a later run may find another one active.

namespace {

/// What a layer of the master page is told counts for all pages, else for its own page alone.
NodeId layerForState(const VBARecord& macro, NodeId layer, bool onThisPageOnly) {
  return onThisPageOnly ? layer : macro.node(layer).details->layer->onMasterPage;
}

/// A later run may find the layer by the name that this one gives it.
std::string pathToRename(VBARecord& macro, NodeId layer, const std::string& name) {
  const std::string path = macro.GetLayerPath(layer);
  if (macro.HasVariable(layer)) return path;
  const std::string page = macro.GetPagePath(macro.node(layer).parent);
  const std::string variable = macro.DeclareLayerVariable(layer);
  macro.WriteLine("Set ", variable, " = ", page, ".Layers.Find(", textLiteral(name), ")");
  macro.WriteLine("If ", variable, " Is Nothing Then Set ", variable, " = ", path);
  return variable;
}

/// What lies on a layer that goes out of reach is selected no more.
void forgetSelectionOn(VBARecord& macro, bool isOutOfReach) {
  if (isOutOfReach) macro.SetCurrentSelection(std::nullopt);
}

}  // namespace

void writeLayerCreation(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawLayerCreateData>();
  const NodeId id = data.layer.GetStaticID();
  const Node* const layer = done.after.find(id);
  if (!layer) throw Unrecordable();
  const NodeId page = data.isMaster ? document::masterPage : layer->parent;
  const std::string path = macro.GetPagePath(page);
  // It comes to lie above the active one.
  NodeId below = document::noNode;
  bool isFound = false;
  done.after.find(layer->parent)->children.fromBack([&](NodeId each) {
    isFound |= each == id;
    if (!isFound && document::isOrdinaryLayer(*done.after.find(each))) below = each;
  });
  if (below != document::noNode) macro.RecordActivateLayer(below);
  const std::string name = macro.DeclareLayerVariable(id);
  // The macro may run in a drawing that has a layer of this name, which is none of its business.
  const std::string called = textLiteral(layer->name());
  macro.WriteLine("Set ", name, " = ", path, ".CreateLayer(IIf(", path, ".Layers.Find(", called,
                  ") Is Nothing, ", called, ", \"\"))");
  const auto turnOff = [&](const char* state, bool isOn) {
    if (!isOn)
      macro.WriteLine(macro.GetPagePath(document::masterPage, true), ".Layers(", name, ".Name).",
                      state, " = False");
  };
  turnOff("Visible", data.isVisible);
  turnOff("Printable", data.isPrintable);
  turnOff("Editable", data.isEditable);
  if (data.colour != IDrawLayerCreateData().colour)
    macro.WriteLine(name, ".Color", macro.ColourAssign(data.colour));
  macro.SetCurrentPlace(layer->parent, id);
}

void writeLayerDeletion(VBARecord& macro, const Done& done, const char*) {
  for (const WNodeHandle& layer : done.as<IDrawLayerDeleteData>().layers) {
    const NodeId id = layer.GetStaticID();
    const std::string path = macro.GetLayerPath(id, true);
    if (macro.HasVariable(id))
      macro.WriteLine(path, ".Delete");
    else
      macro.WriteLine("If Not ", macro.GetPagePath(macro.node(id).parent), ".Layers.Find(",
                      textLiteral(macro.node(id).name()), ") Is Nothing Then ", path, ".Delete");
  }
  macro.SetCurrentPlace(document::noNode, document::noNode);
}

void writeLayerEdit(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawLayerEditData>();
  for (const WNodeHandle& layer : data.layers) {
    const NodeId meant = layerForState(macro, layer.GetStaticID(), data.onThisPageOnly);
    macro.BeginWith(data.name ? pathToRename(macro, meant, *data.name)
                              : macro.GetLayerPath(meant, true));
    if (data.name) macro.WriteLine(".Name = ", textLiteral(*data.name));
    const auto flag = [&](const char* name, const std::optional<bool>& value) {
      if (value) macro.WriteLine(".", name, " = ", boolText(*value));
    };
    flag("Visible", data.isVisible);
    flag("Printable", data.isPrintable);
    flag("Editable", data.isEditable);
    flag("OverrideColor", data.overridesColour);
    flag("Master", data.isMaster);
    if (data.colour) macro.WriteLine(".Color", macro.ColourAssign(*data.colour));
    macro.EndWith();
  }
  forgetSelectionOn(macro, !data.isVisible.value_or(true) || !data.isEditable.value_or(true));
}

void writeLayerMove(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawLayerMoveData>();
  macro.WriteLine(macro.GetLayerPath(data.layer.GetStaticID(), true),
                  data.isAbove ? ".MoveAbove " : ".MoveBelow ",
                  macro.GetLayerPath(data.reference.GetStaticID(), true));
}

void writeLayerState(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawLayerStateData>();
  constexpr const char* names[] = {"Visible", "Printable", "Editable", "Master"};
  const NodeId layer = layerForState(macro, data.layer.GetStaticID(), data.onThisPageOnly);
  macro.WriteLine(macro.GetLayerPath(layer, true), ".",
                  names[data.kind - IDrawLayerStateData::visible], " = ", boolText(data.state));
  forgetSelectionOn(macro, !data.state);
}

void writeLayerColour(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawLayerColorData>();
  macro.WriteLine(macro.GetLayerPath(data.layer.GetStaticID(), true), ".Color",
                  macro.ColourAssign(data.colour));
}

void writeAllLayers(VBARecord& macro, const Done& done, const char*) {
  macro.WriteLine("ActiveDocument.EditAcrossLayers = ", boolText(done.after.data().editsAllLayers));
  forgetSelectionOn(macro, true);
}

void writeName(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawLayerRenameData>();
  const NodeId id = data.node.GetStaticID();
  const Node& node = macro.node(id);
  std::string path;
  if (node.treeNodeType == document::TreeNodeType::page) {
    path = macro.GetPagePath(id);
  } else if (node.treeNodeType == document::TreeNodeType::layer) {
    path = pathToRename(macro, id, data.name);
  } else {
    macro.Need({id});
    path = macro.GetShapePath(id);
  }
  macro.WriteLine(path, ".Name = ", textLiteral(data.name));
}

namespace {

std::string targetPath(VBARecord& macro, const Done& done) {
  const auto& operation = done.operation;
  const document::TargetLayer* target = operation.data<IDrawLayerMoveToData>();
  if (!target) target = operation.data<IDrawLayerCopyToData>();
  if (!target) target = operation.data<IDrawPageMoveToData>();
  if (!target) target = &done.as<IDrawPageCopyToData>();
  if (!macro.version().find(target->layer.GetStaticID())) throw Unrecordable();
  return macro.GetLayerPath(target->layer.GetStaticID());
}

}  // namespace

void writeToLayer(VBARecord& macro, const Done& done, const char*) {
  macro.RecordSelectionCall(withShapes(done, done.objects),
                            "MoveToLayer " + targetPath(macro, done));
}

void writeCopyToLayer(VBARecord& macro, const Done& done, const char*) {
  const std::string layer = targetPath(macro, done);
  const Objects made = done.operation.result().value_or(Objects());
  const Objects originals = originalsOf(done, made);
  const Named source = macro.RecordSelectionChange(originals);
  const Objects copies = inOrderOf(source.order, originals, made);
  macro.LoseInCopies(done.before, source.order, done.after, copies);
  if (source.kind == Named::shape && copies.size() == 1) {
    const std::string name = macro.DeclareShapeVariable(copies.front());
    macro.WriteLine("Set ", name, " = ", source.text, ".CopyToLayer(", layer, ")");
  } else {
    const std::string name = macro.DeclareRange("dup", copies);
    macro.WriteLine("Set ", name, " = ", source.text,
                    source.kind == Named::range ? ".CopyToLayer(" : ".CopyToLayerAsRange(", layer,
                    ")");
  }
  macro.SetCurrentSelection({});
}
