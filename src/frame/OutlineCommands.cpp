// The dialogs for outlines, and the preset pens.

#include "document/operations/Properties.h"
#include "fills/Library.h"
#include "module/app/AppCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/Arrowheads.h"
#include "module/frame/DrawingOutlineDialog.h"
#include "module/frame/FrameCommands.h"
#include "module/frame/TryOut.h"
#include "module/frame/WTBItemsMgr.h"
#include "names/commands.h"
#include "panels/ColourDialog.h"
#include "tools/base/Creation.h"

namespace {

using fills::Outline;

// The last id of the pens, inclusive: ids run without a gap from firstPen, so ten pens from id 100
// would end at 109.
constexpr UINT lastPen = cmd::firstPen + fills::presetPens - 1;

/// Of objects that differ, it shows the first outline and changes only what the user sets.
void askForOutline(CMainFrame&) {
  const fills::OutlinePtr before = WTBItemsMgr().someOutline();
  // Starts from a default outline where the first object has none, so that the fields have
  // something to show.
  DrawingOutlineDialog dialog(*GetActiveVGDoc(), before->isNone() ? Outline() : *before);
  // Who confirms an outline where there was none wants one.
  const auto wanted = [&] {
    // Over an existing outline only what the user touched is handed on, so that differing objects
    // keep their other attributes. The trial and the final change both ask this, so the preview
    // matches the result.
    return before->isNone() ? fills::alike(dialog.outline) : dialog.changes();
  };
  const auto change = [&](WVGDoc& document) { return LogLook(document, wanted()); };
  if (!TryOut::run(dialog, *GetActiveVGDoc(), change)) return;
  dialog.keepUnit();
  // An untouched dialog still applies its outline where there was none, but does nothing where
  // there was one.
  if (before->isNone() || dialog.isChanged()) WTBItemsMgr().apply(wanted());
}

void askForColour(CMainFrame&) {
  const fills::OutlinePtr before = WTBItemsMgr().someOutline();
  ColourDialog dialog(before->colour);
  // Who only confirms the colour that he is shown leaves lines of other colours alone.
  const auto isNew = [&](const colour::Colour& colour) {
    return before->isNone() || colour != before->colour;
  };
  const auto change = [&](WVGDoc& document, const colour::Colour& colour) {
    // An empty result stands for nothing to do, so trying the colour already shown leaves the
    // document alone.
    return isNew(colour) ? LogOutline(document, colour) : Result();
  };
  if (TryOut::run(dialog, *GetActiveVGDoc(), change) && isNew(dialog.colour))
    WTBItemsMgr().applyOutlineColour(dialog.colour);
}

void usePen(CMainFrame&, UINT command) {
  // Pens count from zero: firstPen gives pen 0, lastPen gives presetPens - 1.
  const Outline pen = fills::presetPen(int(command - cmd::firstPen));
  // The pen without a line takes the outline away; the others set the width alone and leave colour
  // and style as they are.
  if (pen.isNone()) return WTBItemsMgr().apply(Each<Outline>::gone());
  WTBItemsMgr().changeLines([](Outline& own, std::int32_t width) { own.width = width; }, pen.width);
}

void updateOutline(CMainFrame&, CCmdUI& ui) {
  updateCommandEnable(ui, WTBItemsMgr().isAvailable());
}

}  // namespace

void addOutlineCommands(FrameCommands& map) {
  map.command(cmd::outlineDialog, &askForOutline)
      .update(cmd::outlineDialog, &updateOutline)
      .command(cmd::outlineColourDialog, &askForColour)
      .update(cmd::outlineColourDialog, &updateOutline)
      .commands(cmd::firstPen, lastPen, &usePen)
      .updates(cmd::firstPen, lastPen, &updateOutline)
      .command(cmd::createArrowhead,
               [](CMainFrame&) { createArrowheadFromSelection(*GetActiveVGDoc()); })
      .update(cmd::createArrowhead, [](CMainFrame&, CCmdUI& ui) {
        updateCommandEnable(ui, GetActiveVGDoc() && CanCreateArrowhead(*GetActiveVGDoc()));
      });
}
