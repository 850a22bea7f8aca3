// The dialogs for fills, and taking a fill away.

#include "application/Desktop.h"
#include "application/RulerFormat.h"
#include "document/operations/Properties.h"
#include "fills/FillChanges.h"
#include "fills/FountainArrow.h"
#include "geometry/Bounds.h"
#include "module/app/AppCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/FrameCommands.h"
#include "module/frame/TileSources.h"
#include "module/frame/TryOut.h"
#include "module/frame/WTBItemsMgr.h"
#include "names/commands.h"
#include "panels/FillDialog.h"

namespace {

using fills::FillKind;

// Serves twice: it gives the kind that a dialog opens with, and addFillCommands() registers a
// command for each row. A new row therefore needs no further code here.
constexpr std::pair<UINT, FillKind> dialogs[] = {
    {cmd::uniformFill, FillKind::uniform},
    {cmd::gradientFill, FillKind::fountain},
    {cmd::hatching, FillKind::hatch},
    {cmd::patternFill, FillKind::dotPattern},
    {cmd::pictureFill, FillKind::imagePattern},
    {cmd::textureFill, FillKind::texture},
    {cmd::postScriptTexture, FillKind::printerTexture},
};

void askForFill(CMainFrame&, UINT command) {
  const WTBItemsMgr items;
  const panels::FillSubject subject = fillSubjectOf(*GetActiveVGDoc());
  // Refers into subject, which has to stay alive and unchanged while the functions below are in
  // use.
  const Matrix& toPage = subject.frame.toPage;
  const fills::Fill before = fills::fillInObject(*items.someFill(), toPage);
  // The general fill dialog has no row of its own, so it opens with the kind of fill that the
  // object already has.
  const auto row = std::ranges::find(dialogs, command, &std::pair<UINT, FillKind>::first);
  panels::FillDialog dialog(before, row == std::end(dialogs) ? before.kind() : row->second,
                            subject);
  // Of objects that are filled in the same way, each keeps what he has left alone. Who only
  // confirms what he is shown leaves all alone.
  const auto wanted = [&](const fills::Fill& fill) {
    // An empty value stands for no change at all.
    if (fill == before) return Each<fills::Fill>();
    const fills::Fill onPage = fills::fillOnPage(fill, toPage);
    // Both fills are brought to the page before they are compared, so that the object's own
    // transformation is not taken for a change.
    return Each<fills::Fill>::changed(fills::fillOnPage(before, toPage), onPage).orNew(onPage);
  };
  // Trying out and the final apply() both go through wanted(), so the user gets what he was shown.
  const auto change = [&](WVGDoc& document, const fills::Fill& fill) {
    return LogLook(document, wanted(fill));
  };
  // Confirming an unchanged fill applies nothing.
  if (TryOut::run(dialog, *GetActiveVGDoc(), change) && !(dialog.fill == before))
    WTBItemsMgr().apply(wanted(dialog.fill));
}

void updateFill(CMainFrame&, CCmdUI& ui) {
  updateCommandEnable(ui, WTBItemsMgr().isAvailable());
}

}  // namespace

panels::FillSubject fillSubjectOf(const WVGDoc& document) {
  const WPrefsDoc& preferences = document.version().preferences();
  panels::FillSubject subject{.unit = preferences.GetXRulerUnits(),
                              .penUnit = preferences.GetOutlineThicknessUnits(),
                              .resolution = rulerResolution(preferences),
                              .askForFile = &askForTileFile,
                              .clipboard = &tileOnClipboard,
                              .look = lookOf(document.version(), int(display::Quality::enhanced))};
  const document::Node* node = document.GetSelectionInfo().single();
  // Only a single object with a path gives the frame. Otherwise it keeps its default, also when
  // several objects are selected.
  if (node && node->path) subject.frame = {geometry::bounds(*node->path), node->transformation};
  return subject;
}

void addFillCommands(FrameCommands& map) {
  map.command(cmd::fillDialog, &askForFill)
      .command(cmd::noFill, [](CMainFrame&) { WTBItemsMgr().apply(Each<fills::Fill>::gone()); })
      .update(cmd::fillDialog, &updateFill)
      .update(cmd::noFill, &updateFill);
  // The general dialog and the removal of fills are registered above by hand, as they have no row
  // in the table.
  for (const auto& [command, kind] : dialogs)
    map.command(command, &askForFill).update(command, &updateFill);
}
