/*
 * Lets macros read and change the colour settings of the whole program, choose a profile for each
 * device and use the saved styles. Reading goes straight to the application's settings. A change
 * of settings goes through changeSettings, which edits a copy, hands it back in one piece and then
 * tells the windows; applying a style takes another way and tells them itself. Press, printer and
 * screen target depend on each other, so their setters adjust the neighbours within the same
 * change. A profile object holds just a device and a file, and an empty file stands for the
 * generic profile.
 */
#include "module/automation/ColorManager.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "colour/ProfileNames.h"
#include "module/app/WVGApp.h"
#include "module/automation/Bound.h"
#include "module/automation/FillSource.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/Palettes.h"
#include "names/texts/macros.h"
#include "names/texts/panels.h"

using colour::ColourSettings;
using colour::Device;
using colour::genericIdentifier;
using colour::ScreenTarget;

namespace {

/// How macros name an intent that is left to the program.
constexpr int intentOfProgram = 4;

// A reference to the application's own object, so what is changed through it holds for the entire
// program.
WAppColorInfo& colours() {
  return g_pVGApp->GetAppColorInfo();
}

/// Windows follow at once, unless the macro has them wait.
void tellWindows() {
  if (!CZozivorDoc::s_bVBAOptimization) OnColorManagementChanged();
}
// The function passed in edits a copy, so if it throws, the settings in force stay untouched. A
// result equal to them ends the call: nothing is stored and no window is told. The windows come
// last, as they must find the new settings in place.
template <class Change>
void changeSettings(Change change) {
  ColourSettings changed = colours().settings();
  change(changed);
  if (changed == colours().settings()) return;
  need(colours().change(changed));
  tellWindows();
}

bool showsPrint(const ColourSettings& settings) {
  return settings.target == ScreenTarget::print ||
         settings.target == ScreenTarget::printWithWarnings;
}
/// The screen cannot imitate what is not used.
void stopShowing(ColourSettings& settings, bool press) {
  // The flag tells which output is no longer used: true for the press, false for the printer. A
  // screen that shows the other output, or no print at all, is left as it is.
  if (showsPrint(settings) && settings.targetIsPress == press)
    settings.target = ScreenTarget::plain;
}

Device deviceOf(int number) {
  // Checked before the cast, since the device serves as an index into the profiles of the
  // settings.
  needWithin("DeviceType", number, 0, int(colour::deviceCount) - 1);
  return Device(number);
}
// Returns a reference, so that a caller can write the new file into the copy that changeSettings
// gave it.
std::filesystem::path& currentFile(ColourSettings& settings, Device device) {
  return settings.profiles[std::size_t(device)];
}

/// What a file setting keeps; those are the profiles of drawings.
std::string identifierOf(const ComPtr<coVGColorProfile>& profile) {
  // No profile and a profile for another device give different errors, E_POINTER and E_FAIL.
  // Callers ask for the identifier before they start a change, so that neither error leaves one
  // half done.
  if (!profile) throw com::Error(E_POINTER);
  if (profile->device() != int(Device::drawing)) throw com::Error(E_FAIL);
  return profile->identifier();
}

}  // namespace

// ---- One profile

std::string coVGColorProfile::name() const {
  // Inks without a profile are told by plain formulas.
  const bool hasInks = device_ == Device::press || device_ == Device::printer;
  if (isGeneric()) return loadString(hasInks ? texts::profilesNone : texts::profilesGeneric);
  // A file that the catalogue does not list is named after itself: /a/b.c reads as b.
  const auto* const entry = colours().catalogue().find(device_, file_);
  return entry ? entry->name : file_.stem().string();
}
// The generic profile has no path to keep, so a fixed word stands for it; profileOf turns that
// word back into a profile.
std::string coVGColorProfile::identifier() const {
  return isGeneric() ? genericIdentifier : file_.string();
}
std::string coVGColorProfile::maker() const {
  const auto* const entry = colours().catalogue().find(device_, file_);
  return entry ? entry->maker : std::string();
}
// A generic profile is current when the setting for its device is empty, since both paths are
// empty then.
bool coVGColorProfile::isCurrent() const {
  return colours().settings().profiles[std::size_t(device_)] == file_;
}
// For the generic profile this writes an empty path, which clears the file chosen for the device.
void coVGColorProfile::select() {
  changeSettings([this](ColourSettings& settings) { currentFile(settings, device_) = file_; });
}

// ---- All of a device

std::vector<colour::ProfileCatalogue::Entry> coVGColorProfiles::entries() const {
  // The groups of the catalogue are strung together in their order. Item, count and each all rest
  // on this list, so a place means the same in each of them.
  std::vector<colour::ProfileCatalogue::Entry> all;
  for (const auto& group : colours().catalogue().groups(device_))
    all.insert(all.end(), group.begin(), group.end());
  return all;
}
ComPtr<coVGColorProfile> coVGColorProfiles::item(const VARIANT& index) const {
  const auto all = entries();
  if (index.type() == VT_BSTR) {
    const std::string name = index.toText();
    // Upper and lower case do not matter, and of several profiles with one name the first is
    // taken.
    for (const auto& each : all)
      if (equalsIgnoringCase(each.name, name)) return makeCom<coVGColorProfile>(device_, each.file);
    throw com::Error(E_INVALIDARG);
  }
  // Anything but text is converted to a 32-bit whole number first, so the macro need not pass
  // exactly that type.
  const auto place = index.to(VT_I4).as<std::int32_t>();
  needWithin("Index", place, 1, int(all.size()));
  return makeCom<coVGColorProfile>(device_, all[std::size_t(place - 1)].file);
}
int coVGColorProfiles::count() const {
  return int(entries().size());
}
ComPtr<com::Items> coVGColorProfiles::each() const {
  return com::itemsOf(
      entries(), [&](const auto& each) { return makeCom<coVGColorProfile>(device_, each.file); });
}
bool coVGColorProfiles::selectByName(const std::string& name) {
  if (name.empty()) {
    generic()->select();
    return true;
  }
  // An unknown name answers false and leaves the setting alone, where item raises an error.
  for (const auto& each : entries()) {
    if (!equalsIgnoringCase(each.name, name)) continue;
    makeCom<coVGColorProfile>(device_, each.file)->select();
    return true;
  }
  return false;
}
bool coVGColorProfiles::addFromFile(const std::string& file) {
  // The path that install gives back, not the one passed in, is what gets looked up and selected.
  // Without one nothing is selected.
  const auto installed = colours().catalogue().install(file);
  // One for another kind of device serves for nothing here.
  if (!installed || !colours().catalogue().find(device_, *installed)) return false;
  makeCom<coVGColorProfile>(device_, *installed)->select();
  return true;
}

// ---- Devices

const ColourSettings& coVGColorManager::settings() {
  return colours().settings();
}
void coVGColorManager::correctScans(bool on) {
  changeSettings([on](Settings& settings) { settings.correctsScans = on; });
}
void coVGColorManager::usePress(bool on) {
  changeSettings([on](Settings& settings) {
    settings.usesPress = on;
    if (on) return;
    // Without the press the screen cannot show it, and a printer that imitates it has nothing to
    // imitate. So in printer mode 2 the printer is switched off as well, and a screen that shows
    // the printer falls back to plain colours. In mode 1 the printer stays on.
    stopShowing(settings, true);
    if (!settings.usesPrinter || !settings.printerShowsPress) return;
    settings.usesPrinter = settings.printerShowsPress = false;
    stopShowing(settings, false);
  });
}
// The link to the press counts only while the printer's profile is in use; otherwise the mode is 0
// whatever the link says.
int coVGColorManager::printerMode() const {
  return !settings().usesPrinter ? 0 : settings().printerShowsPress ? 2 : 1;
}
void coVGColorManager::setPrinterMode(int mode) {
  changeSettings([mode](Settings& settings) {
    // Any number other than 1 and 2 switches the printer's profile off. Mode 2 needs the press and
    // turns it on, but going back to mode 1 or 0 does not turn the press off again.
    settings.usesPrinter = mode == 1 || mode == 2;
    settings.printerShowsPress = mode == 2;
    if (settings.printerShowsPress) settings.usesPress = true;
    if (!settings.usesPrinter) stopShowing(settings, false);
  });
}

// ---- The screen

int coVGColorManager::target() const {
  // Both print variants give the same number, so a macro reads 2 or 3 whether or not warnings are
  // on; warns tells the variants apart.
  return !showsPrint(settings()) ? int(settings().target) : settings().targetIsPress ? 3 : 2;
}
void coVGColorManager::setTarget(int target) {
  constexpr int printer = 2, press = 3;
  needWithin("TargetMode", target, 0, press);
  changeSettings([target](Settings& settings) {
    if (target < printer) {
      // 0 and 1 are the values of the enum itself. Which output was shown last stays stored, but
      // has no effect until a print target is set.
      settings.target = ScreenTarget(target);
      return;
    }
    // A print target already in force is kept, so warnings stay on when a macro goes from printer
    // to press.
    if (!showsPrint(settings)) settings.target = ScreenTarget::print;
    // The output shown must also be in use: target 3 turns the press on, target 2 the printer.
    // Neither turns the other one off.
    settings.targetIsPress = target == press;
    (settings.targetIsPress ? settings.usesPress : settings.usesPrinter) = true;
  });
}
void coVGColorManager::warn(bool on) {
  // Warnings exist only as a variant of the print target, so with any other target the call
  // changes nothing.
  changeSettings([on](Settings& settings) {
    if (showsPrint(settings))
      settings.target = on ? ScreenTarget::printWithWarnings : ScreenTarget::print;
  });
}
ComPtr<coVGColor> coVGColorManager::warning() {
  // The colour object is tied to the setting by two functions: one reads the present value, the
  // other sends a new one through changeSettings. So a macro can alter the colour in place,
  // without assigning ColorSetting again.
  return makeCom<coVGColor>(
      ComPtr<IDispatch>(this), [] { return settings().warning; },
      [](const colour::Colour& colour) {
        changeSettings([&](Settings& settings) { settings.warning = colour; });
      });
}
void coVGColorManager::setWarning(ComPtr<coVGColor> colour) {
  warning()->set(needColour(colour));
}
void coVGColorManager::setWarningStrength(int strength) {
  needWithin("LevelSetting", strength, 0, 255);
  changeSettings([strength](Settings& settings) { settings.warningStrength = strength; });
}

// ---- Conversions and profiles

void coVGColorManager::setMacroSwitch(bool on) {
  changeSettings([on](Settings& settings) { settings.macroSwitch = on; });
}
void coVGColorManager::matchBlack(bool on) {
  changeSettings([on](Settings& settings) { settings.matchesBlack = on; });
}
// A press in use but without a profile of its own answers false, as its inks are then the generic
// ones.
bool coVGColorManager::hasPressInks() const {
  return usesPress() && !settings().profiles[std::size_t(Device::press)].empty();
}
int coVGColorManager::intent() const {
  return settings().intent ? int(*settings().intent) : intentOfProgram;
}
void coVGColorManager::setIntent(int intent) {
  needWithin("ChoiceSetting", intent, 0, intentOfProgram);
  changeSettings([intent](Settings& settings) {
    // Cleared first, so the number 4 needs nothing more: 2 ends as Intent(2), 4 as no intent at
    // all.
    settings.intent.reset();
    if (intent != intentOfProgram) settings.intent = colour::Intent(intent);
  });
}
void coVGColorManager::setExtendedChoice(int choice) {
  // Nothing is stored: 0 is the only number in range, and extendedChoice answers 0 in any case.
  needWithin("ExtendedChoice", choice, 0, 0);
}
ComPtr<coVGColorProfile> coVGColorManager::currentProfile(int device) const {
  // The object keeps the file that is set now. When another profile is chosen later it still
  // stands for this one, and isCurrent then answers false.
  return makeCom<coVGColorProfile>(deviceOf(device),
                                   settings().profiles[std::size_t(deviceOf(device))]);
}
ComPtr<coVGColorProfiles> coVGColorManager::profiles(int device) const {
  return makeCom<coVGColorProfiles>(deviceOf(device));
}
std::string coVGColorManager::genericProfileName(int device) const {
  // Made without a file, so name takes its generic branch and the catalogue is not asked.
  return makeCom<coVGColorProfile>(deviceOf(device))->name();
}

// ---- Files

ComPtr<coVGColorProfile> coVGColorManager::profileOf(const std::string& identifier) {
  // An identifier that the catalogue does not list for drawings gives null, so a macro that reads
  // an import or export profile must be ready for Nothing.
  if (identifier == genericIdentifier) return makeCom<coVGColorProfile>(Device::drawing);
  const bool isKnown = colours().catalogue().find(Device::drawing, identifier);
  return isKnown ? makeCom<coVGColorProfile>(Device::drawing, identifier) : nullptr;
}
int coVGColorManager::importLink() const {
  return !settings().importsProfiles ? 0 : settings().lastImportProfile ? 1 : 2;
}
void coVGColorManager::setImportLink(int link) {
  needWithin("ImportLink", link, 0, 2);
  changeSettings([link](Settings& settings) {
    settings.importsProfiles = link > 0;
    // Choosing none leaves both profiles, and the record of which was written last, as they were.
    if (link == 0) return;
    // Both follow the one, and the link is known by which of them was written last.
    const std::size_t written = link == 1;
    // Link 1 copies entry 0 into entry 1 and records 1; link 2 copies entry 1 into entry 0 and
    // records 0. From that record importLink reads 1 and 2 back.
    settings.importProfiles[written] = settings.importProfiles[1 - written];
    settings.lastImportProfile = int(written);
  });
}
int coVGColorManager::exportLink() const {
  return !settings().exportsProfiles ? 0 : settings().exportsOwnProfile ? 1 : 2;
}
void coVGColorManager::setExportLink(int link) {
  needWithin("ExportLink", link, 0, 2);
  changeSettings([link](Settings& settings) {
    settings.exportsProfiles = link > 0;
    // With 0 the choice between own and chosen profile stays stored, though exportLink answers 0
    // until exporting is on again.
    if (link > 0) settings.exportsOwnProfile = link == 1;
  });
}
template <std::size_t kind>
void coVGColorManager::setImportProfile(ComPtr<coVGColorProfile> profile) {
  // Only kind 1 may be left out, and is then kept as empty text; for kind 0 a null profile fails
  // in identifierOf.
  const std::string identifier = kind == 1 && !profile ? std::string() : identifierOf(profile);
  changeSettings([&](Settings& settings) {
    settings.importProfiles[kind] = identifier;
    settings.lastImportProfile = kind;
  });
}
void coVGColorManager::setExportProfile(ComPtr<coVGColorProfile> profile) {
  // The identifier is worked out while the function object is made, before changeSettings starts,
  // so an unsuitable profile leaves the settings as they are.
  changeSettings([identifier = identifierOf(profile)](Settings& settings) {
    settings.exportProfile = identifier;
  });
}

// ---- Styles

int coVGColorManager::styleCount() const {
  return int(colours().styles().size());
}
std::string coVGColorManager::styleName(int index) const {
  // Fetched once, so that the check and the subscript see the same list. Index 1 reads names[0].
  const auto names = colours().styles();
  needWithin("Index", index, 1, int(names.size()));
  return names[std::size_t(index - 1)];
}
bool coVGColorManager::hasStyle(const std::string& name) const {
  return colours().style(name).has_value();
}
bool coVGColorManager::applyStyle(const std::string& name) {
  if (!hasStyle(name)) return false;
  need(colours().applyStyle(name));
  // A style does not pass through changeSettings, so the windows must be told here, once it is in
  // force.
  tellWindows();
  return true;
}
bool coVGColorManager::saveStyle(const std::string& name) {
  // A failure that saveStyle reports comes back to the macro as False, not as an error.
  return bool(colours().saveStyle(name));
}
std::string coVGColorManager::unsavedStyleName() const {
  return loadString(texts::automationUnsavedStyle);
}

// ---- Names

const com::Class& coVGColorProfile::type() {
  using P = coVGColorProfile;
  using com::property;
  // SecondString gives the same as Name, while FirstString gives the maker.
  static const com::Class type(
      "ColorProfile",
      {property("Name", &P::name, "", com::isDefault), property("Identifier", &P::identifier),
       property("FirstString", &P::maker), property("SecondString", &P::name),
       property("DeviceType", &P::device), property("IsCurrent", &P::isCurrent),
       property("IsGeneric", &P::isGeneric), com::method("Select", &P::select)});
  return type;
}

const com::Class& coVGColorProfiles::type() {
  using P = coVGColorProfiles;
  using com::method;
  using com::property;
  static const com::Class type(
      "ColorProfiles",
      {property("Item", &P::item, "Index", com::isDefault), property("Count", &P::count),
       property("_NewEnum", &P::each), property("DeviceType", &P::device),
       property("GenericProfile", &P::generic), method("SelectByName", &P::selectByName, "Name"),
       method("AddFromFile", &P::addFromFile, "FileName")});
  return type;
}

const com::Class& coVGColorManager::type() {
  using M = coVGColorManager;
  using com::method;
  using com::property;
  // Switch1 and Switch1Linked have no setter, as both follow from Switch1Mode. Naming
  // setImportProfile for 0 and 1 here also brings both forms into being, because the template's
  // body stands in this file and not in the header.
  static const com::Class type(
      "ColorManager",
      {property("ScanCorrection", &M::correctsScans, &M::correctScans, "", com::lasts),
       property("Switch2", &M::usesPress, &M::usePress, "", com::lasts),
       property("Switch1", &M::usesPrinter),
       property("Switch1Mode", &M::printerMode, &M::setPrinterMode, "", com::lasts),
       property("Switch1Linked", &M::printerShowsPress),
       property("TargetMode", &M::target, &M::setTarget, "", com::lasts),
       property("TargetVariant", &M::warns, &M::warn, "", com::lasts),
       property("ColorSetting", &M::warning, &M::setWarning, "", com::lasts),
       property("LevelSetting", &M::warningStrength, &M::setWarningStrength, "", com::lasts),
       property("OptionA", &M::macroSwitch, &M::setMacroSwitch, "", com::lasts),
       property("OptionB", &M::matchesBlack, &M::matchBlack, "", com::lasts),
       property("OptionC", &M::hasPressInks),
       property("ChoiceSetting", &M::intent, &M::setIntent, "", com::lasts),
       property("ExtendedChoice", &M::extendedChoice, &M::setExtendedChoice, "", com::lasts),
       property("ExtendedChoiceAvailable", &M::hasExtendedChoice),
       method("GetCurrentProfile", &M::currentProfile, "DeviceType"),
       method("GetProfiles", &M::profiles, "DeviceType"),
       method("GetGenericProfileName", &M::genericProfileName, "DeviceType"),
       property("ImportLink", &M::importLink, &M::setImportLink, "", com::lasts),
       property("ExportLink", &M::exportLink, &M::setExportLink, "", com::lasts),
       property("ImportProfile0", &M::importProfile<0>, &M::setImportProfile<0>, "", com::lasts),
       property("ImportProfile1", &M::importProfile<1>, &M::setImportProfile<1>, "", com::lasts),
       property("ExportProfile", &M::exportProfile, &M::setExportProfile, "", com::lasts),
       property("StyleCount", &M::styleCount),
       method("GetStyleName", &M::styleName, "Index"),
       method("StyleExists", &M::hasStyle, "Name"),
       method("ApplyStyle", &M::applyStyle, "Name"),
       method("SaveStyle", &M::saveStyle, "Name"),
       property("UnsavedStyleName", &M::unsavedStyleName)});
  return type;
}
