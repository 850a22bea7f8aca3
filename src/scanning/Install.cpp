// Pictures from a scanner.

#include "base/Files.h"
#include "base/Log.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "colour/Profile.h"
#include "colour/WAppColorInfo.h"
#include "document/PageTree.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "module/filters/Importing.h"
#include "module/scanning/ScanDialog.h"
#include "names/commands.h"
#include "names/texts/scanning.h"
#include "raster/Files.h"
#include "tools/base/Creation.h"

namespace scanning {

namespace {

constexpr auto key = "Scanning";
constexpr int usualResolution = 300;
// 2 to the power of 32 bytes, 4 GiB: the limit for reading a finished scan back in.
constexpr std::uint64_t largestScan = std::uint64_t(1) << 32;

Settings lastSettings() {
  const ::Settings kept(g_pVGApp->settingsFile());
  // On the first run nothing is kept: device and mode are then empty, and the resolution is 300.
  // The dialog falls back to its first scanner when the device is not in its list.
  return {kept.text(key, "Device").value_or(""), kept.text(key, "Mode").value_or(""),
          int(kept.number(key, "Resolution").value_or(usualResolution))};
}

void remember(const Settings& settings) {
  ::Settings kept(g_pVGApp->settingsFile());
  kept.set(key, "Device", settings.device);
  kept.set(key, "Mode", settings.mode);
  kept.set(key, "Resolution", settings.resolution);
  // Settings that cannot be saved are only logged, since the scan itself does not depend on them.
  if (const Result saved = kept.save(); !saved) logWarning(saved.reason());
}

/// Asks for all that a scan needs; nothing when the user wants none, or there is no scanner.
std::optional<Settings> askForSettings() {
  auto found = answerStoppable<Outcome<std::vector<Scanner>>>(
      loadString(texts::scanLooking), [](Progress& progress) { return findScanners(progress); });
  if (!found) {
    // A search the user stopped needs no message; any other failure is told.
    if (!found.result().isCancelled()) ShowWarningText(found.reason());
    return std::nullopt;
  }
  // The dialog must not be opened with an empty list, because it looks up the chosen row at once.
  if (found->empty()) {
    ShowWarningById(texts::scanNoScanner);
    return std::nullopt;
  }
  ScanDialog dialog(*std::move(found), lastSettings());
  if (dialog.DoModal() != IDOK) return std::nullopt;
  // Kept as soon as the user agrees, so the choice is still there next time even if the scan then
  // fails.
  remember(dialog.settings());
  return dialog.settings();
}

/// What the numbers of the scanner look like, for who has said so in the colour management.
colour::ProfilePtr profileOfScans() {
  const colour::ColourSettings& colours = g_pVGApp->GetAppColorInfo().settings();
  const auto& file = colours.profiles[std::size_t(colour::Device::scanner)];
  // Null means that scans stay as they are: correction is off, no file is chosen, or, further
  // down, the file cannot be read.
  if (!colours.correctsScans || file.empty()) return nullptr;
  const auto profile = colour::Profile::readFile(file.string());
  return profile ? *profile : nullptr;
}

// Rewrites the scan as PNG with the profile among its properties. The file is replaced only once
// all the new bytes exist, so a failure to read or encode leaves it untouched.
Result addProfile(const std::filesystem::path& file, const colour::ProfilePtr& profile) {
  const auto bytes = readFile(file, largestScan);
  if (!bytes) return bytes.result();
  const auto image = raster::read(*bytes);
  if (!image) return image.result();
  // It says what red, green and blue are; pictures in greys have none.
  if ((*image)->kind() != raster::Kind::rgb) return {};
  raster::Properties properties = (*image)->properties();
  properties.profile = profile;
  const auto made = raster::toBytes(*(*image)->with(std::move(properties)), raster::FileFormat::png,
                                    *colour::Conversion::plain());
  return made ? replaceFile(file, *made) : made.result();
}

void selectScanner(WVGDoc&) {
  // The answer can be dropped: what was chosen has already gone into the settings file, where the
  // next scan finds it.
  askForSettings();
}

/// The drawing waits for the picture; the user can go on with others, or stop the scanner.
void scanPicture(WVGDoc& document) {
  // Asked first, so that nobody waits for a scan that would have no place in the drawing.
  if (const auto place = placeOfNewObjects(document.version()); !place)
    return tools::report(place.result());
  const auto settings = askForSettings();
  if (!settings) return;
  const auto picture = TemporaryFile::create(".png");
  if (!picture) return ShowWarningText(picture.reason());
  // The work gets copies of the settings, the path and the profile, because it can run on after
  // this function has returned. The profile is looked up here, before the work begins. The second
  // function holds the temporary file itself, so that it is still held when the import reads it.
  document.operations().WaitFor(
      loadString(texts::scanRunning),
      [settings = *settings, file = picture->path(),
       profile = profileOfScans()](Progress& progress) {
        const Result scanned = scan(settings, file, progress);
        // When a profile is wanted but cannot be added, the whole scan counts as failed and
        // nothing is placed.
        return scanned && profile ? addProfile(file, profile) : scanned;
      },
      [&document, picture = *picture](const Result& scanned) {
        if (scanned.isCancelled()) return;
        if (!scanned) return ShowWarningText(scanned.reason());
        const auto placed =
            ImportFileIntoDocument(&document, picture.path().string(),
                                   {.asksForPages = false, .title = loadString(texts::scanTitle)});
        if (!placed) ShowWarningText(placed.reason());
      });
}

void update(WVGDoc& document, CCmdUI& ui) {
  // Shared by both commands: they are off without the scanning program and while an exclusive
  // operation runs in the drawing.
  ui.Enable(isAvailable() && !document.IsExclusiveOperationRunning());
}

}  // namespace

void install() {
  addCommands<WVGDoc>([](DocumentCommands& map) {
    map.command(cmd::selectScanner, &selectScanner)
        .update(cmd::selectScanner, &update)
        .command(cmd::scanPicture, &scanPicture)
        .update(cmd::scanPicture, &update);
  });
}

}  // namespace scanning
