#include "module/docview/files/KeywordSearchDialog.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "base/UserText.h"
#include "module/controls/Busy.h"
#include "names/texts/files.h"
#include "windows/Keys.h"
#include "windows/controls/CListCtrl.h"

namespace {

using enum dialogs::KeywordSearch::Control;

/// As it was typed last, for the next search.
std::string lastQuery;
bool searchedSubfolders = true;

std::chrono::system_clock::time_point clockTime(std::filesystem::file_time_type time) {
  return std::chrono::system_clock::now() +
         std::chrono::duration_cast<std::chrono::system_clock::duration>(
             time - std::filesystem::file_time_type::clock::now());
}

}  // namespace

const MessageMap& KeywordSearchDialog::GetMessageMap() const {
  static const auto map =
      MessageMapOf<KeywordSearchDialog>(CDialog::GetMessageMap())
          .command(searchButton, &KeywordSearchDialog::search)
          .notify(LVN_ITEMCHANGED, list,
                  [](KeywordSearchDialog& dialog) {
                    dialog.enableItem(IDOK,
                                      dialog.GetDlgItem<CListCtrl>(list)->GetSelectionMark() >= 0);
                  })
          .notify(LVN_DBLCLK, list, [](KeywordSearchDialog& dialog) { dialog.OnOK(); });
  return map;
}

bool KeywordSearchDialog::OnInitDialog() {
  CListCtrl& rows = *GetDlgItem<CListCtrl>(list);
  rows.InsertColumn(0, loadString(texts::keywordsColumnName), 170);
  rows.InsertColumn(1, loadString(texts::keywordsColumnKeywords), 170);
  rows.InsertColumn(2, loadString(texts::keywordsColumnFolder), 160);
  rows.InsertColumn(3, loadString(texts::keywordsColumnSize), 80);
  rows.InsertColumn(4, loadString(texts::keywordsColumnChanged), 130);
  SetDlgItemText(keywords, lastQuery);
  CheckDlgButton(subfolders, searchedSubfolders);
  SetDlgItemText(status, filled(loadString(texts::keywordsBelow), {folder_.string()}));
  enableItem(IDOK, false);
  return CDialog::OnInitDialog();
}

bool KeywordSearchDialog::PreTranslateMessage(MSG& message) {
  const bool isEnter = message.message == WM_KEYDOWN && message.wParam.number() == VK_RETURN;
  if (!isEnter || !GetDlgItem(keywords)->HasFocus()) return CDialog::PreTranslateMessage(message);
  search();
  return true;
}

void KeywordSearchDialog::search() {
  lastQuery = GetDlgItemText(keywords);
  searchedSubfolders = IsDlgButtonChecked(subfolders);
  found_ = answerStoppable<std::vector<FoundDrawing>>(
      loadString(texts::keywordsRunning),
      [folder = folder_, query = KeywordQuery(lastQuery), deep = searchedSubfolders](
          Progress& progress) { return searchDrawings(folder, query, deep, progress); });
  CListCtrl& rows = *GetDlgItem<CListCtrl>(list);
  rows.DeleteAllItems();
  for (const FoundDrawing& each : found_) {
    const int row = rows.InsertItem(-1, each.path.stem().string());
    rows.SetItemText(row, 1, each.keywords);
    rows.SetItemText(row, 2, each.path.parent_path().lexically_relative(folder_).string());
    rows.SetItemText(row, 3, fileSizeText(each.size));
    rows.SetItemText(row, 4, timeText(clockTime(each.changed)));
  }
  SetDlgItemText(status, found_.empty() ? loadString(texts::keywordsFoundNone)
                                        : filled(loadString(texts::keywordsFound),
                                                 {std::to_string(found_.size())}));
  enableItem(IDOK, !found_.empty());
  if (found_.empty()) return;
  rows.SelectItem(0);
  rows.SetFocus();
}

void KeywordSearchDialog::OnOK() {
  for (const int row : GetDlgItem<CListCtrl>(list)->selectedItems())
    paths_.push_back(found_.at(std::size_t(row)).path.string());
  if (!paths_.empty()) EndDialog(IDOK);
}
