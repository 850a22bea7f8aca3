// A list of all palettes in a dialog, with the colours of the chosen one beside it.
#pragma once

#include "colour/WClrPaletteMgr.h"
#include "panels/SwatchGrid.h"

class CComboBox;

namespace panels {

class PaletteChooser {
 public:
  /// It begins with the palette that a colour came from, or else the one that was chosen last.
  explicit PaletteChooser(const colour::Colour& present, bool offersNone = false);

  SwatchGrid swatches;

  void attach(CWnd& dialog, int grid, CComboBox& list);
  int place() const { return place_; }
  const std::filesystem::path& file() const { return palettes_[place_].file; }
  void showPalette(int place);
  /// Makes it the chosen one; none is chosen where the palette lacks it.
  void mark(const colour::Colour& colour);

 private:
  void list();

  std::vector<WClrPaletteMgr::Known> palettes_;
  int place_ = 0;
  bool offersNone_;
};

}  // namespace panels
