/*
 * Reads drawing profiles from two preset folders and offers them in a field, in a menu and among
 * the presets. The functions choices, shown and choose share one order of entries: first the
 * profile of the drawing if it matches none of the known ones, then the known ones as
 * knownProfiles lists them. A change to that order has to be made in choices and choose alike.
 * What is chosen reaches the drawing through useProfile.
 */
#include "module/technical/Profiles.h"

#include "base/Folders.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/DrawingProfilePreset.h"
#include "document/ShownAxes.h"
#include "document/operations/Projection.h"
#include "module/frame/CPresetManager.h"
#include "module/technical/AxesPreview.h"
#include "names/commands.h"
#include "names/texts/styles.h"
#include "names/texts/technical.h"
#include "tools/base/Creation.h"
#include "windows/menus/CMenu.h"

namespace fs = std::filesystem;

namespace technical {

namespace {

constexpr std::string_view folderName = "presets/DrawingProfile";

// Appends to the list and sorts only what it has added, so that profiles read before keep their
// places in front.
void readFolder(const fs::path& folder, bool isOwn, std::vector<KnownProfile>& profiles) {
  const std::size_t first = profiles.size();
  std::error_code none;
  // With the error code, a folder that does not exist gives an empty loop instead of an exception.
  for (const fs::directory_entry& entry : fs::directory_iterator(folder, none)) {
    if (!endsWithIgnoringCase(entry.path().native(), ".pst")) continue;
    if (auto profile = LoadDrawingProfilePreset(entry.path()))
      profiles.push_back({std::move(*profile), entry.path(), isOwn});
  }
  std::ranges::sort(profiles.begin() + static_cast<std::ptrdiff_t>(first), profiles.end(),
                    [](const KnownProfile& a, const KnownProfile& b) {
                      return compareForUser(a.profile.name, b.profile.name) < 0;
                    });
}

// Described in the same way as the entries of choices, since showMenu finds the checked one by
// comparing the two.
framework::Choice shown() {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return {};
  return {describe(document->version().data().drawingProfile.GetProfileParams()), ""};
}

/// The profile of the drawing, where it is none of those that are known.
std::optional<DrawingProfileParams> ownOfDrawing() {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return std::nullopt;
  const auto profile = document->version().data().drawingProfile.GetProfileParams();
  // Compared by values and not by file: a drawing whose profile equals a known one counts as
  // having that one.
  const bool isKnown = std::ranges::count(knownProfiles(), profile, &KnownProfile::profile) > 0;
  return isKnown ? std::nullopt : std::optional(profile);
}

std::vector<framework::Choice> choices() {
  std::vector<framework::Choice> choices;
  if (const auto own = ownOfDrawing()) choices.push_back({describe(*own), ""});
  for (const KnownProfile& known : knownProfiles())
    choices.push_back({describe(known.profile), ""});
  return choices;
}

void choose(std::size_t place) {
  WVGDoc* document = GetActiveVGDocIfIdle();
  // The place is lowered only if the drawing's own profile heads the list. Then place 0 is what
  // the drawing has already, and place 3 becomes 2 among the known ones; without such an entry 3
  // stays 3.
  if (ownOfDrawing() && place-- == 0) return;
  // The list can have been read anew since it was shown, so the place is checked against its
  // present size.
  if (document && place < knownProfiles().size())
    tools::report(useProfile(*document, knownProfiles()[place].profile));
}

/// For bars that have no room for the box.
void showMenu(CWnd& owner, const PixelRect& button) {
  CMenu menu;
  const std::vector<framework::Choice> all = choices();
  for (UINT i = 0; i < all.size(); ++i) {
    // Numbers in the menu begin at 1, because 0 stands for no choice below.
    menu.AppendMenu(i + 1, all[i].text).checked = all[i] == shown();
  }
  const UINT chosen = menu.choose(owner, {button.left, button.bottom});
  // Back from the menu's number to a place in choices. The drawing is asked for again, as the menu
  // has been open in between.
  if (chosen > 0 && GetActiveVGDocIfIdle()) choose(chosen - 1);
}

}  // namespace

fs::path ownProfiles() {
  return folders::userData() / folderName;
}

// Keeps one list for the whole run and fills it again when the write time of either folder differs
// from that of the last reading. A later call can therefore replace the entries: do not hold a
// reference to one of them across calls.
const std::vector<KnownProfile>& knownProfiles() {
  static std::vector<KnownProfile> profiles;
  static std::optional<std::pair<fs::file_time_type, fs::file_time_type>> read;
  std::error_code none;
  // A folder that is missing gives the earliest time instead of an exception, so it compares as
  // unchanged until it appears.
  const std::pair changed{fs::last_write_time(ownProfiles(), none),
                          fs::last_write_time(folders::program() / folderName, none)};
  // At the first call nothing has been read yet, so the comparison fails and the folders are read.
  if (read == changed) return profiles;
  read = changed;
  profiles.clear();
  // The user's own come first, then those of the program, each group sorted by name for itself.
  readFolder(ownProfiles(), true, profiles);
  readFolder(folders::program() / folderName, false, profiles);
  return profiles;
}

Result useProfile(WVGDoc& document, const DrawingProfileParams& profile) {
  if (document.version().data().drawingProfile.GetProfileParams() == profile) return {};
  return LogDrawingProfile(document, CDrawingProfile(profile));
}

std::string describe(const DrawingProfileParams& profile) {
  const ShownAxes axes = ShownAxes::of(profile);
  // Angles are shown in whole degrees, so 29.6 reads as 30. Two profiles that differ by less can
  // have the same description.
  const auto whole = [](double angle) { return std::to_string(std::lround(angle)); };
  return filled(loadString(texts::axesDescribed),
                {CDrawingProfile(profile).GetName(), whole(axes.x), whole(axes.y), whole(axes.z)});
}

void offerProfiles() {
  CPresetManager::ofProgram().add({.type = 4111,
                                   .folder = "DrawingProfile",
                                   .caption = texts::presetProfile,
                                   .canApply = [] { return GetActiveVGDocIfIdle() != nullptr; },
                                   .apply =
                                       [](WVGDoc& document, const fs::path& file) {
                                         const auto profile = LoadDrawingProfilePreset(file);
                                         // A file that cannot be read leaves the drawing as it is
                                         // and hands back the reason.
                                         return profile ? useProfile(document, *profile)
                                                        : profile.result();
                                       },
                                   .picture =
                                       [](const fs::path& file, PixelSize size) {
                                         const CBitmap picture(size);
                                         CDC dc(picture);
                                         const auto profile = LoadDrawingProfilePreset(file);
                                         // The picture cannot report a failure, so an unreadable
                                         // file shows the cube with the default values.
                                         drawCube(dc, {0, 0, size.width, size.height},
                                                  profile ? *profile : DrawingProfileParams());
                                         return picture;
                                       }});
}

void registerProfileField(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(cmd::profileMenu, {framework::DropDown{&showMenu}});
  // The field works with places only: choices fills it, shown gives its text, and choose takes the
  // place that was picked.
  frame.registerFields(cmd::projectionProfile,
                       {framework::ChoiceField{{}, 190, &choices, &shown, &choose}});
}

}  // namespace technical
