// What the user does in a folder that he looks at: menus, names, dragging.

#include "folders/Places.h"
#include "module/scrapbook/FolderMenu.h"
#include "module/scrapbook/FolderView.h"
#include "module/scrapbook/ThumbnailSizeDialog.h"
#include "names/dialogs/FolderView.h"

namespace scrapbook {

CMenu FolderView::menuOfFolder() const {
  return menuOf(folder_, {.look = int(look()),
                          .order = model_->order(),
                          .columns = columnTitles(),
                          .hasTree = showsTree_,
                          .canShowTree = parts_.canShowTree,
                          .showsHidden = model_->showsHidden(),
                          .takesFiles = takesFiles_,
                          .hasPlaces = parts_.hasPlaces,
                          .selected = chosen().items});
}

// The tree is asked before the list: its menu concerns the folder under the pointer, whatever is
// selected in the list. Where no folder can be opened from the row there, the choice is empty and
// no menu comes up.
void FolderView::OnContextMenu(PixelPoint place) {
  if (!folder_) return;
  if (showsTree_ && folders_->GetWindowRect().contains(place)) {
    const FolderChoice choice = inTree(folders_->HitTest(folders_->ScreenToClient(place)));
    if (!choice.items.empty()) run(menuOf(choice).choose(*this, place), choice);
    // The mark is cleared even if there was no menu, so that the next choice in the tree counts as
    // a real one again.
    if (std::exchange(isTreePressedForMenu_, false)) leaveTreeBehind();
    return;
  }
  const FolderChoice choice = chosen();
  // With nothing selected, the empty choice still goes on to run(), which then acts on the folder
  // shown or does nothing for entries that need an item.
  const CMenu menu = choice.items.empty() ? menuOfFolder() : menuOf(choice);
  run(menu.choose(*this, place), choice);
}

// A folder of the tree is treated as an item within its parent, so that renaming or deleting it
// works as for an item of the list. The item is copied, and the choice therefore outlasts changes
// of the tree while a menu or a drag goes on.
FolderChoice FolderView::inTree(RowId row) const {
  const folders::Item* const item = tree_ ? tree_->item(row) : nullptr;
  const folders::FolderPtr folder = item ? folders::open(item->address) : nullptr;
  if (!folder) return {};
  return {folders::open(folder->parent()), {*item}};
}

FolderChoice FolderView::meant() const {
  return folders_->HasFocus() ? inTree(folders_->currentRow()) : chosen();
}

// An entry of 0 means that nothing was chosen, and features may take an entry before the view
// does. Looks and columns are ranges of entries counted from their first one. The subtraction is
// unsigned: an entry one below the first look gives 4294967295 instead of -1, so a single
// comparison rejects entries on both sides of the range.
void FolderView::run(UINT entry, const FolderChoice& chosen) {
  if (entry == 0 || runFeatureEntry(entry, *this, chosen)) return;
  const folders::Item* const first = chosen.items.empty() ? nullptr : &chosen.items.front();
  const UINT look = entry - UINT(FolderEntry::look), column = entry - UINT(FolderEntry::column);
  if (look <= UINT(Look::details)) return SetLook(Look(look));
  if (column < std::size(widths_)) return SetOrder(orderBy(Column(column)));
  Order order = model_->order();
  switch (FolderEntry(entry)) {
    case FolderEntry::open:
      if (first && first->isFolder) return Navigate(folders::open(first->address));
      return openFiles ? openFiles(chosen) : scrapbook::openFiles(*this, chosen);
    case FolderEntry::insert:
      return insertFiles(chosen);
    case FolderEntry::cut:
    case FolderEntry::copy:
      if (first) copyFiles(chosen, FolderEntry(entry) == FolderEntry::cut);
      return;
    // A selected folder receives the files itself. Otherwise they go into the folder shown, and
    // bring() selects them once they have a row.
    case FolderEntry::paste:
      if (first && first->isFolder) return pasteFiles(folders::open(first->address));
      return bring([this] { pasteFiles(folder_); });
    case FolderEntry::rename:
      if (!first) return;
      flyOut_.close();
      // A choice that belongs to another folder comes from the tree, so the name is edited there,
      // and the tree needs the keyboard first.
      if (chosen.folder != folder_) {
        folders_->SetFocus();
        return folders_->EditCell(tree_->find(first->address).row);
      }
      return list_.editName(model_->rowOf(first->address));
    case FolderEntry::remove:
      return removeFiles(chosen);
    case FolderEntry::properties:
      if (first) showProperties(chosen);
      return;
    case FolderEntry::newFolder:
      // The new folder has no row until the folder has been read again; until then its address
      // waits in toEdit_.
      toEdit_ = makeFolder(folder_);
      return Refresh();
    case FolderEntry::selectAll:
      list_.select(model_->rowsIn(topRow));
      return showState();
    case FolderEntry::refresh:
      return Refresh();
    case FolderEntry::tree:
      return ShowTree(!showsTree_);
    case FolderEntry::hidden:
      model_->showHidden(!model_->showsHidden());
      list_.refresh();
      return showState();
    case FolderEntry::descending:
      order.isDescending = !order.isDescending;
      return SetOrder(order);
    case FolderEntry::thumbnailSize:
      if (chooseThumbnailSize()) SetLook(Look::thumbnails);
      return;
    case FolderEntry::addToFavourites:
      return addToFavourites(folder_);
    case FolderEntry::goToFavourites:
      // The folder may be missing before its first use. Where it exists already, this call changes
      // nothing.
      std::filesystem::create_directories(folders::favourites());
      Navigate(folders::favourites().string());
      return;
    default:
      return;
  }
}

// There must be a name in newName_ when this is called. It is taken out at once, so that the same
// name can't be applied twice. An empty or unchanged name ends the matter without touching the
// file.
void FolderView::rename() {
  const auto [of, name] = *std::exchange(newName_, std::nullopt);
  if (of.items.empty() || name.empty() || name == of.items.front().name) return;
  const std::string address = renameFile(of.folder, of.items.front(), name);
  if (of.folder == folder_) {
    toSelect_ = address;
    return Refresh();
  }
  // The folder that is shown, or one above it.
  const std::string& before = of.items.front().address;
  const std::string here = folder_->address();
  // When /a/b becomes /a/c while /a/b/d is shown, the first four characters are cut off and the
  // rest is put behind the new address: /a/c/d. The added slash keeps /a/bc from passing for
  // something inside /a/b. An empty new address leaves the view where it is.
  if (!address.empty() && (here == before || here.starts_with(before + '/')))
    Navigate(folders::open(address + here.substr(before.size())));
}

// Notes the addresses that have a row now, lets `put` do its work and reads the folder again. What
// came is found later, by comparison in selectWhatCame(), so `put` need not say which names the
// files were given.
void FolderView::bring(const std::function<void()>& put) {
  const folders::FolderPtr folder = folder_;
  std::unordered_set<std::string> before;
  for (const RowId row : model_->rowsIn(topRow)) before.insert(model_->item(row)->address);
  put();
  // The user may have gone on meanwhile.
  if (folder != folder_) return;
  Refresh();
  // Set after put(), and only if the user is still in the same folder; else the addresses of one
  // folder would be compared with the rows of another.
  before_ = std::move(before);
}

// Selects the rows whose address was not noted: with a.png before, and a.png and b.png now, that
// is b.png alone. The note is dropped even if nothing came, so that a later reading doesn't select
// on its account. With nothing new the selection stays as it is.
void FolderView::selectWhatCame() {
  if (!before_) return;
  std::vector<RowId> rows = model_->rowsIn(topRow);
  std::erase_if(rows, [&](RowId row) { return before_->contains(model_->item(row)->address); });
  before_.reset();
  if (!rows.empty()) list_.select(rows);
}

void FolderView::beginDrag() {
  const FolderChoice choice = meant();
  if (choice.items.empty()) return;
  // The picture is that of the list's current item, so it is used only if the choice comes from
  // the list.
  const folders::Item* const held = model_->item(list_.current());
  const bool isInTree = choice.folder != folder_;
  const CBitmap picture = isInTree || !held ? CBitmap() : thumbnails_->of(folder_, *held);
  // Else it would cover the page.
  flyOut_.close();
  // Pressing a folder to drag it has also chosen it in the tree. That is undone before the drag
  // begins, while `choice` keeps its own copy of the folder.
  if (isInTree) leaveTreeBehind();
  dragFiles(isInTree ? *folders_ : list_.control(), choice, picture);
}

void FolderView::leaveTreeBehind() {
  KillTimer(treeTimer);
  isTreeAhead_ = false;
  revealInTree();
}

// Gives each of the three windows the same answers: where a drop would land, how it is carried out
// and what is marked meanwhile. The functions hold this object and plain pointers to its controls,
// so they must not be called once those are gone.
void FolderView::takeDrops() {
  auto* const icons = GetDlgItem<CIconsCtrl>(dialogs::FolderView::icons);
  auto* const table = GetDlgItem<CRowsCtrl>(dialogs::FolderView::table);
  CWnd* const lists[] = {icons, table, folders_};
  const auto rowAt = [=](CWnd& window, PixelPoint at) {
    return &window == icons ? icons->HitTest(at) : static_cast<CRowsCtrl&>(window).HitTest(at);
  };
  const auto folderAt = [=, this](CWnd& window, PixelPoint at) -> const folders::Item* {
    const RowId row = rowAt(window, at);
    const folders::Item* const item = &window == folders_ ? tree_->item(row) : model_->item(row);
    return item && item->isFolder ? item : nullptr;
  };
  for (std::size_t i = 0; i < std::size(lists); ++i) {
    drops_[i].folderAt = [=, this](CWnd& window, PixelPoint at) {
      const folders::Item* const item = folderAt(window, at);
      // A folder under the pointer that takes no files refuses the drop, rather than passing it on
      // to the folder shown. On a file or beside the rows the folder shown is meant, but in the
      // tree nothing is.
      if (item) return item->takesFiles ? folders::open(item->address) : nullptr;
      return &window == folders_ || !takesFiles_ ? nullptr : folder_;
    };
    drops_[i].put = [=, this](const folders::FolderPtr& folder, const auto& files, bool moves) {
      // Only files for the folder shown get rows here that could be selected, so other drops go
      // without bring().
      if (folder != folder_) {
        putFiles(folder, files, moves);
        return;
      }
      bring([&] { putFiles(folder, files, moves); });
    };
    drops_[i].mark = [=](CWnd& window, std::optional<PixelPoint> at) {
      const RowId row = at && folderAt(window, *at) ? rowAt(window, *at) : topRow;
      if (&window == icons) return icons->ShowSpot(row);
      static_cast<CRowsCtrl&>(window).ShowSpot(RowSpot{row, RowSpot::Side::on});
    };
    drops_[i].Register(*lists[i]);
  }
}

}  // namespace scrapbook
