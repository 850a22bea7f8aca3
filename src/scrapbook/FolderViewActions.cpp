// What the user does in a folder that he looks at: menus, names, dragging.

#include "base/Strings.h"
#include "folders/Places.h"
#include "module/app/Messages.h"
#include "module/docview/files/FilePreview.h"
#include "module/scrapbook/FolderMenu.h"
#include "module/scrapbook/FolderView.h"
#include "module/scrapbook/ThumbnailSizeDialog.h"

namespace scrapbook {

CMenu FolderView::menuOfFolder() const {
  return menuOf(folder_, {.look = int(look_),
                          .order = model_->order(),
                          .hasTree = showsTree_,
                          .canShowTree = parts_.canShowTree,
                          .showsHidden = model_->showsHidden(),
                          .takesFiles = takesFiles_});
}

void FolderView::OnContextMenu(PixelPoint place) {
  if (!folder_) return;
  if (showsTree_ && folders_->GetWindowRect().contains(place)) {
    const FolderChoice choice = inTree(folders_->HitTest(folders_->ScreenToClient(place)));
    if (choice.items.empty()) return;
    return run(menuOf(choice).choose(*this, place), choice);
  }
  const FolderChoice choice = chosen();
  const CMenu menu = choice.items.empty() ? menuOfFolder() : menuOf(choice);
  run(menu.choose(*this, place), choice);
}

FolderChoice FolderView::inTree(RowId row) const {
  const folders::Item* const item = tree_ ? tree_->item(row) : nullptr;
  const folders::FolderPtr folder = item ? folders::open(item->address) : nullptr;
  if (!folder) return {};
  return {folders::open(folder->parent()), {*item}};
}

FolderChoice FolderView::meant() const {
  return folders_->HasFocus() ? inTree(folders_->currentRow()) : chosen();
}

void FolderView::run(UINT entry, const FolderChoice& chosen) {
  if (entry == 0 || runFeatureEntry(entry, *this, chosen)) return;
  const folders::Item* const first = chosen.items.empty() ? nullptr : &chosen.items.front();
  const UINT look = entry - UINT(FolderEntry::look), column = entry - UINT(FolderEntry::column);
  if (look <= UINT(Look::details)) return SetLook(Look(look));
  if (column <= UINT(Column::changed)) return SetOrder({Column(column), false});
  Order order = model_->order();
  switch (FolderEntry(entry)) {
    case FolderEntry::open:
      if (first && first->isFolder) return Navigate(folders::open(first->address));
      return openFiles ? openFiles(chosen) : scrapbook::openFiles(chosen);
    case FolderEntry::insert:
      return insertFiles(chosen);
    case FolderEntry::cut:
    case FolderEntry::copy:
      if (first) copyFiles(chosen, FolderEntry(entry) == FolderEntry::cut);
      return;
    case FolderEntry::paste:
      return pasteFiles(first && first->isFolder ? folders::open(first->address) : folder_);
    case FolderEntry::rename:
      if (!first) return;
      flyOut_.close();
      if (chosen.folder != folder_) {
        folders_->SetFocus();
        return folders_->EditCell(tree_->find(first->address).row);
      }
      list().SetFocus();
      return editName(model_->rowOf(first->address));
    case FolderEntry::remove:
      return removeFiles(chosen);
    case FolderEntry::properties: {
      const std::string path = first ? chosen.folder->pathOf(*first).string() : std::string();
      const std::string about = path.empty() ? std::string() : FilePreview::of(path).everything();
      ShowMessageWithCaption(MB_OK | MB_ICONINFORMATION, first->name,
                             about.empty() ? folders::kindOf(*first).name : about);
      return;
    }
    case FolderEntry::newFolder:
      toEdit_ = makeFolder(folder_);
      return Refresh();
    case FolderEntry::selectAll:
      return selectRows(model_->rowsIn(topRow));
    case FolderEntry::refresh:
      return Refresh();
    case FolderEntry::tree:
      return ShowTree(!showsTree_);
    case FolderEntry::hidden:
      model_->showHidden(!model_->showsHidden());
      refreshList();
      return showState();
    case FolderEntry::descending:
      order.isDescending = !order.isDescending;
      return SetOrder(order);
    case FolderEntry::thumbnailSize: {
      ThumbnailSizeDialog dialog(thumbnailSide_);
      if (dialog.DoModal() != IDOK) return;
      thumbnailSide_ = dialog.side;
      return SetLook(Look::thumbnails);
    }
    case FolderEntry::addToFavourites:
      return addToFavourites(folder_);
    case FolderEntry::goToFavourites:
      std::filesystem::create_directories(folders::favourites());
      Navigate(folders::favourites().string());
      return;
    default:
      return;
  }
}

void FolderView::editName(RowId row) {
  if (look_ == Look::details) {
    table_->EditCell(row);
  } else {
    icons_->EditCell(row);
  }
}

void FolderView::rename() {
  const auto [of, name] = *std::exchange(newName_, std::nullopt);
  if (of.items.empty() || name.empty() || name == of.items.front().name) return;
  const std::string address = renameFile(of.folder, of.items.front(), name);
  if (of.folder == folder_) {
    toSelect_ = address;
    Refresh();
  } else if (!address.empty() && folder_->address() == of.items.front().address) {
    Navigate(folders::open(address));
  }
}

void FolderView::beginDrag() {
  const FolderChoice choice = meant();
  if (choice.items.empty()) return;
  const folders::Item* const held = model_->item(currentRow());
  const bool isInTree = choice.folder != folder_;
  dragFiles(isInTree ? *folders_ : list(), choice,
            isInTree || !held ? CBitmap() : thumbnails_->of(folder_, *held));
}

void FolderView::takeDrops() {
  CWnd* const lists[] = {icons_, table_, folders_};
  for (std::size_t i = 0; i < std::size(lists); ++i) {
    FolderDropTarget& target = drops_[i];
    const auto itemAt = [this](CWnd& window, PixelPoint at) -> const folders::Item* {
      if (&window == folders_) return tree_->item(folders_->HitTest(at));
      const RowId row = &window == icons_ ? icons_->HitTest(at) : table_->HitTest(at);
      const folders::Item* const item = model_->item(row);
      return item && item->isFolder ? item : nullptr;
    };
    target.folderAt = [=, this](CWnd& window, PixelPoint at) {
      const folders::Item* const item = itemAt(window, at);
      if (item) return item->takesFiles ? folders::open(item->address) : nullptr;
      return &window == folders_ || !takesFiles_ ? nullptr : folder_;
    };
    target.mark = [=, this](CWnd& window, std::optional<PixelPoint> at) {
      const bool isOnFolder = at && itemAt(window, *at);
      if (&window == icons_) {
        icons_->ShowSpot(isOnFolder ? icons_->HitTest(*at) : topRow);
      } else {
        auto& table = static_cast<CRowsCtrl&>(window);
        table.ShowSpot(isOnFolder ? std::optional(RowSpot{table.HitTest(*at), RowSpot::Side::on})
                                  : std::nullopt);
      }
    };
    target.Register(*lists[i]);
  }
}

}  // namespace scrapbook
