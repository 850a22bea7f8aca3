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
  colour_->onDone = [this] { PostMessage(WM_COMMAND, IDOK); };
  AddPage(*colour_);
  for (const auto make : {makeFountainPage, makeHatchPage, makePrinterTexturePage, makeDotsPage,
                          makePicturePage, makeTexturePage}) {
    FillPage& page = *others_.emplace_back(make(before, subject));
    if (page.isFor(kind)) firstPage_ = GetPageCount();
    AddPage(page);
  }
  for (int page = 0; page < GetPageCount(); ++page) {
    static_cast<BoundPage*>(GetPage(page))->onChange = [this, page] {
      if (onChange) onChange(fillOf(page));
    };
  }
}

FillDialog::~FillDialog() {
  onChange = {};
  while (GetPageCount() > 0) RemovePage(*GetPage(0));
}

bool FillDialog::OnInitDialog() {
  showItem(ID_APPLY_NOW, false);
  const bool focusToFirst = CPropertySheet::OnInitDialog();
  placeBeside(*this, subjectOnScreen);
  return focusToFirst;
}

fills::Fill FillDialog::fillOf(int page) const {
  if (page > 0 && !others_[page - 1]->isComplete()) return fill;
  fills::Fill made = page > 0 ? others_[page - 1]->fill() : fill;
  if (page == 0) {
    if (!made.as<fills::Uniform>()) made = {};
    made.content = fills::Uniform{colour_->colour(), *colour_->screen()};
  }
  made.overprints = fill.overprints;
  fills::keepStyles(made, fill);
  return made;
}

void FillDialog::OnOK() {
  if (!GetActivePage()->OnKillActive()) return;
  const int page = GetActiveIndex();
  if (page > 0 && !others_[page - 1]->isComplete()) return others_[page - 1]->complete();
  fill = fillOf(page);
  CPropertySheet::OnOK();
}

}  // namespace panels
