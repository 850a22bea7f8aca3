// The dialogs for outlines, the preset pens, and new arrowheads.

#include "application/Status.h"
#include "base/Strings.h"
#include "document/operations/Properties.h"
#include "fills/Arrowhead.h"
#include "fills/Library.h"
#include "module/app/AppCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/FrameCommands.h"
#include "module/frame/TryOut.h"
#include "module/frame/WTBItemsMgr.h"
#include "names/commands.h"
#include "names/texts/frame.h"
#include "panels/ColourDialog.h"
#include "panels/OutlineDialog.h"
#include "panels/UserLibrary.h"
#include "tools/base/Creation.h"

namespace {

using fills::Outline;

constexpr UINT lastPen = cmd::firstPen + fills::presetPens - 1;

/// Of objects that differ, it shows the first outline and changes only what the user sets.
void askForOutline(CMainFrame&) {
  const fills::OutlinePtr before = WTBItemsMgr().someOutline();
  OutlineDialog dialog(before->isNone() ? Outline() : *before,
                       GetActiveVGDoc()->version().preferences().GetOutlineThicknessUnits());
  const Unit unit = dialog.unit;
  // Who confirms an outline where there was none wants one.
  if (before->isNone()) dialog.changes.add(WOutlineFlags::width);
  const auto change = [&](WVGDoc& document) {
    return LogPenOutline(document, dialog.outline,
                         before->isNone() ? WOutlineFlags::all() : dialog.changes);
  };
  if (!TryOut::run(dialog, *GetActiveVGDoc(), change)) return;
  if (dialog.unit != unit) GetActiveVGDoc()->GetDocPrefs()->SetOutlineThicknessUnits(dialog.unit);
  WTBItemsMgr().applyOutline(dialog.outline, dialog.changes);
}

void askForColour(CMainFrame&) {
  ColourDialog dialog(WTBItemsMgr().someOutline()->colour);
  const auto change = [](WVGDoc& document, const colour::Colour& colour) {
    return LogOutline(document, colour);
  };
  if (TryOut::run(dialog, *GetActiveVGDoc(), change))
    WTBItemsMgr().applyOutlineColour(dialog.colour);
}

void usePen(CMainFrame&, UINT command) {
  const Outline pen = fills::presetPen(int(command - cmd::firstPen));
  WTBItemsMgr().applyOutline(pen, pen.isNone() ? WOutlineFlags::type : WOutlineFlags::width);
}

void update(CMainFrame&, CCmdUI& ui) {
  updateCommandEnable(ui, WTBItemsMgr().isAvailable());
}

const document::Node* selectedShape() {
  const WVGDoc* document = GetActiveVGDoc();
  const document::Node* node = document ? document->GetSelectionInfo().single() : nullptr;
  if (!node || !node->path) return nullptr;
  using Kind = WSelectionInfo::Kind;
  const Kind kind = WSelectionInfo::kindOf(*node);
  const bool isShape = kind == Kind::curve || kind == Kind::rectangle || kind == Kind::ellipse ||
                       kind == Kind::polygon;
  return isShape ? node : nullptr;
}

Result addArrowhead(const document::Node& node) {
  geometry::Path shape = *node.path;
  shape.transform(node.transformation);
  const auto arrowhead = fills::Arrowhead::fromShape(shape, node.name());
  if (!arrowhead) return Result::failure(loadString(texts::arrowheadNoArea));
  if (fills::Library::ofProgram().addArrowhead(arrowhead) == 0) {
    return Result::failure(loadString(texts::arrowheadFull));
  }
  const Result saved = panels::saveUserLibrary();
  if (saved) StatusSetMessageText(loadString(texts::arrowheadAdded));
  return saved;
}

}  // namespace

void addOutlineCommands(FrameCommands& map) {
  map.command(cmd::outlineDialog, &askForOutline)
      .update(cmd::outlineDialog, &update)
      .command(cmd::outlineColourDialog, &askForColour)
      .update(cmd::outlineColourDialog, &update)
      .commands(cmd::firstPen, lastPen, &usePen)
      .updates(cmd::firstPen, lastPen, &update)
      .command(cmd::createArrowhead,
               [](CMainFrame&) { tools::report(addArrowhead(*selectedShape())); })
      .update(cmd::createArrowhead,
              [](CMainFrame&, CCmdUI& ui) { updateCommandEnable(ui, selectedShape()); });
}
