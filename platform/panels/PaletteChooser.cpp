/*
 * Keeps a list of palettes and a grid of swatches in step. The constructor picks the first place,
 * attach() fills the controls, and from then on showPalette() swaps the colours. Places index
 * palettes_, so the names must keep its order.
 */
#include "panels/PaletteChooser.h"

#include <algorithm>

#include "panels/Palettes.h"
#include "windows/controls/CComboBox.h"

namespace panels {

namespace {

// Shared by all choosers while the program runs. If the search for it finds nothing, place_ stays
// 0.
std::filesystem::path chosenLast;

}  // namespace

PaletteChooser::PaletteChooser(const colour::Colour& present, bool offersNone)
    : palettes_(WClrPaletteMgr::Instance().knownPalettes()), offersNone_(offersNone) {
  const auto own = WClrPaletteMgr::Instance().GetFixedPaletteFileName(present.palette());
  const auto first =
      std::ranges::find(palettes_, own.empty() ? chosenLast : own, &WClrPaletteMgr::Known::file);
  if (first != palettes_.end()) place_ = int(first - palettes_.begin());
}

void PaletteChooser::attach(CWnd& dialog, int grid, CComboBox& names) {
  for (const auto& palette : palettes_) names.AddString(palette.name);
  swatches.SubclassDlgItem(grid, dialog);
  list();
}

void PaletteChooser::showPalette(int place) {
  place_ = place;
  chosenLast = file();
  list();
}

void PaletteChooser::list() {
  std::vector<colour::PaletteEntry> entries = OpenPalette(file()).content().entries;
  if (offersNone_) entries.emplace(entries.begin());
  swatches.setEntries(std::move(entries));
}

// The present choice is tested first: with the same colour at places 4 and 9 and 9 chosen, the
// mark stays at 9 and does not jump to 4.
void PaletteChooser::mark(const colour::Colour& colour) {
  const auto isIt = [&colour](const colour::PaletteEntry& entry) {
    return entry.colour == colour || isSame(entry.colour, colour);
  };
  const auto& entries = swatches.entries();
  // A palette may hold a colour twice.
  if (swatches.chosen() >= 0 && isIt(entries[swatches.chosen()])) return;
  const auto found = std::ranges::find_if(entries, isIt);
  swatches.setChosen(found == entries.end() ? -1 : int(found - entries.begin()));
}

}  // namespace panels
