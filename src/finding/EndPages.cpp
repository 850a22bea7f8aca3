// The first page of the wizard, which asks where the search comes from, and the last one, which
// tells what it says.

#include "base/Strings.h"
#include "module/app/Messages.h"
#include "module/docview/WVGDoc.h"
#include "module/finding/CFRWizardSheet.h"
#include "module/finding/LikeSelected.h"
#include "module/finding/SavedSearches.h"
#include "names/dialogs/FindStart.h"
#include "names/dialogs/FindSummary.h"
#include "names/dialogs/FindWhat.h"
#include "names/texts/finding.h"

namespace finding {

namespace {

using Origin = CFRWizardSheet::Origin;

// Sends the wizard one of two ways: a new search goes on to the pages that ask for criteria, while
// a saved or selected one already has them and goes straight to the summary.
class StartPage : public WizardPage {
 public:
  explicit StartPage(CFRWizardSheet& wizard)
      : WizardPage(dialogs::findStart, wizard), isNew_(!wizard.info.HasCriteria()) {}

  bool OnSetActive() override {
    const WVGDoc* const document = GetActiveVGDoc();
    const bool isSelected = document && !document->selection().isEmpty();
    enableItem(likeSelected, isSelected);
    // Nothing is checked on the first visit. On a later one the user's choice is kept.
    if (GetCheckedRadioButton(newSearch, likeSelected) == 0)
      CheckRadioButton(newSearch, likeSelected, newSearch);
    GetSheet()->SetWizardButtons(PSWIZB_NEXT);
    return true;
  }

  int OnWizardNext() override {
    // This result tells the wizard to remain on the page.
    constexpr int stay = -1;
    std::optional<CFindInfo> found;
    switch (GetCheckedRadioButton(newSearch, likeSelected)) {
      case savedSearch:
        found = askForSearch();
        wizard_.origin = Origin::file;
        break;
      case likeSelected:
        found = TakeCriteriaFromSelection(*GetActiveVGDoc());
        if (!found) ShowWarningById(texts::searchCannotDescribe);
        wizard_.origin = Origin::selection;
        break;
      // After a saved or selected search was taken, isNew_ is false and a fresh search replaces
      // it. The exchange leaves true behind, so the next pass keeps what the user has entered.
      default:
        // Who only comes back to this page goes on with his new search.
        if (!std::exchange(isNew_, true)) info() = CFindInfo::fresh(GetActiveVGDoc());
        wizard_.origin = Origin::wizard;
        return dialogs::findWhat;
    }
    // The user gave up choosing a file, or the selection could not be described; info is
    // untouched.
    if (!found) return stay;
    info() = std::move(*found);
    isNew_ = false;
    return dialogs::findSummary;
  }

 protected:
  using enum dialogs::FindStart::Control;
  void bind() override {}

 private:
  /// The search is one that was begun here.
  bool isNew_;
};

class SummaryPage : public WizardPage {
 public:
  explicit SummaryPage(CFRWizardSheet& wizard) : WizardPage(dialogs::findSummary, wizard) {}

  bool OnSetActive() override {
    WizardPage::OnSetActive();
    const bool asksAnything = info().HasCriteria();
    // A search without criteria cannot be finished, but the user can still go back.
    GetSheet()->SetWizardButtons(PSWIZB_BACK |
                                 (asksAnything ? PSWIZB_FINISH : PSWIZB_DISABLEDFINISH));
    enableItem(save, asksAnything);
    // What came from a file needs no saving, and what was made in the wizard can be changed with
    // the back button.
    showItem(save, wizard_.origin != Origin::file);
    showItem(edit, wizard_.origin != Origin::wizard);
    // Indexed by Origin, so the order must follow that enumeration.
    const TextId abouts[] = {texts::searchSummarySaved, texts::searchSummaryNew,
                             texts::searchSummaryLike};
    SetDlgItemText(
        about, loadString(asksAnything ? abouts[int(wizard_.origin)] : texts::searchSummaryEmpty));
    tellSummary(dialogs::FindSummary::summary);
    return true;
  }

 protected:
  using enum dialogs::FindSummary::Control;

  void bind() override {
    bindButton(save, [this] {
      askWhereToSave(info());
      GetSheet()->GetDlgItem(ID_WIZFINISH)->SetFocus();
    });
    bindButton(edit, [this] {
      // Set before the page changes, so that the summary later treats the edited search as a new
      // one, hides the edit button and offers to save.
      wizard_.origin = Origin::wizard;
      GetSheet()->SetActivePage(int(CFRWizardSheet::FirstPage::what));
    });
  }
};

}  // namespace

Page makeStartPage(CFRWizardSheet& wizard) {
  return std::make_unique<StartPage>(wizard);
}

Page makeSummaryPage(CFRWizardSheet& wizard) {
  return std::make_unique<SummaryPage>(wizard);
}

}  // namespace finding
