/*
 * Wraps the palette manager's numbered palettes in an object that gives its number back when it
 * dies, and saves palettes and asks for their files. A save that succeeds is announced through
 * palettesChanged(), so that listeners can read the palette again.
 */
#include "panels/Palettes.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/panels.h"
#include "windows/CWinApp.h"
#include "windows/dialogs/CFileDialog.h"

namespace fs = std::filesystem;

namespace panels {

namespace {

WClrPaletteMgr& manager() {
  return WClrPaletteMgr::Instance();
}

std::optional<fs::path> askForFile(CFileDialog::For purpose, TextId title,
                                   const std::string& name) {
  // An error here is dropped on purpose: the dialog opens even if the folder could not be made.
  std::error_code none;
  fs::create_directories(manager().ownFolder(), none);
  CFileDialog dialog(purpose);
  dialog.title = loadString(title);
  dialog.folder = manager().ownFolder().string();
  dialog.fileName = name;
  dialog.types = {{loadString(texts::palettesFiles), "*.npl"}};
  if (dialog.DoModal() != IDOK) return std::nullopt;
  return dialog.GetPathName();
}

}  // namespace

OpenPalette::OpenPalette(const fs::path& file) : id_(manager().GetPaletteID(file.string())) {}

OpenPalette OpenPalette::standard() {
  return OpenPalette(manager().GetDefaultPalette());
}

OpenPalette::~OpenPalette() {
  // A moved-from object comes here with id 0, so the real id is released once, by its new owner.
  manager().ReleasePaletteID(id_);
}

fs::path OpenPalette::file() const {
  return manager().GetPaletteFileName(id_);
}

// The result is a copy and outlives the open palette, so a temporary OpenPalette is enough to read
// one.
colour::Palette OpenPalette::content() const {
  colour::Palette palette{manager().GetPaletteName(id_), {}};
  for (int i = 0; i < manager().GetPaletteSize(id_); ++i) {
    palette.entries.push_back({manager().GetPaletteColor(id_, i), manager().GetColorName(id_, i)});
  }
  return palette;
}

Result savePalette(const fs::path& file, const colour::Palette& palette) {
  if (manager().IsFixedPalette(file)) {
    return Result::failure(filled(loadString(texts::palettesFixed), {palette.name}));
  }
  // Listeners hear of a palette only once it is written; a failure returns before that.
  if (Result written = manager().SavePalette(file, palette); !written) return written;
  palettesChanged().tell();
  return {};
}

Event<>& palettesChanged() {
  // Made on first use, so listeners may register from anywhere, whatever the order of start-up.
  static Event<> changed;
  return changed;
}

std::optional<fs::path> askForPaletteToOpen() {
  return askForFile(CFileDialog::For::opening, texts::palettesOpenTitle, {});
}

std::optional<fs::path> askForNewPalette(const std::string& name) {
  return askForFile(CFileDialog::For::saving, texts::palettesNewTitle, name + ".npl");
}

}  // namespace panels
