/*
 * Keeps places and last pages in an ini file, with a section for each name. Every access opens the
 * file anew, so a path given to keepIn counts from the next call on. The switch "Remember" governs
 * reading and writing alike.
 */
#include "windows/dialogs/WindowPositions.h"

#include "base/Folders.h"
#include "base/IniFile.h"
#include "base/Log.h"
#include "windows/CWnd.h"

namespace windowPositions {

namespace {

constexpr auto general = "General";

std::filesystem::path elsewhere;

std::filesystem::path file() {
  return elsewhere.empty() ? folders::settings() / "windows.ini" : elsewhere;
}

void save(IniFile& changed) {
  // A place that is not remembered is no reason to keep the user from his work.
  if (const Result saved = changed.save(); !saved) logWarning(saved.reason());
}

}  // namespace

bool restore(CWnd& window, const std::string& name) {
  const IniFile known(file());
  // A section that is missing or has no width above 0 counts as unknown.
  if (!isEnabled() || known.number(name, "Width", 0) <= 0) return false;
  const auto read = [&](const char* key) { return known.number(name, key, 0); };
  const int left = read("Left"), top = read("Top");
  // Sizes are stored, not edges: Left 100 and Width 300 give a right edge of 400.
  window.MoveWindow(CWnd::onScreen({left, top, left + read("Width"), top + read("Height")}));
  return true;
}

void remember(const CWnd& window, const std::string& name, int page) {
  if (!isEnabled()) return;
  IniFile known(file());
  const PixelRect place = window.GetNormalRect();
  known.setNumber(name, "Left", place.left);
  known.setNumber(name, "Top", place.top);
  known.setNumber(name, "Width", place.width());
  known.setNumber(name, "Height", place.height());
  // Without a page, one that was stored earlier stays.
  if (page >= 0) known.setNumber(name, "Page", page);
  save(known);
}

int lastPage(const std::string& name) {
  return isEnabled() ? IniFile(file()).number(name, "Page", -1) : -1;
}

bool isEnabled() {
  // Remembering is on until the user turns it off.
  return IniFile(file()).number(general, "Remember", 1) != 0;
}

void enable(bool on) {
  IniFile known(file());
  known.setNumber(general, "Remember", on);
  save(known);
}

void keepIn(std::filesystem::path path) {
  elsewhere = std::move(path);
}

}  // namespace windowPositions
