// The panel behind ScrapbookPages.h.
#pragma once

#include "framework/WMultiPageDialog.h"
#include "module/app/AppCommands.h"
#include "module/scrapbook/ScrapbookPages.h"

class CMediaDockWnd : public WMultiPageDialog {
 public:
  CMediaDockWnd();

  void ShowPage(scrapbook::Page page);
  /// The one that is shown, or was shown last.
  static scrapbook::Page GetActivePage();

 protected:
  bool OnInitDialog() override;
  bool OnCommand(WPARAM wParam, LPARAM lParam) override;
};

namespace scrapbook {

/// Those that show the pages.
void addPageCommands(AppCommands& map);

}  // namespace scrapbook
