// What of the drawing would not look or work on the web as it does here.

#include "base/Strings.h"
#include "module/web/Preflight.h"
#include "module/web/WHTMLExpDlgPropSheet.h"
#include "names/dialogs/WebExportProblems.h"
#include "names/texts/web.h"
#include "windows/controls/CRowsCtrl.h"

namespace web {

namespace {

class Rows : public RowModel {
 public:
  explicit Rows(std::vector<Problem> all) : all(std::move(all)) {}

  std::vector<RowId> rowsIn(RowId) const override {
    std::vector<RowId> rows(all.size());
    for (std::size_t i = 0; i < rows.size(); ++i) rows[i] = i;
    return rows;
  }
  RowCell cell(RowId row, int column) const override {
    constexpr const char* icons[] = {"dialog-information", "dialog-warning", "dialog-error"};
    const Problem& problem = all[row];
    if (column > 0) return {.text = std::to_string(problem.where.size())};
    return {.text = loadString("html.problem-" + std::to_string(problem.number)),
            .icon = icons[int(problem.level)]};
  }

  const std::vector<Problem> all;
};

class WPreflightWPropertyPage : public WPropertyPage {
 public:
  explicit WPreflightWPropertyPage(WHTMLExpDlgPropSheet& sheet)
      : WPropertyPage(dialogs::webExportProblems, texts::htmlProblems), sheet_(sheet) {}

 protected:
  using enum dialogs::WebExportProblems::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WPreflightWPropertyPage>(WPropertyPage::GetMessageMap())
                                .notify(RWN_SELCHANGED, problems, &WPreflightWPropertyPage::tell);
    return map;
  }

  bool OnInitDialog() override {
    table().SetColumns(
        {{loadString(texts::htmlProblemColumn), 0}, {loadString(texts::htmlCountColumn), 72}});
    return WPropertyPage::OnInitDialog();
  }

  bool OnSetActive() override {
    // Without a page range that makes sense those of all pages.
    const auto wanted = sheet_.choice().wanted();
    rows_ = std::make_shared<Rows>(problemsOf(wanted ? *wanted : sheet_.choice().all));
    table().SetModel(rows_);
    showItem(nothing, rows_->all.empty());
    showItem(problems, !rows_->all.empty());
    tell();
    return WPropertyPage::OnSetActive();
  }

 private:
  CRowsCtrl& table() const { return *GetDlgItem<CRowsCtrl>(problems); }

  void tell() {
    if (rows_->all.empty()) return;
    const std::vector<RowId> chosen = table().selectedRows();
    const Problem& problem = rows_->all[chosen.empty() ? 0 : chosen.front()];
    SetDlgItemText(about, loadString("html.about-" + std::to_string(problem.number)));
  }

  WHTMLExpDlgPropSheet& sheet_;
  std::shared_ptr<Rows> rows_;
};

}  // namespace

std::unique_ptr<CPropertyPage> makeProblemsPage(WHTMLExpDlgPropSheet& sheet) {
  return std::make_unique<WPreflightWPropertyPage>(sheet);
}

}  // namespace web
