/*
 * Keeps the mixer and the colour of the selected objects in step, in both directions. Refresh
 * brings the present colour into the mixer, under isShowing_ so that OnMixed does not take it for
 * the user's work. When the panel applies at once, OnMixed previews a colour during a drag and
 * applies it afterwards; otherwise the colour waits for the button. part_ decides whether fill or
 * outline is meant in both directions.
 */
#include "module/colours/WColorDockWnd.h"

#include "module/frame/DockerEvents.h"
#include "module/frame/Palettes.h"
#include "module/frame/WTBItemsMgr.h"
#include "names/dialogs/Colour.h"
#include "names/dialogs/ColourMixer.h"
#include "panels/OtherKind.h"
#include "panels/Swatch.h"
#include "windows/controls/CButton.h"

using enum dialogs::Colour::Control;
using Part = Recolouring::Part;

namespace {

/// For as long as the program runs.
bool appliesAtOnce = true;

/// No colour where there is none, or objects differ.
colour::Colour presentColour(Part part) {
  const WTBItemsMgr items;
  if (part == Part::fill)
    return items.fill() ? panels::mainColourOf(*items.fill()) : colour::Colour();
  const fills::OutlinePtr outline = items.outline(WOutlineFlags::colour);
  return outline && !outline->isNone() ? outline->colour : colour::Colour();
}

}  // namespace

/// A colour that leaves the panel is no longer tried out in the selected objects.
class WColorDockWnd::Dragging : public panels::ColourUser {
 public:
  explicit Dragging(Recolouring& recolouring)
      : recolouring_(recolouring), drawing_(makeColourUser()) {}

  void use(const panels::ColourUse& use) override {
    recolouring_.cancel();
    drawing_->use(use);
  }
  bool dragOver(const panels::ColourUse& use) override {
    recolouring_.cancel();
    return drawing_->dragOver(use);
  }
  void endDrag() override { drawing_->endDrag(); }

 private:
  Recolouring& recolouring_;
  std::unique_ptr<panels::ColourUser> drawing_;
};

WColorDockWnd::WColorDockWnd()
    : WMultiPageDialog(dialogs::colour, {{.make = [] {
                         return std::make_unique<panels::ColourPage>(dialogs::colourMixer,
                                                                     colour::Colour());
                       }}}) {}

const MessageMap& WColorDockWnd::GetMessageMap() const {
  static const auto map = MessageMapOf<WColorDockWnd>(WMultiPageDialog::GetMessageMap())
                              .commands(fill, outline, &WColorDockWnd::OnPart)
                              .command(atOnce, &WColorDockWnd::OnAtOnce)
                              .command(apply, &WColorDockWnd::OnApply)
                              .command(none, &WColorDockWnd::OnNone)
                              .message(WM_SHOWCOLOUR, &WColorDockWnd::OnShowColour);
  return map;
}

bool WColorDockWnd::OnInitDialog() {
  const bool answer = WMultiPageDialog::OnInitDialog();
  GetDlgItem<CButton>(none)->SetIcon("paint-none");
  CheckRadioButton(fill, outline, fill);
  CheckDlgButton(atOnce, appliesAtOnce);
  // Taken before onChange is set, so that the first change has a colour to be compared with.
  known_ = mixer().colour();
  mixer().onChange = [this] { OnMixed(); };
  dragging_ = std::make_unique<Dragging>(recolouring_);
  mixer().letDragTo(*dragging_);
  return answer;
}

panels::ColourPage& WColorDockWnd::mixer() const {
  // The cast holds because the constructor gives the dialog a single page, which is a ColourPage.
  return static_cast<panels::ColourPage&>(*activePage());
}

void WColorDockWnd::Refresh() {
  const bool isPossible = Recolouring::isPossible();
  enableItem(apply, isPossible && !appliesAtOnce);
  enableItem(none, isPossible);
  // During a trial the selection is not read back, or the mixer would be set while the user is
  // still mixing.
  if (recolouring_.isRunning()) return;
  const colour::Colour present = presentColour(part_);
  // What the user has mixed for other objects stays.
  if (present.isNone() || present == mixer().colour()) return;
  isShowing_ = true;
  mixer().setColour(present);
  isShowing_ = false;
}

void WColorDockWnd::OnMixed() {
  // Returns before known_ is touched, so the end of a drag is compared with the colour from before
  // it.
  if (!isShowing_ && appliesAtOnce && mixer().isDragging())
    return recolouring_.preview(part_, mixer().colour());
  // Brought up to date even when nothing is applied, so that a colour which was merely shown
  // becomes the base for the next comparison.
  const colour::Colour before = std::exchange(known_, mixer().colour());
  if (isShowing_ || !appliesAtOnce) return;
  // Palettes and models tell of changes that leave the colour as it was. Of objects that differ
  // nobody has chosen what happens to stand here.
  const colour::Colour present = presentColour(part_);
  const colour::Conversion& look = swatches::conversion();
  // Where the selection has a common colour, a differing one is new. Where it has none, the RGB
  // values before and after are compared: a switch of the colour model that keeps them applies
  // nothing.
  const bool isNew = present.isNone() ? look.rgb(known_) != look.rgb(before) : known_ != present;
  // A running trial is concluded even if the colour has come back to where it began, because
  // OnApply is what ends it here.
  if (recolouring_.isRunning() || isNew) OnApply();
}

void WColorDockWnd::OnPart(UINT control) {
  // A trial that still runs was for the part that is being left.
  recolouring_.cancel();
  part_ = control == outline ? Part::outline : Part::fill;
  Refresh();
}

void WColorDockWnd::OnAtOnce() {
  appliesAtOnce = IsDlgButtonChecked(atOnce);
  Refresh();
}

void WColorDockWnd::OnApply() {
  recolouring_.apply(part_, mixer().colour());
}

void WColorDockWnd::OnShowColour(WPARAM, LPARAM colour) {
  isShowing_ = true;
  // A message without a colour leaves the mixer as it is.
  if (const auto* const shown = colour.record<colour::Colour>()) mixer().setColour(*shown);
  isShowing_ = false;
}

void WColorDockWnd::OnNone() {
  recolouring_.apply(part_, colour::Colour());
}
