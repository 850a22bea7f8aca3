/*
 * Runs the search wizard and decides which of its pages come, and in what order. Each press of
 * Next or Back has pagePath() build the path anew from the search as it then stands, so a choice
 * on one page changes the way at once. The pages share the sheet's own search and ask the sheet
 * for their neighbours by template number. RunFindWizard hands the edited search back at the end.
 */
#include "module/finding/CFRWizardSheet.h"

#include <algorithm>

#include "base/Strings.h"
#include "module/finding/DetailDialogs.h"
#include "module/finding/Summary.h"
#include "names/dialogs/FindColour.h"
#include "names/dialogs/FindEffects.h"
#include "names/dialogs/FindFills.h"
#include "names/dialogs/FindKinds.h"
#include "names/dialogs/FindName.h"
#include "names/dialogs/FindOutlines.h"
#include "names/dialogs/FindStart.h"
#include "names/dialogs/FindSummary.h"
#include "names/dialogs/FindWhat.h"
#include "names/texts/finding.h"

using namespace finding;

// FirstPage is an index into the list of pages below: start has to stay at 0 and what at 1.
CFRWizardSheet::CFRWizardSheet(CFindInfo shown, FirstPage first)
    : WPropertySheet(texts::searchTitle, nullptr, int(first)), info(std::move(shown)) {
  SetWizardMode();
  for (const auto make :
       {&makeStartPage, &makeWhatPage, &makeNamePage, &makeKindsPage, &makeColourPage,
        &makeFillsPage, &makeOutlinePage, &makeEffectsPage, &makeSummaryPage}) {
    // The sheet is given a reference, so pages_ owns each page for as long as the sheet lives.
    AddPage(*pages_.emplace_back(make(*this)));
  }
}

std::vector<int> CFRWizardSheet::pagePath() const {
  std::vector<int> path{dialogs::findStart};
  // The argument gives only the type and the bound. Gaps in the numbers of Kind, such as 5 and 9,
  // are asked as well.
  const auto anyKind = [this](auto last) {
    for (int i = 0; i < int(last); ++i) {
      const auto number = decltype(last)(i);
      if constexpr (std::is_same_v<decltype(last), Kind>) {
        if (has(info.kinds, number) && canEdit(number)) return true;
      } else {
        if (has(info.effects, number) && canEdit(number)) return true;
      }
    }
    return false;
  };
  // Who has a search already sees what it says, and goes into it from there.
  if (origin == Origin::wizard) {
    path.push_back(dialogs::findWhat);
    if (info.byNameOnly) {
      path.push_back(dialogs::findName);
    } else {
      if (info.asksKind() && anyKind(Kind::count)) path.push_back(dialogs::findKinds);
      if (has(info.fills, FillType::uniform)) path.push_back(dialogs::findColour);
      // Uniform fills have the colour page, and none and mesh bring no page. Uniform with fountain
      // gives the colour page and then the fills page; none with mesh gives neither.
      Chosen<FillType> others = info.fills;
      for (const FillType plain : {FillType::none, FillType::uniform, FillType::mesh})
        others.reset(std::size_t(plain));
      if (others.any()) path.push_back(dialogs::findFills);
      if (info.anyOutline) path.push_back(dialogs::findOutlines);
      if (anyKind(Effect::count)) path.push_back(dialogs::findEffects);
    }
  }
  path.push_back(dialogs::findSummary);
  return path;
}

// Searching by name only, the path is start, what, name, summary: after the name comes the
// summary, and after that the summary itself.
int CFRWizardSheet::GetNextPageId(int page) const {
  const std::vector<int> path = pagePath();
  const auto here = std::ranges::find(path, page);
  return here == path.end() || here + 1 == path.end() ? page : *(here + 1);
}

int CFRWizardSheet::GetPrevPageId(int page) const {
  const std::vector<int> path = pagePath();
  const auto here = std::ranges::find(path, page);
  return here == path.end() || here == path.begin() ? page : *(here - 1);
}

namespace finding {

bool RunFindWizard(CFindInfo& info, CFRWizardSheet::FirstPage first) {
  CFRWizardSheet wizard(info, first);
  if (wizard.DoModal() != ID_WIZFINISH) return false;
  info = std::move(wizard.info);
  return true;
}

// Shows the fields again each time, since other pages edit the same search.
bool WizardPage::OnSetActive() {
  GetSheet()->SetWizardButtons(PSWIZB_BACK | PSWIZB_NEXT);
  show();
  return true;
}

void WizardPage::tellNext(int id) {
  const int next = wizard_.GetNextPageId(templateId());
  SetDlgItemText(id, loadString(next == dialogs::findSummary    ? texts::searchNextSummary
                                : next == dialogs::findEffects  ? texts::searchNextEffects
                                : next == dialogs::findOutlines ? texts::searchNextOutlines
                                                                : texts::searchNextFills));
}

std::string WizardPage::summary() const {
  return info().HasCriteria() ? summaryOf(info()) : loadString(texts::searchNothingYet);
}

}  // namespace finding
