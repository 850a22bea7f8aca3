/*
 * Keeps the paper list, the two side boxes and the radio buttons for the page's direction in step
 * with each other. width_ and height_ are the state they share: a handler first brings these up to
 * date, from the boxes or from the chosen paper, and the rest is derived from them. show() has to
 * come first, since it sets the ranges and fills the list.
 */
#include "module/docview/PaperBoxes.h"

#include <algorithm>

#include "base/Strings.h"
#include "document/PaperTypes.h"
#include "names/texts/status.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CDialog.h"

void PaperBoxes::show(std::int32_t width, std::int32_t height, Unit unit, Resolution across,
                      Resolution up) {
  const auto show = [&](int box, std::int32_t side, Resolution resolution) {
    // A pixel at least. Where that is more than an inch, the resolution is a mistake.
    const double smallestSide = unitsPerInch / std::max(1.0, resolution.perInch());
    dialog_.GetDlgItem<WNumbox>(box)->Initialize({.range = {smallestSide, largestSide},
                                                  .unit = unit,
                                                  .resolution = resolution,
                                                  .units = units::lengths()},
                                                 side);
  };
  show(controls_.width, width, across);
  show(controls_.height, height, up);
  // Both must be set before showPapers, which selects the paper by them.
  width_ = width;
  height_ = height;
  showPapers();
}

void PaperBoxes::showPapers() {
  auto& papers = *dialog_.GetDlgItem<CComboBox>(controls_.papers);
  papers.ResetContent();
  // The entry for an own size is number 0, so each paper stands one place further down than in
  // paperTypes().
  papers.AddString(loadString(texts::barOwnSize));
  for (const document::PaperType& paper : document::paperTypes()) papers.AddString(paper.name);
  showPaper();
}

void PaperBoxes::showPaper() {
  const document::PaperType* paper = document::paperOfSize(width_, height_);
  // The place is the distance from the start of the table plus 1, for which paperOfSize has to
  // point into that same table. The third paper has index 2 and gives 3; an unknown size gives 0.
  const int place = paper ? int(paper - document::paperTypes().data()) + 1 : 0;
  dialog_.GetDlgItem<CComboBox>(controls_.papers)->SetCurSel(place);
  // A square page counts as portrait.
  dialog_.CheckRadioButton(controls_.portrait, controls_.landscape,
                           width_ > height_ ? controls_.landscape : controls_.portrait);
}

// Leaves the side boxes as they are, since the user may still be typing there.
void PaperBoxes::takeSize() {
  width_ = toUnit(dialog_.GetDlgItem<WNumbox>(controls_.width)->GetValue());
  height_ = toUnit(dialog_.GetDlgItem<WNumbox>(controls_.height)->GetValue());
  showPaper();
}

void PaperBoxes::takePaper() {
  const int place = dialog_.GetDlgItem<CComboBox>(controls_.papers)->GetCurSel();
  // Covers the entry for an own size, which changes nothing, and a list without a selection.
  if (place <= 0) return;
  const document::PaperType& paper = document::paperTypes()[place - 1];
  const bool isLandscape = width_ > height_;
  // The page keeps lying as it did: for a paper of 210 by 297, a landscape page becomes 297 wide
  // and 210 high.
  setSize(isLandscape ? paper.longSide() : paper.shortSide(),
          isLandscape ? paper.shortSide() : paper.longSide());
}

void PaperBoxes::turn(bool isLandscape) {
  // Swaps the sides only if the page does not lie that way yet, so pressing the same button twice
  // does not turn it back.
  if ((width_ > height_) != isLandscape) setSize(height_, width_);
}

void PaperBoxes::setSize(std::int32_t width, std::int32_t height) {
  dialog_.GetDlgItem<WNumbox>(controls_.width)->SetValue(width);
  dialog_.GetDlgItem<WNumbox>(controls_.height)->SetValue(height);
  width_ = width;
  height_ = height;
}
