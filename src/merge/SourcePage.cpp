// Where the data comes from: a file, an address book or a database.

#include "base/Strings.h"
#include "module/app/Messages.h"
#include "module/controls/Busy.h"
#include "module/controls/DialogItems.h"
#include "module/docview/files/Exporting.h"
#include "module/merge/CODBCManager.h"
#include "module/merge/DataFiles.h"
#include "module/merge/MergePages.h"
#include "module/merge/WCCManager.h"
#include "names/dialogs/MergeDataSource.h"
#include "names/dialogs/MergeSource.h"
#include "names/dialogs/MergeStart.h"
#include "names/dialogs/MergeTable.h"
#include "names/texts/merge.h"
#include "windows/CWaitCursor.h"
#include "windows/Report.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CListBox.h"

namespace merge {

namespace {

/// The user names a data source, until it answers.
bool connect(CODBCManager& databases) {
  using enum dialogs::MergeDataSource::Control;
  // An empty answer lets the dialog handle the message as usual; a value means that it is dealt
  // with.
  const auto answer = [&](CDialog& dialog, const MSG& message) -> std::optional<LRESULT> {
    if (message.message == WM_INITDIALOG)
      dialog.GetDlgItem<CComboBox>(source)->SetStrings(databases.dataSources());
    // The list is filled first, then OK is set by whether a source is named. Later commands from
    // the controls check it again.
    if (message.message == WM_INITDIALOG || message.message == WM_COMMAND)
      dialog.enableItem(IDOK, !dialog.GetDlgItemText(source).empty());
    if (!isPressed(IDOK, message)) return std::nullopt;
    const CWaitCursor wait;
    const Result connected =
        databases.Connect({dialog.GetDlgItemText(source), dialog.GetDlgItemText(user),
                           dialog.GetDlgItemText(password)});
    // On success the press of OK goes on and closes the dialog. After a failure it is swallowed by
    // the 0 below, so the user can correct the entries and try again.
    if (succeeds(connected)) return std::nullopt;
    return 0;
  };
  return RunModalDialogBox(nullptr, answer, dialogs::mergeDataSource) == IDOK;
}

// Lets the user choose a table and shows its columns as a help. The manager must be connected
// before the dialog opens, since the tables are listed while it is being set up.
class CPrintMergeSelectODBCTableDlg : public CDialog {
 public:
  explicit CPrintMergeSelectODBCTableDlg(CODBCManager& databases)
      : CDialog(dialogs::mergeTable), databases_(databases) {}

  // Follows the selection while the dialog is open, so it is an answer only after IDOK.
  std::string table;

 protected:
  using enum dialogs::MergeTable::Control;

  const MessageMap& GetMessageMap() const override {
    using Dialog = CPrintMergeSelectODBCTableDlg;
    static const auto map = MessageMapOf<Dialog>(CDialog::GetMessageMap())
                                .control(LBN_SELCHANGE, tables, &Dialog::showColumns);
    return map;
  }
  bool OnInitDialog() override {
    const CWaitCursor wait;
    auto& list = *GetDlgItem<CListBox>(tables);
    if (const auto names = databases_.ListTables(); succeeds(names.result())) {
      for (const std::string& name : *names) list.AddString(name);
    }
    // Selecting from code sends no LBN_SELCHANGE, so showColumns is called by hand. It also runs
    // for an empty list, where it turns OK off.
    if (list.GetCount() > 0) list.SetCurSel(0);
    showColumns();
    return CDialog::OnInitDialog();
  }

 private:
  void showColumns() {
    // Negative when nothing is selected.
    const int chosen = GetDlgItem<CListBox>(tables)->GetCurSel();
    enableItem(IDOK, chosen >= 0);
    auto& list = *GetDlgItem<CListBox>(columns);
    list.ResetContent();
    if (chosen < 0) return;
    const CWaitCursor wait;
    table = GetDlgItem<CListBox>(tables)->GetText(chosen);
    const auto names = databases_.GetColumnNames(table);
    // The table can still be chosen when its columns cannot be read; their list then stays empty.
    if (!names) return;
    for (const std::string& name : *names) list.AddString(name);
  }

  CODBCManager& databases_;
};

// Lets the user pick one of three kinds of source and reads it on Next. kind_ holds the choice on
// the page, chosen() the name that goes with it, and refresh() enables what fits. The merge data
// takes over the choice after the reading has succeeded.
class SourcePage : public CPropertyPage {
 public:
  explicit SourcePage(CMergeData& data) : CPropertyPage(dialogs::mergeSource), data_(data) {}

 protected:
  using Source = CMergeData::Source;
  using enum dialogs::MergeSource::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map =
        MessageMapOf<SourcePage>(CPropertyPage::GetMessageMap())
            .command(fromFile, [](SourcePage& page) { page.choose(Source::file); })
            .command(fromBook, [](SourcePage& page) { page.choose(Source::addressBook); })
            .command(fromDatabase, [](SourcePage& page) { page.choose(Source::database); })
            .command(browse, &SourcePage::OnBrowse)
            .command(chooseTable, &SourcePage::OnChooseTable)
            .control(EN_CHANGE, file, &SourcePage::refresh)
            .control(CBN_SELCHANGE, book, &SourcePage::refresh);
    return map;
  }

  bool OnInitDialog() override {
    const CWaitCursor wait;
    // Searches the folders for address books, so those added since the last time the page was made
    // are found. It has to precede ListMergeSources.
    books_.emplace();
    if (auto databases = CODBCManager::acquire()) databases_ = *databases;
    CComboBox& list = *GetDlgItem<CComboBox>(book);
    list.SetStrings(books_->ListMergeSources());
    const bool hasBooks = list.GetCount() > 0;
    // The first book is the default; the one used before, if there was one, is selected further
    // down.
    if (hasBooks) list.SetCurSel(0);
    enableItem(fromBook, hasBooks);
    // Without a manager the choice of a database cannot be made, which keeps the code behind it
    // from using a null pointer.
    enableItem(fromDatabase, databases_ != nullptr);
    if (data_.sourceKind == Source::file) SetDlgItemText(file, data_.source);
    if (data_.sourceKind == Source::addressBook) list.SelectString(data_.source);
    return CPropertyPage::OnInitDialog();
  }

  bool OnSetActive() override {
    // Typed records have no button here, so the page starts with a file.
    if (data_.sourceKind == Source::typed) data_.sourceKind = Source::file;
    kind_ = data_.sourceKind;
    CheckRadioButton(fromFile, fromDatabase, buttonOf(kind_));
    refresh();
    return true;
  }

  // Names the page to go to, whichever one stands before this in the wizard.
  int OnWizardBack() override { return dialogs::mergeStart; }

  int OnWizardNext() override {
    const std::string source = chosen();
    // What the user has corrected in the records from there stays when he comes back.
    if (kind_ == data_.sourceKind && source == data_.source && data_.hasUnsaved()) return 0;
    // Reading goes into an object of its own, so a failure or a stop halfway leaves the present
    // records whole.
    CMergeData read;
    const Result loaded =
        answerStoppable<Result>(loadString(texts::mergeReading), [&](Progress& progress) {
          switch (kind_) {
            case Source::addressBook:
              // Address books are read without reporting progress; the other two kinds are given
              // it.
              return books_->load(read, source);
            case Source::database:
              return databases_->load(read, source, progress);
            default:
              return LoadFromFile(read, source, progress);
          }
        });
    // What was typed before is still there.
    if (!succeeds(loaded)) return -1;
    data_.take(std::move(read));
    // Fresh from their source, the records have nothing unsaved. Without this the check above
    // would take them for corrected ones and not read the source again.
    data_.markSaved();
    // Kind and name are kept together, because the next pass compares both to tell whether the
    // source is still the same.
    data_.sourceKind = kind_;
    data_.source = source;
    return 0;
  }

 private:
  static int buttonOf(Source kind) {
    return kind == Source::addressBook ? fromBook
           : kind == Source::database  ? fromDatabase
                                       : fromFile;
  }

  // Reads the control that belongs to kind_, so kind_ has to be set before this or refresh is
  // called.
  std::string chosen() const {
    return GetDlgItemText(kind_ == Source::addressBook ? book
                          : kind_ == Source::database  ? table
                                                       : file);
  }

  void choose(Source kind) {
    kind_ = kind;
    refresh();
  }

  // Next needs a name for the chosen kind. A file name left in its box does not count once a
  // database is chosen.
  void refresh() {
    enableItem(file, kind_ == Source::file);
    enableItem(browse, kind_ == Source::file);
    enableItem(book, kind_ == Source::addressBook);
    enableItem(table, kind_ == Source::database);
    enableItem(chooseTable, kind_ == Source::database);
    GetSheet()->SetWizardButtons(chosen().empty() ? PSWIZB_BACK : PSWIZB_BACK | PSWIZB_NEXT);
  }

  void OnBrowse() {
    CFileDialog dialog(CFileDialog::For::opening);
    dialog.types = dataFileTypes();
    std::string all;
    // Joins the patterns with semicolons, so "*.csv" and "*.txt" become "*.csv;*.txt". The entry
    // that shows every kind of data file then goes to the front of the list.
    for (const CFileDialog::Type& type : dialog.types)
      all += (all.empty() ? "" : ";") + type.patterns;
    dialog.types.insert(dialog.types.begin(), {loadString(texts::mergeFilesAll), all});
    if (dialog.DoModal() == IDOK) SetDlgItemText(file, dialog.GetPathName());
    refresh();
  }

  // Asks for the connection each time, then for a table. Cancelling either dialog keeps the table
  // chosen before.
  void OnChooseTable() {
    if (connect(*databases_)) {
      CPrintMergeSelectODBCTableDlg dialog(*databases_);
      if (dialog.DoModal() == IDOK) SetDlgItemText(table, dialog.table);
    }
    // The map listens to changes of the file and the book, not of the table, so Next is updated by
    // hand.
    refresh();
  }

  CMergeData& data_;
  // May differ from data_.sourceKind until Next has read the source.
  Source kind_ = Source::file;
  // Empty until OnInitDialog, because making the manager already searches folders and reads files.
  std::optional<WCCManager> books_;
  /// Null where no drivers are installed.
  std::shared_ptr<CODBCManager> databases_;
};

}  // namespace

std::unique_ptr<CPropertyPage> makeSourcePage(CMergeData& data) {
  return std::make_unique<SourcePage>(data);
}

}  // namespace merge
