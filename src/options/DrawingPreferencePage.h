// A page whose controls stand for preferences of the active drawing, one each. They are stored
// after OK.
#pragma once

#include <vector>

#include "document/preferences/WPrefsDoc.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CPropertySheet.h"

class DrawingPreferencePage : public CPropertyPage {
 public:
  /// Of a check box, or of the first of two radio buttons that says "yes".
  struct Switch {
    int control;
    bool (WPrefsDoc::*get)() const;
    bool (WPrefsDoc::*set)(const bool&);
    /// The radio button that says "no".
    int opposite = 0;
  };
  /// Of a numeric box for whole numbers.
  struct Number {
    int control;
    int (WPrefsDoc::*get)() const;
    bool (WPrefsDoc::*set)(const int&);
    units::Range range;
  };

  DrawingPreferencePage(int templateId, std::vector<Switch> switches,
                        std::vector<Number> numbers = {});

 protected:
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  std::vector<Switch> switches_;
  std::vector<Number> numbers_;
};
