// All colour palettes that are open, delivered ones and the user's own. For the user's thread.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"
#include "colour/Conversion.h"
#include "colour/Palette.h"

/// Stands for an open palette and is never given twice; 0 for none. Any value may be asked about.
using PaletteID = int;

class WClrPaletteMgr {
 public:
  /// The answer where a palette has no such colour.
  static constexpr int kInvalidColorIndex = 0xFFFF;

  static WClrPaletteMgr& Instance();
  /// At the start of the program: that one begins anew, with the folders of the user.
  static void start();

  /// The user's palettes lie in `own`, those that come with the program in `delivered`.
  WClrPaletteMgr(std::filesystem::path own, std::filesystem::path delivered);

  /// A palette by its number: a delivered one, or 16 for the user's own colours. 0 where there is
  /// none of that number.
  PaletteID GetPaletteID(int number);
  /// A palette by its file or by its name. A file that is not there yet begins as the delivered one
  /// of that name.
  PaletteID GetPaletteID(std::string_view fileOrName);
  /// Closes a palette that was opened by file or name, once for each opening.
  void ReleasePaletteID(PaletteID palette);

  /// The palette at the edge of the window, to which new colours are added.
  PaletteID GetDefaultPalette();

  struct Known {
    std::string name;
    std::filesystem::path file;
  };
  /// All that can be offered: the default palette first, then those that are open, the user's and
  /// the delivered ones by their names.
  std::vector<Known> knownPalettes();
  /// Where the user's palettes lie.
  const std::filesystem::path& ownFolder() const { return own_; }
  bool IsValidPalette(PaletteID palette) const { return find(palette) != nullptr; }
  /// Whether the palettes of a number cannot be changed.
  bool IsFixedPalette(int number) const;
  bool IsFixedPalette(const std::filesystem::path& file) const;

  /// The number of a palette; 0 for those that have only a file.
  int GetPaletteType(PaletteID palette) const;
  std::string GetPaletteName(PaletteID palette) const;
  bool SetPaletteName(PaletteID palette, std::string_view name);
  std::string GetFixedPaletteName(int number) const;
  std::filesystem::path GetPaletteFileName(PaletteID palette) const;
  /// Empty where nothing is delivered for a number.
  std::filesystem::path GetFixedPaletteFileName(int number) const;

  int GetPaletteSize(PaletteID palette) const;
  /// No colour for places outside.
  colour::Colour GetPaletteColor(PaletteID palette, int index) const;
  std::string GetColorName(PaletteID palette, int index) const;

  /// The name under which any open palette knows a colour, the ink's own for spot colours.
  std::string GetColorName(const colour::Colour& colour) const;

  int GetColorIndex(PaletteID palette, const colour::Colour& colour) const;
  int GetColorIndex(PaletteID palette, std::string_view name) const;
  int FindClosestColor(PaletteID palette, const colour::Colour& colour,
                       const colour::Conversion& conversion) const;

  // All four refuse delivered palettes, places outside and colours that are none.
  bool AddColor(PaletteID palette, const colour::PaletteEntry& entry);
  bool InsertColor(PaletteID palette, int index, const colour::PaletteEntry& entry);
  bool ChangeColor(PaletteID palette, int index, const colour::PaletteEntry& entry);
  bool RemoveColor(PaletteID palette, int index);

  // The program may run twice: what others have added to the file meanwhile comes along.
  Result WritePalette(PaletteID palette);
  /// Whoever shows the palette of that file sees this one from now on.
  Result SavePalette(const std::filesystem::path& file, colour::Palette palette);
  /// The open palette stays what it is, but one that is open from that file becomes what was
  /// written. `withInks` false writes spot colours as process colours.
  Result WritePaletteAs(PaletteID palette, const std::filesystem::path& file, std::string_view name,
                        bool withInks = true);

 private:
  struct Open {
    colour::Palette content;
    std::filesystem::path file;
    int number = 0;
    int uses = 0;
    /// As this program has last read or written the file.
    colour::Palette there = content;
  };

  const Open* find(PaletteID palette) const;
  /// Null for delivered ones too.
  Open* findOwn(PaletteID palette);
  Open* findOpen(const std::filesystem::path& file);
  PaletteID add(Open open);
  PaletteID openFile(const std::filesystem::path& file, int number);
  std::filesystem::path fileNamed(std::string_view name) const;

  std::filesystem::path own_;
  std::filesystem::path delivered_;
  std::map<PaletteID, Open> open_;
  PaletteID last_ = 0;
};
