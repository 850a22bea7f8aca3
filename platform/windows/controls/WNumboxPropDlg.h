// What a numeric box takes: its range and its step. The value can be entered here too.
#pragma once

#include "windows/controls/WNumbox.h"
#include "windows/dialogs/WTrackingDlg.h"

class WNumboxPropDlg : public WTrackingDlg {
 public:
  /// `name` is what the box is called beside it; empty for none.
  WNumboxPropDlg(NumberFormat format, double increment, std::optional<double> value,
                 std::string name);

  /// None in an ambiguous box, as long as the user enters nothing.
  std::optional<double> value;

 protected:
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  std::string textOf(double number) const;

  NumberFormat format_;
  double increment_;
  std::string name_;
};
