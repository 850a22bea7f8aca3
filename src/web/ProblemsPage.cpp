// What of the drawing would not look or work on the web as it does here.

#include <algorithm>

#include "base/Strings.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/ObjectDescription.h"
#include "module/web/Preflight.h"
#include "module/web/WHTMLExpDlgPropSheet.h"
#include "names/dialogs/WebExportProblems.h"
#include "names/texts/objectmanager.h"
#include "names/texts/web.h"
#include "windows/controls/CRowsCtrl.h"

namespace web {

namespace {

/// Each problem, and in it the objects that have it.
class Rows : public RowModel {
 public:
  Rows(const WVGDoc& document, std::vector<Problem> all)
      : all(std::move(all)), document_(document) {}

  std::vector<RowId> rowsIn(RowId parent) const override {
    std::vector<RowId> rows(parent == topRow ? all.size() : all[parent].where.size());
    for (std::size_t i = 0; i < rows.size(); ++i)
      rows[i] = parent == topRow ? i : parent | RowId(i + 1) << placeBits;
    return rows;
  }
  bool hasRows(RowId row) const override { return objectOf(row) == document::noNode; }
  RowId parentOf(RowId row) const override {
    return objectOf(row) == document::noNode ? topRow : row & problemBits;
  }

  RowCell cell(RowId row, int column) const override {
    if (const document::NodeId object = objectOf(row); object != document::noNode)
      return cellOf(object, column);
    const Problem& problem = problemOf(row);
    if (column > 0) return {.text = std::to_string(problem.where.size())};
    return {.text = loadString("html.problem-" + std::to_string(problem.number)),
            .icon = iconOf(problem.level)};
  }

  const Problem& problemOf(RowId row) const { return all[row & problemBits]; }
  /// noNode for a problem.
  document::NodeId objectOf(RowId row) const {
    const RowId place = row >> placeBits;
    return place == 0 ? document::noNode : problemOf(row).where[place - 1];
  }

  const std::vector<Problem> all;

 private:
  static constexpr int placeBits = 8;
  static constexpr RowId problemBits = (1 << placeBits) - 1;

  RowCell cellOf(document::NodeId object, int column) const {
    const document::Version& version = document_.version();
    const document::Node* const node = version.find(object);
    const document::Node* const page = node ? version.pageOf(*node) : nullptr;
    if (!page) return {};
    const auto pages = version.pages();
    const auto place = std::ranges::find(pages, page);
    const std::string pageName = place == pages.end()
                                     ? loadString(texts::objectsMasterPage)
                                     : document_.pageName(int(place - pages.begin()));
    if (node == page) return {.text = column > 0 ? "" : pageName};
    if (column > 0) return {.text = pageName};
    if (node->treeNodeType == document::TreeNodeType::layer) return {.text = node->name()};
    return {.text = describeObjects(document_, {object}).line, .icon = kindIcon(*node)};
  }

  const WVGDoc& document_;
};

class WPreflightWPropertyPage : public WPropertyPage {
 public:
  explicit WPreflightWPropertyPage(WHTMLExpDlgPropSheet& sheet)
      : WPropertyPage(dialogs::webExportProblems, texts::htmlProblems), sheet_(sheet) {}

 protected:
  using enum dialogs::WebExportProblems::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WPreflightWPropertyPage>(WPropertyPage::GetMessageMap())
                                .notify(RWN_SELCHANGED, problems, &WPreflightWPropertyPage::tell)
                                .notify(RWN_ACTIVATED, problems, &WPreflightWPropertyPage::goTo);
    return map;
  }

  bool OnInitDialog() override {
    table().SetColumns(
        {{loadString(texts::htmlProblemColumn), 0}, {loadString(texts::htmlCountColumn), 96}});
    return WPropertyPage::OnInitDialog();
  }

  bool OnSetActive() override {
    // Without a page range that makes sense those of all pages.
    const auto wanted = sheet_.choice().wanted();
    rows_ = std::make_shared<Rows>(*GetActiveVGDoc(),
                                   problemsOf(wanted ? *wanted : sheet_.choice().all));
    table().SetModel(rows_);
    showItem(nothing, rows_->all.empty());
    showItem(problems, !rows_->all.empty());
    showItem(hint, !rows_->all.empty());
    tell();
    return WPropertyPage::OnSetActive();
  }

 private:
  CRowsCtrl& table() const { return *GetDlgItem<CRowsCtrl>(problems); }

  void tell() {
    if (rows_->all.empty()) return;
    const std::vector<RowId> chosen = table().selectedRows();
    const Problem& problem = rows_->problemOf(chosen.empty() ? 0 : chosen.front());
    SetDlgItemText(about, loadString("html.about-" + std::to_string(problem.number)));
  }

  void goTo(const NMROWS& row) {
    const document::NodeId object = row.row == topRow ? document::noNode : rows_->objectOf(row.row);
    if (object == document::noNode) return;
    const document::Version& version = GetActiveVGDoc()->version();
    const document::Node* const node = version.find(object);
    // Of a layer only its page can be shown.
    const bool isLayer = node && node->treeNodeType == document::TreeNodeType::layer;
    sheet_.leaveFor(isLayer ? version.pageOf(*node)->id : object);
  }

  WHTMLExpDlgPropSheet& sheet_;
  std::shared_ptr<Rows> rows_;
};

}  // namespace

const char* iconOf(Problem::Level level) {
  constexpr const char* icons[] = {"dialog-information", "dialog-warning", "data-error"};
  return icons[int(level)];
}

std::unique_ptr<CPropertyPage> makeProblemsPage(WHTMLExpDlgPropSheet& sheet) {
  return std::make_unique<WPreflightWPropertyPage>(sheet);
}

}  // namespace web
