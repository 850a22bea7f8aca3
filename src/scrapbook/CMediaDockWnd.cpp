/*
 * Shows the pages of the scrapbook in one dockable panel, with a button for each page. Pages are
 * registered with a function that makes them, and the panel takes those it finds when it is
 * constructed. The variable shown outlives the window, so the panel reopens on the page it had
 * last, and menu commands, buttons and other code all meet in it.
 */
#include "module/scrapbook/CMediaDockWnd.h"

#include "module/app/WVGApp.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "names/dialogs/Scrapbook.h"
#include "windows/controls/CButton.h"

namespace {

namespace ui = dialogs::Scrapbook;

using ScrapbookPage = scrapbook::Page;

struct PageButton {
  ScrapbookPage page;
  int button;
  UINT command;
  const char* icon;
};
// Each page needs a row here, because buttonOf() uses what it finds without a check.
constexpr PageButton buttons[] = {
    {ScrapbookPage::browse, ui::browse, cmd::browseMedia, "folder-pictures"},
    {ScrapbookPage::web, ui::web, cmd::webCatalogue, "internet-services"},
    {ScrapbookPage::search, ui::search, cmd::searchMedia, "edit-find"}};

std::map<ScrapbookPage, scrapbook::MakePage>& registered() {
  // Made at the first call, so pages can register while other statics are still being set up.
  static std::map<ScrapbookPage, scrapbook::MakePage> all;
  return all;
}

/// Or was, when the panel is closed.
ScrapbookPage shown = ScrapbookPage::browse;

const PageButton& buttonOf(ScrapbookPage page) {
  return *std::ranges::find(buttons, page, &PageButton::page);
}

std::vector<WMultiPageDialog::Page> registeredPages() {
  std::vector<WMultiPageDialog::Page> all;
  for (const auto& [page, make] : registered()) all.push_back({buttonOf(page).button, make});
  return all;
}

CMediaDockWnd* openPanel() {
  const CMainFrame* const frame = g_pVGApp->mainFrame();
  return frame ? dynamic_cast<CMediaDockWnd*>(frame->dockerWindow(scrapbook::panel)) : nullptr;
}

}  // namespace

CMediaDockWnd::CMediaDockWnd() : WMultiPageDialog(dialogs::scrapbook, registeredPages()) {}

ScrapbookPage CMediaDockWnd::GetActivePage() {
  return shown;
}

bool CMediaDockWnd::OnInitDialog() {
  for (const PageButton& each : buttons) {
    GetDlgItem<CButton>(each.button)->SetIcon(each.icon);
    // A page nobody registered keeps its button hidden.
    showItem(each.button, registered().contains(each.page));
  }
  const bool focusToFirst = WMultiPageDialog::OnInitDialog();
  ShowPage(shown);
  SetDockType(DockType::sides);
  return focusToFirst;
}

void CMediaDockWnd::ShowPage(ScrapbookPage wanted) {
  const auto place = std::ranges::find(pages(), buttonOf(wanted).button, &Page::button);
  // A page that is missing or cannot be activated leaves shown as it was.
  if (place != pages().end() && SetActiveDialog(int(place - pages().begin()))) shown = wanted;
}

bool CMediaDockWnd::OnCommand(WPARAM wParam, LPARAM lParam) {
  // The base class goes first, so that a click on a page button has already switched the page when
  // the active one is read below.
  const bool isHandled = WMultiPageDialog::OnCommand(wParam, lParam);
  if (GetActiveDialog() < 0) return isHandled;
  const int active = pages()[std::size_t(GetActiveDialog())].button;
  shown = std::ranges::find(buttons, active, &PageButton::button)->page;
  // Only a click on the button of the active page moves the focus there; commands from other
  // controls leave it alone.
  if (int(wParam.low()) == active && activePage()) activePage()->SendMessage(scrapbook::takeFocus);
  return isHandled;
}

namespace scrapbook {

void registerPage(Page page, MakePage make) {
  registered().insert_or_assign(page, std::move(make));
}

CDialog* showPage(Page page) {
  CMainFrame* const frame = g_pVGApp->mainFrame();
  if (!frame || !registered().contains(page)) return nullptr;
  // Set before the panel opens, since a new panel shows this page as it starts. ShowPage() below
  // serves a panel that was already open.
  shown = page;
  frame->showDocker(panel, true);
  CMediaDockWnd* const open = openPanel();
  if (!open) return nullptr;
  open->ShowPage(page);
  return open->activePage();
}

void addPageCommands(AppCommands& map) {
  for (const PageButton& each : buttons) {
    map.command(each.command,
                [page = each.page](WVGApp&) {
                  if (CDialog* const shownPage = showPage(page)) shownPage->SendMessage(takeFocus);
                })
        .update(each.command, [page = each.page](WVGApp&, CCmdUI& ui) {
          ui.Enable(registered().contains(page));
          // Without an open panel no page is checked, although shown still names one.
          ui.SetCheck(openPanel() && shown == page);
        });
  }
}

}  // namespace scrapbook
