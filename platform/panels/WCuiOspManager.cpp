/*
 * Keeps the colour palettes that are open as bars of the main window and remembers them between
 * starts. The constructor opens those listed in the settings. Later changes go through
 * CreateNewOspBar, CloseOspBar, toggle and closeAll, which write the list anew, while open() alone
 * does not. Every bar is refreshed when palettes change.
 */
#include "panels/WCuiOspManager.h"

#include <algorithm>

#include "base/Answering.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "framework/WCmnUI_MDIFrameWnd.h"
#include "names/texts/panels.h"
#include "names/texts/tasks.h"

namespace fs = std::filesystem;

using panels::OpenPalette;
using panels::PaletteBar;

namespace {

constexpr auto key = "Open palettes";
constexpr auto countName = "Count";
// Limits both the bars that can be open and the entries read at the start.
constexpr std::int64_t mostBars = 32;

Settings settings() {
  return Settings(folders::settings() / "palettes.ini");
}

}  // namespace

WCuiOspManager::WCuiOspManager(WCmnUI_MDIFrameWnd& frame, std::unique_ptr<panels::ColourUser> user)
    : frame_(frame),
      user_(std::move(user)),
      changes_(panels::palettesChanged().listen([this] { RefreshOnScreenPalettes(); })) {
  const Settings last = settings();
  const std::optional<std::int64_t> count = last.number(key, countName);
  // A missing count means that no list was ever stored, so the standard palette opens. A stored
  // count of 0 means that the user closed them all.
  if (!count) (void)open(OpenPalette::standard().file());
  const fs::path& own = WClrPaletteMgr::Instance().ownFolder();
  for (int i = 0; i < std::min(count.value_or(0), mostBars); ++i) {
    // Entries count from 1. A bare name is sought in the own folder, while an absolute path
    // replaces that folder when joined.
    const fs::path file = own / last.text(key, std::to_string(i + 1)).value_or("");
    const Result opened = open(file);
    if (!opened) logWarning(opened.reason());
    // Files whose place does not answer are kept aside, so that remember() lists them again and
    // they can return at a later start. Those that fail otherwise drop out with the next save.
    if (opened.is(texts::tasksNoAnswer)) away_.push_back(file);
  }
}

PaletteBar* WCuiOspManager::barOf(const fs::path& file) {
  // Only the path that is asked for is normalised, so palettes have to hold theirs in that form.
  const auto found = std::ranges::find(bars_, file.lexically_normal(),
                                       [](const PaletteBar& bar) { return bar.palette().file(); });
  return found == bars_.end() ? nullptr : &*found;
}

Result WCuiOspManager::open(const fs::path& file) {
  // A palette that is open already counts as success and gets no second bar.
  if (barOf(file)) return {};
  if (std::ssize(bars_) >= mostBars) return Result::failure(texts::palettesTooMany);
  // Asked before the file is read, and with a failure of its own that the constructor tells from
  // the others.
  if (!isAnswering(file)) return Result::failure(texts::tasksNoAnswer);
  // The default palette mends itself.
  const OpenPalette standard = OpenPalette::standard();
  OpenPalette palette(file);
  if (!palette) {
    return Result::failure(
        filled(loadString(texts::palettesUnreadable), {file.filename().string()}));
  }
  PaletteBar& bar = bars_.emplace_back(std::move(palette), *user_);
  bar.Create(&frame_, {0, 0, PaletteBar::width, PaletteBar::width});
  frame_.addColumn(bar, PaletteBar::width);
  bar.refresh();
  return {};
}

Result WCuiOspManager::CreateNewOspBar(const fs::path& file) {
  const Result opened = open(file);
  if (opened) remember();
  return opened;
}

void WCuiOspManager::CloseOspBar(const fs::path& file) {
  // The bar is looked up once, before anything is removed. If none is open the pointer is null and
  // matches no bar.
  bars_.remove_if([closed = barOf(file)](const PaletteBar& bar) { return &bar == closed; });
  remember();
}

void WCuiOspManager::closeAll() {
  bars_.clear();
  // Otherwise the palettes that did not answer would come back at a later start.
  away_.clear();
  remember();
}

Result WCuiOspManager::toggle(const fs::path& file) {
  if (!barOf(file)) return CreateNewOspBar(file);
  CloseOspBar(file);
  return {};
}

void WCuiOspManager::RefreshOnScreenPalettes() {
  for (PaletteBar& bar : bars_) bar.refresh();
}

std::vector<fs::path> WCuiOspManager::files() const {
  std::vector<fs::path> all;
  for (const PaletteBar& bar : bars_) all.push_back(bar.palette().file());
  return all;
}

void WCuiOspManager::remember() const {
  Settings kept = settings();
  // Removes the old entries first: going from five palettes to three would otherwise leave numbers
  // 4 and 5 behind.
  kept.removeKey(key);
  const fs::path& own = WClrPaletteMgr::Instance().ownFolder();
  std::int64_t count = 0;
  std::vector<fs::path> all = files();
  all.insert(all.end(), away_.begin(), away_.end());
  // Colleagues who get these settings have that folder elsewhere.
  for (const fs::path& file : all) {
    // Palettes in the own folder are stored by name only, all others with their path, just as the
    // constructor joins them again.
    const fs::path& name = file.parent_path() == own ? file.filename() : file;
    kept.set(key, std::to_string(++count), name.string());
  }
  kept.set(key, countName, count);
  if (const Result saved = kept.save(); !saved) logWarning(saved.reason());
}
