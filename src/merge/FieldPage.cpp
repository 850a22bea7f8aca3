// The fields of each record, and which of them are numbers that count on by themselves.

#include "base/Strings.h"
#include "base/Text.h"
#include "module/controls/NameDialog.h"
#include "module/docview/files/Exporting.h"
#include "module/merge/MergePages.h"
#include "names/dialogs/MergeFields.h"
#include "names/dialogs/MergeRecords.h"
#include "names/dialogs/MergeSource.h"
#include "names/dialogs/MergeStart.h"
#include "names/texts/merge.h"
#include "windows/Keys.h"
#include "windows/Report.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CListBox.h"
#include "windows/controls/WNumbox.h"

namespace merge {

namespace {

class FieldPage : public CPropertyPage {
 public:
  explicit FieldPage(CMergeData& data) : CPropertyPage(dialogs::mergeFields), data_(data) {}

 protected:
  using enum dialogs::MergeFields::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = [this] {
      MessageMapOf<FieldPage> map(CPropertyPage::GetMessageMap());
      map.control(EN_CHANGE, fieldName, &FieldPage::OnName)
          .control(LBN_SELCHANGE, fields, &FieldPage::OnField)
          .control(CBN_SELCHANGE, format, &FieldPage::OnNumbering)
          .command(add, &FieldPage::OnAdd)
          .command(moveUp, [](FieldPage& page) { page.move(-1); })
          .command(moveDown, [](FieldPage& page) { page.move(1); })
          .command(rename, &FieldPage::OnRename)
          .command(remove, &FieldPage::OnDelete);
      for (const int box : {start, end}) map.control(NBN_CHANGE, box, &FieldPage::OnNumbering);
      for (const int button : {numbered, open}) map.command(button, &FieldPage::OnNumbering);
      return map;
    }();
    return map;
  }

  bool OnInitDialog() override {
    constexpr double farthest = 2147483647;
    for (const int box : {start, end})
      GetDlgItem<WNumbox>(box)->Initialize({.range = {-farthest, farthest}, .increment = 1}, 0);
    GetDlgItem<CComboBox>(format)->SetStrings(numberFormats());
    return CPropertyPage::OnInitDialog();
  }

  bool OnSetActive() override {
    list(0);
    GetSheet()->SetWizardButtons(PSWIZB_BACK | PSWIZB_NEXT);
    OnName();
    return true;
  }

  int OnWizardBack() override {
    return data_.sourceKind == CMergeData::Source::typed ? dialogs::mergeStart
                                                         : dialogs::mergeSource;
  }
  int OnWizardNext() override {
    // A name that waits in its field is one that the user wants.
    if (!typedName().empty()) OnAdd();
    if (data_.fields().empty()) return -1;
    return succeeds(data_.GenerateNumberedValues()) ? dialogs::mergeRecords : -1;
  }

  void OnOK() override {
    if (!typedName().empty()) OnAdd();
  }

  /// Enter ends what is being typed, not the page.
  bool PreTranslateMessage(MSG& message) override {
    if (message.message == WM_KEYDOWN && message.wParam.number() == VK_RETURN) {
      const auto isIn = [&](int id) { return message.hwnd == GetDlgItem(id)->GetSafeHwnd(); };
      if (isIn(fieldName) && !typedName().empty()) {
        OnAdd();
        return true;
      }
      if (isIn(start) || isIn(end)) {
        GetDlgItem(fieldName)->SetFocus();
        return true;
      }
    }
    return CPropertyPage::PreTranslateMessage(message);
  }

 private:
  std::string typedName() const { return std::string(trimmed(GetDlgItemText(fieldName))); }
  int chosen() const { return GetDlgItem<CListBox>(fields)->GetCurSel(); }

  void list(int place) {
    CListBox& names = *GetDlgItem<CListBox>(fields);
    names.ResetContent();
    for (const CMergeField& field : data_.fields()) names.AddString(field.name);
    if (names.GetCount() > 0) names.SetCurSel(std::min(place, names.GetCount() - 1));
    OnField();
  }

  /// What the controls say.
  CMergeField described() const {
    return {.name = typedName(),
            .isNumbered = IsDlgButtonChecked(numbered) != 0,
            .isOpen = IsDlgButtonChecked(open) != 0,
            .start = GetDlgItem<WNumbox>(start)->GetValue(),
            .end = GetDlgItem<WNumbox>(end)->GetValue(),
            .format = std::max(0, GetDlgItem<CComboBox>(format)->GetCurSel())};
  }
  void describe(const CMergeField& field) {
    CheckDlgButton(numbered, field.isNumbered);
    CheckDlgButton(open, field.isOpen);
    GetDlgItem<WNumbox>(start)->SetValue(field.start);
    GetDlgItem<WNumbox>(end)->SetValue(field.end);
    GetDlgItem<CComboBox>(format)->SetCurSel(field.format);
    enableControls();
  }
  void enableControls() {
    enableItem(numbering, IsDlgButtonChecked(numbered));
    enableItem(end, !IsDlgButtonChecked(open));
    const int place = chosen();
    const int last = GetDlgItem<CListBox>(fields)->GetCount() - 1;
    enableItem(moveUp, place > 0);
    enableItem(moveDown, place >= 0 && place < last);
    enableItem(rename, place >= 0);
    enableItem(remove, place >= 0);
    enableItem(add, !typedName().empty());
    enableItem(numbered, place >= 0 || !typedName().empty());
  }

  void OnField() {
    const int place = chosen();
    describe(place >= 0 ? data_.fields()[std::size_t(place)] : CMergeField());
  }

  /// While a name is being typed, the controls speak of the field that it will belong to.
  void OnName() {
    const bool isTyping = !typedName().empty();
    if (isTyping != std::exchange(isNaming_, isTyping)) {
      if (isTyping) {
        GetDlgItem<CListBox>(fields)->SetCurSel(-1);
        describe({});
      } else {
        OnField();
      }
    }
    enableControls();
  }

  void OnNumbering() {
    enableControls();
    const int place = chosen();
    if (place < 0) return;
    CMergeField field = described();
    field.name = data_.fields()[std::size_t(place)].name;
    field.formerName = data_.fields()[std::size_t(place)].formerName;
    data_.SetField(std::size_t(place), std::move(field));
  }

  void OnAdd() {
    const std::size_t place = data_.AddField(described());
    SetDlgItemText(fieldName, "");
    list(int(place));
    GetDlgItem(fieldName)->SetFocus();
  }

  void move(int by) {
    const int place = chosen();
    if (place < 0 || !data_.MoveField(std::size_t(place), std::size_t(place + by))) return;
    list(place + by);
  }

  void OnDelete() {
    const int place = chosen();
    if (place >= 0 && data_.DeleteField(std::size_t(place))) list(place);
  }

  void OnRename() {
    const int place = chosen();
    if (place < 0) return;
    const std::string name =
        askForName(texts::mergeRenameTitle, data_.fields()[std::size_t(place)].name,
                   [](const std::string& to) {
                     return to.empty() ? Result::failure(texts::mergeNamelessField) : Result();
                   });
    if (data_.RenameField(std::size_t(place), name)) list(place);
  }

  CMergeData& data_;
  bool isNaming_ = false;
};

}  // namespace

std::unique_ptr<CPropertyPage> makeFieldPage(CMergeData& data) {
  return std::make_unique<FieldPage>(data);
}

}  // namespace merge
