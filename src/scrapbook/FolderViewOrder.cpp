// Columns of the list, the order that the user wants by them, and how he has set up single folders.

#include "base/Strings.h"
#include "module/scrapbook/FolderView.h"
#include "names/dialogs/FolderView.h"
#include "names/texts/scrapbook.h"

namespace scrapbook {

std::vector<std::string> FolderView::columnTitles() const {
  std::vector<std::string> titles;
  for (const TextId title :
       {texts::browseName, texts::browseSize, texts::browseKind, texts::browseChanged}) {
    titles.push_back(loadString(title));
  }
  if (folder_) std::ranges::move(folder_->detailTitles(), std::back_inserter(titles));
  // Each title needs a width, and there are twelve. With four fixed titles and ten details, the
  // last two details are left out.
  titles.resize(std::min(titles.size(), std::size(widths_)));
  return titles;
}

void FolderView::showColumns() {
  std::vector<RowColumn> columns;
  // The number of columns so far is the index of the one being added, and so finds its width.
  for (std::string& title : columnTitles())
    columns.push_back({std::move(title), widths_[columns.size()]});
  GetDlgItem<CRowsCtrl>(dialogs::FolderView::table)->SetColumns(columns);
}

void FolderView::SetOrder(const Order& order) {
  order_ = order;
  model_->setOrder(order);
  list_.showOrder(order);
  list_.refresh();
}

Order FolderView::orderBy(Column column) const {
  // Details are numbered from 0 for the folder, so the second detail column asks about detail 1;
  // the size column asks without a number. The folder decides whether dates, sizes and details
  // begin descending. Other columns begin ascending, as does everything without a folder.
  const bool isDetail = column >= Column::firstDetail;
  const auto detail = isDetail
                          ? std::optional(std::size_t(column) - std::size_t(Column::firstDetail))
                          : std::nullopt;
  if (column == Column::changed) return {column, folder_ && folder_->beginsWithNewest()};
  const bool canBeLarge = isDetail || column == Column::size;
  return {column, canBeLarge && folder_ && folder_->beginsWithLargest(detail)};
}

void FolderView::OnColumnClick(const NMROWS& column) {
  const Order& now = model_->order();
  const auto clicked = Column(column.column);
  // A second click on the same column only turns the direction round.
  SetOrder(now.column == clicked ? Order{clicked, !now.isDescending} : orderBy(clicked));
}

FolderLook FolderView::present() const {
  return {look(), order_, widths_};
}

// Compares with what the user found on arrival, so that a folder he merely passes through gets no
// look of its own.
void FolderView::keepLook() {
  // Lists of what was found have no place of their own.
  if (folder_ && parts_.hasWay && present() != found_) looks_.keep(folder_->address(), present());
}

void FolderView::recallLook() {
  if (const FolderLook* const own = parts_.hasWay ? looks_.of(folder_->address()) : nullptr) {
    order_ = own->order;
    if (std::exchange(widths_, own->widths) != own->widths) showColumns();
    SetLook(own->look);
  }
  // Taken last, with the folder's own look in place; else that look would count as a change by the
  // user.
  found_ = present();
}

}  // namespace scrapbook
