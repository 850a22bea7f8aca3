/*
 * Keeps the colour settings, the settings file and the conversions built from them in step. make()
 * builds conversions from settings without touching the object; take() adopts settings only after
 * that has worked, then writes them. change(), the switches and applyStyle() all go through
 * take(). A style is a full set of settings in a section of its own, written and read by the same
 * visit() as the current ones.
 */
#include "colour/WAppColorInfo.h"

#include <charconv>

#include "base/Settings.h"
#include "colour/ColourText.h"
#include "colour/ScreenConversion.h"

namespace fs = std::filesystem;

using colour::Colour;
using colour::ColourSettings;
using colour::Device;
using colour::Model;
using colour::ProfilePtr;
using colour::ScreenTarget;

namespace {

constexpr std::string_view section = "Colours";
// The space at the end belongs to the prefix; the encoded name of the style follows it.
constexpr std::string_view styleSection = "Colour style ";
constexpr std::string_view styleKey = "Style";
/// How files name an intent that is left to the program.
constexpr int intentOfProgram = 4;

fs::path& profileOf(ColourSettings& settings, Device device) {
  return settings.profiles[static_cast<std::size_t>(device)];
}

/// Names every setting once, for writing as well as for reading.
template <class Visitor>
void visit(ColourSettings& s, Visitor visitor) {
  // The type of each field picks the overload in Writer or Reader, so a field of a new kind may
  // need one in both. The keys stand in users' files: if one is renamed, its old value is no
  // longer found.
  visitor("Screen profile", profileOf(s, Device::screen));
  visitor("Press profile", profileOf(s, Device::press));
  visitor("Printer profile", profileOf(s, Device::printer));
  visitor("Scanner profile", profileOf(s, Device::scanner));
  visitor("Drawing profile", profileOf(s, Device::drawing));
  visitor("Uses press", s.usesPress);
  visitor("Uses printer", s.usesPrinter);
  visitor("Printer shows press", s.printerShowsPress);
  visitor("Corrects scans", s.correctsScans);
  visitor("Screen shows", s.target);
  visitor("Target is press", s.targetIsPress);
  visitor("Warning", s.warning);
  visitor("Warning strength", s.warningStrength);
  visitor("Intent", s.intent);
  visitor("Matches black", s.matchesBlack);
  visitor("Macro switch", s.macroSwitch);
  visitor("Imports profiles", s.importsProfiles);
  visitor("Import profile 0", s.importProfiles[0]);
  visitor("Import profile 1", s.importProfiles[1]);
  visitor("Last import profile", s.lastImportProfile);
  visitor("Exports profiles", s.exportsProfiles);
  visitor("Exports own profile", s.exportsOwnProfile);
  visitor("Export profile", s.exportProfile);
}

class Writer {
 public:
  Writer(IniFile& file, std::string section, const fs::path& ownProfiles)
      : file_(file), section_(std::move(section)), ownProfiles_(ownProfiles) {}

  /// Colleagues who get these settings have that folder elsewhere.
  void operator()(std::string_view key, const fs::path& value) {
    // A file directly in the own folder is written as "press.icc", one elsewhere or in a subfolder
    // with its whole path. Reader undoes both.
    write(key, (value.parent_path() == ownProfiles_ ? value.filename() : value).string());
  }
  void operator()(std::string_view key, const std::string& value) { write(key, value); }
  void operator()(std::string_view key, const Colour& value) { write(key, toText(value)); }
  void operator()(std::string_view key, std::optional<colour::Intent> value) {
    (*this)(key, value ? static_cast<int>(*value) : intentOfProgram);
  }
  // Takes whatever has no overload above: whole numbers, switches and enumerations.
  template <class Number>
  void operator()(std::string_view key, Number value) {
    file_.setNumber(section_, key, static_cast<int>(value));
  }

 private:
  void write(std::string_view key, std::string_view text) {
    file_.set(section_, key, encodeSetting(text));
  }

  IniFile& file_;
  std::string section_;
  // Only a reference, so the catalogue's folder has to outlive the visitor.
  const fs::path& ownProfiles_;
};

/// Leaves a setting as it is where the file has none, or one out of range.
class Reader {
 public:
  Reader(const IniFile& file, std::string section, const fs::path& ownProfiles)
      : file_(file), section_(std::move(section)), ownProfiles_(ownProfiles) {}

  void operator()(std::string_view key, fs::path& value) {
    // A bare name lands in the own folder, while an absolute path on the right of the slash
    // replaces the left side. An empty text has to stay empty, or it would become the folder
    // itself.
    if (const auto text = read(key)) value = text->empty() ? fs::path() : ownProfiles_ / *text;
  }
  void operator()(std::string_view key, std::string& value) {
    if (const auto text = read(key)) value = *text;
  }
  void operator()(std::string_view key, Colour& value) {
    const auto text = read(key);
    // A text that gives no colour leaves the value as it was.
    if (const Colour colour = text ? colour::fromText(*text) : Colour(); !colour.isNone()) {
      value = colour;
    }
  }
  void operator()(std::string_view key, bool& value) { value = number(key, value, 1) != 0; }
  void operator()(std::string_view key, int& value) { value = number(key, value, 255); }
  void operator()(std::string_view key, ScreenTarget& value) {
    // The limit keeps the cast within the known targets; a further target needs a higher one.
    value = static_cast<ScreenTarget>(number(key, static_cast<int>(value), 3));
  }
  void operator()(std::string_view key, std::optional<colour::Intent>& value) {
    // An empty intent takes part as 4, so that it can be the fallback too. If it is empty and the
    // file says 7, number() returns 4 and it stays empty; if the file says 1, it becomes the
    // intent with that number.
    const int before = value ? static_cast<int>(*value) : intentOfProgram;
    const int intent = number(key, before, intentOfProgram);
    value.reset();
    if (intent != intentOfProgram) value = static_cast<colour::Intent>(intent);
  }

 private:
  std::optional<std::string> read(std::string_view key) const {
    const auto text = file_.value(section_, key);
    return text ? std::optional(decodeSetting(*text)) : std::nullopt;
  }
  // The fallback serves for a missing number and for one out of range: with 200 set and a limit of
  // 255, a 300 in the file leaves 200.
  int number(std::string_view key, int fallback, int most) const {
    const int value = file_.number(section_, key, fallback);
    return value < 0 || value > most ? fallback : value;
  }

  const IniFile& file_;
  std::string section_;
  const fs::path& ownProfiles_;
};

std::string sectionOf(std::string_view style) {
  return std::string(styleSection) + encodeSetting(style);
}

// No file is a success with a null profile, so that a device without a profile differs from one
// whose file cannot be read.
Outcome<ProfilePtr> load(const fs::path& file) {
  return file.empty() ? Outcome<ProfilePtr>(ProfilePtr())
                      : colour::Profile::readFile(file.string());
}

}  // namespace

WAppColorInfo::WAppColorInfo(const fs::path& file, colour::ProfileCatalogue catalogue)
    : file_(file), catalogue_(std::move(catalogue)) {
  // Starts from the defaults in settings_ and replaces what the file tells.
  visit(settings_, Reader(file_, std::string(section), catalogue_.ownFolder()));
  currentStyle_ = decodeSetting(file_.value(section, styleKey, ""));
  for (fs::path& profile : settings_.profiles) {
    // Each profile is tried alone, so one lost file does not cost the others. Only the settings in
    // memory change here; the file keeps the path until the next write.
    if (!load(profile).ok()) profile.clear();
  }
  auto made = make(settings_);
  if (!made) {
    // Profiles that can be read one by one may still not give a conversion together. Then all of
    // them are dropped and the rest of the settings is kept.
    settings_.profiles = {};
    made = make(settings_);
  }
  conversion_ = made->conversion;
  screen_ = made->screen;
  unwarned_ = made->unwarned;
}

Outcome<WAppColorInfo::Made> WAppColorInfo::make(const ColourSettings& settings) {
  std::array<ProfilePtr, colour::deviceCount> profiles;
  // Loads the profiles of all devices, also of those not in use, so a single unreadable file makes
  // the settings fail.
  for (std::size_t i = 0; i < profiles.size(); ++i) {
    const auto profile = load(settings.profiles[i]);
    if (!profile) return profile.result();
    profiles[i] = *profile;
  }
  const auto of = [&](Device device) { return profiles[static_cast<std::size_t>(device)]; };

  // The press counts only if it is in use, and an empty intent becomes the default one of
  // WorkingSpace.
  const colour::WorkingSpace space{
      of(Device::drawing), settings.usesPress ? of(Device::press) : nullptr,
      settings.intent.value_or(colour::WorkingSpace().intent), settings.matchesBlack};
  // What most users have is there already.
  const auto conversion = space == colour::WorkingSpace() ? Outcome(colour::Conversion::plain())
                                                          : colour::Conversion::make(space);
  if (!conversion) return conversion.result();

  Made made{*conversion, nullptr, nullptr};
  // For the plain target both screen conversions stay null, and the pixels are shown as they are.
  if (settings.target != ScreenTarget::plain) {
    colour::ScreenSetup setup;
    setup.screen = of(Device::screen);
    if (settings.target != ScreenTarget::screen) {
      // If that device has no profile, the proof is null and the result is that of the plain
      // screen.
      setup.proof = of(settings.targetIsPress ? Device::press : Device::printer);
    }
    // Both share one conversion unless warnings are wanted; then screen is built anew and unwarned
    // keeps the one without marks.
    made.screen = made.unwarned = screenConversion(space, setup);
    if (settings.target == ScreenTarget::printWithWarnings && made.unwarned) {
      setup.warning = settings.warning;
      setup.warningStrength = settings.warningStrength;
      made.screen = screenConversion(space, setup);
    }
  }
  return made;
}

// Everything that can fail in the building comes first, so a refusal leaves settings, conversions
// and file untouched. If only the saving fails, the failure is returned but the new settings are
// in force.
Result WAppColorInfo::take(const ColourSettings& settings, std::string_view style) {
  const auto made = make(settings);
  if (!made) return made.result();
  settings_ = settings;
  currentStyle_ = style;
  conversion_ = made->conversion;
  screen_ = made->screen;
  unwarned_ = made->unwarned;
  visit(settings_, Writer(file_, std::string(section), catalogue_.ownFolder()));
  file_.set(section, styleKey, encodeSetting(style));
  return file_.save();
}

Result WAppColorInfo::change(const ColourSettings& settings) {
  // Equal settings write nothing and keep the style's name. A real change clears it, because the
  // settings no longer match that style.
  return settings == settings_ ? Result() : take(settings, {});
}

// Without a press profile every colour passes, and so do spot and CMYK colours. Others are turned
// into ink, and the distance between the two decides.
bool WAppColorInfo::isPrintable(const Colour& colour) const {
  constexpr double barelySeen = 5;
  if (!conversion_->space().cmyk || colour.isNone() || colour.isSpot() || colour.isCmyk()) {
    return true;
  }
  const Colour ink = conversion_->convert(colour, Model::cmyk255);
  return conversion_->distance(colour, ink) <= barelySeen;
}

Colour WAppColorInfo::printable(const Colour& colour) const {
  if (isPrintable(colour)) return colour;
  // There and back: the trip through ink brings the colour into reach of the press, and the second
  // step returns it to the model it came in.
  return conversion_->convert(conversion_->convert(colour, Model::cmyk255), colour.model());
}

// Kind 1 asks about the screen, kind 2 about the print shown on it; other kinds get an empty
// answer.
WAppColorInfo::Switch WAppColorInfo::GetColorManagementSwitch(int kind) const {
  const auto has = [this](Device device) {
    return !settings_.profiles[static_cast<std::size_t>(device)].empty();
  };
  const bool showsPrint = settings_.target == ScreenTarget::print ||
                          settings_.target == ScreenTarget::printWithWarnings;
  // This is also on while a print is shown, since that goes through the screen profile too.
  if (kind == 1) return {has(Device::screen), settings_.target != ScreenTarget::plain};
  if (kind == 2) {
    return {has(settings_.targetIsPress ? Device::press : Device::printer), showsPrint};
  }
  return {};
}

// Both switches act on one target. While a print is shown, turning kind 1 on changes nothing, and
// turning it off ends the print as well. Turning kind 2 off goes back to the screen, not to plain;
// turning it on when it is on already keeps the warnings.
Result WAppColorInfo::SetColorManagementSwitch(int kind, bool on) {
  ColourSettings changed = settings_;
  const bool shows = GetColorManagementSwitch(2).isOn;
  if (kind == 1 && !(on && shows)) {
    changed.target = on ? ScreenTarget::screen : ScreenTarget::plain;
  } else if (kind == 2 && on != shows) {
    changed.target = on ? ScreenTarget::print : ScreenTarget::screen;
  }
  return change(changed);
}

std::vector<std::string> WAppColorInfo::styles() const {
  std::vector<std::string> names;
  for (const std::string& name : file_.sections()) {
    // Sections that do not begin with the prefix, such as that of the current settings, are no
    // styles.
    if (name.starts_with(styleSection)) {
      names.push_back(decodeSetting(std::string_view(name).substr(styleSection.size())));
    }
  }
  return names;
}

std::optional<ColourSettings> WAppColorInfo::style(std::string_view name) const {
  const std::string kept = sectionOf(name);
  // A section without keys counts as no style.
  if (file_.keys(kept).empty()) return std::nullopt;
  // Fresh defaults, not the current settings, fill what the section lacks, so a style gives the
  // same result whatever is in force.
  ColourSettings settings;
  visit(settings, Reader(file_, kept, catalogue_.ownFolder()));
  return settings;
}

Result WAppColorInfo::saveStyle(std::string_view name) {
  // An empty name stands for settings that follow no style.
  if (name.empty()) return Result::failure("A style needs a name.");
  // Overwrites a style of the same name. The settings in force do not change, so no conversion has
  // to be built.
  visit(settings_, Writer(file_, sectionOf(name), catalogue_.ownFolder()));
  currentStyle_ = name;
  file_.set(section, styleKey, encodeSetting(name));
  return file_.save();
}

Result WAppColorInfo::applyStyle(std::string_view name) {
  const auto settings = style(name);
  if (!settings) return Result::failure("There is no such style.");
  // If a profile of the style cannot be loaded, take() refuses it and the settings before it stay.
  return take(*settings, name);
}
