// What can be done with folders and files that are browsed, beside what every list of files offers.
// Features add theirs from their install(); they stand at the end of the menu that opens on a file,
// a folder or the room beside them.
#pragma once

#include "base/TextId.h"
#include "folders/Folder.h"
#include "windows/CWnd.h"

namespace scrapbook {

struct FolderChoice {
  folders::FolderPtr folder;
  /// Those that are selected in it. None stands for the folder itself.
  std::vector<folders::Item> items;
};

struct FolderCommand {
  TextId caption;
  std::string icon = {};
  std::function<bool(const FolderChoice&)> isOffered;
  std::function<void(CWnd& owner, const FolderChoice&)> run;
  /// A double click on a file does this where it is offered.
  bool isForOpening = false;
  /// Means the selected ones also in the menu of the folder, where others mean the folder alone.
  bool isForSelected = false;
};

void addFolderCommand(FolderCommand command);
const std::vector<FolderCommand>& folderCommands();

}  // namespace scrapbook
