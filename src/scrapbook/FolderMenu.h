// The menus of a folder that is browsed.
#pragma once

#include "module/scrapbook/FolderCommands.h"
#include "module/scrapbook/FolderModel.h"
#include "windows/menus/CMenu.h"

namespace scrapbook {

/// Choices of the menus. What features add comes after `ofFeatures`.
enum class FolderEntry : UINT {
  open = 19601,
  insert,
  cut,
  copy,
  paste,
  rename,
  remove,
  properties,
  newFolder,
  selectAll,
  refresh,
  tree,
  hidden,
  descending,
  thumbnailSize,
  addToFavourites,
  goToFavourites,
  /// Looks and columns follow, in their order.
  look,
  column = look + 8,
  ofFeatures = column + 16
};

/// What can be done with files, or with folders.
CMenu menuOf(const FolderChoice& chosen);

struct ShownAs {
  int look = 0;
  Order order;
  /// Their titles.
  std::vector<std::string> columns = {};
  bool hasTree = false;
  bool canShowTree = true;
  bool showsHidden = false;
  bool takesFiles = false;
  bool hasPlaces = true;
  std::vector<folders::Item> selected = {};
};
/// What can be done with the folder that is shown, and how it is shown.
CMenu menuOf(const folders::FolderPtr& folder, const ShownAs& shown);

/// Whether an entry of the folder's menu means the selected ones rather than the folder.
bool isForSelected(UINT entry);
/// Runs an entry that a feature has added. False for others.
bool runFeatureEntry(UINT entry, CWnd& owner, const FolderChoice& chosen);

}  // namespace scrapbook
