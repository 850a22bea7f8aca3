#include "module/dockers/WMetaPropPage.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "framework/WSectionPanel.h"
#include "module/controls/GridRows.h"
#include "module/docview/WVGDoc.h"
#include "names/dialogs/WebPage.h"
#include "names/texts/dockers.h"
#include "tools/base/Creation.h"
#include "windows/Keys.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/WCtrlContainerList.h"

using enum dialogs::WebPage::Control;

namespace {

enum Part { name, content };

}  // namespace

WMetaPropPage::WMetaPropPage() : WDrawDockPPage(dialogs::webPage) {}

const MessageMap& WMetaPropPage::GetMessageMap() const {
  static const auto map =
      MessageMapOf<WMetaPropPage>(WDrawDockPPage::GetMessageMap())
          .control(EN_KILLFOCUS, title, &WMetaPropPage::OnTitle)
          .control(EN_KILLFOCUS, fileName, &WMetaPropPage::OnFileName)
          .notify(GRN_CELLCHANGED, entries, [](WMetaPropPage& page) { page.change(); })
          .notify(GRN_KEYDOWN, entries, &WMetaPropPage::OnKey);
  return map;
}

WCtrlContainerList& WMetaPropPage::list() {
  return *GetDlgItem<WCtrlContainerList>(entries);
}

bool WMetaPropPage::OnInitDialog() {
  using Kind = GridColumn::Kind;
  list().AddColumns({{loadString(texts::webEntryName), Kind::editedText, 96},
                     {loadString(texts::webEntryContent), Kind::editedText}});
  waiting_ = WSectionPanel::letWait(*this, [this] { apply(); });
  return WDrawDockPPage::OnInitDialog();
}

void WMetaPropPage::Refresh() {
  const WVGDoc* const document = GetActiveVGDoc();
  const WNodeHandle page =
      document ? document->handle(document->version().data().activePage) : WNodeHandle();
  const WebPage now = document ? webPageOf(*document, page) : WebPage();
  // What is being typed stays.
  if (page == page_ && now == shown_) return;
  page_ = page;
  shown_ = now;
  SetDlgItemText(title, shown_.title);
  SetDlgItemText(fileName, shown_.fileName);
  showEntries();
}

void WMetaPropPage::showEntries() {
  list().ResetContents();
  // Without any the usual names wait for their contents.
  std::vector<std::pair<std::string, std::string>> rows = shown_.entries;
  if (rows.empty()) {
    for (const std::string& each : split(loadString(texts::usualWebEntries), ','))
      rows.emplace_back(each, "");
  }
  // The last row is for a new one.
  rows.emplace_back();
  list().AppendRows(int(rows.size()));
  for (int row = 0; row < int(rows.size()); ++row) {
    list().SetCell(name, row, {rows[row].first});
    list().SetCell(content, row, {rows[row].second});
  }
}

WebPage WMetaPropPage::typed() {
  WebPage web{.title = GetDlgItemText(title), .fileName = webFileName(GetDlgItemText(fileName))};
  for (int row = 0; row < list().GetRowCount(); ++row) {
    std::string own = list().GetCell(name, row).text;
    if (!own.empty()) web.entries.emplace_back(std::move(own), list().GetCell(content, row).text);
  }
  return web;
}

void WMetaPropPage::apply() {
  auto* const document = dynamic_cast<WVGDoc*>(page_.GetDocument());
  if (!document || document->IsExclusiveOperationRunning()) return;
  tools::report(setWebPage(*document, page_, typed()));
  // The table stays as it is: the user may have gone on to the next cell.
  shown_ = webPageOf(*document, page_);
  SetDlgItemText(fileName, shown_.fileName);
}

void WMetaPropPage::change() {
  waiting_();
  const int last = list().GetRowCount() - 1;
  if (last < 0 || !list().GetCell(name, last).text.empty()) list().AppendRows();
}

void WMetaPropPage::OnOK() {
  OnTitle();
  OnFileName();
}

void WMetaPropPage::OnTitle() {
  if (GetDlgItemText(title) == shown_.title) return;
  if (GetDlgItemText(fileName).empty())
    SetDlgItemText(fileName, webFileName(GetDlgItemText(title)));
  change();
}

void WMetaPropPage::OnFileName() {
  if (GetDlgItemText(fileName) != shown_.fileName) change();
}

LRESULT WMetaPropPage::OnKey(NMGRID& pressed) {
  const bool isOfRows = changeRows(list(), pressed);
  if (isOfRows) change();
  return isOfRows;
}
