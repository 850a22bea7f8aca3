/*
 * Edits the data fields of a drawing in a dialog: a list with one row per field, and check boxes
 * and a format for the chosen rows. The row model keeps no fields of its own but reads them from
 * the current version of the document. Changes to boxes, formats and cells other than the name
 * work on copies, which change() writes back as one step before refresh() sets the controls from
 * the document again. A second dialog picks the format text, where an empty format stands for the
 * first of usualFormats.
 */
#include "module/objectmanager/FieldEditor.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/operations/ObjectData.h"
#include "module/app/Messages.h"
#include "module/controls/DialogItems.h"
#include "module/objectmanager/AdvancedData.h"
#include "module/objectmanager/ObjectDataRows.h"
#include "names/dialogs/FieldFormat.h"
#include "names/texts/objectmanager.h"
#include "tools/base/Creation.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CListBox.h"

using document::DataField;
using document::DataFormat;
namespace ui = dialogs::DataFields;

namespace {

// Ties a check box to its flag, so that the message map, refresh(), OnNew() and OnSwitch() can
// treat the boxes alike.
struct Switch {
  int box;
  bool DataField::*part;
};
constexpr Switch switches[] = {{ui::sumsMembers, &DataField::sumsMembers},
                               {ui::isForAll, &DataField::isForAll},
                               {ui::isUsual, &DataField::isUsual}};

/// What a format makes of a number, or of a day.
std::string sampleOf(const std::string& format) {
  // A format that cannot be read gives its reason as the sample, so the user sees what is wrong
  // while still typing.
  const auto read = DataFormat::read(format);
  if (!read) return read.reason();
  constexpr double number = 1234.5, day = 46022.75;
  const bool isDate = read->type() == DataFormat::Type::date;
  const bool isLength = read->type() == DataFormat::Type::length;
  return read->write({isDate ? document::DataValue::Kind::date : document::DataValue::Kind::number,
                      isDate     ? day
                      : isLength ? number * unitsPerMillimetre
                                 : number});
}

/// Those that most drawings get along with; any other can be typed.
constexpr const char* usualFormats[] = {
    "General",    "0",          "0.###",       "0.00",
    "#,##0.00",   "0 %",        "0.00 \"kg\"", "0.00 €",
    "$ 0.00",     "0.0 mm",     "0.00 in",     "0.00 m",
    "dd.MM.yyyy", "MM/dd/yyyy", "yyyy-MM-dd",  "yyyy-MM-dd hh:mm"};

// The text field decides: a choice in the list only fills it, and OnOK() reads nothing else.
class FormatDialog : public CDialog {
 public:
  explicit FormatDialog(std::string format)
      : CDialog(dialogs::fieldFormat), format(std::move(format)) {}
  std::string format;

 protected:
  using enum dialogs::FieldFormat::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<FormatDialog>(CDialog::GetMessageMap())
                                .control(LBN_SELCHANGE, formats, &FormatDialog::OnChoice)
                                .control(LBN_DBLCLK, formats, &FormatDialog::OnOK)
                                .control(EN_CHANGE, own, &FormatDialog::showSample);
    return map;
  }
  bool OnInitDialog() override {
    auto& list = *GetDlgItem<CListBox>(formats);
    for (const char* each : usualFormats) {
      // OnChoice() takes the row as an index into usualFormats, so the list box has to keep the
      // order in which the rows are added.
      const int place = list.AddString(std::string(each) + "   " + sampleOf(each));
      // An empty format chooses the first row. One that is not in the list leaves no row chosen
      // and stands in the text field only.
      if (each == format || (place == 0 && format.empty())) list.SetCurSel(place);
    }
    SetDlgItemText(own, format.empty() ? usualFormats[0] : format);
    showSample();
    return CDialog::OnInitDialog();
  }
  void OnOK() override {
    const std::string typed(trimmed(GetDlgItemText(own)));
    // An unreadable format leaves the dialog open and the member as it was.
    if (const auto read = DataFormat::read(typed); !read) return ShowWarningText(read.reason());
    // The first usual format is stored as an empty string, the same form in which refresh() and
    // OnInitDialog() expect it.
    format = typed == usualFormats[0] ? std::string() : typed;
    CDialog::OnOK();
  }

 private:
  void OnChoice() {
    const int place = GetDlgItem<CListBox>(formats)->GetCurSel();
    // Without a chosen row the place is negative, and the typed text stays.
    if (place >= 0) SetDlgItemText(own, usualFormats[place]);
  }
  void showSample() { SetDlgItemText(sample, sampleOf(GetDlgItemText(own))); }
};

}  // namespace

// The argument changes only if the dialog is left with OK.
bool chooseFieldFormat(std::string& format) {
  FormatDialog dialog(format);
  if (dialog.DoModal() != IDOK) return false;
  format = dialog.format;
  return true;
}

/// A row is the place of its field. All columns but the first are for advanced users.
class FieldEditor::Rows : public RowModel {
 public:
  enum Column { name, defaultValue, constraint, type, target };

  explicit Rows(FieldEditor& editor) : editor_(editor) {}

  // Looked up at each call, so a row means the field at that place in the current version, and
  // after a deletion perhaps another one than before.
  const document::DataFields& fields() const {
    return *editor_.document_.version().data().dataFields;
  }
  std::vector<RowId> rowsIn(RowId) const override {
    std::vector<RowId> rows(fields().size());
    for (RowId row = 0; row < rows.size(); ++row) rows[row] = row;
    return rows;
  }
  RowCell cell(RowId row, int column) const override {
    const DataField& field = fields()[row];
    const bool isReserved = document::isReserved(field.name);
    // Reserved fields are faint, and of their cells only the default value and the constraint can
    // be edited.
    RowCell cell{.text = column == type     ? std::to_string(field.type)
                         : column == target ? objectmanager::targetOf(field)
                                            : field.*textOf(column),
                 .isFaint = isReserved,
                 .isEditable = !isReserved || column == defaultValue || column == constraint};
    if (column == target) cell.choices = objectmanager::targetsIn(editor_.document_.version());
    for (int i = 0; column == type && i < objectmanager::fieldTypes; ++i)
      cell.choices.push_back(std::to_string(i));
    return cell;
  }
  void edit(RowId row, int column, const std::string& typed) override {
    const std::string text(trimmed(typed));
    if (column == name) {
      // Renaming is a step of its own because it needs the old name as well; change() passes on
      // only the new state of a field.
      return tools::report(LogObjectDataFieldRename(editor_.document_, text, fields()[row].name));
    }
    // Types are single digits: "3" gives 3, while "12" and an empty text give -1 and are turned
    // away below. Other columns ignore the number.
    const int number = text.size() == 1 ? text.front() - '0' : -1;
    if (column == type && (number < 0 || number >= objectmanager::fieldTypes)) return;
    editor_.change({fields()[row]}, [&](DataField& field) {
      if (column == type) {
        field.type = number;
      } else {
        field.*textOf(column) = text == loadString(texts::dataGeneralTarget) ? "" : text;
      }
    });
  }

 private:
  // The type is a number and has no text member, so callers must deal with that column first; it
  // would end up at the name here.
  static std::string DataField::*textOf(int column) {
    return column == defaultValue ? &DataField::defaultValue
           : column == constraint ? &DataField::constraint
           : column == target     ? &DataField::target
                                  : &DataField::name;
  }

  FieldEditor& editor_;
};

// The rows keep a reference to this dialog and must not be used after it is gone.
FieldEditor::FieldEditor(WVGDoc& document)
    : CDialog(dialogs::dataFields), document_(document), rows_(std::make_shared<Rows>(*this)) {}

const MessageMap& FieldEditor::GetMessageMap() const {
  // Built once and shared by all editors, which works because it holds member functions and no
  // object.
  static const auto map = [this] {
    MessageMapOf<FieldEditor> made(CDialog::GetMessageMap());
    made.notify(RWN_SELCHANGED, ui::fields, &FieldEditor::refresh)
        .command(ui::newField, &FieldEditor::OnNew)
        .command(ui::deleteField, &FieldEditor::OnDelete)
        .command(ui::chooseFormat, &FieldEditor::OnFormat)
        .command(ui::giveToObjects, &FieldEditor::OnGiveToObjects);
    for (const Switch& each : switches) made.command(each.box, &FieldEditor::OnSwitch);
    return made;
  }();
  return map;
}

bool FieldEditor::OnInitDialog() {
  if (objectmanager::isDataAdvanced()) {
    constexpr int width = 100;
    std::vector<RowColumn> columns;
    // The titles must stand in the order of Rows::Column, since cell() and edit() tell the columns
    // apart by their place.
    for (const TextId title : {texts::dataField, texts::dataDefaultValue, texts::dataConstraint,
                               texts::dataType, texts::dataTarget}) {
      columns.push_back({loadString(title), width});
    }
    list().SetColumns(columns);
  }
  list().SetModel(rows_);
  if (!rows_->fields().empty()) list().SelectRows({0});
  refresh();
  return CDialog::OnInitDialog();
}

std::vector<DataField> FieldEditor::chosen() const {
  std::vector<RowId> rows = list().selectedRows();
  // In the order of the list, so that front() is the uppermost chosen field, however the rows were
  // selected.
  std::ranges::sort(rows);
  std::vector<DataField> fields;
  for (const RowId row : rows) {
    // The selection can be older than the fields: if rows 3 and 4 are chosen and only three fields
    // are left, both are dropped.
    if (row < rows_->fields().size()) fields.push_back(rows_->fields()[row]);
  }
  return fields;
}

void FieldEditor::change(const std::vector<DataField>& before,
                         const std::function<void(DataField&)>& edit) {
  std::vector<DataField> now = before;
  std::ranges::for_each(now, edit);
  const Result changed = document::allOrNothing(document_, [&] {
    for (std::size_t i = 0; i < now.size(); ++i) {
      // Fields that the edit left alone are not written. The first failure ends the loop and is
      // reported.
      if (now[i] == before[i]) continue;
      if (const Result set = LogObjectDataFieldDef(document_, now[i]); !set) return set;
    }
    return Result();
  });
  tools::report(changed);
  // Also after a failure, because a clicked box already shows the state that was not stored.
  refresh();
}

void FieldEditor::refresh() {
  list().Refresh();
  const std::vector<DataField> fields = chosen();
  const auto isSame = [&](auto part) {
    return std::ranges::all_of(
        fields, [&](const DataField& each) { return each.*part == fields.front().*part; });
  };
  for (const Switch& each : switches) {
    enableItem(each.box, !fields.empty());
    // If two chosen fields have the flag and a third lacks it, the box is indeterminate. The third
    // state is on only for such a mixture.
    const bool isMixed = !fields.empty() && !isSame(each.part);
    SetDlgCheckboxThreeState(*this, each.box, isMixed);
    CheckDlgButton(each.box,
                   isMixed ? BST_INDETERMINATE : !fields.empty() && fields.front().*each.part);
  }
  const bool hasOneFormat = !fields.empty() && isSame(&DataField::format);
  const std::string format = hasOneFormat ? fields.front().format : std::string();
  // Differing formats leave both the format and its sample blank.
  SetDlgItemText(ui::format, hasOneFormat && format.empty() ? usualFormats[0] : format);
  SetDlgItemText(ui::sample, hasOneFormat ? sampleOf(format) : std::string());
  // One field of the user's own is enough for the buttons, so OnDelete() and OnFormat() must pass
  // over reserved ones themselves.
  const bool isOwn = std::ranges::any_of(
      fields, [](const DataField& each) { return !document::isReserved(each.name); });
  // Has to come after the loop above, which enables this box for any selection.
  enableItem(ui::sumsMembers, hasOneFormat && formatOf(fields.front()).isSummable());
  enableItem(ui::chooseFormat, isOwn);
  enableItem(ui::deleteField, isOwn);
  enableItem(ui::giveToObjects, isOwn && !document_.selection().isEmpty());
}

void FieldEditor::OnNew() {
  std::string name;
  // Counts up until a name is free: if those with 1 and 2 are taken, the new field gets 3. The
  // test for an empty name only lets the first round begin.
  for (int number = 1; name.empty() || findField(document_.version(), name); ++number) {
    name = filled(loadString(texts::dataNewField), {std::to_string(number)});
  }
  // Like the one that is shown.
  const std::vector<DataField> like = chosen();
  DataField field{.name = name, .isForAll = true};
  if (!like.empty()) {
    for (const Switch& each : switches) {
      // Read from the boxes, so a mixed one counts as off. With nothing chosen, the field keeps
      // isForAll as set above.
      field.*each.part = IsDlgButtonChecked(each.box) == BST_CHECKED;
    }
    setFormat(field, like.front().format);
  }
  const Result made = LogObjectDataFieldCreate(document_, field);
  tools::report(made);
  if (!made) return;
  // The list must have the new row before it can be selected; the new field is taken to be the
  // last.
  list().Refresh();
  const RowId row = rows_->fields().size() - 1;
  list().SelectRows({row});
  refresh();
  list().SetFocus();
  list().EditCell(row);
}

void FieldEditor::OnDelete() {
  if (AfxMessageBox(loadString(texts::dataDeleteFields), MB_OKCANCEL | MB_ICONQUESTION) != IDOK) {
    return;
  }
  tools::report(document::allOrNothing(document_, [&] {
    // chosen() runs once and returns copies, so the deletions do not shift what is still to be
    // deleted.
    for (const DataField& field : chosen()) {
      if (document::isReserved(field.name)) continue;
      if (const Result gone = LogObjectDataFieldDelete(document_, field.name); !gone) return gone;
    }
    return Result();
  }));
  refresh();
}

void FieldEditor::OnSwitch(UINT control) {
  const bool on = IsDlgButtonChecked(int(control)) != BST_UNCHECKED;
  // The search needs no check for a miss, because the message map sends only boxes from switches
  // here.
  const auto part = std::ranges::find(switches, int(control), &Switch::box)->part;
  change(chosen(), [&](DataField& field) { field.*part = on; });
}

void FieldEditor::OnFormat() {
  const std::vector<DataField> fields = chosen();
  std::string format = fields.empty() ? std::string() : fields.front().format;
  if (!chooseFieldFormat(format)) return;
  change(fields, [&](DataField& field) {
    // Reserved fields stay equal to their copies, so change() skips them.
    if (!document::isReserved(field.name)) setFormat(field, format);
  });
}

void FieldEditor::OnGiveToObjects() {
  std::vector<std::string> names;
  // Reserved fields among the chosen ones are given along with the others.
  for (const DataField& field : chosen()) names.push_back(field.name);
  tools::report(LogObjectDataFieldAdd(
      {document_, document_.handles(objectmanager::dataTargets(document_))}, names));
  EndDialog(IDOK);
}
