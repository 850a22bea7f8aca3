// Palettes as dialogs and bars use them.
#pragma once

#include <filesystem>
#include <optional>

#include "base/Event.h"
#include "colour/WClrPaletteMgr.h"

namespace panels {

/// Keeps a palette open for as long as it lives.
class OpenPalette {
 public:
  explicit OpenPalette(const std::filesystem::path& file);
  /// The default palette.
  static OpenPalette standard();
  OpenPalette(OpenPalette&& other) noexcept : id_(std::exchange(other.id_, 0)) {}
  ~OpenPalette();

  /// False for a file that is no palette.
  explicit operator bool() const { return id_ != 0; }
  std::filesystem::path file() const;
  colour::Palette content() const;

 private:
  explicit OpenPalette(PaletteID id) : id_(id) {}

  PaletteID id_;
};

/// Writes a palette, which all that show it then show anew.
Result savePalette(const std::filesystem::path& file, const colour::Palette& palette);
/// Told after a palette was written.
Event<>& palettesChanged();

// Each is none when the user thinks better of it.
std::optional<std::filesystem::path> askForPaletteToOpen();
std::optional<std::filesystem::path> askForNewPalette(const std::string& name);

}  // namespace panels
