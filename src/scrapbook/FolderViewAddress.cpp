// The field in which the user sees where he is, and types or chooses where he wants to go.

#include "base/Text.h"
#include "folders/Places.h"
#include "module/scrapbook/FolderView.h"
#include "names/dialogs/FolderView.h"
#include "windows/controls/CComboBox.h"

namespace scrapbook {

namespace ui = dialogs::FolderView;

void FolderView::showAddress() {
  SetDlgItemText(ui::address, folder_->shownAddress());
}

void FolderView::offerAddresses() {
  auto& field = *GetDlgItem<CComboBox>(ui::address);
  // Read before the list is filled and written back at the end, so that what the user is typing
  // outlasts the change. The names keep the order of offered_, since OnAddressChosen() uses the
  // position as an index. Depth 2 puts eight blanks before a name.
  const std::string typed = GetDlgItemText(ui::address);
  std::vector<folders::Item> inside;
  for (const RowId row : model_->rowsIn(topRow)) {
    if (const folders::Item* const item = model_->item(row); item->isFolder)
      inside.push_back(*item);
  }
  offered_ = addressesAround(folder_, inside);
  std::vector<std::string> names;
  for (const OfferedAddress& each : offered_)
    names.push_back(std::string(std::size_t(4 * each.depth), ' ') + each.name);
  field.SetStrings(names);
  for (std::size_t i = 0; i < offered_.size(); ++i) field.SetItemIcon(int(i), offered_[i].icon);
  SetDlgItemText(ui::address, typed);
}

void FolderView::OnAddressChosen() {
  // With nothing chosen, -1 turns into the largest std::size_t and fails the comparison below.
  const auto chosen = std::size_t(GetDlgItem<CComboBox>(ui::address)->GetCurSel());
  if (chosen < offered_.size()) Navigate(folders::open(std::string(offered_[chosen].address)));
}

// The order of the tests matters. A name in the folder is looked for before the text is read as an
// address, so a file called a:b is found despite its colon. Only the first character of ~/Art is
// replaced, by the home folder.
void FolderView::OnAddress() {
  std::string typed(trimmed(GetDlgItemText(ui::address)));
  if (typed.empty()) return;
  if (folder_ && typed == folder_->shownAddress()) return Refresh();
  if (typed == "~" || typed.starts_with("~/")) typed.replace(0, 1, folders::home().string());
  if (typed == "..") return GoUp();
  // A name means what is in the folder, whose address may be no way to it.
  for (const RowId row : model_->rowsIn(topRow)) {
    if (const folders::Item* item = model_->item(row); item && item->name == typed)
      return Navigate(std::string(item->address));
  }
  // A leading slash or a colon anywhere makes an address whole. Otherwise it continues that of the
  // folder: sub/x typed in /a leads to /a/sub/x.
  const bool isWhole = typed.front() == '/' || typed.find(':') != typed.npos;
  Navigate(isWhole || !folder_ ? typed : folder_->address() + "/" + typed);
}

}  // namespace scrapbook
