// Switches that belong to a drawing or to the program and change no objects.

#include "application/Desktop.h"
#include "document/DocumentData.h"
#include "module/app/AppCommands.h"
#include "module/app/WVGApp.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/WVGView.h"
#include "module/selection/SelectionRecords.h"
#include "names/commands.h"
#include "tools/base/Creation.h"

namespace {

/// A switch of the drawing.
template <auto get, auto set>
struct OfDrawing {
  // The getter and the setter are template arguments, so each pair makes a type of its own whose
  // functions fit the command map without further state.
  static void toggle(WVGDoc& document) {
    WPrefsDoc& preferences = *document.GetDocPrefs();
    (preferences.*set)(!(preferences.*get)());
  }
  static void update(WVGDoc& document, CCmdUI& ui) {
    ui.Enable();
    ui.SetCheck((document.GetDocPrefs()->*get)());
  }
};

/// A switch of the program that means something only in a drawing.
template <auto get, auto set>
struct OfProgram {
  // The drawing is not used, but the parameter must be there: add() registers switches of both
  // kinds with the same signature.
  static void toggle(WVGDoc&) {
    WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    (preferences.*set)(!(preferences.*get)());
  }
  static void update(WVGDoc&, CCmdUI& ui) {
    ui.Enable();
    ui.SetCheck((g_pVGApp->GetAppPrefs().*get)());
  }
};

using SnapToGrid = OfDrawing<&WPrefsDoc::GetSnapToGrid, &WPrefsDoc::SetSnapToGrid>;
using SnapToGuides = OfDrawing<&WPrefsDoc::GetSnapToGuide, &WPrefsDoc::SetSnapToGuide>;
using SnapToBleed = OfDrawing<&WPrefsDoc::GetSnapToBleed, &WPrefsDoc::SetSnapToBleed>;
using SnapToObjects = OfProgram<&WPrefsApp::GetSnapToObject, &WPrefsApp::SetSnapToObject>;
using Grid = OfDrawing<&WPrefsDoc::GetGridVisible, &WPrefsDoc::SetGridVisible>;
using Guides = OfDrawing<&WPrefsDoc::GetGuideVisible, &WPrefsDoc::SetGuideVisible>;
using PageBorder = OfDrawing<&WPrefsDoc::GetPageBorderVisible, &WPrefsDoc::SetPageBorderVisible>;
using PrintableArea =
    OfDrawing<&WPrefsDoc::GetPrintBorderVisible, &WPrefsDoc::SetPrintBorderVisible>;
using BleedArea = OfDrawing<&WPrefsDoc::GetBleedVisible, &WPrefsDoc::SetBleedVisible>;
using Overprints = OfProgram<&WPrefsApp::GetDispOverprint, &WPrefsApp::SetDispOverprint>;
using RoomForEffects = OfDrawing<&WPrefsDoc::GetAutoInflateBitmapsForEffects,
                                 &WPrefsDoc::SetAutoInflateBitmapsForEffects>;
using KeepRatio = OfProgram<&WPrefsApp::GetProportional, &WPrefsApp::SetProportional>;

// Switches that can be set while no drawing is open, too.

void toggleSnapping(WVGApp& app) {
  WPrefsApp& preferences = app.GetAppPrefs();
  preferences.SetGravityOn(!preferences.GetGravityOn());
  WVGView* const view = GetActiveVGView();
  // What the view has gathered for snapping must not outlive the switch. Turning it on needs no
  // reset, and without an active view there is nothing to clear.
  if (view && !preferences.GetGravityOn()) view->GetSnappingMgr().ResetSnappingData();
}

void toggleDynamicGuides(WVGApp& app) {
  WPrefsApp& preferences = app.GetAppPrefs();
  preferences.SetDynamicGuideOn(!preferences.GetDynamicGuideOn());
}

/// For what is only known of whole sheets.
template <class Switch>
void updateOnSheets(WVGDoc& document, CCmdUI& ui) {
  Switch::update(document, ui);
  // Must come after Switch::update, which enables the command unconditionally; the later call
  // decides.
  ui.Enable(areSheetsWhole(document.version().preferences()));
}

void toggleOverprints(WVGDoc& document) {
  Overprints::toggle(document);
  // The switch belongs to the program and changes nothing in the drawing, so its views have to be
  // told to show the difference.
  document.UpdateAllViews(nullptr);
}

// Reaches into two places: grid and guides are kept with the drawing, objects with the program, so
// the last one also takes effect in other drawings. Snapping to the bleed area is left as it is.
void snapToAll(WVGDoc& document, bool on) {
  document.GetDocPrefs()->SetSnapToGrid(on);
  document.GetDocPrefs()->SetSnapToGuide(on);
  g_pVGApp->GetAppPrefs().SetSnapToObject(on);
}

// Adds up the three switches that snapToAll sets: grid and objects on with guides off make 2. The
// limits 3 and 0 in addPreferenceCommands depend on this count, so another kind has to be added in
// all these places.
int snappedKinds(const WVGDoc& document) {
  const WPrefsDoc& preferences = document.version().preferences();
  return preferences.GetSnapToGrid() + preferences.GetSnapToGuide() +
         g_pVGApp->GetAppPrefs().GetSnapToObject();
}

// The page.

void turnPage(WVGDoc& document, UINT command) {
  tools::report(ApplyPropPageSize(
      document, {.changed = WPropPageSize::orientation, .isLandscape = command == cmd::landscape}));
}

void updateOrientation(WVGDoc& document, CCmdUI& ui) {
  const WPropPageSize& page = document.GetSelectionInfo().GetPropPageSize();
  // A square page looks the same either way, so neither command is offered.
  ui.Enable(page.width != page.height);
  // Compares two truths, so that one function serves both commands: for a landscape page the
  // landscape command gets true == true and is checked, the portrait one true == false and is not.
  ui.SetCheck(page.isLandscape == (ui.m_nID == cmd::landscape));
}

void choosePages(WVGDoc& document, UINT command) {
  g_pVGApp->GetAppPrefs().SetApplyToCurrentPage(command == cmd::sizeForThisPageOnly);
  // Which page's size is meant depends on this switch, as in pageSetupOf, so the selection info
  // has to be made anew.
  document.GetSelectionInfo().Invalidate();
}

void updatePages(WVGDoc&, CCmdUI& ui) {
  ui.Enable();
  ui.SetCheck(g_pVGApp->GetAppPrefs().GetApplyToCurrentPage() ==
              (ui.m_nID == cmd::sizeForThisPageOnly));
}

// Takes any type with a static toggle and update of these signatures. Switches that need more than
// that, such as the overprints, are registered by hand below.
template <class Switch>
void add(DocumentCommands& map, UINT command) {
  map.command(command, &Switch::toggle).update(command, &Switch::update);
}

}  // namespace

void addPreferenceCommands(DocumentCommands& map) {
  add<SnapToGrid>(map, cmd::snapToGrid);
  add<SnapToGuides>(map, cmd::snapToGuides);
  add<SnapToObjects>(map, cmd::snapToObjects);
  add<SnapToBleed>(map, cmd::snapToBleedArea);
  add<Grid>(map, cmd::showGrid);
  add<Guides>(map, cmd::showGuides);
  // Two commands work the same switch, so both show the same check.
  for (const UINT command : {cmd::showPageBorder, cmd::alsoShowPageBorder})
    add<PageBorder>(map, command);
  // Toggled like the others, but updated through updateOnSheets, which disables them where sheets
  // are not whole.
  map.command(cmd::showPrintableArea, &PrintableArea::toggle)
      .update(cmd::showPrintableArea, &updateOnSheets<PrintableArea>)
      .command(cmd::showBleedArea, &BleedArea::toggle)
      .update(cmd::showBleedArea, &updateOnSheets<BleedArea>)
      .command(cmd::showOverprints, &toggleOverprints)
      .update(cmd::showOverprints, &Overprints::update);
  add<KeepRatio>(map, cmd::keepAspectRatio);
  add<RoomForEffects>(map, cmd::makeRoomForEffects);
  // Each of the two is offered while it would still change something: with 2 of the 3 kinds on,
  // both are enabled.
  map.command(cmd::snapToAll, [](WVGDoc& document) { snapToAll(document, true); })
      .update(cmd::snapToAll,
              [](WVGDoc& document, CCmdUI& ui) { ui.Enable(snappedKinds(document) < 3); })
      .command(cmd::snapToNothing, [](WVGDoc& document) { snapToAll(document, false); })
      .update(cmd::snapToNothing,
              [](WVGDoc& document, CCmdUI& ui) { ui.Enable(snappedKinds(document) > 0); });
  for (const UINT command : {cmd::portrait, cmd::landscape}) {
    map.command(command, &turnPage).update(command, &updateOrientation);
  }
  for (const UINT command : {cmd::sameSizeForAllPages, cmd::sizeForThisPageOnly}) {
    map.command(command, &choosePages).update(command, &updatePages);
  }
}

// These go into the map of the program, whose handlers get the application and no drawing. A
// handler that needs a view has to ask for the active one and cope with null.
void addSnappingCommands(AppCommands& map) {
  map.command(cmd::snapping, &toggleSnapping)
      .update(cmd::snapping,
              [](WVGApp& app, CCmdUI& ui) {
                ui.Enable();
                ui.SetCheck(app.GetAppPrefs().GetGravityOn());
              })
      .command(cmd::dynamicGuides, &toggleDynamicGuides)
      .update(cmd::dynamicGuides, [](WVGApp& app, CCmdUI& ui) {
        // Enabled only with an active view, unlike snapping above, although the check is shown in
        // both cases.
        ui.Enable(GetActiveVGView() != nullptr);
        ui.SetCheck(app.GetAppPrefs().GetDynamicGuideOn());
      });
}
