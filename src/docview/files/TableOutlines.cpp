#include "module/docview/files/TableOutlines.h"

#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"
#include "com/Turn.h"
#include "names/dialogs/ImportTable.h"
#include "names/texts/exchange.h"
#include "windows/controls/CComboBox.h"
#include "windows/dialogs/CDialog.h"

using filters::TableOutline;

namespace {

class ImportTableDialog : public CDialog {
 public:
  explicit ImportTableDialog(std::string file)
      : CDialog(dialogs::importTable), file_(std::move(file)) {}

  TableOutline outline = TableOutline::none;

 protected:
  bool OnInitDialog() override {
    SetDlgItemText(dialogs::ImportTable::question, filled(loadString(texts::importTable), {file_}));
    for (int i = 0; i < int(TableOutline::count); ++i)
      outlines().AddString(loadString("import.table-outline-" + std::to_string(i)));
    outlines().SetCurSel(int(outline));
    return CDialog::OnInitDialog();
  }
  void OnOK() override {
    outline = TableOutline(outlines().GetCurSel());
    CDialog::OnOK();
  }

 private:
  CComboBox& outlines() { return *GetDlgItem<CComboBox>(dialogs::ImportTable::outlines); }

  std::string file_;
};

}  // namespace

std::optional<TableOutline> askForTableOutline(const std::string& file) {
  ImportTableDialog dialog(file);
  return dialog.DoModal() == IDOK ? std::optional(dialog.outline) : std::nullopt;
}

bool outlineTables(filters::Drawing& drawing, const std::string& path) {
  if (drawing.tables.empty() || com::MacrosTurn::now()) return true;
  const auto outline = askForTableOutline(std::filesystem::path(path).filename().string());
  if (outline) drawOutlines(drawing.content, drawing.tables, *outline);
  return outline.has_value();
}
