// The application's colours: the settings, and the conversions that follow from them. For the
// user's thread; the conversions that it gives are for any.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/IniFile.h"
#include "base/Result.h"
#include "colour/ColourSettings.h"
#include "colour/Conversion.h"

class WAppColorInfo {
 public:
  /// Settings and styles are kept in `file`. A profile that is gone is left out.
  WAppColorInfo(const std::filesystem::path& file, colour::ProfileCatalogue catalogue);

  const colour::ColourSettings& settings() const { return settings_; }
  /// Takes new settings over and keeps them; fails, and changes nothing, when a profile cannot be
  /// used.
  Result change(const colour::ColourSettings& settings);

  /// For all colours of drawings. Whoever works in another thread keeps the one it began with.
  const std::shared_ptr<const colour::Conversion>& conversion() const { return conversion_; }
  /// From painted pixels to the screen; null where nothing is to be done.
  const std::shared_ptr<const colour::PixelConversion>& screen() const { return screen_; }
  /// The same, but what cannot be printed is not marked.
  const std::shared_ptr<const colour::PixelConversion>& screenWithoutWarnings() const {
    return unwarned_;
  }

  /// Whether the press can print a colour as it looks on the screen. Inks always can be printed,
  /// and without a press everything counts as if it could.
  bool isPrintable(const colour::Colour& colour) const;
  /// The nearest colour that can be printed, in the same model.
  colour::Colour printable(const colour::Colour& colour) const;

  /// The switches of the menu: 1 corrects colours for the screen, 2 shows them as printed.
  struct Switch {
    bool isAvailable = false;
    bool isOn = false;
  };
  Switch GetColorManagementSwitch(int kind) const;
  Result SetColorManagementSwitch(int kind, bool on);

  colour::ProfileCatalogue& catalogue() { return catalogue_; }

  /// Settings under names that the user gave.
  std::vector<std::string> styles() const;
  std::optional<colour::ColourSettings> style(std::string_view name) const;
  Result saveStyle(std::string_view name);
  /// The style that the settings were last taken from; empty after any other change.
  const std::string& currentStyle() const { return currentStyle_; }
  Result applyStyle(std::string_view name);

 private:
  struct Made {
    std::shared_ptr<const colour::Conversion> conversion;
    std::shared_ptr<const colour::PixelConversion> screen, unwarned;
  };

  static Outcome<Made> make(const colour::ColourSettings& settings);
  Result take(const colour::ColourSettings& settings, std::string_view style);

  IniFile file_;
  colour::ProfileCatalogue catalogue_;
  colour::ColourSettings settings_;
  std::string currentStyle_;
  std::shared_ptr<const colour::Conversion> conversion_;
  std::shared_ptr<const colour::PixelConversion> screen_, unwarned_;
};
