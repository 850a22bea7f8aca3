// How a drawing is measured: units and scale of its rulers, steps of the arrow keys, and the grid.
#pragma once

#include "windows/dialogs/CPropertySheet.h"

class WVGView;

class WRulerPage : public CPropertyPage {
 public:
  explicit WRulerPage(WVGView& view) : CPropertyPage(8902, 8902), view_(view) {}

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
  explicit WGridPage(WVGView& view) : CPropertyPage(8903, 8903), view_(view) {}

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
