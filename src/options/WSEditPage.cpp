// How exactly things are drawn.

#include "module/frame/PreferencePage.h"
#include "module/options/Pages.h"
#include "names/dialogs/EditingPage.h"

namespace {

using enum dialogs::EditingPage::Control;

constexpr double unitsPerDegree = 1e6;

class WSEditPage : public PreferencePage {
 public:
  WSEditPage()
      : PreferencePage(
            dialogs::editingPage,
            {{centred, &WPrefsApp::GetAutoCenterInsetra, &WPrefsApp::SetAutoCenterInsetra}},
            {{precision, &WPrefsApp::GetDrawingPrecision, &WPrefsApp::SetDrawingPrecision, {0, 6}},
             {constrainAngle,
              &WPrefsApp::GetConstrainAngle,
              &WPrefsApp::SetConstrainAngle,
              {1, 90},
              unitsPerDegree},
             {mitreLimit,
              &WPrefsApp::GetMiterLimit,
              &WPrefsApp::SetMiterLimit,
              {5, 45},
              unitsPerDegree}}) {}
};

}  // namespace

options::Page options::makeEditingPage() {
  return std::make_unique<WSEditPage>();
}
