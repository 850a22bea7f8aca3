#include "module/app/MainWindowPlacement.h"

#include "base/IniFile.h"
#include "base/Log.h"
#include "module/app/WVGApp.h"

namespace {

constexpr auto section = "Main Window";

/// At least the title and a good part of the window must lie on the screen.
PixelRect fittedTo(const PixelRect& screen, PixelRect window) {
  const int width = std::min(window.width(), screen.width());
  const int height = std::min(window.height(), screen.height());
  window.left = std::clamp(window.left, screen.left, screen.right - width);
  window.top = std::clamp(window.top, screen.top, screen.bottom - height);
  return {window.left, window.top, window.left + width, window.top + height};
}

}  // namespace

void restoreMainWindow(CWnd& window, int showCommand) {
  const IniFile file(g_pVGApp->settingsFile());
  const auto read = [&file](const char* key) { return file.number(section, key, 0); };
  PixelRect place{read("Left"), read("Top"), 0, 0};
  place.right = place.left + read("Width");
  place.bottom = place.top + read("Height");

  const bool isSound = place.width() >= 200 && place.height() >= 150;
  const PixelRect screen =
      CWnd::GetWorkArea(isSound ? PixelPoint{place.left, place.top} : PixelPoint{});
  if (isSound) {
    window.MoveWindow(fittedTo(screen, place));
  } else {
    const int margin = screen.width() / 20;
    window.MoveWindow(screen.grown(-margin));
  }
  if (showCommand == SW_SHOWNORMAL && (read("Maximized") || !isSound))
    showCommand = SW_SHOWMAXIMIZED;
  window.ShowWindow(showCommand);
}

void rememberMainWindow(const CWnd& window) {
  const PixelRect place = window.GetNormalRect();
  IniFile file(g_pVGApp->settingsFile());
  file.setNumber(section, "Left", place.left);
  file.setNumber(section, "Top", place.top);
  file.setNumber(section, "Width", place.width());
  file.setNumber(section, "Height", place.height());
  file.setNumber(section, "Maximized", window.IsZoomed());
  // A place that is not remembered is no reason to keep the user from leaving.
  if (const Result saved = file.save(); !saved) logWarning(saved.reason());
}
