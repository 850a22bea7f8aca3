/*
 * Lets the user edit a copy of the colour settings, and hands it to the application's colours only
 * on OK. The profile lists are filled from the catalogue, each with a parallel list of files that
 * turns a row into a path. The controls then read and write the copy, and a stored style replaces
 * it as a whole. Installing a profile acts at once, whatever becomes of the dialog.
 */
#include "panels/WCuiColorManagementDialog.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/dialogs/ColourManagement.h"
#include "names/texts/panels.h"
#include "windows/Report.h"
#include "windows/controls/CComboBox.h"
#include "windows/dialogs/CFileDialog.h"

namespace {

using colour::Device;
using colour::ScreenTarget;

using enum dialogs::ColourManagement::Control;
// The list of a device has this id plus the number of the device, so the ids and the values of
// Device must keep the same order.
constexpr int firstProfileList = screen;
constexpr Device devices[] = {Device::drawing, Device::screen, Device::press, Device::printer};

}  // namespace

std::filesystem::path& WCuiColorManagementDialog::profileOf(Device device) {
  return settings_.profiles[std::size_t(device)];
}

void WCuiColorManagementDialog::listProfiles() {
  for (const Device device : devices) {
    CComboBox& list = *GetDlgItem<CComboBox>(firstProfileList + int(device));
    // Starts with one empty path for the first row, which names no file. The vector is refilled in
    // place because the callbacks of bindProfile hold references to it.
    std::vector<std::filesystem::path>& files = files_[std::size_t(device)] = {{}};
    list.ResetContent();
    // For press and printer the first row means no profile at all, for the others a generic one.
    const bool hasInks = device == Device::press || device == Device::printer;
    list.AddString(loadString(hasInks ? texts::profilesNone : texts::profilesGeneric));
    for (const auto& group : colours_.catalogue().groups(device)) {
      for (const auto& profile : group) {
        // A name already in the list gets its file name added: a second "Coated" from coated2.icc
        // reads "Coated (coated2.icc)".
        const bool isNamedTwice = list.FindStringExact(profile.name) >= 0;
        list.AddString(profile.name +
                       (isNamedTwice ? " (" + profile.file.filename().string() + ")" : ""));
        // Added in step with the row above; a row without its file would shift all later choices.
        files.push_back(profile.file);
      }
    }
  }
}

void WCuiColorManagementDialog::bindProfile(Device device) {
  const auto& files = files_[std::size_t(device)];
  bindChoice(
      firstProfileList + int(device),
      [this, device, &files] {
        // A profile that is in use but not in the catalogue gives -1, so no row is shown as
        // chosen.
        const auto found = std::ranges::find(files, profileOf(device));
        return found == files.end() ? -1 : int(found - files.begin());
      },
      [this, device, &files](int place) {
        profileOf(device) = files[place];
        // Row 0 is the one without a file, so choosing it also switches the use of the press off,
        // and any other row switches it on.
        if (device == Device::press) settings_.usesPress = place > 0;
        if (device == Device::printer) settings_.usesPrinter = place > 0;
        if (device == Device::scanner) settings_.correctsScans = place > 0;
        // Who chooses the profile of his screen wants it used.
        if (device == Device::screen && place > 0 && settings_.target == ScreenTarget::plain) {
          settings_.target = ScreenTarget::screen;
        }
      });
}

void WCuiColorManagementDialog::bind() {
  // The lists have to be filled before they are bound, since a binding looks up its row among the
  // files.
  listProfiles();
  for (const Device device : devices) bindProfile(device);
  bindButton(installButton, [this] { install(); });
  // The row is cast to ScreenTarget and back, so the texts must stand in the order of its values.
  // The same holds for the intents below.
  bindChoice(
      targetList,
      {texts::profilesPlain, texts::profilesCorrected, texts::profilesPrinted,
       texts::profilesWarned},
      [this] { return int(settings_.target); },
      [this](int place) { settings_.target = ScreenTarget(place); });
  // The press comes first, so the flag is turned round: true is row 0, false row 1.
  bindChoice(
      imitatedList, {texts::profilesThePress, texts::profilesThePrinter},
      [this] { return int(!settings_.targetIsPress); },
      [this](int place) { settings_.targetIsPress = place == 0; });
  bindColour(
      warningColour, false, [this] { return settings_.warning; },
      [this](const colour::Colour& colour) { settings_.warning = colour; });
  // Without an intent of their own the settings show the default of a WorkingSpace; one is stored
  // only when the user chooses it.
  bindChoice(
      intentList,
      {texts::profilesPerceptual, texts::profilesRelative, texts::profilesSaturation,
       texts::profilesAbsolute},
      [this] { return int(settings_.intent.value_or(colour::WorkingSpace().intent)); },
      [this](int place) { settings_.intent = colour::Intent(place); });
  bindCheck(
      matchesBlack, [this] { return settings_.matchesBlack; },
      [this](bool on) { settings_.matchesBlack = on; });

  const std::vector<std::string> styles = colours_.styles();
  for (const std::string& name : styles) GetDlgItem<CComboBox>(styleList)->AddString(name);
  enableItem(styleList, !styles.empty());
  // The chosen style is found by comparing settings: the first that equals the present ones is
  // shown, and none as soon as another control makes them differ. A style that cannot be had
  // leaves the settings as they are.
  bindChoice(
      styleList,
      [this, styles] {
        const auto found = std::ranges::find_if(
            styles, [this](const std::string& name) { return colours_.style(name) == settings_; });
        return found == styles.end() ? -1 : int(found - styles.begin());
      },
      [this, styles](int place) { settings_ = colours_.style(styles[place]).value_or(settings_); });
  bindText(
      styleName, [this] { return styleName_; },
      [this](std::string name) { styleName_ = std::move(name); });
}

void WCuiColorManagementDialog::install() {
  CFileDialog dialog(CFileDialog::For::opening);
  dialog.title = loadString(texts::profilesInstallTitle);
  dialog.types = {{loadString(texts::profilesFiles), "*.icc;*.icm"}};
  if (dialog.DoModal() != IDOK) return;
  if (succeeds(colours_.catalogue().install(dialog.GetPathName()).result())) listProfiles();
}

void WCuiColorManagementDialog::showRest() {
  // Relies on the order of ScreenTarget, in which the targets that imitate a print begin with
  // `print`.
  enableItem(imitatedList, settings_.target >= ScreenTarget::print);
  enableItem(warningColour, settings_.target == ScreenTarget::printWithWarnings);
}

void WCuiColorManagementDialog::OnOK() {
  // Imitating needs a profile in use for the device that is imitated; without one the dialog says
  // so and stays open.
  const bool hasImitated = settings_.targetIsPress ? settings_.usesPress : settings_.usesPrinter;
  if (settings_.target >= ScreenTarget::print && !hasImitated) {
    succeeds(Result::failure(texts::profilesNothingToShow));
    return;
  }
  // The settings must be accepted before a style is saved under the name. If only the saving
  // fails, the dialog stays open although the settings are already in force.
  if (!succeeds(colours_.change(settings_))) return;
  const std::string_view name = trimmed(styleName_);
  if (name.empty() || succeeds(colours_.saveStyle(name))) BoundPage::OnOK();
}
