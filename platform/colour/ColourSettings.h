// What the user has chosen about colours: profiles, what the screen shows, and how files are
// treated.
#pragma once

#include <array>
#include <filesystem>
#include <optional>
#include <string>

#include "colour/Conversion.h"
#include "colour/ProfileCatalogue.h"

namespace colour {

/// The numbers stand in macros.
enum class ScreenTarget {
  plain = 0,              ///< colours go to the screen as they are
  screen = 1,             ///< through the screen's profile
  print = 2,              ///< as they will come out of the press or the printer
  printWithWarnings = 3,  ///< the same, with marks where a colour is out of reach
};

struct ColourSettings {
  /// The profile file of each device; empty for the generic one, which needs none.
  std::array<std::filesystem::path, deviceCount> profiles;

  /// Inks are those of the press's profile; without it they follow plain formulas.
  bool usesPress = false;
  bool usesPrinter = false;
  /// The printer imitates the press.
  bool printerShowsPress = false;
  /// Pictures from a scanner go through its profile.
  bool correctsScans = false;

  ScreenTarget target = ScreenTarget::plain;
  /// What is imitated on the screen: the press, or else the printer.
  bool targetIsPress = true;
  Colour warning = Colour::rgb(0, 255, 0);
  int warningStrength = 255;

  /// None leaves it to the program.
  std::optional<Intent> intent = Intent::relative;
  bool matchesBlack = true;
  /// For macros alone, which find it as they left it.
  bool macroSwitch = false;

  /// Whether profiles that come with files count, and which ones stand in: for pictures without
  /// one, and for what they are converted to.
  bool importsProfiles = true;
  std::array<std::string, 2> importProfiles;
  int lastImportProfile = 0;

  /// Whether files are written with a profile: the drawing's own, or else the named one.
  bool exportsProfiles = true;
  bool exportsOwnProfile = true;
  std::string exportProfile;

  friend bool operator==(const ColourSettings&, const ColourSettings&) = default;
};

}  // namespace colour
