#include "module/recording/ImportLines.h"

#include <charconv>

#include "document/DesktopObjects.h"
#include "document/DocumentData.h"
#include "document/Reach.h"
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

/// What objects can be made larger by: six decimals are not enough where little is left of them.
std::string factorText(double factor) {
  char text[400];
  return {text, std::to_chars(text, std::end(text), factor, std::chars_format::fixed).ptr};
}

/// What has come is selected: the last one leads.
void nameNewObjects(VBARecord& macro, const document::Version& after, const Objects& objects) {
  macro.See(after);
  const Objects selected(objects.rbegin(), objects.rend());
  macro.WriteLine("Set ", macro.DeclareRange("Paste", selected), " = ActiveSelectionRange");
  macro.SetCurrentSelection(selected);
}

/// It lies where the user has put it.
void placeNewObjects(VBARecord& macro, const document::Version& after, const Objects& objects,
                     const Matrix& toPlace = {}, bool scalesOutlines = false) {
  if (scalesOutlines)
    macro.WriteLine("ActiveSelectionRange.SetOutlineProperties ScaleWithShape:=", boolText(true));
  if (const Matrix& m = toPlace; m.a != 1 || m.b != 0 || m.d != 0 || m.e != 1)
    macro.WriteLine("ActiveSelection.TransformMatrix ", factorText(m.a), ", ", factorText(m.b),
                    ", ", factorText(m.d), ", ", factorText(m.e), ", 0, 0");
  // Macros place bodies and shadows by what they are made from.
  Rect box;
  for (const NodeId id : nodesMeant(after, objects, document::toMove, document::Partners::controls))
    box.include(after.box(*after.find(id)));
  const Point centre = document::referencePoint(box, document::centreOfBox);
  macro.RecordReferencePoint(document::centreOfBox);
  macro.WriteLine("ActiveSelection.SetPosition ", macro.X(centre.x), ", ", macro.Y(centre.y));
}

/// Nobody selects what is so.
constexpr document::Bars inTheWay{document::Bar::hidden, document::Bar::otherState,
                                  document::Bar::otherFrame, document::Bar::hiddenLayer,
                                  document::Bar::locked};

/// Macros put things in the middle of the page, and move what they can select.
bool canMoveAll(const document::Version& before, const document::Version& after) {
  return std::ranges::none_of(diff(before, after), [&](const document::Change& change) {
    return !change.before && !isStructural(change.after->treeNodeType) &&
           !isFree(after, *change.after, inTheWay);
  });
}

std::vector<std::string> optionLines(const VBARecord& macro, const ImportOptions& choices) {
  const bool isCutAndResampled = choices.crop && choices.resample;
  if (isCutAndResampled || choices.horizontal || choices.vertical || choices.pages.size() > 1)
    throw Unrecordable();
  std::vector<std::string> lines;
  const auto add = [&](const char* name, const std::string& value) {
    lines.push_back(joined(name, " = ", value));
  };
  const auto mode = [&](int value) { add("Mode", macro.Constant("kvtImportMode", value)); };
  if (const auto& area = choices.crop) {
    mode(1);
    add("CropLeft", std::to_string(area->left));
    add("CropTop", std::to_string(area->top));
    add("CropWidth", std::to_string(area->width()));
    add("CropHeight", std::to_string(area->height()));
  }
  if (const auto& size = choices.resample) {
    mode(2);
    add("ResampleWidth", std::to_string(size->width));
    add("ResampleHeight", std::to_string(size->height));
  }
  if (!choices.profileFile.empty()) {
    add("ExtractICCProfile", boolText(true));
    add("ICCFileName", textLiteral(choices.profileFile));
  }
  if (!choices.pages.empty()) add("ImageIndex", std::to_string(choices.pages.front()));
  if (choices.linksPictures) add("LinkBitmapExternally", boolText(true));
  if (choices.keepsLayers) add("MaintainLayers", boolText(true));
  if (choices.tableOutline.value_or(filters::TableOutline::none) != filters::TableOutline::none)
    add("TableOutline", std::to_string(int(*choices.tableOutline)));
  if (choices.codePage != 0) add("CodePage", std::to_string(choices.codePage));
  return lines;
}

/// Throws before it has written anything.
void writeImport(VBARecord& macro, const document::Version& before, const document::Version& after,
                 const Objects& objects, const PlacedFile& file) {
  if (!file.choices || objects.empty() || !canMoveAll(before, after)) throw Unrecordable();
  const std::vector<std::string> options = optionLines(macro, *file.choices);
  // It has come to the layer in use, and gone on from there when the user put it beside the paper.
  const Objects taken = document::takenToDesktop(before, after);
  // Files may bring layers of their own.
  const NodeId own = layerOf(after, objects);
  const NodeId layer = taken.empty() && before.find(own) ? own : before.data().activeLayer;
  macro.RecordActivateLayer(layer);
  if (!options.empty()) {
    macro.DeclareVariable("impopt", "StructImportOptions");
    macro.WriteLine("Set impopt = New StructImportOptions");
    macro.WriteMembers("impopt", options);
  }
  macro.DeclareVariable("impflt", "ImportFilter");
  macro.WriteLine("Set impflt = ", macro.GetLayerPath(layer), ".ImportEx(", textLiteral(file.path),
                  ", ", macro.Constant("kvtFilter", file.choices->filter),
                  options.empty() ? "" : ", impopt", ")");
  macro.WriteLine("impflt.Finish");
  nameNewObjects(macro, after, objects);
  placeNewObjects(macro, after, objects, file.toPlace, file.choices->scalesOutlines);
  if (!taken.empty()) {
    const NodeId desktop = after.find(taken.front())->parent;
    macro.RecordSelectionCall(taken, "MoveToLayer " + macro.GetLayerPath(desktop));
  }
}

}  // namespace

void RecordImport(VBARecord& macro, const CTransactionMgr::Operations& step,
                  const std::optional<PlacedFile>& file) {
  const document::Version& before = step.front()->before();
  const document::Version& after = step.back()->after();
  try {
    // Only with its file can it come again.
    if (!file) throw Unrecordable();
    writeImport(macro, before, after, idsOf(step.back()->nodes()), *file);
  } catch (const Unrecordable&) {
    macro.WriteUnsupported("Import");
    macro.Lose(before, after);
  }
}

void RecordPaste(VBARecord& macro, const CTransactionMgr::Operations& step,
                 const std::string& call) {
  const document::Version& before = step.front()->before();
  const document::Version& after = step.back()->after();
  const Objects objects = idsOf(step.back()->nodes());
  // What is pasted into a text changes the text.
  const NodeId layer = layerOf(after, objects);
  if (step.back()->operation() != document::Operation::paste || !before.find(layer))
    return RecordStep(macro, step);
  macro.NeedClipboard();
  macro.RecordActivateLayer(layer);
  macro.WriteLine(macro.GetLayerPath(layer), ".", call);
  nameNewObjects(macro, after, objects);
  // Copies lie on their originals, wherever a later run finds these.
  if (call != "Paste" || !macro.HasCopiedHere()) placeNewObjects(macro, after, objects);
}
