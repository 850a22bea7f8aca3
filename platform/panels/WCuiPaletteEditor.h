// Changes the colours of palettes, their names and their order. OK writes all that were changed.
#pragma once

#include <filesystem>
#include <map>

#include "colour/WClrPaletteMgr.h"
#include "panels/BoundPage.h"
#include "panels/Palettes.h"
#include "panels/SwatchGrid.h"

class WCuiPaletteEditor : public panels::BoundPage {
 public:
  /// It begins with the default palette where the file is none of the known ones.
  explicit WCuiPaletteEditor(const std::filesystem::path& file = {});

 protected:
  void bind() override;
  void showRest() override;
  void OnOK() override;

 private:
  const std::filesystem::path& file() const { return palettes_[place_].file; }
  bool isFree() const { return !WClrPaletteMgr::Instance().IsFixedPalette(file()); }
  const colour::Palette& palette();
  std::vector<colour::PaletteEntry>& change();
  void bindButtons();
  void askForColour(bool isNew);
  void move(int way);
  void newPalette();

  std::vector<WClrPaletteMgr::Known> palettes_;
  /// Open as long as they are edited: so what others add to their files meanwhile is known.
  std::vector<panels::OpenPalette> open_;
  int place_ = 0;
  /// As they were read, and as the user has them now.
  std::map<std::filesystem::path, colour::Palette> before_, now_;
  int chosen_ = 0;
  panels::SwatchGrid swatches_;
};
