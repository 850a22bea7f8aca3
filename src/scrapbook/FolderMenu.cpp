/*
 * Builds the menus for chosen files and for a folder, and finds the command behind an entry that a
 * feature has added. Such an entry has the number `ofFeatures` + 1 + its place in
 * folderCommands(), so that list must not change order between showing a menu and running its
 * entry.
 */
#include "module/scrapbook/FolderMenu.h"

#include "base/Strings.h"
#include "module/docview/WVGDoc.h"
#include "module/scrapbook/FileActions.h"
#include "names/texts/scrapbook.h"

namespace scrapbook {
namespace {

// Answers the new entry so that the caller can still set its check mark.
CMenu::Item& add(CMenu& menu, FolderEntry entry, TextId text, bool enabled = true,
                 const char* icon = "", const char* keys = "") {
  CMenu::Item& item = menu.AppendMenu(UINT(entry), loadString(text), icon);
  item.enabled = enabled;
  item.keys = keys;
  return item;
}

/// Null for entries that no feature has added.
const FolderCommand* commandOf(UINT entry) {
  // The first entry after `ofFeatures` gives place 0. For smaller numbers the unsigned difference
  // wraps round, so `place` counts only together with the test below.
  const std::size_t place = entry - UINT(FolderEntry::ofFeatures) - 1;
  const bool isThere = entry > UINT(FolderEntry::ofFeatures) && place < folderCommands().size();
  return isThere ? &folderCommands()[place] : nullptr;
}

/// `selected` are those of the folder whose menu it is.
void addFeatureEntries(CMenu& menu, const FolderChoice& chosen,
                       const std::vector<folders::Item>& selected = {}) {
  if (!chosen.folder) return;
  UINT entry = UINT(FolderEntry::ofFeatures);
  bool isFirst = true;
  for (const FolderCommand& command : folderCommands()) {
    // Counts commands that aren't offered too, since commandOf knows only places. If the second of
    // three is left out, the others still get `ofFeatures` + 1 and + 3.
    ++entry;
    const bool meansSelected = command.isForSelected && !selected.empty();
    const FolderChoice meant = meansSelected ? FolderChoice{chosen.folder, selected} : chosen;
    if (command.isOffered && !command.isOffered(meant)) continue;
    // Only the first command that is offered brings a line before it, so the menu doesn't end with
    // one when there are none.
    if (std::exchange(isFirst, false)) menu.AppendSeparator();
    menu.AppendMenu(entry, loadString(command.caption), command.icon);
  }
}

}  // namespace

// Entries that don't fit the choice are mostly shown but disabled. Import appears only when no
// folder is chosen, and paste only for a single folder, as it means putting files into that one.
CMenu menuOf(const FolderChoice& chosen) {
  const auto all = [&](auto test) { return std::ranges::all_of(chosen.items, test); };
  const bool areFiles = all([](const folders::Item& item) { return !item.isFolder; });
  const bool canRemove = all(&folders::Item::canRemove);
  const bool isOne = chosen.items.size() == 1;
  CMenu menu;
  add(menu, FolderEntry::open, texts::browseOpen, areFiles || isOne, "document-open", "Return");
  if (areFiles)
    add(menu, FolderEntry::insert, texts::browseImport, GetActiveVGDocIfIdle() != nullptr);
  menu.AppendSeparator();
  add(menu, FolderEntry::cut, texts::browseCut, canMoveFiles(chosen), "edit-cut", "Ctrl+X");
  add(menu, FolderEntry::copy, texts::browseCopy, true, "edit-copy", "Ctrl+C");
  if (isOne && !areFiles) {
    add(menu, FolderEntry::paste, texts::browsePaste,
        chosen.items.front().takesFiles && canPasteFiles(), "edit-paste");
  }
  menu.AppendSeparator();
  add(menu, FolderEntry::rename, texts::browseRename, isOne && chosen.items.front().canRename,
      "edit-rename", "F2");
  const bool hasTrash = chosen.folder && chosen.folder->hasTrash();
  add(menu, FolderEntry::remove, hasTrash ? texts::browseRemove : texts::browseDelete, canRemove,
      "user-trash", "Delete");
  add(menu, FolderEntry::properties, texts::browseProperties, true, "document-properties");
  addFeatureEntries(menu, chosen);
  return menu;
}

CMenu menuOf(const folders::FolderPtr& folder, const ShownAs& shown) {
  CMenu menu, looks, columns;
  constexpr TextId lookNames[] = {texts::browseThumbnails, texts::browseIcons, texts::browseList,
                                  texts::browseDetails};
  for (UINT i = 0; i < std::size(lookNames); ++i) {
    // The entry is `look` + i and the mark compares i with the look, so the names above must stand
    // in the order of Look. The columns below are numbered in the same way.
    add(looks, FolderEntry(UINT(FolderEntry::look) + i), lookNames[i]).checked =
        int(i) == shown.look;
  }
  looks.AppendSeparator();
  add(looks, FolderEntry::thumbnailSize, texts::browseThumbnailSize);
  menu.AppendPopup(loadString(texts::browseLook), std::move(looks));
  for (std::size_t i = 0; i < shown.columns.size(); ++i) {
    columns.AppendMenu(UINT(FolderEntry::column) + UINT(i), shown.columns[i]).checked =
        shown.order.column == Column(i);
  }
  columns.AppendSeparator();
  add(columns, FolderEntry::descending, texts::browseDescending).checked = shown.order.isDescending;
  menu.AppendPopup(loadString(texts::browseSort), std::move(columns));
  if (shown.canShowTree) add(menu, FolderEntry::tree, texts::browseTree).checked = shown.hasTree;
  add(menu, FolderEntry::hidden, texts::browseHidden).checked = shown.showsHidden;
  add(menu, FolderEntry::refresh, texts::browseRefresh, true, "view-refresh", "F5");
  menu.AppendSeparator();
  // `folder` may be null, and then new folders and favourites are disabled and no features are
  // added.
  add(menu, FolderEntry::newFolder, texts::browseNewFolder,
      shown.takesFiles && folder && folder->makesFolders(), "folder-new");
  add(menu, FolderEntry::paste, texts::browsePaste, shown.takesFiles && canPasteFiles(),
      "edit-paste", "Ctrl+V");
  add(menu, FolderEntry::selectAll, texts::browseSelectAll, true, "edit-select-all", "Ctrl+A");
  menu.AppendSeparator();
  add(menu, FolderEntry::goToFavourites, texts::browseGoToFavourites, shown.hasPlaces, "bookmarks");
  // The same test as in addToFavourites, which makes links only to addresses that begin with a
  // slash.
  add(menu, FolderEntry::addToFavourites, texts::browseAddToFavourites,
      folder && folder->address().starts_with('/'), "bookmark-new");
  // The choice has no items and so means the folder itself. Commands with `isForSelected` are
  // asked about the selected ones instead.
  addFeatureEntries(menu, {folder, {}}, shown.selected);
  return menu;
}

// Tells the caller whether the entry wants the selected items, so that he can pass the same choice
// to runFeatureEntry for which it was offered.
bool isForSelected(UINT entry) {
  const FolderCommand* const command = commandOf(entry);
  return command && command->isForSelected;
}

// False means that the entry is none of the features' and still has to be handled by the caller.
// Whether the command is offered isn't asked again.
bool runFeatureEntry(UINT entry, CWnd& owner, const FolderChoice& chosen) {
  const FolderCommand* const command = commandOf(entry);
  if (command) command->run(owner, chosen);
  return command != nullptr;
}

}  // namespace scrapbook
