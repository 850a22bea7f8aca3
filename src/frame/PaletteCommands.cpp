// Opening, closing, making and editing palettes, and colour management.

#include "base/Strings.h"
#include "colour/WAppColorInfo.h"
#include "module/app/AppCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/FrameCommands.h"
#include "module/frame/Palettes.h"
#include "panels/WCuiColorManagementDialog.h"
#include "panels/WCuiOspManager.h"
#include "panels/WCuiPaletteEditor.h"
#include "tools/base/Creation.h"

namespace {

constexpr UINT defaultPalette = 32822;
constexpr UINT animationPalette = 32836;
constexpr UINT ofSelection = 33714;
constexpr UINT ofDrawing = 33715;
constexpr UINT correctsForScreen = 32802;
constexpr UINT showsAsPrinted = 32804;

/// Commands, and the numbers of their palettes.
constexpr std::pair<UINT, int> numberedPalettes[] = {
    {32823, 7},  {32824, 5},  {32825, 8},  {32826, 35}, {32827, 2},  {32828, 33},
    {32829, 1},  {32831, 25}, {32838, 9},  {32839, 10}, {32840, 11}, {32841, 13},
    {33069, 23}, {33070, 36}, {33071, 37}, {33072, 2},  {33073, 34}, {33074, 30},
    {33075, 31}, {33076, 32}, {33079, 38}, {33080, 39}, {33081, 40}};

int PaletteIndexForCommand(UINT command) {
  const auto row = std::ranges::find(numberedPalettes, command, &std::pair<UINT, int>::first);
  return row == std::end(numberedPalettes) ? 0 : row->second;
}

/// Empty for a number for which no palette comes with the program.
std::filesystem::path fileOf(UINT command) {
  const WClrPaletteMgr& palettes = WClrPaletteMgr::Instance();
  if (command == defaultPalette) return palettes.ownFolder() / "nubixplx.npl";
  if (command == animationPalette) return palettes.ownFolder() / "nubixpnt.npl";
  return palettes.GetFixedPaletteFileName(PaletteIndexForCommand(command));
}

void togglePalette(CMainFrame& frame, UINT command) {
  tools::report(frame.GetOspManager().toggle(fileOf(command)));
}

void updatePalette(CMainFrame& frame, CCmdUI& ui) {
  const std::filesystem::path file = fileOf(ui.m_nID);
  ui.Enable(!file.empty());
  ui.SetCheck(frame.GetOspManager().barOf(file) != nullptr);
}

void openPalette(CMainFrame& frame) {
  if (const auto file = panels::askForPaletteToOpen()) {
    tools::report(frame.GetOspManager().CreateNewOspBar(*file));
  }
}

void createPalette(CMainFrame& frame, UINT command) {
  const WVGDoc& document = *GetActiveVGDoc();
  const document::Version& version = document.version();
  const auto& selected = document.selection().ids();
  std::vector<document::NodeId> nodes(selected.begin(), selected.end());
  if (command == ofDrawing) {
    nodes = {version.masterPage().id};
    for (const document::Node* page : version.pages()) nodes.push_back(page->id);
  }
  colour::Palette palette{{}, coloursBelow(version, nodes)};
  if (palette.entries.empty()) {
    return tools::report(Result::failure(loadString("palettes.no-colours")));
  }
  const auto file =
      panels::askForNewPalette(std::filesystem::path(document.GetTitle()).stem().string());
  if (!file) return;
  palette.name = file->stem().string();
  const Result saved = panels::savePalette(*file, palette);
  tools::report(saved ? frame.GetOspManager().CreateNewOspBar(*file) : saved);
}

void updateCreatePalette(CMainFrame&, CCmdUI& ui) {
  const WVGDoc* document = GetActiveVGDoc();
  const auto isPainted = [document](const document::Node* page) {
    return !document->version().paintedBox(*page).isEmpty();
  };
  updateCommandEnable(
      ui, document && (ui.m_nID == ofSelection
                           ? !document->selection().isEmpty()
                           : std::ranges::any_of(document->version().pages(), isPainted)));
}

void manageColours(CMainFrame&) {
  WCuiColorManagementDialog(g_pVGApp->GetAppColorInfo()).DoModal();
  OnColorManagementChanged();
}

int kindOfSwitch(UINT command) {
  return command == correctsForScreen ? 1 : 2;
}

void toggleSwitch(CMainFrame&, UINT command) {
  WAppColorInfo& colours = g_pVGApp->GetAppColorInfo();
  const int kind = kindOfSwitch(command);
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
  for (const UINT command : {defaultPalette, animationPalette}) {
    map.command(command, &togglePalette).update(command, &updatePalette);
  }
  for (const auto& [command, number] : numberedPalettes) {
    map.command(command, &togglePalette).update(command, &updatePalette);
  }
  for (const UINT command : {ofSelection, ofDrawing}) {
    map.command(command, &createPalette).update(command, &updateCreatePalette);
  }
  for (const UINT command : {correctsForScreen, showsAsPrinted}) {
    map.command(command, &toggleSwitch).update(command, &updateSwitch);
  }
  map.command(32833, &openPalette)
      .command(32821, [](CMainFrame& frame) { frame.GetOspManager().closeAll(); })
      .update(32821, [](CMainFrame& frame,
                        CCmdUI& ui) { ui.Enable(!frame.GetOspManager().files().empty()); })
      .command(32772, [](CMainFrame&) { WCuiPaletteEditor().DoModal(); })
      .command(32805, &manageColours)
      .update(32805, [](CMainFrame&, CCmdUI& ui) { updateCommandEnable(ui, GetActiveVGDoc()); });
}
