// Where the user begins to browse: folders of his own, the whole machine, discs that are in it, and
// what features add.
#pragma once

#include "folders/Folder.h"

namespace folders {

/// A disc or stick that can be taken out, or a share of another machine.
struct Volume {
  /// Its own name, which it keeps in any drive.
  std::string label;
  std::filesystem::path path;
  bool isReadOnly = false;

  friend bool operator==(const Volume&, const Volume&) = default;
};
/// Looks at no disc, and is for any thread.
std::vector<Volume> volumes(const std::filesystem::path& mounts = "/proc/self/mounts");

/// Whether that is so for what lies there, by its path alone: the disc may have gone already.
bool canBeTakenOut(const std::filesystem::path& path);

/// Of one that is there.
bool isOnVolume(const std::string& address);

/// An address that finds the same folder again when its disc lies in another drive. Others stay as
/// they are.
std::string lastingAddress(const std::string& address);
/// Null while the disc is not there.
FolderPtr openOnVolume(const std::string& address);

/// The folder that holds them all, with the empty address. Its watch() tells of discs too.
FolderPtr places();
/// Asked whenever the places are listed. Quick: it works in the user's own thread.
void addPlaces(std::function<std::vector<Item>()> some);
/// For whoever adds places that have changed. In the user's own thread.
Event<>& placesChanged();

std::filesystem::path home();
/// Where links to folders lie that the user wants at hand.
std::filesystem::path favourites();

}  // namespace folders
