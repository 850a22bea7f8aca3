#include "module/dockers/WPropDocker.h"

#include "base/Strings.h"
#include "module/frame/PropertyPages.h"
#include "names/dialogs/ObjectProperties.h"

using dialogs::ObjectProperties::tabs;

WPropDocker::WPropDocker() : WMultiPageDialog(dialogs::objectProperties) {}

const MessageMap& WPropDocker::GetMessageMap() const {
  static const auto map = MessageMapOf<WPropDocker>(WMultiPageDialog::GetMessageMap())
                              .notify(TCN_SELCHANGE, tabs, &WPropDocker::OnTab);
  return map;
}

void WPropDocker::Refresh() {
  const auto wanted = GetPropertyPages();
  const auto isSame = [](const Page& page, const PropertyPage* other) {
    return page.button == other->number;
  };
  if (std::ranges::equal(pages(), wanted, isSame)) return;
  std::vector<Page> pages;
  for (const PropertyPage* page : wanted) pages.push_back({page->number, page->make});
  SetPages(std::move(pages));
  showTabs();
}

void WPropDocker::showTabs() {
  auto& row = *GetDlgItem<CTabCtrl>(tabs);
  while (row.GetItemCount() > 0) row.DeleteItem(0);
  for (const PropertyPage* page : GetPropertyPages()) row.InsertItem(-1, loadString(page->caption));
  row.SetCurSel(GetActiveDialog());
  row.ShowWindow(row.GetItemCount() > 1 ? SW_SHOW : SW_HIDE);
}

LRESULT WPropDocker::OnTab(NMTAB& change) {
  SetActiveDialog(change.now);
  return 0;
}
