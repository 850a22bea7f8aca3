// How a drawing is measured: units and scale of its rulers, steps of the arrow keys, and the grid.
#pragma once

#include "names/dialogs/GridPage.h"
#include "names/dialogs/RulerPage.h"
#include "names/texts/rulers.h"
#include "windows/dialogs/CPropertySheet.h"

class WVGView;

class WRulerPage : public CPropertyPage {
 public:
  explicit WRulerPage(WVGView& view)
      : CPropertyPage(dialogs::rulerPage, texts::rulersPage), view_(view) {}

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnUnit();

  WVGView& view_;
};

class WGridPage : public CPropertyPage {
 public:
  explicit WGridPage(WVGView& view)
      : CPropertyPage(dialogs::gridPage, texts::gridPage), view_(view) {}

 protected:
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  WVGView& view_;
};

class WRulerGridDlg : public CPropertySheet {
 public:
  enum Page { rulers, grid };
  WRulerGridDlg(WVGView& view, Page first);

 private:
  WRulerPage rulers_;
  WGridPage grid_;
};
