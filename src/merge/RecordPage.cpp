// The records: typed, checked and marked for printing.

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/controls/SheetClipboard.h"
#include "module/merge/MergePages.h"
#include "module/merge/RecordSheet.h"
#include "names/dialogs/MergeRecords.h"
#include "names/texts/merge.h"
#include "windows/Keys.h"
#include "windows/controls/CButton.h"
#include "windows/controls/WNumbox.h"

namespace merge {

namespace {

// Lets the user walk through, type, paste and delete records, in a table or in a form for one of
// them. A RecordSheet, shared with the sheet control, turns the data into cells, and rows_->shown
// decides between the two views. Buttons, the number box and notices of the sheet end in goTo,
// showAs or the request handlers, which change data_ or current_ and then let showPlace bring the
// number box and buttons into line. OnInitDialog has to make rows_ before these can run.
class RecordPage : public CPropertyPage {
 public:
  explicit RecordPage(CMergeData& data) : CPropertyPage(dialogs::mergeRecords), data_(data) {}

 protected:
  using enum dialogs::MergeRecords::Control;

  const MessageMap& GetMessageMap() const override {
    // The map is built once and shared by all pages of this class, so the handlers get the page as
    // an argument instead of capturing it.
    static const auto map =
        MessageMapOf<RecordPage>(CPropertyPage::GetMessageMap())
            .command(first, [](RecordPage& page) { page.goTo(0); })
            .command(previous, [](RecordPage& page) { page.goTo(page.current_ - 1); })
            .command(next, [](RecordPage& page) { page.goTo(page.current_ + 1); })
            .command(last, [](RecordPage& page) { page.goTo(page.count() - 1); })
            .command(tableView, [](RecordPage& page) { page.showAs(false); })
            .command(formView, [](RecordPage& page) { page.showAs(true); })
            .command(add, &RecordPage::OnAdd)
            .command(remove, &RecordPage::OnDelete)
            .control(NBN_CHANGE, record,
                     [](RecordPage& page) {
                       // The box counts from 1 and current_ from 0: a typed 3 goes to place 2.
                       page.goTo(int(page.GetDlgItem<WNumbox>(record)->GetValue()) - 1);
                     })
            .notify(SHN_SELCHANGED, sheet, &RecordPage::OnCell)
            .notify(SHN_REQUEST, sheet, &RecordPage::OnRequest);
    return map;
  }

  bool OnInitDialog() override {
    constexpr std::pair<int, const char*> icons[] = {
        {first, "go-first"}, {previous, "go-previous"},        {next, "go-next"},
        {last, "go-last"},   {tableView, "view-list-details"}, {formView, "view-form"}};
    for (const auto& [button, icon] : icons) GetDlgItem<CButton>(button)->SetIcon(icon);
    // RecordSheet calls this after typing or pasting behind the last record has added one. The new
    // record is the last, so the current place moves there, and the sheet is drawn again with a
    // fresh empty row.
    rows_ = std::make_shared<RecordSheet>(data_, [this] {
      current_ = count() - 1;
      sheetOf().Refresh();
      showPlace();
    });
    sheetOf().SetModel(rows_);
    return CPropertyPage::OnInitDialog();
  }

  bool OnSetActive() override {
    GetSheet()->SetWizardButtons(PSWIZB_BACK | PSWIZB_NEXT);
    // Coming back keeps the view that was left. showAs also clamps current_, which may lie behind
    // the end after OnKillActive has deleted records.
    showAs(rows_->shown.has_value());
    sheetOf().SetFocus();
    return true;
  }

  /// Enter goes to the record whose number was typed, not to the next page.
  bool PreTranslateMessage(MSG& message) override {
    if (message.message != WM_KEYDOWN || message.wParam.number() != VK_RETURN ||
        message.hwnd != GetDlgItem(record)->GetSafeHwnd()) {
      return CPropertyPage::PreTranslateMessage(message);
    }
    sheetOf().SetFocus();
    return true;
  }

  // Rows that were begun and left empty do not reach the other pages. Records may move up or
  // vanish here, so places remembered from before are no longer valid.
  bool OnKillActive() override {
    data_.deleteEmptyRecords();
    return CPropertyPage::OnKillActive();
  }
  // Returns 0 to go on and -1 to stay. One record with something in it is enough; empty ones do
  // not count.
  int OnWizardNext() override {
    if (std::ranges::any_of(data_.records(), [](const auto& each) { return !each.isEmpty(); }))
      return 0;
    ShowWarningById(texts::mergeNoRecords);
    return -1;
  }

 private:
  CSheetCtrl& sheetOf() const { return *GetDlgItem<CSheetCtrl>(sheet); }
  // At least 1, even without records, so that clamping to count() - 1 and the range of the number
  // box stay valid. Code that needs to know whether a record exists has to ask data_.
  int count() const { return std::max(1, int(data_.records().size())); }

  // The model must know the view before SetColumns, because columns() and the rows depend on
  // shown. goTo at the end selects the cell or record and updates the buttons.
  void showAs(bool isForm) {
    current_ = std::clamp(current_, 0, count() - 1);
    rows_->shown = isForm ? std::optional(std::size_t(current_)) : std::nullopt;
    CheckDlgButton(isForm ? formView : tableView, true);
    sheetOf().SetColumns(rows_->columns());
    sheetOf().Refresh();
    goTo(current_);
  }

  // Takes any number, so previous and next need no check of their own. In the form the model is
  // pointed at another record; in the table the selection moves.
  void goTo(int place) {
    current_ = std::clamp(place, 0, count() - 1);
    if (rows_->shown) {
      rows_->shown = std::size_t(current_);
      sheetOf().Refresh();
    } else {
      // Column 0 holds the ticks for printing, so the selection goes to a field and otherwise
      // stays in its column.
      const int column = std::max(1, sheetOf().currentCell().column);
      const SheetCell cell{RowId(current_), column};
      sheetOf().SelectCells(cell, cell);
    }
    showPlace();
  }

  // Has to run after whatever changes current_ or the number of records. With 5 records and
  // current_ at 2, the box shows 3 in a range from 1 to 5.
  void showPlace() {
    GetDlgItem<WNumbox>(record)->Initialize({.range = {1, double(count())}, .unit = Unit::integer},
                                            current_ + 1);
    SetDlgItemText(countLabel,
                   filled(loadString(texts::mergeRecordCount), {std::to_string(count())}));
    for (const int button : {first, previous}) enableItem(button, current_ > 0);
    for (const int button : {next, last}) enableItem(button, current_ < count() - 1);
    // Asks the data and not count(), which says 1 even when there is nothing to delete.
    enableItem(remove, !data_.records().empty());
  }

  void OnCell(NMSHEET& chosen) {
    // In the form a row is a field, not a record, and the empty row of the table is no record yet;
    // neither moves the current place.
    if (rows_->shown || chosen.cell.row >= data_.records().size()) return;
    current_ = int(chosen.cell.row);
    showPlace();
  }

  void OnRequest(NMSHEET& request) {
    using enum NMSHEET::Request;
    const auto what = request.request;
    // Behind the ticks for printing
    const int firstField = rows_->shown ? 0 : 1;
    if (what == copy || what == cut) {
      const auto textOf = [this](const SheetCell& cell) {
        return rows_->cell(cell.row, cell.column).text;
      };
      // A cut that could not be copied stops here, before its cells are emptied.
      if (!copyCells(sheetOf(), loadString(texts::mergeTitle), textOf, firstField)) return;
    }
    if (what == cut || what == clear) {
      for (const SheetCell& cell : sheetOf().selectedCells()) {
        // The empty row of the table is passed over, because edit would begin a record there even
        // for an empty text.
        if (rows_->shown || cell.row < data_.records().size()) change(cell, {});
      }
    }
    if (what == paste) {
      // What comes over records keeps its place; behind them, as in files, an empty row is none.
      TextTable table = copiedTable();
      const std::vector<SheetCell> chosen = sheetOf().selectedCells();
      RowId row = chosen.empty() ? sheetOf().currentCell().row : chosen.front().row;
      // The lines are counted from the row where pasting begins. With 3 records and a start at row
      // 2, the lines "a", "" and "b" would fall on rows 2, 3 and 4; the empty one is new and goes,
      // so "b" lands on row 3.
      std::erase_if(table, [&](const auto& values) {
        const bool isNew = !rows_->shown && row++ >= data_.records().size();
        return isNew &&
               std::ranges::all_of(values, [](const auto& each) { return trimmed(each).empty(); });
      });
      // Behind the last record new ones begin.
      std::vector<RowId> rows = rows_->rowsIn(topRow);
      // rowsIn gives one row more than there are records. With 3 records and 4 lines it is
      // extended from 4 rows to 7, enough to begin in the empty row.
      while (!rows_->shown && rows.size() < data_.records().size() + table.size())
        rows.push_back(rows.size());
      const int columns = int(rows_->columns().size());
      for (const auto& [cell, text] : pastedInto(sheetOf(), table, rows, columns, firstField))
        change(cell, std::string(trimmed(text)));
    }
    sheetOf().Refresh();
    showPlace();
  }

  // Pasting and clearing do not pass through typing in a cell, so what the model says about
  // editing is checked here.
  void change(const SheetCell& cell, const std::string& text) {
    if (rows_->cell(cell.row, cell.column).isEditable) rows_->edit(cell.row, cell.column, text);
  }

  void OnAdd() {
    const std::size_t added = data_.AddRecord();
    data_.numberRecord(added);
    // The sheet must learn of the new row before goTo selects a cell in it. The record was added
    // directly to the data, so the callback of RecordSheet does not run.
    sheetOf().Refresh();
    goTo(int(added));
    sheetOf().SetFocus();
  }

  void OnDelete() {
    data_.DeleteRecord(std::size_t(current_));
    sheetOf().Refresh();
    // The same place now holds the record that followed. After the last of 5 is deleted, place 4
    // is clamped to 3.
    goTo(current_);
  }

  CMergeData& data_;
  std::shared_ptr<RecordSheet> rows_;
  // Counted from 0. It is 0 without records too, so it need not name an existing one.
  int current_ = 0;
};

}  // namespace

// The page keeps a reference, so the data must outlive it.
std::unique_ptr<CPropertyPage> makeRecordPage(CMergeData& data) {
  return std::make_unique<RecordPage>(data);
}

}  // namespace merge
