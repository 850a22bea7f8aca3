#include "panels/FillPage.h"

#include <algorithm>

#include "base/Strings.h"
#include "fills/Halftone.h"
#include "names/dialogs/GradientFill.h"
#include "panels/OtherKind.h"
#include "panels/ScreenDialog.h"
#include "panels/Swatch.h"
#include "windows/controls/CStatic.h"

namespace panels {

namespace {

// All pages of fills have their preview and its button under the same ids.
using enum dialogs::GradientFill::Control;

constexpr PixelSize previewSize{168, 168};

}  // namespace

FillPage::FillPage(int templateId, TextId caption, fills::FillKind kind, const fills::Fill& before,
                   const FillSubject& subject)
    : BoundPage(templateId, loadString(caption)), fill_(asKind(before, kind)), subject_(subject) {}

bool FillPage::OnInitDialog() {
  const bool focusToFirst = BoundPage::OnInitDialog();
  bindButton(screenButton, [this] {
    const auto colours = fill_.colours();
    askForScreen(*fill_.screen(), **std::ranges::find_if(colours, &colour::Colour::isSpot));
  });
  return focusToFirst;
}

fills::Fill FillPage::sample() const {
  // The sample is not turned and stretched as the object is.
  fills::Fill onPage = fill_;
  setFollowsObject(onPage, false, subject_.frame);
  return onPage;
}

void FillPage::showRest() {
  if (fill_.screen()) showItem(screenButton, fills::canBeScreened(fill_));
  GetDlgItem<CStatic>(preview)->SetBitmap(swatches::withWholeTile(sample(), previewSize));
}

}  // namespace panels
