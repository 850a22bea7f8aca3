// How the program treats colours, for macros: profiles, what the screen shows, and the styles under
// which the user keeps such settings. All objects show the settings of now.
#pragma once

#include "colour/WAppColorInfo.h"
#include "module/automation/coVGColor.h"

/// A profile of this machine, or the generic one that needs no file.
class coVGColorProfile : public com::Object {
 public:
  explicit coVGColorProfile(colour::Device device, std::filesystem::path file = {})
      : Object(type()), device_(device), file_(std::move(file)) {}
  static const com::Class& type();

  std::string name() const;
  /// Under which settings keep it.
  std::string identifier() const;
  std::string maker() const;
  /// 0 the screen, 1 the press, 2 the printer, 3 the scanner, 4 drawings.
  int device() const { return int(device_); }
  bool isGeneric() const { return file_.empty(); }
  bool isCurrent() const;
  void select();

 private:
  colour::Device device_;
  std::filesystem::path file_;
};

/// Those that serve for one device, without the generic one.
class coVGColorProfiles : public com::Object {
 public:
  explicit coVGColorProfiles(colour::Device device) : Object(type()), device_(device) {}
  static const com::Class& type();

  /// By place, counted from 1, or by name.
  ComPtr<coVGColorProfile> item(const VARIANT& index) const;
  int count() const;
  ComPtr<com::Items> each() const;
  int device() const { return int(device_); }
  /// No name means the generic one. Whether there is such a profile.
  bool selectByName(const std::string& name);
  /// Installs a profile and selects it. Whether that went well.
  bool addFromFile(const std::string& file);
  ComPtr<coVGColorProfile> generic() const { return makeCom<coVGColorProfile>(device_); }

 private:
  std::vector<colour::ProfileCatalogue::Entry> entries() const;

  colour::Device device_;
};

class coVGColorManager : public com::Object {
 public:
  using Settings = colour::ColourSettings;

  coVGColorManager() : Object(type()) {}
  static const com::Class& type();

  bool correctsScans() const { return settings().correctsScans; }
  void correctScans(bool on);
  bool usesPress() const { return settings().usesPress; }
  void usePress(bool on);
  bool usesPrinter() const { return settings().usesPrinter; }
  /// 0 without the printer's profile, 1 with it, 2 when the printer imitates the press.
  int printerMode() const;
  void setPrinterMode(int mode);
  bool printerShowsPress() const { return printerMode() == 2; }

  /// What the screen shows: 0 colours as they are, 1 as its profile wants them, 2 as the printer
  /// gives them, 3 as the press does.
  int target() const;
  void setTarget(int target);
  /// Whether it marks what cannot be printed.
  bool warns() const { return settings().target == colour::ScreenTarget::printWithWarnings; }
  void warn(bool on);
  ComPtr<coVGColor> warning();
  void setWarning(ComPtr<coVGColor> colour);
  int warningStrength() const { return settings().warningStrength; }
  void setWarningStrength(int strength);

  bool macroSwitch() const { return settings().macroSwitch; }
  void setMacroSwitch(bool on);
  bool matchesBlack() const { return settings().matchesBlack; }
  void matchBlack(bool on);
  /// Whether inks are those of a press's profile.
  bool hasPressInks() const;
  /// How colours out of reach are brought in: 0 to 3 as colour::Intent has it. 4 leaves that to the
  /// program.
  int intent() const;
  void setIntent(int intent);
  /// There is one way to convert colours.
  int extendedChoice() const { return 0; }
  void setExtendedChoice(int choice);
  bool hasExtendedChoice() const { return false; }

  ComPtr<coVGColorProfile> currentProfile(int device) const;
  ComPtr<coVGColorProfiles> profiles(int device) const;
  std::string genericProfileName(int device) const;

  // Profiles of files: 0 for none, 1 for that of the drawing or file, 2 for the one chosen here.

  int importLink() const;
  void setImportLink(int link);
  int exportLink() const;
  void setExportLink(int link);
  template <std::size_t kind>
  ComPtr<coVGColorProfile> importProfile() const {
    return profileOf(settings().importProfiles[kind]);
  }
  template <std::size_t kind>
  void setImportProfile(ComPtr<coVGColorProfile> profile);
  ComPtr<coVGColorProfile> exportProfile() const { return profileOf(settings().exportProfile); }
  void setExportProfile(ComPtr<coVGColorProfile> profile);

  int styleCount() const;
  std::string styleName(int index) const;
  bool hasStyle(const std::string& name) const;
  bool applyStyle(const std::string& name);
  bool saveStyle(const std::string& name);
  /// What the user reads where no style is in use.
  std::string unsavedStyleName() const;

 private:
  static const Settings& settings();
  static ComPtr<coVGColorProfile> profileOf(const std::string& identifier);
};
