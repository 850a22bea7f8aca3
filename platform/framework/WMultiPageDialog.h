// A panel of several pages, of which one is shown. The user chooses it by buttons that stay down;
// the others are not made before they are wanted. Its drawing has a QStackedWidget where the pages
// stand. A page that is a WDrawDockPPage itself hears what the panel hears while it is shown.
#pragma once

#include "framework/WDrawDockPPage.h"

class WMultiPageDialog : public WDrawDockPPage {
 public:
  struct Page {
    /// The button of the panel that shows it. It also names the page.
    int button = 0;
    std::function<std::unique_ptr<CDialog>()> make;
  };

  explicit WMultiPageDialog(int templateId, std::vector<Page> pages = {}, int first = 0);

  const std::vector<Page>& pages() const { return pages_; }

  /// False when there is no such page, or it cannot be made.
  bool SetActiveDialog(int page);
  /// -1 before the panel is shown.
  int GetActiveDialog() const { return active_; }
  /// Null while no page is shown.
  CDialog* activePage() const;

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

 protected:
  bool OnInitDialog() override;
  bool OnCommand(WPARAM wParam, LPARAM lParam) override;

 private:
  void showButtons();

  std::vector<Page> pages_;
  /// By their buttons.
  std::map<int, std::unique_ptr<CDialog>> made_;
  int first_;
  int active_ = -1;
};
