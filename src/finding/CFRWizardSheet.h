// The wizard in which the user says what to search for. Which pages come depends on what he has
// chosen on the first ones. It works on a copy: only who finishes it has another search.
#pragma once

#include "module/finding/ConditionPage.h"
#include "windows/dialogs/WPropertySheet.h"

class CFRWizardSheet : public WPropertySheet {
 public:
  enum class FirstPage { start = 0, what = 1 };
  /// Where the search comes from.
  enum class Origin { file, wizard, selection };

  CFRWizardSheet(CFindInfo shown, FirstPage first);

  CFindInfo info;
  Origin origin = Origin::wizard;

  /// By their templates; the page itself where there is no other.
  int GetNextPageId(int page) const;
  int GetPrevPageId(int page) const;

 private:
  std::vector<int> pagePath() const;

  std::vector<std::unique_ptr<CPropertyPage>> pages_;
};

namespace finding {

/// True when the user has finished it.
bool RunFindWizard(CFindInfo& info, CFRWizardSheet::FirstPage first);

class WizardPage : public ConditionPage {
 public:
  WizardPage(int layout, CFRWizardSheet& wizard) : ConditionPage(layout), wizard_(wizard) {}

  bool OnSetActive() override;
  int OnWizardNext() override { return wizard_.GetNextPageId(templateId()); }
  int OnWizardBack() override { return wizard_.GetPrevPageId(templateId()); }

 protected:
  CFindInfo& info() const { return wizard_.info; }
  /// Tells in a field what is searched for.
  void tellSummary(int id) { SetDlgItemText(id, summary()); }
  std::string summary() const;
  /// Tells in a field which page comes next.
  void tellNext(int id);

  CFRWizardSheet& wizard_;
};

using Page = std::unique_ptr<CPropertyPage>;
Page makeStartPage(CFRWizardSheet& wizard);
Page makeWhatPage(CFRWizardSheet& wizard);
Page makeNamePage(CFRWizardSheet& wizard);
Page makeKindsPage(CFRWizardSheet& wizard);
Page makeColourPage(CFRWizardSheet& wizard);
Page makeFillsPage(CFRWizardSheet& wizard);
Page makeOutlinePage(CFRWizardSheet& wizard);
Page makeEffectsPage(CFRWizardSheet& wizard);
Page makeSummaryPage(CFRWizardSheet& wizard);

}  // namespace finding
