// Switches that belong to a drawing or to the program and change no objects.

#include "application/Desktop.h"
#include "document/DocumentData.h"
#include "module/app/WVGApp.h"
#include "module/docview/DocumentCommands.h"
#include "module/selection/SelectionRecords.h"
#include "tools/base/Creation.h"

namespace {

/// A switch of the drawing.
template <auto get, auto set>
struct OfDrawing {
  static void toggle(WVGDoc& document) {
    WPrefsDoc& preferences = *document.GetDocPrefs();
    (preferences.*set)(!(preferences.*get)());
  }
  static void update(WVGDoc& document, CCmdUI& ui) {
    ui.Enable();
    ui.SetCheck((document.GetDocPrefs()->*get)());
  }
};

/// A switch of the program.
template <auto get, auto set>
struct OfProgram {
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
using SnapToObjects = OfProgram<&WPrefsApp::GetSnapToObject, &WPrefsApp::SetSnapToObject>;
using Snapping = OfProgram<&WPrefsApp::GetGravityOn, &WPrefsApp::SetGravityOn>;
using DynamicGuides = OfProgram<&WPrefsApp::GetDynamicGuideOn, &WPrefsApp::SetDynamicGuideOn>;
using Grid = OfDrawing<&WPrefsDoc::GetGridVisible, &WPrefsDoc::SetGridVisible>;
using Guides = OfDrawing<&WPrefsDoc::GetGuideVisible, &WPrefsDoc::SetGuideVisible>;
using PageBorder = OfDrawing<&WPrefsDoc::GetPageBorderVisible, &WPrefsDoc::SetPageBorderVisible>;
using PrintableArea =
    OfDrawing<&WPrefsDoc::GetPrintBorderVisible, &WPrefsDoc::SetPrintBorderVisible>;
using BleedArea = OfDrawing<&WPrefsDoc::GetBleedVisible, &WPrefsDoc::SetBleedVisible>;
using Overprints = OfProgram<&WPrefsApp::GetDispOverprint, &WPrefsApp::SetDispOverprint>;
using KeepRatio = OfProgram<&WPrefsApp::GetProportional, &WPrefsApp::SetProportional>;

/// For what is only known of whole sheets.
template <class Switch>
void updateOnSheets(WVGDoc& document, CCmdUI& ui) {
  Switch::update(document, ui);
  ui.Enable(areSheetsWhole(document.version().preferences()));
}

void toggleOverprints(WVGDoc& document) {
  Overprints::toggle(document);
  document.UpdateAllViews(nullptr);
}

void snapToAll(WVGDoc& document, bool on) {
  document.GetDocPrefs()->SetSnapToGrid(on);
  document.GetDocPrefs()->SetSnapToGuide(on);
  g_pVGApp->GetAppPrefs().SetSnapToObject(on);
}

int snappedKinds(const WVGDoc& document) {
  const WPrefsDoc& preferences = document.version().preferences();
  return preferences.GetSnapToGrid() + preferences.GetSnapToGuide() +
         g_pVGApp->GetAppPrefs().GetSnapToObject();
}

// The page.

constexpr UINT portrait = 35980;
constexpr UINT landscape = 35981;
constexpr UINT forAllPages = 35656;
constexpr UINT forThisPage = 35657;

void turnPage(WVGDoc& document, UINT command) {
  tools::report(ApplyPropPageSize(
      document, {.changed = WPropPageSize::orientation, .isLandscape = command == landscape}));
}

void updateOrientation(WVGDoc& document, CCmdUI& ui) {
  const WPropPageSize& page = document.GetSelectionInfo().GetPropPageSize();
  ui.Enable(page.width != page.height);
  ui.SetCheck(page.isLandscape == (ui.m_nID == landscape));
}

void choosePages(WVGDoc&, UINT command) {
  g_pVGApp->GetAppPrefs().SetApplyToCurrentPage(command == forThisPage);
}

void updatePages(WVGDoc&, CCmdUI& ui) {
  ui.Enable();
  ui.SetCheck(g_pVGApp->GetAppPrefs().GetApplyToCurrentPage() == (ui.m_nID == forThisPage));
}

template <class Switch>
void add(DocumentCommands& map, UINT command) {
  map.command(command, &Switch::toggle).update(command, &Switch::update);
}

}  // namespace

void addPreferenceCommands(DocumentCommands& map) {
  add<SnapToGrid>(map, 34575);
  add<SnapToGuides>(map, 34576);
  add<SnapToObjects>(map, 34577);
  add<Snapping>(map, 33340);
  add<DynamicGuides>(map, 33351);
  add<Grid>(map, 33587);
  add<Guides>(map, 33588);
  for (const UINT command : {33724u, 34232u}) add<PageBorder>(map, command);
  map.command(33589, &PrintableArea::toggle)
      .update(33589, &updateOnSheets<PrintableArea>)
      .command(33598, &BleedArea::toggle)
      .update(33598, &updateOnSheets<BleedArea>)
      .command(33595, &toggleOverprints)
      .update(33595, &Overprints::update);
  add<KeepRatio>(map, 35953);
  map.command(34578, [](WVGDoc& document) { snapToAll(document, true); })
      .update(34578, [](WVGDoc& document, CCmdUI& ui) { ui.Enable(snappedKinds(document) < 3); })
      .command(34579, [](WVGDoc& document) { snapToAll(document, false); })
      .update(34579, [](WVGDoc& document, CCmdUI& ui) { ui.Enable(snappedKinds(document) > 0); });
  for (const UINT command : {portrait, landscape}) {
    map.command(command, &turnPage).update(command, &updateOrientation);
  }
  for (const UINT command : {forAllPages, forThisPage}) {
    map.command(command, &choosePages).update(command, &updatePages);
  }
}
