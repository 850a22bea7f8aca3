/*
 * Shows one of several dialogs in a stack and makes each when it is first chosen. A click on a
 * page's button goes through OnCommand to SetActiveDialog, which makes the page if needed, lets it
 * catch up, and only then changes active_ and the buttons. Messages reach the panel first and then
 * the page shown.
 */
#include "framework/WMultiPageDialog.h"

#include <QStackedWidget>

#include "windows/native/Window.h"

WMultiPageDialog::WMultiPageDialog(int templateId, std::vector<Page> pages, int first)
    : WDrawDockPPage(templateId), pages_(std::move(pages)), first_(first) {}

bool WMultiPageDialog::OnInitDialog() {
  SetActiveDialog(first_);
  return WDrawDockPPage::OnInitDialog();
}

bool WMultiPageDialog::SetActiveDialog(int index) {
  const QWidget* const widget = native::widgetOf(this);
  auto* const stack = widget ? widget->findChild<QStackedWidget*>() : nullptr;
  if (!stack || index < 0 || index >= int(pages_.size())) return false;
  // The lookup leaves a null entry when the page cannot be made, so whoever walks through made_
  // has to test for null. A later choice tries again.
  auto& page = made_[pages_[index].button];
  if (!page || !*page) {
    page = pages_[index].make();
    if (!page || !page->Create(page->templateId(), this)) return false;
    stack->addWidget(native::widgetOf(page.get()));
  }
  // It has heard nothing while another one was shown.
  page->SendMessage(WM_DOCKEREVENT);
  active_ = index;
  stack->setCurrentWidget(native::widgetOf(page.get()));
  showButtons();
  return true;
}

CDialog* WMultiPageDialog::activePage() const {
  // at() finds its entry because active_ is set only after the page was made under that button.
  return active_ < 0 ? nullptr : made_.at(pages_[active_].button).get();
}

void WMultiPageDialog::showButtons() {
  for (int i = 0; i < int(pages_.size()); ++i) CheckDlgButton(pages_[i].button, i == active_);
}

bool WMultiPageDialog::OnCommand(WPARAM wParam, LPARAM lParam) {
  const auto chosen = std::ranges::find(pages_, wParam.low(), &Page::button);
  if (chosen == pages_.end() || wParam.high() != 0)
    return WDrawDockPPage::OnCommand(wParam, lParam);
  // The click may already have changed the button, so after a failure the marks are set back to
  // the page still shown.
  if (!SetActiveDialog(int(chosen - pages_.begin()))) showButtons();
  return true;
}

/// The page that is shown hears what the panel hears.
LRESULT WMultiPageDialog::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  const bool concernsPage =
      message == WM_DOCKEREVENT || message == WM_DOCKERSETTINGS || message == WM_IDLEUPDATECMDUI;
  const LRESULT answer = WDrawDockPPage::WindowProc(message, wParam, lParam);
  // A reload goes to the hidden pages as well, as long as they have a window.
  if (message == WM_DOCKERRELOAD) {
    for (const auto& [button, page] : made_) {
      if (page && *page) page->SendMessage(message, wParam, lParam);
    }
  }
  // The panel may have put other pages there.
  if (CDialog* page = concernsPage ? activePage() : nullptr) {
    page->SendMessage(message, wParam, lParam);
  }
  return answer;
}
