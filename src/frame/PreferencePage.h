// A page whose controls stand for preferences of the program, one each:
//
//   class SoundPage : public PreferencePage {
//    public:
//     SoundPage()
//         : PreferencePage(dialogs::soundPage, {{sounds, &WPrefsApp::GetEnableSoundEffects,
//                                                &WPrefsApp::SetEnableSoundEffects}}) {}
//   };
//
// They are stored after OK, and all drawings are shown anew.
#pragma once

#include <vector>

#include "document/preferences/WPrefsApp.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CPropertySheet.h"

class PreferencePage : public CPropertyPage {
 public:
  /// Of a check box.
  struct Switch {
    int control;
    bool (WPrefsApp::*get)() const;
    bool (WPrefsApp::*set)(const bool&);
  };
  /// Of a numeric box, which shows the preference divided by `scale`.
  struct Number {
    int control;
    int (WPrefsApp::*get)() const;
    bool (WPrefsApp::*set)(const int&);
    units::Range range;
    double scale = 1;
  };

  PreferencePage(int templateId, std::vector<Switch> switches, std::vector<Number> numbers = {});

 protected:
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  std::vector<Switch> switches_;
  std::vector<Number> numbers_;
};
