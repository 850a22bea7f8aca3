/*
 * Gathers a page for plain colours and pages for the other kinds of fill, leaving out kinds that
 * the subject does not offer. A change on a page is made into a whole fill by fillOf and passed to
 * onChange, while the member fill is replaced only in OnOK, from the active page. Until then it
 * also supplies what pages do not decide, such as overprinting.
 */
#include "panels/FillDialog.h"

#include "base/Strings.h"
#include "fills/StyledColours.h"
#include "names/texts/panels.h"
#include "panels/ColourPage.h"
#include "panels/FillPage.h"
#include "panels/OtherKind.h"
#include "windows/dialogs/Beside.h"

namespace panels {

FillDialog::FillDialog(const fills::Fill& before, fills::FillKind kind, const FillSubject& subject)
    : CPropertySheet(loadString(texts::fillTitle)),
      fill(before),
      colour_(std::make_unique<ColourPage>(mainColourOf(before),
                                           before.screen() ? *before.screen() : fills::Screen())) {
  // Posted and not called, so the dialog closes only after the page has finished with the double
  // click.
  colour_->onDone = [this] { PostMessage(WM_COMMAND, IDOK); };
  const auto isOffered = [&subject](fills::FillKind each) {
    return !subject.offers || subject.offers(each);
  };
  const auto add = [this](BoundPage& page) {
    page.onChange = [this, &page] {
      if (onChange) onChange(fillOf(page));
    };
    AddPage(page);
  };
  if (isOffered(fills::FillKind::uniform)) add(*colour_);
  for (const auto make : {makeFountainPage, makeHatchPage, makePrinterTexturePage, makeDotsPage,
                          makePicturePage, makeTexturePage}) {
    std::unique_ptr<FillPage> page = make(before, subject);
    if (!isOffered(page->fill().kind())) continue;
    // The count before the page is added is the index it will get.
    if (page->isFor(kind)) firstPage_ = GetPageCount();
    add(*others_.emplace_back(std::move(page)));
  }
}

FillDialog::~FillDialog() {
  // Pages are removed while they still exist, since the members die before the base class;
  // onChange is emptied first so that nothing is reported meanwhile.
  onChange = {};
  while (GetPageCount() > 0) RemovePage(*GetPage(0));
}

bool FillDialog::OnInitDialog() {
  showItem(ID_APPLY_NOW, false);
  const bool focusToFirst = CPropertySheet::OnInitDialog();
  placeBeside(*this, subjectOnScreen);
  return focusToFirst;
}

fills::Fill FillDialog::fillOf(const CPropertyPage& page) const {
  const auto* const other = dynamic_cast<const FillPage*>(&page);
  if (other && !other->isComplete()) return fill;
  fills::Fill made = other ? other->fill() : fill;
  if (!other) {
    // A fill that was plain already keeps its other properties; any other kind starts from a
    // default fill.
    if (!made.as<fills::Uniform>()) made = {};
    made.content = fills::Uniform{colour_->colour(), *colour_->screen()};
  }
  made.overprints = fill.overprints;
  fills::keepStyles(made, fill);
  return made;
}

void FillDialog::OnOK() {
  CPropertyPage& page = *GetActivePage();
  if (!page.OnKillActive()) return;
  auto* const other = dynamic_cast<FillPage*>(&page);
  // The dialog stays open while the user is asked for what is lacking.
  if (other && !other->isComplete()) return other->complete();
  fill = fillOf(page);
  CPropertySheet::OnOK();
}

}  // namespace panels
