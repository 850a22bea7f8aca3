/*
 * Lists the usable profiles in a row of folders, grouped by device and folder. Nothing is read
 * until groups() is asked, directly or through find(); read() then fills the mutable groups, and
 * they serve until refresh() marks them as old. install() writes into the first folder and ends
 * with such a refresh, so the new profile turns up at the next question.
 */
#include "colour/ProfileCatalogue.h"

#include <algorithm>
#include <cstdlib>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Text.h"

namespace fs = std::filesystem;

namespace colour {

namespace {

// One profile can serve several devices: an RGB profile with an output direction is listed for all
// but the press. A scanner needs no output direction, since its colours are only converted out of
// the profile. Screen and drawing share the default case.
bool serves(const Profile& profile, Device device) {
  switch (device) {
    case Device::press:
      return profile.model() == Model::cmyk && profile.isOutput();
    case Device::printer:
      return profile.model() != Model::lab && profile.isOutput();
    case Device::scanner:
      return profile.model() == Model::rgb;
    default:
      return profile.model() == Model::rgb && profile.isOutput();
  }
}

bool isNamedAsProfile(const fs::path& file) {
  const std::string ending = toLower(file.extension().string());
  return ending == ".icc" || ending == ".icm";
}

}  // namespace

ProfileCatalogue::ProfileCatalogue(std::vector<fs::path> folders) : folders_(std::move(folders)) {}

// The order counts: install() writes to the first folder, and find() searches them from first to
// last.
ProfileCatalogue ProfileCatalogue::ofThisMachine() {
  const char* home = std::getenv("HOME");
  std::vector<fs::path> folders{folders::userData() / "profiles"};
  if (home) folders.push_back(fs::path(home) / ".local/share/icc");
  folders.emplace_back("/usr/share/color/icc");
  folders.emplace_back("/var/lib/color/icc");
  return ProfileCatalogue(std::move(folders));
}

void ProfileCatalogue::read() const {
  // Each folder gets a group, even if it stays empty, so a group's index is that of its folder.
  for (auto& groups : groups_) groups.assign(folders_.size(), {});
  for (std::size_t group = 0; group < folders_.size(); ++group) {
    std::error_code none;
    // For a folder that does not exist this sets the error code instead of throwing, and the loop
    // has nothing to do.
    fs::recursive_directory_iterator files(folders_[group],
                                           fs::directory_options::skip_permission_denied, none);
    for (; files != fs::end(files); files.increment(none)) {
      const fs::path& file = files->path();
      if (!isNamedAsProfile(file) || !files->is_regular_file(none)) continue;
      const auto profile = Profile::readFile(file.string());
      // A damaged or unsuitable file is passed over and does not spoil the list.
      if (!profile) continue;
      std::string name = (*profile)->name();
      if (name.empty()) name = file.stem().string();
      for (std::size_t device = 0; device < deviceCount; ++device) {
        if (!serves(**profile, static_cast<Device>(device))) continue;
        groups_[device][group].push_back({name, (*profile)->maker(), file});
      }
    }
  }
  for (auto& groups : groups_) {
    for (Group& group : groups) {
      std::ranges::sort(
          group, [](const Entry& a, const Entry& b) { return compareForUser(a.name, b.name) < 0; });
    }
  }
  isRead_ = true;
}

// The entries are replaced when the folders are read again, so a pointer from find() must not be
// kept beyond a refresh().
const std::vector<ProfileCatalogue::Group>& ProfileCatalogue::groups(Device device) const {
  if (!isRead_) read();
  return groups_[static_cast<std::size_t>(device)];
}

const ProfileCatalogue::Entry* ProfileCatalogue::find(Device device, const fs::path& file) const {
  for (const Group& group : groups(device)) {
    // Paths are compared as written; links are not followed.
    const auto found = std::ranges::find(group, file, &Entry::file);
    if (found != group.end()) return &*found;
  }
  return nullptr;
}

Outcome<fs::path> ProfileCatalogue::install(const fs::path& file) {
  const auto profile = Profile::readFile(file.string());
  if (!profile) return profile.result();
  std::error_code none;
  fs::create_directories(folders_.front(), none);
  fs::path place = folders_.front() / file.filename();
  // Without such an ending read() would pass it over. It is appended, not exchanged: "press.v2"
  // becomes "press.v2.icc".
  if (!isNamedAsProfile(place)) place += ".icc";
  // These are the bytes that Profile kept, so surplus room at the end of the file is not copied.
  const auto& bytes = (*profile)->bytes();
  const Result written =
      replaceFile(place, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  if (!written) return written;
  refresh();
  return place;
}

}  // namespace colour
