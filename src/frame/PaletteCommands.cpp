// Opening, closing, making and editing palettes, and colour management.

#include "base/Strings.h"
#include "colour/WAppColorInfo.h"
#include "module/app/AppCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/FrameCommands.h"
#include "module/frame/Palettes.h"
#include "module/selection/SelectionQuestions.h"
#include "names/commands.h"
#include "names/texts/panels.h"
#include "panels/WCuiColorManagementDialog.h"
#include "panels/WCuiOspManager.h"
#include "panels/WCuiPaletteEditor.h"
#include "tools/base/Creation.h"

namespace {

/// Commands, and the numbers of their palettes.
constexpr std::pair<UINT, int> numberedPalettes[] = {
    {cmd::processPalette, 7}, {cmd::palette5, 5},    {cmd::palette8, 8},   {cmd::palette35, 35},
    {cmd::palette2, 2},       {cmd::palette33, 33},  {cmd::palette1, 1},   {cmd::webPalette, 25},
    {cmd::palette9, 9},       {cmd::palette10, 10},  {cmd::palette11, 11}, {cmd::greyPalette, 13},
    {cmd::palette23, 23},     {cmd::inkPalette, 36}, {cmd::palette37, 37}, {cmd::alsoPalette2, 2},
    {cmd::palette34, 34},     {cmd::palette30, 30},  {cmd::palette31, 31}, {cmd::palette32, 32},
    {cmd::palette38, 38},     {cmd::palette39, 39},  {cmd::palette40, 40}};

// Takes the first row with this command, or 0 where there is none. Several commands may share a
// number, as palette2 and alsoPalette2 do, but a command may stand in only one row to have effect.
int PaletteIndexForCommand(UINT command) {
  const auto row = std::ranges::find(numberedPalettes, command, &std::pair<UINT, int>::first);
  return row == std::end(numberedPalettes) ? 0 : row->second;
}

/// Empty for a number for which no palette comes with the program.
std::filesystem::path fileOf(UINT command) {
  const WClrPaletteMgr& palettes = WClrPaletteMgr::Instance();
  // These two are known by file name and have no row in the table, so they must be caught before
  // the lookup, which would give them 0.
  if (command == cmd::defaultPalette) return palettes.ownFolder() / "nubixplx.npl";
  if (command == cmd::animationPalette) return palettes.ownFolder() / "nubixpnt.npl";
  return palettes.GetFixedPaletteFileName(PaletteIndexForCommand(command));
}

void togglePalette(CMainFrame& frame, UINT command) {
  tools::report(frame.GetOspManager().toggle(fileOf(command)));
}

void updatePalette(CMainFrame& frame, CCmdUI& ui) {
  const std::filesystem::path file = fileOf(ui.m_nID);
  ui.Enable(!file.empty());
  // The mark follows the file and not the command. Both commands for palette 2 are therefore
  // marked as soon as either has opened it, and either one closes it.
  ui.SetCheck(frame.GetOspManager().barOf(file) != nullptr);
}

void openPalette(CMainFrame& frame) {
  // Without a chosen file nothing is opened and nothing reported.
  if (const auto file = panels::askForPaletteToOpen()) {
    tools::report(frame.GetOspManager().CreateNewOspBar(*file));
  }
}

void createPalette(CMainFrame& frame, UINT command) {
  const WVGDoc& document = *GetActiveVGDoc();
  const document::Version& version = document.version();
  const auto& selected = document.selection().ids();
  std::vector<document::NodeId> nodes(selected.begin(), selected.end());
  // For the whole drawing the selection gathered above is thrown away and replaced by the master
  // page and then each page. As coloursBelow keeps the order of its nodes, colours of the master
  // page come first.
  if (command == cmd::paletteFromDrawing) {
    nodes = {version.masterPage().id};
    for (const document::Node* page : version.pages()) nodes.push_back(page->id);
  }
  colour::Palette palette{{}, coloursBelow(version, nodes)};
  // Checked before a file name is asked for, so that the user doesn't name a palette that would
  // have no entries.
  if (palette.entries.empty()) {
    return tools::report(Result::failure(texts::palettesNoColours));
  }
  // Suggests the title of the drawing without its extension: "plan.xyz" becomes "plan".
  const auto file =
      panels::askForNewPalette(std::filesystem::path(document.GetTitle()).stem().string());
  if (!file) return;
  // The palette is named after the file that the user chose in the end, not after the suggestion,
  // so this has to wait for the answer and come before saving.
  palette.name = file->stem().string();
  const Result saved = panels::savePalette(*file, palette);
  // The bar reads the palette from its file, so it is opened only once saving has succeeded;
  // otherwise the failure to save is what gets reported.
  tools::report(saved ? frame.GetOspManager().CreateNewOspBar(*file) : saved);
}

void updateCreatePalette(CMainFrame&, CCmdUI& ui) {
  const WVGDoc* document = GetActiveVGDoc();
  // The document is tested first, as these commands are also updated while no drawing is open.
  updateCommandEnable(ui, document && (ui.m_nID == cmd::paletteFromSelection
                                           ? !document->selection().isEmpty()
                                           : selection::drawingHasObjects(*document)));
}

void manageColours(CMainFrame&) {
  WCuiColorManagementDialog(g_pVGApp->GetAppColorInfo()).DoModal();
  // Runs however the dialog was closed, since its answer isn't looked at.
  OnColorManagementChanged();
}

// Everything but the first command counts as kind 2, so a third switch would need a case of its
// own here.
int kindOfSwitch(UINT command) {
  return command == cmd::correctColoursForScreen ? 1 : 2;
}

void toggleSwitch(CMainFrame&, UINT command) {
  WAppColorInfo& colours = g_pVGApp->GetAppColorInfo();
  const int kind = kindOfSwitch(command);
  // Sets the opposite of the state read at this moment; the menu's check mark plays no part in it.
  tools::report(
      colours.SetColorManagementSwitch(kind, !colours.GetColorManagementSwitch(kind).isOn));
  OnColorManagementChanged();
}

void updateSwitch(CMainFrame&, CCmdUI& ui) {
  const auto state = g_pVGApp->GetAppColorInfo().GetColorManagementSwitch(kindOfSwitch(ui.m_nID));
  ui.Enable(state.isAvailable);
  ui.SetCheck(state.isOn);
}

}  // namespace

void addPaletteCommands(FrameCommands& map) {
  for (const UINT command : {cmd::defaultPalette, cmd::animationPalette}) {
    map.command(command, &togglePalette).update(command, &updatePalette);
  }
  // The handlers find the number again by the id of the command, so a new row in the table is all
  // that a further numbered palette needs here.
  for (const auto& [command, number] : numberedPalettes) {
    map.command(command, &togglePalette).update(command, &updatePalette);
  }
  for (const UINT command : {cmd::paletteFromSelection, cmd::paletteFromDrawing}) {
    map.command(command, &createPalette).update(command, &updateCreatePalette);
  }
  for (const UINT command : {cmd::correctColoursForScreen, cmd::showColoursAsPrinted}) {
    map.command(command, &toggleSwitch).update(command, &updateSwitch);
  }
  map.command(cmd::openPalette, &openPalette)
      .command(cmd::closeAllPalettes, [](CMainFrame& frame) { frame.GetOspManager().closeAll(); })
      .update(
          cmd::closeAllPalettes,
          [](CMainFrame& frame, CCmdUI& ui) { ui.Enable(!frame.GetOspManager().files().empty()); })
      .command(cmd::editPalettes, [](CMainFrame&) { WCuiPaletteEditor().DoModal(); })
      .command(cmd::colourManagement, &manageColours)
      .update(cmd::colourManagement,
              [](CMainFrame&, CCmdUI& ui) { updateCommandEnable(ui, GetActiveVGDoc()); });
}
