#include "module/albums/CListDialog.h"

#include <numeric>

#include "base/Strings.h"
#include "names/dialogs/FileProblems.h"
#include "names/texts/albums.h"
#include "windows/controls/CRowsCtrl.h"

namespace albums {

namespace {

class Rows : public RowModel {
 public:
  explicit Rows(std::vector<Problem> problems) : problems_(std::move(problems)) {}

  std::vector<RowId> rowsIn(RowId) const override {
    std::vector<RowId> rows(problems_.size());
    std::iota(rows.begin(), rows.end(), RowId(0));
    return rows;
  }
  RowCell cell(RowId row, int column) const override {
    const Problem& problem = problems_[row];
    return {column == 0 ? problem.file : problem.reason};
  }

 private:
  std::vector<Problem> problems_;
};

}  // namespace

CListDialog::CListDialog(std::vector<Problem> problems, std::string message, std::string title)
    : CDialog(dialogs::fileProblems),
      problems_(std::move(problems)),
      message_(std::move(message)),
      title_(std::move(title)) {}

bool CListDialog::OnInitDialog() {
  SetWindowText(title_);
  SetDlgItemText(dialogs::FileProblems::about, message_);
  auto& table = *GetDlgItem<CRowsCtrl>(dialogs::FileProblems::files);
  constexpr int fileWidth = 240;
  table.SetColumns(
      {{loadString(texts::albumFile), fileWidth}, {loadString(texts::albumReason), 0}});
  table.SetModel(std::make_shared<Rows>(std::move(problems_)));
  return CDialog::OnInitDialog();
}

}  // namespace albums
