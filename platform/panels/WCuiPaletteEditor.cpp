/*
 * Edits palettes in memory and writes them to their files only with OK. palette() reads a palette
 * when it is first needed, and change() hands out its working copy in now_, while before_ keeps
 * what was read. The bindings made in bind() go through these two, and showRest() sets the grid,
 * the sample and the buttons by place_, the palette, and chosen_, the colour in it. Edits of one
 * palette are kept while the user looks at another.
 */
#include "panels/WCuiPaletteEditor.h"

#include <algorithm>

#include "base/Strings.h"
#include "colour/Conversion.h"
#include "names/dialogs/PaletteEditor.h"
#include "names/texts/panels.h"
#include "panels/ColourDialog.h"
#include "panels/ColourNames.h"
#include "panels/Swatch.h"
#include "windows/Report.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CStatic.h"

namespace {

using colour::PaletteEntry;

using enum dialogs::PaletteEditor::Control;

/// Greys from dark to light, then the circle of hues.
auto orderOf(const PaletteEntry& entry) {
  // Less saturation than this counts as grey and gets the key -1, ahead of hues from 0 up. With
  // hue 200 and brightness 90, a saturation of 10 gives (-1, 90) and one of 40 gives (200, 90).
  constexpr int leastSaturation = 16;
  const colour::Colour hsb = swatches::conversion().convert(entry.colour, colour::Model::hsb);
  return std::pair(hsb[1] < leastSaturation ? -1 : hsb[0], hsb[2]);
}

}  // namespace

WCuiPaletteEditor::WCuiPaletteEditor(const std::filesystem::path& file)
    : BoundPage(dialogs::paletteEditor), palettes_(WClrPaletteMgr::Instance().knownPalettes()) {
  const auto found = std::ranges::find(palettes_, file, &WClrPaletteMgr::Known::file);
  if (found != palettes_.end()) place_ = int(found - palettes_.begin());
}

const colour::Palette& WCuiPaletteEditor::palette() {
  // Reads each file once; later calls find the working copy. The opened palette stays in open_,
  // and both maps start with the same content, so an untouched palette compares equal in OnOK().
  if (!now_.contains(file())) now_[file()] = before_[file()] = open_.emplace_back(file()).content();
  return now_[file()];
}

std::vector<PaletteEntry>& WCuiPaletteEditor::change() {
  // Has to come first: without it now_[file()] would make an empty palette for one not read yet,
  // and OK could write that over the file.
  palette();
  return now_[file()].entries;
}

void WCuiPaletteEditor::bind() {
  for (const auto& each : palettes_) GetDlgItem<CComboBox>(paletteList)->AddString(each.name);
  // The chosen place belongs to the palette that was shown before, and another one may be shorter,
  // so it starts again at 0.
  bindChoice(
      paletteList, [this] { return place_; },
      [this](int place) {
        place_ = place;
        chosen_ = 0;
      });
  swatches_.SubclassDlgItem(grid, *this);
  swatches_.onChoose = [this](int place) {
    chosen_ = place;
    show();
  };
  swatches_.onOpen = [this] {
    if (isFree()) SendMessage(WM_COMMAND, changeButton);
  };
  // Moves the colour by swapping neighbours, so those it passes keep their order: from 2 to 5
  // takes three swaps, and the colours at 3, 4 and 5 each go one place back. In a fixed palette
  // the loop doesn't start, and show() still runs.
  swatches_.onMove = [this](int place) {
    while (isFree() && chosen_ != place) move(place > chosen_ ? 1 : -1);
    show();
  };
  bindText(
      nameField,
      [this] { return palette().entries.empty() ? "" : palette().entries[chosen_].name; },
      [this](std::string name) {
        if (!change().empty()) change()[chosen_].name = std::move(name);
      });
  bindButtons();
}

void WCuiPaletteEditor::bindButtons() {
  bindButton(newButton, [this] { newPalette(); });
  bindButton(addButton, [this] { askForColour(true); });
  bindButton(changeButton, [this] { askForColour(false); });
  bindButton(removeButton, [this] {
    // showRest() keeps this button disabled while there are no colours, so there is one to erase.
    // The place stays, which chooses the next colour, or the new last one: of four with 3 chosen,
    // three remain and 2 is chosen. Once empty, it is 0.
    change().erase(change().begin() + chosen_);
    chosen_ = std::max(0, std::min(chosen_, int(change().size()) - 1));
  });
  bindButton(earlierButton, [this] { move(-1); });
  bindButton(laterButton, [this] { move(1); });
  bindButton(sortButton, [this] { std::ranges::stable_sort(change(), {}, &orderOf); });
}

void WCuiPaletteEditor::askForColour(bool isNew) {
  const colour::Colour now = change().empty() ? colour::Colour() : change()[chosen_].colour;
  // A new one is no other look of the same ink.
  ColourDialog dialog(isNew && now.ink() ? colour::Colour(now.ink()->look) : now);
  dialog.defineInk();
  if (dialog.DoModal() != IDOK) return;
  if (isNew) {
    // A new colour goes behind the chosen one, and is then chosen itself: with 2 chosen it is put
    // at 3. In an empty palette nothing is added and it goes to 0.
    chosen_ += !change().empty();
    change().emplace(change().begin() + chosen_);
  }
  // Only the colour is replaced, so an existing entry keeps its name.
  change()[chosen_].colour = dialog.colour;
}

// The caller makes sure that chosen_ + way is a place in the palette. The two buttons are disabled
// at the ends, and a drag steps only towards its target.
void WCuiPaletteEditor::move(int way) {
  std::swap(change()[chosen_], change()[chosen_ + way]);
  chosen_ += way;
}

void WCuiPaletteEditor::newPalette() {
  const auto chosen = panels::askForNewPalette(loadString(texts::palettesNewName));
  if (!chosen) return;
  const std::string name = chosen->stem().string();
  const auto known = std::ranges::find(palettes_, *chosen, &WClrPaletteMgr::Known::file);
  // Taken before push_back(), which makes the iterator invalid. For a file not known yet it is the
  // old size, just the place where the new palette is added.
  place_ = int(known - palettes_.begin());
  if (known == palettes_.end()) {
    palettes_.push_back({name, *chosen});
    GetDlgItem<CComboBox>(paletteList)->AddString(name);
  }
  now_[*chosen] = {name, {}};
  chosen_ = 0;
}

void WCuiPaletteEditor::showRest() {
  const int count = int(palette().entries.size());
  swatches_.setEntries(palette().entries);
  // chosen_ is 0 in an empty palette as well, so the grid is told -1 for no choice.
  swatches_.setChosen(count > 0 ? chosen_ : -1);
  const colour::Colour chosen = count > 0 ? palette().entries[chosen_].colour : colour::Colour();
  GetDlgItem<CStatic>(sample)->SetBitmap(swatches::ofColour(chosen, {48, 48}));
  SetDlgItemText(componentsLabel, panels::componentsOf(chosen));
  const bool isFree = this->isFree();
  SetDlgItemText(note, loadString(isFree ? texts::palettesDragHint : texts::palettesIsFixed));
  enableItem(addButton, isFree && std::size_t(count) < colour::largestPalette);
  for (const int id : {nameField, changeButton, removeButton, sortButton}) {
    enableItem(id, isFree && count > 0);
  }
  enableItem(earlierButton, isFree && chosen_ > 0);
  enableItem(laterButton, isFree && chosen_ + 1 < count);
}

void WCuiPaletteEditor::OnOK() {
  for (const auto& [path, changed] : now_) {
    if (changed == before_[path]) continue;
    if (!succeeds(panels::savePalette(path, changed))) return;
    // Noted after each file: if a later one fails, the dialog stays open, and the next OK doesn't
    // write this one again.
    before_[path] = changed;
  }
  BoundPage::OnOK();
}
