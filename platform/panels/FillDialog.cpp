#include "panels/FillDialog.h"

#include "base/Strings.h"
#include "panels/ColourPage.h"
#include "panels/FillPage.h"

namespace panels {

namespace {

colour::Colour firstColourOf(const fills::Fill& fill) {
  const auto colours = fill.colours();
  return colours.empty() ? colour::Colour() : *colours.front();
}

}  // namespace

FillDialog::FillDialog(const fills::Fill& before, fills::FillKind kind, const FillSubject& subject)
    : CPropertySheet(loadString("fill.title")),
      fill(before),
      colour_(std::make_unique<ColourPage>(firstColourOf(before))) {
  AddPage(*colour_);
  for (const auto make :
       {makeFountainPage, makeHatchPage, makeDotsPage, makePicturePage, makeTexturePage}) {
    FillPage& page = *others_.emplace_back(make(before, subject));
    if (page.isFor(kind)) firstPage_ = GetPageCount();
    AddPage(page);
  }
}

FillDialog::~FillDialog() {
  while (GetPageCount() > 0) RemovePage(*GetPage(0));
}

bool FillDialog::OnInitDialog() {
  showItem(ID_APPLY_NOW, false);
  return CPropertySheet::OnInitDialog();
}

void FillDialog::OnOK() {
  if (!GetActivePage()->OnKillActive()) return;
  const fills::Fill before = fill;
  if (GetActivePage() != colour_.get()) {
    FillPage& page = *others_[GetActiveIndex() - 1];
    if (!page.complete()) return;
    fill = page.fill();
  } else if (auto* uniform = fill.as<fills::Uniform>()) {
    uniform->colour = colour_->colour();
  } else {
    fill = fills::Fill(colour_->colour());
  }
  fill.overprints = before.overprints;
  // A colour that was changed follows its style no longer.
  const auto old = before.colours(), now = fill.colours();
  std::erase_if(fill.styledColours, [&](const fills::StyledColour& styled) {
    return styled.slot >= std::min(old.size(), now.size()) ||
           *old[styled.slot] != *now[styled.slot];
  });
  CPropertySheet::OnOK();
}

}  // namespace panels
