#include "module/recording/ImportLines.h"

#include "document/DocumentData.h"
#include "document/TransactionTable.h"
#include "document/operations/Transforms.h"
#include "module/recording/Statements.h"

using document::NodeId;

namespace {

NodeId layerOf(const document::Version& version, const Objects& objects) {
  const document::Node* const first = objects.empty() ? nullptr : version.find(objects.front());
  const document::Node* const layer = first ? version.layerOf(*first) : nullptr;
  return layer ? layer->id : document::noNode;
}

/// What has come lies where the user has put it, and is selected.
void placeNewObjects(VBARecord& macro, const document::Version& after, const Objects& objects,
                     bool isSized) {
  macro.See(after);
  if (objects.size() == 1)
    macro.WriteLine("Set ", macro.DeclareShapeVariable(objects.front()), " = ActiveShape");
  else
    macro.WriteLine("Set ", macro.DeclareRange("Paste", objects), " = ActiveSelectionRange");
  macro.SetCurrentSelection(objects);
  Rect box;
  for (const NodeId id : objects) box.include(after.box(*after.find(id)));
  const Point centre = document::referencePoint(box, document::centreOfBox);
  macro.RecordReferencePoint(document::centreOfBox);
  // The user may have dragged a frame for them.
  if (isSized && box.width() > 0 && box.height() > 0)
    macro.WriteLine("ActiveSelection.SetSize ", macro.Width(double(box.width())), ", ",
                    macro.Height(double(box.height())));
  macro.WriteLine("ActiveSelection.SetPosition ", macro.X(centre.x), ", ", macro.Y(centre.y));
}

}  // namespace

void RecordImport(VBARecord& macro, const CTransactionMgr::Operations& step,
                  const std::string& file) {
  const document::Version& before = step.front()->before();
  const document::Version& after = step.back()->after();
  const Objects objects = idsOf(step.back()->nodes());
  const NodeId layer = layerOf(after, objects);
  // Only with its file can it come again. Files of many pages bring pages of their own.
  if (file.empty() || !before.find(layer) || before.pages().size() != after.pages().size()) {
    macro.WriteUnsupported("Import");
    macro.Lose(before, after);
    return macro.See(after);
  }
  macro.RecordActivateLayer(layer);
  macro.WriteLine(macro.GetLayerPath(layer), ".Import ", textLiteral(file));
  placeNewObjects(macro, after, objects, true);
}

void RecordPaste(VBARecord& macro, const CTransactionMgr::Operations& step,
                 const std::string& call) {
  const document::Version& before = step.front()->before();
  const document::Version& after = step.back()->after();
  const Objects objects = idsOf(step.back()->nodes());
  constexpr int pasting = 33;
  // What is pasted into a text changes the text.
  const NodeId layer = layerOf(after, objects);
  if (step.back()->type().type != pasting || !before.find(layer)) return RecordStep(macro, step);
  macro.RecordActivateLayer(layer);
  macro.WriteLine(macro.GetLayerPath(layer), ".", call);
  placeNewObjects(macro, after, objects, false);
}
