/*
 * Fills a list with the known palettes, ticks those shown as bars at the edge of the window, and
 * turns a changed tick into showing or closing a bar. list() rebuilds the rows when the palettes
 * change or when OnIdle() finds that the open bars are no longer those in shown_. OnTick() goes
 * the other way, from the ticks to the manager of the bars. Both take row i of the list to be
 * palettes_[i].
 */
#include "panels/WCuiPaletteBrowser.h"

#include <algorithm>

#include "framework/Docker.h"
#include "names/commands.h"
#include "names/dialogs/PaletteBrowser.h"
#include "panels/WCuiOspManager.h"
#include "panels/WCuiPaletteEditor.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CListBox.h"

namespace {

using enum dialogs::PaletteBrowser::Control;
// Buttons that are commands of the program.
constexpr std::pair<int, const char*> icons[] = {{cmd::openPalette, "document-open"},
                                                 {cmd::paletteFromSelection, "edit-select"},
                                                 {cmd::paletteFromDrawing, "all-pages"},
                                                 {editButton, "document-edit"}};

}  // namespace

const MessageMap& WCuiPaletteBrowser::GetMessageMap() const {
  static const auto map = MessageMapOf<WCuiPaletteBrowser>(CDialog::GetMessageMap())
                              .message(WM_IDLEUPDATECMDUI, &WCuiPaletteBrowser::OnIdle)
                              .control(LBN_CHECKCHANGE, paletteList, &WCuiPaletteBrowser::OnTick)
                              .control(LBN_DBLCLK, paletteList, &WCuiPaletteBrowser::OnEdit)
                              .command(editButton, &WCuiPaletteBrowser::OnEdit);
  return map;
}

bool WCuiPaletteBrowser::OnInitDialog() {
  for (const auto& [button, icon] : icons) GetDlgItem<CButton>(button)->SetIcon(icon);
  changes_ = panels::palettesChanged().listen([this] { list(); });
  list();
  return CDialog::OnInitDialog();
}

void WCuiPaletteBrowser::list() {
  palettes_ = WClrPaletteMgr::Instance().knownPalettes();
  shown_ = bars_.files();
  CListBox& box = *GetDlgItem<CListBox>(paletteList);
  const int chosen = box.GetCurSel();
  // Filling the rows sets ticks too; with this flag OnTick() ignores any notice of them instead of
  // toggling bars from a half-filled list.
  isListing_ = true;
  box.ResetContent();
  for (const auto& [name, file] : palettes_) {
    box.SetCheck(box.AddString(name), bars_.barOf(file) != nullptr);
  }
  // With no row chosen, GetCurSel() gives -1, which becomes row 0; a choice beyond a list that got
  // shorter moves to the last row.
  box.SetCurSel(std::clamp(chosen, 0, box.GetCount() - 1));
  isListing_ = false;
}

void WCuiPaletteBrowser::OnIdle() {
  if (shown_ != bars_.files()) list();
  UpdateDialogControls();
}

void WCuiPaletteBrowser::OnTick() {
  if (isListing_) return;
  const CListBox& box = *GetDlgItem<CListBox>(paletteList);
  for (int i = 0; i < box.GetCount(); ++i) {
    // The notice doesn't say which row it is about, so the first row whose tick disagrees with its
    // bar is taken for the changed one.
    if (box.GetCheck(i) == (bars_.barOf(palettes_[i].file) != nullptr)) continue;
    // After a failure shown_ holds just the refused file, so that it differs from files() and
    // OnIdle() lists again.
    const Result toggled = bars_.toggle(palettes_[i].file);
    // The next idle turn takes the tick back.
    shown_ = toggled ? bars_.files() : std::vector{palettes_[i].file};
    if (!toggled) AfxMessageBox(toggled.reason(), MB_OK | MB_ICONEXCLAMATION);
    return;
  }
}

void WCuiPaletteBrowser::OnEdit() {
  const int chosen = GetDlgItem<CListBox>(paletteList)->GetCurSel();
  if (chosen >= 0) WCuiPaletteEditor(palettes_[chosen].file).DoModal();
}
