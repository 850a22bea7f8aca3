// Goes through folders and all that is below them, one file after the other.
#pragma once

#include "folders/Folder.h"

namespace folders {

struct WalkOptions {
  /// Files in the folders below too.
  bool goesDeeper = true;
  bool hidden = false;
  /// Hands folders over as well, each before what is in it.
  bool withFolders = false;
};

/// False ends the walk.
using See = std::function<bool(const FolderPtr& folder, const Item& item)>;

/// In the order of names; a folder's content comes where it stands. Links to folders are never
/// entered, so no walk goes round in circles. What cannot be read is left out, and told at the end.
Result walk(const FolderPtr& folder, const See& see, Progress& progress, WalkOptions options = {});

}  // namespace folders
