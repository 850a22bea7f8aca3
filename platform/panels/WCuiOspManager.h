// The palettes at the edge of the main window. They come back with the next start.
#pragma once

#include <list>

#include "panels/PaletteBar.h"

class WCmnUI_MDIFrameWnd;

class WCuiOspManager {
 public:
  /// Opens those that were open the last time; at first the default palette.
  WCuiOspManager(WCmnUI_MDIFrameWnd& frame, std::unique_ptr<panels::ColourUser> user);

  /// Null when the palette is not shown.
  panels::PaletteBar* barOf(const std::filesystem::path& file);
  /// Nothing happens for one that is shown already.
  Result CreateNewOspBar(const std::filesystem::path& file);
  void CloseOspBar(const std::filesystem::path& file);
  void closeAll();
  Result toggle(const std::filesystem::path& file);
  void RefreshOnScreenPalettes();
  std::vector<std::filesystem::path> files() const;

 private:
  Result open(const std::filesystem::path& file);
  void remember() const;

  WCmnUI_MDIFrameWnd& frame_;
  std::unique_ptr<panels::ColourUser> user_;
  std::list<panels::PaletteBar> bars_;
  /// On machines that didn't answer at the start. They come back with one that does.
  std::vector<std::filesystem::path> away_;
  Subscription changes_;
};
